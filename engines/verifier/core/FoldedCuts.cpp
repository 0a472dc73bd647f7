#include <engines/verifier/core/FoldedCuts.h>

#include <engines/verifier/core/foldskin.h>
#include <engines/verifier/core/parallel.h>

namespace verifier
{
namespace
{

// In cells
constexpr double ChordTolerance = 0.0025;
constexpr double SectionTolerance = 0.01;

/// Bodies that make one way.
struct Task
{
    std::size_t cut;
    std::size_t part; ///< of the checked ones, or the first number beyond for what cuts
    const Bodies* bodies;
    vxRigidFrame frame; ///< in which the result stands
    bool isInsertFolded;
    std::shared_ptr<const Bodies> folded;
};

/// On the line, and beside the tool. Its x axis lies along the line.
vxRigidFrame GetFrame(const vxRigidFrame& tool, const TurningLine& line) noexcept
{
    const auto [first, second] = line.centre;
    switch (line.axis)
    {
    case TurningAxis::Y:
        return {second, tool.y, first, 0.5F, 0.5F, 0.5F, 0.5F};
    case TurningAxis::Z:
        return {first, second, tool.z, 0.5F, -0.5F, -0.5F, -0.5F};
    default:
        return {tool.x, first, second};
    }
}

std::vector<Task> FindTasks(std::span<const Cut> cuts)
{
    std::vector<Task> tasks;
    for (std::size_t i = 0; i < cuts.size(); ++i)
    {
        const Move& move = cuts[i].move;
        if (!move.turningLine.Exists())
            continue;
        // What cuts then stands, and the other parts can't follow it.
        const bool areAllFolded = !move.bodies->solids.empty() || !StaysInPlane(move.from, move.to, move.turningLine);
        const auto add = [&](std::size_t part, const Bodies& bodies)
        {
            if (!bodies.solids.empty() || (areAllFolded && !bodies.outlines.empty()))
                tasks.push_back({i, part, &bodies, GetFrame(move.from, move.turningLine), areAllFolded, {}});
        };
        for (std::size_t part = 0; part < cuts[i].checkedParts.size(); ++part)
            add(part, *cuts[i].checkedParts[part].bodies);
        add(cuts[i].checkedParts.size(), *move.bodies);
    }
    return tasks;
}

} // namespace

FoldedCuts::FoldedCuts(std::span<const Cut> cuts, double cell, unsigned threadCount) : m_cuts(cuts)
{
    std::vector<Task> tasks = FindTasks(cuts);
    if (tasks.empty())
        return;
    std::map<const Bodies*, Skin> skins;
    for (const Task& task : tasks)
        skins.try_emplace(task.bodies, *task.bodies, ChordTolerance * cell);
    const auto fold = [&](std::size_t i)
    {
        Task& task = tasks[i];
        const Move& move = cuts[task.cut].move;
        const double origin = Fold({task.frame.x, task.frame.y, task.frame.z}, move.turningLine).x;
        task.folded = std::make_shared<const Bodies>(
            Bodies{FoldSkin(skins.at(task.bodies), Motion(move.from, move.to), move.turningLine, origin, cell), {}});
    };
    ForEachInParallel(tasks.size(), threadCount, [&] { return fold; });
    const auto getFollowing = [&](const Bodies* bodies)
    {
        const auto [found, isNew] = m_following.try_emplace(bodies);
        if (isNew)
            found->second.outlines = skins.at(bodies).Cut(SectionTolerance * cell);
        return &found->second;
    };

    m_changed.assign(cuts.begin(), cuts.end());
    m_cuts = m_changed;
    std::size_t last = cuts.size();
    for (const Task& task : tasks)
    {
        Cut& cut = m_changed[task.cut];
        if (task.part == cut.checkedParts.size())
        {
            cut.move.from = cut.move.to = task.frame;
            cut.move.bodies = task.folded.get();
            m_moved.push_back(task.folded);
            continue;
        }
        if (task.cut != last)
            cut.checkedParts = m_parts.emplace_back(cut.checkedParts.begin(), cut.checkedParts.end());
        last = task.cut;
        CheckedPart& part = m_parts.back()[task.part];
        if (!part.isCutting && !task.isInsertFolded)
            part.following = getFollowing(part.bodies);
        part.bodies = task.folded.get();
        part.standing = task.frame;
        m_checked.push_back(task.folded);
    }
}

}
