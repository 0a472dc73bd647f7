#pragma once

#include <rovan/toolpath/data/vxEASCIIParser.h>

#include <misc/files/vxOFStream.h>

#include <list>

namespace rovan
{

/// Writes pieces of toolpaths as lines of text that other programs read, too:
///
///     RGB 255 127 0                   the colour, before each piece
///     PA 1.00000 -2.50000 0.00000     where it begins
///     PE 4.00000 -2.50000 0.00000     where it goes on
class ROVAN_API vxExtendedASCIIWriter
{
public:
    /// @param stream open, and lives longer. Its state tells whether all could be written
    explicit vxExtendedASCIIWriter(misc::vxOFStream& stream) noexcept : m_stream(stream) {}

    /// Pieces without points are left out.
    void Write(const std::list<coloredPolyLine>& pieces);

private:
    misc::vxOFStream& m_stream;
};

} // namespace rovan
