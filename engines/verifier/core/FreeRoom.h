#pragma once

#include <engines/verifier/core/Stock.h>
#include <engines/verifier/core/SweptTiles.h>
#include <engines/verifier/core/TileCarver.h>

#include <map>
#include <memory>
#include <optional>

namespace verifier
{

/// Tells which cuts surely have no contacts, without making them.
///
/// Parts of a tool that have some room about them touch nothing as long as they stay in it. So for most cuts, one look
/// at how far the tool has gone is enough. Where there is hardly any room, as for a shank between the walls that its
/// flutes have left, somebody may know where the tool goes. Then the parts are looked at on a long way in one go, which
/// takes little more time than to look at a few cuts one by one.
///
/// It leaves the field as it is: others may read it at the same time, or cut with a lock.
class FreeRoom
{
public:
    /// @param field outlives this
    explicit FreeRoom(const Field& field);

    /// As Stock::MayTouch.
    /// @param growth the number of the last change that has brought material
    [[nodiscard]] bool MayTouch(const Cut& cut, const WayAhead& ahead, std::uint32_t growth);

private:
    using Parts = std::vector<CheckedPart>;
    using Poses = std::vector<vxRigidFrame>;

    /// The parts touch nothing while none of their points is further from where it is in this pose.
    struct Room
    {
        vxRigidFrame pose;
        double size;
    };

    /// What is known of the checked parts of one tool.
    struct Tool
    {
        Parts parts;
        double reach; ///< of the parts, from the tip

        std::optional<Room> room;
        double wantedRoom; ///< how much is asked for next
        int roomPause = 0; ///< so many cuts later, since there is hardly any

        Poses way;               ///< the parts touch nothing between each pose and the next
        std::size_t reached = 0; ///< the pose from which the last cut went on
        std::size_t wantedWay;   ///< how many poses are asked for next
        int wayPause = 0;        ///< as for the room
    };

    [[nodiscard]] Tool& GetTool(std::span<const CheckedPart> parts);
    [[nodiscard]] static bool IsInRoom(const Tool& tool, const Move& move);
    [[nodiscard]] bool FindRoom(Tool& tool, const Move& move);
    [[nodiscard]] bool IsOnWay(Tool& tool, const Move& move) const;
    [[nodiscard]] bool FindWay(Tool& tool, const Move& move, const WayAhead& ahead);
    [[nodiscard]] bool Touch(const Parts& parts, const Poses& poses, double room);
    [[nodiscard]] Tile& GetTile(std::size_t number);

    const Field& m_field;
    const double m_cell;
    std::map<std::size_t, misc::vxAutoPointer<Tile>> m_unopened; ///< tiles as they are until somebody cuts them
    TileCarver::Answers m_answer;
    TileCarver m_carver;
    SweptTiles m_swept;
    std::vector<Tool> m_tools;
    std::uint32_t m_growth = 0; ///< after which all that was found
};

}
