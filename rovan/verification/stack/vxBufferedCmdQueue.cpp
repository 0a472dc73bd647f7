#include <rovan/verification/stack/vxBufferedCmdQueue.h>

#include <engines/collision/rigidframes.h>

#include <cadcam/curves/measuring/vxMinSquaredDistance.h>

#include <misc/core/Attempts.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <ranges>

namespace
{

using Place = cadcam::vxTPoint3d<float>;

/// The end of move n has the tag n.
constexpr double TagRounding = 1e-6;

bool IsEndOfMove(double tag)
{
    return tag - std::floor(tag) <= TagRounding;
}

bool AreInOneMove(double tag, double other)
{
    return std::ceil(tag - TagRounding) == std::ceil(other - TagRounding);
}

Place GetPlace(const vxRigidFrame& pose)
{
    return {pose.x, pose.y, pose.z};
}

vxQuaternion GetTurn(const vxRigidFrame& pose)
{
    return {pose.qw, pose.qx, pose.qy, pose.qz};
}

/// Of a straight cut; null for others.
struct Way
{
    vxRigidFrame* from = nullptr;
    vxRigidFrame* to = nullptr;
};

Way FindStraightWay(vxBufferedCmd& command)
{
    const auto find = []<class Cut>(Cut& cut) -> Way
    {
        if constexpr (std::is_same_v<Cut, vxBufferedCircularCutCmd> ||
                      std::is_same_v<Cut, vxBufferedCircularSweepCutCmd>)
            return {};
        else
            return {&std::get<0>(cut.arguments), &std::get<1>(cut.arguments)};
    };
    return std::visit(find, command);
}

/// Whether the further one goes on from there, turned alike, and doesn't come back.
bool LeadsOn(const Way& way, const Way& further)
{
    return AreFramesEqual(*way.to, *further.from) && !AreFramesEqual(*way.from, *further.to) &&
           GetTurn(*way.from) == GetTurn(*way.to) && GetTurn(*way.from) == GetTurn(*further.to);
}

/// Where the pieces of a way have ended. There may be many thousands, and with each one it is asked whether the way is
/// still straight: so all are only looked at again when what is known of them leaves that open.
class PassedPlaces
{
public:
    void Add(const Place& place) { m_places.GetPoints().push_back(place); }

    /// Whether all lie near a straight way, which begins at the same place each time.
    [[nodiscard]] bool AreNearWay(const Place& from, const Place& to, float tolerance)
    {
        using namespace cadcam::vxMinSquaredDistance;
        if (m_width <= tolerance)
        {
            const auto nearest = CalculateToLine(to, from, m_aim);
            const float width = std::sqrt(nearest.squaredDistance);
            if (nearest.parameter >= m_reach && m_width + width <= tolerance)
            {
                m_reach = nearest.parameter;
                m_width = std::max(m_width, width);
                return true;
            }
        }
        if (!cadcam::AreVerticesNearPolyLine(m_places, cadcam::vx3dPolyLine<float>({from, to}), tolerance))
            return false;
        m_aim = to;
        m_reach = 1;
        m_width = 0;
        for (const Place& place : m_places.GetPoints())
            m_width = std::max(m_width, std::sqrt(Calculate(place, from, to).squaredDistance));
        return true;
    }

private:
    cadcam::vx3dPolyLine<float> m_places;
    Place m_aim;                                            ///< all lie along the line to there,
    float m_reach = 0;                                      ///< up to this part of the way to the aim,
    float m_width = std::numeric_limits<float>::infinity(); ///< and so near to it
};

/// Whether the verifier has to be told.
template <class Setting>
bool IsNews(const std::optional<Setting>& setting, const std::optional<Setting>& told)
{
    constexpr float Tolerance = 0.001F; // of feeds and speeds
    if (!setting || !told)
        return setting.has_value();
    if constexpr (std::is_same_v<Setting, vxSetOperationCmd>)
        return false; // each batch belongs to one
    else if constexpr (std::is_same_v<decltype(setting->arguments), std::tuple<float>>)
        return std::abs(std::get<0>(setting->arguments) - std::get<0>(told->arguments)) > Tolerance;
    else
        return setting != told;
}

} // namespace

void vxBufferedCmdQueue::AppendCut(const vxBufferedMachiningState& state, const vxBufferedCmd& command)
{
    if (m_settings.empty() || m_settings.back() != state.settings)
        m_settings.push_back(state.settings);
    m_cuts.push_back({state.tool, state.tag, m_settings.size() - 1, command});
}

/// Within each move: tools that are held side by side take turns at each place on its way.
void vxBufferedCmdQueue::SortByTools()
{
    for (auto first = m_cuts.begin(); first != m_cuts.end();)
    {
        const auto end =
            std::find_if(first, m_cuts.end(), [&](const Cut& cut) { return !AreInOneMove(first->tag, cut.tag); });
        const std::ranges::subrange move(first, end);
        if (!std::ranges::is_sorted(move, {}, &Cut::tool))
            std::ranges::stable_sort(move, {}, &Cut::tool);
        first = end;
    }
}

/// Has the last piece of a straight way within a move begin where the first one does.
/// @returns the last one, which stands for all of them
std::size_t vxBufferedCmdQueue::AdjustFrame(std::size_t first, float tolerance)
{
    PassedPlaces passed;
    std::size_t last = first;
    for (; last + 1 < m_cuts.size() && !IsEndOfMove(m_cuts[last].tag); ++last)
    {
        Cut& cut = m_cuts[last];
        Cut& next = m_cuts[last + 1];
        const Way way = FindStraightWay(cut.command);
        const Way further = FindStraightWay(next.command);
        const bool isAlike = way.from != nullptr && cut.command.index() == next.command.index() &&
                             cut.tool == next.tool && m_settings[cut.settings] == m_settings[next.settings] &&
                             AreInOneMove(cut.tag, next.tag);
        if (!isAlike || !LeadsOn(way, further))
            break;
        passed.Add(GetPlace(*way.to));
        if (!passed.AreNearWay(GetPlace(*way.from), GetPlace(*further.to), tolerance))
            break;
        *further.from = *way.from;
    }
    return last;
}

void vxBufferedCmdQueue::Replay(vxRovanVerifier& verifier)
{
    std::optional<std::uint64_t> tool;
    vxBufferedSettings told;
    const auto tell = [&]<class Setting>(const std::optional<Setting>& setting)
    {
        auto& before = std::get<std::optional<Setting>>(told);
        if (!IsNews(setting, before))
            return;
        setting->Execute(verifier);
        before = setting;
    };
    std::size_t settings = m_settings.size();
    const auto replay = [&]
    {
        SortByTools();
        const float tolerance = verifier.GetTolerance();
        for (std::size_t next = 0; next < m_cuts.size(); ++next)
        {
            next = AdjustFrame(next, tolerance);
            const Cut& cut = m_cuts[next];
            if (std::exchange(tool, cut.tool) != cut.tool)
                verifier.SetCurrentTool(cut.tool);
            if (std::exchange(settings, cut.settings) != cut.settings)
                std::apply([&](const auto&... each) { (tell(each), ...); }, m_settings[cut.settings]);
            verifier.SetCutTag(cut.tag);
            std::visit([&](const auto& command) { command.Execute(verifier); }, cut.command);
        }
    };
    misc::Attempts attempts;
    attempts.Try(replay);
    m_cuts.clear();
    m_settings.clear();
    attempts.Finish();
}
