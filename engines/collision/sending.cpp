/*
 * Passes interference events on to a handler by their kind. SendEvent makes a sender for one call,
 * and the event calls back the Visit that fits it. A collision also takes along its level from
 * GetDepthLevel.
 */
#include <engines/collision/sending.h>

#include <misc/core/vxException.h>

#include <algorithm>

namespace
{

class EventSender final : public vxRovObjectInterferenceEventVisitor
{
public:
    EventSender(vxRovCollisionCheckerNotificationHandler& handler, const std::set<double>& depthThresholds)
        : m_handler(handler), m_depthThresholds(depthThresholds)
    {
    }

    void Visit(const vxRovProximityEvent& event) override { m_handler.OnProximityEvent(event); }
    void Visit(const vxRovCollisionEvent& event) override
    {
        m_handler.OnCollisionEvent(event, GetDepthLevel(event, m_depthThresholds));
    }
    void Visit(const vxRovObjectInterferenceEvent&) override
    {
        throw misc::vxException(0, u"Visiting abstract class not allowed.");
    }

private:
    vxRovCollisionCheckerNotificationHandler& m_handler;
    const std::set<double>& m_depthThresholds;
};

} // namespace

std::uint32_t GetDepthLevel(const vxRovCollisionEvent& event, const std::set<double>& depthThresholds)
{
    constexpr double Rounding = 1e-12;
    // Must come first: equal margins of 0 would otherwise get the highest level below.
    if (event.GetLeftMargin() == event.GetRightMargin())
        return 0;
    if (event.GetRightMargin() <= 0)
        return static_cast<std::uint32_t>(depthThresholds.size() + 1);
    // With thresholds 1 and 2, a right margin of 0.5 gives 1, 1.5 gives 2 and 2.5 gives 3. A
    // margin equal to a threshold stays in the lower level.
    return 1 + static_cast<std::uint32_t>(std::ranges::count_if(
                   depthThresholds, [&](double threshold) { return event.GetRightMargin() > threshold + Rounding; }));
}

void SendEvent(const vxRovObjectInterferenceEvent& event, vxRovCollisionCheckerNotificationHandler& handler,
               const std::set<double>& depthThresholds)
{
    EventSender sender(handler, depthThresholds);
    event.AcceptVisitor(sender);
}
