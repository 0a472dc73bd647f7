/*
 * Cleans a copy of the machine's collision groups and then sets it in place of the old ones. For
 * each group, names on both sides are taken out with a warning of their own, and groups with an
 * empty side are noted. The noted ones are erased after the loop and share one warning.
 */
#include <rovan/shell/loading/collisionpairs.h>

#include <rovan/messages/vxRovanResource.h>

#include <misc/messages/FillInserts.h>

namespace
{

using Names = std::vector<misc::vxstring>;

misc::vxstring Quote(const Names& names)
{
    misc::vxstring text;
    for (const misc::vxstring& name : names)
        text += (text.empty() ? u"\"" : u", \"") + name + u"\"";
    return text;
}

/// A text has a form for one name, and behind it one for several.
void Warn(unsigned int message, const Names& names, std::initializer_list<misc::vxstring> inserts)
{
    // Messages go in twos: 93 is for one object and 94 for several, 91 for one pair and 92 for
    // several. An empty list would get the text for several, so callers ask first.
    const misc::vxstring text = rovan::Messages::GetMsg(u"mdtree", names.size() == 1 ? message : message + 1);
    rovan::Messages::DisplayWarning(misc::FillInserts(text, inserts));
}

/// @returns the names that stood on both sides
Names RemoveCommonNames(rovan::CollisionGroup& pair)
{
    Names common;
    // Goes through a copy, since the loop takes names out of the side it reads.
    for (const misc::vxstring& name : Names(pair.firstSide.GetNames()))
    {
        if (!pair.firstSide.Contains(name) || !pair.secondSide.Contains(name))
            continue;
        pair.firstSide.RemoveName(name);
        pair.secondSide.RemoveName(name);
        common.push_back(name);
    }
    return common;
}

} // namespace

void CheckCollisionPairs(rovan::vxRovanMachDef& definition)
{
    constexpr unsigned int PairRemoved = 91;
    constexpr unsigned int ObjectRemoved = 93;
    rovan::vxRovanMachDef::CollisionGroups pairs = definition.GetCollisionGroups();
    Names removed;
    for (auto& [name, pair] : pairs)
    {
        const Names common = RemoveCommonNames(pair);
        if (!common.empty())
            Warn(ObjectRemoved, common, {name, Quote(common)});
        // This also catches pairs that had an empty side from the start.
        if (pair.firstSide.GetNames().empty() || pair.secondSide.GetNames().empty())
            removed.push_back(name);
    }
    // Erasing within the loop above would invalidate its iterator.
    for (const misc::vxstring& name : removed)
        pairs.erase(name);
    definition.SetCollisionGroups(std::move(pairs));
    if (!removed.empty())
        Warn(PairRemoved, removed, {Quote(removed)});
}
