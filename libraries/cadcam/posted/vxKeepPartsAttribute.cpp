/*
 * Stores which parts are to be kept and compares two such requests.
 */
#include <cadcam/posted/vxKeepPartsAttribute.h>

#include <cadcam/posted/linesequal.h>

vxKeepPartsAttribute::vxKeepPartsAttribute(const Points& points, const Lines& lines, const misc::vxstring& stockId,
                                           bool isPersistent)
    : m_points(points), m_lines(lines), m_stockId(stockId), m_isPersistent(isPersistent)
{
}

bool vxKeepPartsAttribute::operator==(const vxKeepPartsAttribute& other) const
{
    // Vectors compare element by element, so the same points in another order make the attributes
    // unequal.
    return m_points == other.m_points && cadcam::AreLinesEqual(m_lines, other.m_lines) &&
           m_stockId == other.m_stockId && m_isPersistent == other.m_isPersistent;
}
