#pragma once

#include <rovan/host/vxRovanFacade.h>

#include <set>
#include <string>

/// Writes down what goes wrong in a run, each thing once.
class Findings final : public vxRovanPluginNotificationHandler
{
public:
    void OnCollisionEvent(const vxRovCollisionEvent& event, OperationIterator operation, MoveIterator move,
                          const double& fraction) override;
    void OnProximityEvent(const vxRovProximityEvent& event, OperationIterator operation, MoveIterator move,
                          const double& fraction) override;
    void OnOutOfRangeEvent(const misc::vxstring& axis, const oorType& kind) override;
    void OnSimulationError(misc::vxException error) override;
    void OnLastSimulationStepCompleted() override { m_hasEnded = true; }

    [[nodiscard]] bool HasEnded() const noexcept { return m_hasEnded; }
    [[nodiscard]] std::size_t GetCount() const noexcept { return m_found.size(); }

private:
    void Write(const vxRovObjectInterferenceEvent& event, const char* verb, MoveIterator move);
    void Write(const std::string& what);

    std::set<std::string> m_found;
    bool m_hasEnded = false;
};
