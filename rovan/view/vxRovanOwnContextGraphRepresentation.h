#pragma once

#include <rovan/view/EngineWindow.h>
#include <rovan/view/MachinePicture.h>
#include <rovan/view/SpindleArrows.h>

#include <mmedia/views/vxOpenGLSceneManager.h>

#include <misc/input/vxKeyMappingService.h>

#include <platform/SpaceMouse.h>

#include <array>

namespace mmedia
{
class duZAPluginInteractor;
}
namespace platform
{
struct WindowEvent;
}
namespace rovan
{
class PictureHost;
}

/// The picture of the machine in a window of the host, or in one that nobody sees, from which pictures can be saved.
///
/// It has one view, or up to four that divide the window. They show the same machine, each from where and in which way
/// its user wants.
class vxRovanOwnContextGraphRepresentation final : public MachinePicture
{
public:
    using Manager = mmedia::vxOpenGLSceneManager;
    using Arena = mmedia::vxOpenGLInteractiveArena;
    /// The layouts that vxIRovanViewService::MultiViewLayout has.
    using Layout = std::uint32_t;
    /// Where the views of each layout are divided, as shares of the window.
    using SliderPositions = std::map<Layout, std::vector<float>>;

    static constexpr std::uint32_t NoView = 0xFFFFFFFF;

    /// @param window the X11 number of the host's; 0 for none
    /// @throws mmedia::vxServiceInitializationException when there is no OpenGL here
    vxRovanOwnContextGraphRepresentation(std::uint32_t window, const vxRovanStartUpParams& params,
                                         const vxRovanNotificationDispatcher& dispatcher);
    ~vxRovanOwnContextGraphRepresentation() override;

    /// Lets the user work in the window with mouse, keys and a 3D mouse. Nothing without a window.
    /// @param host outlives the picture
    void AcceptInput(rovan::PictureHost& host, const misc::vxAutoPointer<misc::vxKeyMappingService>& keys);
    /// Null without a window.
    [[nodiscard]] mmedia::duZAPluginInteractor* GetInteractor() const noexcept { return m_interactor.get(); }

    /// Opens another window, in which the machine stands as the simulation engine has it. Nothing without a window.
    /// Comes before all objects.
    /// @param host outlives the picture
    void OpenEngineWindow(const Engine& engine, const vxRovanStartUpParams& params, const rovan::PictureHost& host,
                          const misc::vxAutoPointer<misc::vxKeyMappingService>& keys);

    [[nodiscard]] bool IsMultiView() const override { return m_isMultiView; }
    /// NoView for a single one.
    [[nodiscard]] std::uint32_t GetFocusedView() const override;
    [[nodiscard]] std::uint32_t GetDrawnView() const override;
    void FocusView(std::uint32_t view) override;
    void FitAll() override;
    void ResetViewsContent() override;
    /// The same for those that the layout shows, all of which go there at once. The others stay as they are.
    void ResetShownViews();
    [[nodiscard]] Box GetSceneBoundingBox() const override;
    [[nodiscard]] std::uint32_t GetAnimationLength() const override;

    void ShowTurningSpindles(const std::vector<rovan::TurningSpindle>& spindles) override;

    void AddCustomGraphic(const misc::vxstring& name, const CustomMesh& mesh, const ImagePoints& points) override;
    void RemoveCustomGraphic(const misc::vxstring& name) override;
    void ClearCustomGraphics() override;
    void SetCustomGraphicTexture(const misc::vxstring& name, const misc::vxstring& image,
                                 const misc::vxstring& module) override;
    void SetCustomGraphicVisible(const misc::vxstring& name, bool isVisible) override;
    void SetCustomGraphicsVisible(bool areVisible) override;

    using MachinePicture::PickStockPoint;
    /// What the user sees in the focused view.
    /// @param position in pixels from the upper left corner of the window
    std::optional<Point> PickStockPoint(const cadcam::vxTPoint2d<double>& position);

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
    [[nodiscard]] std::vector<std::uint32_t> GetLayoutViews(Layout layout) const override;
    void SetViewsUpdateFlag(bool isOn) override;
    [[nodiscard]] bool GetViewUpdateFlag() const override { return m_marksFocus; }
    void SetMultiViewSliderPositions(const SliderPositions& positions);
    [[nodiscard]] SliderPositions GetMultiViewSliderPositions();
    void ResetMultiViewSliderPositions();

    /// In the middle of each view, when there are several.
    void DisplayViewNames(bool areShown);

    /// Without a window this is the size of the pictures; with one it has the window's.
    void SetSceneSize(const platform::PixelSize& size);
    [[nodiscard]] platform::PixelSize GetSceneSize() const;

    /// What is shown otherwise than before changes little by little, if there is a single view in a window.
    void Render() override;
    /// What should have been drawn meanwhile is seen when they are released.
    void SetViewsFrozen(bool areFrozen) override;
    [[nodiscard]] bool AreViewsFrozen() const override;

private:
    class ViewObserver;

    [[nodiscard]] Manager::Arena MakeArena(const Arena::Window& window, const vxRovanStartUpParams& params) const;
    void AddArena(std::uint32_t view, const vxRovanStartUpParams& params);
    void CloseEngineWindow();
    [[nodiscard]] std::uint32_t GetNumber(const Arena& arena) const;
    [[nodiscard]] mmedia::vxOpenGLViewGraphContainer::Root MakeViewGraph(Layout layout) const;
    static void ResetView(Arena& arena, std::uint32_t view);
    void PlaceViewName(Arena& arena) const;
    void StoreSliderPositions();
    void ApplySliderPositions();
    void FollowWindowSize();
    [[nodiscard]] bool IsDrawing() const;
    void DrawViews();
    template <class Step>
    void Animate(float speed, const Step& step);
    void DrawFades();
    void HandleWindow(const platform::WindowEvent& event);

    std::shared_ptr<platform::ViewWindow> m_window; ///< null without one
    platform::PixelSize m_size;                     ///< without a window
    std::array<Manager::Arena, ViewCount> m_arenas; ///< the first, and the others when there are several views
    Manager m_manager;
    bool m_isMultiView;
    Layout m_layout = 0;
    SliderPositions m_sliderPositions;
    std::vector<rovan::SpindleArrows> m_spindleArrows; ///< of each arena
    misc::vxstring m_imageModule;
    bool m_isAnimating = false;
    bool m_isDividing = false; ///< the user stays where he is
    bool m_marksFocus = true;  ///< see SetViewsUpdateFlag
    bool m_showsViewNames = false;
    std::unique_ptr<mmedia::duZAPluginInteractor> m_interactor;
    std::unique_ptr<platform::SpaceMouse> m_spaceMouse;  ///< null without one
    std::unique_ptr<rovan::EngineWindow> m_engineWindow; ///< null without one
};
