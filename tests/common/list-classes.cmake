# Writes one add_test for each class that PROGRAM names; every line is "Class" or "Class label". Where
# the program lies is left to the reader of the list: its folder may be renamed or copied.
execute_process(COMMAND ${PROGRAM} --list OUTPUT_VARIABLE lines COMMAND_ERROR_IS_FATAL ANY
                OUTPUT_STRIP_TRAILING_WHITESPACE)
get_filename_component(program ${PROGRAM} NAME)
string(REPLACE "\n" ";" lines "${lines}")
set(text "")
foreach(line IN LISTS lines)
    string(REPLACE " " ";" words "${line}")
    list(POP_FRONT words class)
    set(cost 0)
    if(line MATCHES " slow")
        set(cost 100)
    endif()
    string(APPEND text "add_test(${program}.${class} \"\${RUNNER}\" \"\${PROGRAM}\" ${class})\n")
    string(APPEND text "set_tests_properties(${program}.${class} PROPERTIES TIMEOUT 1800 COST ${cost}"
                       " LABELS \"${words}\" ENVIRONMENT \"SANITIZER=${SANITIZER}\""
                       " SKIP_REGULAR_EXPRESSION \"SKIP +: [A-Za-z]+::initTestCase\")\n")
endforeach()
file(WRITE ${LIST} "${text}")
# On a full disk that leaves an empty list without a word, and no test would run.
file(READ ${LIST} written)
if(NOT "${written}" STREQUAL "${text}")
    message(FATAL_ERROR "Cannot write ${LIST}")
endif()
