#include <cadcam/contours/vx2dContourSplit.h>

#include <cadcam/curves/making/splitbyline.h>
#include <cadcam/curves/visitgeometry.h>

namespace intersect
{
namespace
{

using cadcam::vx2dArc;
using cadcam::vx2dContour;
using cadcam::vx2dGeometry;
using cadcam::vx2dLine;
using cadcam::vx2dPoint;
using cadcam::vx2dPolyLine;

class Splitter
{
public:
    Splitter(const vx2dLine<double>& cuttingLine, ImpossibleSplitOption option)
        : m_cuttingLine(cuttingLine), m_option(option)
    {
    }

    void Split(const vx2dGeometry<double>& curve)
    {
        cadcam::VisitGeometry(
            curve,
            [this](const vx2dLine<double>& line) { SplitLine(line); },
            [this](const vx2dArc<double>& arc) { Append(SplitArcByLine(arc, m_cuttingLine)); },
            [this](const vx2dContour<double>& contour)
            {
                for (const auto& element : contour.GetElements())
                    Split(*element);
            },
            [this](const vx2dPolyLine<double>& polyLine)
            {
                const auto& points = polyLine.GetPoints();
                for (std::size_t i = 1; i < points.size(); ++i)
                    SplitLine({points[i - 1], points[i]});
            },
            [](const vx2dPoint<double>&) { throw misc::vxException(0, u"Unable to split a point"); });
    }

    [[nodiscard]] vx2dContourSplit GetResult() && { return std::move(m_result); }

private:
    void SplitLine(const vx2dLine<double>& line)
    {
        if (const auto pieces = SplitLineByLine(line, m_cuttingLine))
            Append(*pieces);
        else
            AppendUnsplit(line);
    }

    template <class Kind>
    void Append(const SplitPieces<Kind>& pieces)
    {
        for (const Kind& piece : pieces.left)
            m_result.first.PushBack(piece);
        for (const Kind& piece : pieces.right)
            m_result.second.PushBack(piece);
    }

    void AppendUnsplit(const vx2dLine<double>& line)
    {
        using enum ImpossibleSplitOption;
        switch (m_option)
        {
        case ToFirst:
            return m_result.first.PushBack(line);
        case ToSecond:
            return m_result.second.PushBack(line);
        case ToBoth:
            m_result.first.PushBack(line);
            return m_result.second.PushBack(line);
        case Skip:
            return;
        case Throw:
            throw misc::vxException(0, u"Split geoemtry impossible");
        }
        throw misc::vxException(0, u"Unknown type of impossible split option");
    }

    const vx2dLine<double>& m_cuttingLine;
    ImpossibleSplitOption m_option;
    vx2dContourSplit m_result;
};

} // namespace

vx2dContourSplit SplitByLine(const vx2dGeometry<double>& curve, const vx2dLine<double>& cuttingLine,
                             ImpossibleSplitOption option)
{
    Splitter splitter(cuttingLine, option);
    splitter.Split(curve);
    return std::move(splitter).GetResult();
}

} // namespace intersect
