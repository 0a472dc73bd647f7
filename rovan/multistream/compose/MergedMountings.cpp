/*
 * Keeps one list of mountings up to date as the streams' parts are added one after another. Add
 * first moves or replaces what is there, then settles what was displaced, and last appends what is
 * still missing. While the list is open, a part may replace what others mounted; after that it can
 * only move an object along or fill empty mount points.
 */
#include <rovan/multistream/compose/MergedMountings.h>

#include <algorithm>

MergedMountings::MergedMountings(const Mountings& mountings)
{
    for (const Mounting& each : mountings)
        AddNew(Mounting(each.mountPoint, each.object, each.transfersStock));
}

void MergedMountings::Add(const StreamPart& part)
{
    if (!part.mounts)
        return;
    const Mountings& added = part.operation->GetMountings();
    // Replace overwrites the list, so Exchange needs this copy to know what the mount point
    // carried.
    const Mountings before = m_mountings;
    for (const Mounting& each : added)
        if (!TakeOver(each) && m_isOpen)
            Replace(each);
    if (m_isOpen)
        for (const Mounting& each : added)
            Exchange(each, before);
    for (const Mounting& each : added)
        AddNew(each);
    // Closes for good: with two mountings in the part and two in the list, later parts no longer
    // replace anything.
    m_isOpen = m_isOpen && added.size() != m_mountings.size();
}

void MergedMountings::AddNew(const Mounting& mounting)
{
    const auto isInUse = [&](const Mounting& each)
    { return each.mountPoint == mounting.mountPoint || each.object == mounting.object; };
    if (std::ranges::none_of(m_mountings, isInUse))
        m_mountings.push_back(mounting);
}

/// Takes a part that brings its stock along from where it is to an empty mount point.
bool MergedMountings::TakeOver(const Mounting& added)
{
    const auto present = std::ranges::find(m_mountings, added.object, &Mounting::object);
    if (present == m_mountings.end() || (!added.transfersStock && added.stockSource.empty()) ||
        std::ranges::find(m_mountings, added.mountPoint, &Mounting::mountPoint) != m_mountings.end())
        return false;
    *present = added;
    return true;
}

void MergedMountings::Replace(const Mounting& added)
{
    const auto mounting = std::ranges::find(m_mountings, added.mountPoint, &Mounting::mountPoint);
    if (mounting == m_mountings.end())
        return;
    mounting->object = added.object;
    // A transfer that was asked for once at this mount point stays asked for.
    mounting->transfersStock |= added.transfersStock;
    mounting->stockSource = added.stockSource;
}

/// A part that came from another mount point leaves there what it has replaced.
void MergedMountings::Exchange(const Mounting& added, const Mountings& before)
{
    const auto replaced = std::ranges::find(before, added.mountPoint, &Mounting::mountPoint);
    if (replaced == before.end() || replaced->object == added.object)
        return;
    // With A at P1 and B at P2, mounting A at P2 leaves A at both after Replace; here P1 gets B.
    for (Mounting& mounting : m_mountings)
        if (mounting.object == added.object && mounting.mountPoint != added.mountPoint)
        {
            mounting.object = replaced->object;
            std::ranges::find(m_mountings, added.mountPoint, &Mounting::mountPoint)->transfersStock = true;
        }
}
