/*
 * Concludes from a machine's tree and from object names what is mounted where. FindStockPlaces
 * goes through the stocks in tree order and takes each one's workpiece out of a shared list, so no
 * workpiece is given twice, while a fixture may go to several stocks. Both are matched by
 * CountCommonCarriers, which gives 0 across different axes. FindToolPlaces finds the station and
 * adapters of a holder in one of two ways, chosen by the machine's name: from transform and part
 * names, or from station transforms and fixtures.
 */
#include <rovan/jobsetup/mountplaces.h>

#include <rovan/machine/query/kinds.h>
#include <rovan/machine/query/walks.h>

#include <algorithm>
#include <iterator>
#include <ranges>

namespace rovan
{
namespace
{

using Object = vxRovanMachDef::Object;
using Objects = vxRovanMachDefHelper::Objects;
using Geometry = misc::vxAutoPointer<mkdPolygonalGeometry>;

// The nearest carrier comes first, as FindAxis stops at the first axis it meets. FindSeat also
// needs the object itself not to be among them, or it would never climb past an axis.
Objects GetCarriers(const vxRovanMachDef& machine, const Object& object)
{
    return vxRovanMachDefHelper::GetAncestors(machine.GetNameMap(), object->GetName());
}

/// What is cut, and what becomes of it.
constexpr mkdObjectTypes CutKinds = mkdObjectType::WorkPiece | mkdObjectType::StockGeometry;

/// The nearest one; null for what stands on no axis.
Object FindAxis(const vxRovanMachDef& machine, const Object& object)
{
    const Objects carriers = GetCarriers(machine, object);
    const auto axis =
        std::ranges::find_if(carriers, [](const Object& carrier) { return vxRovanMachDefHelper::IsAxis(*carrier); });
    return axis != carriers.end() ? *axis : Object();
}

// Walks the whole tree and compares types exactly. The order of the walk settles ties in the
// callers.
Objects CollectObjects(const vxRovanMachDef& machine, mkdObjectType type)
{
    Objects objects = vxRovanMachDefHelper::CollectSubtree(machine.GetTree().GetRoot());
    std::erase_if(objects, [&](const Object& object) { return object->GetType() != type; });
    return objects;
}

/// 0 for objects on different axes.
std::ptrdiff_t CountCommonCarriers(const vxRovanMachDef& machine, const Object& first, const Object& second)
{
    // Two objects that stand on no axis at all have equal, null axes and go on to be counted.
    if (FindAxis(machine, first) != FindAxis(machine, second))
        return 0;
    const Objects carriers = GetCarriers(machine, first);
    const Objects others = GetCarriers(machine, second);
    const auto isCommon = [&](const Object& carrier) { return std::ranges::find(others, carrier) != others.end(); };
    // The 1 keeps a pair that shares an axis, or has none, apart from the 0 above. If one axis and
    // one transform carry both objects, the result is 1 + 2 = 3.
    return 1 + std::ranges::count_if(carriers, isCommon); // the machine carries them all
}

/// Of two that fit equally well, the one that comes first in the machine.
Object TakeBestWorkpiece(const vxRovanMachDef& machine, const Objects& stocks, const Object& stock, Objects& workpieces)
{
    const auto count = [&](const Object& each, const Object& workpiece)
    { return CountCommonCarriers(machine, each, workpiece); };
    auto best = workpieces.end();
    for (auto workpiece = workpieces.begin(); workpiece != workpieces.end(); ++workpiece)
    {
        // The comparison is strict and starts from 0, so a workpiece on another axis is never
        // taken, and the first of equals stays.
        const bool isBetter = count(stock, *workpiece) > (best != workpieces.end() ? count(stock, *best) : 0);
        // All stocks are asked, also those served before. If a workpiece has 3 in common with one
        // stock and 2 with another, the latter leaves it alone even when its turn comes first.
        const bool isWantedMore = std::ranges::any_of(
            stocks, [&](const Object& other) { return count(other, *workpiece) > count(stock, *workpiece); });
        if (isBetter && !isWantedMore)
            best = workpiece;
    }
    if (best == workpieces.end())
        return nullptr;
    // Copied first, since erasing invalidates the iterator.
    const Object taken = *best;
    workpieces.erase(best);
    return taken;
}

misc::vxstring GetCarrierName(const vxRovanMachDef& machine, const Object& object)
{
    const Object carrier = vxRovanMachDefHelper::GetParent(machine, object->GetName());
    return carrier ? carrier->GetName() : machine.GetName();
}

bool IsDigit(char16_t unit)
{
    return unit >= u'0' && unit <= u'9';
}

/// "T1" stands in "T1_block", but not in "T12_block".
bool ContainsName(const misc::vxstring& text, const misc::vxstring& name)
{
    for (std::size_t place = text.find(name); place != misc::vxstring::npos; place = text.find(name, place + 1))
    {
        const std::size_t end = place + name.size();
        // A number runs on only if there are digits on both sides of the match's end. In "T12_T1"
        // the match of "T1" at 0 is followed by "2" and skipped, while the one at 4 ends the text
        // and counts. "tool" is found in "tool2", as it ends in a letter.
        const bool goesOn = end < text.size() && IsDigit(text[end]) && IsDigit(text[end - 1]);
        if (!goesOn)
            return true;
    }
    return false;
}

/// Whether the part is named after the holder, and not after another one with a longer name, such as "tool_2".
bool BelongsTo(const misc::vxstring& part, const misc::vxstring& holder, const Objects& holders)
{
    // With holders "tool" and "tool_2", the part "tool_2_block" contains both names; the longer
    // one wins, so "tool" doesn't get it.
    return ContainsName(part, holder) && std::ranges::none_of(holders,
                                                              [&](const Object& other)
                                                              {
                                                                  const misc::vxstring& name = other->GetName();
                                                                  return name.size() > holder.size() &&
                                                                         ContainsName(name, holder) &&
                                                                         ContainsName(part, name);
                                                              });
}

/// Places on a turret are told by their number.
misc::vxstring NameStation(const vxRovanMachDef& machine, const Object& holder)
{
    constexpr std::size_t LongestTurretName = 8;
    const misc::vxstring name = vxRovanMachDefHelper::GetTopTransformBelowAxis(machine, holder->GetName());
    if (name.empty())
        return GetCarrierName(machine, holder);
    const std::size_t turret = name.find(u"Turret");
    if (turret == misc::vxstring::npos)
        return name;
    // Starts at the last character and walks back while the one before is a digit too: for
    // "Turret12" it goes from 7 to 6 and leaves "12". A name that doesn't end in a digit gives its
    // last character alone.
    std::size_t index = name.size() - 1;
    while (IsDigit(name[index]) && IsDigit(name[index - 1])) // it ends before "Turret" does
        --index;
    return name.Mid(turret, LongestTurretName) + u"_index_" + name.Mid(index);
}

std::vector<Geometry> FindAdapters(const vxRovanMachDef& machine, const Object& holder, const Objects& holders)
{
    std::vector<Geometry> adapters;
    const Object axis = FindAxis(machine, holder);
    // The name alone doesn't do: a part whose nearest axis is another one is left out.
    for (const Object& part : CollectObjects(machine, mkdObjectType::PolygonalGeometry))
        if (BelongsTo(part->GetName(), holder->GetName(), holders) && FindAxis(machine, part) == axis)
            adapters.push_back(misc::DynamicPointerCast<mkdPolygonalGeometry>(part));
    return adapters;
}

// A machine that names its stations itself, and has fixtures for adapters

constexpr char16_t MachineWithStations[] = u"NTX2000";

misc::vxstring GetOwnStationName(const vxRovanMachDef& machine, const Object& holder)
{
    const Objects carriers = GetCarriers(machine, holder);
    const auto station = std::ranges::find_if(
        carriers,
        [](const Object& carrier) { return carrier->GetName().find(u"station_transform") != misc::vxstring::npos; });
    return station != carriers.end() ? (*station)->GetName() : GetCarrierName(machine, holder);
}

/// Workpieces on further axes don't count.
bool CarriesPart(const vxRovanMachDef& machine, const Object& axis)
{
    constexpr mkdObjectTypes Axes = mkdObjectType::RotationalAxis | mkdObjectType::TranslationalAxis;
    return std::ranges::any_of(
        vxRovanMachDefHelper::CollectMatchingNodesFiltered(machine.GetTree(), axis, Axes, mkdObjectType::WorkPiece),
        [](const Object& object) { return CutKinds.Contains(object->GetType()); });
}

/// A fixture on an axis that carries no part belongs to what carries that axis.
Object FindSeat(const vxRovanMachDef& machine, const Object& fixture, const Object& axisOfHolder)
{
    Object seat = fixture;
    // Climbs from axis to axis until the next one is the holder's. With a fixture on C, C and the
    // holder on B, and no part on C, the seat becomes C, whose nearest axis is B, so the two can
    // be compared. Where the fixture itself is returned from within the loop, it stands on another
    // axis than the holder and counts as 0.
    for (Object axis = FindAxis(machine, fixture); axis != axisOfHolder; axis = FindAxis(machine, axis))
    {
        if (!axis || CarriesPart(machine, axis))
            return fixture;
        seat = axis;
    }
    return seat;
}

std::vector<Geometry> FindFixture(const vxRovanMachDef& machine, const Object& holder)
{
    const Objects fixtures = CollectObjects(machine, mkdObjectType::Fixture);
    const Object axis = FindAxis(machine, holder);
    if (!axis)
        return {};
    const auto count = [&](const Object& fixture)
    { return CountCommonCarriers(machine, holder, FindSeat(machine, fixture, axis)); };
    // The first of equals wins. A best count of 0 means that no fixture shares the holder's axis.
    const auto best = std::ranges::max_element(fixtures, {}, count);
    if (best == fixtures.end() || count(*best) == 0)
        return {};
    return {misc::DynamicPointerCast<mkdPolygonalGeometry>(*best)};
}

std::vector<Geometry> FindFixtures(const vxRovanMachDef& machine, const Objects& stocks, const Object& stock)
{
    std::vector<Geometry> found;
    for (const Object& fixture : CollectObjects(machine, mkdObjectType::Fixture))
    {
        const auto count = [&](const Object& each)
        {
            // For a null axis FindSeat could climb to the outermost axis and match a fixture that
            // moves on its own, so a stock on no axis is compared with the fixture itself.
            const Object axis = FindAxis(machine, each);
            return CountCommonCarriers(machine, each, axis ? FindSeat(machine, fixture, axis) : fixture);
        };
        // With counts of 3, 3 and 2 the first two stocks share the fixture. The maximum needs at
        // least one element, which is there because the stock comes from this same list.
        const std::ptrdiff_t most = std::ranges::max(stocks | std::views::transform(count));
        if (most > 0 && count(stock) == most)
            found.push_back(misc::DynamicPointerCast<mkdPolygonalGeometry>(fixture));
    }
    return found;
}

} // namespace

std::vector<StockPlace> FindStockPlaces(const vxRovanMachDef& machine)
{
    const Objects stocks = CollectObjects(machine, mkdObjectType::StockGeometry);
    Objects workpieces = CollectObjects(machine, mkdObjectType::WorkPiece);
    std::vector<StockPlace> places;
    for (const Object& stock : stocks)
        places.push_back(
            {misc::DynamicPointerCast<mkdPolygonalGeometry>(stock),
             misc::DynamicPointerCast<mkdPolygonalGeometry>(TakeBestWorkpiece(machine, stocks, stock, workpieces)),
             GetCarrierName(machine, stock),
             FindFixtures(machine, stocks, stock)});
    return places;
}

std::vector<ToolPlace> FindToolPlaces(const vxRovanMachDef& machine)
{
    const bool namesStations = machine.GetName() == MachineWithStations;
    const Objects holders = CollectObjects(machine, mkdObjectType::HeldTool);
    std::vector<ToolPlace> places;
    for (const Object& holder : holders)
        places.push_back({holder->GetName(),
                          namesStations ? GetOwnStationName(machine, holder) : NameStation(machine, holder),
                          namesStations ? FindFixture(machine, holder) : FindAdapters(machine, holder, holders)});
    return places;
}

} // namespace rovan
