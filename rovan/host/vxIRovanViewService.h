#pragma once

#include <rovan/view/ObjectGroups.h>
#include <rovan/view/vxRovanView.h>

#include <cadcam/values/vxTPoint2d.h>

#include <mmedia/values/vxColorGradient.h>
#include <mmedia/values/vxOpenGLBackgroundImage.h>
#include <mmedia/values/vxScreenPosition.h>

#include <misc/core/vxstring.h>

#include <memory>

class HostedSimulation;
class vxRovanGraphRepresentation;

/// The picture of the simulation, for the program that uses it. vxRovanFacade::GetViewService has it.
///
/// What is shown and followed is remembered, and shown as soon as there is a picture. This version has none: all else
/// does nothing, and answers what a new picture would.
///
/// Copies belong to the same facade. Before vxRovanFacade::Create and after its Destroy all calls raise
/// exceptions::vxRovanException 118.
class ROVAN_API vxIRovanViewService
{
public:
    using ObjectGroupType = ::ObjectGroupType;
    using ObjectGroupVisualState = ::ObjectGroupVisualState;
    using Position = mmedia::vxScreenPosition::position;
    using Point = cadcam::vxTPoint3d<float>;

    enum ToolRepositionCommand : std::uint32_t
    {
        RepositionOnPlaneOrthogonalOnItsOrientation,
        RepositionAlongItsAxis,
        Teleport
    };

    vxIRovanViewService(const vxIRovanViewService&) = default;
    vxIRovanViewService& operator=(const vxIRovanViewService&) = delete;
    virtual ~vxIRovanViewService();

    /// Null without a picture.
    [[nodiscard]] vxRovanGraphRepresentation* GetGraphRepresentation() const;

    // What is shown, in the view that the user works with. It is visible until somebody chooses.

    void SetObjectGroupVisualState(ObjectGroupType group, ObjectGroupVisualState state);
    [[nodiscard]] ObjectGroupVisualState GetObjectGroupVisualState(ObjectGroupType group) const;

    // Who is both transparent and opaque is shown as it was defined.

    void EnableGeometries(bool isShown, bool isTransparent);
    void EnableFixture(bool isShown, bool isTransparent);
    void EnableTools(bool isShown, bool isTransparent, bool isOpaque);
    void EnableWorkpiece(bool isShown, bool isTransparent, bool isOpaque);
    void EnableStock(bool isShown, bool isTransparent, bool isOpaque);
    void EnableInitialStock(bool isShown, bool isTransparent, bool isOpaque);
    void EnableMachineHousing(bool isShown, bool isTransparent, bool isOpaque);

    [[nodiscard]] bool IsGeometriesEnabled() const;
    [[nodiscard]] bool IsToolsEnabled() const;
    [[nodiscard]] bool IsWorkpieceEnabled() const;
    [[nodiscard]] bool IsStockEnabled() const;
    [[nodiscard]] bool IsInitialStockEnabled() const;
    [[nodiscard]] bool IsMachineHousingEnabled() const;
    [[nodiscard]] bool IsToolpathEnabled() const;

    [[nodiscard]] bool IsGeometriesTransparent() const;
    [[nodiscard]] bool IsToolsTransparent() const;
    [[nodiscard]] bool IsWorkpieceTransparent() const;
    [[nodiscard]] bool IsStockTransparent() const;
    [[nodiscard]] bool IsInitialStockTransparent() const;
    [[nodiscard]] bool IsMachineHousingTransparent() const;

    [[nodiscard]] bool IsToolsOpaque() const;
    [[nodiscard]] bool IsWorkpieceOpaque() const;
    [[nodiscard]] bool IsStockOpaque() const;
    [[nodiscard]] bool IsInitialStockOpaque() const;
    [[nodiscard]] bool IsMachineHousingOpaque() const;

    // What the view follows. Nothing of the machine is seen around it.

    void EnableToolFocus(bool isEnabled);
    void EnableWorkAreaFocus(bool isEnabled);
    /// Follows nothing any more, and shows the whole machine.
    void EnableMachineFocus(bool isEnabled);
    [[nodiscard]] bool IsToolFocusEnabled() const;
    [[nodiscard]] bool IsWorkAreaFocusEnabled() const;
    /// Looks again at what is to be followed.
    /// @param resets has the view show all of it, also when it is the same as before
    void ReapplyFocus(bool resets);

    // Marks

    void ShowMachineCenterPoint(bool isShown);
    [[nodiscard]] bool IsShowMachineCenterPoint() const;
    // Both pairs are the same.
    void ShowWorkCoordinatePoint(bool isShown);
    [[nodiscard]] bool IsShowWorkCoordinatePoint() const;
    void ShowWorkpieceCenterPoint(bool isShown) { ShowWorkCoordinatePoint(isShown); }
    [[nodiscard]] bool IsShowWorkpieceCenterPoint() const { return IsShowWorkCoordinatePoint(); }

    // The camera

    void FitToScreen();
    [[nodiscard]] float GetZoom() const;
    void SetZoom(float zoom);
    [[nodiscard]] cadcam::vxTPoint2d<float> GetPan() const;
    void SetPan(const cadcam::vxTPoint2d<float>& pan);
    [[nodiscard]] vxRovanView GetCurrentView() const;
    void SetCurrentView(const vxRovanView& view);
    void ResetViewsContent();

    // In pixels. They stay as they are without a picture.

    void SetSceneSize(int width, int height);
    void GetSceneSize(int& width, int& height) const;

    /// Draws what has changed.
    void RenderScene();

    // Several views side by side

    [[nodiscard]] bool IsMultiView() const;
    /// @returns whether there are several
    bool FocusView(int view);
    /// -1 for a single one.
    [[nodiscard]] int GetFocusedView() const;

    // The background

    void SetBgColor(const misc::vxColor& color);
    [[nodiscard]] misc::vxColor GetBgColor() const;
    void SetBgGradientColor(const mmedia::vxColorGradient& gradient);
    [[nodiscard]] mmedia::vxColorGradient GetBgGradientColor() const;
    void SetBgType(const mmedia::vxOpenGLBackgroundImage::bgType& type);
    [[nodiscard]] mmedia::vxOpenGLBackgroundImage::bgType GetBgType() const;
    void SetBgImage(const misc::vxstring& fileName);
    [[nodiscard]] misc::vxstring GetBgImage() const;
    void SetBgImagePos(const Position& position);
    [[nodiscard]] Position GetBgImagePos() const;

    // What is drawn over the scene

    /// The coordinate cross.
    void ShowCompass(bool isShown);
    [[nodiscard]] bool IsShowCompass() const;
    void ShowCube(bool isShown);
    [[nodiscard]] bool IsShowCube() const;
    void ShowRuler(bool isShown);
    [[nodiscard]] bool IsShowRuler() const;
    void ShowGrid(bool isShown);
    [[nodiscard]] bool IsShowGrid() const;

private:
    friend class vxRovanFacade;

    /// @param simulation that of the facade, whichever it has
    explicit vxIRovanViewService(const std::shared_ptr<HostedSimulation>& simulation) noexcept
        : m_simulation(&simulation)
    {
    }

    const std::shared_ptr<HostedSimulation>* m_simulation;
};
