# editor_test(folder LINKS target...)
#
# test_<folder> from all sources of tests/<folder>. After it is linked it lists its classes, and
# each becomes a test of its own that runs on its own display.
function(editor_test folder)
    cmake_parse_arguments(ARG "" "" "LINKS" ${ARGN})
    file(GLOB sources CONFIGURE_DEPENDS ${folder}/*.cpp ${folder}/*.h)
    set(name test_${folder})
    add_executable(${name} ${sources} common/main.cpp common/RegisterTest.h)
    editor_run_moc_again(${name})
    if("kit" IN_LIST ARG_LINKS OR NOT folder MATCHES "^(codec|effects|filter|resources|system)$")
        target_sources(${name} PRIVATE common/KitSetup.cpp)
    endif()
    target_include_directories(${name} PRIVATE ${folder} common)
    target_compile_definitions(${name} PRIVATE
        TEST_DATA_DIR="${CMAKE_CURRENT_SOURCE_DIR}/data"
        PROJECT_SOURCE_DIR="${CMAKE_SOURCE_DIR}")
    target_compile_options(${name} PRIVATE -include Patience.h)
    target_link_libraries(${name} PRIVATE ${ARG_LINKS} Qt5::Test Qt5::Widgets)
    add_dependencies(${name} resources)
    if(folder STREQUAL "system")
        add_dependencies(${name} quorvale-subtitle-editor)
    endif()
    set(list ${CMAKE_CURRENT_BINARY_DIR}/${name}_classes.cmake)
    add_custom_command(TARGET ${name} POST_BUILD
        COMMAND ${CMAKE_COMMAND} -D PROGRAM=$<TARGET_FILE:${name}> -D LIST=${list}
                -D SANITIZER=${SANITIZER}
                -P ${CMAKE_CURRENT_SOURCE_DIR}/common/list-classes.cmake
        VERBATIM)
    # A program that is not built fails as one test, and does not keep the others from running.
    set(entry ${CMAKE_CURRENT_BINARY_DIR}/${name}_entry.cmake)
    file(CONFIGURE OUTPUT ${entry} @ONLY CONTENT [[
if(EXISTS "@list@")
    set(RUNNER "@CMAKE_CURRENT_SOURCE_DIR@/common/run-test")
    set(PROGRAM "@CMAKE_RUNTIME_OUTPUT_DIRECTORY@/@name@")
    include("@list@")
else()
    add_test(@name@.notBuilt false)
endif()
]])
    set_property(DIRECTORY APPEND PROPERTY TEST_INCLUDE_FILES ${entry})
endfunction()
