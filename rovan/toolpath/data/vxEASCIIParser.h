#pragma once

#include <rovan/toolpath/data/coloredPolyLine.h>

#include <misc/core/vxAutoPointer.h>
#include <misc/core/vxstring.h>

#include <list>

namespace rovan
{

/// Reads what vxExtendedASCIIWriter writes. Blanks, tabs and semicolons separate, and lines of another kind are
/// comments.
class ROVAN_API vxEASCIIParser
{
public:
    using coloredPolyLine = rovan::coloredPolyLine;

    /// The pieces have the order of the file. A piece is white where no colour comes before it; points that stand still
    /// are left out.
    /// @returns a new list, which is empty when there is no such file
    /// @throws vxmiscException NoNumberInText for a colour or a place that is no number
    /// @throws misc::vxRangeException<float> for a colour beyond 0 to 255
    /// @throws misc::vxException for a file that can't be read
    [[nodiscard]] static misc::vxAutoPointer<std::list<coloredPolyLine>> ReadFile(const misc::vxstring& path);
};

} // namespace rovan
