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

constexpr int MovementSteps = 360;   ///< to cross the stock
constexpr int StepsBeyondStock = 10; ///< after which the piece has gone

Box Move(Box box, const Point& way)
{
    box.min = box.min + way;
    box.max = box.max + way;
    return box;
}

/// How far a line through the middle of the box runs within it.
float GetChord(const Box& box, const Point& direction)
{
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

std::optional<TakenChunk::Piece> TakenChunk::Separate(std::uint32_t chunk)
{
    constexpr float ChordTolerance = 0.45F; ///< in cells
    if (chunk >= m_verifier.GetNumberOfChunks())
        return {};
    Piece piece{chunk,
                std::make_unique<vxRovanVerifierHandle>(),
                m_verifier.GetChunkMesh(chunk, ChordTolerance * m_verifier.GetPrecision())};
    if (piece.mesh->GetNumberOfTriangles() == 0)
        return {};
    m_verifier.MoveChunksTo({chunk}, piece.verifier->Get());
    return piece;
}

std::optional<float> TakenChunk::Measure(std::uint32_t chunk, const Point& direction)
{
    const Point unit = cadcam::GetNormalized(direction);
    if (IsOut(chunk))
        return MeasureWay(*m_out, unit);
    if (chunk >= m_verifier.GetNumberOfChunks())
        return {};
    if (LiesAlongAxis(direction))
        return m_verifier.GetChunkManager().GetChunkDistance(chunk, direction).value_or(Free);
    const std::optional<Piece> piece = Separate(chunk);
    if (!piece)
        return {};
    float length = Free;
    misc::Attempts attempts;
    attempts.Try([&] { length = MeasureWay(*piece, unit); });
    attempts.Try([&] { m_verifier.TakeChunksBack(piece->verifier->Get()); });
    attempts.Finish();
    return length;
}

/// Of the stock as it was with the piece.
Box TakenChunk::GetRoom(const Piece& piece) const
{
    Box room = piece.mesh->GetBoundingBox();
    room.Extend(m_verifier.GetBoundingBox());
    return room;
}

/// Looks step by step, and then between the last free place and the first one that isn't.
float TakenChunk::MeasureWay(const Piece& piece, const Point& direction)
{
    constexpr float StepsAcross = 20;
    constexpr float MostSteps = 1000;
    constexpr int Halvings = 6;
    const Box box = piece.mesh->GetBoundingBox();
    const Box room = GetRoom(piece);
    const std::uint32_t body = m_verifier.AddBody(piece.mesh, 0, {});
    const auto isStopped = [&](float length)
    {
        const Point way = length * direction;
        m_verifier.SetBodyPose(body, {way.x, way.y, way.z});
        m_verifier.CheckCollision();
        const std::vector<std::uint32_t> touching = m_verifier.GetCollidingIds();
        return std::ranges::find(touching, body) != touching.end();
    };

    const float step = std::max(GetChord(box, direction) / StepsAcross, GetBoundingBoxDiagonal(room) / MostSteps);
    float length = step;
    while (room.Intersects(Move(box, length * direction)) && !isStopped(length))
        length += step;
    if (!room.Intersects(Move(box, length * direction)))
        length = Free;
    else
        for (float half = step / 2; half > step / (1 << Halvings); half /= 2)
            length += isStopped(length) ? -half : half;
    m_verifier.RemoveBody(body);
    return length;
}

bool TakenChunk::Take(std::uint32_t chunk)
{
    if (IsOut(chunk))
    {
        m_out->movement.reset();
        m_out->object->SetTransform(m_group.stock->GetTransform());
        return true;
    }
    PutBack();
    m_out = Separate(chunk);
    if (!m_out)
        return false;
    m_out->object = misc::MakeAutoPointer<mkdStockGeometry>(
        u"__ChunkFromStock" + misc::ToString(m_index), m_out->mesh, misc::vxstring(), m_group.stock->GetUnits());
    m_out->object->SetAppearance(GetAppearance(chunk));
    m_out->object->SetTransform(m_group.stock->GetTransform());
    m_simulation.GetShownStocks().ShowChunk(*m_out->object, *m_group.stock);
    return true;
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

void TakenChunk::StartMoving(const Point& direction, float length)
{
    if (!m_out || length == 0)
        return;
    const Box room = GetRoom(*m_out);
    m_out->movement = {cadcam::GetNormalized(direction), length, GetBoundingBoxDiagonal(room) / MovementSteps, room};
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

    const Point beyond = StepsBeyondStock * movement.step * movement.direction;
    const bool hasGone = !movement.room.Intersects(Move(m_out->mesh->GetBoundingBox(), way - beyond));
    if (movement.done == movement.length || hasGone)
        m_out->movement.reset();
    return m_out->movement.has_value();
}

void TakenChunk::PutBack()
{
    if (!m_out)
        return;
    m_verifier.TakeChunksBack(m_out->verifier->Get());
    Forget();
}

void TakenChunk::Delete(std::uint32_t chunk)
{
    if (IsOut(chunk))
        return Forget();
    PutBack();
    m_verifier.RemoveChunk(chunk);
}

void TakenChunk::Forget()
{
    if (m_out && m_out->object)
        m_simulation.GetShownStocks().HideChunk(*m_out->object);
    m_out.reset();
}

void TakenChunk::FollowAppearance()
{
    if (!m_out || !m_out->object)
        return;
    m_out->object->SetAppearance(GetAppearance(m_out->chunk));
    m_simulation.GetShownStocks().HideChunk(*m_out->object);
    m_simulation.GetShownStocks().ShowChunk(*m_out->object, *m_group.stock);
}

} // namespace rovan
