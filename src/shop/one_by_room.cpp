#include "engine/scene/type.h"
#include "engine/ui/rect.h"

namespace tundrel {

using namespace engine;

/// Of two that say the same the one is seen that fits: narrow beside others, or wide when it is alone.
class OneByRoom : public Component {
private:
    void Shown() override { Choose(); }
    void LateFrame() override { Choose(); }
    void Choose() const {
        constexpr float Wide = 900;
        const bool isWide = object().Get<Rect>()->Width() > Wide;
        m_narrow->SetActive(!isWide);
        m_wide->SetActive(isWide);
    }

    Ref<Object> m_narrow, m_wide;
    BOOST_DESCRIBE_CLASS(OneByRoom, (Component), (), (), (m_narrow, m_wide))
};

static const KnownType<OneByRoom> known;

}  // namespace tundrel
