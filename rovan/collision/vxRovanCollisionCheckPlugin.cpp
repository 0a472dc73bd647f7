/*
 * Sends each pair of objects to one of two kinds of checker: the general one in m_checker, or one
 * that belongs to a stock and lives in m_stocks as long as that stock has partners. Objects have
 * to be registered before their pairs, because the types behind both names decide where a pair
 * goes. Whether something is checked is derived from stored wishes, shapes and left-out names.
 * Moves go to both kinds; then AwaitsCuts may be asked, and CheckCollision switches the tail stock
 * pairs, runs the stock checkers, sends their events and runs the general checker.
 */
#include <rovan/collision/vxRovanCollisionCheckPlugin.h>

#include <rovan/machine/model/mkdHeldTool.h>
#include <rovan/messages/applicationlog.h>
#include <rovan/messages/vxRovanResource.h>
#include <rovan/messages/vxRovanUtils.h>

#include <engines/collision/sending.h>

#include <cadcam/errors/codes.h>

#include <misc/core/Attempts.h>
#include <misc/messages/FillInserts.h>
#include <misc/messages/codes.h>

#include <algorithm>
#include <utility>

using misc::vxstring;
using rovan::mkdObjectType;

namespace
{

misc::vxAutoPointer<ToolPartSafetyDistances> GetToolPartDistances(const vxRovanProximityDetectionParameters& proximity)
{
    return misc::MakeAutoPointer<ToolPartSafetyDistances>(
        ToolPartSafetyDistances{.holder = proximity.GetToolHolderProximityThreshold(),
                                .arbor = proximity.GetToolArborProximityThreshold(),
                                .shaft = proximity.GetToolShaftProximityThreshold()});
}

} // namespace

vxRovanCollisionCheckPlugin::vxRovanCollisionCheckPlugin(const double& tolerance,
                                                         const std::set<double>& depthThresholds, bool isDynamic,
                                                         bool withComponentDetails, const double& safetyDistance,
                                                         const Definition& machine, bool isSilent)
    : m_checker(misc::MakeAutoPointer<vxRovCollisionChecker>(tolerance, depthThresholds, isDynamic, true,
                                                             safetyDistance, withComponentDetails, vxstring())),
      m_machine(machine),
      m_isSilent(isSilent)
{
}

vxRovanCollisionCheckPlugin::vxRovanCollisionCheckPlugin(
    const double& tolerance, const std::set<double>& depthThresholds, bool isDynamic, bool withComponentDetails,
    const misc::vxAutoPointer<vxRovanProximityDetectionParameters>& proximity, const Definition& machine, bool isSilent)
    : vxRovanCollisionCheckPlugin(tolerance, depthThresholds, isDynamic, withComponentDetails, 0, machine, isSilent)
{
    if (proximity)
        SetSafetyDistances(*proximity);
}

void vxRovanCollisionCheckPlugin::SetSafetyDistances(const vxRovanProximityDetectionParameters& distances)
{
    m_checker->SetSafetyDistance(distances.GetThreshold());
    if (distances.IsToolPartsProximityDetectionEnabled())
        m_checker->SetToolPartSafetyDistances(GetToolPartDistances(distances));
}

// The lists of LeaveOut and LeaveOutPairs go as well, so a caller that still wants them has to set
// them again. Clearing the stocks also destroys their checkers.
void vxRovanCollisionCheckPlugin::Reset()
{
    m_checker->Reset();
    m_parts.clear();
    m_leftOut.clear();
    m_leftOutPairs.clear();
    m_reported.clear();
    m_stocks.clear();
    m_tailstocks.clear();
}

const vxRovanCollisionCheckPlugin::Part* vxRovanCollisionCheckPlugin::FindPart(const vxstring& name) const
{
    const auto found = m_parts.find(name);
    return found == m_parts.end() ? nullptr : &found->second;
}

bool vxRovanCollisionCheckPlugin::IsOfType(const vxstring& name, rovan::mkdObjectTypes types) const
{
    const Part* const part = FindPart(name);
    return part != nullptr && types.Contains(part->object->GetType());
}

