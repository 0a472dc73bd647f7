#pragma once

#include <engines/collision/CheckedObject.h>
#include <engines/collision/ToolPartSafetyDistances.h>
#include <engines/collision/core/PairWatch.h>
#include <engines/collision/vxRovObjectInterferenceEvent.h>

#include <memory>
#include <optional>
#include <vector>

/// What a vxRovCollisionChecker checks all its pairs by.
struct CollisionCheckSettings
{
    std::vector<double> depths = {0}; ///< from which on objects collide, and then those at which it gets worse
    double safetyDistance = 0;
    misc::vxAutoPointer<ToolPartSafetyDistances> toolPartDistances; ///< may be empty
    bool withComponentDetails = false;
};

/// Two objects that must not touch, and what is known of them from earlier checks.
class CheckedPair
{
public:
    using Events = std::vector<std::unique_ptr<const vxRovObjectInterferenceEvent>>;

    /// @param proximityDistances nothing for the safety distance of the settings
    CheckedPair(misc::vxstring first, misc::vxstring second, std::optional<std::vector<double>> proximityDistances,
                bool isSwept);

    [[nodiscard]] const misc::vxstring& GetFirst() const noexcept { return m_first; }
    [[nodiscard]] const misc::vxstring& GetSecond() const noexcept { return m_second; }
    [[nodiscard]] bool IsEnabled() const noexcept { return m_isEnabled; }
    void Enable(bool isEnabled) noexcept { m_isEnabled = isEnabled; }

    /// After a check that left the pair out, and before one that is to work out everything anew.
    void Forget() noexcept { m_watches.clear(); }

    /// Adds what there is to report.
    void Check(const CheckedObject& first, const CheckedObject& second, const CollisionCheckSettings& settings,
               Events& events);

private:
    using Component = CheckedObject::Component;

    struct Watch
    {
        const Component* first;
        const Component* second;
        std::vector<double> distances; ///< from which on it is a near miss, the greatest first
        collision::PairWatch memory;
    };

    struct Finding
    {
        const Watch* watch;
        std::size_t exceededDepths;
        double undercutDistance;
    };
    using Findings = std::vector<Finding>;

    void Prepare(const CheckedObject& first, const CheckedObject& second, const CollisionCheckSettings& settings);
    [[nodiscard]] static double FindUndercutDistance(const Watch& watch, const collision::Way& firstWay,
                                                     const collision::Way& secondWay,
                                                     const collision::PairQuestion& question);
    void Report(const Findings& collisions, const Findings& nearMisses, const CollisionCheckSettings& settings,
                Events& events) const;
    [[nodiscard]] std::vector<double> GetDistances(const Component& first, const Component& second,
                                                   const CollisionCheckSettings& settings) const;

    misc::vxstring m_first;
    misc::vxstring m_second;
    std::optional<std::vector<double>> m_proximityDistances;
    bool m_isSwept;
    bool m_isEnabled = true;
    std::vector<Watch> m_watches; ///< empty when they have to be made anew
    unsigned m_firstVersion = 0;  ///< of the shapes that they are for
    unsigned m_secondVersion = 0;
};
