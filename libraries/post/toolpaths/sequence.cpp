#include <post/toolpaths/sequence.h>

#include <post/builders/choosing.h>
#include <post/toolpaths/insertedmoves.h>

namespace post
{

PostedSteps PostInOrder(const SourceMoves& sources, const PoseSolver& solver)
{
    PostedSteps steps;
    steps.reserve(sources.moves.size());
    for (std::size_t index = 0; index < sources.moves.size(); ++index)
    {
        const SourceMove& source = sources.moves[index];
        PoseSolver::Candidate candidate = solver.Solve(*source.move, source.notes);
        for (PostedStep& step : candidate)
        {
            step.SetSource(index);
            solver.ApplyPreferredStartAngle(step);
        }
        if (steps.empty())
        {
            steps.push_back(std::move(candidate.front()));
            continue;
        }
        const PostedStep previous = steps.back();
        const auto choice =
            ChooseSolution(previous, candidate[0], candidate[1], solver.GetMachine(), solver.GetParameters());
        PostedStep& chosen = candidate[static_cast<std::size_t>(choice.solution)];
        solver.ResolveFreeAngle(previous, chosen);
        AddStepsBetween(previous, chosen, solver, steps);
        steps.push_back(std::move(chosen));
    }
    return steps;
}

} // namespace post
