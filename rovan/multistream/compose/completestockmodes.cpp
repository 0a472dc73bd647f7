#include <rovan/multistream/compose/completestockmodes.h>

#include <rovan/machine/query/names.h>
#include <rovan/machine/query/walks.h>

#include <algorithm>

namespace
{

namespace helper = rovan::vxRovanMachDefHelper;

using rovan::vxRovanMachDef;
using enum rovan::mkdObjectType;
using Mode = vxRovanOperationDefines::TurningSpindleMode;
using Modes = vxRovanCADCAMInputOperation::SpindleModes;
using Mounting = MergedMountings::Mounting;

/// How the slave spindle turns what it carries while the master spindle turns in that way.
Mode GetSlaveMode(Mode master, const SpindleSynchronization& spindles)
{
    if (spindles.HaveStocksSameDirection())
        return master;
    switch (master)
    {
    case Mode::TurningClockwise:
        return Mode::TurningCounterClockwise;
    case Mode::TurningCounterClockwise:
        return Mode::TurningClockwise;
    default:
        return master;
    }
}

SpindleMountAdapters FindAdapters(const vxRovanMachDef& definition, const SpindleSynchronization& spindles)
{
    return FindSpindleMountAdapters(definition, spindles.GetInfo().masterAxis, spindles.GetInfo().slaveAxis);
}

/// Each spindle turns a stock of its own, or else just itself. The latter is told as seen from the slave spindle.
Modes GetModesOfBothSpindles(const MergedMountings& mountings, const vxRovanMachDef& definition,
                             const SpindleSynchronization& spindles)
{
    const auto master = static_cast<Mode>(spindles.GetInfo().spindleMode);
    const Mode slave = GetSlaveMode(master, spindles);
    const SpindleMountAdapters adapters = FindAdapters(definition, spindles);
    Modes modes;
    const auto add = [&](const misc::vxstring& adapter, Mode mode)
    {
        const auto mounting = std::ranges::find(mountings.Get(), adapter, &Mounting::mountPoint);
        if (mounting != mountings.Get().end())
            modes.emplace(definition.GetStockName(mounting->object), mode);
        else
            modes.emplace(FindRevolvingSet(definition, adapter)->GetName(), slave);
    };
    add(adapters.master, master);
    add(adapters.slave, slave);
    return modes;
}

/// Lets the other mounted stocks turn along with the only one that has a mode. When nothing else is mounted, the slave
/// spindle takes over its part.
void SpreadSingleStockMode(Modes& modes, MergedMountings& mountings, const vxRovanMachDef& definition,
                           const SpindleSynchronization& spindles)
{
    if (modes.size() != 1)
        return;
    const auto [stock, master] = *modes.begin();
    const Mode slave = GetSlaveMode(master, spindles);
    if (mountings.Get().size() > 1)
    {
        for (const Mounting& mounting : mountings.Get())
            if (!definition.ContainsObjectInTree(stock, mounting.object))
                modes.emplace(definition.GetStockName(mounting.object), slave);
        return;
    }
    const bool hasDirection = master == Mode::TurningClockwise || master == Mode::TurningCounterClockwise;
    const misc::vxstring& part = spindles.GetInfo().slaveObject;
    const misc::vxstring adapter = FindAdapters(definition, spindles).slave;
    if (mountings.Get().empty() || !hasDirection || part.empty() || adapter.empty())
        return;
    modes.emplace(definition.GetStockName(part), slave);
    mountings.AddNew(Mounting(adapter, part, false));
}

/// Of the stock itself, or else of the chuck that carries it.
/// @param place of the stock in the machine
Mode GetMode(const Modes& modes, const misc::vxstring& stock, const misc::vxstring& place,
             const vxRovanMachDef& definition)
{
    if (const auto own = modes.find(stock); own != modes.end())
        return own->second;
    const auto chuck = helper::GetRevolvingSetAbove(definition, place);
    const auto mode = chuck ? modes.find(chuck->GetName()) : modes.end();
    return mode != modes.end() ? mode->second : Mode::NotTurning;
}

} // namespace

Modes CompleteStockModes(Modes modes, MergedMountings& mountings, const vxRovanMachDef& definition,
                         const SpindleSynchronization& spindles)
{
    if (spindles.IsActive() && spindles.GetInfo().hasTwoStocks)
        return GetModesOfBothSpindles(mountings, definition, spindles);
    if (spindles.IsActive())
        SpreadSingleStockMode(modes, mountings, definition, spindles);

    const rovan::vxNameMap& machine = definition.GetNameMap();
    Modes complete;
    for (const auto& [name, mode] : modes)
        if (const auto object = machine.find(name); object != machine.end() && object->second.type == RevolvingSet)
            complete.emplace(name, mode); // which turns its jaws, too
    for (const misc::vxstring& stock : helper::CollectNamesOfKind(machine, StockGeometry))
        complete.emplace(stock, GetMode(modes, stock, stock, definition));
    for (const Mounting& mounting : mountings.Get())
        for (const misc::vxstring& stock :
             helper::CollectNamesOfKind(definition.GetNameMap(mounting.object), StockGeometry))
            complete.emplace(stock, GetMode(modes, stock, mounting.mountPoint, definition));
    return complete;
}