bool vxRovanCollisionCheckPlugin::IsWorkPiece(const vxstring& name) const
{
    return IsOfType(name, mkdObjectType::WorkPiece);
}

// The entry in m_parts has to exist before TakeShape, which looks up the type by name. A name that
// is known already keeps its isWanted. When a checker raises, the object stays registered but
// switched off, and the error goes on to the caller.
void vxRovanCollisionCheckPlugin::AddKinematicObject(const Object* object)
{
    const vxstring& name = object->GetName();
    Part& part = m_parts[name];
    part.object = object;
    part.dynamic = dynamic_cast<const rovan::mkdDynamicGeometry*>(object);
    vxstring fault;
    try
    {
        fault = TakeShape(name, part);
    }
    catch (...)
    {
        // TakeShape didn't get to its own call of this. It has already set hasShape to false, so
        // this switches the object off instead of leaving an earlier shape in the check.
        ApplySwitch(name, part);
        throw;
    }
    ObjectChanged(name, object->GetTransform());
    TellOnce(name, fault);
}

/// Pairs, place and switch of an object that is known already stay.
/// @returns why it can't be checked. The user is to be told when all is done: a handler may take the object away.
vxstring vxRovanCollisionCheckPlugin::TakeShape(const vxstring& name, Part& part)
{
    vxstring fault;
    // Noted before the shape is read, so that an object which a checker refuses is not tried again
    // by UpdateChangedObjects until its version changes once more.
    if (part.dynamic != nullptr)
        part.version = part.dynamic->GetVersion();
    part.hasShape = false; // should a checker raise
    const auto* const holder = dynamic_cast<const rovan::mkdHeldTool*>(part.object);
    const auto* const geometry = dynamic_cast<const rovan::mkdPolygonalGeometry*>(part.object);
    // A holder that is excluded or holds no tool takes the other branch and is added with its own
    // mesh, or with an empty one when it has no polygonal geometry.
    if (holder != nullptr && !holder->IsExcluded() && holder->GetTool())
        fault = TakeTool(name, *holder);
    else
    {
        // A stock that can be cut is known to the general checker by name only, with an empty
        // mesh. Its real shape is looked at by its own checker, which AddStockPartner makes.
        const bool isCut = m_makeStockChecker && IsOfType(name, mkdObjectType::StockGeometry);
        m_checker->AddObject(name, geometry != nullptr && !isCut ? geometry->GetMesh() : vxRovCollisionChecker::Mesh());
    }
    // The stock checkers hold shapes of their own partners, so they need the new one too.
    for (const auto& [stockName, stock] : m_stocks)
        if (stock.partners.contains(name))
            stock.checker->AddObject(*part.object);
    part.hasShape = fault.empty();
    // Once an object has been taken, a later refusal is news again and TellOnce may report it.
    if (part.hasShape)
        m_reported.erase(name);
    ApplySwitch(name, part);
    return fault;
}

// Only contours that can't be connected turn into a text, which leaves the tool registered but
// unchecked. Other errors go through to the caller of TakeShape.
vxstring vxRovanCollisionCheckPlugin::TakeTool(const vxstring& name, const rovan::mkdHeldTool& holder) const
{
    try
    {
        if (holder.GetUsePartMeshes())
            m_checker->AddObject(name, holder.GetPartMeshes());
        else
            m_checker->AddObject(name, holder.GetTool(), holder.GetMeshTolerance());
        return {};
    }
    catch (const misc::vxException& error)
    {
        if (error.GetErrorCode() != cadcam::codes::CantConnectContours)
            throw;
        return u"(\"" + error.GetMessage() + u"\")";
    }
}

// The name is entered in m_reported before anything is shown, so a call for the same object from
// within the message box shows nothing more.
void vxRovanCollisionCheckPlugin::TellOnce(const vxstring& name, const vxstring& reason)
{
    if (reason.empty() || !m_reported.insert(name).second)
        return;
    vxstring text =
        misc::FillInserts(vxRovanUtils::GetTranslatedErrorMessage(codes::ObjectWithoutCollisionCheck, {}), {name});
    // Cuts blanks at the end before the reason is appended: for "abc" and two blanks the last
    // other character is at 2, so 3 remain. With nothing but blanks, npos + 1 wraps round to 0 and
    // the text becomes empty.
    text.resize(text.View().find_last_not_of(u' ') + 1);
    text += u" " + reason;
    if (m_isSilent)
        rovan::WriteToLog(text);
    else
        rovan::Messages::DisplayWarning(text);
}

