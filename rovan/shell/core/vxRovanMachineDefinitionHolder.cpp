#include <rovan/shell/core/vxRovanMachineDefinitionHolder.h>

#include <rovan/machine/query/withoutjob.h>
#include <rovan/messages/vxRovanResource.h>

vxRovanMachineDefinitionHolder::vxRovanMachineDefinitionHolder()
    : m_defaultName(rovan::Messages::GetMsg(u"vxRovan", 37))
{
}

void vxRovanMachineDefinitionHolder::SetMachineDefinition(const Definition& definition)
{
    m_definition = definition;
    m_unitsOfFile = definition ? definition->GetUnits() : measures::vxUnitsFactory::Metric;
    m_fileName = {};
    m_isLoadedFromStream = false;
    m_simulationCopy = {};
}

void vxRovanMachineDefinitionHolder::RenewSimulationCopy()
{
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
