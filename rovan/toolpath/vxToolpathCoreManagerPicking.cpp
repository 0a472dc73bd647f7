/*
 * Turns a line of sight that a user points with into lines of the drawn toolpaths or into a move
 * of the programme. PickToolpathPoint is the entry for picking a move: it keeps the simulation
 * alive, holds back rendering, lets FindPickedMove search and then sends the scene to the move.
 * Both searches walk the same list from GetShown and see only the range that is displayed. Move 0
 * stands for no hit throughout.
 */
#include <rovan/control/vxRovanAutomaticRenderingGuard.h>
#include <rovan/control/vxRovanFacadeLink.h>
#include <rovan/kinematics/vxMachineKinematicsProcessor.h>
#include <rovan/messages/vxRovanResource.h>
#include <rovan/toolpath/drawing/vxTpDrawChain.h>
#include <rovan/toolpath/moveplaces.h>
#include <rovan/toolpath/picktoolpath.h>
#include <rovan/toolpath/settings/vxRovanToolpathExceptionHandler.h>
#include <rovan/toolpath/vxToolpathCoreManager.h>

#include <algorithm>
#include <cmath>
#include <limits>

// What users point at.

namespace tpgraphic
{

namespace
{

/// Into the coordinates of a toolpath. Single precision loses more where the machine is large.
PickedLine TakeToToolpath(const rovan::mkdKinematicObject::Matrix& place, const PickedLine::Point& first,
                          const PickedLine::Point& second)
{
    // The tolerance grows with the largest coordinate of either point: at 5000 it becomes at least
    // 0.005. It never falls below the value that PickedLine starts with.
    constexpr float Rounding = 1e-6F;
    PickedLine line{first, second};
    for (const float coordinate : {first.x, first.y, first.z, second.x, second.y, second.z})
        line.tolerance = std::max(line.tolerance, Rounding * std::abs(coordinate));
    // The tolerance is taken before this step, since the rounding belongs to the large machine
    // coordinates and not to the smaller ones that may come out here.
    const rovan::mkdKinematicObject::Matrix back = place.GetInverse();
    line.start.Transform(back);
    line.end.Transform(back);
    return line;
}

} // namespace

vxToolpathCoreManager::PickedLines vxToolpathCoreManager::GetPickedLines(const rovan::mkdKinematicObject& object) const
{
    PickedLines lines;
    // One object can carry several toolpaths, so the lines of each are appended. An object without
    // a toolpath gives an empty list.
    for (const Shown& toolpath : GetShown())
        if (toolpath.target == object.GetName())
            std::ranges::move(tpgraphic::GetPickedLines(*toolpath.graphic,
                                                        toolpath.drawChain.GetDisplayedRange(toolpath.situation),
                                                        m_settings),
                              std::back_inserter(lines));
    return lines;
}

/// The number of the move; 0 for none.
std::uint32_t vxToolpathCoreManager::FindPickedMove(const Point& first, const Point& second)
{
    // The exception ends as a warning in PickToolpathPoint.
    if (!IsInNoneMode() && (m_programme == nullptr || m_programme->Empty()))
        throw vxRovanToolpathExceptionHandler(0, u"Dynamic toolpath not available in simulation unloaded state");
    // This has to come before the loop, which passes over host toolpaths that are not matched.
    if (IsInNoneMode())
        MatchHostToolpath();
    for (const Shown& toolpath : GetShown())
    {
        // Without a target there is no object whose transform could take the line into the
        // toolpath's coordinates.
        if (toolpath.target.empty() || (toolpath.hostToolpath != nullptr && !toolpath.hostToolpath->IsMatched()))
            continue;
        const auto& place = m_simulation->GetKinematicsProcessor().GetObjectTransform(toolpath.target);
        const auto point = FindPickedPoint(*toolpath.graphic,
                                           toolpath.drawChain.GetDisplayedRange(toolpath.situation),
                                           TakeToToolpath(place, first, second));
        // The first toolpath that is hit wins, in the order of GetShown, even if a later one lies
        // nearer to the eye. A place in a host toolpath is first translated into one of the
        // programme, and only that gives the number of the move.
        if (point)
            return GetMoveAtPlace(*m_programme,
                                  toolpath.hostToolpath != nullptr ? toolpath.hostToolpath->GetMoveAtPlace(*point)
                                                                   : *point);
    }
    return 0;
}

bool vxToolpathCoreManager::PickToolpathPoint(const Point& first, const Point& second)
{
    // A first point with all three coordinates at the lowest float means that nothing was pointed
    // at.
    constexpr float Lowest = std::numeric_limits<float>::lowest();
    if (m_simulation == nullptr || first == Point{Lowest, Lowest, Lowest} || !m_scene->AreToolpathsShown())
        return false;
    const auto simulation = m_simulation->GetFacadeLink().Hold(); // which has this object, and handlers may end it
    try
    {
        // Declared after the hold, so that it is destroyed first and still has its simulation
        // then.
        const vxRovanAutomaticRenderingGuard changesWait(*m_simulation, true);
        const std::uint32_t move = FindPickedMove(first, second);
        // After a miss the scene stays at its current move.
        if (move != 0)
            m_scene->GoToMove(move);
        return move != 0;
    }
    catch (const misc::vxException& error)
    {
        // Exceptions from the search or from going to the move are shown as warnings, and the
        // caller gets false as for a miss.
        rovan::Messages::DisplayWarning(error.GetMessageWithHistory());
    }
    catch (const std::exception& error)
    {
        rovan::Messages::DisplayWarning(error.what());
    }
    catch (...)
    {
        rovan::Messages::DisplayWarning(u"Unknown exception during picking toolpath point");
    }
    return false;
}

} // namespace tpgraphic
