#pragma once

#include <engines/collision/core/Stack.h>
#include <engines/collision/core/Tree.h>
#include <engines/collision/core/boxtests.h>
#include <engines/collision/core/lanes.h>

#include <algorithm>
#include <bit>

/// The walk through two trees at once, which all questions about two bodies have in common.
namespace collision
{

struct TriangleIds
{
    std::uint32_t first;
    std::uint32_t second;
};

/// Puts boxes of one tree into the frame of the other.
class BoxMover
{
public:
    /// @param pose of the tree whose boxes are moved, as seen from the other
    BoxMover(const Pose& pose, const Tree& moved, const Tree& other) noexcept
        : m_position(ToLanes(pose.Place(moved.GetCentre()) - other.GetCentre()))
    {
        const auto& r = pose.rotation;
        for (std::size_t column = 0; column < 3; ++column)
            m_columns[column] = ToLanes({r(0, column), r(1, column), r(2, column)});
    }

    [[nodiscard]] TurnedBox Move(const BoxNode& node, std::size_t place) const noexcept
    {
        TurnedBox box;
        Store(Turn(node.centre, place) + m_position, box.centre.data());
        const FourFloats first = Turn(node.axes[0], place);
        const FourFloats second = Turn(node.axes[1], place);
        Store(first, box.axes[0].data());
        Store(second, box.axes[1].data());
        box.axes[2] = {first[1] * second[2] - first[2] * second[1],
                       first[2] * second[0] - first[0] * second[2],
                       first[0] * second[1] - first[1] * second[0],
                       0};
        box.halfSize = {node.halfSize[0][place], node.halfSize[1][place], node.halfSize[2][place]};
        box.radius = node.radius[place];
        return box;
    }

private:
    [[nodiscard]] static FourFloats ToLanes(const Vector& v) noexcept
    {
        return FourFloats{static_cast<float>(v.x), static_cast<float>(v.y), static_cast<float>(v.z), 0};
    }
    [[nodiscard]] FourFloats Turn(const std::array<BoxNode::Row, 3>& rows, std::size_t place) const noexcept
    {
        return rows[0][place] * m_columns[0] + rows[1][place] * m_columns[1] + rows[2][place] * m_columns[2];
    }

    std::array<FourFloats, 3> m_columns{};
    FourFloats m_position;
};

/// Whether these two change places before they are looked at, so that the order in which a caller names them can't show
/// in the last digit of an answer.
[[nodiscard]] bool MustSwap(const Tree& first, const Pose& firstPose, const Tree& second,
                            const Pose& secondPose) noexcept;

/// Two bodies and where the second stands as seen from the first.
struct BodyPair
{
    BodyPair(const Tree& firstTree, const Tree& secondTree, const Pose& pose) noexcept
        : first(firstTree),
          second(secondTree),
          secondInFirst(pose),
          toFirst(pose, secondTree, firstTree),
          toSecond(GetInverse(pose), firstTree, secondTree),
          slack(
              static_cast<float>(BoxRounding * (2 * firstTree.GetRadius() + 2 * secondTree.GetRadius() +
                                                GetLength(pose.Place(secondTree.GetCentre()) - firstTree.GetCentre()))))
    {
    }

    const Tree& first;
    const Tree& second;
    Pose secondInFirst;
    BoxMover toFirst;
    BoxMover toSecond;
    float slack; ///< by which rounding may falsify the gaps between boxes
};

/// A box of a tree, by its node and its place there.
struct BoxPlace
{
    std::uint32_t node;
    std::uint32_t lane;
};

/// Of two boxes, one of each body, the bulkier one is opened: what it holds is to be tested against the other. Flat
/// ones wait, since what they hold is hardly nearer or further than they are.
struct OpenedBox
{
    OpenedBox(const BodyPair& pair, const BoxPlace& inFirst, const BoxPlace& inSecond) noexcept
    {
        const BoxNode& firstNode = pair.first.GetNodes()[inFirst.node];
        const BoxNode& secondNode = pair.second.GetNodes()[inSecond.node];
        const BoxContent first = firstNode.contents[inFirst.lane];
        const BoxContent second = secondNode.contents[inSecond.lane];
        isOfFirst = second.IsTriangle() ||
                    (!first.IsTriangle() && GetBulk(firstNode, inFirst.lane) >= GetBulk(secondNode, inSecond.lane));
        triangles = {first.GetIndex(), second.GetIndex()};
        const BoxContent content = isOfFirst ? first : second;
        if (content.IsTriangle())
            return;
        index = content.GetIndex();
        node = &(isOfFirst ? pair.first : pair.second).GetNodes()[index];
        other = isOfFirst ? pair.toFirst.Move(secondNode, inSecond.lane) : pair.toSecond.Move(firstNode, inFirst.lane);
    }