// The wish of EnableObject and the list of LeaveOut are kept apart, so an object that is no longer
// left out goes back to what its caller last asked for.
bool vxRovanCollisionCheckPlugin::IsWanted(const vxstring& name, const Part& part) const
{
    return part.isWanted && !m_leftOut.contains(name);
}

// Works the switches out anew from what is stored, so it can be called after any change to shape,
// wish or left-out names. For a stock it goes through its partners, because a stock checker has
// switches for partners only.
void vxRovanCollisionCheckPlugin::ApplySwitch(const vxstring& name, const Part& part)
{
    m_checker->EnableObject(name, part.hasShape && IsWanted(name, part));
    for (const auto& [stockName, stock] : m_stocks)
        for (const auto& [partner, isWanted] : stock.partners)
            if (stockName == name || partner == name)
                ApplyPartnerSwitch(stockName, partner);
}

std::vector<vxstring> vxRovanCollisionCheckPlugin::FindRefusedObjects() const
{
    std::vector<vxstring> names;
    for (const auto& [name, part] : m_parts)
        if (!part.hasShape)
            names.push_back(name);
    return names;
}

// Unknown names are ignored. For an object without a shape the wish is stored all the same, and
// counts as soon as TakeShape succeeds.
void vxRovanCollisionCheckPlugin::EnableObject(const vxstring& name, bool isEnabled)
{
    const auto found = m_parts.find(name);
    if (found == m_parts.end())
        return;
    found->second.isWanted = isEnabled;
    ApplySwitch(name, found->second);
}

// Switches only objects whose state differs: from {A, B} to {B, C} it touches A and C, but not B.
// A name that isn't registered yet stays in the list, so an object added under it later starts
// switched off.
void vxRovanCollisionCheckPlugin::LeaveOut(std::set<vxstring> names)
{
    const std::set<vxstring> before = std::exchange(m_leftOut, std::move(names));
    if (before == m_leftOut)
        return;
    for (const auto& [name, part] : m_parts)
        if (before.contains(name) != m_leftOut.contains(name))
            ApplySwitch(name, part);
}

void vxRovanCollisionCheckPlugin::UpdateChangedObjects()
{
    std::vector<vxstring> changed; // a message box may let the host run, which may add objects
    for (const auto& [name, part] : m_parts)
        if (part.dynamic != nullptr && part.dynamic->GetVersion() != part.version)
            changed.push_back(name);
    // Each name is looked up again there, so an object that went away during an earlier message is
    // skipped.
    for (const vxstring& name : changed)
        UpdateObjectGeometry(name);
}

// Unlike AddKinematicObject, this turns an error of a checker into a text for the user, so one bad
// shape doesn't keep UpdateChangedObjects from the objects after it. The object is then switched
// off until a shape is taken.
void vxRovanCollisionCheckPlugin::UpdateObjectGeometry(const vxstring& name)
{
    const auto found = m_parts.find(name);
    if (found == m_parts.end())
        return;
    // A new shape may touch although nothing has moved, and the watch would otherwise see the same
    // place and ask for no check. The name is given twice to mean each tail stock pair it is in.
    ResetTailstockStates(name, name);
    vxstring fault;
    try
    {
        fault = TakeShape(name, found->second);
    }
    catch (const misc::vxException& error)
    {
        ApplySwitch(name, found->second);
        fault = error.GetMessage();
    }
    catch (const std::exception& error)
    {
        ApplySwitch(name, found->second);
        fault = misc::vxstring(error.what());
    }
    TellOnce(name, fault);
}

