/*
 * Writes bundles into the downloads folder, opens them by name and checks what the game then
 * finds. Open hands back a request whose answers come with later frames, so a test plays frames
 * between asking and looking. Open bundles are counted, and their templates and animators can be
 * found by name from elsewhere in the engine. Other tests read a manifest from text or go through
 * the game's own package.
 */
#include "engine/assets/bundles.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

#include "engine/assets/manifest.h"
#include "engine/assets/sheet.h"
#include "engine/base/log.h"
#include "engine/render/rig.h"
#include "engine/render/texture.h"
#include "engine/scene/animator.h"
#include "engine/scene/controller.h"
#include "engine/scene/template.h"
#include "support/answers.h"
#include "support/frames.h"

using namespace engine;
using archive::Kind;
using testing::ElementsAre;

namespace {

/// A bundle that was downloaded.
void Download(const std::string& file, const std::vector<archive::Entry>& entries) {
    // Needed each time, since a test may have removed the folder.
    std::filesystem::create_directories(bundles::DownloadsPath());
    std::ofstream(bundles::DownloadsPath() + "/" + file, std::ios::binary) << archive::Write(entries);
}

struct Answers {
    std::vector<std::string> names;
    // Notes the answer, or "none" for an empty one. The callback keeps a pointer to this object,
    // so it must live until the frames have been played.
    void Ask(const std::string& name) {
        bundles::Open(name).Then(
            [this](const BundleRef& bundle) { names.push_back(bundle ? bundle->Name() : "none"); });
    }
};

}  // namespace

TEST(Bundles, EveryRequestIsAnsweredOnceAndLaterAlsoWhenItFails) {
    Download("1.0.52_tent.kvr", {{"tent", Kind::Text, "canvas"}});
    Download("1.0.52_torn.kvr", {});
    // Opening the file anew empties it, so the good bundle written before is replaced by two
    // words.
    std::ofstream(bundles::DownloadsPath() + "/1.0.52_torn.kvr") << "no bundle";
    log::Capture log;
    Answers answers;
    const std::string folder = bundles::DownloadsPath() + "/";
    // Four questions, four answers: case and ending do not matter, so the first two mean the same
    // bundle, while the torn and the missing one give none.
    for (const char* name : {"1.0.52_tent", "1.0.52_TENT.kvr", "1.0.52_torn.kvr", "nowhere"})
        answers.Ask(folder + name);
    EXPECT_TRUE(answers.names.empty()) << "not inside the call";
    PlayFrames(3);
    EXPECT_THAT(answers.names, testing::UnorderedElementsAre("1.0.52_tent", "1.0.52_tent", "none", "none"));
    EXPECT_TRUE(log.Has("1.0.52_torn.kvr: is no bundle of this game"));

    answers.names.clear();
    answers.Ask("1.0.52_tent");  // open already
    EXPECT_TRUE(answers.names.empty());
    PlayFrames(3);
    EXPECT_THAT(answers.names, ElementsAre("1.0.52_tent"));
}

TEST(Bundles, AnEmptyOneIsNoDamagedOne) {
    Download("1.0.52_empty.kvr", {});
    auto request = bundles::Open("1.0.52_empty");
    // Progress is 0 while waiting and 1 once answered; a request that was never asked for, as at
    // the end, says -1. Get before the answer throws and does not wait.
    EXPECT_EQ(request.Progress(), 0);
    EXPECT_THROW(request.Get(), std::logic_error);
    PlayFrame();
    EXPECT_EQ(request.Progress(), 1);
    ASSERT_TRUE(request.Get());
    EXPECT_TRUE(request.Get()->AssetNames().empty());
    EXPECT_FALSE(request.Get()->Find());
    EXPECT_EQ(Request<BundleRef>().Progress(), -1);
}

