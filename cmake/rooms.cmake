# A room is a folder with sources. Its files are found by themselves, so adding one needs no line here.
#   *_test.cpp   belongs to the tests of the program part that the room is in
#   other *.cpp  belong to the room's OBJECT library

find_package(GTest REQUIRED)
include(GoogleTest)

# room_sources(OUT_SOURCES OUT_TESTS folder): the sources directly in `folder`.
function(room_sources outSources outTests folder)
    file(GLOB sources CONFIGURE_DEPENDS ${folder}/*.cpp)
    set(tests ${sources})
    list(FILTER tests INCLUDE REGEX "_test\\.cpp$")
    list(FILTER sources EXCLUDE REGEX "_test\\.cpp$")
    set(${outSources} ${sources} PARENT_SCOPE)
    set(${outTests} ${tests} PARENT_SCOPE)
endfunction()

# compile_together(target sources...): a room's sources go to the compiler several at once, which makes the headers'
# templates only once for all: half the work. What is changed later is compiled alone: tools/build takes it off the list.
option(HALVRIC_BATCHES "Compile several sources at once" OFF)
if(HALVRIC_BATCHES)
    set_property(DIRECTORY ${CMAKE_SOURCE_DIR} APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS tools/batches)
    if(${CMAKE_SOURCE_DIR}/tools/batches IS_NEWER_THAN ${CMAKE_BINARY_DIR}/batches.cmake) # also where there is none
        execute_process(COMMAND tools/batches WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}
            OUTPUT_FILE ${CMAKE_BINARY_DIR}/batches.cmake COMMAND_ERROR_IS_FATAL ANY)
    endif()
    include(${CMAKE_BINARY_DIR}/batches.cmake)
endif()

function(compile_together target)
    if(NOT HALVRIC_BATCHES)
        return()
    endif()
    foreach(source IN LISTS ARGN)
        file(REAL_PATH ${source} path BASE_DIRECTORY ${CMAKE_CURRENT_SOURCE_DIR})
        file(RELATIVE_PATH path ${CMAKE_SOURCE_DIR} ${path})
        if(DEFINED batch_of_${path})
            set_source_files_properties(${source} PROPERTIES UNITY_GROUP ${batch_of_${path}})
        endif()
    endforeach()
    set_target_properties(${target} PROPERTIES UNITY_BUILD ON UNITY_BUILD_MODE GROUP)
    # g++ 12 takes the file-local types of an included source for a header's, and where much is inlined it sees short texts
    # written beyond their end.
    target_compile_options(${target} PRIVATE
        $<$<CXX_COMPILER_ID:GNU>:-Wno-subobject-linkage -Wno-array-bounds -Wno-stringop-overflow>)
endfunction()

# add_rooms(part folders... ): one OBJECT library `part_folder` for each folder that has sources. Sets part_OBJECTS and
# part_TESTS in the caller. All share the precompiled header of the target `precompiled`.
function(add_rooms part)
    file(GLOB_RECURSE all CONFIGURE_DEPENDS RELATIVE ${CMAKE_CURRENT_SOURCE_DIR} *.cpp)
    foreach(source IN LISTS all)
        get_filename_component(folder ${source} DIRECTORY)
        if(NOT folder IN_LIST ARGN)
            message(FATAL_ERROR "${part}/${source} would never be built: name its folder in add_rooms of ${part}/CMakeLists.txt")
        endif()
    endforeach()
    set(objects)
    set(allTests)
    foreach(folder IN LISTS ARGN)
        room_sources(sources tests ${CMAKE_CURRENT_SOURCE_DIR}/${folder})
        list(APPEND allTests ${tests})
        string(REPLACE "/" "_" target ${part}_${folder})
        add_library(${target} OBJECT ${sources})
        target_link_libraries(${target} PRIVATE ${part}_needs)
        target_precompile_headers(${target} REUSE_FROM precompiled)
        compile_together(${target} ${sources})
        list(APPEND objects ${target})
    endforeach()
    set(${part}_OBJECTS ${objects} PARENT_SCOPE)
    set(${part}_TESTS ${allTests} PARENT_SCOPE)
endfunction()

# add_room_tests(name sources... LINK libraries...): a test program whose cases run each in a process of its own.
function(add_room_tests name)
    cmake_parse_arguments(PARSE_ARGV 1 arg "" "" "LINK")
    add_executable(${name} ${arg_UNPARSED_ARGUMENTS})
    target_link_libraries(${name} PRIVATE ${arg_LINK} GTest::gmock GTest::gtest_main)
    target_precompile_headers(${name} REUSE_FROM precompiled)
    compile_together(${name} ${arg_UNPARSED_ARGUMENTS})
    target_compile_options(${name} PRIVATE $<$<CXX_COMPILER_ID:GNU>:-Wno-error>) # ./test compiles them with clang
    gtest_discover_tests(${name} DISCOVERY_MODE PRE_TEST WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}
        PROPERTIES TIMEOUT 120)
endfunction()

# add_shared(name rooms...): a shared library made of whole rooms.
function(add_shared name)
    add_library(${name} SHARED)
    foreach(room IN LISTS ARGN)
        target_sources(${name} PRIVATE $<TARGET_OBJECTS:${room}>)
    endforeach()
    set_target_properties(${name} PROPERTIES LINKER_LANGUAGE CXX)
    target_link_options(${name} PRIVATE LINKER:-Bsymbolic-functions) # its own calls need no table
endfunction()
