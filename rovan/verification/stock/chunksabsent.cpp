/*
 * Answers the calls for picking, animating and deleting loose pieces of stock without doing any of
 * it: choosing or deleting one throws, the others do nothing or return false.
 */
#include <rovan/verification/stock/vxRovanVerification.h>

namespace rovan
{
namespace
{

[[noreturn]] void Refuse()
{
    throw misc::vxException(0, u"Pieces can't be taken out of the stock yet");
}

} // namespace

float vxRovanVerification::SelectChunk(std::int32_t, const Point&, bool, bool)
{
    Refuse();
}

bool vxRovanVerification::StepChunkAnimation()
{
    return false;
}

void vxRovanVerification::DeleteChunk(std::uint32_t)
{
    Refuse();
}

void vxRovanVerification::ReleaseChunk() {}

void vxRovanVerification::SyncChunkAppearance() {}

bool vxRovanVerification::EnsurePrecisionAdjuster(const misc::vxstring&)
{
    return false;
}

bool vxRovanVerification::SetPrecisionAdjuster(const PrecisionAdjuster& adjuster)
{
    if (!adjuster)
        throw misc::vxException(0, u"Can't reuse uninstantiated auto adjuster object");
    // An adjuster that can be called is kept; false comes back all the same.
    m_precisionAdjuster = adjuster;
    return false;
}

} // namespace rovan