TEST(Bundles, StayOpenUntilClosedAsOftenAsOpened) {
    Download("1.0.52_tent.kvr", {{"tent", Kind::Text, "canvas"}, {"peg", Kind::Text, "wood"}});
    auto first = bundles::Open("1.0.52_tent");
    // Nobody keeps this request, yet it counts as an opening: two openings need two closings.
    bundles::Open("1.0.52_tent");
    PlayFrame();
    bundles::Close("1.0.52_tent");
    EXPECT_TRUE(bundles::IsOpen("1.0.52_tent"));
    // With the file gone, the texts below can only come from the bundle that the first request
    // still holds.
    std::filesystem::remove_all(bundles::DownloadsPath());
    bundles::Close("1.0.52_tent");
    EXPECT_FALSE(bundles::IsOpen("1.0.52_tent"));
    EXPECT_EQ(first.Get()->Find().Text(), "canvas") << "who holds it can go on reading";
    EXPECT_EQ(first.Get()->Find("peg").Text(), "wood");
}

TEST(Bundles, ClosedWhileItOpensIsAnsweredWithNone) {
    Download("1.0.52_tent.kvr", {{"tent", Kind::Text, "canvas"}});
    Answers answers;
    answers.Ask("1.0.52_tent");
    // Comes before any frame, so the opening is still under way. Whoever asked must hear of it all
    // the same, or would wait for ever.
    bundles::CloseAll("1.0.52_tent");
    PlayFrames(2);
    EXPECT_THAT(answers.names, ElementsAre("none"));
    EXPECT_FALSE(bundles::IsOpen("1.0.52_tent"));
}

TEST(Bundles, NamesAreOnlyLookedUp) {
    Download("1.0.52_tent.kvr", {});
    std::ofstream(bundles::DownloadsPath() + "/../secret.kvr") << archive::Write({});
    EXPECT_TRUE(bundles::Exists("1.0.52_tent"));
    EXPECT_TRUE(bundles::Exists(bundles::PackagePath() + "/fonts.kvr"));
    EXPECT_TRUE(bundles::Exists("Fonts"));
    const std::string folder = bundles::DownloadsPath();
    // The secret file does exist, one folder above the downloads, so finding it would show that a
    // path can lead out. The last name is a downloaded bundle asked for in the package's folder:
    // the folder has to be right too.
    for (const std::string& name :
         {folder + "/../secret.kvr", std::string("../secret"), std::string("secret"), std::string(), folder + "/",
          std::string("/etc/passwd"), bundles::PackagePath() + "/1.0.52_tent"})
        EXPECT_FALSE(bundles::Exists(name)) << name;
}

TEST(Bundles, AnswersEndWithTheirOwnerAndMayBeForgotten) {
    struct Panel : Component {};
    Object& panel = Object::Make("panel");
    auto& owner = panel.Add<Panel>();
    std::string heard;
    // who is copied because it belongs to the outer call, which is over when the answer comes;
    // heard outlives both and is taken by reference.
    const auto hear = [&](const char* who) { return [&, who](const BundleRef&) { heard += who; }; };
    auto request = bundles::Open("fonts");
    // The first answer is tied to the panel's component, which is destroyed before the frame, so
    // only the second is heard.
    request.Then(owner, hear("gone ")).Then(hear("first "));
    panel.Destroy();
    PlayFrame();
    EXPECT_EQ(heard, "first ");
    request.Then(hear("forgotten "));
    // Drops the answer that is waiting but leaves the request usable: the one added after it still
    // comes. Both were added to a request already answered, and even then wait for a frame.
    request.Forget();
    request.Then(hear("last "));
    EXPECT_EQ(heard, "first ") << "not inside the call";
    PlayFrames(2);
    EXPECT_EQ(heard, "first last ");
}

