/*
 * Shows one chunk of a stock apart from it, measures how far the chunk gets in a direction, and
 * animates it along that way. Take builds a mesh object for the chunk and hides the chunk in the
 * verifier; StartMoving gives that object a movement, MoveOn advances it by one step per call, and
 * PutBack undoes the display. What is shown hangs on m_out: StartMoving, MoveOn, PutBack and
 * FollowAppearance do nothing while it is empty. Measure works on the verifier alone and returns a
 * length that StartMoving accepts.
 */
#include <rovan/verification/stock/TakenChunk.h>

#include <rovan/machine/model/vxRovanMachDef.h>

#include <cadcam/values/vectors.h>

#include <misc/core/Attempts.h>
#include <misc/core/numbertext.h>

#include <algorithm>
#include <cmath>

namespace rovan
{
namespace
{

using Point = TakenChunk::Point;
using Box = cadcam::vx3dBoundingBox<float>;
using Matrix = mkdKinematicObject::Matrix;

Box Move(Box box, const Point& way)
{
    box.min = box.min + way;
    box.max = box.max + way;
    return box;
}

/// How far a line through the middle of the box runs within it.
float GetChord(const Box& box, const Point& direction)
{
    // The direction must have length 1. For a box of 10 x 20 x 5 and the direction (0.6, 0.8, 0),
    // the sides allow 10 / 0.6 = 16.7 and 20 / 0.8 = 25, so the chord is 16.7.
    float chord = GetBoundingBoxDiagonal(box);
    for (const auto axis : cadcam::Axes<Point>)
        if (direction.*axis != 0)
            chord = std::min(chord, (box.max.*axis - box.min.*axis) / std::abs(direction.*axis));
    return chord;
}

} // namespace

bool TakenChunk::LiesAlongAxis(const Point& direction)
{
    return std::ranges::count_if(cadcam::Axes<Point>, [&](auto axis) { return direction.*axis != 0; }) == 1;
}

/// Empty when there is no such piece.
TargetGroup::Mesh TakenChunk::GetMesh(std::uint32_t chunk) const
{
    constexpr float ChordTolerance = 0.45F; // in cells
    return m_verifier.GetChunkMesh(chunk, ChordTolerance * m_verifier.GetPrecision());
}

std::optional<float> TakenChunk::Measure(std::uint32_t chunk, const Point& direction)
{
    if (chunk >= m_verifier.GetNumberOfChunks())
        return {};
    if (LiesAlongAxis(direction))
        return m_verifier.GetChunkManager().GetChunkDistance(chunk, direction).value_or(Free);
    const TargetGroup::Mesh mesh = GetMesh(chunk);
    vxRovanVerifierHandle apart; // the others are in its way, but not the piece itself
    m_verifier.MoveChunksTo({chunk}, apart.Get());
    float length = Free;
    misc::Attempts attempts;
    attempts.Try([&] { length = MeasureWay(mesh, cadcam::GetNormalized(direction)); });
    attempts.Try([&] { m_verifier.TakeChunksBack(apart.Get()); });
    // Take has hidden this chunk in the stock. It must be hidden again after its return, or the
    // picture would show it twice.
    if (IsOut(chunk))
        m_verifier.GetChunkManager().SetChunkVisible(chunk, false);
    attempts.Finish();
    return length;
}

/// Looks step by step, and then between the last free place and the first one that isn't.
float TakenChunk::MeasureWay(const TargetGroup::Mesh& piece, const Point& direction)
{
    constexpr float StepsAcross = 20;
    constexpr float MostSteps = 1000;
    constexpr int Halvings = 6;
    const Box box = piece->GetBoundingBox();
    Box room = box;
    // The verifier's box may no longer cover the piece, which was moved apart, so the room is made
    // from both. Once the moved box has left the room, nothing can stop it.
    room.Extend(m_verifier.GetBoundingBox());
    const std::uint32_t body = m_verifier.AddBody(piece, 0, {});
    const auto isStopped = [&](float length)
    {
        const Point way = length * direction;
        m_verifier.SetBodyPose(body, {way.x, way.y, way.z});
        m_verifier.CheckCollision();
        const std::vector<std::uint32_t> touching = m_verifier.GetCollidingIds();
        return std::ranges::find(touching, body) != touching.end();
    };

    // A chord of 10 in a room with a diagonal of 200 gives max(0.5, 0.2) = 0.5. The second term
    // keeps a thin piece from needing more than about 1000 steps to leave the room.
    const float step = std::max(GetChord(box, direction) / StepsAcross, GetBoundingBoxDiagonal(room) / MostSteps);
    float length = step;
    while (room.Intersects(Move(box, length * direction)) && !isStopped(length))
        length += step;
    // The loop ends for either of two reasons; leaving the room means free. Otherwise five probes
    // narrow the last step: with step 0.5 and a contact at 2.7, the length goes 3, 2.75, 2.625,
    // 2.6875, 2.719, 2.703. A piece stopped at the first step gets step / 32, not 0.
    if (!room.Intersects(Move(box, length * direction)))
        length = Free;
    else
        for (float half = step / 2; half > step / (1 << Halvings); half /= 2)
            length += isStopped(length) ? -half : half;
    m_verifier.RemoveBody(body);
    return length;
}

void TakenChunk::Take(std::uint32_t chunk)
{
    if (IsOut(chunk))
    {
        m_out->movement.reset();
        m_out->object->SetTransform(m_group.stock->GetTransform());
        return;
    }
    // This comes before the range check, so an unknown number also puts the former piece back.
    PutBack();
    if (chunk >= m_verifier.GetNumberOfChunks())
        return;
    m_out = {chunk,
             misc::MakeAutoPointer<mkdStockGeometry>(u"__ChunkFromStock" + misc::ToString(m_index),
                                                     GetMesh(chunk),
                                                     misc::vxstring(),
                                                     m_group.stock->GetUnits())};
    m_out->object->SetAppearance(GetAppearance(chunk));
    m_out->object->SetTransform(m_group.stock->GetTransform());
    m_verifier.GetChunkManager().SetChunkVisible(chunk, false);
    m_simulation.GetShownStocks().ShowChunk(*m_out->object, *m_group.stock);
}

/// That of the stock, but for the colour where each piece has its own.
mmedia::vxAppearance TakenChunk::GetAppearance(std::uint32_t chunk) const
{
    mmedia::vxAppearance appearance = m_group.stock->GetAppearance();
    constexpr std::uint32_t byChunk = vxRovanVerifier::DrawMode::Chunks;
    const VerifierUtil::ColorScheme* const scheme =
        m_verifier.GetDrawMode() == byChunk ? m_verifier.GetColorScheme(byChunk) : nullptr;
    if (scheme != nullptr && scheme->GetColorCount() > 0)
    {
        const misc::vxColor color = scheme->GetColor(chunk % scheme->GetColorCount()).color;
        appearance.SetColor(color);
        appearance.SetSecondColor(color);
    }
    return appearance;
}

/// It crosses the stock in two seconds, and in more where the views take their time.
void TakenChunk::StartMoving(const Point& direction, float length)
{
    if (!m_out || length == 0)
        return;
    const std::uint32_t animation = m_simulation.GetShownStocks().GetAnimationLength();
    // Whole-number division: an animation length of 100 gives 160 steps and 5 beyond. With a stock
    // diagonal of 320, each step is 2 and the piece goes 10 further.
    const std::uint32_t steps = 2 * (animation / 5) + 120;
    const std::uint32_t stepsBeyond = animation / 100 + 4;
    const float step = GetBoundingBoxDiagonal(m_verifier.GetBoundingBox()) / static_cast<float>(steps);
    m_out->movement = {cadcam::GetNormalized(direction), length, step, static_cast<float>(stepsBeyond) * step};
}

bool TakenChunk::MoveOn()
{
    if (!m_out || !m_out->movement)
        return false;
    Movement& movement = *m_out->movement;
    movement.done += movement.step;
    if (movement.length != Free)
        movement.done = std::min(movement.done, movement.length);
    const Point way = movement.done * movement.direction;
    m_out->object->SetTransform(Matrix::Multiply(m_group.stock->GetTransform(), Matrix::CreateTranslation(way)));

    // The box is tested where the piece was that distance earlier, so it goes on a little after it
    // has cleared the stock.
    const Point left = way - movement.beyond * movement.direction;
    const bool hasGone =
        !m_verifier.GetBoundingBox().Intersects(Move(m_out->object->GetMesh()->GetBoundingBox(), left));
    // The exact comparison works because std::min has assigned the length itself. Free is negative
    // and never equals the growing way, so such a piece ends only by leaving.
    if (movement.done == movement.length || hasGone)
        m_out->movement.reset();
    return m_out->movement.has_value();
}

void TakenChunk::PutBack()
{
    if (!m_out)
        return;
    m_simulation.GetShownStocks().HideChunk(*m_out->object);
    m_verifier.GetChunkManager().SetChunkVisible(m_out->chunk, true);
    m_out.reset();
}

void TakenChunk::Delete(std::uint32_t chunk)
{
    PutBack();
    m_verifier.RemoveChunk(chunk);
}

void TakenChunk::FollowAppearance()
{
    if (!m_out)
        return;
    m_out->object->SetAppearance(GetAppearance(m_out->chunk));
    m_simulation.GetShownStocks().HideChunk(*m_out->object);
    m_simulation.GetShownStocks().ShowChunk(*m_out->object, *m_group.stock);
}

} // namespace rovan
