/*
 * Keeps what a host passes for one operation and holds the derived lookups in step with it. Axis
 * names become a map from name to place, and a toolpath is checked against the size of that map,
 * so the mapping has to run before the check. Spindles feed a map of modes in the same way, and
 * the setters for stock modes go through SetSpindleInformation so that list and map change
 * together.
 */
#include <rovan/operations/input/vxRovanCADCAMInputOperation.h>

#include <misc/core/holdequal.h>

#include <tuple>

using Operation = vxRovanCADCAMInputOperation;

Operation::vxRovanCADCAMInputOperation(const misc::vxstring& headerAxisNames, const Texts& axisNames,
                                       const Tools& tools, const Transforms& transforms, const Toolpath& toolpath,
                                       const misc::vxstring& comment, const std::int32_t& number)
    : vxRovanCADCAMInputOperation(headerAxisNames, axisNames, tools, {}, transforms, toolpath, comment, number)
{
}

Operation::vxRovanCADCAMInputOperation(const misc::vxstring& headerAxisNames, const Texts& axisNames,
                                       const Tools& tools, const ToolParams& toolParams, const Transforms& transforms,
                                       const Toolpath& toolpath, const misc::vxstring& comment,
                                       const std::int32_t& number, const Mountings& mountings)
    : m_headerAxisNames(headerAxisNames),
      m_axisNames(axisNames),
      m_tools(tools),
      m_toolParams(toolParams),
      m_toolpath(toolpath),
      m_transforms(transforms),
      m_mountings(mountings),
      m_comment(comment),
      m_number(number)
{
    MapAxesIndexesByAxesNames();
    ValidateEnrichedToolpath(toolpath);
}

// To move to another number of axes without an exception, set an empty toolpath first, then the
// names, then the new toolpath.
void Operation::SetAxisNames(const Texts& names)
{
    if (names == m_axisNames)
        return;
    m_axisNames = names;
    MapAxesIndexesByAxesNames();
    ValidateEnrichedToolpath(m_toolpath);
}

// The reference points into m_axisIndexes and dangles once SetAxisNames brings other names.
const std::size_t& Operation::GetIndexForAxis(const misc::vxstring& axisName) const
{
    const auto found = m_axisIndexes.find(axisName);
    if (found == m_axisIndexes.end())
        throw vxcadcamException(cadcam::codes::UnknownAxisName);
    return found->second;
}

bool Operation::IsAxisAvailable(const misc::vxstring& axisName) const
{
    return m_axisIndexes.contains(axisName);
}

void Operation::SetEnrichedPostedTP(const Toolpath& toolpath)
{
    ValidateEnrichedToolpath(toolpath);
    m_toolpath = toolpath;
}

void Operation::SetSpindleInformation(const Spindles& spindles)
{
    // Built apart, so an exception while it is filled leaves both members as they were.
    SpindleModes modes;
    for (const Defines::SpindleInformation& spindle : spindles)
        modes[spindle.GetId()] = spindle.GetMode();
    m_spindles = spindles;
    m_spindleModes = std::move(modes);
}

void Operation::SetStockTurningSpindleMode(const SpindleModes& modes)
{
    // Spindles of type Undefined are dropped along with the stock ones. Tool spindles go in first,
    // so a stock mode of the same name wins in the map: tool A NotTurning plus {A: Turning} gives
    // A Turning.
    Spindles spindles;
    for (const Defines::SpindleInformation& spindle : m_spindles)
        if (spindle.GetType() == Defines::TurningSpindleType::Tool)
            spindles.push_back(spindle);
    for (const auto& [name, mode] : modes)
    {
        // The new entry has no speed, so one set for a former stock spindle is lost.
        Defines::SpindleInformation& spindle = spindles.emplace_back();
        spindle.SetId(name);
        spindle.SetMode(mode);
        spindle.SetType(Defines::TurningSpindleType::Stock);
    }
    SetSpindleInformation(spindles);
}

void Operation::SetStockTurningSpindleMode(const misc::vxstring& spindleName, Defines::TurningSpindleMode mode)
{
    SetStockTurningSpindleMode(SpindleModes{{spindleName, mode}});
}

void Operation::SetToolsAndCustomToolPointsForToolpathRendering(const ToolPoints& points)
{
    m_toolPoints = ToolPoints(points);
}

// Ties references, not copies, so the result must not outlive the operation. m_spindleModes is
// left out since it follows from m_spindles.
auto Operation::GetCompared() const
{
    return std::tie(m_headerAxisNames,
                    m_axisNames,
                    m_tools,
                    m_toolParams,
                    m_transforms,
                    m_mountings,
                    m_comment,
                    m_number,
                    m_stopPositions,
                    m_toolJobs,
                    m_postConfig,
                    m_spindles,
                    m_uniqueNumber,
                    m_parentNumber,
                    m_axisIndexes,
                    m_movePresentationFormat);
}

bool Operation::operator==(const vxRovanCADCAMInputOperation& other) const
{
    return this == &other || (GetCompared() == other.GetCompared() &&
                              misc::HoldEqual(GetEnrichedPostedTP(), other.GetEnrichedPostedTP()));
}

void Operation::MapAxesIndexesByAxesNames()
{
    // emplace leaves an existing entry alone, so old places would survive without this. X, Y, X
    // gives X 0 and Y 1, and a size of 2.
    m_axisIndexes.clear();
    for (std::size_t index = 0; index < m_axisNames.size(); ++index)
        m_axisIndexes.emplace(m_axisNames[index], index);
}

void Operation::ValidateEnrichedToolpath(const Toolpath& toolpath) const
{
    // An empty pointer or list passes. Only the first move is looked at: with three different
    // names it must have three values.
    if (!toolpath.IsNull() && !toolpath->empty() && toolpath->front().GetAxisCount() != m_axisIndexes.size())
        throw vxcadcamException(cadcam::codes::InvalidAxisCount);
}
