#pragma once

#include <rovan/collision/vxRovanCollisionCheckPlugin.h>
#include <rovan/shell/collision/CollisionColours.h>

#include <misc/core/Attempts.h>

#include <tuple>
#include <variant>

namespace shell
{

/// What a check has found: colours it, marks the move, and tells the handlers.
///
/// Each contact is told once in a move, or at each place where the interpolated mode finds it. The checker is done
/// before anybody is told, so handlers may do anything. They all hear everything, even when one of them throws.
class Contacts
{
public:
    using Event = std::variant<vxRovCollisionEvent, vxRovProximityEvent>;
    using Names = std::vector<misc::vxstring>;
    using Parameters = vxRovanCollisionDetectionParameters;

    Contacts(Core& core, const vxRovanCollisionCheckPlugin& plugin, CollisionColours& colours,
             const Parameters& parameters) noexcept
        : m_core(core), m_plugin(plugin), m_colours(colours), m_parameters(parameters)
    {
    }

    /// All that there is at the place where the simulation stands. Takes the place of what was found before.
    /// @param looksAgain what was told at this place isn't news
    /// @throws the first error of a handler, in the end
    void Report(const std::vector<Event>& events, bool looksAgain);

    /// @param completion of the move, as all below
    void ReportVerifierToolCollision(const opCollection::MovePlace& place, const misc::vxstring& toolName,
                                     const misc::vxstring& otherName, double completion, std::uint32_t flags,
                                     const vxRovanProximityDetectionParameters& distances);

    /// Whether the object collided at the last check.
    [[nodiscard]] bool IsColliding(const misc::vxstring& name) const { return m_colliding.contains(name); }

    /// Others that touch what the first one touches, by its name, since they show parts of it.
    void SetStandIns(std::map<misc::vxstring, Names> standIns) { m_standIns = std::move(standIns); }

    /// Takes back the colours of all that collides.
    void TakeBackColours();
    /// Takes back all colours, and forgets what was told.
    void Forget();

private:
    using NamePair = std::pair<misc::vxstring, misc::vxstring>;
    using Observer = vxRovanPluginNotificationHandler;
    struct Notice;

    /// Which kind of event, and the names of the objects and of their parts.
    using Told = std::tuple<std::size_t, misc::vxstring, misc::vxstring, misc::vxstring, misc::vxstring>;

    struct ToldOfStock
    {
        std::uint32_t blockNr = 0; ///< the same for all pieces of an arc
        double position = 0;       ///< in moves
        std::uint32_t flags = 0;   ///< all that have been told in the block
    };

    [[nodiscard]] bool TakeUntold(const Notice& notice);
    [[nodiscard]] std::uint32_t TakeUntold(const opCollection::MovePlace& place, const NamePair& names,
                                           double completion, std::uint32_t flags);
    [[nodiscard]] std::vector<Event> AddStandIns(const std::vector<Event>& events) const;
    [[nodiscard]] Notice Judge(const Event& event, misc::Attempts& attempts);
    void Highlight(const vxRovCollisionEvent& event, std::uint32_t level);
    [[nodiscard]] bool IsToldAsWarning(const vxRovCollisionEvent& event);
    [[nodiscard]] std::optional<NamePair> FindTailstock(const vxRovObjectInterferenceEvent& event) const;
    void MarkMove(std::uint32_t mark) const;
    void Tell(const Notice& notice, const opCollection::MovePlace& place, double completion,
              misc::Attempts& attempts) const;
    void TellOfPlace(const Event& event, const opCollection::MovePlace& place, double completion,
                     misc::Attempts& attempts) const;

    Core& m_core;
    const vxRovanCollisionCheckPlugin& m_plugin;
    CollisionColours& m_colours;
    const Parameters& m_parameters;

    std::set<misc::vxstring> m_colliding;
    std::uint32_t m_collidingAt = 0; ///< the NCI number of that check; 0 for none

    // What handlers needn't hear again in this move, or at this place.

    std::set<Told> m_told;
    double m_toldUpTo = 0;                          ///< how much of the move was done
    std::map<NamePair, ToldOfStock> m_toldOfStocks; ///< by tool and stock

    std::set<NamePair> m_reported; ///< as collisions
    std::uint32_t m_reportedAt = 0;
    std::map<misc::vxstring, Names> m_standIns;
};

} // namespace shell
