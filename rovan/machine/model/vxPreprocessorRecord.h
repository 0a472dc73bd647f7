#pragma once

#include <misc/core/vxstring.h>

#include <cstdint>

namespace rovan
{

/// A script that works on the operations before they are simulated.
struct ROVAN_API vxPreprocessorRecord
{
    enum Type : std::int32_t
    {
        Other = 0,
        Inserter = 1
    };

    misc::vxstring fileName; ///< the script's full path
    misc::vxstring instance; ///< the script's variable that holds the preprocessor
    Type type = Other;

    bool operator==(const vxPreprocessorRecord&) const = default;
};

} // namespace rovan
