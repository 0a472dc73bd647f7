/*
 * Searches for the position at which closing jaws first touch something. FindStop divides the way
 * into steps, fills a collision checker with the jaws and their possible counterparts, and then
 * moves a private copy of the machine, first in long stretches and then step by step. Touches does
 * each trial: it sets the axes, passes the new transforms to the checker and leaves the touching
 * pairs in the shared Contacts object. FindStop and IgnoreSeats read these pairs, so they must do
 * so before the next trial.
 */
#include <rovan/shell/material/vxRovanClampingPositionCalculator.h>

#include <rovan/machine/model/mkdPolygonalGeometry.h>
#include <rovan/machine/query/kinds.h>
#include <rovan/machine/query/walks.h>
#include <rovan/shell/motion/poselike.h>
#include <rovan/verification/StockCutting.h>

#include <algorithm>
#include <cmath>

namespace rovan
{
namespace
{

/// How many steps are gone at once until there is a contact.
constexpr std::size_t Stretch = 25;

// The name must be in the map, as at() doesn't look for a substitute.
bool IsPart(const vxNameMap& objects, const misc::vxstring& name)
{
    const mkdObjectType type = objects.at(name).type;
    return type == mkdObjectType::WorkPiece || type == mkdObjectType::StockGeometry;
}

/// All that has a shape and can be in the way.
std::vector<misc::vxstring> FindObstacles(const vxNameMap& objects)
{
    std::vector<misc::vxstring> obstacles;
    for (const auto& [name, entry] : objects)
        if (vxRovanMachDefHelper::SolidKinds.Contains(entry.type))
            if (const auto part = misc::DynamicPointerCast<const mkdPolygonalGeometry>(entry.position->GetValue());
                part && part->GetMesh() && part->GetMesh()->GetNumberOfTriangles() > 0)
                obstacles.push_back(name);
    return obstacles;
}

} // namespace

class vxRovanClampingPositionCalculator::Contacts final : public vxRovCollisionCheckerNotificationHandler
{
public:
    void OnCollisionEvent(const vxRovCollisionEvent& event, const std::uint32_t& /*depthLevel*/) override
    {
        pairs.emplace_back(event.GetFirstObjectId(), event.GetSecondObjectId());
    }

