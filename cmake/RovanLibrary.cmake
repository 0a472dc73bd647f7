# rovan_library(NAME platform [DEPENDS target...])
#
# Makes the static library rovan_platform, to be linked as rovan::platform, from all *.cpp below the current folder.
# New files are found by the next build.
function(rovan_library)
    cmake_parse_arguments(PARSE_ARGV 0 library "" "NAME" "DEPENDS")
    set(target "rovan_${library_NAME}")

    file(GLOB_RECURSE sources CONFIGURE_DEPENDS "${CMAKE_CURRENT_SOURCE_DIR}/*.cpp")
    if(NOT sources)
        set(sources "${CMAKE_CURRENT_BINARY_DIR}/no_sources_yet.cpp")
        file(CONFIGURE OUTPUT "${sources}" CONTENT "")
    endif()

    add_library(${target} STATIC ${sources})
    add_library(rovan::${library_NAME} ALIAS ${target})
    target_include_directories(${target} PUBLIC "${PROJECT_SOURCE_DIR}/libraries" "${PROJECT_SOURCE_DIR}")
    target_link_libraries(${target} PUBLIC ${library_DEPENDS})

    if(ROVAN_FOLDER_FILES AND NOT library_NAME STREQUAL "platform")
        rovan_compile_by_folder(${target} ${sources})
    endif()

    if(library_NAME STREQUAL "platform") # the first of them
        rovan_precompile(${target} ${standard_headers})
    else()
        target_precompile_headers(${target} REUSE_FROM rovan_platform)
    endif()
endfunction()

# Compiles up to ROVAN_FOLDER_FILES sources of one folder together, so that templates which all of them use are made once.
# Names in their anonymous namespaces must therefore differ.
function(rovan_compile_by_folder target)
    set_target_properties(${target} PROPERTIES UNITY_BUILD ON UNITY_BUILD_MODE GROUP)
    # For the compiler a source that is included is a header, in which a class may not use what is local to a file.
    target_compile_options(${target} PRIVATE -Wno-subobject-linkage)
    foreach(source IN LISTS ARGN)
        file(RELATIVE_PATH folder "${CMAKE_CURRENT_SOURCE_DIR}/.." "${source}")
        get_filename_component(folder "${folder}" DIRECTORY)
        string(MAKE_C_IDENTIFIER "${folder}" folder)
        list(APPEND ${folder} "${source}")
        list(LENGTH ${folder} count)
        math(EXPR part "(${count} - 1) / ${ROVAN_FOLDER_FILES}")
        set_source_files_properties("${source}" PROPERTIES UNITY_GROUP "${folder}_${part}")
    endforeach()
endfunction()
