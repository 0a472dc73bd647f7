/*
 * Gives access to the extended data and the saw direction that few moves have, and compares two
 * moves. The getters throw when such a record is missing, so callers ask IsExtendedDataMissing or
 * HasSawOrientation first. The setters make a new record each time.
 */
#include <post/moves/vxPostedMove.h>

#include <post/moves/nearness.h>
#include <post/vxPostException.h>

#include <misc/core/holdequal.h>

#include <algorithm>

namespace post
{

vxPostedMove::~vxPostedMove() = default;

const vxExtendedPostedMove& vxPostedMove::GetExtendedData() const
{
    if (m_extendedData.IsNull())
        throw vxPostException(codes::NoExtendedData);
    return *m_extendedData;
}

void vxPostedMove::SetExtendedData(const vxExtendedPostedMove& data)
{
    // Copies of this move may share the old record, so writing into it would change them too.
    m_extendedData = misc::MakeAutoPointer<vxExtendedPostedMove>(data);
}

const vxPostedMove::Point& vxPostedMove::GetSawOrientation() const
{
    if (m_sawOrientation.IsNull())
        throw vxPostException(codes::InvalidSawOrientation);
    return *m_sawOrientation;
}

void vxPostedMove::SetSawOrientation(const Point& direction)
{
    m_sawOrientation = misc::MakeAutoPointer<Point>(direction);
}

bool vxPostedMove::IsEqualTo(const vxPostedMove& other) const
{
    const Basics& mine = m_basics;
    const Basics& others = other.m_basics;
    // Unequal numbers of angles already make the moves differ. Both must have a saw direction
    // before the two are dereferenced.
    return IsNear(mine.point, others.point) && IsNear(mine.toolpathPoint, others.toolpathPoint) &&
           IsNear(mine.toolOrientation, others.toolOrientation) && IsNear(mine.feedRate, others.feedRate) &&
           mine.isRapid == others.isRapid && mine.type == others.type && m_angleState == other.m_angleState &&
           m_flag1 == other.m_flag1 && IsNear(m_time, other.m_time) &&
           std::ranges::equal(GetAngles(), other.GetAngles(), [](double a, double b) { return IsNear(a, b); }) &&
           misc::HoldEqual(m_extendedData, other.m_extendedData) &&
           misc::HoldEqual(m_helixFitInfo, other.m_helixFitInfo) && HasSawOrientation() == other.HasSawOrientation() &&
           (!HasSawOrientation() || IsNear(*m_sawOrientation, *other.m_sawOrientation));
}

} // namespace post