    /// The place of one of the boxes that it holds, or of the other box again.
    [[nodiscard]] BoxPlace GetFirst(const BoxPlace& old, std::uint32_t lane) const noexcept
    {
        return isOfFirst ? BoxPlace{index, lane} : old;
    }
    [[nodiscard]] BoxPlace GetSecond(const BoxPlace& old, std::uint32_t lane) const noexcept
    {
        return isOfFirst ? old : BoxPlace{index, lane};
    }

    [[nodiscard]] static float GetBulk(const BoxNode& node, std::uint32_t lane) noexcept
    {
        const float least = 0.01F * node.radius[lane]; // so that flat ones can be compared, too
        return (node.halfSize[0][lane] + least) * (node.halfSize[1][lane] + least) * (node.halfSize[2][lane] + least);
    }

    bool isOfFirst;
    std::uint32_t index = 0;
    const BoxNode* node = nullptr; ///< null for two triangles
    TurnedBox other;               ///< in the frame of the node
    TriangleIds triangles{};       ///< if they are
};

/// Goes down from the boxes around everything to the triangles, as long as boxes are near each other. Those whose
/// middles are nearest are followed first.
/// @param findNear (node, box, whether the node is the first body's, distances): bits of the boxes to be followed
/// @param isStillNear (squared gap): whether boxes that were near when they were found still count
/// @param visit (triangles): false ends the search
/// @returns whether it went to the end
template <class FindNear, class IsStillNear, class Visit>
bool VisitNearTriangles(const BodyPair& pair, const FindNear& findNear, const IsStillNear& isStillNear,
                        const Visit& visit)
{
    struct Candidate
    {
        BoxPlace first;
        BoxPlace second;
        float squaredGap;
    };
    Stack<Candidate, 2 * GreatestTreeDepth * BoxNode::Width> waiting;
    waiting.Push({{0, 0}, {0, 0}, 0});
    while (!waiting.IsEmpty())
    {
        const Candidate candidate = waiting.Pop();
        if (!isStillNear(candidate.squaredGap))
            continue;
        const OpenedBox opened(pair, candidate.first, candidate.second);
        if (opened.node == nullptr)
        {
            if (!visit(opened.triangles))
                return false;
            continue;
        }
        BoxDistances distances;
        std::array<std::uint32_t, BoxNode::Width> order{};
        const BoxNode::Row& between = distances.squaredBetweenCentres;
        std::size_t count = 0;
        for (unsigned near = findNear(*opened.node, opened.other, opened.isOfFirst, distances); near != 0;
             near &= near - 1)
        {
            const auto lane = static_cast<std::uint32_t>(std::countr_zero(near));

            std::size_t place = count++;
            for (; place > 0 && between[order[place - 1]] < between[lane]; --place)
                order[place] = order[place - 1];
            order[place] = lane;
        }
        for (std::size_t i = 0; i < count;
             ++i) // boxes may stick out of the one that was opened, but nothing in them does
            waiting.Push({opened.GetFirst(candidate.first, order[i]),
                          opened.GetSecond(candidate.second, order[i]),
                          std::max(candidate.squaredGap, distances.squaredGaps[order[i]])});
    }
    return true;
}

} // namespace collision
