#pragma once

#include <rovan/verification/TargetGroup.h>
#include <rovan/verification/VerifiedSimulation.h>
#include <rovan/verification/stack/vxRovanVerifierHandle.h>

#include <optional>

namespace rovan
{

/// A piece that the user takes out of a stock, to see whether it can fall away. There is one at a time, or none.
///
/// Only the picture shows it apart: the stock keeps it, and can be saved with it. Pieces have the numbers of
/// vxRovanVerifier, directions are in the stock's coordinates. All cuts have been made.
class TakenChunk
{
public:
    using Point = cadcam::vxTPoint3d<float>;

    static constexpr float Free = -1; ///< the way of a piece that nothing stops

    [[nodiscard]] static bool LiesAlongAxis(const Point& direction);

    /// @param index of the stock, for the name of the piece
    TakenChunk(VerifiedSimulation& simulation, const TargetGroup& group, std::uint32_t index, vxRovanVerifier& verifier)
        : m_simulation(simulation), m_group(group), m_index(index), m_verifier(verifier)
    {
    }
    TakenChunk(const TakenChunk&) = delete;
    TakenChunk& operator=(const TakenChunk&) = delete;
    ~TakenChunk() { PutBack(); }

    [[nodiscard]] bool IsOut() const noexcept { return m_out.has_value(); }
    [[nodiscard]] bool IsOut(std::uint32_t chunk) const noexcept { return m_out && m_out->chunk == chunk; }

    /// Finds out how far a piece gets.
    /// @returns nothing when there is no such piece
    [[nodiscard]] std::optional<float> Measure(std::uint32_t chunk, const Point& direction);
    /// Takes it out, and shows it where it was. The one before goes back. Nothing happens when there is no such piece.
    void Take(std::uint32_t chunk);
    /// Lets it move with the next steps.
    /// @param length of the way, or Free
    void StartMoving(const Point& direction, float length);
    /// @returns whether it is still on its way
    bool MoveOn();

    void PutBack();
    /// @param chunk any chunk of the stock, also the one that is out
    void Delete(std::uint32_t chunk);

    /// The stock looks otherwise.
    void FollowAppearance();

private:
    using Box = cadcam::vx3dBoundingBox<float>;

    struct Movement
    {
        Point direction; ///< of length 1
        float length;
        float step;
        float beyond; ///< how far it goes when it has left the stock
        float done = 0;
    };

    struct Piece
    {
        std::uint32_t chunk;
        misc::vxAutoPointer<mkdStockGeometry> object; ///< shows it
        std::optional<Movement> movement = {};
    };

    [[nodiscard]] TargetGroup::Mesh GetMesh(std::uint32_t chunk) const;
    [[nodiscard]] float MeasureWay(const TargetGroup::Mesh& piece, const Point& direction);
    [[nodiscard]] mmedia::vxAppearance GetAppearance(std::uint32_t chunk) const;

    VerifiedSimulation& m_simulation;
    const TargetGroup& m_group;
    const std::uint32_t m_index;
    vxRovanVerifier& m_verifier;
    std::optional<Piece> m_out;
};

} // namespace rovan
