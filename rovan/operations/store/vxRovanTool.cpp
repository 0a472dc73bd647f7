/*
 * Answers each question by looking the tool up anew in its operation. All getters go through
 * GetData, which checks the programme link before it follows the operation pointer, and then the
 * index.
 */
#include <rovan/operations/store/vxRovanTool.h>

#include <rovan/operations/moves/LoadedProgramme.h>
#include <rovan/operations/store/vxRovanCoreOperation.h>

#include <cadcam/tools/queries/casttool.h>

const vxRovanToolData& vxRovanTool::GetData() const
{
    opCollection::CheckLoaded(m_programme);
    // Catches the index of an end iterator, and one that was stepped back below 0 and wrapped.
    if (m_index >= m_operation->tools.size())
        misc::ThrowNullAccess();
    return m_operation->tools[m_index];
}

misc::vxstring vxRovanTool::GetName() const
{
    return GetData().name;
}

std::uint32_t vxRovanTool::GetNumber() const
{
    return GetData().number;
}

bool vxRovanTool::IsAdditive() const
{
    return GetData().isAdditive;
}

std::list<misc::vxstring>::const_iterator vxRovanTool::GetCommentBegin() const
{
    // Points into the stored list, so it must not be used after the operation is unloaded.
    return GetData().comments.begin();
}

std::list<misc::vxstring>::const_iterator vxRovanTool::GetCommentEnd() const
{
    return GetData().comments.end();
}

cadcam::vxToolTypes::TOOL_TYPE vxRovanTool::GetType() const
{
    return cadcam::vxToolTypes(*GetData().tool).GetType();
}

double vxRovanTool::GetDiameter() const
{
    const misc::vxAutoPointer<cadcam::vxTool>& tool = GetData().tool;
    // The type is checked before each cast, so that a tool is cast only to what it is.
    if (cadcam::vxToolTypes::IsWireTool(*tool))
        return cadcam::CastToWireTool(tool)->GetDiameter();
    if (cadcam::vxToolTypes::IsRevolvedTool(*tool))
        return cadcam::CastToRevolvedTool(tool)->GetDiameter();
    return -1;
}
