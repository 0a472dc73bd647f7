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
constexpr double UsualRoom = 16;      ///< to look for more takes longer than to look again
constexpr double MostRoom = 32;       ///< for long cuts
constexpr double RoomTolerance = 0.1; ///< more than distances and ways may be wrong

constexpr double LeastRoom = 0.5; ///< of which the tolerance leaves enough

constexpr double CutsInRoom = 4; ///< at least, or it isn't worth while to look for it
constexpr int CutsWithoutRoom = 16;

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

} // namespace

FreeRoom::FreeRoom(const Field& field)
    : m_field(field),
      m_answer(1),
      m_carver(field.GetLattice(), GetCarving(), m_answer),
      m_wanted(UsualRoom * field.GetLattice().GetCell())
{
}

bool FreeRoom::MayTouch(const Cut& cut, std::uint32_t growth)
{
    if (std::exchange(m_growth, growth) != growth)
        m_found.reset();
    if (cut.move.isAdding)
        return true;
    if (cut.checkedParts.empty() || cut.move.turningLine.Exists())
        return !cut.checkedParts.empty();
    return !IsInRoom(cut) && !FindRoom(cut) && Touch(cut.checkedParts, cut.move.from, cut.move.to, 0);
}

bool FreeRoom::IsInRoom(const Cut& cut) const
{
    return m_found && std::ranges::equal(m_found->parts, cut.checkedParts, AreSame) &&
           GetDistance(m_found->pose, cut.move.from, m_found->reach) <= m_found->size &&
           GetDistance(m_found->pose, cut.move.to, m_found->reach) <= m_found->size;
}

/// Mostly the tool goes on in the same direction. So the cut lies at one end of the room, and the next ones in it.
bool FreeRoom::FindRoom(const Cut& cut)
{
    if (m_pause > 0)
    {
        --m_pause;
        return false;
    }
    const double cell = m_field.GetLattice().GetCell();
    const double least = std::max(CutsInRoom * GetDistance(cut.move.from, cut.move.to, 0), LeastRoom * cell);
    const double wanted = std::max(m_wanted, least);
    const vxRigidFrame middle = GoOn(cut.move.from, cut.move.to, wanted - 2 * RoomTolerance * cell);
    if (least <= MostRoom * cell && !Touch(cut.checkedParts, middle, middle, wanted))
    {
        m_wanted = std::min(2 * wanted, UsualRoom * cell);
        m_found = {middle,
                   wanted - RoomTolerance * cell,
                   GetReach(middle),
                   {cut.checkedParts.begin(), cut.checkedParts.end()}};
        return IsInRoom(cut);
    }
    m_wanted = wanted / 4;
    if (m_wanted < least)
        m_pause = CutsWithoutRoom;
    return false;
}

/// @param room by which all parts are larger
bool FreeRoom::Touch(const Parts& parts, const vxRigidFrame& from, const vxRigidFrame& to, double room)
{
    m_answer.front() = false;
    m_sweeps.clear();
    for (const CheckedPart& part : parts)
    {
        const std::size_t first = m_sweeps.size();
        AppendSweeps(m_sweeps, *part.bodies, Motion(from, to), 1);
        for (Sweep& sweep : std::span(m_sweeps).subspan(first))
            sweep.Ask(0, part.distance + static_cast<float>(room));
    }
    const Lattice& lattice = m_field.GetLattice();
    for (const Sweep& sweep : m_sweeps)
    {
        const Sweep* const asked = &sweep;
        const TileFinder finder(lattice, sweep);
        const auto ask = [&](const Index& tile)
        {
            const std::size_t number = lattice.GetNumber(tile);
            if (m_answer.front() || !finder.MayReach(tile))
                return;
            const Field::Lock lock(m_field, number);
            if (m_field.GetRegion(number) == Region::Air)
                return;
            m_carver.Carve(GetTile(number), tile, std::span(&asked, 1));
        };
        const TileRange range = finder.FindRange();
        ForEachIndex(range.first, range.last, ask);
    }
    return m_answer.front();
}

/// To be asked only.
Tile& FreeRoom::GetTile(std::size_t number)
{
    if (Tile* const tile = m_field.Find(number))
        return *tile;
    std::unique_ptr<Tile>& tile = m_unopened[number];
    if (!tile)
        tile = m_field.MakeUnopened(number);
    return *tile;
}

/// Of the parts that were asked for last, in this pose.
double FreeRoom::GetReach(const vxRigidFrame& pose) const
{
    double reach = 0;
    for (const Sweep& sweep : m_sweeps)
    {
        const Vector tip = {pose.x, pose.y, pose.z};
        const Vector first = tip - sweep.box.min;
        const Vector last = sweep.box.max - tip;
        reach = std::max(reach,
                         std::hypot(std::max(first.x, last.x), std::max(first.y, last.y), std::max(first.z, last.z)));
    }
    return reach;
}

}