TEST(Bundles, ThrowingAnswersAndRoutinesAreKeptApart) {
    Download("1.0.52_tent.kvr", {{"tent", Kind::Text, "canvas"}});
    // Waits twice in one routine, for the bundle and then for its asset. The other answer to the
    // same bundle throws; that must end in the log and not keep the routine from going on.
    struct Waiter : Component {
        std::string text;
        Routine Read() {
            auto bundle = co_await bundles::Open("1.0.52_tent");
            text = (co_await bundle->Load()).Text();
        }
    };
    auto& waiter = Object::Make("waiter").Add<Waiter>();
    log::Capture log;
    bundles::Open("1.0.52_tent").Then([](const BundleRef&) { throw std::runtime_error("spilt tea"); });
    waiter.Start(waiter.Read());
    PlayFrames(4);
    EXPECT_EQ(waiter.text, "canvas");
    EXPECT_TRUE(log.Has("spilt tea"));
}

TEST(Bundles, ReadingInTheBackgroundAnswersTheSame) {
    bundles::ReadInBackground(true);
    Download("1.0.52_tent.kvr", {{"tent", Kind::Text, "canvas"}});
    const BundleRef bundle = AnswerTo(bundles::Open("1.0.52_tent"));
    // Put back before the ASSERT, which would leave the test at once and let the setting reach the
    // tests after it.
    bundles::ReadInBackground(false);
    ASSERT_TRUE(bundle);
    EXPECT_EQ(bundle->Find("tent").Text(), "canvas");
}

TEST(Bundles, WhatIsReadAheadIsThereForWhoeverAsks) {
    // Nothing has this name; asking for it must not disturb the real one that follows.
    bundles::ReadAhead("scenes/no such one");
    bundles::ReadAhead("scenes/MainMenu");
    // Comes while the scene may still be being read. After it the same scene is asked for twice in
    // a row, and once more when its pictures are already there; they must be found each time.
    world::Reset();  // nobody asks any more
    bundles::ReadAhead("scenes/MainMenu");
    bundles::ReadAhead("scenes/MainMenu");
    EXPECT_TRUE(sprites::Find("title-t"));
    EXPECT_TRUE(sprites::Find("alpaca-body-fluffy"));
    bundles::ReadAhead("scenes/MainMenu");
    EXPECT_TRUE(sprites::Find("title-t"));
}

TEST(Bundles, ABrokenAssetLeavesTheOthersUsable) {
    // The rig is cut off and the font is no font, and both stand before the text, so the reading
    // has to go on after each failure.
    Download("1.0.52_tent.kvr",
             {{"figure", Kind::Rig, "<rig><"}, {"letters", Kind::Font, "scribble"}, {"tent", Kind::Text, "canvas"}});
    log::Capture log;
    auto request = bundles::Open("1.0.52_tent");
    PlayFrame();
    EXPECT_EQ(request.Get()->Find("tent").Text(), "canvas");
    EXPECT_TRUE(log.Has("a figure"));
}

TEST(Bundles, AnAnimatorMayBeLikeOneThatStandsFurtherDown) {
    // chick is read before the hen it is like, so the order in the bundle must not matter. egg and
    // yolk are each like the other: that can never be settled, and has to end with a message
    // instead of going round for ever.
    Download("1.0.52_coop.kvr", {{"motion/chick", Kind::Animator, "<animator like=\"hen\"/>"},
                                 {"motion/egg", Kind::Animator, "<animator like=\"yolk\"/>"},
                                 {"motion/hen", Kind::Animator, "<animator><state name=\"Peck\"/></animator>"},
                                 {"motion/yolk", Kind::Animator, "<animator like=\"egg\"/>"}});
    log::Capture log;
    bundles::Open("1.0.52_coop");
    PlayFrame();
    ASSERT_TRUE(animators::Find("chick"));
    // chick names no state itself; Peck at place 0 was taken over from hen.
    EXPECT_EQ(animators::Find("chick")->layers[0].Find("Peck"), 0);
    EXPECT_FALSE(animators::Find("egg"));
    EXPECT_TRUE(log.Has("there is no animator 'egg'"));
}

