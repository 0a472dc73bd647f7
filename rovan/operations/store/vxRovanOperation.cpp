/*
 * Passes each question on to the record of one operation in the loaded programme. The getters here
 * all reach it through GetRecord, which checks the programme link before it follows the plain
 * pointer. They store nothing themselves, so an answer shows the record as it is at the time of
 * the call. The move and tool iterators receive the link as well.
 */
#include <rovan/operations/store/vxRovanOperation.h>

#include <rovan/operations/store/vxRovanCoreOperation.h>

namespace opCollection
{

const vxRovanCoreOperation& vxRovanOperation::GetRecord() const
{
    // Must come before the dereference: the pointer doesn't keep the operation alive, so it would
    // dangle after unloading, and in a default handle it is null.
    CheckLoaded(m_programme);
    return *m_operation;
}

const misc::vxstring& vxRovanOperation::GetOperationComment() const
{
    return GetRecord().comment;
}

std::uint32_t vxRovanOperation::GetOperationNumber() const
{
    return GetRecord().number;
}

std::int32_t vxRovanOperation::GetUniqueNumber() const
{
    return GetRecord().uniqueNumber;
}

std::int32_t vxRovanOperation::GetParentNumber() const
{
    return GetRecord().parentNumber;
}

const misc::vxstring& vxRovanOperation::GetAxisOrder() const
{
    return GetRecord().axisOrder;
}

const vxRovanOperation::AxisNameList& vxRovanOperation::GetAxisNames() const
{
    return GetRecord().axisNames.GetList();
}

std::size_t vxRovanOperation::GetAxisIndex(const misc::vxstring& axisName) const
{
    return GetRecord().GetAxisIndex(axisName);
}

std::uint32_t vxRovanOperation::GetNumberOfMoves() const
{
    // Throws until the operations are numbered, even though the programme is loaded.
    return GetRecord().GetNumberOfMoves();
}

vxRovanComplexMoveIterator vxRovanOperation::GetComplexMoveListBegin() const
{
    // The range is taken from all stored moves, sub-moves included, so it can hold more than
    // GetNumberOfMoves says.
    return {GetRecord().moves.begin(), m_programme};
}

vxRovanComplexMoveIterator vxRovanOperation::GetComplexMoveListEnd() const
{
    return {GetRecord().moves.end(), m_programme};
}

bool vxRovanOperation::HasMoveIds() const
{
    return GetRecord().hasMoveIds;
}

vxRovanToolIterator vxRovanOperation::GetToolsBegin() const
{
    return {GetRecord(), 0, m_programme};
}

vxRovanToolIterator vxRovanOperation::GetToolsEnd() const
{
    // Tools are addressed by their index: with 3 tools the range runs from 0 to 3, which is one
    // past the last.
    return {GetRecord(), GetToolsCount(), m_programme};
}

std::size_t vxRovanOperation::GetToolsCount() const
{
    // Includes the tools that all operations have, unlike GetOwnTools of the record.
    return GetRecord().tools.size();
}

const vxRovanOperation::Input::Mountings& vxRovanOperation::GetMountings() const
{
    return GetRecord().mountings;
}

const vxRovanOperation::Input::ToolJobs& vxRovanOperation::GetToolJobs() const
{
    return GetRecord().toolJobs;
}

const vxRovanOperation::Input::MoveNumbers& vxRovanOperation::GetStopPositions() const
{
    return GetRecord().stopPositions;
}

const vxRovanOperation::Input::MoveNumbers& vxRovanOperation::GetIndexedStopCommands() const
{
    return GetRecord().indexedStopCommands;
}

const vxRovanOperation::Input::Spindles& vxRovanOperation::GetStockSpindleInformation() const
{
    return GetRecord().stockSpindles;
}

const vxRovanOperation::Input::Spindles& vxRovanOperation::GetToolSpindleInformation() const
{
    return GetRecord().toolSpindles;
}

const vxRovanOperation::Input::Texts& vxRovanOperation::GetWarnings() const
{
    return GetRecord().warnings;
}

const vxRovanOperation::Input::MovePresentationFormat& vxRovanOperation::GetMovePresentationFormat() const
{
    return GetRecord().movePresentationFormat;
}

vxRovanOperation::Input::ToolPoints vxRovanOperation::GetToolsAndCustomToolPointsForToolpathRendering() const
{
    // Handed out as a copy, unlike the references that the getters above return.
    return GetRecord().toolPoints;
}

} // namespace opCollection