// Returns what it took out, from the stock checkers as well as the general one, so that
// RenameObject can add the pairs again under the new name.
std::vector<vxRovanCollisionCheckPlugin::NamePair>
vxRovanCollisionCheckPlugin::RemovePairsInvolving(const vxstring& name)
{
    // Gathered first, because RemoveStockPartner erases from the very maps that are walked here,
    // and even the whole stock with its last partner.
    std::vector<NamePair> removed;
    for (auto& [stockName, stock] : m_stocks)
        for (const auto& [partner, isWanted] : stock.partners)
            if (stockName == name || partner == name)
                removed.emplace_back(stockName, partner);
    for (const auto& [stock, partner] : removed)
        RemoveStockPartner(stock, partner);
    std::erase_if(m_tailstocks,
                  [&](const Tailstock& tailstock)
                  { return tailstock.name == name || tailstock.supportedName == name; });
    std::ranges::copy(m_checker->RemoveCollisionPairsInvolvingGivenObject(name), std::back_inserter(removed));
    return removed;
}

void vxRovanCollisionCheckPlugin::RemoveObject(const vxstring& name)
{
    // Has to come before the entry in m_parts goes: ApplyPartnerSwitch and SwitchTailstocks look
    // both names of a pair up with at(), which would throw for a pair that outlived its object.
    static_cast<void>(RemovePairsInvolving(name));
    m_checker->RemoveObject(name);
    m_parts.erase(name);
    m_reported.erase(name);
}

// Removes the object and adds it again, since the checkers know it by name. The object already
// carries its new name, so AddKinematicObject registers it under that one. An error doesn't stop
// the remaining steps; it is raised at the end.
void vxRovanCollisionCheckPlugin::RenameObject(const vxstring& oldName, const vxstring& newName)
{
    const Part* const part = FindPart(oldName);
    if (oldName == newName || part == nullptr)
        return;
    // Copied, along with the wish, because RemoveObject erases the entry that part points to.
    const Object* const object = part->object;
    const bool isWanted = part->isWanted;
    // Taken before RemoveObject, which would drop the pairs without handing them back.
    const std::vector<NamePair> pairs = RemovePairsInvolving(oldName);
    RemoveObject(oldName);
    misc::Attempts attempts;
    attempts.Try([&] { AddKinematicObject(object); });
    EnableObject(newName, isWanted);
    const auto rename = [&](const vxstring& name) { return name == oldName ? newName : name; };
    for (const auto& [first, second] : pairs)
        attempts.Try([&] { AddCollisionPair(rename(first), rename(second), {}); });
    attempts.Finish();
}

// With a safety distance of 2, a tool and a tail stock get {2} whatever the caller passed, while a
// tool and a fixture keep the caller's thresholds. Two tools have to keep away from each other
// too, and so does a name that isn't registered.
std::vector<double> vxRovanCollisionCheckPlugin::GetDistances(const vxstring& first, const vxstring& second,
                                                              const std::vector<double>& thresholds) const
{
    constexpr rovan::mkdObjectTypes WorkedAt =
        mkdObjectType::WorkPiece | mkdObjectType::StockGeometry | mkdObjectType::Fixture;
    const auto mustKeepAway = [&](const vxstring& tool, const vxstring& other)
    { return IsOfType(tool, mkdObjectType::HeldTool) && !IsOfType(other, WorkedAt); };
    const double safetyDistance = m_checker->GetSafetyDistance();
    if (safetyDistance != 0 && (mustKeepAway(first, second) || mustKeepAway(second, first)))
        return {safetyDistance};
    return thresholds;
}

