#include "engine/scene/type.h"
#include "engine/ui/image.h"

namespace tundrel {

using namespace engine;

/// Makes rays of light of the image beside it, sharp at every size.
class Sunbeams : public Component {
private:
    void Created() override { object().Get<Image>()->SetMaterial(Material::Make("Rays")); }
    BOOST_DESCRIBE_CLASS(Sunbeams, (Component), (), (), ())
};

static const KnownType<Sunbeams> known;

}  // namespace tundrel
