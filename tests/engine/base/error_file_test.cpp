/*
 * Fills an error file beyond its limit and checks that old lines go, recent ones stay.
 */
#include "engine/base/error_file.h"

#include <gmock/gmock.h>

#include "engine/app/system.h"
#include "engine/base/log.h"
#include "engine/data/files.h"

namespace engine {

TEST(ErrorFile, HoldsWhatWentWrongLately) {
    const auto file = app::HomeFolder() / "errors.txt";
    ReplaceFile(file, std::string(90'000, 'x') + "\n" + std::string(100, 'y') + "\n");
    log::KeepErrors(file);
    for (int i = 0; i < 1000; ++i) log::Error("the roof leaks");
    log::Warning("rain comes");
    log::Info("a fine day");
    const auto text = ReadFile(file);
    EXPECT_THAT(text, testing::StartsWith(std::string(100, 'y') + "\n"));
    EXPECT_THAT(text, testing::EndsWith(" warning: rain comes\n"));
    // First and last find agree, so a thousand equal errors didn't leave a thousand lines.
    EXPECT_EQ(text.find("roof"), text.rfind("roof"));
    log::KeepErrors({});
}

}  // namespace engine