void vxRovanCollisionCheckPlugin::AddCollisionPair(const vxstring& first, const vxstring& second,
                                                   const std::vector<double>& thresholds)
{
    if (first == second)
        return;
    // This goes by the kind of object, not by hasShape: a polygonal object that was refused may
    // get a shape later and keeps its pairs. An unknown name doesn't count as shapeless.
    const auto isShapeless = [&](const vxstring& name)
    {
        const Part* const part = FindPart(name);
        return part != nullptr && dynamic_cast<const rovan::mkdPolygonalGeometry*>(part->object) == nullptr;
    };
    if (isShapeless(first) || isShapeless(second))
        return;

    // Only notes the pair for SwitchTailstocks; it is still added to a checker below. A pair that
    // is known already isn't noted twice, so its watch keeps what it remembers.
    const auto addTailstock = [&](const vxstring& name, const vxstring& other)
    {
        if (IsOfType(name, mkdObjectType::TailStock) &&
            IsOfType(other, mkdObjectType::WorkPiece | mkdObjectType::StockGeometry) &&
            std::ranges::none_of(m_tailstocks,
                                 [&](const Tailstock& known)
                                 { return known.name == name && known.supportedName == other; }))
            m_tailstocks.push_back({name, other, {}});
    };
    addTailstock(first, second);
    addTailstock(second, first);

    const bool isFirstStock = IsOfType(first, mkdObjectType::StockGeometry);
    const bool hasStock = isFirstStock || IsOfType(second, mkdObjectType::StockGeometry);
    if (hasStock && (IsOfType(first, mkdObjectType::HeldTool) || IsOfType(second, mkdObjectType::HeldTool)))
        return; // it is there to cut
    // Of two stocks, the first provides the checker and the second becomes its partner. Without a
    // factory, stocks go to the general checker like other objects.
    if (hasStock && m_makeStockChecker)
        AddStockPartner(isFirstStock ? first : second, isFirstStock ? second : first, thresholds);
    else
        m_checker->AddCollisionPair(first, second, GetDistances(first, second, thresholds));
}

void vxRovanCollisionCheckPlugin::AddStockPartner(const vxstring& stockName, const vxstring& partnerName,
                                                  const std::vector<double>& thresholds)
{
    const Part* const partner = FindPart(partnerName);
    if (partner == nullptr)
        return;
    if (!m_stocks.contains(stockName))
    {
        const auto& geometry = dynamic_cast<const rovan::mkdStockGeometry&>(*FindPart(stockName)->object);
        // The pair that creates the checker sets its distance. The largest threshold counts, so
        // {1, 5, 3} gives 5; without thresholds it is the general safety distance, but only if
        // tool parts have distances of their own, else 0.
        const double distance = !thresholds.empty()                       ? std::ranges::max(thresholds)
                                : m_checker->GetToolPartSafetyDistances() ? m_checker->GetSafetyDistance()
                                                                          : 0;
        // Made and set up before it is stored, so a factory that raises leaves no stock without a
        // checker in m_stocks.
        auto checker = m_makeStockChecker(geometry, m_checker->IsDynamicCollisionEnabled(), distance);
        checker->SetTolerance(GetCollisionDetectionTolerance());
        m_stocks[stockName].checker = std::move(checker);
    }
    Stock& stock = m_stocks.at(stockName);
    // Entered before the shape is handed over, so that the pair survives a refusal and TakeShape
    // passes the next shape on to this checker.
    stock.partners[partnerName] = true;
    misc::Attempts attempts; // a partner without a shape may get one later
    attempts.Try([&] { stock.checker->AddObject(*partner->object); });
    ApplyPartnerSwitch(stockName, partnerName);
    attempts.Finish();
}

// A partner is on only if the pair is wanted and both objects have a shape, are wanted and aren't
// left out. The state of the stock is part of this because its checker has no switch for the stock
// itself.
void vxRovanCollisionCheckPlugin::ApplyPartnerSwitch(const vxstring& stockName, const vxstring& partnerName) const
{
    const Stock& stock = m_stocks.at(stockName);
    const auto canBeChecked = [this](const vxstring& name)
    {
        const Part& part = m_parts.at(name);
        return part.hasShape && IsWanted(name, part);
    };
    stock.checker->EnableCollisionPartner(
        partnerName, stock.partners.at(partnerName) && canBeChecked(partnerName) && canBeChecked(stockName));
}

void vxRovanCollisionCheckPlugin::RemoveStockPartner(const vxstring& stockName, const vxstring& partnerName)
{
    const auto stock = m_stocks.find(stockName);
    if (stock == m_stocks.end() || stock->second.partners.erase(partnerName) == 0)
        return;
    // A stock checker goes with its last partner; the next pair of that stock makes a new one,
    // with the settings of that time.
    if (stock->second.partners.empty())
        m_stocks.erase(stock);
    else
        stock->second.checker->RemoveObject(partnerName);
}

