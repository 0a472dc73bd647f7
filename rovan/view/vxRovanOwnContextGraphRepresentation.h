#pragma once

#include <rovan/notify/vxRovanNotificationDispatcher.h>
#include <rovan/settings/vxRovanStartUpParams.h>
#include <rovan/view/MachineView.h>
#include <rovan/view/vxRovanGraphRepresentation.h>

#include <mmedia/views/vxOpenGLSceneManager.h>

#include <array>
#include <set>

/// The picture of the machine in a window of the host, or in one that nobody sees, from which pictures can be saved.
///
/// It has one view, or up to four that divide the window. They show the same machine, each from where and in which way
/// its user wants.
class vxRovanOwnContextGraphRepresentation final : public vxRovanGraphRepresentation
{
public:
    using Manager = mmedia::vxOpenGLSceneManager;
    using Arena = mmedia::vxOpenGLInteractiveArena;
    /// As vxIRovanViewService::MultiViewLayout has them.
    using Layout = std::uint32_t;
    /// Where the views of each layout are divided, as shares of the window.
    using SliderPositions = std::map<Layout, std::vector<float>>;

    static constexpr std::uint32_t NoView = 0xFFFFFFFF;

    /// @param window the X11 number of the host's; 0 for none
    /// @throws mmedia::vxServiceInitializationException when there is no OpenGL here
    vxRovanOwnContextGraphRepresentation(std::uint32_t window, const vxRovanStartUpParams& params,
                                         const vxRovanNotificationDispatcher& dispatcher);
    ~vxRovanOwnContextGraphRepresentation() override;

    void CreateObjectGraphics(const Object& object) override { UpdateObject(object); }
    void UpdateObject(const Object& object) override { m_stale.insert(&object); }
    /// Colours are read with each frame.
    void SynchronizeViewsObject(const Object&) override {}
    void RemoveObjectGraphics(const Object& object) override;
    void SetVisualState(const Object& object, ObjectGroupVisualState state, std::uint32_t view) override;

    void ShowWorkCoordinatePoints(const WorkCoordinatePoints& points) override;
    void SetShowSceneFlag(bool shows) override;
    void ShowSimulationStatus(bool shows) override;
    [[nodiscard]] bool IsSimulationStatusShown() const override;

    bool SetImmediateUpdate(bool isOn) override { return std::exchange(m_isImmediate, isOn); }
    [[nodiscard]] bool IsImmediateUpdate() const override { return m_isImmediate; }
    void FlushPendingObjectUpdates(bool isForced) override;

    [[nodiscard]] bool IsMultiView() const override { return m_isMultiView; }
    /// NoView for a single one.
    [[nodiscard]] std::uint32_t GetFocusedView() const override;
    void FocusView(std::uint32_t view) override;
    void FollowObject(const Object* object, std::uint32_t view) override;
    void FitAll() override;
    void ResetViewsContent() override;
    [[nodiscard]] Box GetSceneBoundingBox() const override;
    void SetSceneTransform(const Matrix& transform) override;

    // The views

    /// The one that the user works with.
    [[nodiscard]] Arena& GetFocusedArena() const;
    /// Calls for each, also for those that aren't seen at the moment.
    template <class Function>
    void ForEachArena(const Function& function) const
    {
        for (const Manager::Arena& arena : m_arenas)
            if (arena)
                function(*arena);
    }
    [[nodiscard]] Manager& GetSceneManager() noexcept { return m_manager; }

    /// Views that aren't there in a layout keep what they show. Nothing for a single view.
    void SetMultiViewLayout(Layout layout);
    [[nodiscard]] Layout GetMultiViewLayout() const noexcept { return m_layout; }
    [[nodiscard]] std::vector<std::uint32_t> GetLayoutViews(Layout layout) const;
    void SetMultiViewSliderPositions(const SliderPositions& positions);
    [[nodiscard]] SliderPositions GetMultiViewSliderPositions();
    void ResetMultiViewSliderPositions();

    /// Without a window this is the size of the pictures; with one it has the window's.
    void SetSceneSize(const platform::PixelSize& size);
    [[nodiscard]] platform::PixelSize GetSceneSize() const;

    /// Draws all views, whatever waits.
    void Render();

    // How objects are drawn. Those that there are follow when they are updated.

    [[nodiscard]] const rovan::ObjectGraphics::Edges& GetEdges() const noexcept { return m_edges; }
    void SetEdges(const rovan::ObjectGraphics::Edges& edges) noexcept { m_edges = edges; }

private:
    class HostDrawing;

    void AddArena(std::uint32_t view, const vxRovanStartUpParams& params);
    [[nodiscard]] mmedia::vxOpenGLViewGraphContainer::Root MakeViewGraph(Layout layout) const;
    void StoreSliderPositions();
    void ApplySliderPositions();
    void FollowWindowSize();
    void RefreshObjects();

    mmedia::vxOpenGLScene::SceneHandler m_hostDrawing;
    std::shared_ptr<platform::ViewWindow> m_window; ///< null without one
    platform::PixelSize m_size;                     ///< without a window
    std::array<Manager::Arena, ViewCount> m_arenas; ///< the first, and the others when there are several views
    std::vector<rovan::MachineView> m_machines;     ///< in the same order
    std::set<const Object*> m_objects;
    Manager m_manager;
    bool m_isMultiView;
    Layout m_layout = 0;
    SliderPositions m_sliderPositions;
    bool m_isImmediate = true;
    rovan::ObjectGraphics::Edges m_edges;
    std::set<const Object*> m_stale; ///< whose graphics don't show what they are now
};
