#include "engine/ui/deliberate.h"

#include "engine/scene/type.h"

namespace engine {

static const KnownType<Deliberate> known("Deliberate");

bool Deliberate::IsAsked(const Object& clicked, bool isAgain) {
    const auto rule = clicked.Get<Deliberate>();
    return rule && !(isAgain && rule->m_again) && (!rule->m_while || rule->m_while->IsActive());
}

}  // namespace engine
