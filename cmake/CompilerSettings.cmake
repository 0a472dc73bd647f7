# How everything in this repository is compiled and linked.

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)

if(NOT CMAKE_BUILD_TYPE)
    set(CMAKE_BUILD_TYPE Release)
endif()

# The static libraries go into one shared library that shows only what ROVAN_API marks.
set(CMAKE_POSITION_INDEPENDENT_CODE ON)
set(CMAKE_CXX_VISIBILITY_PRESET hidden)
set(CMAKE_VISIBILITY_INLINES_HIDDEN ON)

# Results of floating point are compared exactly: no fused multiply-add behind our back.
add_compile_options(-ffp-contract=off)

add_compile_options(-Wall -Wextra -Wconversion -Wsuggest-override)
if(CMAKE_CXX_COMPILER_ID STREQUAL "GNU" AND CMAKE_CXX_COMPILER_VERSION VERSION_LESS 13)
    # g++ 12 raises it wrongly for ordinary uses of std::string (its bug 105651), and with precompiled headers two more.
    add_compile_options(-Wno-restrict)
    if(NOT CMAKE_DISABLE_PRECOMPILE_HEADERS)
        add_compile_options(-Wno-array-bounds -Wno-stringop-overflow)
    endif()
endif()
if(NOT DEFINED CMAKE_COMPILE_WARNING_AS_ERROR)
    set(CMAKE_COMPILE_WARNING_AS_ERROR ON)
endif()
if(CMAKE_CXX_COMPILER_ID STREQUAL "Clang")
    # g++ does not count it to -Wconversion, and g++ is what the warnings are kept clean for.
    add_compile_options(-Wno-sign-conversion)
    # Debian's Boost casts numbers to enumerations that lack them.
    add_compile_options(-Wno-enum-constexpr-conversion)
endif()

find_program(CCACHE_PROGRAM ccache)
if(CCACHE_PROGRAM AND NOT CMAKE_CXX_COMPILER_LAUNCHER)
    # Paths relative to the clone let all clones share one cache. Only a debugger has to know the true folder.
    # Precompiled headers need the other two: see PrecompiledHeaders.cmake.
    set(CMAKE_CXX_COMPILER_LAUNCHER "${CMAKE_COMMAND}" -E env "CCACHE_BASEDIR=${PROJECT_SOURCE_DIR}"
        CCACHE_SLOPPINESS=pch_defines,time_macros CCACHE_PCH_EXTSUM=1)
    if(NOT CMAKE_BUILD_TYPE STREQUAL "Debug")
        list(APPEND CMAKE_CXX_COMPILER_LAUNCHER CCACHE_NOHASHDIR=1)
    endif()
    list(APPEND CMAKE_CXX_COMPILER_LAUNCHER "${CCACHE_PROGRAM}")
endif()

find_program(MOLD_PROGRAM mold)
if(MOLD_PROGRAM)
    add_link_options(-fuse-ld=mold)
endif()
