/*
 * Checks which addresses are handed to the system for opening, and that the home folder is made
 * when it is not there.
 */
#include "engine/app/system.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(System, OpensOnlyAddressesOfPagesAndLetters) {
    std::vector<std::string> opened;
    // Takes the place of the system: addresses that get through are noted, and no browser opens.
    app::Pretend().openUrl = [&](const std::string& url) {
        opened.push_back(url);
        return true;
    };
    EXPECT_TRUE(app::OpenUrl("https://example.org/a?b=c"));
    // Escaped, the & becomes %26 and does not begin another field of the letter.
    EXPECT_TRUE(app::OpenUrl("mailto:farm@example.org?subject=" + app::EscapeUrl("Lost & found")));
    for (const char* url : {"", "file:///etc/passwd", "--help", "javascript:1", "https://a b", "https://a\nb"})
        EXPECT_FALSE(app::OpenUrl(url)) << url;
    EXPECT_EQ(opened, (std::vector<std::string>{"https://example.org/a?b=c",
                                                "mailto:farm@example.org?subject=Lost%20%26%20found"}));
}

TEST(System, HomeIsMadeWhenItIsMissing) {
    auto folder = std::filesystem::temp_directory_path() / "tundrel home" / "deep";
    app::SetHomeFolder(folder);
    EXPECT_TRUE(std::filesystem::is_directory(app::HomeFolder()));
    EXPECT_GT(app::FreeMegabytes(), 0);
    // Two folders were missing and made, so the upper one is removed.
    std::filesystem::remove_all(folder.parent_path());
}
