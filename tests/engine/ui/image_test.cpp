#include "engine/ui/image.h"

#include <gtest/gtest.h>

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
