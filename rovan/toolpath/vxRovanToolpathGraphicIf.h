#pragma once

#include <misc/core/vxAutoPointer.h>

#include <platform/export.h>

namespace tpgraphic
{
class vxToolpathBaseManager;
}

/// Switches how much of the toolpaths is drawn, and what beside them. The facade has it.
///
///     const auto toolpaths = facade.GetToolpathGraphicInterface();
///     toolpaths->RenderSingleOperation();
///     toolpaths->RenderTrace();
///
/// Without a manager, and once the simulation has ended, nothing happens.
class ROVAN_API vxRovanToolpathGraphicIf
{
public:
    using Manager = misc::vxAutoPointer<tpgraphic::vxToolpathBaseManager>;

    explicit vxRovanToolpathGraphicIf(Manager manager);
    vxRovanToolpathGraphicIf(const vxRovanToolpathGraphicIf& other);
    vxRovanToolpathGraphicIf& operator=(const vxRovanToolpathGraphicIf& other);
    ~vxRovanToolpathGraphicIf();

    /// Whether the lines run along the centres of the tools, and not along their tips.
    void RenderOnToolCenter(bool isOn);

    void RenderAllOperations();
    /// Shows only the one at which the simulation stands.
    void RenderSingleOperation();

    // Each shows a part of them and, when it is called again, all of it.

    /// What the tool has done.
    void RenderFollow();
    /// What it has yet to do.
    void RenderTrace();
    /// Some lines around it.
    void RenderSegment();

    /// Lines along the tool.
    void RenderToolVector(bool isOn);
    void RenderToolpathPoints(bool isOn);
    /// Moves to the part and away from it.
    void RenderLeads(bool isOn);
    /// Moves from one cut to the next.
    void RenderLinks(bool isOn);
    /// The current operation has thick lines.
    void RenderThickenOperation(bool isOn);

private:
    Manager m_manager;
};
