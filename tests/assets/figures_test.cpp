#include <gtest/gtest.h>

#include <pugixml.hpp>
#include <set>

#include "engine/assets/bundles.h"
#include "engine/render/rig.h"
#include "engine/render/texture.h"
#include "items/factory_data.h"
#include "support/frames.h"

using namespace engine;

namespace {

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
    const auto file = Drawing(rig);
    for (auto found : file.select_nodes("/rig/library/label"))
        labels.insert(found.node().attribute("category").value() + std::string("/") +
                      found.node().attribute("name").value());
    return labels;
}

}  // namespace

TEST(Figures, EveryLabelHasItsPicture) {
    int labels = 0;
    for (const std::string rig : {"alpaca", "person", "pet"}) {
        const auto file = Drawing(rig);
        for (auto found : file.select_nodes("/rig/library/label")) {
            const std::string sprite = found.node().attribute("sprite").value();
            ++labels;
            if (sprite != "-")
                EXPECT_TRUE(sprites::Find(found.parent().attribute("sprites").value() + sprite))
                    << rig << ": " << sprite;
        }
    }
    EXPECT_GT(labels, 500);
}

TEST(Figures, WhatIsRolledCanBeDrawn) {
    const auto text = bundles::Text("factory");
    ASSERT_TRUE(text);
    const auto data = json::Read<tundrel::FactoryData>(*text);
    ASSERT_TRUE(data);

    const auto alpaca = LabelsOf("alpaca"), person = LabelsOf("person");
    auto expect = [](const std::set<std::string>& known, const std::string& category,
                     const std::vector<std::string>& labels) {
        for (const std::string& label : labels)
            EXPECT_TRUE(known.contains(category + "/" + label)) << category << "/" << label;
    };
    expect(alpaca, "Body", data->ParentBodyLabel);
    expect(alpaca, "Head", data->ParentHeadLabel);
    expect(alpaca, "Face", data->ParentFaceLabel);
    for (const std::string side : {"Left", "Right"}) {
        expect(alpaca, "Ear" + side, data->ParentEarLabel);
        expect(alpaca, "Eye" + side, data->ParentEyeLabel);
    }
    expect(alpaca, "EyeLeft", data->BabyEyeLabelLeft);
    expect(alpaca, "EyeRight", data->BabyEyeLabelRight);
    for (const auto& hero : data->HeroAlpacaSets) {
        expect(alpaca, "Body", {hero.BodyLabel});
        expect(alpaca, "Head", {hero.HeadLabel});
        expect(alpaca, "Shin",
               {hero.LowerLegFrontLLabel, hero.LowerLegFrontRLabel, hero.LowerLegRearLLabel, hero.LowerLegRearRLabel});
        if (hero.HasWings) expect(alpaca, "Wing", {hero.WingLLabel, hero.WingRLabel});
    }
    for (const auto* skins : {&data->MaleSkins, &data->WomanSkins})
        for (const auto& skin : *skins) {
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
    EXPECT_GT(TextureStack::Named("coat-gradient")->Count(), data->ThreeColorGradientTexturesIndicies.back());
    EXPECT_GT(TextureStack::Named("coat-pattern")->Count(), data->ComplexPatternTexturesIndicies.back());
}