TEST(Bundles, ADownloadedTemplateIsFoundByItsName) {
    Download("1.0.52_tent.kvr", {{"camp/tent", Kind::Template, "<object name=\"Tent\"/>"}});
    // The name is known only while the bundle is open: this throws before the opening, and the
    // same line throws again after the closing.
    EXPECT_THROW(Template("camp/tent"), TemplateError);
    auto bundle = bundles::Open("1.0.52_tent");
    PlayFrame();
    // The name is that of the object inside the template, not the path it was packed under.
    EXPECT_EQ(bundle.Get()->Find().Template().Name(), "Tent");
    bundles::Close("1.0.52_tent");
    EXPECT_THROW(Template("camp/tent"), TemplateError);
}

TEST(Bundles, ATemplateAndItsDrawingMayShareAName) {
    // The drawing comes first under the shared name, so a search that left the kind out would meet
    // it instead of the template.
    Download("1.0.52_tent.kvr", {{"camp/tent", Kind::Sprites, SheetWriter().ToBytes()},
                                 {"camp/tent", Kind::Template, "<object name=\"Tent\"/>"},
                                 {"kit/button", Kind::Template, "<object name=\"Flap\"/>"}});
    // The package has a kit/button of its own, which is the one found as long as the download is
    // not open.
    EXPECT_NE(Template("kit/button").Name(), "Flap");
    auto bundle = bundles::Open("1.0.52_tent");
    PlayFrame();
    EXPECT_EQ(Template("camp/tent").Name(), "Tent");
    EXPECT_EQ(bundle.Get()->Find("kit/button").Template().Name(), "Flap") << "the downloaded one is newer";
}

TEST(Bundles, ThePackageGivesItsTextsAtOnce) {
    EXPECT_THAT(bundles::Text("AssetBundleKeys").value_or(""), testing::HasSubstr("Kitchen|101"));
    EXPECT_FALSE(bundles::Text("NoSuchText"));
}

TEST(Manifest, KnowsWhoHasWhat) {
    // An empty line parts the bundles; the first line of each block is the bundle's name, the
    // others give a kind and an asset. leaf stands in both blocks, and the first one wins.
    Manifest manifest("kit\ntemplate kit/button\nsprite leaf\nsound kit/tap\n\nlate\nsprite leaf\nsprite bud");
    EXPECT_EQ(manifest.FindBundle("KIT.kvr"), "kit");
    EXPECT_FALSE(manifest.FindBundle("ki"));
    EXPECT_EQ(*manifest.BundleOf(Kind::Sprites, "leaf"), "kit");
    EXPECT_EQ(*manifest.BundleOf(Kind::Sprites, "bud"), "late");
    // A sound is found by the last part of its name, tap for kit/tap; a template needs the whole
    // name, so button alone finds nothing.
    EXPECT_EQ(*manifest.BundleOf(Kind::Sound, "tap"), "kit");
    EXPECT_EQ(manifest.BundleOf(Kind::Template, "button"), nullptr);
}

TEST(Package, EveryTemplateAndEveryRigReads) {
    for (const std::string& name : bundles::Names(Kind::Template)) EXPECT_NO_THROW(Template(name)) << name;
    // Rigs are looked up by what follows the last slash. In a name without one, rfind gives npos,
    // and npos + 1 is 0, so the whole name is used.
    for (const std::string& name : bundles::Names(Kind::Rig))
        EXPECT_TRUE(rigs::Find(name.substr(name.rfind('/') + 1))) << name;
}

TEST(Package, PicturesAreThereWhenSomebodyLooksForThem) {
    ASSERT_TRUE(sprites::Find(bundles::Names(Kind::Sprites).front()));
    EXPECT_FALSE(sprites::Find("no such picture"));
}

TEST(Bundles, TheGameHasItsListsFromTheStart) {
    for (const char* name : {"AssetBundleKeys", "AssetBundleList", "Management/SceneManagement"})
        EXPECT_TRUE(bundles::Text(name)) << name;
}
