/*
 * Hands the switches on to the toolpath manager and keeps no state but the pointer to it. What is
 * on or off, and the redrawing, are the manager's business. A null manager is allowed, so each
 * switch tests for it first.
 */
#include <rovan/toolpath/vxRovanToolpathGraphicIf.h>

#include <rovan/toolpath/vxToolpathBaseManager.h>

vxRovanToolpathGraphicIf::vxRovanToolpathGraphicIf(Manager manager) : m_manager(std::move(manager)) {}

// These are defaulted here and not in the header, because the header merely declares the manager's
// type, while here it is complete.
vxRovanToolpathGraphicIf::vxRovanToolpathGraphicIf(const vxRovanToolpathGraphicIf&) = default;
vxRovanToolpathGraphicIf& vxRovanToolpathGraphicIf::operator=(const vxRovanToolpathGraphicIf&) = default;
vxRovanToolpathGraphicIf::~vxRovanToolpathGraphicIf() = default;

// One switch for two calls of the manager: true draws along the centres, false along the tips, so
// there is no third state to go back to.
void vxRovanToolpathGraphicIf::RenderOnToolCenter(bool isOn)
{
    if (m_manager)
        isOn ? m_manager->RenderOnToolCenter() : m_manager->RenderOnToolTip();
}

void vxRovanToolpathGraphicIf::RenderAllOperations()
{
    if (m_manager)
        m_manager->RenderAllOperations();
}

void vxRovanToolpathGraphicIf::RenderSingleOperation()
{
    if (m_manager)
        m_manager->RenderSingleOperation();
}

void vxRovanToolpathGraphicIf::RenderFollow()
{
    if (m_manager)
        m_manager->RenderFollow();
}

void vxRovanToolpathGraphicIf::RenderTrace()
{
    if (m_manager)
        m_manager->RenderTrace();
}

void vxRovanToolpathGraphicIf::RenderSegment()
{
    if (m_manager)
        m_manager->RenderSegment();
}

void vxRovanToolpathGraphicIf::RenderToolVector(bool isOn)
{
    if (m_manager)
        m_manager->RenderToolVector(isOn);
}

void vxRovanToolpathGraphicIf::RenderToolpathPoints(bool isOn)
{
    if (m_manager)
        m_manager->RenderToolpathPoints(isOn);
}

void vxRovanToolpathGraphicIf::RenderLeads(bool isOn)
{
    if (m_manager)
        m_manager->RenderLeads(isOn);
}

void vxRovanToolpathGraphicIf::RenderLinks(bool isOn)
{
    if (m_manager)
        m_manager->RenderLinks(isOn);
}

void vxRovanToolpathGraphicIf::RenderThickenOperation(bool isOn)
{
    if (m_manager)
        m_manager->RenderThickenOperation(isOn);
}
