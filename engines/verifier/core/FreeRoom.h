#pragma once

#include <engines/verifier/core/Stock.h>
#include <engines/verifier/core/TileCarver.h>

#include <map>
#include <memory>
#include <optional>

namespace verifier
{

/// Tells which cuts surely have no contacts, without making them.
///
/// Parts of a tool that have some room about them touch nothing as long as they stay in it. So for most cuts, one look
/// at how far the tool has gone is enough.
///
/// It leaves the field as it is: others may read it at the same time, or cut with a lock.
class FreeRoom
{
public:
    /// @param field outlives this
    explicit FreeRoom(const Field& field);

    /// As Stock::MayTouch.
    /// @param growth the number of the last change that has brought material
    [[nodiscard]] bool MayTouch(const Cut& cut, std::uint32_t growth);

private:
    using Parts = std::span<const CheckedPart>;

    /// The parts touch nothing while none of their points is further from where it is in this pose.
    struct Room
    {
        vxRigidFrame pose;
        double size;
        double reach; ///< of the parts, from the tip
        std::vector<CheckedPart> parts;
    };

    [[nodiscard]] bool IsInRoom(const Cut& cut) const;
    [[nodiscard]] bool FindRoom(const Cut& cut);
    [[nodiscard]] bool Touch(const Parts& parts, const vxRigidFrame& from, const vxRigidFrame& to, double room);
    [[nodiscard]] Tile& GetTile(std::size_t number);
    [[nodiscard]] double GetReach(const vxRigidFrame& pose) const;

    const Field& m_field;
    std::map<std::size_t, std::unique_ptr<Tile>> m_unopened; ///< tiles as they are until somebody cuts them
    TileCarver::Answers m_answer;
    TileCarver m_carver;
    std::vector<Sweep> m_sweeps; ///< of the last question
    std::optional<Room> m_found;
    std::uint32_t m_growth = 0; ///< after which that was found
    double m_wanted;            ///< how much room is asked for next
    int m_pause = 0;            ///< so many cuts later, since there is hardly any
};

}
