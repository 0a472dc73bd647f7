#pragma once

#include <cadcam/posted/vxRovanComplexMoveData.h>

#include <misc/core/vxAutoPointer.h>

#include <cstdint>
#include <memory>
#include <vector>

namespace opCollection
{

struct ReferenceStreamLocation;

/// A move that the simulation steps through: what the host has posted, with its numbers. It takes 72 bytes.
class ROVAN_API vxRovanCoreMove : public vxRovanComplexMoveData
{
public:
    using StreamLocations = misc::vxAutoPointer<const std::vector<ReferenceStreamLocation>>;

    /// The bits of the additional info.
    enum Mark : std::uint32_t
    {
        LimitMark = 0x1,   ///< an axis beyond its limits
        RefusalMark = 0x2, ///< an axis at a value that it can't take
        CollisionMark = 0x4,
        ToolCollisionMark = 0x8, ///< with the stock
        GougeMark = 0x10,
        ExcessMark = 0x20,
        ProximityMark = 0x40,
        StopMark = 0x80,            ///< the simulation stops after the move
        RunningMarks = StopMark - 1 ///< what the simulation notices while it runs
    };

    vxRovanCoreMove() noexcept = default;
    explicit vxRovanCoreMove(const vxRovanComplexMoveData& posted) : vxRovanComplexMoveData(posted) {}
    explicit vxRovanCoreMove(vxRovanComplexMoveData&& posted) noexcept : vxRovanComplexMoveData(std::move(posted)) {}

    vxRovanCoreMove(const vxRovanCoreMove& other);
    vxRovanCoreMove(vxRovanCoreMove&&) noexcept = default;
    vxRovanCoreMove& operator=(const vxRovanCoreMove& other) { return *this = vxRovanCoreMove(other); }
    vxRovanCoreMove& operator=(vxRovanCoreMove&&) noexcept = default;
    ~vxRovanCoreMove() = default;

    /// Counts all moves of all operations from 1; 0 before the move is numbered.
    [[nodiscard]] std::uint32_t GetNciNr() const noexcept { return m_nciNr; }
    void SetNciNr(std::uint32_t number) noexcept { m_nciNr = number; }

    /// Counts from 1 what users see as one move: sub-moves share the number of the move to which they belong.
    [[nodiscard]] std::uint32_t GetBlockNr() const noexcept { return m_blockNr; }
    void SetBlockNr(std::uint32_t number) noexcept { m_blockNr = number; }

    /// Marks of the simulation, one a bit.
    [[nodiscard]] std::uint32_t GetAdditionalInfo() const noexcept { return m_additionalInfo; }
    void SetAdditionalInfo(std::uint32_t info) noexcept { m_additionalInfo = info; }

    /// The part of the move that is carried out, above 0 and up to 1.
    [[nodiscard]] double GetCompletionFactor() const noexcept { return m_rare ? m_rare->completionFactor : 1; }
    /// @throws exceptions::vxRovanException 171 above 1, 172 for 0 and less; the factor then stays as it was
    void SetCompletionFactor(double factor);
    [[nodiscard]] bool IsPartial() const noexcept;

    /// Empty unless several streams make the move together. The list belongs to whoever loaded them.
    [[nodiscard]] StreamLocations GetReferenceStreamLocations() const noexcept
    {
        return m_rare ? m_rare->locations : StreamLocations();
    }
    void SetReferenceStreamLocations(const std::vector<ReferenceStreamLocation>* locations);

    /// Compares numbers, axis values, comment, id and completion; axis values up to 1e-6.
    bool operator==(const vxRovanCoreMove& other) const;

private:
    struct Rare
    {
        double completionFactor = 1;
        StreamLocations locations;
    };

    Rare& MakeRare();

    std::unique_ptr<Rare> m_rare;
    std::uint32_t m_nciNr = 0;
    std::uint32_t m_blockNr = 0;
    std::uint32_t m_additionalInfo = 0;
};

} // namespace opCollection
