#pragma once

#include <rovan/operations/input/vxRovanCADCAMInputOperation.h>
#include <rovan/operations/moves/vxRovanComplexMoveIterator.h>
#include <rovan/operations/store/vxRovanToolIterator.h>

namespace opCollection
{

/// Shows an operation of the loaded programme.
///
/// Once the programme is unloaded, every question but Empty throws misc::vxException "Accessing VX_NULL pointer", as it
/// does for a handle that shows none. What was returned by reference goes with the programme.
class ROVAN_API vxRovanOperation
{
public:
    using Input = vxRovanCADCAMInputOperation;
    using AxisNameList = std::list<misc::vxAutoPointer<misc::vxstring>>;

    /// Shows no operation.
    vxRovanOperation() = default;
    vxRovanOperation(const vxRovanCoreOperation& operation, const ProgrammeLink& programme) noexcept
        : m_operation(&operation), m_programme(programme)
    {
    }

    [[nodiscard]] const misc::vxstring& GetOperationComment() const;
    [[nodiscard]] std::uint32_t GetOperationNumber() const;
    [[nodiscard]] std::int32_t GetUniqueNumber() const;
    [[nodiscard]] std::int32_t GetParentNumber() const;

    /// The names of the axes in the order in which users see them, separated by "<EOC>".
    [[nodiscard]] const misc::vxstring& GetAxisOrder() const;
    /// The names have the order of the moves' values.
    [[nodiscard]] const AxisNameList& GetAxisNames() const;
    /// @throws exceptions::vxRovanException 114 for an empty or unknown name
    [[nodiscard]] std::size_t GetAxisIndex(const misc::vxstring& axisName) const;

    /// Sub-moves don't count.
    [[nodiscard]] std::uint32_t GetNumberOfMoves() const;
    [[nodiscard]] vxRovanComplexMoveIterator GetComplexMoveListBegin() const;
    [[nodiscard]] vxRovanComplexMoveIterator GetComplexMoveListEnd() const;
    /// Whether any move has an id.
    [[nodiscard]] bool HasMoveIds() const;

    [[nodiscard]] vxRovanToolIterator GetToolsBegin() const;
    [[nodiscard]] vxRovanToolIterator GetToolsEnd() const;
    [[nodiscard]] std::size_t GetToolsCount() const;

    [[nodiscard]] const Input::Mountings& GetMountings() const;
    [[nodiscard]] const Input::ToolJobs& GetToolJobs() const;
    [[nodiscard]] const Input::MoveNumbers& GetStopPositions() const;
    [[nodiscard]] const Input::MoveNumbers& GetIndexedStopCommands() const;
    [[nodiscard]] const Input::Spindles& GetStockSpindleInformation() const;
    [[nodiscard]] const Input::Spindles& GetToolSpindleInformation() const;
    [[nodiscard]] const Input::Texts& GetWarnings() const;
    [[nodiscard]] const Input::MovePresentationFormat& GetMovePresentationFormat() const;
    [[nodiscard]] Input::ToolPoints GetToolsAndCustomToolPointsForToolpathRendering() const;

    /// Always false: every loaded operation has a move.
    [[nodiscard]] bool Empty() const noexcept { return false; }

private:
    [[nodiscard]] const vxRovanCoreOperation& GetRecord() const;

    const vxRovanCoreOperation* m_operation = nullptr;
    ProgrammeLink m_programme;
};

} // namespace opCollection
