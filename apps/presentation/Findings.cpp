/*
 * Turns the events of a simulation into lines of text. Each handler builds its line through one of
 * the Write overloads, and they end in the last one, which keeps the line in a set and prints it
 * if it is new.
 */
#include <apps/presentation/Findings.h>

#include <rovan/notify/vxRovanDeviationReport.h>

#include <cstdio>

void Findings::OnCollisionEvent(const vxRovCollisionEvent& event, OperationIterator /*operation*/, MoveIterator move,
                                const double& /*fraction*/)
{
    Write(event, " hits ", move, m_faults);
}

void Findings::OnProximityEvent(const vxRovProximityEvent& event, OperationIterator /*operation*/, MoveIterator move,
                                const double& /*fraction*/)
{
    Write(event, " comes close to ", move, m_nearMisses);
}

void Findings::OnOutOfRangeEvent(const misc::vxstring& axis, const oorType& /*kind*/)
{
    // The event brings no move, so the simulation's current one is taken.
    Write(m_simulation.GetCurrentMove(), "axis " + axis.ToAscii() + " can't go there", m_faults);
}

void Findings::OnGougeReport(vxRovanDeviationReport& report)
{
    for (const vxRovanDeviation& gouge : report.items)
        Write("move " + std::to_string(gouge.blockNumber) + " cuts into the finished part", m_faults);
}

void Findings::OnSimulationError(misc::vxException error)
{
    Write("error: " + error.GetMessageWithHistory().ToAscii(), m_faults);
}

void Findings::Write(const vxRovObjectInterferenceEvent& event, const char* verb, MoveIterator move, Lines& told)
{
    Write(move,
          event.GetFirstObjectCollidingComponentId().ToAscii() + verb +
              event.GetSecondObjectCollidingComponentId().ToAscii(),
          told);
}

void Findings::Write(MoveIterator move, const std::string& what, Lines& told)
{
    // An iterator that isn't valid must not be followed.
    const std::string place =
        move.IsValid() ? "move " + std::to_string(move->GetBlockNr()) : std::string("before the first move");
    Write(place + ": " + what, told);
}

void Findings::Write(const std::string& what, Lines& told)
{
    // A pair that touches all through move 12 gives one line; on move 13 it gives another.
    if (told.insert(what).second)
        std::printf("%s\n", what.c_str());
}
