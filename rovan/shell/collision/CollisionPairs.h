#pragma once

#include <rovan/collision/vxRovanCollisionCheckPlugin.h>
#include <rovan/shell/core/Core.h>

#include <set>

namespace shell
{

/// Says which objects must not touch each other: those of the machine's collision groups, but for what holds a part,
/// and for parts whose stock is checked instead.
///
/// Where a group names a place at which operations mount something, it means whatever is mounted there.
class CollisionPairs
{
public:
    using Object = rovan::mkdKinematicObject;
    using Names = std::vector<misc::vxstring>;

    using Parameters = vxRovanCollisionDetectionParameters;

    CollisionPairs(const Core& core, vxRovanCollisionCheckPlugin& plugin, const Parameters& parameters) noexcept
        : m_core(core), m_plugin(plugin), m_parameters(parameters)
    {
    }
    CollisionPairs(const CollisionPairs&) = delete;
    CollisionPairs& operator=(const CollisionPairs&) = delete;

    /// Begins anew with the pairs of the machine, and of all that is mounted on it.
    void TakeMachine();
    /// It has just been added to the machine.
    /// @returns whether it has any
    bool AddPairsOf(const Object& object);
    /// Nobody misses it from now on.
    void ForgetObject(const misc::vxstring& name)
    {
        m_removedNames.insert(name);
        Invalidate();
    }

    /// Each object of the one group with each of the other. The user is told of pairs that can't be checked.
    void AddCollisionPairs(const Names& first, const Names& second);
    void RemoveCollisionPairs(const Names& first, const Names& second);

    /// What holds a part may touch it, and what cuts a stock may touch the part within. To be called before each check.
    void LeaveOutPairs();
    /// Pairs, names of objects or settings have changed: what is left out has to be found again.
    void Invalidate() noexcept { m_isCurrent = false; }

private:
    using Pair = std::pair<misc::vxstring, misc::vxstring>;

    void AddCollisionPair(const misc::vxstring& first, const misc::vxstring& second);
    void AddObject(const misc::vxstring& name);
    [[nodiscard]] Names Expand(const Names& names) const;

    [[nodiscard]] const Object* FindObject(const misc::vxstring& name) const;
    [[nodiscard]] Names FindPartners(const Object& object) const;
    void ListStocks();
    [[nodiscard]] std::uint32_t CountStockHandles() const;
    [[nodiscard]] std::set<Pair> FindClampedPairs(const ClampRecords& records) const;
    void AddReplacedPairs(std::set<Pair>& pairs) const;
    [[nodiscard]] bool IsLoneFixture(const misc::vxstring& name) const;

    const Core& m_core;
    vxRovanCollisionCheckPlugin& m_plugin;
    const Parameters& m_parameters;
    std::set<misc::vxstring> m_removedNames;

    // For what is left out

    bool m_isCurrent = false;
    const Core::Operation* m_operation = nullptr; ///< only to be compared
    std::shared_ptr<const ClampRecords> m_records;
    std::vector<const rovan::mkdStockGeometry*> m_stocks;
    std::uint32_t m_stockHandleCount = 0;
};

} // namespace shell
