/*
 * Writes and reads a toolpath level by level, down to the sections, their fits and the moves in
 * these. A level writes the count of its parts and then the parts; the reader appends them one by
 * one. Markers and reports come after all levels, as they refer to moves by parameter or by
 * position, and reading them needs the moves to be there. The writer has one layout, while the
 * reader branches on the version of the file, so a change to a Write needs a new branch in its
 * Read.
 */
#include <cadcam/streams/toolpathrecords.h>

#include <cadcam/errors/raiseas.h>
#include <cadcam/streams/codes.h>
#include <cadcam/streams/gridrecords.h>
#include <cadcam/streams/moverecords.h>
#include <cadcam/toolpath/vxTPContour.h>
#include <cadcam/toolpath/vxTPHelixFit.h>
#include <cadcam/toolpath/vxTPLink.h>
#include <cadcam/toolpath/vxTPPolyLineFit.h>

#include <misc/numbers/angles.h>
#include <misc/numbers/vxTCSijkGetter.h>

#include <cmath>

namespace cadcam
{

void ListFields(auto& archive, Record<vxMoveReport> auto& report)
{
    archive(report.field1, report.field2, report.field3, report.field4, report.field5);
    archive.Since(1097, report.field6);
}

namespace
{

using Move = misc::vxAutoPointer<vxCNCMove>;
using Moves = vxTPSectionFit::Moves;
using Fit = misc::vxAutoPointer<vxTPSectionFit>;
using Section = misc::vxAutoPointer<vxTPSection>;
using Attributes = vxTPGenericAttributes;

enum class FitKind : std::int32_t
{
    PolyLine = 0,
    Helix = 1
};

enum class SectionKind : std::int32_t
{
    Contour = 0,
    Link = 1
};

/// Their number has 4 bytes in all files, other than that of all other lists.
template <class Parts>
void WriteParts(RecordWriter& writer, const Parts& parts)
{
    writer(static_cast<std::uint32_t>(parts.size()));
    for (const auto& part : parts)
        writer(part);
}

Moves TakeMoves(RecordReader& reader)
{
    Moves moves;
    for (auto missing = reader.Take<std::uint32_t>(); missing > 0; --missing)
        Read(reader, moves.emplace_back());
    return moves;
}

// Helices

struct HelixFields
{
    double radius = 0;
    double risePerRadian = 0;
    double sweepAngle = 0;
    CoordSystemRecord place = {};
};

void ListFields(auto& archive, Record<HelixFields> auto& helix)
{
    archive(helix.radius, helix.risePerRadian, helix.sweepAngle, helix.place);
}

void WriteHelix(RecordWriter& writer, const vxTPHelixFit::Helix& helix)
{
    geoDef::vxTCSijkGetter<double> axes;
    helix.GetCoordSystem().AcceptVisitor(axes);
    const auto& [radius, risePerRadian, sweepAngle] = helix.GetBase();
    writer(HelixFields{radius, risePerRadian, sweepAngle, {axes.origin, axes.i, axes.j, axes.k}});
}

vxTPHelixFit::Helix TakeHelix(RecordReader& reader)
{
    const auto [radius, risePerRadian, sweepAngle, place] = reader.Take<HelixFields>();
    return {{radius, risePerRadian, sweepAngle},
            geoDef::vxTijkCoordSystem3d<double>(place.origin, place.i, place.j, place.k)};
}

vxTPHelixFit::Tolerances TakeTolerances(RecordReader& reader)
{
    const auto distance = reader.Take<double>();
    const auto angle = reader.Take<double>();
    if (reader.IsSince(378))
        return {distance, angle};
    // Version 377 has the angle in radians, and older files have its cosine; both become degrees,
    // as in later files. A cosine of 0.5 gives 1.0472 radians and so 60 degrees.
    return {distance, (reader.IsSince(377) ? angle : std::acos(angle)) * misc::DegreesPerRadian};
}

Fit TakeHelixFit(RecordReader& reader)
{
    const Moves moves = TakeMoves(reader);
    const auto start = reader.Take<Move>();
    if (reader.IsSince(536))
    {
        // The helix is read before the call, as the order of arguments isn't fixed; TakeTolerances
        // is then the only read within it.
        const vxTPHelixFit::Helix helix = TakeHelix(reader);
        return misc::MakeAutoPointer<vxTPHelixFit>(start, helix, TakeTolerances(reader), moves);
    }
    const auto axis = reader.Take<vxCNCMove::Point>();
    const auto bulge = reader.Take<double>();
    return misc::MakeAutoPointer<vxTPHelixFit>(start, axis, bulge, TakeTolerances(reader), moves);
}

// Attributes

void Skip(RecordReader& reader, std::size_t size)
{
    for (; size > 0; --size)
        static_cast<void>(reader.Take<char>());
}

/// A value of the type that belongs to the key.
template <int Key = Attributes::LastKey>
void TakeAttribute(RecordReader& reader, int key, Attributes& attributes)
{
    // The key is known only at run time, but the type is needed at compile time, so the calls go
    // down from LastKey until the two match. The caller lets only keys from 1 to LastKey through;
    // for another one nothing would be taken.
    if (key == Key)
        attributes.Set<Key>(reader.Take<Attributes::TypeOf<Key>>());
    else if constexpr (Key > 1)
        TakeAttribute<Key - 1>(reader, key, attributes);
}

// The size before each value lets a reader that doesn't know the key skip it. GetValues has to
// give the keys in rising order, since Read passes over a key that isn't greater than those before
// it.
void Write(RecordWriter& writer, const Attributes& attributes)
{
    writer(std::uint64_t{attributes.GetValues().size()});
    for (const auto& [key, value] : attributes.GetValues())
        std::visit([&](auto typed) { writer(key, std::uint64_t{sizeof typed}, typed); }, value);
}

/// What comes again, or not in order, is passed over, as are the keys of newer software.
void Read(RecordReader& reader, Attributes& attributes)
{
    if (!reader.IsSince(280))
        return;
    int lastKey = 0;
    for (auto missing = reader.Take<std::size_t>(); missing > 0; --missing)
    {
        const auto key = reader.Take<std::int32_t>();
        const auto size = reader.Take<std::size_t>();
        if (key <= lastKey || key > Attributes::LastKey)
            Skip(reader, size);
        else
            TakeAttribute(reader, key, attributes);
        // If all are known, keys 2, 5, 3, 4 set only 2 and 5: the 3 is skipped and leaves lastKey
        // at 5, so the 4 is skipped as well. The start at 0 also rules out zero and negative keys.
        lastKey = std::max(lastKey, key);
    }
}

// What is noted at moves

void WriteMarkers(RecordWriter& writer, const vxToolPath& toolpath)
{
    const auto collected = toolpath.CollectGenericMarkers();
    writer(std::uint64_t{collected.size()});
    for (const auto& [move, markers] : collected)
    {
        writer(std::uint64_t{markers.size()}, move->GetParameter());
        for (const vxGenericMarker& marker : markers)
            writer(marker.value, marker.kind);
    }
}

/// From the position on.
void FindParameter(vxToolPath::Iterator& position, double parameter)
{
    // The position stays at the move that is found, so a second entry with the same parameter
    // finds it again. The comparison is exact and needs parameters that come back from the file
    // unchanged.
    while (position != std::default_sentinel && (*position)->GetParameter() != parameter)
        ++position;
    if (position == std::default_sentinel)
        throw misc::vxException(0, u"Error in markers deserialization: marker not found!");
}

std::size_t TakeMarkerSize(RecordReader& reader)
{
    std::size_t size = 0;
    RaiseAs(codes::CantReadMarkers, [&] { size = reader.Take<std::size_t>(); });
    return size;
}

void ReadMarkers(RecordReader& reader, vxToolPath& toolpath)
{
    constexpr std::int32_t DroppedKind = 4;
    auto position = toolpath.begin();
    for (auto missing = TakeMarkerSize(reader); missing > 0; --missing)
    {
        auto missingMarkers = TakeMarkerSize(reader);
        FindParameter(position, reader.Take<double>());
        for (; missingMarkers > 0; --missingMarkers)
        {
            // Value and kind are taken even for a marker that is dropped, so that the next one
            // starts at the right place.
            vxGenericMarker marker{.value = TakeMarkerSize(reader)};
            reader(marker.kind);
            if (marker.kind != DroppedKind)
                toolpath.AddGenericMarker(*position, marker);
        }
    }
}

/// Only of moves that the toolpath still has.
void WriteReports(RecordWriter& writer, const vxToolPath& toolpath)
{
    const vxMoveReportsToolPathMapper& reports = toolpath.GetMoveReportsMapper();
    std::vector<std::pair<std::uint32_t, const vxMoveReport*>> collected;
    std::uint32_t index = 0;
    if (!reports.IsEmpty())
        for (const Move& move : toolpath)
        {
            if (reports.HasMoveReport(move))
                collected.emplace_back(index, &reports.GetMoveReport(move));
            // Moves without a report count too, since the index is the place in the whole
            // toolpath.
            ++index;
        }
    writer(!collected.empty());
    if (collected.empty())
        return;
    writer(std::uint64_t{collected.size()});
    for (const auto& [place, report] : collected)
        writer(place, *report);
}

/// A report for a move that isn't there is dropped, as is one for a move before that of the last report.
void ReadReports(RecordReader& reader, vxToolPath& toolpath)
{
    vxMoveReportsToolPathMapper& reports = toolpath.GetMoveReportsMapper();
    reports.Clear();
    if (!reader.Take<bool>())
        return;
    auto position = toolpath.begin();
    std::uint32_t index = 0;
    for (auto missing = reader.Take<std::size_t>(); missing > 0; --missing)
    {
        const auto wanted = reader.Take<std::uint32_t>();
        const auto report = reader.Take<vxMoveReport>();
        // Places 2 and 5 take two steps and then three. For a 1 after that the loop doesn't run,
        // and index 5 differs from 1, so the report is dropped. For a place beyond the end the
        // position stops at the sentinel.
        for (; index < wanted && position != std::default_sentinel; ++index)
            ++position;
        if (index == wanted && position != std::default_sentinel)
            reports.SetMoveReport(*position, report);
    }
}

} // namespace

// The levels, from the lowest one

void Write(RecordWriter& writer, const Fit& fit)
{
    if (fit->IsPolyLineFit())
    {
        writer(FitKind::PolyLine);
        WriteParts(writer, fit->GetMoves());
        return;
    }
    const auto& helixFit = static_cast<const vxTPHelixFit&>(*fit);
    writer(FitKind::Helix);
    WriteParts(writer, helixFit.GetMoves());
    writer(helixFit.GetStartMove().Clone());
    WriteHelix(writer, helixFit.GetHelix());
    writer(helixFit.GetTolerances().distance, helixFit.GetTolerances().angle);
}

void Read(RecordReader& reader, Fit& fit)
{
    switch (reader.Take<FitKind>())
    {
    case FitKind::PolyLine:
        fit = misc::MakeAutoPointer<vxTPPolyLineFit>(TakeMoves(reader));
        return;
    case FitKind::Helix:
        fit = TakeHelixFit(reader);
        return;
    }
    throw vxcadcamException(codes::UnknownSectionType);
}

namespace
{

// A part is appended after it has been read completely, so a failure leaves the earlier ones in
// place. Take goes on to the Read of the next lower level.
template <class Level>
void ReadParts(RecordReader& reader, Level& level)
{
    using Part = typename Level::Parts::value_type;
    for (auto missing = reader.Take<std::uint32_t>(); missing > 0; --missing)
        level.AppendChild(reader.Take<Part>());
}

void ReadFits(RecordReader& reader, vxTPSection& section)
{
    // Older sections hold their moves directly, and these become one polyline fit.
    if (reader.IsSince(359))
        ReadParts(reader, section);
    else
        section.AppendChild(misc::MakeAutoPointer<vxTPPolyLineFit>(TakeMoves(reader)));
}

} // namespace

// The order is kind, parts, the code of a link, attributes. The cast at the end picks the overload
// for attributes.
void Write(RecordWriter& writer, const Section& section)
{
    writer(section->IsLink() ? SectionKind::Link : SectionKind::Contour);
    WriteParts(writer, section->GetParts());
    if (section->IsLink())
        writer(static_cast<const vxTPLink&>(*section).GetCode());
    Write(writer, static_cast<const Attributes&>(*section));
}

void Read(RecordReader& reader, Section& section)
{
    switch (reader.Take<SectionKind>())
    {
    case SectionKind::Contour:
        section = misc::MakeAutoPointer<vxTPContour>();
        ReadFits(reader, *section);
        break;
    case SectionKind::Link:
    {
        // The pointer keeps the type of a link until the code is set, as SetCode belongs to
        // vxTPLink. Files before version 72 have no code, and the link keeps the one it was made
        // with.
        const auto link = misc::MakeAutoPointer<vxTPLink>();
        ReadFits(reader, *link);
        reader.Since(72, Property(*link, &vxTPLink::GetCode, &vxTPLink::SetCode));
        section = link;
        break;
    }
    default:
        throw vxcadcamException(codes::UnknownSectionType);
    }
    Read(reader, static_cast<Attributes&>(*section));
}

// The constraint confines this to the two levels that hold nothing but parts; fits and sections
// have their own functions.
template <class Level>
    requires std::same_as<Level, vxTPSlice> || std::same_as<Level, vxTPPass>
void Write(RecordWriter& writer, const misc::vxAutoPointer<Level>& level)
{
    WriteParts(writer, level->GetParts());
}

template <class Level>
    requires std::same_as<Level, vxTPSlice> || std::same_as<Level, vxTPPass>
void Read(RecordReader& reader, misc::vxAutoPointer<Level>& level)
{
    level = Level::MakeUsual();
    ReadParts(reader, *level);
}

void Write(RecordWriter& writer, const vxToolPath& toolpath)
{
    writer(toolpath.GetUnits());
    WriteParts(writer, toolpath.GetParts());
    WriteMarkers(writer, toolpath);
    WriteReports(writer, toolpath);
}

void Read(RecordReader& reader, vxToolPath& toolpath)
{
    if (!reader.IsSince(32))
    {
        // The oldest files are a plain list of moves, without units, levels, markers or reports.
        for (const Move& move : TakeMoves(reader))
            toolpath.AddMove(move);
        return;
    }
    reader.Since(117, Property(toolpath, &vxToolPath::GetUnits, &vxToolPath::SetUnits));
    ReadParts(reader, toolpath);
    if (reader.IsSince(283))
        ReadMarkers(reader, toolpath);
    if (reader.IsSince(1000))
        ReadReports(reader, toolpath);
}

} // namespace cadcam
