# editor_module(name [SHARED] FOLDERS folder...)
#
# A library from all sources below the folders. It publishes exactly these folders and their
# sub-folders as include directories, so that a header is found by its bare name in this target and
# in those that link it, and nowhere else. New files are found by the next build.
function(editor_module name)
    cmake_parse_arguments(ARG "SHARED" "" "FOLDERS" ${ARGN})
    set(sources)
    set(folders)
    foreach(folder IN LISTS ARG_FOLDERS)
        set(top ${CMAKE_CURRENT_SOURCE_DIR}/${folder})
        file(GLOB_RECURSE found CONFIGURE_DEPENDS ${top}/*.h ${top}/*.cpp)
        list(APPEND sources ${found})
        list(APPEND folders ${top})
        file(GLOB_RECURSE below LIST_DIRECTORIES true CONFIGURE_DEPENDS ${top}/*)
        foreach(entry IN LISTS below)
            if(IS_DIRECTORY ${entry})
                list(APPEND folders ${entry})
            endif()
        endforeach()
    endforeach()
    list(FILTER sources EXCLUDE REGEX "/main\\.cpp$")  # it belongs to a program
    if(ARG_SHARED)
        add_library(${name} SHARED ${sources})
    else()
        add_library(${name} STATIC ${sources})
    endif()
    editor_run_moc_again(${name})
    list(REMOVE_DUPLICATES folders)
    target_include_directories(${name} PUBLIC ${folders})
endfunction()

# The step that finds the classes for moc runs when one of the files has changed that it knows from
# its last run. A new file is not among them, so each configuration makes the step run once.
function(editor_run_moc_again name)
    file(REMOVE ${CMAKE_CURRENT_BINARY_DIR}/${name}_autogen/timestamp)
endfunction()

# For code whose results are cut to pixels and times: no fused operations, so that every processor
# rounds alike, and all that lets the compiler use vector instructions without changing a result.
# At -O2 GCC 12 leaves the loops over pixels scalar.
function(editor_exact_math target)
    target_compile_options(${target} PRIVATE -ffp-contract=off -fno-math-errno -fno-trapping-math)
    if(NOT SANITIZER)
        target_compile_options(${target} PRIVATE -O3)
    endif()
endfunction()
