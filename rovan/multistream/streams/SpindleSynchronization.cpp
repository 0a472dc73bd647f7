/*
 * Keeps the state of two coupled spindles and works out whether they, and what they carry, turn in
 * the same sense. Switch starts or ends the coupling and has the directions compared at a start;
 * ChooseMaster then swaps the roles or suspends the coupling, depending on which axes are in use.
 * The directions come from the axes in the machine definition and, for the stocks, from the
 * revolving sets found by way of the mount adapters.
 */
#include <rovan/multistream/streams/SpindleSynchronization.h>

#include <rovan/machine/model/mkdAxis.h>
#include <rovan/machine/query/names.h>
#include <rovan/machine/query/walks.h>

#include <cadcam/values/vectors.h>

#include <utility>

namespace helper = rovan::vxRovanMachDefHelper;

namespace
{

using Point = rovan::mkdAxis::Point;

Point GetDirection(const rovan::vxRovanMachDef& definition, const misc::vxstring& axisName)
{
    return rovan::MachineTrees::GetObject<rovan::mkdAxis>(axisName, definition.GetNameMap())->GetDirection();
}

bool HaveSameSense(const Point& left, const Point& right)
{
    // Only the sign counts: (0,0,1) and (0,0,-1) give -1 and are opposed, while perpendicular axes
    // give 0 and pass as the same sense.
    return Dot(left, right) >= 0;
}

/// Where a spindle has no revolving set, nothing says that it turns the other way.
bool HaveStocksSameSense(const rovan::vxRovanMachDef& definition, const Point& master, const Point& slave,
                         const SpindleMountAdapters& adapters)
{
    const auto masterSet = FindRevolvingSet(definition, adapters.master);
    const auto slaveSet = FindRevolvingSet(definition, adapters.slave);
    // A reversed set flips its axis first. Axes (0,0,1) and (0,0,-1) with only the slave reversed
    // compare as equal; two reversed sets cancel out.
    return !masterSet || !slaveSet ||
           HaveSameSense(masterSet->IsReverse() ? -master : master, slaveSet->IsReverse() ? -slave : slave);
}

} // namespace

SpindleMountAdapters FindSpindleMountAdapters(const rovan::vxRovanMachDef& definition, const misc::vxstring& masterAxis,
                                              const misc::vxstring& slaveAxis)
{
    const rovan::vxNameMap& names = definition.GetNameMap();
    const std::vector<misc::vxstring> adapters = helper::CollectNamesOfKind(names, rovan::mkdObjectType::MountAdapter);
    const auto findCarriedBy = [&](const misc::vxstring& axis)
    {
        for (const misc::vxstring& adapter : adapters)
            if (helper::FindInSubtree(names, axis, adapter))
                return adapter;
        return misc::vxstring();
    };
    return {findCarriedBy(masterAxis), findCarriedBy(slaveAxis)};
}

misc::vxAutoPointer<rovan::mkdRevolvingSet> FindRevolvingSet(const rovan::vxRovanMachDef& definition,
                                                             const misc::vxstring& mountAdapter)
{
    const rovan::vxNameMap& names = definition.GetNameMap();
    const misc::vxstring below = helper::FindFirstOfKindBelow(names, mountAdapter, rovan::mkdObjectType::RevolvingSet);
    if (!below.empty())
        return rovan::MachineTrees::GetObject<rovan::mkdRevolvingSet>(below, names);
    return misc::DynamicPointerCast<rovan::mkdRevolvingSet>(helper::GetRevolvingSetAbove(definition, mountAdapter));
}

bool SpindleSynchronization::Switch(const Info& info)
{
    if (info.mode == Info::End)
    {
        // The compared pair and its directions are kept, so starting the same pair again needs no
        // new search of the machine.
        m_info = {};
        return true;
    }
    if (info.mode == Info::Start)
    {
        CompareDirections(info.masterAxis, info.slaveAxis);
        m_info = info;
        // These two flags are set here whatever the operation's info holds. The switching state
        // lasts until EndSwitching.
        m_info.isSuspended = false;
        m_info.isSwitching = true;
    }
    return false;
}

void SpindleSynchronization::ChooseMaster(const std::function<bool(const misc::vxstring&)>& isAxisUsed)
{
    // The master keeps its role when both axes are used. If only the slave's is, the two swap, and
    // the swap lasts for later calls. The directions stay valid, since both comparisons give the
    // same result either way round.
    const bool leads = isAxisUsed(m_info.masterAxis);
    const bool follows = !leads && isAxisUsed(m_info.slaveAxis);
    if (follows)
        std::swap(m_info.masterAxis, m_info.slaveAxis);
    m_info.isSuspended = !leads && !follows;
}

void SpindleSynchronization::CompareDirections(const misc::vxstring& masterAxis, const misc::vxstring& slaveAxis)
{
    // Only the names are checked, so the kept result relies on a definition whose axes and
    // revolving sets don't change meanwhile.
    if (m_comparedMaster == masterAxis && m_comparedSlave == slaveAxis)
        return;
    const Point master = GetDirection(m_definition, masterAxis);
    const Point slave = GetDirection(m_definition, slaveAxis);
    m_haveAxesSameDirection = HaveSameSense(master, slave);
    m_haveStocksSameDirection =
        HaveStocksSameSense(m_definition, master, slave, FindSpindleMountAdapters(m_definition, masterAxis, slaveAxis));
    m_comparedMaster = masterAxis;
    m_comparedSlave = slaveAxis;
}
