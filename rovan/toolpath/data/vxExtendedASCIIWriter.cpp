/*
 * Turns each coloured piece that has points into one RGB line, one PA line and a PE line for each
 * further point, and passes them to the caller's stream.
 */
#include <rovan/toolpath/data/vxExtendedASCIIWriter.h>

#include <misc/core/numbertext.h>

namespace rovan
{
namespace
{

misc::vxstring Describe(const misc::vxColor& color)
{
    misc::vxstring line = u"RGB";
    // The fraction is cut off, not rounded: 0.5 gives 127.5 and is written as 127.
    for (const float share : {color.GetRed(), color.GetGreen(), color.GetBlue()})
        line += u" " + misc::ToString(static_cast<std::uint32_t>(share * 255));
    return line;
}

misc::vxstring Describe(const cadcam::vxTPoint3d<float>& point)
{
    constexpr unsigned short Decimals = 5;
    misc::vxstring text;
    for (const float coordinate : {point.x, point.y, point.z})
        text += misc::ToString(coordinate, Decimals) + u" ";
    return text;
}

} // namespace

void vxExtendedASCIIWriter::Write(const std::list<coloredPolyLine>& pieces)
{
    for (const coloredPolyLine& piece : pieces)
    {
        const auto& points = piece.polyLine.GetPoints();
        if (!points.empty())
            m_stream << Describe(piece.color) + u"\n";
        for (std::size_t index = 0; index < points.size(); ++index)
            m_stream << (index == 0 ? u"PA " : u"PE ") + Describe(points[index]) + u"\n";
    }
    // Text still held back goes out now, so that the stream's state tells the caller of a failed
    // write.
    m_stream.flush();
}

} // namespace rovan
