#include <engines/verifier/core/FreeRoom.h>

#include <engines/verifier/core/reachedtiles.h>

#include <algorithm>
#include <cmath>
#include <utility>

namespace verifier
{
namespace
{

// In cells
constexpr double UsualRoom = 16;       ///< to look for more takes longer than to look again
constexpr double MostRoom = 32;        ///< for long cuts
constexpr double RoomTolerance = 0.1;  ///< more than distances and ways may be wrong
constexpr double WayTolerance = 0.005; ///< by which a cut may miss the way that was looked at

constexpr double LeastRoom = 0.5; ///< of which the tolerance leaves enough

constexpr double CutsInRoom = 4; ///< at least, or it isn't worth while to look for it
constexpr int CutsWithoutRoom = 16;

constexpr std::size_t FewestOnWay = 8; ///< poses; as for the room
constexpr std::size_t MostOnWay = 256; ///< more take no less time each
constexpr int CutsWithoutWay = 64;

constexpr std::size_t MostTools = 16; ///< that are remembered

/// How far a point of the tool is in one pose from where it is in the other, at most.
double GetDistance(const vxRigidFrame& a, const vxRigidFrame& b, double reach)
{
    const double way = GetLength(Vector{double{a.x} - b.x, double{a.y} - b.y, double{a.z} - b.z});
    if (a.qw == b.qw && a.qx == b.qx && a.qy == b.qy && a.qz == b.qz)
        return way;
    // Not from the cosine: for small angles, what it lacks is less than the rounding of the quaternions.
    const double side = double{a.qw} * b.qw + double{a.qx} * b.qx + double{a.qy} * b.qy + double{a.qz} * b.qz;
    const double sign = side < 0 ? -1 : 1;
    double squaredChord = 0;
    for (const auto number : {&vxRigidFrame::qw, &vxRigidFrame::qx, &vxRigidFrame::qy, &vxRigidFrame::qz})
        squaredChord += (a.*number - sign * b.*number) * (a.*number - sign * b.*number);
    return way + 4 * std::asin(std::min(1.0, std::sqrt(squaredChord) / 2)) * reach;
}

/// Where a tool is this far from the start of a cut when it goes on like that.
vxRigidFrame GoOn(const vxRigidFrame& from, const vxRigidFrame& to, double distance)
{
    const double way = GetDistance(from, to, 0);
    vxRigidFrame place = to;
    if (way == 0 || way >= distance)
        return place;
    const auto share = static_cast<float>(distance / way);
    place.x = from.x + share * (to.x - from.x);
    place.y = from.y + share * (to.y - from.y);
    place.z = from.z + share * (to.z - from.z);
    return place;
}

bool AreSame(const CheckedPart& one, const CheckedPart& other)
{
    return one.bodies == other.bodies && one.distance == other.distance;
}

/// Of the parts, from the tip, or a little more.
double GetReach(std::span<const CheckedPart> parts)
{
    double reach = 0;
    for (const CheckedPart& part : parts)
    {
        for (const ConvexOutline& outline : part.bodies->outlines)
            for (const double height : {outline.bottom, outline.top})
                reach =
                    std::max(reach, GetLength(outline.axis.foot + height * outline.axis.direction) + outline.radius);
        for (const auto& solid : part.bodies->solids)
        {
            const auto& [low, high] = solid->GetBox();
            reach = std::max(reach,
                             std::hypot(std::max(-low.x, high.x), std::max(-low.y, high.y), std::max(-low.z, high.z)));
        }
    }
    return reach;
}

Vector GetPlace(const vxRigidFrame& pose)
{
    return {pose.x, pose.y, pose.z};
}

bool AreTurnedAlike(const vxRigidFrame& a, const vxRigidFrame& b)
{
    return a.qw == b.qw && a.qx == b.qx && a.qy == b.qy && a.qz == b.qz;
}

/// Whether the cut is the way from one pose to the other, or a part of it.
bool IsOnWayBetween(const Move& move, const vxRigidFrame& start, const vxRigidFrame& end, double tolerance)
{
    if (!AreTurnedAlike(start, end))
        return AreFramesEqual(move.from, start) && AreFramesEqual(move.to, end);
    const Vector way = GetPlace(end) - GetPlace(start);
    const double squaredLength = Dot(way, way);
    const auto isOnWay = [&](const vxRigidFrame& pose)
    {
        const Vector place = GetPlace(pose) - GetPlace(start);
        const double time = squaredLength > 0 ? std::clamp(Dot(place, way) / squaredLength, 0.0, 1.0) : 0;
        return AreTurnedAlike(pose, start) && GetLength(place - time * way) <= tolerance;
    };
    return isOnWay(move.from) && isOnWay(move.to);
}

} // namespace

FreeRoom::FreeRoom(const Field& field)
    : m_field(field),
      m_cell(field.GetLattice().GetCell()),
      m_answer(1),
      m_carver(field.GetLattice(), GetCarving(), m_answer)
{
}

bool FreeRoom::MayTouch(const Cut& cut, const WayAhead& ahead, std::uint32_t growth)
{
    if (std::exchange(m_growth, growth) != growth)
        m_tools.clear();
    if (cut.move.isAdding)
        return true;
    if (cut.checkedParts.empty() || cut.move.turningLine.Exists())
        return !cut.checkedParts.empty();
    Tool& tool = GetTool(cut.checkedParts);
    return !IsIn(tool.room, tool, cut.move) && !IsOnWay(tool, cut.move) && !ReturnsToRoom(tool, cut.move) &&
           !FindRoom(tool, cut.move) && !FindWay(tool, cut.move, ahead) &&
           Touch(tool.parts, cut.move.from, cut.move.to, 0);
}

/// A machine may have several at a time.
FreeRoom::Tool& FreeRoom::GetTool(std::span<const CheckedPart> parts)
{
    const auto known =
        std::ranges::find_if(m_tools, [&](const Tool& tool) { return std::ranges::equal(tool.parts, parts, AreSame); });
    if (known != m_tools.end())
        return *known;
    if (m_tools.size() == MostTools)
        m_tools.erase(m_tools.begin());
    return m_tools.emplace_back(Tool{.parts = {parts.begin(), parts.end()},
                                     .reach = GetReach(parts),
                                     .rooms = Rooms(UsualRoom * m_cell),
                                     .room = {},
                                     .wantedRoom = UsualRoom * m_cell,
                                     .way = {},
                                     .wantedWay = MostOnWay});
}

void FreeRoom::Rooms::Add(const Room& room)
{
    if (m_rooms.empty())
        m_rooms.assign(Count, {});
    m_rooms[GetPlace(GetCube(room.pose))] = room;
}

template <class Function>
const FreeRoom::Room* FreeRoom::Rooms::Find(const vxRigidFrame& pose, const Function& isWanted) const
{
    if (m_rooms.empty())
        return nullptr;
    const Index middle = GetCube(pose);
    for (int z = middle[2] - 1; z <= middle[2] + 1; ++z)
        for (int y = middle[1] - 1; y <= middle[1] + 1; ++y)
            for (int x = middle[0] - 1; x <= middle[0] + 1; ++x)
                if (const Room& room = m_rooms[GetPlace({x, y, z})]; isWanted(room))
                    return &room;
    return nullptr;
}

Index FreeRoom::Rooms::GetCube(const vxRigidFrame& pose) const noexcept
{
    const auto get = [this](float coordinate)
    {
        constexpr double furthest = 1e9; // else it is no number of a cube
        return static_cast<int>(std::clamp(std::floor(coordinate / m_size), -furthest, furthest));
    };
    return {get(pose.x), get(pose.y), get(pose.z)};
}

std::size_t FreeRoom::Rooms::GetPlace(const Index& cube) noexcept
{
    const auto get = [&](std::size_t axis) { return static_cast<std::uint32_t>(cube[axis]); };
    return (get(0) + 61 * get(1) + 1021 * get(2)) % Count;
}

bool FreeRoom::IsIn(const Room& room, const Tool& tool, const Move& move)
{
    const auto isIn = [&](const vxRigidFrame& pose)
    {
        if (!AreTurnedAlike(room.pose, pose))
            return GetDistance(room.pose, pose, tool.reach) <= room.size;
        const Vector way = GetPlace(pose) - GetPlace(room.pose);
        return Dot(way, way) <= room.size * room.size;
    };
    return room.size >= 0 && isIn(move.from) && isIn(move.to);
}

bool FreeRoom::ReturnsToRoom(Tool& tool, const Move& move)
{
    const Room* const known = tool.rooms.Find(move.from, [&](const Room& room) { return IsIn(room, tool, move); });
    if (known != nullptr)
        tool.room = *known;
    return known != nullptr;
}

/// Mostly the tool goes on in the same direction. So the cut lies at one end of the room, and the next ones in it.
bool FreeRoom::FindRoom(Tool& tool, const Move& move)
{
    if (tool.roomPause > 0)
    {
        --tool.roomPause;
        return false;
    }
    const double least = std::max(CutsInRoom * GetDistance(move.from, move.to, 0), LeastRoom * m_cell);
    const double wanted = std::max(tool.wantedRoom, least);
    const vxRigidFrame middle = GoOn(move.from, move.to, wanted - 2 * RoomTolerance * m_cell);
    if (least <= MostRoom * m_cell && !Touch(tool.parts, middle, middle, wanted))
    {
        tool.wantedRoom = std::min(2 * wanted, UsualRoom * m_cell);
        tool.room = {middle, wanted - RoomTolerance * m_cell};
        tool.rooms.Add(tool.room);
        return IsIn(tool.room, tool, move);
    }
    tool.wantedRoom = wanted / 4;
    if (tool.wantedRoom < least)
        tool.roomPause = CutsWithoutRoom;
    return false;
}

bool FreeRoom::IsOnWay(Tool& tool, const Move& move) const
{
    for (std::size_t i = tool.reached; i + 1 < tool.way.size(); ++i)
        if (IsOnWayBetween(move, tool.way[i], tool.way[i + 1], WayTolerance * m_cell))
        {
            tool.reached = i;
            return true;
        }
    return false;
}

bool FreeRoom::FindWay(Tool& tool, const Move& move, const WayAhead& ahead)
{
    const bool isLost = tool.reached + 2 < tool.way.size(); // the tool went elsewhere
    tool.wantedWay = isLost ? tool.wantedWay / 4 : std::min(2 * tool.wantedWay, MostOnWay);
    tool.way.clear();
    if (tool.wayPause > 0)
    {
        --tool.wayPause;
        return false;
    }
    constexpr double margin = 2 * WayTolerance; // also for what TileCarver::Ask overlooks
    tool.way = ahead(tool.wantedWay);
    tool.reached = 0;
    if (IsOnWay(tool, move) && !Touch(tool.parts, tool.way, margin * m_cell))
        return true;
    tool.way.clear();
    tool.wantedWay /= 4;
    if (tool.wantedWay < FewestOnWay)
    {
        tool.wantedWay = FewestOnWay;
        tool.wayPause = CutsWithoutWay;
    }
    return false;
}

/// Whether the parts come as near to anything on the way.
/// @param room by which they are larger. Without any, they are looked at as exactly as when the cut is made
bool FreeRoom::Touch(const Parts& parts, const vxRigidFrame& from, const vxRigidFrame& to, double room)
{
    const Motion motion(from, to);
    m_sweeps.clear();
    for (const CheckedPart& part : parts)
    {
        const std::size_t first = m_sweeps.size();
        AppendSweeps(m_sweeps, *part.bodies, motion, 1);
        for (Sweep& sweep : std::span(m_sweeps).subspan(first))
            sweep.Ask(0, part.distance + static_cast<float>(room));
    }
    m_answer.front() = false;
    for (const Sweep& sweep : m_sweeps)
    {
        const TileRange range = TileFinder(m_field.GetLattice(), sweep).FindRange();
        const Sweep* const asking = &sweep;
        ForEachIndex(range.first,
                     range.last,
                     [&](const Index& tile)
                     {
                         if (!m_answer.front())
                             Ask(m_field.GetLattice().GetNumber(tile), {&asking, 1}, room == 0);
                     });
        if (m_answer.front())
            return true;
    }
    return false;
}

/// The same from each pose to the next.
bool FreeRoom::Touch(const Parts& parts, const Poses& poses, double room)
{
    Parts larger = parts;
    for (CheckedPart& part : larger)
        part.distance += static_cast<float>(room);
    std::vector<Cut> cuts;
    for (std::size_t i = 1; i < poses.size(); ++i)
        cuts.push_back({{poses[i - 1], poses[i], nullptr}, larger});
    m_swept.Find(m_field, cuts, 1, SweptTiles::Purpose::Asking, 1);
    m_answer.front() = false;
    for (const auto& [number, sweeps] : m_swept.GetTiles())
    {
        Ask(number, sweeps, false);
        if (m_answer.front())
            return true;
    }
    return false;
}

void FreeRoom::Ask(std::size_t number, std::span<const Sweep* const> sweeps, bool isExact)
{
    const Field::Lock lock(m_field, number);
    if (m_field.GetRegion(number) == Region::Air)
        return;
    const Index place = m_field.GetLattice().GetTile(number);
    if (isExact)
        m_carver.Carve(GetTile(number), place, sweeps);
    else
        m_carver.Ask(GetTile(number), place, sweeps);
}

/// To be asked only.
Tile& FreeRoom::GetTile(std::size_t number)
{
    if (Tile* const tile = m_field.Find(number))
        return *tile;
    misc::vxAutoPointer<Tile>& tile = m_unopened[number];
    if (!tile)
        tile = m_field.MakeUnopened(number);
    return *tile;
}

}
