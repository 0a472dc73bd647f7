#pragma once

#include <rovan/clif/vxCLIFCommand.h>

/// Whether two commands of any kind are equal.
class ROVAN_API vxCLIFCommandComparator
{
public:
    /// A command equals itself, even where it holds a number that isn't one. The rules of arcs look at the first one.
    [[nodiscard]] static bool Compare(const vxCLIFCommand& first, const vxCLIFCommand& second);

    /// Empty pointers are equal to each other only.
    [[nodiscard]] static bool Compare(const misc::vxAutoPointer<vxCLIFCommand>& first,
                                      const misc::vxAutoPointer<vxCLIFCommand>& second);
};
