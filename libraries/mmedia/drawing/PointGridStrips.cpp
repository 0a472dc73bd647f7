/*
 * Draws a grid as quad strips, one for each band between two rows or columns that lie m_step
 * apart. Draw goes through the bands and DrawBand along each; Get turns band and place into row
 * and column, so that the rest is the same for both directions. When simplifying, places are
 * skipped while the rises stay close to those in m_rises.
 */
#include <mmedia/drawing/PointGridStrips.h>

#include <mmedia/drawing/opengl.h>

#include <algorithm>
#include <cmath>

using namespace mmedia;

// The grid is only referred to and must outlive this object. A step of 0 becomes 1, as the loops
// would never advance otherwise.
PointGridStrips::PointGridStrips(const vxPointGridGraphic& graphic)
    : m_grid(*graphic.GetPointGrid()),
      m_settings(graphic.GetSettings()),
      m_step(std::max(1U, m_settings.step)),
      m_bandCount(m_grid.GetRowCount()),
      m_length(m_grid.pointsPerRow)
{
    if (m_settings.simplifyRows)
        std::swap(m_bandCount, m_length);
}

void PointGridStrips::Draw()
{
    if (m_bandCount <= m_step || m_length <= m_step)
        return;
    if (m_settings.simplifyColumns && m_settings.simplifyRows)
        throw misc::vxException(0, u"Not supported");
    // Five rows with a step of 2 give the bands 0 to 2 and 2 to 4.
    for (std::size_t band = 0; band + m_step < m_bandCount; band += m_step)
        DrawBand(band);
}

const PointGridStrips::Point& PointGridStrips::Get(std::size_t band, std::size_t place) const
{
    return m_settings.simplifyRows ? m_grid.GetRow(place)[band] : m_grid.GetRow(band)[place];
}

float PointGridStrips::GetRise(std::size_t band, std::size_t from, std::size_t to) const
{
    const auto& directions = m_settings.simplifyRows ? m_grid.columnDirections : m_grid.rowDirections;
    return Dot(Get(band, from) - Get(band, to), directions.at(band));
}

bool PointGridStrips::IsEven(std::size_t band, std::size_t place)
{
    const std::size_t other = band + m_step;
    const Rises rises = {GetRise(band, place, place + m_step),
                         GetRise(other, place, place + m_step),
                         GetRise(band, place, place - m_step),
                         GetRise(other, place, place - m_step)};
    // Compares with the last place that wasn't even, not with the neighbour, so that slow bends
    // add up. With a tolerance of 0.01 and rises that grow by 0.004 at each place, the third place
    // is drawn.
    const bool isEven = std::ranges::equal(
        rises, m_rises, [&](float now, float before) { return std::abs(now - before) < m_settings.tolerance; });
    if (!isEven)
        m_rises = rises;
    return isEven;
}

void PointGridStrips::DrawBand(std::size_t band)
{
    const std::size_t other = band + m_step;
    const bool isSimplified = m_settings.simplifyColumns || m_settings.simplifyRows;
    if (isSimplified)
    {
        m_rises[0] = GetRise(band, 0, m_step);
        m_rises[1] = GetRise(other, 0, m_step);
    }

    glBegin(GL_QUAD_STRIP);
    DrawPair(band, 0, Cross(Get(band, m_step) - Get(band, 0), Get(band, 0) - Get(other, 0)));
    for (std::size_t place = m_step; place < m_length; place += m_step)
    {
        const bool isLast = place + m_step >= m_length;
        // The last place is drawn in any case, so the strip reaches the end. Testing this first
        // also keeps IsEven from reading beyond it.
        if (isSimplified && !isLast && IsEven(band, place))
            continue;
        const Point& here = Get(band, place);
        // Both factors point the opposite way to those at place 0, so the normal stays on the same
        // side.
        DrawPair(band, place, Cross(Get(band, place - m_step) - here, Get(other, place) - here));
    }
    glEnd();
}

void PointGridStrips::DrawPair(std::size_t band, std::size_t place, const Point& normal) const
{
    const Point& far = Get(band + m_step, place);
    const Point& near = Get(band, place);
    glNormal3f(normal.x, normal.y, normal.z);
    glVertex3f(far.x, far.y, far.z);
    glVertex3f(near.x, near.y, near.z);
}
