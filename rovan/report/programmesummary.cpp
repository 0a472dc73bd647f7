/*
 * Goes through the operations of a programme once, in their order, and makes a record of each
 * while adding up the totals. Moves give the ranges and the times, the moves cache gives the
 * lengths, and ToolNumbers gives the tool. The order matters: an operation without tools takes
 * over the tool number of the one before, and each starts at the time at which the one before
 * ended.
 */
#include <rovan/report/programmesummary.h>

#include <rovan/control/measures/vxRovanDynamicMoveInfo.h>
#include <rovan/control/measures/vxRovanSimulationMovesCache.h>
#include <rovan/messages/vxRovanUtils.h>
#include <rovan/report/reportforms.h>

#include <cadcam/tools/queries/casttool.h>
#include <cadcam/tools/queries/vxToolTypes.h>

#include <algorithm>

namespace rovan::report
{

namespace
{

using Report = vxRovanSimulationReport;
using opCollection::vxRovanCoreMove;
using opCollection::vxRovanCoreOperation;

/// Gives each tool a number, also when several operations use it.
class ToolNumbers
{
public:
    // Fills the map of the caller, which has to outlive this object.
    ToolNumbers(std::map<unsigned int, Report::toolInfo>& tools, measures::vxUnitsFactory::Units units)
        : m_tools(tools), m_units(units)
    {
    }

    /// @returns the number of its last own tool; without tools it goes on with the one before
    unsigned int Add(const vxRovanCoreOperation& operation)
    {
        // All tools of the operation get a number and an entry, but just the last own one becomes
        // the current tool. It is recognized by its address, so GetOwnTools has to refer to the
        // elements of operation.tools and not to copies.
        for (const vxRovanToolData& tool : operation.tools)
            if (const unsigned int number = Find(tool); &tool == &operation.GetOwnTools().back())
                m_current = number;
        return m_current;
    }

private:
    using Tool = misc::vxAutoPointer<cadcam::vxTool>;

    unsigned int Find(const vxRovanToolData& tool)
    {
        // Tools are the same if they share the object or are equal in value. Two null pointers
        // match as well, so all tools without an object share one number and the description of
        // the first of them.
        const auto isSame = [&](const Tool& other)
        { return other == tool.tool || (other && tool.tool && *other == *tool.tool); };
        const auto found = std::ranges::find_if(m_known, isSame);
        // The number is the position plus 1, and it is taken before push_back makes the iterator
        // invalid. With two known tools, a new one is found at the end, position 2, and gets 3.
        const auto number = static_cast<unsigned int>(found - m_known.begin()) + 1;
        if (found == m_known.end())
        {
            m_known.push_back(tool.tool);
            m_tools.emplace(number, Describe(tool));
        }
        return number;
    }

    [[nodiscard]] Report::toolInfo Describe(const vxRovanToolData& tool) const
    {
        // Every comment is followed by a space: "A" and "B" give " - A B ". Without a tool object
        // the type stays empty and the diameter 0.
        Report::toolInfo info{.name = tool.name, .type = {}, .diameter = 0, .description = u" - "};
        for (const misc::vxstring& comment : tool.comments)
            info.description += comment + u" ";
        if (!tool.tool)
            return info;
        const cadcam::vxToolTypes types(*tool.tool);
        info.type = vxRovanUtils::GetTranslatedMessage(static_cast<std::uint32_t>(types.GetType()), u"ToolTypes", {});
        if (types.GetFamily() == cadcam::vxToolTypes::Family::Revolved)
            info.diameter = GetDiameter(tool.tool);
        return info;
    }

    [[nodiscard]] float GetDiameter(const Tool& tool) const
    {
        try
        {
            // Scaled from the units of the tool to those of the report: with a factor of 25.4, a
            // diameter of 0.5 becomes 12.7.
            return static_cast<float>(cadcam::CastToRevolvedTool(tool)->GetDiameter() *
                                      measures::GetScaleFactor(tool->GetUnits(), m_units));
        }
        catch (const misc::vxException&)
        {
            return 0; // it is drawn freely
        }
    }

    std::map<unsigned int, Report::toolInfo>& m_tools;
    const measures::vxUnitsFactory::Units m_units; ///< of the report
    std::vector<Tool> m_known;
    unsigned int m_current = 0;
};

/// The pieces of an arc have theirs, too: each piece also knows the time of the whole, which counts only once.
double GetTime(const vxRovanCoreMove& move)
{
    // The cast gives std::max two arguments of the same type.
    return std::max(0.0, double(move.GetTime())); // some are a little below 0
}

struct MachiningTimes
{
    [[nodiscard]] double GetTotal() const { return dwell + toolChanging + working + moving; }