void vxRovanCollisionCheckPlugin::RemoveCollisionPair(const vxstring& first, const vxstring& second)
{
    // Either name may be the stock; the call with the wrong order finds nothing and does nothing.
    RemoveStockPartner(first, second);
    RemoveStockPartner(second, first);
    std::erase_if(m_tailstocks,
                  [&](const Tailstock& tailstock)
                  {
                      return (tailstock.name == first && tailstock.supportedName == second) ||
                             (tailstock.name == second && tailstock.supportedName == first);
                  });
    m_checker->RemoveCollisionPair(first, second);
}

void vxRovanCollisionCheckPlugin::LeaveOutPairs(std::set<NamePair> pairs)
{
    // The member already holds the new pairs while the old ones are walked, so only pairs that
    // dropped out are switched on again.
    for (const auto& [first, second] : std::exchange(m_leftOutPairs, std::move(pairs)))
        if (!m_leftOutPairs.contains({first, second}))
            EnableCollisionPair(first, second, true);
    // Goes through the whole new list, even pairs that were left out before, because a pair that
    // was added again in the meantime has been switched on.
    for (const auto& [first, second] : m_leftOutPairs)
        EnableCollisionPair(first, second, false);
}

void vxRovanCollisionCheckPlugin::EnableCollisionPair(const vxstring& first, const vxstring& second, bool isEnabled)
{
    m_checker->EnableCollisionPair(first, second, isEnabled);
    const auto switchPartner = [&](const vxstring& stockName, const vxstring& partnerName)
    {
        const auto stock = m_stocks.find(stockName);
        if (stock == m_stocks.end() || !stock->second.partners.contains(partnerName))
            return;
        // Stored as well as applied, so that a later ApplySwitch for one of the two objects
        // doesn't lose it.
        stock->second.partners[partnerName] = isEnabled;
        ApplyPartnerSwitch(stockName, partnerName);
    };
    switchPartner(first, second);
    switchPartner(second, first);
}

void vxRovanCollisionCheckPlugin::ObjectChanged(const vxstring& name, const Matrix& place)
{
    // The answers of the tail stock watches hold for the old places only, so CheckCollision has to
    // ask again.
    m_areTailstocksSwitched = false;
    for (const auto& [stockName, stock] : m_stocks)
        stock.checker->ObjectChanged(name, place);
    m_checker->ObjectChanged(name, place);
}

void vxRovanCollisionCheckPlugin::ObjectChanged(const vxstring& name, const Matrix& from, const Matrix& to)
{
    m_areTailstocksSwitched = false;
    for (const auto& [stockName, stock] : m_stocks)
        stock.checker->ObjectChanged(name, from, to);
    m_checker->ObjectChanged(name, from, to);
}

void vxRovanCollisionCheckPlugin::BeginNextPiece()
{
    for (const auto& [name, stock] : m_stocks)
        stock.checker->BeginNextPiece();
    m_checker->BeginNextPiece();
}

// The stock checkers take the tolerance only; the depth thresholds reach their events in Send.
void vxRovanCollisionCheckPlugin::SetCollisionDetectionTolerance(const double& tolerance,
                                                                 const std::set<double>& depthThresholds)
{
    for (const auto& [name, stock] : m_stocks)
        stock.checker->SetTolerance(tolerance);
    m_checker->SetCollisionDetectionTolerance(tolerance, depthThresholds);
}

/// Whoever is asked looks at all that touches the stock already now.
bool vxRovanCollisionCheckPlugin::AwaitsCuts()
{
    SwitchTailstocks();
    // Keeps CheckCollision from asking the watches again. After a first answer of true they
    // remember the place, so a second question without a move would be answered with false and the
    // pair would drop out of the very check it was switched on for.
    m_areTailstocksSwitched = true;
    return std::ranges::any_of(m_stocks, [](const auto& stock) { return stock.second.checker->AwaitsCuts(); });
}

