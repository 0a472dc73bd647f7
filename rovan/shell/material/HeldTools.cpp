/*
 * Puts an operation's tools into their holders and redoes only what differs from the record in
 * m_shown. Change first takes out what doesn't belong, then mounts each tool that IsShown doesn't
 * find in place. Mounted tools are recorded, drawn and passed to collision control, but only if
 * someone can see them. Colours are a separate matter: ApplyColours sets them for a job, and
 * GiveBackColours undoes that on all holders.
 */
#include <rovan/shell/material/HeldTools.h>

#include <rovan/errors/vxRovanException.h>
#include <rovan/kinematics/wires.h>
#include <rovan/machine/model/mkdHeldTool.h>
#include <rovan/operations/machinestate/partstate.h>

#include <misc/messages/codes.h>

#include <algorithm>

namespace shell
{
namespace
{

using rovan::mkdHeldTool;
using rovan::vxRovanMachDef;

/// Errors of a change tell that it was one.
template <class Action>
void NameToolChange(const Action& action)
{
    // A known error is wrapped and stays attached as the cause. Anything else, such as
    // std::bad_alloc, becomes the unknown error, so callers meet one type.
    try
    {
        action();
    }
    catch (const misc::vxException& error)
    {
        throw exceptions::vxRovanException(codes::CantChangeTool, u"Error changing tool! ", &error);
    }
    catch (...)
    {
        throw exceptions::vxRovanException(
            codes::UnknownExceptionOccurred,
            {{0, u"vxRovanShell::ChangeTool( ): "},
             {codes::UnknownExceptionOccurred, u"vxRovanShell::ChangeTools, Unknown Exception occurred! "}});
    }
}

void SetColour(mkdHeldTool& holder, mkdHeldTool::Part part, const misc::vxColor& colour)
{
    auto& display = holder.GetPart(part);
    // Works on a copy, so that all but the two colours stays as it is.
    mmedia::vxAppearance appearance = display.Get();
    appearance.SetColor(colour);
    appearance.SetSecondColor(colour);
    display.ShowForJob(appearance);
}

} // namespace

void HeldTools::Change(const Operation& operation)
{
    // Kinematic lines in use or an empty active level mean that nothing is taken out, drawn or
    // recorded.
    const bool isSeen = !m_core.processor.IsUsingKinematicLines() && !m_core.dispatcher.GetActiveLevel()->empty();
    // Outside NameToolChange, so errors from here keep their own type and text.
    if (isSeen)
        TakeOutOthers(operation);
    NameToolChange(
        [&]
        {
            for (const vxRovanToolData& tool : operation.tools)
                if (!IsShown(tool, operation))
                    Mount(tool, operation, isSeen);
        });
}

bool HeldTools::IsShown(const vxRovanToolData& tool, const Operation& operation) const
{
    const auto shown = m_shown.find(tool.name);
    const auto object = m_core.processor.GetObjectMap().find(tool.name);
    if (shown == m_shown.end() || object == m_core.processor.GetObjectMap().end())
        return false;
    const auto* const holder = dynamic_cast<const mkdHeldTool*>(object->second.position->GetValue().Get());
    // The record alone isn't enough. An unseen Mount gives the holder another tool and leaves
    // m_shown as it was, hence the look at the holder's own tool. A changed spindle state also
    // counts as different, even for the same tool.
    return holder != nullptr && !holder->IsExcluded() && shown->second.tool == tool &&
           shown->second.isSpindleDriven == IsSpindleDriven(tool.name, operation) && *holder->GetTool() == *tool.tool;
}

void HeldTools::TakeOutOthers(const Operation& operation)
{
    // A holder of this operation whose tool has changed isn't kept either. If T1 is unchanged and
    // T2 has a new tool, only T1 is in the list, and Change mounts T2 afterwards.
    std::vector<misc::vxstring> kept;
    for (const vxRovanToolData& tool : operation.tools)
        if (IsShown(tool, operation))
            kept.push_back(tool.name);
    for (const misc::vxstring& name : ExcludeHeldTools(m_core.processor, kept))
    {
        // Without its record, the tool is mounted anew when an operation next asks for it.
        m_shown.erase(name);
        Show(*vxRovanMachDef::GetObject<mkdHeldTool>(name, m_core.processor.GetObjectMap()));
    }
}

void HeldTools::Mount(const vxRovanToolData& tool, const Operation& operation, bool isSeen)
{
    const auto holder = vxRovanMachDef::GetObject<mkdHeldTool>(tool.name, m_core.processor.GetObjectMap());
    m_tolerance = tool.tolerance;
    holder->SetTool(tool.tool, tool.tolerance, {tool.meshes.begin(), tool.meshes.end()}, !isSeen);
    holder->SetUsePartMeshes(!tool.meshes.empty());
    rovan::RequireSecondHead(m_core.processor.GetObjectMap(), *holder);
    // Returning here keeps m_shown to what was really drawn.
    if (!isSeen)
        return;
    m_shown.insert_or_assign(tool.name, Shown{tool, IsSpindleDriven(tool.name, operation)});
    Show(*holder);
}

void HeldTools::Show(const mkdHeldTool& holder)
{
    m_view.UpdateObjectGraphics(holder);
    // Collision control is refreshed along with the view, so that it doesn't go on with the former
    // shape.
    m_collisions.RefreshObject(holder.GetName());
}

bool HeldTools::IsSpindleDriven(const misc::vxstring& holder, const Operation& operation)
{
    // The spindle's id has to be the holder's name. An operation without spindles gives false.
    return std::ranges::any_of(operation.spindles,
                               [&](const vxRovanOperationDefines::SpindleInformation& spindle)
                               {
                                   return spindle.GetMode() ==
                                              vxRovanOperationDefines::TurningSpindleMode::NotTurning &&
                                          spindle.GetId() == holder;
                               });
}

void HeldTools::ApplyColours(const Operation& operation)
{
    const rovan::vxNameMap& objects = m_core.processor.GetObjectMap();
    // Tools and colours belong together by index, and the shorter list sets the end: with three
    // tools and two sets of colours, the third tool keeps what it has.
    const std::size_t count = std::min(operation.tools.size(), operation.toolParams.size());
    for (std::size_t index = 0; index < count; ++index)
    {
        const misc::vxstring& name = operation.tools[index].name;
        // Tools whose holder isn't among the current objects are passed over.
        if (!objects.contains(name))
            continue;
        const vxRovanToolParams& colours = operation.toolParams[index];
        mkdHeldTool& holder = *vxRovanMachDef::GetObject<mkdHeldTool>(name, objects);
        SetColour(holder, mkdHeldTool::Holder, colours.GetHolderColor());
        SetColour(holder, mkdHeldTool::Arbor, colours.GetArborColor());
        SetColour(holder, mkdHeldTool::NonCutting, colours.GetShaftColor());
        SetColour(holder, mkdHeldTool::Cutting, colours.GetFluteColor());
    }
}

void HeldTools::GiveBackColours()
{
    // Goes through all objects, not one operation's tools, since earlier operations may have
    // coloured other holders. The cast picks out the holders.
    for (const auto& [name, entry] : m_core.processor.GetObjectMap())
        if (auto* const holder = dynamic_cast<mkdHeldTool*>(entry.position->GetValue().Get()))
        {
            for (const mkdHeldTool::Part part : mkdHeldTool::AllParts)
                holder->GetPart(part).ShowOwn();
            m_view.UpdateObjectColours(*holder);
        }
}

} // namespace shell
