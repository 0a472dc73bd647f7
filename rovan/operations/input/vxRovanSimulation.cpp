/*
 * Builds a simulation from a whole programme or from its separate pieces, and compares two of
 * them. A simulation made from a programme alone gets a fresh metric toolpath and leaves its lists
 * of meshes empty.
 */
#include <rovan/operations/input/vxRovanSimulation.h>

#include <misc/core/holdequal.h>

vxRovanSimulation::vxRovanSimulation(const vxRovanOperationsProgramme& programme)
    : m_programme(programme),
      m_toolpath(misc::MakeAutoPointer<rovan::vxToolPathGraphic<float>>(measures::vxUnitsFactory::Metric))
{
}

vxRovanSimulation::vxRovanSimulation(const Operations& operations, const NamedMeshes& workpieces,
                                     const NamedMeshes& stocks, const NamedMeshes& fixtures,
                                     const ToolpathGraphic& toolpath)
    : m_programme(operations), m_workpieces(workpieces), m_stocks(stocks), m_fixtures(fixtures), m_toolpath(toolpath)
{
}

bool vxRovanSimulation::operator==(const vxRovanSimulation& other) const
{
    // The && chain stops at the first difference, so the toolpaths, which are compared by content,
    // come last.
    return this == &other ||
           (m_workpieces == other.m_workpieces && m_stocks == other.m_stocks && m_fixtures == other.m_fixtures &&
            m_programme == other.m_programme && misc::HoldEqual(m_toolpath.Get(), other.m_toolpath.Get()));
}
