#pragma once

#include <misc/core/vxstring.h>

#include <cstdint>

class vxRovCollisionEvent;
class vxRovObjectInterferenceEvent;
class vxRovProximityEvent;

/// Tells the kinds of events apart.
class ROVAN_API vxRovObjectInterferenceEventVisitor
{
public:
    virtual void Visit(const vxRovProximityEvent& event) = 0;
    virtual void Visit(const vxRovCollisionEvent& event) = 0;
    virtual void Visit(const vxRovObjectInterferenceEvent& event) = 0;

protected:
    ~vxRovObjectInterferenceEventVisitor() = default;
};

/// Two objects that have come too close, and which component of each it was: the object itself, or a part of a tool.
class ROVAN_API vxRovObjectInterferenceEvent
{
public:
    vxRovObjectInterferenceEvent() = default;

    /// Both objects are their own components.
    vxRovObjectInterferenceEvent(const misc::vxstring& firstObject, const misc::vxstring& secondObject);
    vxRovObjectInterferenceEvent(const vxRovObjectInterferenceEvent&) = default;
    vxRovObjectInterferenceEvent(vxRovObjectInterferenceEvent&&) = default;
    vxRovObjectInterferenceEvent& operator=(const vxRovObjectInterferenceEvent&) = default;
    vxRovObjectInterferenceEvent& operator=(vxRovObjectInterferenceEvent&&) = default;

    virtual void AcceptVisitor(vxRovObjectInterferenceEventVisitor& visitor) const;
    virtual ~vxRovObjectInterferenceEvent();

    [[nodiscard]] const misc::vxstring& GetFirstObjectId() const noexcept { return m_firstObject; }
    [[nodiscard]] const misc::vxstring& GetSecondObjectId() const noexcept { return m_secondObject; }
    [[nodiscard]] const misc::vxstring& GetFirstObjectCollidingComponentId() const noexcept { return m_firstComponent; }
    [[nodiscard]] const misc::vxstring& GetSecondObjectCollidingComponentId() const noexcept
    {
        return m_secondComponent;
    }
    void SetFirstObjectId(const misc::vxstring& id) { m_firstObject = id; }
    void SetSecondObjectId(const misc::vxstring& id) { m_secondObject = id; }
    void SetFirstObjectCollidingComponentId(const misc::vxstring& id) { m_firstComponent = id; }
    void SetSecondObjectCollidingComponentId(const misc::vxstring& id) { m_secondComponent = id; }

private:
    misc::vxstring m_firstObject;
    misc::vxstring m_secondObject;
    misc::vxstring m_firstComponent;
    misc::vxstring m_secondComponent;
};

/// A collision, with the band in which its depth lies: deeper than the left margin, and up to the right one. The right
/// one is 0 when the collision is deeper than all bands; both are equal when no depth was measured.
class ROVAN_API vxRovCollisionEvent final : public vxRovObjectInterferenceEvent
{
public:
    vxRovCollisionEvent() = default;
    vxRovCollisionEvent(const misc::vxstring& firstObject, const misc::vxstring& secondObject, const double& leftMargin,
                        const double& rightMargin);

    void AcceptVisitor(vxRovObjectInterferenceEventVisitor& visitor) const override;

    [[nodiscard]] const double& GetLeftMargin() const noexcept { return m_leftMargin; }
    [[nodiscard]] const double& GetRightMargin() const noexcept { return m_rightMargin; }

private:
    double m_leftMargin = 0;
    double m_rightMargin = 0;
};

/// A near miss: the objects don't collide, but are nearer than the threshold.
class ROVAN_API vxRovProximityEvent final : public vxRovObjectInterferenceEvent
{
public:
    vxRovProximityEvent() = default;

    /// @param value means nothing to the collision checker, which gives -1
    vxRovProximityEvent(const misc::vxstring& firstObject, const misc::vxstring& secondObject, const double& threshold,
                        std::int32_t value = -1);

    void AcceptVisitor(vxRovObjectInterferenceEventVisitor& visitor) const override;

    [[nodiscard]] const double& GetThreshold() const noexcept { return m_threshold; }
    void SetThreshold(const double& threshold) noexcept { m_threshold = threshold; }
    [[nodiscard]] std::int32_t GetValue() const noexcept { return m_value; }

private:
    double m_threshold = 0;
    std::int32_t m_value = -1;
};
