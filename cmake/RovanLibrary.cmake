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

    if(library_NAME STREQUAL "platform") # the first of them
        rovan_precompile(${target} ${standard_headers})
    else()
        target_precompile_headers(${target} REUSE_FROM rovan_platform)
    endif()
endfunction()
