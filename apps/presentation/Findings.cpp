#include <apps/presentation/Findings.h>

#include <cstdio>

void Findings::OnCollisionEvent(const vxRovCollisionEvent& event, OperationIterator /*operation*/, MoveIterator move,
                                const double& /*fraction*/)
{
    Write(event, " hits ", move);
}

void Findings::OnProximityEvent(const vxRovProximityEvent& event, OperationIterator /*operation*/, MoveIterator move,
                                const double& /*fraction*/)
{
    Write(event, " comes close to ", move);
}

void Findings::OnOutOfRangeEvent(const misc::vxstring& axis, const oorType& /*kind*/)
{
    Write("axis " + axis.ToAscii() + " can't go where it should");
}

void Findings::OnSimulationError(misc::vxException error)
{
    Write("error: " + error.GetMessageWithHistory().ToAscii());
}

void Findings::Write(const vxRovObjectInterferenceEvent& event, const char* verb, MoveIterator move)
{
    const std::string place =
        move.IsValid() ? "move " + std::to_string(move->GetBlockNr()) : std::string("before the first move");
    Write(place + ": " + event.GetFirstObjectCollidingComponentId().ToAscii() + verb +
          event.GetSecondObjectCollidingComponentId().ToAscii());
}

void Findings::Write(const std::string& what)
{
    if (m_found.insert(what).second)
        std::printf("%s\n", what.c_str());
}
