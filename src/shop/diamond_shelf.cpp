#include <array>

#include "engine/scene/type.h"
#include "engine/ui/rect.h"

namespace tundrel {

using namespace engine;

/// Five packs in the order of their size, each card a little wider than the one before. Where there is height for it,
/// they stand on two boards, the picture beside its price.
class DiamondShelf : public Component {
private:
    void LateFrame() override {
        if (object().Get<Rect>()->Size() != m_size) Arrange();
    }
    void Arrange();
    static void Lay(Object& pack, Box place, bool isBeside);

    Vec2 m_size{0};
    BOOST_DESCRIBE_CLASS(DiamondShelf, (Component), (), (), ())
};

static const KnownType<DiamondShelf> known;

void DiamondShelf::Arrange() {
    constexpr float Between = 14, TwoBoards = 560;
    constexpr std::array OnOne = {0.172f, 0.182f, 0.192f, 0.212f, 0.242f};
    constexpr std::array OnTwo = {1 / 3.0f, 1 / 3.0f, 1 / 3.0f, 0.5f, 0.5f};
    m_size = object().Get<Rect>()->Size();
    const bool isHigh = m_size.y > TwoBoards;
    const auto& shares = isHigh ? OnTwo : OnOne;
    const float height = isHigh ? (m_size.y - Between) / 2 : m_size.y;
    Vec2 corner(0);
    for (int i = 0; i < int(shares.size()) && i < object().ChildCount(); ++i) {
        if (isHigh && i == 3) corner = {0, height + Between};
        const int neighbours = !isHigh ? 4 : i < 3 ? 2 : 1;
        const float width = (m_size.x - Between * float(neighbours)) * shares[std::size_t(i)];
        Lay(object().Child(i), {corner, {width, height}}, isHigh);
        corner.x += width + Between;
    }
}

void DiamondShelf::Lay(Object& pack, Box place, bool isBeside) {
    constexpr float Edge = 14, Words = 214;
    const auto rect = pack.Get<Rect>();
    rect->SetPivot({0, 1});
    rect->SetAnchor({0, 1});
    rect->SetSize(place.size);
    rect->SetPosition({place.min.x, -place.min.y});
    const float picture = place.size.x * 0.47f;
    pack.Find("Picture")->Get<Rect>()->Fill(isBeside ? Margins{Edge, Edge, place.size.x - picture, Edge}
                                                     : Margins{Edge, Edge, Edge, Words});
    pack.Find("Words")->Get<Rect>()->Fill(isBeside ? Margins{picture, 2 * Edge, 0, 0}
                                                   : Margins{0, place.size.y - Words, 0, 0});
}

}  // namespace tundrel
