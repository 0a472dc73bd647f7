/*
 * Reads a text file of toolpath pieces line by line into a list of coloured polylines. An RGB line
 * sets the colour for the pieces that begin after it, PA begins a piece, and PE adds a point to
 * the latest one. Lines of another form are passed over.
 */
#include <rovan/toolpath/data/vxEASCIIParser.h>

#include <misc/core/codes.h>
#include <misc/core/numbertext.h>
#include <misc/core/vxTokenizer.h>
#include <misc/core/vxmiscException.h>
#include <misc/files/filesystem.h>
#include <misc/files/vxIFStream.h>

#include <cmath>

namespace rovan
{
namespace
{

using Point = cadcam::vxTPoint3d<float>;

float ReadCoordinate(const misc::vxstring& text)
{
    const auto coordinate = misc::FromString<float>(text);
    // Infinity and NaN end the reading with an exception, so they don't get into a polyline.
    if (!std::isfinite(coordinate))
        throw vxmiscException(misc::codes::NoNumberInText);
    return coordinate;
}

misc::vxColor ReadColor(const misc::vxTokenizer& line)
{
    // Token 0 is the keyword, so the shares start at 1; 51 becomes 0.2.
    const auto readShare = [&](std::size_t index)
    { return static_cast<float>(misc::FromString<std::int32_t>(line.GetToken(index)) / 255.0); };
    misc::vxColor color;
    color.SetRed(readShare(1));
    color.SetGreen(readShare(2));
    color.SetBlue(readShare(3));
    return color;
}

void AddPoint(std::vector<Point>& points, const Point& point)
{
    // The square of 1e-6: a point no farther than that from the one before is dropped.
    constexpr float SmallestSquare = 1e-12F;
    if (points.empty() || GetSquaredLength(point - points.back()) > SmallestSquare)
        points.push_back(point);
}

} // namespace

misc::vxAutoPointer<std::list<coloredPolyLine>> vxEASCIIParser::ReadFile(const misc::vxstring& path)
{
    const auto result = misc::MakeAutoPointer<std::list<coloredPolyLine>>();
    std::list<coloredPolyLine>& pieces = *result;
    // A missing file gives an empty list, not null.
    if (!misc::FileExists(path))
        return result;
    misc::vxIFStream stream(path, std::ios_base::in);
    misc::vxTokenizer line(u" \t\n;", u"\"", true);
    misc::vxColor color(1, 1, 1);
    for (misc::vxstring text; stream.GetLine(text);)
    {
        line.Tokenize(text);
        if (line.GetTokenCount() != 4)
            continue;
        const misc::vxstring& keyword = line.GetToken(0);
        if (keyword == u"RGB")
            color = ReadColor(line);
        if (keyword != u"PA" && keyword != u"PE" && keyword != u"PT")
            continue;
        // Read for PT as well, so a bad coordinate there throws too, though the point is not kept.
        const Point point = {
            ReadCoordinate(line.GetToken(1)), ReadCoordinate(line.GetToken(2)), ReadCoordinate(line.GetToken(3))};
        if (keyword == u"PA")
            pieces.push_back({{}, color});
        // A PE before the first PA has no piece to go to and is dropped.
        if (keyword != u"PT" && !pieces.empty()) // PT is a point for itself
            AddPoint(pieces.back().polyLine.GetPoints(), point);
    }
    return result;
}

} // namespace rovan
