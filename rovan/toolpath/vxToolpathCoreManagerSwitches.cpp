/*
 * Changes the settings that decide what of a toolpath is drawn, and redraws when something has
 * changed. Most switches go through the template Switch, which compares, sets and refreshes; the
 * position of the toolpath has its own path in MoveToPosition. Some call NeedColouring first,
 * which may change the draw mode before the switch itself is looked at. ResetSwitches only writes
 * settings and leaves the refresh to its caller.
 */
#include <rovan/toolpath/settings/drawmodes.h>
#include <rovan/toolpath/vxToolpathCoreManager.h>

// How much is drawn, and what beside it. Without a simulation there is nothing to switch.

namespace tpgraphic
{

using Settings = vxToolpathGraphicIniParams;
using ComplMode = ToolpathSettings::ComplMode;
using Mode = ToolpathSettings::Mode;

/// What is switched needs a colouring, or what hosts have drawn.
void vxToolpathCoreManager::NeedColouring()
{
    // The draw mode is forced only in none mode and while no tool is followed; otherwise the
    // present colouring stays.
    if (m_simulation == nullptr || !IsInNoneMode() || m_followedTool != nullptr)
        return;
    m_settings.SetDrawMode(vxToolpathColorScheme::Operationnumber);
    RefreshColoring();
}

// Tool tip points, the thickened operation and auto adjustment are not among the switches that are
// reset here.
void vxToolpathCoreManager::ResetSwitches()
{
    m_settings.SetToolpathPosition(ToolpathPosition::ToolTip);
    m_settings.SetComplRenderingMode(ComplMode::Plain);
    m_settings.SetRenderingMode(Mode::AllOperations);
    m_settings.SetToolAxisEnabled(false);
    m_settings.SetLinkEnabled(true);
    m_settings.SetLeadEnabled(true);
}

// Getter and setter come as member pointers, so one body serves booleans and modes alike. A value
// that is set already returns early: RenderLinks(true) with links on costs no redraw from here.
template <class Value>
void vxToolpathCoreManager::Switch(Value (Settings::*get)() const noexcept, void (Settings::*set)(Value) noexcept,
                                   Value value)
{
    if (m_simulation == nullptr || (m_settings.*get)() == value)
        return;
    (m_settings.*set)(value);
    RefreshDrawing();
}

// The position is stored before the refresh, which has to work with the new one.
void vxToolpathCoreManager::MoveToPosition(ToolpathPosition position)
{
    if (m_simulation == nullptr || GetToolpathPosition() == position)
        return;
    // Only the way to the tool centre asks for a colouring; going back to the tip leaves the draw
    // mode as it is.
    if (position == ToolpathPosition::ToolCenter)
        NeedColouring();
    SetToolpathPosition(position);
    if (IsInNoneMode())
        RefreshDrawing();
    else
        RefreshColoring();
}

void vxToolpathCoreManager::RenderOnToolCenter()
{
    MoveToPosition(ToolpathPosition::ToolCenter);
}

void vxToolpathCoreManager::RenderOnToolTip()
{
    MoveToPosition(ToolpathPosition::ToolTip);
}

void vxToolpathCoreManager::RenderAllOperations()
{
    Switch(&Settings::GetRenderingMode, &Settings::SetRenderingMode, Mode::AllOperations);
}

void vxToolpathCoreManager::RenderSingleOperation()
{
    // Runs before Switch compares, so in none mode the colouring is set even if single operation
    // is on already.
    NeedColouring();
    Switch(&Settings::GetRenderingMode, &Settings::SetRenderingMode, Mode::SingleOperation);
}

/// The same again shows all.
void vxToolpathCoreManager::Toggle(ComplMode mode)
{
    // With Trace on, asking for Trace again gives Plain, while asking for Follow goes straight to
    // Follow. At most one of these modes is on at a time, as they share one setting.
    NeedColouring();
    Switch(&Settings::GetComplRenderingMode,
           &Settings::SetComplRenderingMode,
           m_settings.GetComplRenderingMode() == mode ? ComplMode::Plain : mode);
}

void vxToolpathCoreManager::RenderFollow()
{
    Toggle(ComplMode::Follow);
}

void vxToolpathCoreManager::RenderTrace()
{
    Toggle(ComplMode::Trace);
}

void vxToolpathCoreManager::RenderSegment()
{
    Toggle(ComplMode::Segment);
}

void vxToolpathCoreManager::RenderToolVector(bool isOn)
{
    // Asked for when switching off too, as the value of isOn plays no part in it.
    NeedColouring();
    Switch(&Settings::IsToolAxisEnabled, &Settings::SetToolAxisEnabled, isOn);
}

void vxToolpathCoreManager::RenderToolpathPoints(bool isOn)
{
    // Unlike leads, links and the tool vector, the points are switched without touching the draw
    // mode.
    Switch(&Settings::GetToolTipPointsEnabled, &Settings::SetToolTipPointsEnabled, isOn);
}

void vxToolpathCoreManager::RenderLeads(bool isOn)
{
    NeedColouring();
    Switch(&Settings::IsLeadEnabled, &Settings::SetLeadEnabled, isOn);
}

void vxToolpathCoreManager::RenderLinks(bool isOn)
{
    NeedColouring();
    Switch(&Settings::IsLinkEnabled, &Settings::SetLinkEnabled, isOn);
}

void vxToolpathCoreManager::RenderThickenOperation(bool isOn)
{
    Switch(&Settings::GetThickenOperationEnabled, &Settings::SetThickenOperationEnabled, isOn);
}

/// Only colourings that measure something have values to be fitted.
void vxToolpathCoreManager::EnableAutoAdjust(bool isOn)
{
    // The mode is checked before it is looked up. For a mode that fails either test the call has
    // no effect, and the stored setting stays.
    if (IsDrawMode(m_settings.GetDrawMode()) && GetDrawMode(m_settings.GetDrawMode()).IsAdjustable())
        m_settings.EnableAutoAdjust(isOn);
}

} // namespace tpgraphic
