/*
 * Holds the packed figures against everything that refers to them, so that a renamed label, sprite
 * or clip fails here and not on the screen. Drawing fetches the XML of a rig from its bundle, and
 * LabelsOf reduces it to a set of "category/name" keys. The first test follows labels to their
 * sprites, the second follows the factory's data to labels and coat textures, and the third
 * follows animator parameters to states and on to the clips of the rig. Mostly they use EXPECT, so
 * one run reports many gaps; ASSERT guards what later lines dereference or use as an index.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <pugixml.hpp>
#include <set>

#include "engine/assets/bundles.h"
#include "engine/render/rig.h"
#include "engine/render/texture.h"
#include "engine/scene/animator.h"
#include "engine/scene/controller.h"
#include "items/factory_data.h"
#include "support/frames.h"

using namespace engine;

namespace {

// The bundle is opened by request, and a frame has to be played before its result is fetched. The
// parsed document keeps its own copy of the text, so the asset may go when this returns.
pugi::xml_document Drawing(const std::string& rig) {
    pugi::xml_document file;
    auto request = bundles::Open("rigs");
    PlayFrame();
    const Asset asset = request.Get()->Find(rig);
    file.load_string(asset.Text().c_str());
    return file;
}

/// "Head/Head_Curl" and all other labels that a figure can show.
std::set<std::string> LabelsOf(const std::string& rig) {
    std::set<std::string> labels;
    // Kept in a variable because the nodes found are only handles into the document and would not
    // outlive a temporary one.
    const auto file = Drawing(rig);
    // Takes only labels directly under a library. Their key must have the same form as the one
    // that `expect` builds in WhatIsRolledCanBeDrawn, or nothing would match.
    for (auto found : file.select_nodes("/rig/library/label"))
        labels.insert(found.node().attribute("category").value() + std::string("/") +
                      found.node().attribute("name").value());
    return labels;
}

}  // namespace

// Resolves the sprite of each label in the three rigs as the XML spells it and looks it up among
// the packed sprites.
TEST(Figures, EveryLabelHasItsPicture) {
    int labels = 0;
    for (const std::string rig : {"alpaca", "person", "pet"}) {
        const auto file = Drawing(rig);
        for (auto found : file.select_nodes("/rig/library/label")) {
            const std::string sprite = found.node().attribute("sprite").value();
            ++labels;
            // A dash marks a label without a picture; it still counts towards the total below.
            if (sprite == "-") continue;
            // A leading slash means a full sprite name, otherwise the library's prefix goes in
            // front with nothing added between. With the prefix "pets/", "tail" becomes
            // "pets/tail", while "/shared/tail" becomes "shared/tail".
            const bool isWhole = sprite.starts_with('/');
            EXPECT_TRUE(
                sprites::Find(isWhole ? sprite.substr(1) : found.parent().attribute("sprites").value() + sprite))
                << rig << ": " << sprite;
        }
    }
    // Guards against passing on nothing: a rig that came out empty would give the loop no label to
    // complain about.
    EXPECT_GT(labels, 500);
}

// Goes through the labels that the factory's data can hand to a figure and demands each of them
// from the rig that has to show it. A label missing from the rig is reported with its category,
// and the test goes on.
TEST(Figures, WhatIsRolledCanBeDrawn) {
    const auto text = bundles::Text("factory");
    ASSERT_TRUE(text);
    const auto data = json::Read<tundrel::FactoryData>(*text);
    ASSERT_TRUE(data);

    // Collected once for the whole test, as each call to LabelsOf plays a frame and parses the rig
    // again.
    const auto alpaca = LabelsOf("alpaca"), person = LabelsOf("person");
    // The data holds bare labels, so the caller supplies the category: "Head" and "Head_Curl" are
    // looked up as "Head/Head_Curl". An empty list passes.
    auto expect = [](const std::set<std::string>& known, const std::string& category,
                     const std::vector<std::string>& labels) {
        for (const std::string& label : labels)
            EXPECT_TRUE(known.contains(category + "/" + label)) << category << "/" << label;
    };
    expect(alpaca, "Body", data->ParentBodyLabel);
    expect(alpaca, "Head", data->ParentHeadLabel);
    expect(alpaca, "Face", data->ParentFaceLabel);
    // Grown alpacas have one list for both sides, so each label must exist twice, under "EarLeft"
    // and "EarRight" for instance. Babies have a list of their own for each eye, checked after
    // this loop.
    for (const std::string side : {"Left", "Right"}) {
        expect(alpaca, "Ear" + side, data->ParentEarLabel);
        expect(alpaca, "Eye" + side, data->ParentEyeLabel);
    }
    expect(alpaca, "EyeLeft", data->BabyEyeLabelLeft);
    expect(alpaca, "EyeRight", data->BabyEyeLabelRight);
    for (const auto& hero : data->HeroAlpacaSets) {
        expect(alpaca, "Body", {hero.BodyLabel});
        expect(alpaca, "Head", {hero.HeadLabel});
        // Here the side lies in the label and not in the category: all four legs share "Shin", and
        // both wings share "Wing".
        expect(alpaca, "Shin",
               {hero.LowerLegFrontLLabel, hero.LowerLegFrontRLabel, hero.LowerLegRearLLabel, hero.LowerLegRearRLabel});
        // The wing labels of a hero without wings are not looked at, so they may hold anything.
        if (hero.HasWings) expect(alpaca, "Wing", {hero.WingLLabel, hero.WingRLabel});
    }
    for (const auto* skins : {&data->MaleSkins, &data->WomanSkins})
        for (const auto& skin : *skins) {
            // For people the side is a suffix with a blank: a LegCategory of "Leg" is looked up as
            // "Leg L" and "Leg R", both with the same labels. The parts after this loop have a
            // single category each.
            for (const std::string side : {" L", " R"}) {
                expect(person, skin.LegCategory + side, skin.LegLabel);
                expect(person, skin.ArmCategory + side, skin.ArmLabel);
                expect(person, skin.EyeBrowCategory + side, skin.EyeBrowLabel);
            }
            expect(person, skin.HipCategory, skin.HipLabel);
            expect(person, skin.ShirtCategory, skin.ShirtLabel);
            expect(person, skin.NoseCategory, skin.NoseLabel);
            expect(person, skin.HairCategory, skin.HairLabel);
            expect(person, skin.HatCategory, skin.HatLabel);
            expect(person, skin.BeardCategory, skin.BeardLabel);
        }
    // Indices start at 0, so a last index of 11 needs at least 12 textures. Only the last entry is
    // compared, which covers the others as long as the list ascends, and the list must not be
    // empty.
    EXPECT_GT(TextureStack::Named("coat-gradient")->Count(), data->ThreeColorGradientTexturesIndicies.back());
    EXPECT_GT(TextureStack::Named("coat-pattern")->Count(), data->ComplexPatternTexturesIndicies.back());
}

/// Whatever the rooms, the match and the stage ask a figure to do, it does with a movement of its own.
TEST(Figures, EveryParameterHasItsMovement) {
    // One request to an animator: set this parameter to this value and expect this clip. The
    // defaults suit a plain switch, so {"IsLying"} means the value 1 and a clip called "IsLying".
    struct Asked {
        std::string parameter;
        float value = 1;
        std::string clip = {};  // the parameter's name when left out
    };
    // The key names both the animator and the rig. A parameter whose clip depends on its value has
    // a row for each: a person at Speed 0.4 walks and at Speed 3 runs.
    const std::map<std::string, std::vector<Asked>> figures = {{"alpaca",
                                                                {{"Speed", 1, "Walk"},
                                                                 {"Speed", 3, "Run"},
                                                                 {"IsOnStage"},
                                                                 {"IsLying"},
                                                                 {"IsShearing"},
                                                                 {"IsLove1"},
                                                                 {"IsLove2"},
                                                                 {"IsBarberShop1"},
                                                                 {"IsBarberShop2"},
                                                                 {"IsFitness1"},
                                                                 {"IsFitness2"},
                                                                 {"IsFitness3"},
                                                                 {"IsSleeping"},
                                                                 {"IsEating"},
                                                                 {"TalentShowStart"},
                                                                 {"IsSpecialAttack"},
                                                                 {"Salto"}}},
                                                               {"person",
                                                                {{"Speed", 0.4f, "Walk"},
                                                                 {"Speed", 3, "Run"},
                                                                 {"IsThinking"},
                                                                 {"IsWorking"},
                                                                 {"IsKitchen1"},
                                                                 {"IsKitchen2"},
                                                                 {"IsBoothWorkshop1"},
                                                                 {"IsBoothWorkshop2"},
                                                                 {"IsOnlineShop1"},
                                                                 {"IsOnlineShop2"},
                                                                 {"IsBoothShowcase1"},
                                                                 {"IsBoothShowcase2"},
                                                                 {"IsKnittery1"},
                                                                 {"IsKnittery2"},
                                                                 {"IsStitchery1"},
                                                                 {"IsStitchery2"},
                                                                 {"IsToolbox"},
                                                                 {"IsBoothWork"},
                                                                 {"IsUniversal1"},
                                                                 {"IsUniversal2"},
                                                                 {"IsUniversal3"},
                                                                 {"IsUniversal4"},
                                                                 {"IsTailor1"},
                                                                 {"IsTailor2"},
                                                                 {"IsLumber1"},
                                                                 {"IsLumber2"},
                                                                 {"IsResearch1"},
                                                                 {"IsResearch2"},
                                                                 {"IsDeco1"},
                                                                 {"IsDeco2"},
                                                                 {"IsSpindle1"},
                                                                 {"IsSpindle2"},
                                                                 {"IsMetal1"},
                                                                 {"IsMetal2"},
                                                                 {"IsMetal3"},
                                                                 {"IsWaving"},
                                                                 {"IsHappy"},
                                                                 {"IsSelling"},
                                                                 {"Buy"}}},
                                                               {"pet",
                                                                {{"IsWalking"},
                                                                 {"IsRunning"},
                                                                 {"Interrupt"},
                                                                 {"Routine", 0, "Routine0"},
                                                                 {"Routine", 1, "Routine1"},
                                                                 {"Routine", 2, "Routine2"},
                                                                 {"Routine", 3, "Routine3"}}}};
    for (const auto& [figure, movements] : figures) {
        const auto controller = animators::Find(figure);
        ASSERT_TRUE(controller) << figure;
        const auto& layer = controller->layers.at(0);
        const auto drawing = Drawing(figure);
        for (const auto& [parameter, value, clip] : movements) {
            const int index = controller->Parameter(parameter);
            // Ends the test at the first unknown parameter, because a negative index would become
            // a huge one in the cast below.
            ASSERT_GE(index, 0) << figure << " ignores " << parameter;
            // A fresh copy of the starting values for each row, so that no movement is chosen
            // because of the row before.
            auto values = controller->starts;
            values[std::size_t(index)] = value;
            // A state that lists the parameter among its triggers is taken directly, whatever the
            // value. Only when there is none do the values decide, through FreeChoice.
            const auto once = std::ranges::find_if(layer.states, [&](const Controller::State& state) {
                return std::ranges::find(state.condition.triggers, index) != state.condition.triggers.end();
            });
            // Should FreeChoice give a negative index, the cast makes it huge and at() throws,
            // which fails the test instead of reading a wrong state.
            const auto& state =
                once != layer.states.end() ? *once : layer.states.at(std::size_t(layer.FreeChoice(values)));
            const std::string expected = clip.empty() ? parameter : clip;
            EXPECT_EQ(state.clip.Text(), expected) << figure;
            // The state's clip name alone proves little: the rig must also contain a clip of that
            // name, or there would be nothing to play.
            EXPECT_TRUE(drawing.select_node(("/rig/clip[@name='" + expected + "']").c_str())) << figure << expected;
        }
    }
}
