/*
 * Keeps named objects and the pairs of them to be checked, and turns a check into events for the
 * registered handlers. The public methods forward to Implementation, which holds all state.
 * Shapes, motions and pairs gather there between checks; CheckCollision then goes through the
 * pairs in the order in which they were added, and sends the events only after the last pair. A
 * check uses up the motions told since the one before. Pairs remember what they found, so a
 * setting that changes their answer has to make them forget it.
 */
#include <engines/collision/vxRovCollisionChecker.h>

#include <engines/collision/CheckedPair.h>
#include <engines/collision/sending.h>
#include <engines/collision/vxRovCollisionCheckException.h>

#include <misc/core/Attempts.h>

#include <algorithm>
#include <list>
#include <map>

using misc::vxstring;

// Pairs name their objects instead of owning them, so a pair may be there before its objects are;
// the names are looked up during a check.
class vxRovCollisionChecker::Implementation
{
public:
    Implementation(bool isDynamicNow, double safetyDistance, bool withComponentDetails) : m_isDynamic(isDynamicNow)
    {
        m_settings.safetyDistance = safetyDistance;
        m_settings.withComponentDetails = withComponentDetails;
    }

    // Builds the ascending list of depths for the check: the tolerance, at least 0, then the
    // thresholds beyond it. A tolerance of 0.1 with thresholds 0.05, 0.1, 0.5 and 2 gives 0.1, 0.5
    // and 2. The values as given are kept apart for the getters.
    void SetTolerance(double tolerance, const std::set<double>& depthThresholds)
    {
        m_tolerance = tolerance;
        m_depthThresholds = depthThresholds;
        m_settings.depths = {std::max(0.0, tolerance)}; // in this order also for what is no number
        std::ranges::copy_if(depthThresholds,
                             std::back_inserter(m_settings.depths),
                             [this](double threshold) { return threshold > m_settings.depths[0]; });
        // What the pairs remember was judged by the old depths.
        ForgetPairs();
    }

    [[nodiscard]] CheckedObject* FindObject(const vxstring& name)
    {
        const auto found = m_objects.find(name);
        return found == m_objects.end() ? nullptr : &found->second;
    }

    // A known name keeps its object with all its state. Only a new one changes the version, since
    // a pair may have looked for that name in vain before.
    [[nodiscard]] CheckedObject& GetOrAddObject(const vxstring& name)
    {
        const auto [entry, isNew] = m_objects.try_emplace(name, name);
        if (isNew)
            ++m_objectsVersion;
        return entry->second;
    }

    // Leaves the pairs alone: the caller has to remove those of this object first. The object
    // itself is moved aside, not destroyed, and lives until the next check ends.
    void RemoveObject(const vxstring& name)
    {
        if (auto node = m_objects.extract(name))
            m_removedObjects.push_back(std::move(node.mapped()));
        // With no object left, the next mesh that has triangles decides on the units anew.
        if (m_objects.empty())
            m_units.reset();
        ++m_objectsVersion;
    }

    // The first mesh with triangles sets the units, also for the tools that were added before it.
    // An empty mesh must not decide, because the one that stands in for an empty pointer is metric
    // whatever the machine is.
    void AddMesh(const vxstring& name, const cadcam::vxTMesh<float>& mesh)
    {
        CheckedObject& object = GetOrAddObject(name);
        object.SetMesh(mesh);
        if (m_units || mesh.GetNumberOfTriangles() == 0)
            return;
        m_units = mesh.GetUnits();
        for (auto& [otherName, other] : m_objects)
            other.SetToolUnits(*m_units);
    }

    // Passes on either a tool with its tolerance or a map of part meshes; the arguments choose the
    // overload of SetTool. While no units are known, the tool waits for AddMesh to hand them over.
    template <class... Shape>
    void AddTool(const vxstring& name, const Shape&... shape)
    {
        CheckedObject& object = GetOrAddObject(name);
        object.SetTool(shape...);
        if (m_units)
            object.SetToolUnits(*m_units);
    }

    // Takes the question as a pointer to a member function. The names come out sorted, as the map
    // holds them.
    [[nodiscard]] std::vector<vxstring> FindObjects(bool (CheckedObject::*is)() const noexcept) const
    {
        std::vector<vxstring> names;
        for (const auto& [name, object] : m_objects)
            if ((object.*is)())
                names.push_back(name);
        return names;
    }

    // A pair that replaces another goes to the end of the order and starts without memories. It
    // takes the dynamic setting of this moment. An object is never paired with itself.
    void AddPair(const vxstring& first, const vxstring& second, std::optional<std::vector<double>> distances)
    {
        RemovePair(first, second);
        if (first == second)
            return;
        m_pairs.emplace_back(CheckedPair(first, second, std::move(distances), m_isDynamic));
        // The index holds list iterators, which stay valid while other pairs come and go; a vector
        // would break them.
        m_pairsByNames.emplace(Order(first, second), std::prev(m_pairs.end()));
    }

