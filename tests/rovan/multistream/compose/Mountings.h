#pragma once

#include <rovan/operations/input/vxRovanCADCAMInputOperation.h>

#include <sstream>

namespace tests
{

/// Mountings as a text: "main<A sub<!B@main" has the part A on main, and B on sub, to where it brings its stock from
/// main.
inline vxRovanCADCAMInputOperation::Mountings ReadMountings(const std::string& text)
{
    vxRovanCADCAMInputOperation::Mountings mountings;
    std::istringstream words(text);
    for (std::string word; words >> word;)
    {
        const std::size_t arrow = word.find('<');
        const std::size_t source = std::min(word.find('@'), word.size());
        const bool transfersStock = word[arrow + 1] == '!';
        const std::size_t object = arrow + (transfersStock ? 2 : 1);
        mountings.emplace_back(word.substr(0, arrow), word.substr(object, source - object), transfersStock);
        if (source < word.size())
            mountings.back().stockSource = word.substr(source + 1);
    }
    return mountings;
}

inline std::string Describe(const vxRovanCADCAMInputOperation::Mountings& mountings)
{
    std::string text;
    for (const vxRovanOperationDefines::Mounting& each : mountings)
    {
        text += (text.empty() ? "" : " ") + each.mountPoint.ToAscii() + (each.transfersStock ? "<!" : "<") +
                each.object.ToAscii();
        if (!each.stockSource.empty())
            text += "@" + each.stockSource.ToAscii();
    }
    return text;
}

} // namespace tests
