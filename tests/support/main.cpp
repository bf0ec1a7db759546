#include <gmock/gmock.h>

#include <cstdlib>

// Tests see no screen and no speaker; both can be given by the caller.
int main(int count, char** values) {
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    setenv("ALSOFT_DRIVERS", "null", 0);
    testing::InitGoogleMock(&count, values);
    return RUN_ALL_TESTS();
}