    std::vector<std::pair<misc::vxstring, misc::vxstring>> pairs; ///< a jaw, and what it touches
};

vxRovanClampingPositionCalculator::vxRovanClampingPositionCalculator(const shell::Core& core,
                                                                     const vxRovanOperationMeshKeeper& meshes,
                                                                     const Operation& operation)
    : m_core(core), m_meshes(meshes), m_machine(core.machine.GetMachineDefinition(), nullptr)
{
    // The copy has to stand like the machine before any trial, because Touches sets only the axes
    // of the operation.
    PoseLike(core.processor, m_machine);
    // The order matters: Touches passes these names along with the values of a move, and
    // JawAxis::index points into the same sequence.
    for (const auto& name : operation.axisNames.GetList())
        m_axisNames.push_back(*name);
}

std::optional<vxRovanClampingPositionCalculator::Stop> vxRovanClampingPositionCalculator::FindStop(const Jaws& jaws,
                                                                                                   const Move& move)
{
    // The order of the next steps is fixed: the checker must exist before the first trial, and
    // seats can be ignored only after a trial at the start has found them. If the parts are named,
    // nothing is ignored, so a named part that is touched at the start stops the jaws at 0.
    const std::size_t steps = CountSteps(jaws);
    if (steps < 2)
        return std::nullopt;
    SetUpChecker(jaws);
    if (jaws.parts.empty() && Touches(jaws, move, 0))
        IgnoreSeats();

    // With 100 steps, step 30 is the way 0.3, and the last one tried, step 101, is 1.01, just
    // beyond the target.
    const auto getWay = [steps](std::size_t step) { return static_cast<float>(step) / static_cast<float>(steps); };
    for (std::size_t step = FindStretchBeforeContact(jaws, move, steps); step <= steps + 1; ++step)
    {
        if (!Touches(jaws, move, getWay(step)))
            continue;
        // The jaws stop one step before the contact: touching at step 30 of 100 gives 0.29.
        Stop stop{step == 0 ? 0 : getWay(step - 1), {}}; // who touches from the start on stays there
        // Several jaws may touch the same part, which is to be listed once.
        for (const auto& [jaw, part] : m_contacts->pairs)
            if (std::ranges::find(stop.touched, part) == stop.touched.end())
                stop.touched.push_back(part);
        return stop;
    }
    return std::nullopt;
}

// The axis with the longest way sets the number, and the others share it with shorter steps. A way
// of 10 at a tolerance of 0.01 gives 1000 steps. Above 10,000 the number is capped, and steps
// become longer than the tolerance. Without any movement it is 0, which FindStop takes as no way
// to go.
std::size_t vxRovanClampingPositionCalculator::CountSteps(const Jaws& jaws) const
{
    constexpr double Most = 10'000;
    double longest = 0;
    for (const JawAxis& axis : jaws.axes)
        longest = std::max(longest, std::abs(double(axis.target) - double(axis.start)));
    const double step = m_core.GetTargetTolerance() * m_core.GetLengthFactor();
    return longest > 0 ? static_cast<std::size_t>(std::min(longest / step, Most)) : 0;
}

/// @returns the step from which to go on by single ones
std::size_t vxRovanClampingPositionCalculator::FindStretchBeforeContact(const Jaws& jaws, const Move& move,
                                                                        std::size_t steps)
{
    if (steps <= Stretch)
        return 0;
    // A stretch may be a little longer than 25 steps. With 110 steps there are 4 stretches of
    // 27.5; if the third one touches, at 0.75, this returns step 50, which lies before the last
    // free trial at 0.5, or step 55. Rounding down thus never starts the single steps behind that
    // trial. Without a contact it returns the last step, so FindStop still tries the target and
    // the step beyond.
    const std::size_t stretches = steps / Stretch;
    for (std::size_t stretch = 1; stretch <= stretches; ++stretch)
        if (Touches(jaws, move, static_cast<float>(stretch) / static_cast<float>(stretches)))
            return Stretch * (stretch - 1);
    return steps;
}

// Everything is built anew for each search, so no objects or ignored pairs remain from other jaws.
void vxRovanClampingPositionCalculator::SetUpChecker(const Jaws& jaws)
{
    m_checked.clear();
    m_contacts = misc::MakeAutoPointer<Contacts>();
    m_checker = std::make_unique<vxRovCollisionChecker>(0.0, std::set<double>(), 0.0, true, u"jaws");
    m_checker->RegisterNotificationHandler(m_contacts, true);
    const vxRovanMachDef& machine = *m_core.machine.GetMachineDefinition();
    const Names closing = vxRovanMachDefHelper::ExpandNames(machine, jaws.names);
    const Names parts = jaws.parts.empty() ? FindObstacles(m_machine.GetObjectMap())
                                           : vxRovanMachDefHelper::ExpandNames(machine, jaws.parts);
    for (const misc::vxstring& part : parts)
    {
        // When the jaws may meet anything, they are among the obstacles themselves and must not be
        // checked against each other.
        if (std::ranges::find(closing, part) != closing.end() ||
            !vxRovanMachDefHelper::SolidKinds.Contains(m_machine.GetObjectMap().at(part).type))
            continue;
        AddObject(part);
        for (const misc::vxstring& jaw : closing)
        {
            AddObject(jaw);
            m_checker->AddCollisionPair(jaw, part);
        }
    }
}

/// Jaws close on a part that stands, and on a stock as far as that is left.
void vxRovanClampingPositionCalculator::AddObject(const misc::vxstring& name)
{
    // Jaws come here once for each part, and must be added only once.
    if (m_checker->IsObjectAdded(name))
        return;
    vxRovCollisionChecker::Mesh mesh;
    // A stock under verification comes first, so jaws close on what is left after cutting. For
    // other parts the standing mesh is needed: while the part turns, its own mesh is the swept
    // one, and jaws would stop at the circle of its corners.
    if (const VerifiedStock* const stock =
            m_core.verification != nullptr ? m_core.verification->FindStock(name) : nullptr)
        mesh = stock->GetMesh();
    else if (const auto part = misc::DynamicPointerCast<const mkdPolygonalGeometry>(
                 m_core.processor.GetObjectMap().at(name).position->GetValue()))
        mesh = m_meshes.GetStandingMesh(*part);
    m_checker->AddObject(name, mesh);
    m_checked.push_back(name);
}

/// Jaws slide on parts of the machine, which they touch all the time.
void vxRovanClampingPositionCalculator::IgnoreSeats()
{
    // Contacts with a workpiece or a stock stay in the check. Jaws that already hold one therefore
    // stop at 0.
    for (const auto& [jaw, part] : m_contacts->pairs)
        if (!IsPart(m_machine.GetObjectMap(), part))
            m_checker->RemoveCollisionPair(jaw, part);
}

bool vxRovanClampingPositionCalculator::Touches(const Jaws& jaws, const Move& move, float way)
{
    std::vector<float> values(move.GetAxisValues().begin(), move.GetAxisValues().end());
    // std::lerp gives exactly the start at 0 and the target at 1, and goes on beyond 1: from 10 to
    // 20, the way 1.01 gives 20.1.
    for (const JawAxis& axis : jaws.axes)
        values[axis.index] = std::lerp(axis.start, axis.target, way);
    m_machine.ApplyAllAxesValues(m_axisNames, values, true);
    // The checker keeps its own transforms, so each object must be passed on after the axes have
    // moved and before the check.
    for (const misc::vxstring& name : m_checked)
        m_checker->ObjectChanged(name, m_machine.GetObjectTransform(name));
    // The handler only appends. Without this, pairs from earlier trials would count as touched
    // here.
    m_contacts->pairs.clear();
    return m_checker->CheckCollision(false);
}

} // namespace rovan
