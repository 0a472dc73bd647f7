/*
 * Adds numbers, marks and rarely needed data to a posted move. The completion factor and the
 * stream locations sit in a separate Rare object that is allocated only when one of them differs
 * from its default; until then the getters supply 1 and an empty pointer.
 */
#include <rovan/operations/moves/vxRovanCoreMove.h>

#include <rovan/errors/vxRovanException.h>
#include <rovan/operations/moves/ReferenceStreamLocation.h>

#include <misc/messages/codes.h>

#include <cmath>

namespace opCollection
{

namespace
{

/// Up to which completion factors are the same.
constexpr double FactorTolerance = 1e-12;

bool AreFactorsEqual(double left, double right) noexcept
{
    return std::abs(left - right) <= FactorTolerance;
}

} // namespace

// The copy gets a Rare of its own, so its factor changes independently, but both refer to the same
// list of locations.
vxRovanCoreMove::vxRovanCoreMove(const vxRovanCoreMove& other)
    : vxRovanComplexMoveData(other),
      m_rare(other.m_rare ? std::make_unique<Rare>(*other.m_rare) : nullptr),
      m_nciNr(other.m_nciNr),
      m_blockNr(other.m_blockNr),
      m_additionalInfo(other.m_additionalInfo)
{
}

vxRovanCoreMove::Rare& vxRovanCoreMove::MakeRare()
{
    if (!m_rare)
        m_rare = std::make_unique<Rare>();
    return *m_rare;
}

void vxRovanCoreMove::SetCompletionFactor(double factor)
{
    if (factor > 1 + FactorTolerance)
        throw exceptions::vxRovanException(codes::CompletionFactorTooLarge,
                                           u"Invalid completion factor, should be 1.0 or less!");
    // Written as a negation so that NaN, which fails every comparison, is refused here as well.
    if (!(factor > FactorTolerance))
        throw exceptions::vxRovanException(codes::CompletionFactorTooSmall,
                                           u"Invalid completion factor, should be strictly greater than 0.0!");
    // An existing Rare must be written even for 1, or an earlier 0.5 would remain.
    if (m_rare || factor != 1)
        MakeRare().completionFactor = factor;
}

bool vxRovanCoreMove::IsPartial() const noexcept
{
    return !AreFactorsEqual(GetCompletionFactor(), 1);
}

void vxRovanCoreMove::SetReferenceStreamLocations(const std::vector<ReferenceStreamLocation>* locations)
{
    // Null clears earlier locations but allocates nothing. The list is only borrowed and must
    // outlive its use here.
    if (m_rare || locations != nullptr)
        MakeRare().locations = misc::Borrow(locations);
}

bool vxRovanCoreMove::operator==(const vxRovanCoreMove& other) const
{
    // Marks and stream locations don't count, so a move stays equal to its copy when the
    // simulation marks one of them.
    return m_nciNr == other.m_nciNr && GetComment() == other.GetComment() &&
           AreFactorsEqual(GetCompletionFactor(), other.GetCompletionFactor()) &&
           cadcam::AxisValuesEqual(GetAxisValues(), other.GetAxisValues()) && m_blockNr == other.m_blockNr &&
           GetMoveId() == other.GetMoveId();
}

} // namespace opCollection
