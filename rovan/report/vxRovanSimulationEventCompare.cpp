/*
 * Decides whether two events tell of the same thing. AcceptVisitor of the second event calls the
 * Visit for its kind, which hands it to Compare; that casts the reference to the same kind, then
 * compares the place and lastly, through TellTheSame, what is particular to the kind. Measured
 * values are compared with tolerances, numbers and texts that identify something exactly. The
 * result stays in m_isEqual until the next comparison, so Equals speaks of the event compared
 * last.
 */
#include <rovan/report/vxRovanSimulationEventCompare.h>

#include <rovan/report/vxRovanSimulationEvent.h>

#include <misc/core/vxException.h>

#include <cmath>

void vxRovanSimulationEventVisitor::Visit(const vxRovanSimulationEvent& /*event*/) const
{
    throw misc::vxException(0, u"Unexpected class visited");
}

namespace
{

// AreNear deduces one Number from all three arguments, so each tolerance must have the type of the
// values it is used with, or the call won't compile.
constexpr double SameFraction = 1e-6F;
constexpr double SameMargin = 1e-5;
constexpr float SameThreshold = 1e-6F;
constexpr float SameDeviation = 1e-5F;

// The tolerance itself still counts as near, and NaN is near nothing. Nearness doesn't carry over:
// with 1e-5, 0 is near 0.000008 and that is near 0.000016, but 0 isn't near 0.000016, so it can't
// serve as an order for sorting.
template <class Number>
bool AreNear(Number left, Number right, Number tolerance)
{
    return std::abs(left - right) <= tolerance;
}

bool HaveSamePlace(const vxRovanSimulationEvent& left, const vxRovanSimulationEvent& right)
{
    return left.GetNciNr() == right.GetNciNr() && left.GetBlockNr() == right.GetBlockNr() &&
           left.GetOperationNumber() == right.GetOperationNumber() &&
           AreNear(left.GetCompletionFactor(), right.GetCompletionFactor(), SameFraction);
}

// First is compared with first and second with second, so the same pair the other way round counts
// as different.
bool HaveSameObjects(const vxRovObjectInterferenceEvent& left, const vxRovObjectInterferenceEvent& right)
{
    return left.GetFirstObjectId() == right.GetFirstObjectId() &&
           left.GetSecondObjectId() == right.GetSecondObjectId() &&
           left.GetFirstObjectCollidingComponentId() == right.GetFirstObjectCollidingComponentId() &&
           left.GetSecondObjectCollidingComponentId() == right.GetSecondObjectCollidingComponentId();
}

bool TellTheSame(const vxRovanSimulationCollisionEvent& left, const vxRovanSimulationCollisionEvent& right)
{
    return HaveSameObjects(left.GetEvent(), right.GetEvent()) &&
           AreNear(left.GetEvent().GetLeftMargin(), right.GetEvent().GetLeftMargin(), SameMargin) &&
           AreNear(left.GetEvent().GetRightMargin(), right.GetEvent().GetRightMargin(), SameMargin);
}

bool TellTheSame(const vxRovanSimulationProximityEvent& left, const vxRovanSimulationProximityEvent& right)
{
    return HaveSameObjects(left.GetEvent(), right.GetEvent()) &&
           AreNear(static_cast<float>(left.GetEvent().GetThreshold()),
                   static_cast<float>(right.GetEvent().GetThreshold()),
                   SameThreshold);
}

bool TellTheSame(const vxRovanSimulationOutOfRangeEvent& left, const vxRovanSimulationOutOfRangeEvent& right)
{
    return left.GetKind() == right.GetKind() && left.GetAxis() == right.GetAxis();
}

bool TellTheSame(const vxRovanSimulationVerifierCollision& left, const vxRovanSimulationVerifierCollision& right)
{
    return left.GetMessage() == right.GetMessage();
}

bool TellTheSame(const vxRovanSimulationDeviation& left, const vxRovanSimulationDeviation& right)
{
    return AreNear(left.GetSize(), right.GetSize(), SameDeviation) &&
           AreNear(left.GetX(), right.GetX(), SameDeviation) && AreNear(left.GetY(), right.GetY(), SameDeviation) &&
           AreNear(left.GetZ(), right.GetZ(), SameDeviation) && left.GetToolNumber() == right.GetToolNumber();
}

// Only the message counts; a difference in anything else the warning holds goes unnoticed.
bool TellTheSame(const vxRovanSimulationWarningEvent& left, const vxRovanSimulationWarningEvent& right)
{
    return left.GetWarning().message == right.GetWarning().message;
}

} // namespace

// Overloads of TellTheSame in the unnamed namespace are found only when declared above this
// template, so one for a new kind has to go up there.
template <class Event>
void vxRovanSimulationEventCompare::Compare(const Event& event) const
{
    const auto* const reference = dynamic_cast<const Event*>(&m_reference);
    // An event equals itself even when it holds a NaN, which the tolerances would reject.
    m_isEqual = reference != nullptr &&
                (reference == &event || (HaveSamePlace(*reference, event) && TellTheSame(*reference, event)));
}

void vxRovanSimulationEventCompare::Visit(const vxRovanSimulationWarningEvent& event) const
{
    Compare(event);
}

// Excesses and gouges share one TellTheSame, but the cast in Compare asks for exactly this final
// class, so an excess never equals a gouge.
void vxRovanSimulationEventCompare::Visit(const vxRovanSimulationVerifierExcess& event) const
{
    Compare(event);
}

void vxRovanSimulationEventCompare::Visit(const vxRovanSimulationVerifierGouge& event) const
{
    Compare(event);
}

void vxRovanSimulationEventCompare::Visit(const vxRovanSimulationVerifierCollision& event) const
{
    Compare(event);
}

void vxRovanSimulationEventCompare::Visit(const vxRovanSimulationOutOfRangeEvent& event) const
{
    Compare(event);
}

void vxRovanSimulationEventCompare::Visit(const vxRovanSimulationProximityEvent& event) const
{
    Compare(event);
}

// A near miss of the same objects at the same place isn't equal to a collision, as the cast fails.
void vxRovanSimulationEventCompare::Visit(const vxRovanSimulationCollisionEvent& event) const
{
    Compare(event);
}