    [[nodiscard]] CheckedPair* FindPair(const vxstring& first, const vxstring& second) const
    {
        const auto found = m_pairsByNames.find(Order(first, second));
        return found == m_pairsByNames.end() ? nullptr : &found->second->pair;
    }

    void RemovePair(const vxstring& first, const vxstring& second)
    {
        const auto found = m_pairsByNames.find(Order(first, second));
        if (found == m_pairsByNames.end())
            return;
        // The list entry goes first, as its iterator is stored in the index entry that is erased
        // next.
        m_pairs.erase(found->second);
        m_pairsByNames.erase(found);
    }

    // Returns copies of the names, so the caller can remove these pairs while it goes through the
    // result.
    [[nodiscard]] std::vector<NamePair> FindPairsOf(const vxstring& name) const
    {
        std::vector<NamePair> found;
        for (const PairEntry& entry : m_pairs)
            if (entry.pair.GetFirst() == name || entry.pair.GetSecond() == name)
                found.emplace_back(entry.pair.GetFirst(), entry.pair.GetSecond());
        return found;
    }

    // Leaves out pairs with an object that isn't there, whereas a check reports an error for them.
    [[nodiscard]] std::vector<NamePair> GetEnabledPairs() const
    {
        const auto isEnabled = [this](const vxstring& name)
        {
            const auto object = m_objects.find(name);
            return object != m_objects.end() && object->second.IsEnabled();
        };
        std::vector<NamePair> enabled;
        for (const PairEntry& entry : m_pairs)
            if (entry.pair.IsEnabled() && isEnabled(entry.pair.GetFirst()) && isEnabled(entry.pair.GetSecond()))
                enabled.emplace_back(entry.pair.GetFirst(), entry.pair.GetSecond());
        return enabled;
    }

    void ForgetPairs()
    {
        for (PairEntry& entry : m_pairs)
            entry.pair.Forget();
    }

    // Sorts motions into stages: those in one stage run side by side, later stages follow. If A
    // moves, then B, then A again, the first two share stage 0; the second move of A opens stage
    // 1, and the next one of B joins it there.
    void Move(CheckedObject& object, const Matrix& from, const Matrix& to)
    {
        if (object.GetWay().GetStageCount() > m_stage) // it has moved in this one: the next round begins
            ++m_stage;
        object.Move(from, to, m_stage);
    }

    void BeginNextStage() noexcept { ++m_stage; }

    /// @param attempts takes the errors of pairs; all others are checked all the same
    [[nodiscard]] CheckedPair::Events CheckAll(misc::Attempts& attempts)
    {
        CheckedPair::Events events;
        for (PairEntry& entry : m_pairs)
            try
            {
                Check(entry, events);
            }
            catch (...)
            {
                // A check that was broken off may leave half a result, which the next one must not
                // rely on.
                entry.pair.Forget();
                // Throws the current exception again inside Try, which can then catch it; this
                // works only within the catch block.
                attempts.Try([] { throw; });
            }
        for (auto& [name, object] : m_objects)
            object.ForgetWay();
        m_removedObjects.clear();
        m_stage = 0;
        return events;
    }

    // The version can stay as it is: no pair is left that could hold a pointer to a destroyed
    // object, and new pairs look theirs up first.
    void Reset()
    {
        m_pairs.clear();
        m_pairsByNames.clear();
        m_objects.clear();
        m_units.reset();
        m_stage = 0;
    }

    CollisionCheckSettings m_settings;
    // As given, even if negative; the check goes by the first of the depths in m_settings.
    double m_tolerance = 0;
    std::set<double> m_depthThresholds;
    bool m_isDynamic;
    std::vector<Handler> m_handlers;

private:
    // A pair with the objects it found last, so that the names needn't be looked up in every
    // check.
    struct PairEntry
    {
        explicit PairEntry(CheckedPair checkedPair) : pair(std::move(checkedPair)) {}

        CheckedPair pair;
        const CheckedObject* first = nullptr; ///< null when there is no such object
        const CheckedObject* second = nullptr;
        // Starts at 0 while m_objectsVersion starts at 1, so the first check of a pair always
        // looks its objects up.
        std::size_t objectsVersion = 0; ///< for which they were looked up
    };

    // Gives both ways round the same key: B with A is found under A with B. The pair itself keeps
    // the order in which it was told.
    static NamePair Order(const vxstring& first, const vxstring& second)
    {
        return first < second ? NamePair(first, second) : NamePair(second, first);
    }

