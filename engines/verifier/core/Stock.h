#pragma once

#include <engines/verifier/core/Field.h>
#include <engines/verifier/core/Sweep.h>

namespace verifier
{

/// One move of one tool, as it is remembered for as long as the stock lives: the surface that it left is worked out
/// from it when somebody asks for the mesh.
struct Move
{
    vxRigidFrame from;
    vxRigidFrame to;
    const std::vector<ConvexOutline>* bodies; ///< what removes material
};

/// A stock with all that was cut off it.
class Stock
{
public:
    /// @param threadCount how many threads may work at a time. The results don't depend on it.
    Stock(const cadcam::vxTMesh<float>& mesh, const cadcam::BoundingBox<Vector>& room, double cell,
          unsigned threadCount);

    [[nodiscard]] const Field& GetField() const noexcept { return m_field; }
    [[nodiscard]] unsigned GetThreadCount() const noexcept { return m_threadCount; }

    /// @param cause of a depth
    [[nodiscard]] const Move& GetMove(std::uint32_t cause) const noexcept { return m_moves[cause - 1]; }

    /// Removes what the moves sweep, all at once.
    /// @returns whether there was any material
    bool Cut(std::span<const Move> moves);

private:
    bool CutSome(std::span<const Move> moves);

    Field m_field;
    unsigned m_threadCount;
    std::vector<Move> m_moves;
};

}
