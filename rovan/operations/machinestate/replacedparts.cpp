/*
 * Works out for each operation which of the machine's own parts are gone, by carrying a set of
 * taken places from one operation to the next. Follow derives the new set from the old one and the
 * mountings of both operations, so the operations must be gone through in their order.
 */
#include <rovan/operations/machinestate/replacedparts.h>

#include <rovan/machine/query/mounting.h>

#include <algorithm>
#include <utility>

namespace rovan
{
namespace
{

using Mounting = vxRovanOperationDefines::Mounting;
using Mountings = vxRovanCADCAMInputOperation::Mountings;

/// Places with the magazine whose part was mounted there, also where another one has taken over from it since.
using TakenPlaces = std::set<std::pair<misc::vxstring, misc::vxstring>>;

misc::vxstring FindMounted(const Mountings& mountings, const misc::vxstring& mountPoint)
{
    const auto found = std::ranges::find(mountings, mountPoint, &Mounting::mountPoint);
    return found != mountings.end() ? found->object : misc::vxstring();
}

// Just the parts mounted now hand places on; those of a part that is no longer mounted and has no
// successor drop out.
TakenPlaces Follow(const TakenPlaces& before, const Mountings& mountingsBefore, const Mountings& mountings)
{
    TakenPlaces places;
    for (const Mounting& mounting : mountings)
    {
        places.emplace(mounting.mountPoint, mounting.object);
        const misc::vxstring giver = FindMounted(mountingsBefore, mounting.stockSource);
        // A part keeps its earlier places and inherits those of the part it was made from. S1
        // mounted at A and then at B holds both; if S2 is then mounted at B with B as its source,
        // S2 holds A and B.
        for (const auto& [place, magazine] : before)
            if (magazine == mounting.object || magazine == giver)
                places.emplace(place, mounting.object);
    }
    return places;
}

} // namespace

std::vector<std::set<misc::vxstring>> FindReplacedParts(const vxRovanMachDef& machine,
                                                        const opCollection::vxRovanOperationListImpl& operations)
{
    std::vector<std::set<misc::vxstring>> replaced;
    TakenPlaces places;
    const Mountings none;
    const Mountings* before = &none;
    for (const auto& operation : operations.GetOperations())
    {
        TakenPlaces next = Follow(places, *before, operation->mountings);
        // Equal places give equal parts, so the last answer is copied. The first operation has
        // none to copy, even when its places are as empty as the initial set.
        if (!replaced.empty() && next == places)
            replaced.push_back(replaced.back());
        else
            replaced.push_back(vxRovanMachDefHelper::FindReplacedParts(machine, next));
        places = std::move(next);
        before = &operation->mountings;
    }
    return replaced;
}

} // namespace rovan
