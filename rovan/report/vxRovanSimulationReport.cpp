/*
 * Collects what happened during a run and keeps repeats out. An event gets the count of events so
 * far as its number, and that number is filed under its move, sorted by how far along the move the
 * event came. HasEvent relies on this sorting to end its search early, so numbers should enter a
 * list through InsertSortingByCompletionFactor alone.
 */
#include <rovan/report/vxRovanSimulationReport.h>

#include <rovan/report/vxRovanSimulationEventCompare.h>

#include <algorithm>
#include <cmath>

vxRovanSimulationReport::vxRovanSimulationReport(
    const misc::vxstring& time, const misc::vxstring& date, measures::vxUnitsFactory::Units units,
    const std::map<unsigned int, toolInfo>& tools, const std::map<unsigned int, operationInfo>& operations,
    bool collisionCheckingEnabled, float collisionTolerance, bool betweenMovesCollisionCheckingEnabled,
    const std::vector<misc::vxAutoPointer<verifierConfigurationParams>>& verifierParams)
    : m_time(time),
      m_date(date),
      m_unitSystem(units),
      m_collCheckingEnabled(collisionCheckingEnabled),
      m_collTolerance(collisionTolerance),
      m_betweenMovesCollCheckingEnabled(betweenMovesCollisionCheckingEnabled),
      m_tools(tools),
      m_operations(operations),
      m_verifierParams(verifierParams)
{
}

void vxRovanSimulationReport::AddEvent(const Event& event)
{
    // A null event throws here, before the report has changed; a move without events gets an empty
    // list.
    std::list<unsigned int>& eventNumbers = m_blocks[event->GetNciNr()];
    if (HasEvent(eventNumbers, *event))
        return;
    const auto number = static_cast<unsigned int>(m_events.size());
    m_events.emplace_hint(m_events.end(), number, event);
    InsertSortingByCompletionFactor(eventNumbers, number, event);
}

/// Only those at the same place are looked at: most events come in the order of the way.
bool vxRovanSimulationReport::HasEvent(const std::list<unsigned int>& eventNumbers,
                                       const vxRovanSimulationEvent& event) const
{
    constexpr double SameFraction = 1e-6F;
    const vxRovanSimulationEventCompare compare(event);
    // With events at 0.2, 0.5 and 0.9 and a new one at 0.5, this skips 0.9, compares the one at
    // 0.5 and, if they differ, stops at 0.2.
    for (auto number = eventNumbers.rbegin(); number != eventNumbers.rend(); ++number)
    {
        const Event& other = m_events.at(*number);
        const double distance = other->GetCompletionFactor() - event.GetCompletionFactor();
        if (distance > SameFraction)
            continue;
        if (distance < -SameFraction)
            return false;
        other->AcceptVisitor(compare);
        if (compare.Equals())
            return true;
    }
    return false;
}

void vxRovanSimulationReport::InsertSortingByCompletionFactor(std::list<unsigned int>& eventNumbers,
                                                              unsigned int eventNumber, const Event& event)
{
    auto place = eventNumbers.end();
    // Stepping back only past greater factors puts an event behind those with the same one, so
    // equals stay in the order they came.
    while (place != eventNumbers.begin() &&
           m_events.at(*std::prev(place))->GetCompletionFactor() > event->GetCompletionFactor())
        --place;
    eventNumbers.insert(place, eventNumber);
}

void vxRovanSimulationReport::AddWarning(const misc::vxWarningMessage& warning)
{
    if (std::ranges::find(m_warnings, warning) == m_warnings.end())
        m_warnings.push_back(warning);
}
