/*
 * Tells the collision plugin which pairs of objects to check, and which of these to pass over for
 * now. TakeMachine starts from the machine's collision groups, and AddPairsOf adds the pairs of an
 * object that is mounted later. LeaveOutPairs then finds the pairs that may touch: parts with what
 * clamps them, and parts or initial stocks for which a stock being cut is checked instead. That
 * result is kept until the operation, its clamp records or a stock handle changes, or until
 * Invalidate is called, as each change of the pairs does.
 */
#include <rovan/shell/collision/CollisionPairs.h>

#include <rovan/errors/vxRovanException.h>
#include <rovan/machine/model/mountedobjects.h>
#include <rovan/machine/query/names.h>
#include <rovan/machine/query/walks.h>
#include <rovan/messages/vxRovanResource.h>
#include <rovan/shell/collision/checkedobjects.h>

#include <misc/core/Attempts.h>
#include <misc/messages/codes.h>

#include <algorithm>

namespace shell
{

using misc::vxstring;
using rovan::mkdObjectType;
using Mode = vxRovanOperationDefines::TurningSpindleMode;
using Objects = std::vector<rovan::vxRovanMachDef::Object>;

namespace
{

// The error is the cause to be attached, or null when what was caught is no vxException.
void TellOfFailure(const vxstring& first, const vxstring& second, const misc::vxException* error)
{
    const exceptions::vxRovanException failure(
        codes::CantCreateCollisionObject,
        {{codes::CantCreateCollisionObject, u"Exception while creating collision checking object: "},
         {0, first},
         {0, u" + "},
         {0, second}},
        error);
    rovan::Messages::DisplayWarning(failure.GetMessage());
}

bool IsTurning(Mode mode)
{
    return mode == Mode::Turning || mode == Mode::TurningClockwise || mode == Mode::TurningCounterClockwise;
}

} // namespace

/// Names of removed objects stay in their groups, in case they come back.
CollisionPairs::Names CollisionPairs::Expand(const Names& names) const
{
    // There must be a machine definition; TakeMachine and AddPairsOf return early without one.
    const rovan::vxRovanMachDef& machine = *m_core.machine.GetMachineDefinition();
    Names expanded;
    for (const vxstring& name : names)
        if (!m_removedNames.contains(name) || machine.ContainsObjectInTree(name, {}))
            std::ranges::move(GetMeantObjects(machine, name), std::back_inserter(expanded));
    return expanded;
}

void CollisionPairs::TakeMachine()
{
    // The plugin is emptied first and also gets a null definition, so without a machine no old
    // pairs remain.
    m_plugin.Reset();
    Invalidate();
    const auto machine = m_core.machine.GetMachineDefinition();
    m_plugin.SetMachineDefinition(machine);
    if (!machine)
        return;
    const auto groups = machine->GetCollisionGroups(); // a message box may let the host run
    for (const auto& [name, group] : groups)
        AddCollisionPairs(Expand(group.firstSide.GetNames()), Expand(group.secondSide.GetNames()));
}

/// By its own name, and by those of the places where it is mounted.
CollisionPairs::Names CollisionPairs::FindPartners(const Object& object) const
{
    const auto& machine = m_core.machine.GetMachineDefinition();
    Names partners = rovan::vxRovanMachDefHelper::GetCollisionPartners(*machine, object.GetName());
    const Object* carried = &object;
    // Climbs from the object outwards, with carried always one step below carrier. A carrier's
    // partners count only if carried is mounted there: a tool in a tool place inherits the
    // partners of that place, but an axis that is a fixed part of its carrier inherits nothing
    // from it.
    for (const auto& carrier : m_core.processor.GetKinematicChain(object.GetName()))
    {
        const Objects mounted = machine->ContainsObjectInTree(carrier->GetName(), {})
                                    ? rovan::GetMountedObjects(*machine, carrier->GetName())
                                    : Objects();
        if (std::ranges::any_of(mounted, [&](const auto& other) { return other.Get() == carried; }))
            std::ranges::copy(rovan::vxRovanMachDefHelper::GetCollisionPartners(*machine, carrier->GetName()),
                              std::back_inserter(partners));
        carried = carrier.Get();
    }
    partners = Expand(partners);
    // AddReplacedPairs relies on this filter, for it asks these partners for their type without
    // testing for null.
    std::erase_if(partners, [&](const vxstring& name) { return FindObject(name) == nullptr; }); // they come later
    return partners;
}

bool CollisionPairs::AddPairsOf(const Object& object)
{
    if (!m_core.machine.GetMachineDefinition())
        return false;
    const Names partners = FindPartners(object);
    AddCollisionPairs({object.GetName()}, partners);
    // Tells whether partners were found, even if adding some of the pairs has failed and only led
    // to a warning.
    return !partners.empty();
}

void CollisionPairs::AddCollisionPairs(const Names& first, const Names& second)
{
    Invalidate();
    for (const vxstring& a : first)
        for (const vxstring& b : second)
            try
            {
                // Each pair is tried by itself, so one that fails is reported and the others are
                // still added.
                AddCollisionPair(a, b);
            }
            catch (const misc::vxException& error)
            {
                TellOfFailure(a, b, &error);
            }
            catch (const std::exception&)
            {
                TellOfFailure(a, b, nullptr);
            }
}

void CollisionPairs::AddCollisionPair(const vxstring& first, const vxstring& second)
{
    // The second object is tried even if the first fails, and the pair is added only once both are
    // registered.
    misc::Attempts attempts; // an object that can't be taken now may get another shape
    attempts.Try([&] { AddObject(first); });
    attempts.Try([&] { AddObject(second); });
    if (m_plugin.IsObjectRegistered(first) && m_plugin.IsObjectRegistered(second))
        attempts.Try([&] { m_plugin.AddCollisionPair(first, second, {}); });
    attempts.Finish();
}

void CollisionPairs::AddObject(const vxstring& name)
{
    // An object usually belongs to several pairs but may be registered only once.
    if (m_plugin.IsObjectRegistered(name))
        return;
    const Object* const object = FindObject(name);
    // The processor's own object is preferred; the machine definition is asked only for names that
    // its map lacks.
    m_plugin.AddKinematicObject(
        object != nullptr ? object : m_core.machine.GetMachineDefinition()->GetKinematicObject(name).Get());
}

void CollisionPairs::RemoveCollisionPairs(const Names& first, const Names& second)
{
    // Names are taken literally here, as in AddCollisionPairs: places have to be expanded
    // beforehand.
    Invalidate();
    for (const vxstring& a : first)
        for (const vxstring& b : second)
            m_plugin.RemoveCollisionPair(a, b);
}

const CollisionPairs::Object* CollisionPairs::FindObject(const vxstring& name) const
{
    const auto found = m_core.processor.GetObjectMap().find(name);
    return found != m_core.processor.GetObjectMap().end() ? found->second.position->GetValue().Get() : nullptr;
}

void CollisionPairs::LeaveOutPairs()
{
    const Core::Operation* const operation = m_core.position.operation;
    std::shared_ptr<const ClampRecords> records;
    if (operation != nullptr)
        if (const auto found = m_core.programme->clampRecords.find(operation->index);
            found != m_core.programme->clampRecords.end())
            records = found->second;
    // The handles have to be counted last. m_stocks holds bare pointers from the previous run,
    // which may be followed only while m_isCurrent says that no object has been forgotten since.
    if (m_isCurrent && operation == m_operation && records == m_records && CountStockHandles() == m_stockHandleCount)
        return;

    std::set<Pair> pairs = records ? FindClampedPairs(*records) : std::set<Pair>();
    // The list has to be renewed before the handles are counted below, so that the stored count
    // belongs to the stocks that the next call will ask.
    ListStocks();
    AddReplacedPairs(pairs);
    m_plugin.LeaveOutPairs(std::move(pairs));
    m_operation = operation;
    // Sharing ownership keeps the old records alive, so new ones can't turn up at the same address
    // and pass for them in the comparison above.
    m_records = records;
    m_stockHandleCount = CountStockHandles();
    m_isCurrent = true;
}

void CollisionPairs::ListStocks()
{
    m_stocks.clear();
    for (const auto& [name, entry] : m_core.processor.GetObjectMap())
        if (entry.type == mkdObjectType::StockGeometry)
            m_stocks.push_back(static_cast<const rovan::mkdStockGeometry*>(entry.position->GetValue().Get()));
}

/// Changes whenever somebody begins or ends to cut one.
std::uint32_t CollisionPairs::CountStockHandles() const
{
    // One sum can stand for all stocks as long as versions only rise: 2 and 3 give 5, and a change
    // of either makes it at least 6.
    std::uint32_t count = 0;
    for (const rovan::mkdStockGeometry* const stock : m_stocks)
        count += stock->GetStockHandleVersion();
    return count;
}

/// While a stock is cut, whoever cuts it looks after the tools, and it stands where its part does. What it was before
/// is no longer there.
void CollisionPairs::AddReplacedPairs(std::set<Pair>& pairs) const
{
    const rovan::vxRovanMachDef& machine = *m_core.machine.GetMachineDefinition();
    for (const auto& [name, entry] : m_core.processor.GetObjectMap())
    {
        if (entry.type != mkdObjectType::WorkPiece)
            continue;
        const auto stock = misc::DynamicPointerCast<rovan::mkdStockGeometry>(machine.GetStock(name, {}));
        // A stock without a handle isn't being cut, so its part and its initial stock stay
        // checked.
        if (!stock || stock->GetStockHandle() == nullptr)
            continue;
        const Names ofStock = FindPartners(*stock);
        const auto isStockChecked = [&](const vxstring& partner)
        { return std::ranges::find(ofStock, partner) != ofStock.end(); };
        // The initial stock is left out only against partners that the present stock is checked
        // against too, so no partner loses its check altogether.
        if (const auto before = machine.GetInitialStock(stock->GetName(), {}))
            for (const vxstring& partner : FindPartners(*before))
                if (isStockChecked(partner))
                    pairs.emplace(partner, before->GetName());
        // With this setting the part stays checked beside its stock; the initial stock has been
        // dealt with already.
        if (m_parameters.IsCCWithWorkpieceEnabledWhenVerifierEnabled())
            continue;
        // The part is left out against its own stock, held tools and the partners that it shares
        // with the stock. A fixture that is a partner of the part alone is still checked against
        // it.
        for (const vxstring& partner : FindPartners(*entry.position->GetValue()))
            if (partner == stock->GetName() || FindObject(partner)->GetType() == mkdObjectType::HeldTool ||
                isStockChecked(partner))
                pairs.emplace(partner, name);
    }
}

std::set<CollisionPairs::Pair> CollisionPairs::FindClampedPairs(const ClampRecords& records) const
{
    const auto isOfType = [&](const vxstring& name, rovan::mkdObjectTypes types)
    {
        const Object* const object = FindObject(name);
        return object != nullptr && types.Contains(object->GetType());
    };
    const auto isStock = [&](const ClampedObject& entry) { return isOfType(entry.name, mkdObjectType::StockGeometry); };

    std::set<Pair> clamped;
    for (const auto& group : records)
    {
        const auto stock = std::ranges::find_if(group, isStock);
        // Groups without a stock add nothing, since the spindle mode below is asked by the name of
        // the stock.
        if (stock == group.end())
            continue;
        // Records are passed in only when they were found for the current operation, so there is
        // one to ask.
        const bool turns = IsTurning(m_core.GetCurrentOperation().GetStockSpindleMode(stock->name));
        for (const ClampedObject& entry : group)
        {
            const bool isWorkpiece = isOfType(entry.name, mkdObjectType::WorkPiece);
            // Take a stock held by a chuck and by a lone fixture: in turning both pairs are left
            // out, otherwise only the one with the fixture.
            const bool isTurning = turns && (isWorkpiece || entry.name == stock->name);
            for (const vxstring& holder : entry.holders)
                if (isTurning || ((isWorkpiece || isStock(entry)) && IsLoneFixture(holder)))
                    clamped.emplace(holder, entry.name);
        }
    }
    return clamped;
}

/// A fixture that carries no other one.
bool CollisionPairs::IsLoneFixture(const vxstring& name) const
{
    const Object* const object = FindObject(name);
    // A missing object has to be turned away here, for the lookup with at() below would throw.
    if (object == nullptr || object->GetType() != mkdObjectType::Fixture)
        return false;
    const auto carried =
        rovan::vxRovanMachDefHelper::CollectSubtree(*m_core.processor.GetObjectMap().at(name).position);
    return std::ranges::none_of(carried, [](const auto& other) { return other->GetType() == mkdObjectType::Fixture; });
}

} // namespace shell
