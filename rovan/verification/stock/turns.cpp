/*
 * Records the places that tools pass, relative to the stock, while a move turns axes. The part of
 * the move is cut into equal pieces, and each is halved further while a tool strays from the
 * straight way between two stops. For a stop the machine itself is posed, so the simulation's axes
 * change on the way; once the following is over, it is put at the end of the move.
 */
#include <rovan/verification/stock/turns.h>

#include <rovan/control/measures/partialmoves.h>
#include <rovan/control/measures/shortways.h>
#include <rovan/kinematics/vxMachineKinematicsProcessor.h>
#include <rovan/operations/store/vxRovanOperationAxisCache.h>

#include <engines/collision/rigidframes.h>

#include <algorithm>
#include <cmath>

namespace rovan
{
namespace
{

using Point = cadcam::vxTPoint3d<float>;
using CoreMove = opCollection::vxRovanCoreMove;
using FindPlace = std::function<mkdKinematicObject::Matrix()>;

/// Where a tool of this length ends.
Point GetTop(const vxRigidFrame& frame, float length)
{
    return Point{frame.x, frame.y, frame.z} +
           RotateByQuaternion({frame.qw, frame.qx, frame.qy, frame.qz}, {0, 0, length});
}

/// By how much the tool misses the middle between two places, at its tip or at its top.
float GetMiss(const vxRigidFrame& from, const vxRigidFrame& middle, const vxRigidFrame& to, float length)
{
    const Point tip = 0.5F * (GetTop(from, 0) + GetTop(to, 0));
    const Point axis = GetTop(from, 1) - GetTop(from, 0) + GetTop(to, 1) - GetTop(to, 0);
    // The sum of both unit axes points midway between them. Opposite ones add up to nearly 0, and
    // the lower limit keeps the division finite.
    const Point top = tip + length / std::max(GetLength(axis), 1e-3F) * axis;
    // If the tip goes a quarter round a circle of radius 10, the middle of the chord lies 7.07
    // from the centre and the miss is 2.93. A tool that swings evenly about a resting tip misses
    // nothing.
    return std::max(GetLength(GetTop(middle, 0) - tip), GetLength(GetTop(middle, length) - top));
}

/// Takes the machine along a move, and back to its end.
class Way
{
public:
    Way(VerifiedSimulation& simulation, const opCollection::MovePlace& previous, const opCollection::MovePlace& next,
        const CoreMove& end, const FindPlace& findStock, float tolerance, StockTools& tools)
        : m_simulation(simulation),
          m_axisNames(opCollection::vxRovanOperationAxisCache::GetAxisNames(*next.operation)),
          m_previous(previous),
          m_next(next),
          m_end(end),
          m_findStock(findStock),
          m_tolerance(tolerance),
          m_tools(tools)
    {
    }
    Way(const Way&) = delete;
    Way& operator=(const Way&) = delete;
    // Also runs when following throws, so the machine isn't left at a stop halfway.
    ~Way() { Pose(m_end); }

    /// Notes the places after the start, without the end.
    /// @param count of the equal pieces in which at least it is followed
    void Follow(double start, double end, int count)
    {
        Stop from = StopAt(start);
        for (int piece = 1; piece <= count; ++piece)
        {
            const Stop to = StopAt(start + (end - start) * piece / count);
            // Goes before the note of the piece's own end, so that places are kept in the order in
            // which they are passed.
            Refine(from, to, MostHalvings);
            if (piece != count)
                Note(to);
            from = to;
        }
    }

private:
    // Limits a piece to 2^8 = 256 parts, that is 255 places between its ends, however much a tool
    // strays.
    static constexpr int MostHalvings = 8;

    struct Stop
    {
        double completion = 0;
        std::vector<vxRigidFrame> frames; ///< of all tools
    };

    void Pose(const CoreMove& move) const
    {
        m_simulation.GetKinematicsProcessor().ApplyAllAxesValues(m_axisNames, move.GetAxisValues(), true);
    }

    [[nodiscard]] Stop StopAt(double completion) const
    {
        // The ends are posed from the moves themselves; a partial move is built only in between.
        if (completion == 0)
            Pose(*m_previous.move);
        else if (completion == m_end.GetCompletionFactor())
            Pose(m_end);
        else
            Pose(*BuildPartialMove(m_simulation, m_previous, m_next, completion));
        Stop stop{completion, {}};
        // Asked for after posing, because the stock may be moved by the same axes.
        const mkdKinematicObject::Matrix stock = m_findStock();
        for (const StockTool& tool : m_tools.GetAll())
            stop.frames.push_back(FrameRelativeTo(stock, tool.place->GetTransform()));
        return stop;
    }

    void Refine(const Stop& from, const Stop& to, int halvings)
    {
        const Stop middle = StopAt((from.completion + to.completion) / 2);
        if (halvings == 0 || IsStraight(from, middle, to))
            return;
        Refine(from, middle, halvings - 1);
        Note(middle);
        Refine(middle, to, halvings - 1);
    }

    [[nodiscard]] bool IsStraight(const Stop& from, const Stop& middle, const Stop& to) const
    {
        for (std::size_t i = 0; const StockTool& tool : m_tools.GetAll())
        {
            const auto& mesh = tool.place->GetMesh();
            const float length = mesh ? mesh->GetBoundingBox().GetSizeZ() : 0;
            // A tool without an index can't cause a halving. The counter below moves on for it all
            // the same, as the frames hold one entry for every tool.
            if (tool.index && GetMiss(from.frames[i], middle.frames[i], to.frames[i], length) > m_tolerance)
                return false;
            ++i;
        }
        return true;
    }

    void Note(const Stop& stop)
    {
        // Every tool gets its place at every stop noted, so their lists grow in step.
        for (std::size_t i = 0; StockTool & tool : m_tools.GetAll())
            tool.passed.push_back(stop.frames[i++]);
    }

    VerifiedSimulation& m_simulation;
    const std::vector<misc::vxstring> m_axisNames;
    const opCollection::MovePlace m_previous;
    const opCollection::MovePlace m_next;
    // Held by reference, as is the function for the stock; both must outlive this object, whose
    // destructor still uses the move.
    const CoreMove& m_end;
    const FindPlace& m_findStock;
    const float m_tolerance;
    StockTools& m_tools;
};

} // namespace

void NoteTurns(VerifiedSimulation& simulation, const opCollection::MovePlace& previous,
               const opCollection::MovePlace& next, const CoreMove& end, double from, const FindPlace& findStock,
               bool isTurning, float tolerance, StockTools& tools)
{
    constexpr double NoTurn = 0.5; // hardly bends the way
    constexpr double LargestPiece = 45;
    constexpr double MostPieces = 800; // a hundred turns
    // Only the share from the given start to the end counts: 180 degrees from 0.5 to 1 make 90, so
    // two pieces of 45, or one if the stock is turning.
    const double turn = GetLargestTurn(simulation, previous, next) * (end.GetCompletionFactor() - from);
    if (turn <= NoTurn)
        return;
    // Tools swing by less than half a turn. Only spindles go further.
    const double pieces = isTurning ? 1 : std::ceil(std::min(turn / LargestPiece, MostPieces));
    // The temporary dies with this statement, so the machine stands at the end of the move on
    // return.
    Way(simulation, previous, next, end, findStock, tolerance, tools)
        .Follow(from, end.GetCompletionFactor(), static_cast<int>(pieces));
}

} // namespace rovan
