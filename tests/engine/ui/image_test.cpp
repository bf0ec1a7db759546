#include "engine/ui/image.h"

#include <gtest/gtest.h>

#include "engine/app/headless.h"
#include "engine/app/system.h"
#include "stage.h"

using namespace engine;

TEST(Image, ACopyShowsWhatItsOriginalWasGiven) {
    Stage stage("<object name='Card'><Rect/><Image/><RawImage/></object>");
    const auto photo = Texture::Make(Picture(4, 4, Color{}));
    const auto glow = Material::Make("Rarity");
    stage.Get<Image>("Card").SetSprite(Sprite::Of(photo));
    stage.Get<Image>("Card").SetMaterial(glow);
    stage.Get<RawImage>("Card").SetTexture(photo);
    const Object& copy = stage.Find("Card").Copy(&stage.canvas);
    ASSERT_TRUE(copy.Get<Image>()->GetSprite());
    EXPECT_EQ(copy.Get<Image>()->GetSprite()->texture, photo);
    EXPECT_EQ(copy.Get<Image>()->GetMaterial(), glow);
    EXPECT_EQ(copy.Get<RawImage>()->GetTexture(), photo);
}

TEST(Image, AnIconThatHasNotComeYetLeavesItsPlaceEmpty) {
    Headless game({128, 72});
    const Object& cell = ReadTemplate(R"(
        <object name="Cell"> <Rect/> <Canvas/> <Image color="#17898B"/>
            <object name="Icon"> <Rect margins="0"/> <Image keepAspect="true"/> </object>
        </object>)",
                                      "cell.xml")
                             .Copy();
    const auto middle = [&] {
        game.Picture(app::HomeFolder() / "cell.png");
        return device::Read().At(64, 36);
    };
    EXPECT_EQ(middle(), Color::Hex(0x17898B));
    Image& icon = *cell.Find("Icon")->Get<Image>();
    icon.SetSprite(Sprite::Of(Texture::Make(Picture(4, 4, Color{1, 0, 0}))));
    EXPECT_EQ(middle(), (Color{1, 0, 0}));
    icon.SetSprite("");
    EXPECT_EQ(middle(), Color::Hex(0x17898B));
}
