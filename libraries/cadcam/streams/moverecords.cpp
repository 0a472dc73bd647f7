/*
 * Stores a toolpath move as a kind number, the values that moves of all kinds share, and then an
 * extension for five and six axes and a side angle for six. Write copies the shared values out of
 * the move into Basics; Read takes a Basics back and builds a new move from it. The ListFields
 * templates serve both directions, so the order of their calls is the file format. Files before
 * version 7 nest the values in layers, which TakeOldBasics turns into the same Basics.
 */
#include <cadcam/streams/moverecords.h>

#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/posted/codes.h>
#include <cadcam/streams/codes.h>
#include <cadcam/toolpath/vx3axMove.h>
#include <cadcam/toolpath/vx6axMove.h>

#include <bit>
#include <cmath>

namespace cadcam
{

void ListFields(auto& archive, Record<vx5axMove::Extension> auto& extension)
{
    using Extension = vx5axMove::Extension;
    // Without points the record ends after this flag, so a reader keeps the points and the value
    // that the extension already had.
    archive(extension.hasPoints);
    if (!extension.hasPoints)
        return;
    archive(extension.firstPoint, extension.secondPoint);
    // The value travels as the bit pattern of the double and comes back exactly. bit_cast compiles
    // only where std::size_t is as large as a double.
    archive.Since(91,
                  Property(
                      extension,
                      [](const Extension& from) { return std::bit_cast<std::size_t>(from.value); },
                      [](Extension& to, std::size_t bits) { to.value = std::bit_cast<double>(bits); }));
}

namespace
{

// These numbers stand in files, so they must keep their meaning.
enum class Kind : std::int32_t
{
    PointOnly = 0, ///< only in old files
    FiveAxis = 1,
    ThreeAxis = 2,
    SixAxis = 3
};

// Stands in files for a side angle that isn't set. It is compared exactly, so it must never pass
// through a float.
constexpr double NoSideAngle = -1e308;

/// What moves of all kinds have.
struct Basics
{
    vxCNCMove::Point position = {};
    double feedRate = 0;
    bool flag = false;
    std::uint32_t moveType = 0;
    vxCNCMove::Point orientation{0, 0, 1};
    double parameter = 0;
};

void ListFields(auto& archive, Record<Basics> auto& basics)
{
    archive(basics.position, basics.feedRate, basics.flag);
    archive.template Drop<std::int32_t>(3, 79);
    archive(basics.moveType);
    // Older files have the orientation behind this record, where TakeOldBasics fetches it.
    archive.Since(7, basics.orientation);
    archive.Since(175, basics.parameter);
}

Basics GetBasics(const vxCNCMove& move)
{
    return {.position = move.GetPosition(),
            .feedRate = move.GetFeedRate(),
            .flag = move.GetFlag(),
            .moveType = move.GetMoveType(),
            .orientation = move.GetOrientation(),
            .parameter = move.GetParameter()};
}

template <class Move>
Move MakeMove(const Basics& basics)
{
    return Move(basics.position, basics.orientation, basics.feedRate, basics.flag, basics.moveType, basics.parameter);
}

/// Six-axis moves need an orientation of length 1. One that has it keeps its digits.
misc::vxAutoPointer<vxCNCMove> MakeSixAxisMove(const vx5axMove& move, double sideAngle)
{
    constexpr double Tolerance = 1e-12;
    const auto made = misc::MakeAutoPointer<vx6axMove>(move, vxCNCMove::Point());
    // An orientation of (0, 0, 2) has the squared length 4 and goes through SetOrientation; (0, 0,
    // 1) stays as the constructor left it.
    if (std::abs(GetSquaredLength(move.GetOrientation()) - 1) > Tolerance)
        made->SetOrientation(move.GetOrientation());
    if (sideAngle != NoSideAngle)
        made->SetSideAngle(sideAngle);
    return made;
}

void CheckLayout(RecordReader& reader, std::int32_t expected)
{
    if (reader.Take<std::int32_t>() != expected)
        throw vxcadcamException(codes::UnknownFileVersion);
}

/// Before version 7, where each kind stands in the file as a layer around the one below.
Basics TakeOldBasics(RecordReader& reader, Kind kind)
{
    if (kind == Kind::PointOnly)
        return {.position = reader.Take<vxCNCMove::Point>()};
    const bool hasOneLayer = !reader.IsSince(5);
    if (kind == Kind::ThreeAxis && hasOneLayer)
        throw vxcadcamException(codes::UnknownMoveType);
    // A five-axis move of version 6 thus has 2, 0, basics, orientation; one of version 4 has 0,
    // basics, orientation; a three-axis move of version 6 has 0 and basics.
    if (kind != Kind::ThreeAxis && !hasOneLayer)
        CheckLayout(reader, 2);
    CheckLayout(reader, 0);
    auto basics = reader.Take<Basics>();
    if (kind != Kind::ThreeAxis)
        reader(basics.orientation);
    return basics;
}

Basics TakeBasics(RecordReader& reader, Kind kind)
{
    // The kind comes straight from the file and can be any 32-bit number, so it is checked before
    // anything depends on it.
    if (kind < Kind::PointOnly || kind > Kind::SixAxis || (kind == Kind::PointOnly && reader.IsSince(7)))
        throw vxcadcamException(codes::UnknownMoveType);
    return reader.IsSince(7) ? reader.Take<Basics>() : TakeOldBasics(reader, kind);
}

} // namespace

void Write(RecordWriter& writer, const misc::vxAutoPointer<vxCNCMove>& move)
{
    const Basics basics = GetBasics(*move);
    switch (move->GetKind())
    {
    case vxCNCMove::Kind::ThreeAxis:
        writer(Kind::ThreeAxis, basics);
        return;
    case vxCNCMove::Kind::FiveAxis:
        writer(Kind::FiveAxis, basics, static_cast<const vx5axMove&>(*move).GetExtension());
        return;
    case vxCNCMove::Kind::SixAxis:
    {
        const auto& sixAxisMove = static_cast<const vx6axMove&>(*move);
        writer(Kind::SixAxis, basics, sixAxisMove.GetExtension(), sixAxisMove.GetSideAngle().value_or(NoSideAngle));
        return;
    }
    default:
        throw vxcadcamException(codes::UnknownMoveType);
    }
}

void Read(RecordReader& reader, misc::vxAutoPointer<vxCNCMove>& move)
{
    const auto kind = reader.Take<Kind>();
    const Basics basics = TakeBasics(reader, kind);
    if (kind == Kind::PointOnly || kind == Kind::ThreeAxis)
    {
        move = misc::MakeAutoPointer<vx3axMove>(MakeMove<vx3axMove>(basics));
        return;
    }
    // Six-axis moves share this part with five-axis ones, and their side angle follows it, so the
    // extension must be read first.
    const vx5axMove fiveAxisMove(MakeMove<vxCNCMove>(basics), reader.Take<vx5axMove::Extension>());
    if (kind == Kind::FiveAxis)
        move = misc::MakeAutoPointer<vx5axMove>(fiveAxisMove);
    else
        move = MakeSixAxisMove(fiveAxisMove, reader.IsSince(5) ? reader.Take<double>() : NoSideAngle);
}

} // namespace cadcam