    // Decides whether the pair is looked at, and makes sure that both objects are there before
    // they are used.
    void Check(PairEntry& entry, CheckedPair::Events& events)
    {
        // The pointers hold as long as the version does, since map entries stay where they are
        // when others are added.
        if (entry.objectsVersion != m_objectsVersion)
        {
            entry.first = FindObject(entry.pair.GetFirst());
            entry.second = FindObject(entry.pair.GetSecond());
            entry.objectsVersion = m_objectsVersion;
        }
        // A missing object doesn't count as switched off, so it gets as far as the demand below
        // and throws there.
        const auto isSwitchedOff = [](const CheckedObject* object)
        { return object != nullptr && !object->IsEnabled(); };
        if (!entry.pair.IsEnabled() || isSwitchedOff(entry.first) || isSwitchedOff(entry.second))
        {
            entry.pair.Forget(); // what happens until it is switched on again goes unseen
            return;
        }
        const auto demand = [](const CheckedObject* object, const vxstring& name)
        {
            if (object == nullptr || !object->CanBeChecked())
                throw vxCollisionCheckFormatException(vxRovCollisionCheckException::CantCheckObject, name);
        };
        // Comes after the switches, so an object without a usable shape does no harm while it is
        // switched off.
        demand(entry.first, entry.pair.GetFirst());
        demand(entry.second, entry.pair.GetSecond());
        entry.pair.Check(*entry.first, *entry.second, m_settings, events);
    }

    std::map<vxstring, CheckedObject> m_objects;
    std::vector<CheckedObject> m_removedObjects; ///< until the next check: most of them come back with the same mesh
    std::size_t m_objectsVersion = 1;            ///< changes when one comes or goes
    std::optional<measures::vxMeasurable::Units> m_units; ///< of the machine, as its first mesh tells
    std::list<PairEntry> m_pairs;                         ///< in the order in which they were added
    std::map<NamePair, std::list<PairEntry>::iterator> m_pairsByNames;
    std::size_t m_stage = 0; ///< of the motions since the last check
};

// The tolerance takes the same way as a later change, so the depths are filled before the first
// check.
vxRovCollisionChecker::vxRovCollisionChecker(const double& tolerance, const std::set<double>& depthThresholds,
                                             bool isDynamic, bool, const double& safetyDistance,
                                             bool withComponentDetails, const vxstring&)
    : m_implementation(std::make_unique<Implementation>(isDynamic, safetyDistance, withComponentDetails))
{
    m_implementation->SetTolerance(tolerance, depthThresholds);
}

vxRovCollisionChecker::vxRovCollisionChecker(const double& tolerance, const std::set<double>& depthThresholds,
                                             const double& safetyDistance, bool, const vxstring& name)
    : vxRovCollisionChecker(tolerance, depthThresholds, false, true, safetyDistance, false, name)
{
}

// Stands here because the unique_ptr can delete Implementation only where that class is complete.
vxRovCollisionChecker::~vxRovCollisionChecker() = default;

void vxRovCollisionChecker::AddObject(const vxstring& name, const Mesh& mesh)
{
    m_implementation->AddMesh(name, mesh ? *mesh : cadcam::vxTMesh<float>(measures::vxMeasurable::Units::Metric));
}

void vxRovCollisionChecker::AddObject(const vxstring& name, const Tool& tool, const double& meshTolerance)
{
    m_implementation->AddTool(name, *tool, meshTolerance);
}

void vxRovCollisionChecker::AddObject(const vxstring& name, const std::map<std::int32_t, Mesh>& toolParts)
{
    m_implementation->AddTool(name, toolParts);
}

// The pairs have to go too: one that stayed would make the next check throw for want of its
// object.
void vxRovCollisionChecker::RemoveObject(const vxstring& name)
{
    RemoveCollisionPairsInvolvingGivenObject(name);
    m_implementation->RemoveObject(name);
}

bool vxRovCollisionChecker::IsObjectAdded(const vxstring& name) const
{
    return m_implementation->FindObject(name) != nullptr;
}

bool vxRovCollisionChecker::IsTool(const vxstring& name) const
{
    const CheckedObject* const object = m_implementation->FindObject(name);
    return object != nullptr && object->IsTool();
}

bool vxRovCollisionChecker::IsObjectEnabled(const vxstring& name) const
{
    const CheckedObject* const object = m_implementation->FindObject(name);
    return object != nullptr && object->IsEnabled();
}

std::vector<vxstring> vxRovCollisionChecker::FindOpenObjects() const
{
    return m_implementation->FindObjects(&CheckedObject::HasOpenPieces);
}

// Needs no word to the pairs, which read the switch of their objects in each check.
void vxRovCollisionChecker::EnableObject(const vxstring& name, bool isEnabled)
{
    if (CheckedObject* const object = m_implementation->FindObject(name))
        object->Enable(isEnabled);
}

// No list at all means the safety distance, unlike an empty list, which means no near misses.
void vxRovCollisionChecker::AddCollisionPair(const vxstring& first, const vxstring& second)
{
    m_implementation->AddPair(first, second, std::nullopt);
}

