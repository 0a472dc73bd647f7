#include <rovan/shell/material/Equipment.h>

#include <rovan/machine/model/mkdHeldTool.h>
#include <rovan/shell/core/notbuilt.h>

#include <cmath>

namespace shell
{

void Equipment::UpdateMountings(const Operation& /*operation*/, const Operation* /*previous*/)
{
    ThrowNotBuilt();
}

void Equipment::ChangeTool()
{
    ThrowNotBuilt();
}

void Equipment::ApplyToolColours(const Operation& /*operation*/)
{
    ThrowNotBuilt();
}

void Equipment::ApplyTransforms()
{
    ThrowNotBuilt();
}

void Equipment::MeasureTools()
{
    ThrowNotBuilt();
}

bool Equipment::IsHeldToolSpindleDriven(const misc::vxstring& /*heldTool*/, const Operation& /*operation*/)
{
    ThrowNotBuilt();
}

void Equipment::ShowSpindles()
{
    const Core::Move* const move = m_core.GetCurrentMove();
    const bool isStopped = move == nullptr || std::abs(move->GetSpindleSpeed()) <= 1e-6F;
    if (!m_showsSpindles || move == nullptr || isStopped == m_isSpindleStopped)
        return;
    m_isSpindleStopped = isStopped;
    const rovan::vxNameMap& objects = m_core.processor.GetObjectMap();
    for (const vxRovanToolData& tool : m_core.GetCurrentOperation().tools)
        m_view.UpdateObjectGraphics(*rovan::vxRovanMachDef::GetObject<rovan::mkdHeldTool>(tool.name, objects));
}

void Equipment::TakeProgramme()
{
    ThrowNotBuilt();
}

void Equipment::RemoveMountedObjects()
{
    if (m_core.machine.GetMachineDefinition() && !m_core.machine.GetMachineDefinition()->GetObjectsToClear().empty())
        ThrowNotBuilt();
}

void Equipment::Forget()
{
    m_transforms.clear();
    m_geometryTransforms.clear();
    m_toolOffsets.clear();
    m_remountsAllTools = false;
}

void Equipment::Rewind()
{
    ThrowNotBuilt();
}

} // namespace shell
