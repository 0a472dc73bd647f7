/*
 * Works out where the machine's objects stood between two checks and tells the collision plugin
 * piece by piece. A flat list holds each carrier before what it carries, so one pass from the
 * front places everything. Move and Visit list the objects, find stretched wires, derive a number
 * of steps from how far the axes went, then place and tell the links step by step. The remembered
 * axis values and matrices are the start of the next way: Jump, Move and Visit renew them at their
 * end, GoBack leaves them.
 */
#include <rovan/shell/collision/MachineWay.h>

#include <rovan/kinematics/wires.h>
#include <rovan/machine/model/mkdWireEDMHead.h>

#include <cadcam/values/matrices.h>

#include <misc/core/units.h>
#include <misc/numbers/angles.h>

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

namespace shell
{
namespace
{

// More of them would freeze the host. No machine has such ways, but a typing mistake has.
constexpr double MostPieces = 36'000; // a hundred turns, of which a warning tells
constexpr double MostPlaces = 100'000;

} // namespace

// An axis that computes its motion from its value counts as identity here, so IsRebuilt doesn't
// take a mere move of an axis for a rebuilt machine.
const MachineWay::Matrix& MachineWay::GetOwnMatrix(const Link& link) noexcept
{
    static constexpr Matrix Identity;
    if (link.geometry != nullptr)
        return link.geometry->GetGeometryTransform();
    const bool isPlaced = link.transform != nullptr && (link.axis == nullptr || link.axis->HasGivenMatrix());
    return isPlaced ? link.transform->GetCurrentMatrix() : Identity;
}

// Axis values outlive the list, by name, so that ListObjects still knows where the next way
// starts. A second call finds no links and leaves the saved values alone. Told places are lost, so
// everything is put anew.
void MachineWay::ForgetObjects()
{
    for (const Link& link : m_links)
        if (link.axis != nullptr)
            m_axisValues[link.name] = link.axisValue;
    m_links.clear();
}

void MachineWay::AddObject(const rovan::mkdKinematicObject& object, const rovan::mkdKinematicObject* parent)
{
    if (m_links.empty())
        return;
    const auto carrier = std::ranges::find(m_links, parent, &Link::object);
    // A full vector would reallocate and leave carrier pointers dangling, and an unknown parent
    // gives no carrier to point to. Both end in a new listing.
    if (m_links.size() == m_links.capacity() || (parent != nullptr && carrier == m_links.end()))
        return ForgetObjects(); // links point to each other
    AddLink(object, parent != nullptr ? &*carrier : nullptr);
}

/// @returns whether the list is new
bool MachineWay::ListObjects()
{
    if (!m_links.empty())
        return false;
    const auto objects = m_processor.GetObjectsTopDown();
    std::map<const rovan::mkdKinematicObject*, const Link*> known;
    // With 40 objects, AddObject can append at least 40 more before everything is listed again.
    // The addresses in known stay valid for the same reason.
    m_links.reserve(2 * objects.size()); // others may come
    for (const auto& [object, parent] : objects)
    {
        AddLink(*object, parent ? known.at(parent.Get()) : nullptr);
        known.emplace(object.Get(), &m_links.back());
    }
    m_axisValues.clear();
    return true;
}

void MachineWay::AddLink(const rovan::mkdKinematicObject& object, const Link* carrier)
{
    Link& link = m_links.emplace_back();
    link.name = object.GetName();
    link.object = &object;
    link.transform = dynamic_cast<const rovan::mkdCoordinateTransform*>(&object);
    link.axis = dynamic_cast<const rovan::mkdAxis*>(&object);
    link.geometry = dynamic_cast<const rovan::mkdGeometry*>(&object);
    link.carrier = carrier;
    // Asked once and kept, so a change of pairs takes effect when the objects are listed again.
    link.isChecked = m_plugin.IsObjectRegistered(link.name);
    if (link.axis != nullptr)
    {
        // A saved value wins over the present one, or the way since the last call would be lost.
        // An axis without one starts where it stands.
        const auto value = m_axisValues.find(link.name);
        link.axisValue = value != m_axisValues.end() ? value->second : link.axis->GetValue();
    }
}

/// Whether anything but the values of axes has changed.
bool MachineWay::IsRebuilt() const noexcept
{
    return std::ranges::any_of(m_links, [](const Link& link) { return GetOwnMatrix(link) != link.ownMatrix; });
}

/// When a single axis turns more than once, one turn is like the other.
/// @returns whether the way begins elsewhere now
bool MachineWay::LeaveOutTurns()
{
    constexpr double FullTurn = 360;
    Link* moving = nullptr;
    // The exchange returns the axis found before, so a second moving axis ends the search: with
    // two, one turn needn't be like the other.
    for (Link& link : m_links)
        if (link.axis != nullptr && link.axis->GetValue() != link.axisValue && std::exchange(moving, &link) != nullptr)
            return false;
    if (moving == nullptr || moving->axis->GetType() != rovan::mkdObjectType::RotationalAxis)
        return false;
    const double turn = moving->axis->GetValue() - moving->axisValue;
    if (std::abs(turn) <= FullTurn)
        return false;
    // The end stays and the start moves: 0 to 1080 degrees becomes 720 to 1080, and 0 to -800
    // becomes -440 to -800.
    moving->axisValue = moving->axis->GetValue() - std::copysign(FullTurn, turn);
    return true;
}

/// So many that no axis turns by more than a degree in one, and that slides don't go far meanwhile: each piece is only
/// known but for its angle times its length. Slides that follow an arc stay near it. Also finds out what moves.
std::size_t MachineWay::CountPieces(const AxesOnTheWay& findAxes)
{
    const AxisValues halfway = findAxes ? findAxes(0.5) : AxisValues();
    double longestTurn = 0;
    double longestSlide = 0;
    double bend = 0; // by how much slides miss the middle when they go evenly
    for (Link& link : m_links)
    {
        // The carrier's flag is already settled, as it comes earlier in the list.
        link.moves = findAxes || !m_wires.empty() ||
                     (link.carrier != nullptr && link.carrier->moves); // slides may come back to their start
        const auto given = std::ranges::find(halfway, link.name, &AxisValues::value_type::first);
        const bool isSlide = link.axis != nullptr && link.axis->GetType() != rovan::mkdObjectType::RotationalAxis;
        // Stands before the test for equal values, because a full circle ends where it began. With
        // a radius of 50 mm, a slide that starts at one end of its travel is 100 mm off halfway,
        // and that is the bend.
        if (isSlide && given != halfway.end())
            bend = std::hypot(bend, given->second - (link.axisValue + link.axis->GetValue()) / 2);
        if (link.axis == nullptr || link.axis->GetValue() == link.axisValue)
            continue;
        link.moves = true;
        if (isSlide)
        {
            longestSlide = std::max(longestSlide, std::abs(link.axis->GetValue() - link.axisValue));
            continue;
        }
        // Twice the way to the middle also gives the direction: from 10 to 350 degrees with 0
        // halfway is a turn of 20, not 340.
        const double turn = given != halfway.end() ? 2 * (given->second - link.axisValue) // rotary axes go evenly
                                                   : link.axis->GetValue() - link.axisValue;
        longestTurn = std::max(longestTurn, std::abs(turn));
    }
    constexpr double MostDoubt = 0.01; // in mm; see docs/collisions.md
    const double doubt = m_links.empty() ? MostDoubt
                                         : MostDoubt * measures::GetScaleFactor(measures::vxUnitsFactory::Metric,
                                                                                m_links.front().object->GetUnits());
    // One of n pieces is off by about angle times length / (8 n²), solved here for n. A quarter
    // turn with a slide of 1000 mm gives 140.1, so 141 pieces instead of 90.
    const double ofSlides = std::sqrt(longestTurn / misc::DegreesPerRadian * longestSlide / 8 / doubt);
    // For the circle with a bend of 100 mm this gives 157.08, so 158 pieces, each within 0.01 mm
    // of its chord.
    const double ofArc = std::numbers::pi / 2 * std::sqrt(bend / doubt); // enough for a full circle
    return static_cast<std::size_t>(std::ceil(std::min(std::max({1.0, longestTurn, ofSlides, ofArc}), MostPieces)));
}

/// Those of the tools that are held now.
void MachineWay::FindWires()
{
    // Wires point into m_links, so this has to follow ListObjects whenever wires are going to be
    // used.
    m_wires.clear();
    if (!m_processor.HasWireTool())
        return;
    const auto find = [this](const rovan::mkdKinematicObject* object)
    {
        const auto found = std::ranges::find(m_links, object, &Link::object);
        return found != m_links.end() ? &*found : nullptr;
    };
    const rovan::vxNameMap& names = m_processor.GetObjectMap();
    for (const Link& link : m_links)
    {
        const auto* const head = dynamic_cast<const rovan::mkdWireEDMHead*>(link.object);
        if (head == nullptr)
            continue;
        const auto otherHead = names.find(head->GetAssociatedHeadName());
        const auto* const tool = rovan::FindToolOfHead(*names.at(link.name).position);
        if (otherHead == names.end() || tool == nullptr ||
            !rovan::IsStretched(static_cast<const rovan::mkdHeldTool&>(*tool->GetValue())))
            continue;
        const Wire wire{
            find(tool->GetParent()->GetValue().Get()), &link, find(otherHead->second.position->GetValue().Get())};
        if (wire.carrier != nullptr && wire.otherHead != nullptr)
            m_wires.push_back(wire);
    }
}

/// To be called when everything stands as its own carrier has it.
void MachineWay::AimWire(const Wire& wire)
{
    auto direction = wire.otherHead->place.GetTranslation() - wire.head->place.GetTranslation();
    // Heads at the same spot give no direction to turn to.
    if (direction == decltype(direction)())
        return;
    Link& carrier = *wire.carrier;
    // What lies between the carrier's place and its child place is kept, so that its place can be
    // worked back from the turned child place.
    const Matrix own = Matrix::Multiply(carrier.place.GetInverse(), carrier.childPlace);
    direction.Transform(carrier.childPlace.GetRotation().GetInverse());
    carrier.childPlace =
        Matrix::Multiply(carrier.childPlace, cadcam::RotationMatrixBetweenVectors<float>({0, 0, 1}, direction));
    carrier.place = Matrix::Multiply(carrier.childPlace, own.GetInverse());

    std::set<const Link*> turned{&carrier};
    // One pass reaches everything below the carrier, since a link joins the set before its
    // children are looked at.
    for (Link& link : m_links)
        if (turned.contains(link.carrier))
        {
            // Has to be taken before PlaceOnCarrier overwrites the place.
            const Matrix ownMotion = Matrix::Multiply(link.place.GetInverse(), link.childPlace);
            PlaceOnCarrier(link);
            link.childPlace = Matrix::Multiply(link.place, ownMotion);
            turned.insert(&link);
        }
}

void MachineWay::PlaceOnCarrier(Link& link)
{
    // Geometry is moved by its own matrix. Others stand at the carrier's child place, and their
    // matrix goes into their own child place in PlaceLinks.
    if (link.geometry == nullptr || GetOwnMatrix(link) == Matrix())
        link.place = link.carrier->childPlace;
    else
        link.place = Matrix::Multiply(link.carrier->childPlace, GetOwnMatrix(link));
}

void MachineWay::PlaceLinks(double share, const AxisValues& given)
{
    const auto getValue = [&](const Link& link)
    {
        // A settled axis has its end value at every share, even 0. Otherwise a given value goes
        // first, then the even way: from 10 to 30 at a share of 0.25 is 15.
        if (m_settled.contains(link.name))
            return static_cast<float>(link.axis->GetValue());
        const auto found = std::ranges::find(given, link.name, &AxisValues::value_type::first);
        return found != given.end()
                   ? found->second
                   : static_cast<float>(link.axisValue + (link.axis->GetValue() - link.axisValue) * share);
    };
    for (Link& link : m_links)
    {
        // Links that don't move keep their place from share 0, so that call must come first unless
        // all are marked as moving.
        if (share != 0 && !link.moves)
            continue;
        if (link.carrier != nullptr)
            PlaceOnCarrier(link);
        else if (std::ranges::find(m_wires, &link, &Wire::carrier) != m_wires.end())
            link.place = {}; // as before it was turned
        else
            link.place = link.object->GetTransform();
        if (link.transform != nullptr)
            link.childPlace = Matrix::MultiplyAffine(link.place,
                                                     link.axis != nullptr && !link.axis->HasGivenMatrix()
                                                         ? link.axis->ComputeMotionMatrix(getValue(link))
                                                         : GetOwnMatrix(link));
    }
    // Comes last, since aiming needs the final places of both heads.
    for (const Wire& wire : m_wires)
        AimWire(wire);
}

void MachineWay::Put(Link& link, const Matrix& place)
{
    // Tells a place without a way to it.
    if (!link.isChecked || (link.isTold && link.toldPlace == place))
        return;
    m_plugin.ObjectChanged(link.name, place);
    link.toldPlace = place;
    link.isTold = true;
}

void MachineWay::Tell(Link& link, const Matrix& place)
{
    // An unchecked link is never marked as told, so it ends in Put, which drops it.
    if (!link.isTold)
        Put(link, place);
    else if (link.toldPlace != place)
    {
        m_plugin.ObjectChanged(link.name, link.toldPlace, place);
        link.toldPlace = place;
    }
}

void MachineWay::RememberAxes()
{
    // Settling holds for one way.
    m_settled.clear();
    for (Link& link : m_links)
    {
        if (link.axis != nullptr)
            link.axisValue = link.axis->GetValue();
        link.ownMatrix = GetOwnMatrix(link);
    }
}

void MachineWay::Jump()
{
    static_cast<void>(ListObjects());
    for (Link& link : m_links)
        Put(link, link.object->GetTransform());
    RememberAxes();
}

void MachineWay::GoBack()
{
    static_cast<void>(ListObjects());
    FindWires();
    // The axis values aren't remembered afterwards, so the next Move or Visit still starts here.
    PlaceLinks(0, {});
    for (Link& link : m_links)
        Put(link, link.place);
}

bool MachineWay::StandAlike(const misc::vxstring& first, const misc::vxstring& second) const
{
    const auto a = std::ranges::find(m_links, first, &Link::name);
    const auto b = std::ranges::find(m_links, second, &Link::name);
    if (a == m_links.end() || b == m_links.end())
        return false;
    // Compares the second object as seen from the first, so two that ride on the same slide stand
    // alike however far it went. Needs the told places to be those of the start, as GoBack leaves
    // them.
    const Matrix before = Matrix::Multiply(a->toldPlace.GetInverse(), b->toldPlace);
    const Matrix now = Matrix::Multiply(a->object->GetTransform().GetInverse(), b->object->GetTransform());
    constexpr float Rounding = 1e-3F;
    for (std::size_t row = 0; row < 3; ++row)
        for (std::size_t column = 0; column < 4; ++column)
            if (std::abs(before(row, column) - now(row, column)) > Rounding)
                return false;
    return true;
}

void MachineWay::Visit(const vxRovanCollisionDetectionParameters::InterpolatedCheckingParameters& parameters,
                       const std::function<void()>& look)
{
    static_cast<void>(ListObjects());
    FindWires();
    double count = 1;
    for (Link& link : m_links)
    {
        // No call with share 0 comes before, so everything must be placed at each step.
        link.moves = true;
        if (link.axis != nullptr)
            count = std::max(count,
                             std::abs(link.axis->GetValue() - link.axisValue) /
                                 (link.axis->GetType() == rovan::mkdObjectType::RotationalAxis
                                      ? parameters.GetMaxAngleChange()
                                      : parameters.GetMaxDistance()));
    }
    count = std::ceil(std::min(count, MostPlaces));
    // A slide that went 50 with 4 allowed asks for 12.5, a rotary axis that went 90 with 5 allowed
    // for 18: look is called 17 times, and Jump makes the last step.
    for (double place = 1; place < count; ++place)
    {
        PlaceLinks(place / count, {});
        for (Link& link : m_links)
            Put(link, link.place);
        look();
    }
    Jump();
}

void MachineWay::Move(const AxesOnTheWay& findAxes)
{
    // In these cases the places last told aren't where this way begins. Listing goes first, as
    // IsRebuilt needs the links.
    bool beginsElsewhere = ListObjects() || IsRebuilt() || !m_settled.empty();
    FindWires();
    // Has to precede CountPieces, which would count the turns left out. With findAxes, shares
    // refer to the whole way, so nothing may be cut.
    if (!findAxes && LeaveOutTurns())
        beginsElsewhere = true;
    const std::size_t pieces = CountPieces(findAxes);
    // A single piece from the places last told needs no worked-out places.
    if (beginsElsewhere || pieces > 1)
        PlaceLinks(0, {});
    if (beginsElsewhere)
        for (Link& link : m_links)
            Put(link, link.place);
    for (std::size_t piece = 1; piece < pieces; ++piece)
    {
        const double share = static_cast<double>(piece) / static_cast<double>(pieces);
        PlaceLinks(share, findAxes ? findAxes(share) : AxisValues());
        for (Link& link : m_links)
            if (link.moves)
                Tell(link, link.place);
        // Called between pieces, so one time less than there are pieces; the last is completed
        // below.
        m_plugin.BeginNextPiece();
    }
    // The last piece ends at the machine's real transforms, so rounding on the way doesn't carry
    // over into the next move.
    for (Link& link : m_links)
        Tell(link, link.object->GetTransform());
    RememberAxes();
}

} // namespace shell
