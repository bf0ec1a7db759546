#include "online/backend/bundle_downloads.h"

#include <gmock/gmock.h>

#include "engine/assets/bundles.h"
#include "engine/data/files.h"
#include "engine/data/sha256.h"
#include "online/phones.h"

using namespace tundrel;

namespace {

struct Downloader : engine::Component, BundleDownloads {
    engine::Component& Host() override { return *this; }
    engine::Backend& GetBackend() override { return *engine::Services::Get().backend; }
    using BundleDownloads::LoadIndex;
    using BundleDownloads::UpdateDownstates;
};

struct DownloadTest : testing::Test {
    Phones phones;
    Downloader* client = nullptr;
    std::string index;

    DownloadTest() {
        phones.server->files = engine::app::HomeFolder() / "far";
        phones.Take("phone");
        client = &engine::Object::Make("Downloads").Add<Downloader>();
    }
    void Offer(const std::string& version, const std::string& asset, const std::string& bytes,
               const std::string& sent) {
        const std::string file = version + "_" + asset;
        engine::StoreFile(phones.server->files / (file + (version == "1.0.47" ? "" : ".kvr")), sent);
        index += file + "|" + asset + "|" + std::to_string(bytes.size()) + " " + engine::Sha256(bytes) + "\r\n";
        client->LoadIndex(index);
    }
    static bool IsThere(const std::string& file) {
        return std::filesystem::exists(std::filesystem::path(engine::bundles::DownloadsPath()) / file);
    }
};

}  // namespace

TEST_F(DownloadTest, OnlyWholeFilesArePutInPlace) {
    index = "nonsense\n\n../up|up\n";
    Offer("1.0.52", "barn", "a barn", "a barn");
    Offer("1.0.47", "old_tent", "a tent", "a tent");
    Offer("1.0.52", "cart", "a cart", "a cat");
    Offer("1.0.52", "plough", "a plough", "");
    phones.line->SetDelay(0.5);
    client->Download({"barn", "old_tent", "cart", "plough", "up", "unknown"}, "HikeModeAssets");
    PlayFrames(3);
    EXPECT_TRUE(client->IsDownloadingBundle("1.0.52_barn"));
    EXPECT_LT(client->GetDownloadPercentage("HikeModeAssets", false), 100);
    EXPECT_FALSE(IsThere("1.0.52_barn.kvr"));
    const int asked = phones.line->Asked();
    client->Download({"barn"}, "HikeModeAssets");
    EXPECT_EQ(phones.line->Asked(), asked) << "it is at it already";
    PlayFrames(60);
    EXPECT_TRUE(IsThere("1.0.52_barn.kvr"));
    EXPECT_TRUE(IsThere("1.0.47_old_tent"));
    EXPECT_FALSE(IsThere("1.0.52_cart.kvr"));
    EXPECT_FALSE(IsThere("1.0.52_plough.kvr"));
    for (const auto& file : std::filesystem::directory_iterator(engine::bundles::DownloadsPath()))
        EXPECT_NE(file.path().extension(), ".part") << file.path();
    EXPECT_EQ(client->GetDownloadPercentage("HikeModeAssets", false), 100);
    EXPECT_EQ(client->GetDownloadPercentage("", true), 100);
    EXPECT_TRUE(client->CheckCorrectVersion("1.0.52_barn"));
    EXPECT_FALSE(client->CheckCorrectVersion("1.0.51_barn"));
}

TEST_F(DownloadTest, AFullPhoneWaitsForRoom) {
    Offer("1.0.52", "barn", "a barn", "a barn");
    engine::app::Pretend().freeMegabytes = 20;
    client->Download({"barn"}, "HikeModeAssets");
    engine::app::Pretend().freeMegabytes = 2000;
    client->Download({"barn"}, "HikeModeAssets");
    PlayFrames(10);
    EXPECT_FALSE(IsThere("1.0.52_barn.kvr"));
    client->CheckDiskSpace();
    client->Download({"barn"}, "HikeModeAssets");
    PlayFrames(10);
    EXPECT_TRUE(IsThere("1.0.52_barn.kvr"));
}
