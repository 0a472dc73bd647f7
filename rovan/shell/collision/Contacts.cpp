#include <rovan/shell/collision/Contacts.h>

#include <rovan/messages/vxRovanResource.h>
#include <rovan/messages/warningkinds.h>

#include <engines/collision/sending.h>
#include <engines/collision/vxCollisionCheckHelper.h>

#include <misc/core/Attempts.h>
#include <misc/messages/FillInserts.h>

#include <algorithm>

namespace shell
{

using misc::vxstring;
using rovan::mkdObjectType;

namespace
{

const vxRovObjectInterferenceEvent& GetBase(const Contacts::Event& event)
{
    // Names and components are in the base that all kinds of event share, so callers can read them
    // without knowing the kind.
    return std::visit([](const auto& kind) -> const vxRovObjectInterferenceEvent& { return kind; }, event);
}

/// What the verifier says of the parts of a tool.
struct ToolPartFlags
{
    // One bit of the flags that ReportVerifierToolCollision receives, as is the next.
    std::uint32_t collision;
    std::uint32_t proximity; ///< 0 for none
    vxstring (*getName)();
    const double& (vxRovanProximityDetectionParameters::*getDistance)() const;
};

// The cutting part has neither a proximity bit nor a distance, so getDistance may be called only
// after the proximity bit was found set. For the others, the proximity bit is the collision bit
// moved up by four: 0x2 becomes 0x20.
constexpr ToolPartFlags AllToolParts[] = {{0x1, 0, vxCollisionCheckHelper::GetToolCuttingPartID, nullptr},
                                          {0x2,
                                           0x20,
                                           vxCollisionCheckHelper::GetToolNonCuttingPartID,
                                           &vxRovanProximityDetectionParameters::GetToolShaftProximityThreshold},
                                          {0x4,
                                           0x40,
                                           vxCollisionCheckHelper::GetToolArborPartID,
                                           &vxRovanProximityDetectionParameters::GetToolArborProximityThreshold},
                                          {0x8,
                                           0x80,
                                           vxCollisionCheckHelper::GetToolHolderPartID,
                                           &vxRovanProximityDetectionParameters::GetToolHolderProximityThreshold}};

} // namespace

/// What the handlers are to be told.
struct Contacts::Notice
{
    // It is kept beside a warning too, because TakeUntold reads the names and components from it.
    Event event;
    vxstring warning = {}; ///< instead of the event, unless it is empty
};

std::vector<Contacts::Event> Contacts::AddStandIns(const std::vector<Event>& events) const
{
    if (m_standIns.empty())
        return events;
    std::vector<Event> all;
    const auto add = [&](const Event& event, const vxstring& name, auto setObject, auto setComponent)
    {
        const auto found = m_standIns.find(name);
        if (found == m_standIns.end())
            return false;
        for (const vxstring& standIn : found->second)
            std::visit(
                [&](auto& copy)
                {
                    (copy.*setObject)(standIn);
                    (copy.*setComponent)(standIn);
                },
                all.emplace_back(event));
        return true;
    };
    using Base = vxRovObjectInterferenceEvent;
    for (const Event& event : events)
    {
        all.push_back(event);
        if (!add(event,
                 GetBase(event).GetFirstObjectId(),
                 &Base::SetFirstObjectId,
                 &Base::SetFirstObjectCollidingComponentId))
            add(event,
                GetBase(event).GetSecondObjectId(),
                &Base::SetSecondObjectId,
                &Base::SetSecondObjectCollidingComponentId);
    }
    return all;
}

void Contacts::Report(const std::vector<Event>& events, bool looksAgain)
{
    // Outside automatic mode, or after a move applied by the host, 0 stands for no known move.
    const std::uint32_t number =
        m_core.settings.isInAutomaticMode && !m_core.hasAppliedHostMove ? m_core.GetCurrentNciNr() : 0;
    const double completion = m_core.position.completion;
    // Stores the new number and compares it with the last one: 57 after 57 is the same move, but 0
    // after 0 never is.
    const bool isSameMove = std::exchange(m_collidingAt, number) == number && number != 0;
    const bool tellsPlaces = m_parameters.GetMode() == Parameters::Interpolated;
    const bool staysColoured = isSameMove && tellsPlaces;
    const double toldUpTo = std::exchange(m_toldUpTo, completion);
    // What was told stays told while the move advances, as from 0.3 to 0.4; falling back to 0.2
    // means that it runs again, and everything is told anew. In Interpolated mode each place is
    // told afresh, except when the same place is looked at again.
    const bool goesOn = (!tellsPlaces && completion > toldUpTo) || (looksAgain && completion == toldUpTo);
    if (!isSameMove || !goesOn)
        m_told.clear();
    // Judge fills the emptied set again, and the old one shows below whose colours have to go.
    const std::set<vxstring> before = std::exchange(m_colliding, {});
    misc::Attempts attempts; // what can't be coloured is told all the same
    // This has to come before Judge, which colours again the tools that still collide.
    attempts.Try([&] { m_colours.RestoreTools(); });

    std::vector<Notice> notices;
    // Judge also runs for events that turn out to be told already, because colours and marks are
    // needed each time.
    for (const Event& event : AddStandIns(events))
        if (Notice notice = Judge(event, attempts); TakeUntold(notice))
            notices.push_back(std::move(notice));
    // Objects that stay coloured go back into the set, or no later call would know that they have
    // to be restored.
    for (const vxstring& name : before)
        if (staysColoured)
            m_colliding.insert(name);
        else if (!m_colliding.contains(name))
            attempts.Try([&] { m_colours.RestoreObject(name); });

    // Handlers may unload the programme or move the position, so both are held here. Holding the
    // programme also keeps a new one from getting its address, on which the comparison below
    // depends.
    const std::shared_ptr<Programme> programme = m_core.programme;
    const opCollection::MovePlace place = m_core.position;
    for (const Notice& notice : notices)
        if (m_core.programme == programme) // else a handler has unloaded it
            Tell(notice, place, completion, attempts);
    attempts.Finish();
}

/// Who has heard that two parts have touched needn't hear that they are near, nor that one supports the other. Who has
/// only been warned still has to hear of a collision.
bool Contacts::TakeUntold(const Notice& notice)
{
    const vxRovObjectInterferenceEvent& base = GetBase(notice.event);
    const auto getKey = [&](std::size_t kind)
    {
        return Told(kind,
                    base.GetFirstObjectId(),
                    base.GetFirstObjectCollidingComponentId(),
                    base.GetSecondObjectId(),
                    base.GetSecondObjectCollidingComponentId());
    };
    // Only the index of this empty event matters: it gives the number of the collision kind
    // without relying on the order of the variant.
    const std::size_t collision = Event(vxRovCollisionEvent({}, {}, 0, 0)).index();
    // One past the last event index, so a warning has a key of its own and doesn't silence a later
    // collision.
    constexpr std::size_t Warning = std::variant_size_v<Event>;
    // A told collision hides all that follows for the same components, and nothing more is
    // recorded then. Otherwise the insertion succeeds only for a key that is new.
    return !m_told.contains(getKey(collision)) &&
           m_told.insert(getKey(notice.warning.empty() ? notice.event.index() : Warning)).second;
}

Contacts::Notice Contacts::Judge(const Event& event, misc::Attempts& attempts)
{
    const auto* const collision = std::get_if<vxRovCollisionEvent>(&event);
    if (collision == nullptr)
    {
        // Proximity leaves a mark on the move but no colour, and isn't counted among the
        // colliding.
        MarkMove(Core::Move::ProximityMark);
        return {event};
    }
    const NamePair names(collision->GetFirstObjectId(), collision->GetSecondObjectId());
    m_colliding.insert({names.first, names.second});
    // This has to be asked before the pair is recorded below, since it clears m_reported when the
    // move has changed and then looks the pair up there.
    const bool isWarning = IsToldAsWarning(*collision);
    if (!isWarning)
        attempts.Try([&]
                     { Highlight(*collision, GetDepthLevel(*collision, m_plugin.GetAdditionalDepthThresholds())); });
    else if (m_parameters.IsCollisionColoringForTailstockWarningsEnabled())
        attempts.Try([&] { Highlight(*collision, CollisionColours::TailstockLevel); });
    MarkMove(Core::Move::CollisionMark);
    if (!isWarning)
    {
        // From now on, a tail stock and its part that have collided count as a collision for the
        // rest of the move.
        m_reported.insert(names);
        return {event};
    }
    constexpr unsigned int TailstockText = 206;
    // There is always a value here, for IsToldAsWarning returns true only if FindTailstock has
    // found one.
    const NamePair tailstock = *FindTailstock(*collision);
    return {event,
            misc::FillInserts(rovan::Messages::GetMsg(u"vxRovan", TailstockText), {tailstock.first, tailstock.second})};
}

void Contacts::Highlight(const vxRovCollisionEvent& event, std::uint32_t level)
{
    if (!m_parameters.IsCollisionColoringEnabled())
        return;
    const auto highlight = [&](const vxstring& name, const vxstring& component)
    {
        const bool isPartKnown = m_parameters.IsObjectComponentsCollisionDetailsComputingEnabled() && component != name;
        m_colours.Highlight(name, component, level, isPartKnown);
    };
    highlight(event.GetFirstObjectId(), event.GetFirstObjectCollidingComponentId());
    highlight(event.GetSecondObjectId(), event.GetSecondObjectCollidingComponentId());
}

/// The tail stock, and the part that it supports, when these two are what has touched.
std::optional<Contacts::NamePair> Contacts::FindTailstock(const vxRovObjectInterferenceEvent& event) const
{
    const auto isOfType = [&](const vxstring& name, rovan::mkdObjectTypes types)
    {
        const auto found = m_core.processor.GetObjectMap().find(name);
        return found != m_core.processor.GetObjectMap().end() && types.Contains(found->second.type);
    };
    constexpr rovan::mkdObjectTypes Supported = mkdObjectType::WorkPiece | mkdObjectType::StockGeometry;
    // Either object of the event may be the tail stock, so both orders are tried; in the result it
    // always comes first.
    for (const auto& [tailstock, part] : {NamePair(event.GetFirstObjectId(), event.GetSecondObjectId()),
                                          NamePair(event.GetSecondObjectId(), event.GetFirstObjectId())})
        if (isOfType(tailstock, mkdObjectType::TailStock) && isOfType(part, Supported))
            return NamePair(tailstock, part);
    return std::nullopt;
}

/// A tail stock on its axis may touch the part, unless it has collided with it in the same move.
bool Contacts::IsToldAsWarning(const vxRovCollisionEvent& event)
{
    const std::optional<NamePair> tailstock = FindTailstock(event);
    if (!tailstock)
        return false;
    // The record is cleared at the first contact of a tail stock in a new move; other contacts
    // don't get this far.
    if (const std::uint32_t number = m_core.GetCurrentNciNr(); std::exchange(m_reportedAt, number) != number)
        m_reported.clear();
    const auto& [name, part] = *tailstock;
    // Judge records names in the order of the event, hence the search for both orders.
    return m_plugin.IsTailstockAligned(name, part) && !m_reported.contains({name, part}) &&
           !m_reported.contains({part, name});
}

void Contacts::MarkMove(std::uint32_t mark) const
{
    Core::Move* const move = m_core.GetCurrentMove();
    // Adding the bit with OR keeps the marks that the move already has.
    if (move != nullptr && m_core.settings.isInAutomaticMode)
        move->SetAdditionalInfo(move->GetAdditionalInfo() | mark);
}

void Contacts::Tell(const Notice& notice, const opCollection::MovePlace& place, double completion,
                    misc::Attempts& attempts) const
{
    const vxRovanNotificationDispatcher& dispatcher = m_core.dispatcher;
    // A warning takes the place of the event altogether, so handlers get neither the place nor the
    // collision.
    if (!notice.warning.empty())
        return attempts.Try(
            [&, warning = misc::vxWarningMessage{rovan::TailStockWarning, notice.warning}]
            { dispatcher.BroadcastToAll([&](Observer& observer) { observer.OnWarningMessage(warning); }); });
    TellOfPlace(notice.event, place, completion, attempts);
    const auto tell = [&](Observer& observer)
    {
        if (const auto* const collision = std::get_if<vxRovCollisionEvent>(&notice.event))
            observer.OnCollisionEvent(*collision);
        else
            observer.OnProximityEvent(std::get<vxRovProximityEvent>(notice.event));
    };
    attempts.Try([&] { dispatcher.BroadcastToAll(tell); });
}

void Contacts::TellOfPlace(const Event& event, const opCollection::MovePlace& place, double completion,
                           misc::Attempts& attempts) const
{
    const vxRovanNotificationDispatcher& dispatcher = m_core.dispatcher;
    // Iterators are made from the remembered place, as an earlier handler may have changed the
    // current position.
    const auto operation = m_core.GetOperationIterator(place.operation);
    const auto move = m_core.GetMoveIterator(place.move);
    if (const auto* const collision = std::get_if<vxRovCollisionEvent>(&event))
        attempts.Try([&] { dispatcher.NotifyCollisionEvent(*collision, operation, move, completion); });
    else
        attempts.Try(
            [&]
            { dispatcher.NotifyProximityEvent(std::get<vxRovProximityEvent>(event), operation, move, completion); });
}

/// The flags that handlers haven't heard of in this move, unless the simulation does it once more.
std::uint32_t Contacts::TakeUntold(const opCollection::MovePlace& place, const NamePair& names, double completion,
                                   std::uint32_t flags)
{
    const std::uint32_t number = place.move.IsEnd() ? 0 : place.move->GetBlockNr();
    // Number and completion together order places across moves: a quarter into move 12 is 12.25,
    // which lies before the start of move 13.
    const double position = place.move.IsEnd() ? 0 : place.move->GetNciNr() + completion;
    ToldOfStock& told = m_toldOfStocks[names];
    // The memory lasts only while the same block advances. Another block, a place reached once
    // more or Interpolated mode starts it afresh.
    if (number == 0 || number != told.blockNr || position <= told.position ||
        m_parameters.GetMode() == Parameters::Interpolated)
        told.flags = 0;
    // With flags 0x6, of which 0x2 has been told, 0x4 is left to tell.
    const std::uint32_t untold = flags & ~told.flags;
    told = {number, position, told.flags | flags};
    // A told collision covers nearness as well: 0x2 also sets 0x20, so a tool that draws back
    // within the block isn't reported as near.
    for (const ToolPartFlags& part : AllToolParts)
        if ((flags & part.collision) != 0)
            told.flags |= part.proximity;
    return untold;
}

void Contacts::ReportVerifierToolCollision(const opCollection::MovePlace& place, const vxstring& toolName,
                                           const vxstring& otherName, double completion, std::uint32_t flags,
                                           const vxRovanProximityDetectionParameters& distances)
{
    const std::uint32_t untold = TakeUntold(place, {toolName, otherName}, completion, flags);
    const std::shared_ptr<Programme> programme = m_core.programme;
    std::uint32_t marks = 0;
    std::vector<Event> events;
    misc::Attempts attempts;
    for (const ToolPartFlags& part : AllToolParts)
    {
        // The name of the part in brackets is what CollisionColours searches for when it has to
        // find the part.
        const vxstring component = toolName + u" (" + part.getName() + u")";
        // Marks and colours follow all flags, not just the untold ones, so each move shows its
        // collisions though handlers hear of them once.
        if ((flags & part.proximity) != 0)
            marks |= Core::Move::ProximityMark;
        if ((flags & part.collision) != 0)
        {
            marks |= Core::Move::ToolCollisionMark;
            vxRovCollisionEvent event(toolName, otherName, 0, 0);
            event.SetFirstObjectCollidingComponentId(component);
            if ((untold & part.collision) != 0)
                events.emplace_back(event);
            if (m_parameters.IsCollisionColoringEnabled())
                attempts.Try([&] { m_colours.Highlight(toolName, component, 0, true); });
        }
        else if ((untold & part.proximity) != 0)
        {
            // Reached only with a proximity bit set, so the part has a distance to ask for.
            vxRovProximityEvent event(toolName, otherName, (distances.*part.getDistance)());
            event.SetFirstObjectCollidingComponentId(component);
            events.emplace_back(event);
        }
    }
    // At the end there is no move to mark, though handlers are still told.
    if (!place.move.IsEnd())
        place.move->SetAdditionalInfo(place.move->GetAdditionalInfo() | marks);
    for (const Event& event : events)
        if (m_core.programme == programme)
            TellOfPlace(event, place, completion, attempts);
    // Handlers are called only if something is new, but then they get all flags, including those
    // that they know.
    if (untold != 0 && m_core.programme == programme)
    {
        const auto operation = m_core.GetOperationIterator(place.operation);
        const auto move = m_core.GetMoveIterator(place.move);
        const auto tell = [&](Observer& observer)
        { observer.OnVerificationFailed(operation, move, toolName, otherName, completion, flags); };
        attempts.Try([&] { m_core.dispatcher.BroadcastToAll(tell); });
    }
    attempts.Finish();
}

void Contacts::TakeBackColours()
{
    m_colours.RestoreTools();
    // The names stay in the set, so a later Report still finds them among the former ones.
    for (const vxstring& name : m_colliding)
        m_colours.RestoreObject(name);
}

void Contacts::Forget()
{
    // Colours have to go before the set is cleared, because the names to restore are read from it.
    TakeBackColours();
    m_colliding.clear();
    m_collidingAt = 0;
    m_told.clear();
    m_toldOfStocks.clear();
    m_reported.clear();
    m_reportedAt = 0;
}

} // namespace shell
