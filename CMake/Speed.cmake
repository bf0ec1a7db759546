# A clean build stays fast: the system headers that nearly every file needs are compiled once, and ccache shares
# the rest between all work trees of one machine.

find_program(CCACHE ccache)
if(CCACHE)
    set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_COMMAND} -E env
        CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_PCH_EXTSUM=1 CCACHE_MAXSIZE=20G
        CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime ${CCACHE})
endif()

# Only system headers belong here: an own header in this list would rebuild the world at each change.
set(COMMON_HEADERS
    <algorithm> <array> <chrono> <coroutine> <cstdint> <deque> <exception> <filesystem> <fstream> <functional>
    <iostream> <map> <memory> <mutex> <optional> <span> <stdexcept> <string> <string_view> <tuple> <type_traits>
    <unordered_map> <utility> <variant> <vector>
    <glm/glm.hpp> <glm/gtc/quaternion.hpp> <boost/describe.hpp> <boost/mp11.hpp>)

set(TEST_HEADERS <gmock/gmock.h> <gtest/gtest.h>)

# As CMake sets it, but for the path of the header's source, which would tell the work trees apart.
set(CMAKE_CXX_COMPILE_OPTIONS_USE_PCH -Xclang -include-pch -Xclang <PCH_FILE>)

# fast_to_build(TARGET [HEADER...]): further headers that nearly each of its files needs
function(fast_to_build target)
    set(headers ${COMMON_HEADERS} ${ARGN})
    target_precompile_headers(${target} PRIVATE ${headers})
    target_compile_options(${target} PRIVATE "SHELL:-Xclang -fno-pch-timestamp")
    # ccache reads this in place of the compiled header, whose bytes differ from work tree to work tree
    string(SHA256 sum "${headers} ${CMAKE_CXX_COMPILER_VERSION} ${CMAKE_BUILD_TYPE} ${TUNDREL_SANITIZE}")
    file(WRITE ${CMAKE_BINARY_DIR}/CMakeFiles/${target}.dir/cmake_pch.hxx.pch.sum "${sum}")
endfunction()
