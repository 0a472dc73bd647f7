/*
 * Builds the events and lets a visitor tell them apart without casts: the virtual AcceptVisitor
 * finds the event's class, and the type of *this there picks the overload of Visit.
 */
#include <engines/collision/vxRovObjectInterferenceEvent.h>

// The components are copies: a later change of an object's id leaves its component as it was.
vxRovObjectInterferenceEvent::vxRovObjectInterferenceEvent(const misc::vxstring& firstObject,
                                                           const misc::vxstring& secondObject)
    : m_firstObject(firstObject),
      m_secondObject(secondObject),
      m_firstComponent(firstObject),
      m_secondComponent(secondObject)
{
}

vxRovObjectInterferenceEvent::~vxRovObjectInterferenceEvent() = default;

void vxRovObjectInterferenceEvent::AcceptVisitor(vxRovObjectInterferenceEventVisitor& visitor) const
{
    visitor.Visit(*this);
}

vxRovCollisionEvent::vxRovCollisionEvent(const misc::vxstring& firstObject, const misc::vxstring& secondObject,
                                         const double& leftMargin, const double& rightMargin)
    : vxRovObjectInterferenceEvent(firstObject, secondObject), m_leftMargin(leftMargin), m_rightMargin(rightMargin)
{
}

// Reads like the base version but can't be left out: inherited, it would call Visit for the base
// class.
void vxRovCollisionEvent::AcceptVisitor(vxRovObjectInterferenceEventVisitor& visitor) const
{
    visitor.Visit(*this);
}

vxRovProximityEvent::vxRovProximityEvent(const misc::vxstring& firstObject, const misc::vxstring& secondObject,
                                         const double& threshold, std::int32_t value)
    : vxRovObjectInterferenceEvent(firstObject, secondObject), m_threshold(threshold), m_value(value)
{
}

void vxRovProximityEvent::AcceptVisitor(vxRovObjectInterferenceEventVisitor& visitor) const
{
    visitor.Visit(*this);
}