void vxRovCollisionChecker::AddCollisionPair(const vxstring& first, const vxstring& second,
                                             const std::vector<double>& proximityDistances)
{
    m_implementation->AddPair(first, second, proximityDistances);
}

std::vector<vxRovCollisionChecker::NamePair> vxRovCollisionChecker::GetEnabledPairs() const
{
    return m_implementation->GetEnabledPairs();
}

void vxRovCollisionChecker::EnableCollisionPair(const vxstring& first, const vxstring& second, bool isEnabled)
{
    if (CheckedPair* const pair = m_implementation->FindPair(first, second))
        pair->Enable(isEnabled);
}

void vxRovCollisionChecker::RemoveCollisionPair(const vxstring& first, const vxstring& second)
{
    m_implementation->RemovePair(first, second);
}

std::vector<vxRovCollisionChecker::NamePair>
vxRovCollisionChecker::RemoveCollisionPairsInvolvingGivenObject(const vxstring& name)
{
    std::vector<NamePair> removed = m_implementation->FindPairsOf(name);
    for (const auto& [first, second] : removed)
        m_implementation->RemovePair(first, second);
    return removed;
}

void vxRovCollisionChecker::ObjectChanged(const vxstring& name, const Matrix& place)
{
    if (CheckedObject* const object = m_implementation->FindObject(name))
        object->Place(place);
}

// Goes through Implementation, because the stage of this motion depends on what has moved before.
void vxRovCollisionChecker::ObjectChanged(const vxstring& name, const Matrix& from, const Matrix& to)
{
    if (CheckedObject* const object = m_implementation->FindObject(name))
        m_implementation->Move(*object, from, to);
}

void vxRovCollisionChecker::BeginNextPiece()
{
    m_implementation->BeginNextStage();
}

// Errors of pairs and of handlers gather in attempts and come out in Finish, after each event has
// gone to each handler. When Finish throws, the caller gets no return value.
bool vxRovCollisionChecker::CheckCollision(bool isFresh)
{
    if (isFresh)
        m_implementation->ForgetPairs();
    misc::Attempts attempts;
    const CheckedPair::Events events = m_implementation->CheckAll(attempts);

    // Handlers may do anything, even delete this checker: from here on only what is copied is used.
    const std::vector<Handler> handlers = m_implementation->m_handlers;
    const std::set<double> depthThresholds = m_implementation->m_depthThresholds;
    for (const auto& event : events)
        for (const Handler& handler : handlers)
            attempts.Try([&] { SendEvent(*event, *handler, depthThresholds); });
    attempts.Finish();
    return !events.empty();
}

void vxRovCollisionChecker::Reset()
{
    m_implementation->Reset();
}

void vxRovCollisionChecker::SetCollisionDetectionTolerance(const double& tolerance,
                                                           const std::set<double>& depthThresholds)
{
    m_implementation->SetTolerance(tolerance, depthThresholds);
}

// Returns what was set: after -1 it says -1, though checks use 0.
const double& vxRovCollisionChecker::GetCollisionDetectionTolerance() const noexcept
{
    return m_implementation->m_tolerance;
}

const std::set<double>& vxRovCollisionChecker::GetAdditionalDepthThresholds() const noexcept
{
    return m_implementation->m_depthThresholds;
}

// Nothing to forget here: pairs that exist keep the setting they were added with.
void vxRovCollisionChecker::SetDynamicCollisionEnabled(bool isEnabled)
{
    m_implementation->m_isDynamic = isEnabled;
}

bool vxRovCollisionChecker::IsDynamicCollisionEnabled() const noexcept
{
    return m_implementation->m_isDynamic;
}

const double& vxRovCollisionChecker::GetSafetyDistance() const noexcept
{
    return m_implementation->m_settings.safetyDistance;
}

// A pair that hasn't moved would otherwise go on answering for the old distance.
void vxRovCollisionChecker::SetSafetyDistance(double distance)
{
    m_implementation->m_settings.safetyDistance = distance;
    m_implementation->ForgetPairs();
}

void vxRovCollisionChecker::SetToolPartSafetyDistances(const misc::vxAutoPointer<ToolPartSafetyDistances>& distances)
{
    m_implementation->m_settings.toolPartDistances = distances;
    m_implementation->ForgetPairs();
}

const misc::vxAutoPointer<ToolPartSafetyDistances>& vxRovCollisionChecker::GetToolPartSafetyDistances() const noexcept
{
    return m_implementation->m_settings.toolPartDistances;
}

// A handler registered twice hears each event twice. One registered during a check hears nothing
// until the next, as the list was copied before sending.
void vxRovCollisionChecker::RegisterNotificationHandler(const Handler& handler, bool)
{
    m_implementation->m_handlers.push_back(handler);
}
