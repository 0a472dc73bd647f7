#pragma once

#include <rovan/operations/input/vxRovanCADCAMInputOperation.h>
#include <rovan/operations/moves/CoreMoves.h>
#include <rovan/operations/store/AxisNames.h>
#include <rovan/operations/store/vxRovanToolData.h>

#include <span>

namespace opCollection
{

/// An operation as the simulation steps through it. Whoever loads it fills in what the host has said; the numbers come
/// when vxRovanOperationListImpl::Build is called.
class vxRovanCoreOperation
{
public:
    using Input = vxRovanCADCAMInputOperation;
    using Defines = vxRovanOperationDefines;
    using Transforms = std::map<misc::vxstring, cadcam::vxMatrix<float, 4, 4>>;

    /// A unique number that says that there is none.
    static constexpr std::int32_t NoUniqueNumber = std::numeric_limits<std::int32_t>::min();

    /// @throws exceptions::vxRovanException 114 for an empty or unknown name
    [[nodiscard]] std::size_t GetAxisIndex(const misc::vxstring& axisName) const;
    [[nodiscard]] bool HasAxis(const misc::vxstring& axisName) const { return axisNames.Find(axisName).has_value(); }

    /// Moves as users count them: sub-moves belong to others.
    /// @throws exceptions::vxRovanException 165 before the operations are numbered
    [[nodiscard]] std::uint32_t GetNumberOfMoves() const;
    void SetNumberOfMoves(std::uint32_t count) noexcept { m_numberOfMoves = count; }

    /// The mode of the stock spindle with this name; undefined when there is none.
    [[nodiscard]] Defines::TurningSpindleMode GetStockSpindleMode(const misc::vxstring& spindleId) const;

    /// The tools without those that all operations have. When there are no others, they are its own.
    [[nodiscard]] std::span<const vxRovanToolData> GetOwnTools() const noexcept
    {
        return std::span(tools).first(commonToolCount < tools.size() ? tools.size() - commonToolCount : tools.size());
    }

    /// Takes the marks of the simulation off all moves, but not the stops and what lies above them.
    void ClearMoveMarks() noexcept;

    std::size_t index = 0; ///< in its list

    misc::vxstring comment;
    std::uint32_t number = 0;
    std::int32_t uniqueNumber = 0;
    std::int32_t parentNumber = -1;

    AxisNames axisNames;      ///< of the values of every move
    AxisNames inputAxisNames; ///< as the host has named them
    CoreMoves moves;
    bool hasMoveIds = false; ///< whether any move has an id; known when the operations are numbered

    // For the list of moves that users see. "<EOC>" separates the names.
    misc::vxstring axisOrder;
    misc::vxstring commentColumns;
    Input::MovePresentationFormat movePresentationFormat;

    std::vector<vxRovanToolData> tools;
    std::size_t commonToolCount = 0; ///< how many of them, at the end, come from the programme
    Input::ToolParams toolParams;
    Input::ToolJobs toolJobs;
    Input::ToolPoints toolPoints; ///< whose way is shown, where it isn't the tip
    Transforms transforms;
    Input::Mountings mountings;
    Input::MeshReplacements meshReplacements;
    std::vector<Defines::WorkCoordinatePoint> workCoordinatePoints;

    Input::MoveNumbers stopPositions;       ///< counted from 1 over all operations, sub-moves included
    Input::MoveNumbers indexedStopCommands; ///< the same in this operation
    Input::RTCPCommands indexedRTCPCommands;

    Input::Spindles spindles;
    Input::Spindles stockSpindles; ///< of spindles
    Input::Spindles chuckSpindles; ///< of spindles: chucks by their own names, which also turn while they are empty
    Input::Spindles toolSpindles;  ///< of spindles

    Defines::PostConfig postConfig;
    Input::Texts warnings;

private:
    std::optional<std::uint32_t> m_numberOfMoves;
};

} // namespace opCollection
