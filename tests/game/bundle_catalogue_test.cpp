#include "game/bundles/bundle_catalogue.h"

#include <gmock/gmock.h>

#include <filesystem>

#include "engine/app/system.h"
#include "engine/assets/bundles.h"
#include "engine/base/log.h"
#include "engine/data/files.h"
#include "support/frames.h"

using namespace tundrel;
using testing::ElementsAre;
using testing::UnorderedElementsAre;

namespace {

std::filesystem::path Config() { return engine::app::HomeFolder() / BundleCatalogue::ConfigName; }

void Download(const std::string& file) {
    std::filesystem::create_directories(engine::bundles::DownloadsPath());
    engine::ReplaceFile(std::filesystem::path(engine::bundles::DownloadsPath()) / file, "x");
}

std::vector<std::string> Downloads() {
    std::vector<std::string> names;
    for (const auto& file : std::filesystem::directory_iterator(engine::bundles::DownloadsPath()))
        names.push_back(file.path().filename());
    return names;
}

/// What a run of the game finds that starts with this record.
BundleCatalogue StartWith(const std::vector<AssetVersionElement>& elements) {
    engine::ReplaceFile(Config(), engine::json::Write(AssetBundleVersionSetup{elements}));
    BundleCatalogue catalogue;
    catalogue.LoadAssetBundleVersionConfig();
    return catalogue;
}

}  // namespace

TEST(BundleCatalogue, PathsFollowTheVersionInUse) {
    Download("1.0.52_barn.kvr");
    Download("1.0.40_gate");
    Download("1.0.100_house.kvr");
    const auto catalogue = StartWith({{"barn", "1.0.52_barn", "1.0.52"},
                                      {"gate", "1.0.40_gate", "1.0.40"},
                                      {"house", "1.0.100_house.kvr", "1.0.100"},
                                      {"sky", "1.0.52_sky", "1.0.52"}});
    const auto downloads = engine::bundles::DownloadsPath() + "/", package = engine::bundles::PackagePath() + "/";
    const std::pair<const char*, std::string> cases[] = {{"barn", downloads + "1.0.52_barn.kvr"},
                                                         {"gate", downloads + "1.0.40_gate"},
                                                         {"house", downloads + "1.0.100_house.kvr"},
                                                         {"sky", package + "sky.kvr"},  // recorded, but gone
                                                         {"Meadow", package + "meadow.kvr"}};
    for (const auto& [bundle, path] : cases) EXPECT_EQ(catalogue.GetAssetBundleItemPath(bundle), path);
    EXPECT_TRUE(catalogue.AssetBundleExist("barn", true));
    EXPECT_FALSE(catalogue.AssetBundleExist("sky", true));
    EXPECT_TRUE(catalogue.AssetBundleExist("basesystembase", false));

    BundleCatalogue::IsVersionOfServer = [](const std::string& file) { return file != "1.0.52_barn"; };
    EXPECT_FALSE(catalogue.AssetBundleExist("barn", false));
    BundleCatalogue::IsVersionOfServer = nullptr;
}

TEST(BundleCatalogue, FinishedDownloadsAreUsedFromTheNextStartOn) {
    for (const char* file :
         {"1.0.52_old_barn.kvr", "1.0.60_old_barn.kvr", "1.0.52_barn.kvr", "1.0.52_very_old_barn.kvr"})
        Download(file);
    const auto catalogue = StartWith({{"", "1.0.52_old_barn", "1.0.52", "1.0.60_old_barn", "1.0.60"},
                                      {"gate", "", "", "1.0.60_gate", "1.0.60"}});  // still on its way
    const auto& element = catalogue.assetBundleSetup.assetVersionElements[0];
    EXPECT_EQ(element.conversionBundleName, "old_barn");
    EXPECT_EQ(element.originFileName, "1.0.60_old_barn");
    EXPECT_EQ(element.newFileName, "");
    EXPECT_EQ(catalogue.assetBundleSetup.assetVersionElements[1].newVersion, "1.0.60");
    // other bundles whose names contain this one keep theirs
    EXPECT_THAT(Downloads(),
                UnorderedElementsAre("1.0.60_old_barn.kvr", "1.0.52_barn.kvr", "1.0.52_very_old_barn.kvr"));
}

TEST(BundleCatalogue, ADamagedDownloadGoesWithItsRecord) {
    Download("1.0.52_barn.kvr");
    Download("1.0.50_barn.kvr");
    Download("1.0.52_gate.kvr");
    auto catalogue = StartWith({{"gate", "1.0.52_gate", "1.0.52"}, {"barn", "1.0.52_barn", "1.0.52"}});
    catalogue.DropDamaged("barn");
    catalogue.DropDamaged("");
    EXPECT_THAT(Downloads(), ElementsAre("1.0.52_gate.kvr"));
    ASSERT_EQ(catalogue.assetBundleSetup.assetVersionElements.size(), 1u);
    EXPECT_TRUE(catalogue.CheckVersion("1.0.52_gate"));
}

TEST(BundleCatalogue, NamesFromOutsideNeverLeadOutOfTheFolder) {
    for (const char* name : {"", "..", "../save", "a/b", "a\\b", "/etc/passwd", "a..b", "a\nb", "caf\xC3\xA9"})
        EXPECT_FALSE(BundleCatalogue::IsPlainName(name)) << name;
    EXPECT_TRUE(BundleCatalogue::IsPlainName("1.0.52_kvritem_booth mobile-3.kvr"));

    engine::ReplaceFile(engine::app::HomeFolder() / "save.kvr", "x");
    std::filesystem::create_directories(engine::bundles::DownloadsPath());
    auto catalogue = StartWith({{"barn", "../save", "1.0.52"}});
    EXPECT_FALSE(catalogue.HasPersistentAssetBundle("barn"));
    EXPECT_EQ(catalogue.GetAssetBundleItemPath("barn"), engine::bundles::PackagePath() + "/barn.kvr");
    catalogue.DropDamaged("barn");
    EXPECT_TRUE(std::filesystem::exists(engine::app::HomeFolder() / "save.kvr"));
    engine::log::Capture log;
    catalogue.SetVersionConfig("1.0.52_../../x", true);
    EXPECT_TRUE(log.Has("can't be called"));
}

TEST(BundleCatalogue, TheRecordIsWrittenASecondAfterItsLastChange) {
    BundleCatalogue catalogue;
    const auto play = [&](int frames) {
        for (int i = 0; i < frames; ++i) {
            PlayFrame(0.1);
            catalogue.CheckBundleConfigSave();
        }
    };
    for (const char* file : {"1.0.52_a", "1.0.52_b_c", "1.0.53_a"}) {
        catalogue.SetVersionConfig(file, false);
        play(5);
    }
    EXPECT_FALSE(std::filesystem::exists(Config()));
    std::filesystem::create_directory(Config());  // it can't be written now
    play(7);
    std::filesystem::remove(Config());
    play(11);
    EXPECT_EQ(engine::ReadFile(Config()),
              R"({"assetVersionElements":[{"conversionBundleName":"a","originFileName":"","originVersion":"",)"
              R"("newFileName":"1.0.53_a","newVersion":"1.0.53"},{"conversionBundleName":"b_c","originFileName":"",)"
              R"("originVersion":"","newFileName":"1.0.52_b_c","newVersion":"1.0.52"}]})");
}
