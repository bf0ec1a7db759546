set(LONGEST 3600)   # seconds: only what hangs takes so long, also where others need the processor

# Read by ctest before it runs: one entry for each test suite, as a process for each single test would cost minutes.
# The longest ones, which would still run when all others are done, are shared by several.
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
        set(parts 1)
        if(name MATCHES "^(Lessons/EveryTutorial|Seeds/Ledger)$")
            set(parts 4)
        elseif(name MATCHES "^Screens/")
            set(parts 8)
        endif()
        if(parts EQUAL 1)
            add_test("${prefix}${name}" ${program} --gtest_brief=1 "--gtest_filter=${suite}*")
            set_tests_properties("${prefix}${name}" PROPERTIES TIMEOUT ${LONGEST})
            continue()
        endif()
        math(EXPR last "${parts} - 1")
        foreach(part RANGE ${last})
            add_test("${prefix}${name} ${part}" ${program} --gtest_brief=1 "--gtest_filter=${suite}*")
            set_tests_properties("${prefix}${name} ${part}" PROPERTIES TIMEOUT ${LONGEST}
                ENVIRONMENT "GTEST_TOTAL_SHARDS=${parts};GTEST_SHARD_INDEX=${part}")
        endforeach()
    endforeach()
endfunction()
