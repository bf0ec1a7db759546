# Read by ctest before it runs: one entry for each test suite, as a process for each single test would cost minutes.
# The longest one, which would still run when all others are done, is shared by four.
function(add_suites program prefix)
    execute_process(COMMAND ${program} --gtest_list_tests OUTPUT_VARIABLE list RESULT_VARIABLE result)
    if(result)
        add_test(${program} ${program} --gtest_list_tests)   # fails, and shows why
        return()
    endif()
    string(REGEX MATCHALL "(^|\n)[^ \n]+\\.[^\n]*" suites "${list}")
    foreach(suite IN LISTS suites)
        string(REGEX REPLACE "\n|( *#.*)" "" suite "${suite}")
        string(REGEX REPLACE "\\.$" "" name "${suite}")
        if(NOT name STREQUAL "Lessons/EveryTutorial")
            add_test("${prefix}${name}" ${program} --gtest_brief=1 "--gtest_filter=${suite}*")
            set_tests_properties("${prefix}${name}" PROPERTIES TIMEOUT 600)
            continue()
        endif()
        foreach(part RANGE 3)
            add_test("${prefix}${name} ${part}" ${program} --gtest_brief=1 "--gtest_filter=${suite}*")
            set_tests_properties("${prefix}${name} ${part}" PROPERTIES TIMEOUT 600
                ENVIRONMENT "GTEST_TOTAL_SHARDS=4;GTEST_SHARD_INDEX=${part}")
        endforeach()
    endforeach()
endfunction()