bool vxRovanCollisionCheckPlugin::CheckCollision(bool isFresh)
{
    // Reading the flag also clears it, so each further check asks the watches itself.
    if (!std::exchange(m_areTailstocksSwitched, false))
        SwitchTailstocks();
    misc::Attempts attempts;
    StockCollisionChecker::Events events;
    // An error in one stock is kept in attempts while the other stocks are still checked.
    for (const auto& [name, stock] : m_stocks)
        attempts.Try([&] { std::ranges::move(stock.checker->CheckCollision(attempts), std::back_inserter(events)); });

    // Handlers may do anything, even delete this object.
    const auto checker = m_checker;
    // Noted before any handler runs, so that an error in sending doesn't lose a collision that was
    // found.
    bool isFound = !events.empty();
    attempts.Try([&] { Send(events); });
    // The check stands on the left of the or, so it runs even when a stock has already reported
    // something.
    attempts.Try([&] { isFound = checker->CheckCollision(isFresh) || isFound; });
    attempts.Finish();
    return isFound;
}

// Passes on what the stock checkers found, which m_checker knows nothing of. Handlers and
// thresholds are copied first because a handler may register another or delete this object; no
// member is read once the first one has run. An error in one handler doesn't keep the event from
// the others.
void vxRovanCollisionCheckPlugin::Send(const StockCollisionChecker::Events& events) const
{
    const std::vector<Handler> handlers = m_handlers;
    const std::set<double> depthThresholds = GetAdditionalDepthThresholds();
    misc::Attempts attempts;
    for (const auto& event : events)
        for (const Handler& handler : handlers)
            attempts.Try([&] { SendEvent(*event, *handler, depthThresholds); });
    attempts.Finish();
}

void vxRovanCollisionCheckPlugin::RegisterNotificationHandler(const Handler& handler, bool isRegistered)
{
    m_handlers.push_back(handler);
    m_checker->RegisterNotificationHandler(handler, isRegistered);
}

// Asks each watch once and switches its pair on or off for the coming check, in the general
// checker and in that of the stock.
void vxRovanCollisionCheckPlugin::SwitchTailstocks()
{
    const auto tolerance = static_cast<float>(GetCollisionDetectionTolerance());
    for (Tailstock& tailstock : m_tailstocks)
    {
        // Looked for in both orders, since callers may name the pair either way. Without this, the
        // switch below would turn a left-out pair on again; its watch isn't asked either and keeps
        // its last checked place.
        if (m_leftOutPairs.contains({tailstock.name, tailstock.supportedName}) ||
            m_leftOutPairs.contains({tailstock.supportedName, tailstock.name}))
            continue;
        // The cast to a reference relies on AddCollisionPair, which refuses objects without
        // polygonal geometry before it notes a tail stock.
        const auto getGeometry = [&](const vxstring& name) -> const rovan::mkdPolygonalGeometry&
        { return dynamic_cast<const rovan::mkdPolygonalGeometry&>(*m_parts.at(name).object); };
        const bool isChecked = tailstock.watch.MustBeChecked(
            getGeometry(tailstock.name), getGeometry(tailstock.supportedName), m_machine.Get(), tolerance);
        EnableCollisionPair(tailstock.name, tailstock.supportedName, isChecked);
    }
}

bool vxRovanCollisionCheckPlugin::IsTailstockAligned(const vxstring& tailstock, const vxstring& other) const
{
    return m_machine && TailstockWatch::IsAligned(*m_machine, tailstock, other);
}

// One matching name is enough, on either side of the pair. A watch that has forgotten its place
// and distance takes the tail stock as coming closer, so its next answer is true even on the axis.
void vxRovanCollisionCheckPlugin::ResetTailstockStates(const vxstring& first, const vxstring& second)
{
    const bool areAllMeant = first.empty() && second.empty();
    for (Tailstock& tailstock : m_tailstocks)
        if (areAllMeant || tailstock.name == first || tailstock.name == second || tailstock.supportedName == first ||
            tailstock.supportedName == second)
            tailstock.watch.Forget();
}
