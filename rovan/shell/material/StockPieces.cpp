/*
 * Moves what is left of a stock from one holder to another at a change of operation, and cuts off
 * the pieces that are let go. A handover first checks whether it may happen, then cuts the
 * verified stock at the end facing the receiver, shifts the workpieces and shows both stocks anew.
 * What remains of a giver is kept as a box, which later handovers prefer to the stock's own box.
 * New places go into the tables of transforms from the current operation on, so that operation has
 * to be set before a handover begins.
 */
#include <rovan/shell/material/StockPieces.h>

#include <rovan/control/modes/vxRovanSimulationController.h>
#include <rovan/machine/query/carriers.h>
#include <rovan/machine/query/names.h>
#include <rovan/machine/query/walks.h>
#include <rovan/messages/vxRovanResource.h>
#include <rovan/messages/warningkinds.h>
#include <rovan/verification/StockCutting.h>

#include <misc/messages/codes.h>
#include <platform/messagebox.h>

#include <algorithm>
#include <cmath>

namespace shell
{
namespace
{

using rovan::mkdObjectType;
using rovan::mkdPolygonalGeometry;
using rovan::VerifiedStock;
using rovan::vxRovanMachDef;
using Point = VerifiedStock::Point;
using Coordinate = float Point::*;

/// From this state on there is something to hand over.
constexpr std::uint32_t CutState = 2;

// Gives the axis as a pointer to member, so that the same code can read and write the coordinate
// along the stock whichever axis it has.
Coordinate GetAxis(const VerifiedStock& stock)
{
    return cadcam::Axes<Point>[static_cast<std::size_t>(stock.GetAxis())];
}

/// The place on the stock's axis, or rather the nearest one on the stock.
Point FindCut(const VerifiedStock& stock, float place)
{
    // Starts from the stock's centre and swaps only the coordinate along the axis. There may be no
    // material at that point, hence the projection; where it finds nothing, the bare point is
    // used.
    Point point = stock.GetCentre();
    point.*GetAxis(stock) = place;
    return stock.Project(point).value_or(point);
}

/// The middle of the first thing with a shape, from the object down. In the machine's coordinates.
std::optional<Point> FindCentre(const rovan::vxNameMap& objects, const misc::vxstring& name)
{
    const auto found = objects.find(name);
    if (found == objects.end())
        return std::nullopt;
    auto candidates = rovan::vxRovanMachDefHelper::CollectSubtree(*found->second.position);
    // The object itself goes in front, so its own shape wins over anything mounted below it.
    candidates.insert(candidates.begin(), found->second.position->GetValue());
    for (const auto& object : candidates)
        if (const auto part = misc::DynamicPointerCast<const mkdPolygonalGeometry>(object);
            part && part->GetMesh() && part->GetMesh()->GetBoundingBox().IsInitialized())
        {
            // The box is in the part's own coordinates, so its middle is taken first and only then
            // moved into the machine's: corners at -10 and 30 give 10 before the transform.
            const auto& box = part->GetMesh()->GetBoundingBox();
            Point centre = 0.5F * (box.min + box.max);
            centre.Transform(part->GetTransform());
            return centre;
        }
    return std::nullopt;
}

/// Where that middle lies on the axis of the stock, which may be turned round.
std::optional<float> FindPlaceOn(const rovan::vxNameMap& objects, const misc::vxstring& stock, Coordinate axis,
                                 const misc::vxstring& name)
{
    const auto found = objects.find(stock);
    std::optional<Point> centre = FindCentre(objects, name);
    if (found == objects.end() || !centre)
        return std::nullopt;
    // The inverse takes the point from the machine into the stock. For a stock that stands at 100
    // and is turned round, a machine place of 150 becomes -50.
    centre->Transform(found->second.position->GetValue()->GetTransform().GetInverse());
    return (*centre).*axis;
}

/// The chuck that holds a stock says where it comes from: the stock itself still stands as its spindle has gripped the
/// part before. Else the stock.
misc::vxstring FindChuck(const vxRovanMachDef& machine, const misc::vxstring& stock)
{
    const auto spindle = rovan::vxRovanMachDefHelper::GetRevolvingSetAbove(machine, stock);
    const misc::vxstring chuck = spindle
                                     ? rovan::vxRovanMachDefHelper::FindFirstOfKindBelow(
                                           machine.GetNameMap(), spindle->GetName(), mkdObjectType::PolygonalGeometry)
                                     : misc::vxstring();
    return chuck.empty() ? stock : chuck;
}

/// Whether the other stock comes from beyond the upper end of this one rather than the lower one. Where nothing is
/// known of one of them, it does.
bool IsAbove(const vxRovanMachDef& machine, const misc::vxstring& other, const misc::vxstring& stock, Coordinate axis)
{
    const rovan::vxNameMap& objects = machine.GetNameMap();
    // Both chucks are measured along the axis of the same stock, so its direction decides what is
    // up. With its own chuck at -80 and the other at 250 the answer is yes; equal places count as
    // above too.
    const std::optional<float> place = FindPlaceOn(objects, stock, axis, FindChuck(machine, other));
    const std::optional<float> own = FindPlaceOn(objects, stock, axis, FindChuck(machine, stock));
    return !place || !own || *place >= *own;
}

/// What is left of a stock never grows, so a larger one is new.
bool ReachesBeyond(const VerifiedStock::Box& box, const VerifiedStock::Box& other)
{
    // Allows for rounding: against an end at 60, one at 60.0005 is no growth, while one at 60.01
    // is.
    constexpr float Rounding = 1e-3F;
    return box.IsInitialized() &&
           std::ranges::any_of(
               cadcam::Axes<Point>,
               [&](Coordinate axis)
               { return box.min.*axis < other.min.*axis - Rounding || box.max.*axis > other.max.*axis + Rounding; });
}

// Null both for an unknown name and for an object that isn't polygonal geometry, so callers need a
// single test for either.
vxRovanOperationMeshKeeper::Part FindPart(const rovan::vxNameMap& objects, const misc::vxstring& name)
{
    const auto found = objects.find(name);
    return found != objects.end() ? misc::DynamicPointerCast<mkdPolygonalGeometry>(found->second.position->GetValue())
                                  : vxRovanOperationMeshKeeper::Part();
}

} // namespace

// Null while there is no verification, so callers have to test it unless an earlier step has
// proved that the stock exists.
VerifiedStock* StockPieces::FindStock(const misc::vxstring& name) const
{
    return m_core.verification != nullptr ? m_core.verification->FindStock(name) : nullptr;
}

// Prefers the box kept from the last handover, even when the stock has become smaller since. It
// gives way only when the stock now reaches beyond it: with 0 to 60 kept, a stock from 0 to 100
// must be a new one, so its own box counts.
StockPieces::Box StockPieces::GetRemainder(const misc::vxstring& stock) const
{
    const VerifiedStock* const verified = FindStock(stock);
    const Box now = verified != nullptr ? verified->GetBoundingBox() : Box();
    const auto found = m_remainders.find(stock);
    return found != m_remainders.end() && found->second.IsInitialized() && !ReachesBeyond(now, found->second)
               ? found->second
               : now;
}

/// A part that is itself mounted elsewhere brings its stock along as it is.
bool StockPieces::TransferStock(const Part& source, const Part& destination)
{
    if (source.stock == destination.stock)
        return false;
    const Operation& operation = m_core.GetCurrentOperation();
    if (m_operations.contains(operation.index))
        return false;
    // Marked before the checks below, so a handover that is refused isn't tried again in the same
    // operation, and nobody is asked or warned twice.
    m_operations.insert(operation.index);
    const VerifiedStock* const stock = FindStock(source.stock);
    if (m_core.HasTfAxis() && m_clamping.GetMountingRecord().transferCount > 0 &&
        (stock == nullptr || stock->GetState() < CutState))
    {
        // Programme and operation may change while the question is open, so both are compared
        // afterwards. Holding the shared pointer keeps the old programme alive, so that a new one
        // can't turn up at the same address and pass for it.
        const std::shared_ptr<const Programme> programme = m_core.programme;
        AskContinueLooping();
        if (m_core.programme != programme || m_core.position.operation != &operation)
            return false;
    }
    // Looked up again, as the stock found above may be out of date after the question. The order
    // matters: Stays uses the stock without a test, so it may run only once the stock is known to
    // exist.
    if (FindStock(source.stock) == nullptr || !GetRemainder(source.stock).IsInitialized() || Stays(source))
        return false;
    Transfer(source, destination);
    // Comes after the transfer, since a stock that was cut has raised the count by then, and the
    // announcement is made only while it is still zero.
    AnnounceStockKeeping();
    return true;
}

/// Else the next spindle would take along a bar that isn't cut off. One that isn't mounted any more has been let go.
bool StockPieces::Stays(const Part& source) const
{
    const VerifiedStock& stock = *FindStock(source.stock);
    const Coordinate axis = GetAxis(stock);
    const Box box = GetRemainder(source.stock);
    // Each of these alone lets the stock go: a Tf axis, a stock no longer on the machine, a part
    // without further work, or a cut between the two ends of the remainder.
    if (m_core.HasTfAxis() || !m_core.processor.GetObjectMap().contains(source.stock) || !IsNeeded(source) ||
        stock.IsCutBetween(FindCut(stock, box.min.*axis), FindCut(stock, box.max.*axis)))
        return false;
    m_core.dispatcher.NotifyWarningMessage(
        {rovan::VerificationWarning, u"Nothing is cut off from \"" + source.stock + u"\", so it stays where it is."});
    return true;
}

/// Whether tools work on the part from now on, before it gets a stock back.
bool StockPieces::IsNeeded(const Part& part) const
{
    const std::size_t current = m_core.GetCurrentOperation().index;
    const auto takesOver = [&](const vxRovanOperationDefines::Mounting& mounting)
    { return !mounting.stockSource.empty() && StockUnder(mounting.object) == part.stock; };
    const auto isWork = [&](const vxRovanOperationDefines::ToolJob& job)
    { return job.workpieceName == part.workpiece; };
    for (std::size_t index = current; index < m_core.programme->operations->size(); ++index)
    {
        const Operation& operation = *m_core.programme->operations->GetOperationAt(index);
        // The mountings of the current operation belong to the handover under way, so they are no
        // new supply. In later ones the supply is looked at before the jobs: if operation 5 both
        // brings a stock and works on it, the part isn't needed.
        if (index != current && std::ranges::any_of(operation.mountings, takesOver))
            return false;
        if (std::ranges::any_of(operation.toolJobs, isWork))
            return true;
    }
    return false;
}

void StockPieces::Transfer(const Part& source, const Part& destination)
{
    const rovan::vxNameMap& objects = m_core.processor.GetObjectMap();
    VerifiedStock* const from = FindStock(source.stock);
    VerifiedStock* const to = FindStock(destination.stock);
    if (!FindPart(objects, destination.stock) || to == nullptr)
        misc::ThrowNullAccess();
    // Read before the cut, which may change the state. A stock that goes over uncut doesn't raise
    // the count below.
    const bool wasCut = from->GetState() >= CutState;
    const Coordinate axis = GetAxis(*from);
    const bool isAbove = IsAbove(*m_core.machine.GetMachineDefinition(), destination.stock, source.stock, axis);
    const Box before = GetRemainder(source.stock);
    // The cut is at the end of the remainder that faces the receiver: with 0 to 100 left, at 100
    // when the receiver is above and at 0 when it is below.
    const Point cut = FindCut(*from, isAbove ? before.max.*axis : before.min.*axis);
    from->CutAndTransfer({&cut, 1}, *to);
    const Box after = from->GetBoundingBox();
    // When nothing is left this box isn't initialised, and GetRemainder then goes by the stock
    // itself.
    m_remainders[source.stock] = after;
    if (wasCut)
        ++m_clamping.GetMountingRecord().transferCount;

    const auto getLength = [axis](const Box& box) { return box.IsInitialized() ? box.max.*axis - box.min.*axis : 0; };
    Point way;
    // The loss of length becomes a shift away from the receiver: from 100 down to 60 gives -40
    // with the receiver above and +40 with it below. A stock that is gone counts as length 0, so
    // the shift is then its whole former length.
    way.*axis = (isAbove ? 1.0F : -1.0F) * (getLength(after) - getLength(before));
    MoveParts(source, destination, Matrix::CreateTranslation(way));
    to->Update();
    ShowStock(source.stock);
    ShowStock(destination.stock);
    from->Update();
}

/// The workpieces go along with their stocks.
void StockPieces::MoveParts(const Part& source, const Part& destination, const Matrix& way)
{
    const rovan::vxNameMap& objects = m_core.processor.GetObjectMap();
    const auto workpiece = FindPart(objects, source.workpiece);
    if (!workpiece)
        return;
    if (FindPart(objects, destination.workpiece))
    {
        // The receiver's workpiece takes over both the mesh and the placement of the source's. The
        // placement is set outright, because adding it to what the receiver had before would count
        // two placements.
        m_meshes.ReplaceObjectMeshByName(source.workpiece, destination.workpiece);
        AddGeometryTransform(destination.workpiece, workpiece->GetGeometryTransform(), true);
    }
    AddGeometryTransform(source.workpiece, way, false);
    if (m_core.settings.hidesWorkpieceOnSmallStock && !IsCovered(source))
        HideWorkpiece(source.workpiece);
}

/// For the current operation and all later ones.
void StockPieces::AddGeometryTransform(const misc::vxstring& name, const Matrix& matrix, bool isAbsolute)
{
    Matrix ofStock;
    // With a Tf axis a relative shift also takes in the stock's own geometry transform, provided
    // that it moves the stock at all. Otherwise the matrix keeps its default, which has to leave
    // the product unchanged.
    if (m_core.HasTfAxis() && !isAbsolute)
        if (const auto stock = FindPart(m_core.processor.GetObjectMap(), StockUnder(name));
            stock && stock->GetGeometryTransform().GetTranslation() != Point())
            ofStock = stock->GetGeometryTransform();
    std::vector<Programme::NamedMatrices>& transforms = m_equipment.GetOperationGeometryTransforms();
    for (std::size_t index = m_core.GetCurrentOperation().index; index < transforms.size(); ++index)
    {
        // A name without an entry gets a default one here. Relative shifts add up: after an
        // earlier -40, another -40 leaves -80 in this and all later operations.
        Matrix& entry = transforms[index][name];
        entry = Matrix::Multiply(isAbsolute ? matrix : Matrix::Multiply(entry, matrix), ofStock);
    }
}

/// Whether what is left of the stock still holds the workpiece.
bool StockPieces::IsCovered(const Part& part) const
{
    const VerifiedStock* const stock = FindStock(part.stock);
    const VerifiedStock::Mesh left = stock != nullptr ? stock->GetMesh() : VerifiedStock::Mesh();
    if (!left || !left->GetBoundingBox().IsInitialized())
        return false;
    const auto workpiece = FindPart(m_core.processor.GetObjectMap(), part.workpiece);
    // With a Tf axis, or without a workpiece shape to compare, it is enough that some stock is
    // left.
    if (m_core.HasTfAxis() || !workpiece || !workpiece->GetMesh() ||
        !workpiece->GetMesh()->GetBoundingBox().IsInitialized())
        return true;

    const Coordinate axis = GetAxis(*stock);
    Box outer = left->GetBoundingBox();
    Box inner = workpiece->GetMesh()->GetBoundingBox();
    inner.Transform(workpiece->GetGeometryTransform());
    const float length = outer.max.*axis - outer.min.*axis;
    // A stock clearly shorter than the workpiece can't hold it: for a workpiece 50 long, 44 is too
    // short, while 46 goes on to the next test.
    if (length <= 0.9F * (inner.max.*axis - inner.min.*axis))
        return false;
    // A tenth of the length is allowed on every side. A stock from 0 to 60 thus reaches from -6 to
    // 66: a workpiece from 5 to 64 is held, one from 5 to 70 isn't.
    const float margin = 0.1F * length;
    outer.Inflate({margin, margin, margin});
    // Only the two ends of the workpiece's middle line are tested, so its width plays no part.
    Point start = 0.5F * (inner.min + inner.max);
    Point end = start;
    start.*axis = inner.min.*axis;
    end.*axis = inner.max.*axis;
    return outer.Intersects({start, start}) && outer.Intersects({end, end});
}

// An empty source name takes the mesh away but leaves the object on the machine, so that a later
// handover can give it a mesh again.
void StockPieces::HideWorkpiece(const misc::vxstring& name)
{
    if (FindPart(m_core.processor.GetObjectMap(), name))
        m_meshes.ReplaceObjectMeshByName({}, name);
}

// The verified stock isn't tested for null here, so a caller must know that it exists, as Transfer
// does for both of its stocks.
void StockPieces::ShowStock(const misc::vxstring& name)
{
    if (const auto part = FindPart(m_core.processor.GetObjectMap(), name))
        m_meshes.ShowCutStock(part, FindStock(name)->GetMesh());
}

/// The next part would be cut off from nothing.
void StockPieces::AskContinueLooping()
{
    const auto warn = [this] { m_core.dispatcher.NotifyLog(u"Out of stock in batch mode cutoff!"); };
    // Once the user has agreed, further shortages are only logged. Forget and Rewind leave that
    // answer as it is.
    if (m_goesOnWithoutStock)
        return warn();
    if (m_core.controller == nullptr)
        misc::ThrowNullAccess();
    // Has a name so that it lasts until the method returns, and so for as long as the box is open.
    const auto noChecks = CollisionControlOff(m_collisions);
    m_core.controller->Pause();
    m_goesOnWithoutStock = rovan::Messages::MsgBox(rovan::Messages::GetMsg(u"ErrorMessages", codes::EmptyCutOffMesh),
                                                   platform::ButtonsYesNo) == platform::AnswerYes;
    if (m_goesOnWithoutStock)
        warn();
}

void StockPieces::AnnounceStockKeeping() const
{
    if (!m_core.HasTfAxis() || m_clamping.GetMountingRecord().transferCount != 0)
        return;
    // A single stock with mesh points left is enough for the message that it can't be kept; stocks
    // without a mesh don't count.
    const auto isLeft = [this](const misc::vxstring& name)
    {
        const VerifiedStock* const stock = FindStock(name);
        const VerifiedStock::Mesh mesh = stock != nullptr ? stock->GetMesh() : VerifiedStock::Mesh();
        return mesh && !mesh->GetPoints().empty();
    };
    const auto stocks =
        rovan::vxRovanMachDefHelper::CollectNamesOfKind(m_core.processor.GetObjectMap(), mkdObjectType::StockGeometry);
    m_core.dispatcher.NotifyLog(std::ranges::any_of(stocks, isLeft)
                                    ? u"Stock from previous loop can not be kept!"
                                    : u"Stock from previous loop can be kept if needed!");
}

void StockPieces::CutOffReleasedComponents()
{
    // A reference, so that erasing below shortens the list of the clamping itself and no component
    // is cut off twice.
    Clamping::Names& released = m_clamping.GetReleasedComponents();
    if (released.empty())
        return;
    while (!released.empty())
    {
        // A copy, because erasing the front entry would pull the name away from the calls that
        // follow.
        const misc::vxstring component = released.front();
        const Box box = GetRemainder(component);
        VerifiedStock* const stock = FindStock(component);
        // This component and those after it stay in the list for a later call. The ones already
        // done are still announced after the loop.
        if (stock == nullptr || !box.IsInitialized())
            break;
        // The point marks the piece to keep, here the one at the lower end of the remainder.
        const Point cut = FindCut(*stock, box.min.*GetAxis(*stock));
        stock->CutAt({&cut, 1}, static_cast<float>(m_collisions.GetCollisionDetectionTolerance()));
        released.erase(released.begin());
        HideWorkpiece(FindWorkpieceBelow(component));
        DetachCutOffComponent(m_core.GetCurrentOperation(), component);
    }
    m_meshes.NotifyChangedObjects();
}

/// Along the stock.
std::optional<float> StockPieces::FindPlaceOfJaws(const misc::vxstring& component, const misc::vxstring& holder) const
{
    const VerifiedStock* const stock = FindStock(component);
    if (stock == nullptr)
        return std::nullopt;
    const rovan::vxNameMap& objects = m_core.processor.GetObjectMap();
    const misc::vxstring jaw =
        rovan::vxRovanMachDefHelper::FindFirstOfKindBelow(objects, holder, mkdObjectType::Fixture);
    // A holder without a fixture below it is measured by its own shape instead.
    return FindPlaceOn(objects, component, GetAxis(*stock), jaw.empty() ? holder : jaw);
}

std::optional<float> StockPieces::FindDistance(const misc::vxstring& component, const misc::vxstring& holder,
                                               const misc::vxstring& other) const
{
    const std::optional<float> one = FindPlaceOfJaws(component, holder);
    const std::optional<float> two = FindPlaceOfJaws(component, other);
    // Jaws at 30 and 180 along the stock give 150, in whichever order the holders are named.
    return one && two ? std::optional(std::abs(*one - *two)) : std::nullopt;
}

/// On the stock, beside the jaws.
std::optional<StockPieces::Point> StockPieces::FindHeldPlace(const misc::vxstring& component,
                                                             const misc::vxstring& holder) const
{
    const std::optional<float> place = FindPlaceOfJaws(component, holder);
    const VerifiedStock* const stock = FindStock(component);
    // The stock needs no test of its own: without one there would be no place either, and that is
    // asked first.
    return place && stock->GetBoundingBox().IsInitialized() ? std::optional(FindCut(*stock, *place)) : std::nullopt;
}

bool StockPieces::IsCutBetween(const misc::vxstring& component, const misc::vxstring& holder,
                               const misc::vxstring& other) const
{
    const std::optional<Point> one = FindHeldPlace(component, holder);
    const std::optional<Point> two = FindHeldPlace(component, other);
    // Both places exist only if the stock does, so it can be used here without a test.
    return one && two && FindStock(component)->IsCutBetween(*one, *two);
}

void StockPieces::CutOffComponent(const misc::vxstring& component, const misc::vxstring& holder)
{
    if (const std::optional<Point> held = FindHeldPlace(component, holder))
        FindStock(component)->CutAt({&*held, 1}, static_cast<float>(m_collisions.GetCollisionDetectionTolerance()));
}

/// The transforms are those of what the component carries first, or its own.
void StockPieces::DetachCutOffComponent(const Operation& operation, const misc::vxstring& component)
{
    misc::vxstring name = component;
    const rovan::vxNameMap& objects = m_core.processor.GetObjectMap();
    if (const auto found = objects.find(component); found != objects.end())
        if (const auto carried = rovan::vxRovanMachDefHelper::CollectSubtree(*found->second.position); !carried.empty())
            name = carried.front()->GetName();
    std::vector<Programme::NamedMatrices>& transforms = m_equipment.GetOperationTransforms();
    // Begins with the given operation itself: with index 4 and seven tables, those at 4, 5 and 6
    // lose the entry. Erasing a name that isn't there changes nothing.
    for (std::size_t index = operation.index; index < transforms.size(); ++index)
        transforms[index].erase(name);
}

misc::vxstring StockPieces::FindWorkpieceBelow(const misc::vxstring& object) const
{
    const rovan::vxNameMap& objects = m_core.processor.GetObjectMap();
    const auto found = objects.find(object);
    if (found == objects.end())
        return {};
    if (found->second.type != mkdObjectType::StockGeometry)
        return rovan::vxRovanMachDefHelper::FindFirstOfKindBelow(objects, object, mkdObjectType::WorkPiece);
    // A stock has its workpiece beside it rather than below, so the search goes through the
    // children of its parent, which a stock therefore has to have.
    for (const auto& sibling : found->second.position->GetParent()->GetChildren())
        if (sibling->GetValue()->GetType() == mkdObjectType::WorkPiece)
            return sibling->GetValue()->GetName();
    return {};
}

misc::vxstring StockPieces::StockUnder(const misc::vxstring& object) const
{
    const vxRovanMachDef& machine = *m_core.machine.GetMachineDefinition();
    // An empty name or a magazine has an object map of its own, which is searched for a stock
    // directly; other objects must be on the machine first.
    if (object.empty() || machine.HasMagazineTree(object))
        return rovan::vxRovanMachDefHelper::FindStock(machine.GetNameMap(object));
    return machine.ContainsObject(object) ? rovan::vxRovanMachDefHelper::FindStockName(machine, object)
                                          : misc::vxstring();
}

void StockPieces::Forget()
{
    // Without this the same operation indices would count as done, and TransferStock would refuse
    // them when they come round again.
    m_operations.clear();
    m_remainders.clear();
}

void StockPieces::Rewind()
{
    Forget(); // all stocks have their own shapes again
}

} // namespace shell
