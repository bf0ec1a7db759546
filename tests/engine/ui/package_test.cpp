#include <gtest/gtest.h>

#include "engine/assets/bundles.h"
#include "engine/scene/template.h"
#include "engine/ui/image.h"

using namespace engine;

/// Broken ones are named with file and line.
TEST(Package, EveryTemplateReadsAndHasItsPictures) {
    for (const std::string& name : bundles::Names(archive::Kind::Template)) {
        try {
            for (const auto& image : Template(name).GetAllInChildren<Image>(true))
                EXPECT_TRUE(image->IsPlain() || image->GetSprite())
                    << name << ".xml: " << image->object().Name() << " shows " << image->SpriteName()
                    << ", which nobody drew";
        } catch (const TemplateError& error) {
            ADD_FAILURE() << error.what();
        }
    }
}
