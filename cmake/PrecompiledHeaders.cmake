# The standard headers are precompiled once for the libraries, and once, with GoogleTest, for the tests. An instrumented
# build leaves that out (CMAKE_DISABLE_PRECOMPILE_HEADERS), so that it shows which file includes too little.

set(standard_headers
    <algorithm> <array> <atomic> <charconv> <chrono> <cmath> <functional> <iterator> <limits> <map> <memory> <mutex>
    <numbers> <optional> <ranges> <set> <span> <string> <string_view> <system_error> <tuple> <type_traits> <utility>
    <vector>)

# rovan_precompile(TARGET header...)
#
# Others use them with target_precompile_headers(... REUSE_FROM TARGET).
function(rovan_precompile target)
    target_precompile_headers(${target} PRIVATE ${ARGN})
    if(CCACHE_PROGRAM AND CMAKE_CXX_COMPILER_LAUNCHER)
        set_target_properties(${target} PROPERTIES
            CXX_COMPILER_LAUNCHER "${PROJECT_SOURCE_DIR}/cmake/sum-precompiled;${CMAKE_CXX_COMPILER_LAUNCHER}")
    endif()
endfunction()
