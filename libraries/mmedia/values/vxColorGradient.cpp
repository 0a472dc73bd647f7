/*
 * Keeps the four corner colours in step with the type and the two given colours. The constructor
 * and the setters store their input first and then derive the corners anew, so reading a corner
 * costs no computation.
 */
#include <mmedia/values/vxColorGradient.h>

namespace mmedia
{
namespace
{

// Halves the sum of each channel: red 0.2 and 0.6 give 0.4.
misc::vxColor GetMean(const misc::vxColor& first, const misc::vxColor& second)
{
    misc::vxColor mean;
    mean.SetRed(0.5f * (first.GetRed() + second.GetRed()));
    mean.SetGreen(0.5f * (first.GetGreen() + second.GetGreen()));
    mean.SetBlue(0.5f * (first.GetBlue() + second.GetBlue()));
    return mean;
}

} // namespace

vxColorGradient::vxColorGradient(std::uint32_t type, const misc::vxColor& start, const misc::vxColor& end)
    : m_type(type), m_start(start), m_end(end)
{
    DeriveCorners();
}

void vxColorGradient::SetType(std::uint32_t type)
{
    m_type = type;
    DeriveCorners();
}

void vxColorGradient::SetStartColor(const misc::vxColor& color)
{
    m_start = color;
    DeriveCorners();
}

void vxColorGradient::SetEndColor(const misc::vxColor& color)
{
    m_end = color;
    DeriveCorners();
}

void vxColorGradient::DeriveCorners()
{
    switch (m_type)
    {
    // These three share their corners, so whoever draws must also ask for the type to tell them
    // apart.
    case Horizontal:
    case TwoThirdsOfStartColor:
    case HalfOfStartColor:
        m_topLeft = m_topRight = m_start;
        m_bottomLeft = m_bottomRight = m_end;
        break;
    case Vertical:
        m_bottomLeft = m_topLeft = m_start;
        m_bottomRight = m_topRight = m_end;
        break;
    case DiagonalFalling:
        m_bottomLeft = m_start;
        m_topRight = m_end;
        // The mean comes last since it may throw; the corners of the pure colours are set by then.
        m_bottomRight = m_topLeft = GetMean(m_start, m_end);
        break;
    case DiagonalAscending:
        m_topLeft = m_start;
        m_bottomRight = m_end;
        m_bottomLeft = m_topRight = GetMean(m_start, m_end);
        break;
    // An unknown number leaves the corners alone; after construction with one they are still
    // black.
    default:
        break;
    }
}

} // namespace mmedia
