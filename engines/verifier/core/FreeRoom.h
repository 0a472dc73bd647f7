#pragma once

#include <engines/verifier/core/Stock.h>
#include <engines/verifier/core/SweptTiles.h>
#include <engines/verifier/core/TileCarver.h>

#include <map>
#include <memory>

namespace verifier
{

/// Tells which cuts surely have no contacts, without making them.
///
/// Parts of a tool that have some room about them touch nothing as long as they stay in it. So for most cuts, one look
/// at how far the tool has gone is enough. Where there is hardly any room, as for a shank between the walls that its
/// flutes have left, somebody may know where the tool goes. Then the parts are looked at on a long way in one go, which
/// takes little more time than to look at a few cuts one by one.
///
/// Material only goes, so room stays. Tools come back beside where they were, row by row: there they find it again.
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
        double size = -1; ///< less than 0 for none
    };

    /// Those that were found last, by where they lie.
    class Rooms
    {
    public:
        /// @param size that most of them have
        explicit Rooms(double size) : m_size(size) {}

        void Add(const Room& room);
        /// Calls the function with those that are near to the pose, until it says yes.
        /// @returns the one for which it did so; null for none
        template <class Function>
        [[nodiscard]] const Room* Find(const vxRigidFrame& pose, const Function& isWanted) const;

    private:
        static constexpr std::size_t Count = 4096;

        [[nodiscard]] Index GetCube(const vxRigidFrame& pose) const noexcept;
        [[nodiscard]] static std::size_t GetPlace(const Index& cube) noexcept;

        double m_size;
        std::vector<Room> m_rooms; ///< one for each cube of that size; cubes may share their place
    };

    /// What is known of the checked parts of one tool.
    struct Tool
    {
        Parts parts;
        double reach; ///< of the parts, from the tip

        Rooms rooms;
        Room room;         ///< the last one
        double wantedRoom; ///< how much is asked for next
        int roomPause = 0; ///< so many cuts later, since there is hardly any

        Poses way;               ///< the parts touch nothing between each pose and the next
        std::size_t reached = 0; ///< the pose from which the last cut went on
        std::size_t wantedWay;   ///< how many poses are asked for next
        int wayPause = 0;        ///< as for the room
    };

    [[nodiscard]] Tool& GetTool(std::span<const CheckedPart> parts);
    [[nodiscard]] static bool IsIn(const Room& room, const Tool& tool, const Move& move);
    [[nodiscard]] static bool ReturnsToRoom(Tool& tool, const Move& move);
    [[nodiscard]] bool FindRoom(Tool& tool, const Move& move);
    [[nodiscard]] bool IsOnWay(Tool& tool, const Move& move) const;
    [[nodiscard]] bool FindWay(Tool& tool, const Move& move, const WayAhead& ahead);
    [[nodiscard]] bool Touch(const Parts& parts, const vxRigidFrame& from, const vxRigidFrame& to, double room);
    [[nodiscard]] bool Touch(const Parts& parts, const Poses& poses, double room);
    void Ask(std::size_t tile, std::span<const Sweep* const> sweeps, bool isExact);
    [[nodiscard]] Tile& GetTile(std::size_t number);

    const Field& m_field;
    const double m_cell;
    std::map<std::size_t, misc::vxAutoPointer<Tile>> m_unopened; ///< tiles as they are until somebody cuts them
    TileCarver::Answers m_answer;
    TileCarver m_carver;
    std::vector<Sweep> m_sweeps;
    SweptTiles m_swept;
    std::vector<Tool> m_tools;
    std::uint32_t m_growth = 0; ///< after which all that was found
};

}