    double dwell = 0;
    double toolChanging = 0;
    double working = 0;
    double moving = 0;
};

/// The time of a dwell or a tool change with which an operation begins stands at the move after it.
MachiningTimes AddTimes(const vxRovanCoreOperation& operation)
{
    MachiningTimes times;
    // The operation must have moves, here and in the function that describes it.
    const std::uint32_t first = operation.moves.front().GetNciNr();
    bool isCounted = false; // the time of this move, with the one before
    for (auto move = operation.moves.begin(); !move.IsEnd(); ++move)
    {
        const bool isDwell = move->GetMoveType() == vxEnrichedPostedMoveN::DWELL_MOVE;
        if (!isDwell && move->GetMoveType() != vxEnrichedPostedMoveN::TOOL_CHANGE_MOVE)
        {
            // The exchange clears the flag while testing it, so one move at most is skipped for
            // each time counted in advance.
            if (!std::exchange(isCounted, false))
                (move->IsRapid() ? times.moving : times.working) += GetTime(*move);
            continue;
        }
        double& time = isDwell ? times.dwell : times.toolChanging;
        const auto next = std::next(move);
        // A dwell and a tool change, both with the first number, and then a cut: the dwell takes
        // the time of the tool change, the tool change that of the cut, and the cut adds nothing.
        // A dwell later on, after an ordinary move, takes its own time.
        if (!next.IsEnd() && (isCounted || move->GetNciNr() == first))
        {
            isCounted = true;
            time += GetTime(*next);
        }
        else if (!std::exchange(isCounted, false))
            time += GetTime(*move);
    }
    return times;
}

Report::operationInfo Describe(const vxRovanCoreOperation& operation)
{
    const vxRovanCoreMove& first = operation.moves.front();
    const vxRovanCoreMove& last = operation.moves.back();
    Report::operationInfo info;
    info.description = operation.comment;
    info.firstNci = first.GetNciNr();
    info.lastNci = last.GetNciNr();
    info.firstBlk = first.GetBlockNr();
    info.lastBlk = last.GetBlockNr();
    // Both ends count: blocks 10 to 14 are 5.
    info.no_blocks = info.lastBlk - info.firstBlk + 1;
    info.no_nci = info.lastNci - info.firstNci + 1;
    return info;
}

double GetDuration(const vxRovanCoreOperation& operation, const vxRovanDynamicMoveInfo* times)
{
    if (times == nullptr || operation.moves.size() < 2)
        return 0;
    // Subtracting the time at the move before the first keeps the first move's own share: for
    // moves 11 to 20 it is At(20) - At(10).
    return times->At(operation.moves.back().GetNciNr()) - times->At(operation.moves.front().GetNciNr() - 1);
}

} // namespace

ProgrammeSummary Summarize(const opCollection::vxRovanOperationListImpl& programme, const vxRovanDynamicMoveInfo* times,
                           const vxRovanSimulationMovesCache& lengths, measures::vxUnitsFactory::Units units)
{
    ProgrammeSummary all;
    ToolNumbers tools(all.tools, units);
    for (unsigned int number = 1; const auto& operation : programme.GetOperations())
    {
        Report::operationInfo info = Describe(*operation);
        info.toolId = tools.Add(*operation);

        const double duration = GetDuration(*operation, times);
        info.cuttingTime = FormatDuration(duration);
        all.cuttingTime += duration;

        // Taken before this operation's times are added, and the end after: with 12.5 s so far and
        // 30 s spent, it runs from 12.5 to 42.5.
        info.startTime = static_cast<float>(all.endTime);
        const MachiningTimes spent = AddTimes(*operation);
        all.endTime += spent.GetTotal();
        info.endTime = static_cast<float>(all.endTime);
        // The record gets a rounded float, while the total adds the double, so that rounding
        // errors don't pile up.
        const auto add = [](double time, float& own, double& total)
        {
            own = static_cast<float>(time);
            total += time;
        };
        add(spent.dwell, info.dwellTime, all.dwellTime);
        add(spent.toolChanging, info.toolChangingTime, all.toolChangingTime);
        add(spent.working, info.workingTime, all.workingTime);
        add(spent.moving, info.movingTime, all.movingTime);

        // The inner assignment comes first, so the total adds the length as the record holds it.
        all.length += info.tpLength = lengths.GetOperationLength(*operation);
        all.feedLength += info.feedLength = lengths.GetOperationFeedLength(*operation);
        all.rapidLength += info.rapidLength = lengths.GetOperationRapidLength(*operation);
        all.operations.emplace(number++, info);
    }
    return all;
}

} // namespace rovan::report
