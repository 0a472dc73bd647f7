#pragma once

#include <rovan/engine/vxDemsaMachineKinematicsProcessor.h>

#include <engines/simulation/vxMachineTreeViewModel.h>

#include <functional>

namespace rovan
{

/// The simulation engine of one simulation. As long as it is off, there is nothing but this object, and all that is
/// asked of it does nothing.
class vxDemsaPlugin
{
public:
    using Processor = misc::vxAutoPointer<vxDemsaMachineKinematicsProcessor>;
    using Node = demsa::vxMachineItemNode;
    using ViewModel = misc::vxAutoPointer<vxDemsaVisualization::vxMachineTreeViewModel>;

    /// It stays on from then on.
    /// @param withVisualization shows what it has in a window of its own, and not in the picture of the simulation
    /// @throws misc::vxException when it is on
    void PowerOn(bool withVisualization);
    [[nodiscard]] bool IsPoweredOn() const noexcept { return !m_engine.IsNull(); }
    [[nodiscard]] bool IsPoweredOnWithoutVisualization() const noexcept { return IsPoweredOn() && !m_hasVisualization; }

    /// Moves the machine in the engine, too. Null while it is off.
    [[nodiscard]] const Processor& GetKinematicsProcessor() const noexcept { return m_processor; }
    /// @throws misc::vxException "Accessing VX_NULL pointer" while it is off
    [[nodiscard]] vxDemsaKinematicTreeAdapter& GetKinematicTreeAdapter() const
    {
        return m_processor->GetKinematicTreeAdapter();
    }

    /// Draws what the engine has. Null while it is off.
    [[nodiscard]] const ViewModel& GetViewModel() const noexcept { return m_viewModel; }

    /// Has the engine know where the machine stands now.
    void Synchronize() const;
    /// Invalid for what it has no node of.
    [[nodiscard]] Node GetNode(const mkdKinematicObject& object) const;

    // While the machine is taken from place to place, the engine's own picture needn't follow, and nothing is cut.
    // These nest: see vxDemsaVisualSyncGuard.

    void SuspendVisualAxisSync();
    void ResumeVisualAxisSync();
    /// Does some work as without guards. For ways on which tools cut, such as when the simulation catches up.
    void WorkUnsuspended(const std::function<void()>& work);
    [[nodiscard]] bool IsVisualAxisSyncSuspended() const noexcept { return m_suspensionCount != 0; }

    /// Whether the engine has no stocks, but the parts that are made of them. It is so at first.
    void SetCuttingDisabled(bool isDisabled);
    /// Has tools cut the stocks or go through them. Nothing without stocks.
    void EnableCutting(bool isEnabled);
    void ResetStockToInitial() const;

    // Contacts

    /// Whether each part of a tool is told by itself.
    void SetToolComponentCollisionDetection(bool isOn) const;
    /// How deep a contact may be before it is one.
    void SetCollisionTolerance(double tolerance);
    /// Pairs with objects of which it has no node are left out.
    void AddCollisionPair(const misc::vxstring& first, const misc::vxstring& second) const;
    void RemoveCollisionPairs() const;
    /// Who hears of contacts at the end of each step and in CheckCollisions; null for nobody, for whom the engine
    /// doesn't look.
    void SetCollisionHandler(vxRovCollisionCheckerNotificationHandler* handler);
    void CheckCollisions() const;

private:
    template <class Change>
    void ChangeOptions(const Change& change);

    misc::vxAutoPointer<demsa::vxEngine> m_engine;
    ViewModel m_viewModel;
    Processor m_processor; ///< goes first
    bool m_hasVisualization = false;
    std::uint32_t m_suspensionCount = 0;
    bool m_isCuttingDisabled = true;
};

/// While it lives, the engine's own picture stays as it is.
class [[nodiscard]] vxDemsaVisualSyncGuard
{
public:
    explicit vxDemsaVisualSyncGuard(vxDemsaPlugin& plugin) : m_plugin(plugin) { m_plugin.SuspendVisualAxisSync(); }
    ~vxDemsaVisualSyncGuard() { m_plugin.ResumeVisualAxisSync(); }
    vxDemsaVisualSyncGuard(const vxDemsaVisualSyncGuard&) = delete;
    vxDemsaVisualSyncGuard& operator=(const vxDemsaVisualSyncGuard&) = delete;

private:
    vxDemsaPlugin& m_plugin;
};

} // namespace rovan
