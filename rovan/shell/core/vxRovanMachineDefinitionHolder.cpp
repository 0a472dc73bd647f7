/*
 * Keeps a machine together with what belongs to it: taking another resets file name, warnings,
 * left-out parts and copy in one go, while edit mode, display units and loading options stay.
 */
#include <rovan/shell/core/vxRovanMachineDefinitionHolder.h>

#include <rovan/machine/query/withoutjob.h>
#include <rovan/messages/vxRovanResource.h>

#include <algorithm>

vxRovanMachineDefinitionHolder::vxRovanMachineDefinitionHolder()
    : m_defaultName(rovan::Messages::GetMsg(u"vxRovan", 37))
{
}

void vxRovanMachineDefinitionHolder::SetMachineDefinition(const Definition& definition)
{
    m_definition = definition;
    // Read once per machine: when a metric one is scaled to inches later, this still says metric,
    // so GetOwnUnits can lead back unless the host named units at the start.
    m_unitsOfFile = definition ? definition->GetUnits() : measures::vxUnitsFactory::Metric;
    m_warnings.clear();
    m_leftOutParts = {};
    m_fileName = {};
    m_isLoadedFromStream = false;
    m_simulationCopy = {};
}

bool vxRovanMachineDefinitionHolder::AddWarning(const misc::vxstring& text)
{
    if (std::ranges::find(m_warnings, text) != m_warnings.end())
        return false;
    m_warnings.push_back(text);
    return true;
}

void vxRovanMachineDefinitionHolder::RenewSimulationCopy()
{
    // Needs a machine to be set, and copies it in its present units.
    m_simulationCopy = rovan::vxRovanMachDefHelper::CopyWithoutJob(*m_definition, m_definition->GetUnits());
}

vxRovanMachineDefinitionHolder::Units vxRovanMachineDefinitionHolder::GetUnits() const noexcept
{
    return m_definition ? m_definition->GetUnits() : m_displayUnits.value_or(measures::vxUnitsFactory::Metric);
}

void vxRovanMachineDefinitionHolder::ChangeDisplayUnits(Units units) noexcept
{
    if (m_displayUnits)
        m_displayUnits = units;
}
