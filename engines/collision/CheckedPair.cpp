/*
 * Checks two objects against each other, component by component, and turns what it finds into
 * events. Prepare makes one Watch for each pair of components, whose memory lasts from check to
 * check while the shapes stay the same. Check asks every watch about collision and nearness
 * together, FindUndercutDistance narrows down near misses, and Report decides which findings
 * become events. The distances are stored in the watches and settings aren't compared, so changed
 * settings need a Forget first.
 */
#include <engines/collision/CheckedPair.h>

#include <algorithm>

using cadcam::ToolParts;

namespace
{

// 0 means no distance; that goes for the cutting part and for a whole object.
double GetPartDistance(ToolParts::Mask part, const ToolPartSafetyDistances& distances) noexcept
{
    switch (part)
    {
    case ToolParts::NonCuttingPart:
        return distances.shaft;
    case ToolParts::Arbor:
        return distances.arbor;
    case ToolParts::Holder:
        return distances.holder;
    default:
        return 0;
    }
}

} // namespace

CheckedPair::CheckedPair(misc::vxstring first, misc::vxstring second,
                         std::optional<std::vector<double>> proximityDistances, bool isSwept)
    : m_first(std::move(first)),
      m_second(std::move(second)),
      m_proximityDistances(std::move(proximityDistances)),
      m_isSwept(isSwept)
{
}

std::vector<double> CheckedPair::GetDistances(const Component& first, const Component& second,
                                              const CollisionCheckSettings& settings) const
{
    // The pair's own distances replace the general safety distance, even if the list is empty.
    std::vector<double> distances = m_proximityDistances.value_or(std::vector{settings.safetyDistance});
    // As soon as a tool part is involved, its distance replaces all others; between two tool parts
    // the greater one counts.
    if (settings.toolPartDistances && (first.part != 0 || second.part != 0))
        distances = {std::max(GetPartDistance(first.part, *settings.toolPartDistances),
                              GetPartDistance(second.part, *settings.toolPartDistances))};
    // Written as a negation so that NaN goes too, which would upset the sorting below.
    std::erase_if(distances, [](double distance) { return !(distance > 0); });
    constexpr double Farthest = 1e9; // no machine is larger, and an endless search would leave the boxes of the bodies
    for (double& distance : distances)
        distance = std::min(distance, Farthest);
    // Check asks for the first and FindUndercutDistance walks down from there, so both rely on
    // this order: {2, 0, 5} becomes {5, 2}.
    std::ranges::sort(distances, std::ranges::greater());
    return distances;
}

void CheckedPair::Prepare(const CheckedObject& first, const CheckedObject& second,
                          const CollisionCheckSettings& settings)
{
    // Versions are compared, not objects, so a pair must be given the same two objects in every
    // check.
    if (!m_watches.empty() && m_firstVersion == first.GetShapeVersion() && m_secondVersion == second.GetShapeVersion())
        return;
    m_watches.clear();
    m_firstVersion = first.GetShapeVersion();
    m_secondVersion = second.GetShapeVersion();
    // Distances by part need the parts even when events don't name them.
    const bool byParts = settings.withComponentDetails || settings.toolPartDistances;
    // Watches point into the components of both objects. A new shape replaces those, and its new
    // version then leads to new watches.
    for (const Component& ofFirst : first.GetComponents(byParts))
        for (const Component& ofSecond : second.GetComponents(byParts))
            m_watches.push_back({&ofFirst, &ofSecond, GetDistances(ofFirst, ofSecond, settings), {}});
}

void CheckedPair::Check(const CheckedObject& first, const CheckedObject& second, const CollisionCheckSettings& settings,
                        Events& events)
{
    Prepare(first, second, settings);
    Findings collisions;
    Findings nearMisses;
    for (Watch& watch : m_watches)
    {
        // The greatest distance covers the smaller ones too, so one question is enough to find any
        // near miss.
        const collision::PairQuestion question = {
            settings.depths, watch.distances.empty() ? 0 : watch.distances[0], m_isSwept};
        const collision::PairAnswer answer = watch.memory.Ask(
            watch.first->body->GetTree(), first.GetWay(), watch.second->body->GetTree(), second.GetWay(), question);
        if (answer.isColliding)
            collisions.push_back({&watch, answer.exceededDepths, 0});
        if (answer.isNear)
            nearMisses.push_back({&watch, 0, FindUndercutDistance(watch, first.GetWay(), second.GetWay(), question)});
    }
    // Report picks the worst from one of the lists, which needs at least one finding.
    if (!collisions.empty() || !nearMisses.empty())
        Report(collisions, nearMisses, settings, events);
}

/// Of several distances the smallest counts.
double CheckedPair::FindUndercutDistance(const Watch& watch, const collision::Way& firstWay,
                                         const collision::Way& secondWay, const collision::PairQuestion& question)
{
    // Check has already found the pair near at the greatest distance, so that one needs no
    // question. There must be at least one.
    double undercut = watch.distances[0];
    // With distances 5, 2 and 1 and a gap of 1.5, the pair is near at 2 but not at 1, which gives
    // 2.
    for (std::size_t i = 1; i < watch.distances.size(); ++i)
    {
        collision::PairQuestion nearer = question;
        nearer.nearDistance = watch.distances[i];
        // A new PairWatch each time, so that questions with other distances leave the memory of
        // the watch alone.
        if (!collision::PairWatch()
                 .Ask(watch.first->body->GetTree(), firstWay, watch.second->body->GetTree(), secondWay, nearer)
                 .isNear)
            break;
        undercut = watch.distances[i];
    }
    return undercut;
}

void CheckedPair::Report(const Findings& collisions, const Findings& nearMisses, const CollisionCheckSettings& settings,
                         Events& events) const
{
    // The ids have to be set before the event goes into the list, which holds pointers to const.
    const auto add = [&](const Finding& finding, auto event)
    {
        if (settings.withComponentDetails)
        {
            event->SetFirstObjectCollidingComponentId(finding.watch->first->id);
            event->SetSecondObjectCollidingComponentId(finding.watch->second->id);
        }
        events.push_back(std::move(event));
    };
    const auto addCollision = [&](const Finding& finding)
    {
        // Counts the depths passed, so it is at least 1 for a collision. With depths 0, 1 and 3
        // and a count of 2, the event gets 1 as its depth and 3 as the next; with a count of 3 it
        // gets 3, and 0 because none follows.
        const std::size_t exceeded = finding.exceededDepths;
        const double nextDepth = exceeded < settings.depths.size() ? settings.depths[exceeded] : 0;
        add(finding,
            std::make_unique<vxRovCollisionEvent>(m_first, m_second, settings.depths[exceeded - 1], nextDepth));
    };
    const auto addNearMiss = [&](const Finding& finding)
    { add(finding, std::make_unique<vxRovProximityEvent>(m_first, m_second, finding.undercutDistance)); };

    // With details each colliding pair of components has its own event, and near misses count only
    // if nothing collides. Without them there is a single event: the collision with the most
    // depths passed, or else the near miss with the smallest distance.
    if (settings.withComponentDetails)
    {
        std::ranges::for_each(collisions, addCollision);
        if (collisions.empty())
            std::ranges::for_each(nearMisses, addNearMiss);
    }
    else if (!collisions.empty()) // the worst stands for all
        addCollision(*std::ranges::max_element(collisions, {}, &Finding::exceededDepths));
    else
        addNearMiss(*std::ranges::min_element(nearMisses, {}, &Finding::undercutDistance));
}
