/*
 * Borrows effects from ObjectPooler, which hands out a fixed number of copies in turn, even while
 * they are in use. The fixture puts its own template source in place and builds a pool with three
 * copies of FX_ItemCollect and one of FX_Flight. Those small numbers matter, since the tests count
 * the calls until a copy comes round again.
 */
#include "scenes/object_pooler.h"

#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "engine/render/particles.h"
#include "engine/scene/template.h"
#include "support/frames.h"

namespace tundrel {

using namespace engine;

class Pooler : public testing::Test {
protected:
    Pooler() {
        // SetTemplateSource hands back the source it replaces. The destructor restores that one
        // and forgets both templates, so that later tests do not get these.
        before = SetTemplateSource([](const std::string& name) -> std::string {
            if (name == "flight")
                return "<object><Rect/><Canvas/><object name='Coins'><ParticleSystem/></object></object>";
            return "<object scale='2'><ParticleSystem bursts='0:3' staysInWorld='true'/></object>";
        });
        ReadTemplate(R"(<object name="Pool" position="50,0,0">
            <ObjectPooler pools="FX_ItemCollect:collect:3; FX_Flight:flight:1"/></object>)",
                     "pool.xml")
            .Copy();
        PlayFrame();
        pool = ObjectPooler::instance;
    }
    ~Pooler() override {
        SetTemplateSource(before);
        ForgetTemplate("collect");
        ForgetTemplate("flight");
    }
    Ref<Object> Collect(float x = 0) { return pool->SpawnFromPool("FX_ItemCollect", {x, 0, 0}); }

    TemplateSource before;
    Ref<ObjectPooler> pool;
};

TEST_F(Pooler, CopiesTakeTurnsEvenWhileTheyAreInUse) {
    const auto first = Collect(1), second = Collect(2), third = Collect(3);
    EXPECT_TRUE(first != second && second != third && third != first);
    EXPECT_EQ(third->Get<ParticleSystem>()->Order, 2);
    EXPECT_EQ(first->Get<ParticleSystem>()->Particles().front().position.x, 1) << "it begins where it is shown";
    EXPECT_EQ(Collect(4), first);
    EXPECT_EQ(first->WorldPosition().x, 4);
    EXPECT_EQ(first->Get<ParticleSystem>()->Particles().back().position.x, 4) << "and plays once more";

    log::Capture log;
    EXPECT_FALSE(pool->SpawnFromPool("FX_Nothing", Vec3(0)));
    EXPECT_TRUE(log.Has("FX_Nothing"));
}

TEST_F(Pooler, CopiesComeBackFromWhomTheyFollowed) {
    Object& customer = Object::Make("Customer");
    customer.SetScale(Vec3(0.5f));
    const auto first = Collect(), second = Collect();
    first->SetParent(&customer);
    second->SetParent(&customer);
    // Uses up the third copy, so that the next call comes back to the first, which still hangs on
    // the customer.
    Collect();
    customer.SetActive(false);
    EXPECT_EQ(Collect(7), first);
    EXPECT_TRUE(first->IsActive()) << "the customer is hidden, the effect is not";
    EXPECT_EQ(first->Scale(), Vec3(2));
    // Takes the second copy along, so the pool has to put a new one in its place, with the same
    // Order of 1.
    customer.Destroy();
    const auto replaced = Collect(8);
    EXPECT_TRUE(replaced && replaced->IsActive());
    EXPECT_EQ(replaced->Get<ParticleSystem>()->Order, 1);
}

TEST_F(Pooler, WhatFliesOverThePanelsKeepsToTheScreen) {
    // FX_Flight has a single copy, so the second round takes the one in use.
    for (const char* time : {"once", "again, while it is in use"}) {
        const auto flight = pool->SpawnFromPool("FX_Flight", {3, 1, 0});
        flight->Find("Coins")->SetWorldPosition({300, 200, 0});
        PlayFrame();
        EXPECT_EQ(flight->Find("Coins")->WorldPosition(), Vec3(300, 200, 0)) << time;
    }
}

TEST_F(Pooler, TheyAreSwitchedOffInGameTimeOrInRealTime) {
    clock::SetScale(0);
    PlayFrame();
    const auto real = pool->SpawnFromPool("FX_ItemCollect", Vec3(0), Quat(1, 0, 0, 0), 2, true);
    const auto game = pool->SpawnFromPool("FX_ItemCollect", Vec3(0), Quat(1, 0, 0, 0), 2);
    const auto always = Collect();
    // Five frames of 0.5 s make 2.5 s of real time but no game time, as the scale is 0.
    PlayFrames(5, 0.5);
    EXPECT_FALSE(real->IsActive());
    EXPECT_TRUE(game->IsActive());
    clock::SetScale(1);
    PlayFrames(6, 0.5);
    EXPECT_FALSE(game->IsActive());
    EXPECT_TRUE(always->IsActive());
}

TEST_F(Pooler, ACopyThatIsTakenAgainLastsItsWholeTime) {
    const auto fly = [&](float seconds) {
        return pool->SpawnFromPool("FX_Flight", Vec3(0), Quat(1, 0, 0, 0), seconds);
    };
    const auto only = fly(2);
    PlayFrames(3, 0.5);
    fly(2);
    // Taken at 0 s and again at 1.5 s, for 2 s each time: at 3 s the first span is over, but the
    // copy stays until 3.5 s and is off at 4 s.
    PlayFrames(3, 0.5);
    EXPECT_TRUE(only->IsActive());
    PlayFrames(2, 0.5);
    EXPECT_FALSE(only->IsActive());
}

}  // namespace tundrel
