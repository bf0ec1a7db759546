/*
 * Registers two small scenes by name and follows their loading frame by frame. Load hands back a
 * handle at once; the change itself comes while frames are played, so handle and world are looked
 * at after that.
 */
#include "engine/app/scenes.h"

#include <gmock/gmock.h>

#include "engine/base/log.h"
#include "engine/scene/world.h"
#include "support/frames.h"

using namespace engine;

static const scenes::Known s_meadow("test meadow", [] { Object::Make("Grass"); });
// Makes an object before it throws, so that a test can see that what was made up to then stays.
static const scenes::Known s_torn("test torn", [] {
    Object::Make("Half");
    throw std::runtime_error("no more paper");
});

TEST(Scenes, TheNextOneWaitsUntilItMayBegin) {
    Object::Make("Stays").SurviveSceneChange();
    Object::Make("Goes");
    std::vector<std::string> heard;
    scenes::OnLoaded([&](const std::string& name) { heard.push_back(name); });
    // With false the loading holds at 0.9 and the old scene stays, until SetMayBegin(true) lets
    // the next frame change over.
    auto loading = scenes::Load("test meadow", false);
    EXPECT_EQ(loading->Progress(), 0);
    PlayFrames(10);
    EXPECT_FLOAT_EQ(loading->Progress(), 0.9f);
    EXPECT_TRUE(world::FindByName("Goes"));
    EXPECT_FALSE(scenes::IsSettled());
    loading->SetMayBegin(true);
    PlayFrame();
    EXPECT_TRUE(loading->IsDone());
    EXPECT_TRUE(scenes::IsSettled());
    EXPECT_EQ(world::SceneName(), "test meadow");
    EXPECT_TRUE(world::FindByName("Grass"));
    EXPECT_TRUE(world::FindByName("Stays"));
    EXPECT_FALSE(world::FindByName("Goes"));
    EXPECT_THAT(heard, testing::ElementsAre("test meadow"));
}

TEST(Scenes, WhatGoesWrongIsToldAndTheGameGoesOn) {
    log::Capture log;
    Object::Make("Here");
    auto unknown = scenes::Load("scenes/nowhere");
    PlayFrames(3);
    EXPECT_TRUE(unknown->HasFailed());
    EXPECT_TRUE(world::FindByName("Here")) << "the present scene stays";
    // Unlike an unknown name, a scene that throws while it is made counts as done: the error goes
    // to the log.
    auto torn = scenes::Load("test torn");
    PlayFrames(3);
    EXPECT_TRUE(torn->IsDone());
    EXPECT_TRUE(log.Has("no more paper"));
    EXPECT_TRUE(world::FindByName("Half"));
}

TEST(Scenes, TheLastWishCounts) {
    auto first = scenes::Load("test torn");
    // Asked for before any frame is played, so it takes the place of the first.
    auto second = scenes::Load("test meadow");
    PlayFrames(3);
    EXPECT_FALSE(first->IsDone());
    EXPECT_TRUE(second->IsDone());
}
