/*
 * Takes from a toolpath's move what a posted move needs besides its position, and moves it to
 * where the part lies. GetPlaced works on a clone, so the source stays as it is, and asks
 * GetSawDirection whether there is a side that has to be turned along with the tool.
 */
#include <post/builders/sources.h>

#include <cadcam/toolpath/sideangles.h>
#include <cadcam/toolpath/vx6axMove.h>
#include <cadcam/values/vectors.h>

#include <bit>

namespace post
{

using Point = vxPostedMove::Point;

vxExtendedPostedMove MakeExtendedData(const cadcam::vxCNCMove& source, const MoveNotes& notes, const Point& secondPoint)
{
    vxExtendedPostedMove data;
    data.secondPoint = secondPoint;
    if (const auto* const move = dynamic_cast<const cadcam::vx5axMove*>(&source))
    {
        const cadcam::vx5axMove::Extension& extension = move->GetExtension();
        data.firstPoint = extension.firstPoint;
        data.secondPoint = extension.secondPoint;
        // Keeps the bits of the value and doesn't convert its number, so a reader has to cast them
        // back.
        data.valueA = std::bit_cast<std::uint64_t>(extension.value);
        data.isFirstPointSet = extension.hasPoints;
    }
    data.valueB = notes.index;
    data.isInserted = notes.isInserted;
    return data;
}

std::optional<Point> GetSawDirection(const cadcam::vxCNCMove& source)
{
    const auto* const move = dynamic_cast<const cadcam::vx6axMove*>(&source);
    if (move == nullptr || !move->GetSideAngle())
        return {};
    return cadcam::SideVector(move->GetOrientation(), *move->GetSideAngle());
}

misc::vxAutoPointer<cadcam::vxCNCMove> GetPlaced(const cadcam::vxCNCMove& source,
                                                 const cadcam::vxMatrix<double, 4, 4>& place)
{
    constexpr double Rounding = 1e-5; // of the numbers of a matrix, which would tilt all tools a little
    const bool turns = !place.GetRotation().IsIdentity(Rounding);
    const auto turn = [&](Point direction)
    {
        if (turns)
            direction.Transform(place, true);
        return direction;
    };
    // Read from the source, with its unturned orientation, because the side is an angle that has a
    // direction just together with that of the tool.
    const auto sawDirection = GetSawDirection(source);
    auto placed = source.Clone();
    Point position = source.GetPosition();
    position.Transform(place);
    placed->SetPosition(position);
    placed->SetOrientation(turn(source.GetOrientation()));
    if (!sawDirection)
        return placed;
    // The numbers of a matrix are rounded, and a side has to be exact.
    const Point& tool = placed->GetOrientation();
    const Point side = turn(*sawDirection);
    // Takes away the part of the side that lies along the tool: for a tool (0, 0, 1), a side (1,
    // 0, 0.001) becomes (1, 0, 0). The cast holds because just a vx6axMove has a side, and the
    // clone is of the same kind.
    return misc::MakeAutoPointer<cadcam::vx6axMove>(static_cast<const cadcam::vx5axMove&>(*placed),
                                                    cadcam::GetNormalized(side - Dot(side, tool) * tool));
}

} // namespace post
