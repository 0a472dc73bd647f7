/*
 * Flattens the tree of passes, slices, sections and fits into one list of moves, and a list of
 * arcs that point into it by index. CollectSourceMoves walks the tree and counts the place of each
 * section, while Collector numbers the moves and applies the optional matrix to moves and arcs
 * alike. FindCommonOrientation works on the finished list.
 */
#include <post/toolpaths/sourcemoves.h>

#include <post/toolpaths/arcs.h>
#include <post/vxPostException.h>

#include <cadcam/toolpath/vxTPLink.h>
#include <cadcam/values/vectors.h>

namespace post
{
namespace
{

using Matrix = vxMachDef::Matrix;

// Link codes are taken over as move types unchanged, so the numbers of both have to agree. The
// range is checked before the cast, so that no code below 0 or above Retract gets through.
vxPostedMove::Type GetMoveType(const cadcam::vxTPSection& section)
{
    if (!section.IsLink())
        return vxPostedMove::Contour;
    const std::int32_t code = static_cast<const cadcam::vxTPLink&>(section).GetCode();
    if (code < 0 || code > static_cast<std::int32_t>(vxPostedMove::Retract))
        throw vxPostException(codes::UnknownMoveType);
    return static_cast<vxPostedMove::Type>(code);
}

// A section without attribute 19 gives false, although a stored 0 gives true.
bool GetFlag1(const cadcam::vxTPSection& section)
{
    if (!section.IsSet<19>())
        return false;
    const auto value = section.Get<19>();
    return value == 0 || value == 2;
}

class Collector
{
public:
    Collector(const std::optional<Matrix>& place, bool hasExtendedData)
        : m_place(place), m_hasExtendedData(hasExtendedData)
    {
    }

    void AddSection(const cadcam::vxTPSection& section, ArcPlace place)
    {
        MoveNotes notes{.type = GetMoveType(section), .flag1 = GetFlag1(section), .hasExtendedData = m_hasExtendedData};
        place.fit = 0;
        for (const auto& fit : section.GetParts())
        {
            AddFit(*fit, notes, place);
            ++place.fit;
        }
    }

    [[nodiscard]] SourceMoves& GetSources() noexcept { return m_sources; }

private:
    // All moves of an arc share one number, those of a polyline get one each. From 5 on, an arc of
    // three moves has 5, 5, 5 and the next fit starts at 6; a polyline has 5, 6, 7 and the next
    // starts at 8.
    void AddFit(const cadcam::vxTPSectionFit& fit, MoveNotes notes, const ArcPlace& place)
    {
        // A fit without moves doesn't count as an arc: it would use up a number, and its last
        // index would lie before its first.
        const bool isArc = !fit.IsPolyLineFit() && fit.GetMoveCount() > 0;
        if (isArc)
            AddArc(static_cast<const cadcam::vxTPHelixFit&>(fit), place);
        bool isFirst = true;
        for (const auto& move : fit)
        {
            notes.index = m_number;
            m_sources.moves.push_back({m_place ? GetPlaced(*move, *m_place) : move, notes, isFirst});
            isFirst = false;
            m_number += isArc ? 0 : 1;
        }
        m_number += isArc ? 1 : 0;
    }

    // Has to run before the moves of the fit are added, as the size of the list is taken as the
    // index of the first one. With 10 moves in the list, an arc of 4 gets 10 to 13.
    void AddArc(const cadcam::vxTPHelixFit& fit, const ArcPlace& place)
    {
        vxHelixFitInfo info = DescribeArc(fit, place);
        if (m_place)
        {
            info.centre.Transform(*m_place);
            info.axis.Transform(*m_place, true);
        }
        const std::size_t first = m_sources.moves.size();
        m_sources.arcs.push_back({info, first, first + fit.GetMoveCount() - 1});
    }

    // Only a reference, so the matrix has to outlive the collector.
    const std::optional<Matrix>& m_place;
    bool m_hasExtendedData;
    std::uint64_t m_number = 0;
    SourceMoves m_sources;
};

} // namespace

SourceMoves CollectSourceMoves(const cadcam::vxToolPath& toolpath, const std::optional<Matrix>& place,
                               bool hasExtendedData)
{
    Collector collector(place, hasExtendedData);
    collector.GetSources().moves.reserve(toolpath.GetMoveCount());
    ArcPlace at;
    for (const auto& pass : toolpath.GetParts())
    {
        at.slice = 0;
        for (const auto& slice : pass->GetParts())
        {
            at.section = 0;
            for (const auto& section : slice->GetParts())
            {
                collector.AddSection(*section, at);
                ++at.section;
            }
            ++at.slice;
        }
        ++at.pass;
    }
    return std::move(collector.GetSources());
}

// Compares each direction with the first one, which is also the result, at unit length. Two later
// ones may thus differ by nearly twice the tolerance, which is the length of a difference between
// unit vectors, not an angle in degrees.
std::optional<vxMachDef::Point> FindCommonOrientation(const SourceMoves& sources, double tolerance)
{
    std::optional<vxMachDef::Point> common;
    for (const SourceMove& source : sources.moves)
    {
        const auto orientation = cadcam::GetNormalized(source.move->GetOrientation());
        if (!common)
            common = orientation;
        if (GetLength(orientation - *common) > tolerance)
            return {};
    }
    return common;
}

} // namespace post
