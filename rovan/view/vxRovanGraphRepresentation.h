#pragma once

#include <rovan/machine/editing/AxisArrow.h>
#include <rovan/machine/model/mkdKinematicObject.h>
#include <rovan/view/ObjectGroups.h>
#include <rovan/view/TurningSpindle.h>

#include <cadcam/mesh/vxTMesh.h>
#include <cadcam/values/vxTPoint2d.h>

#include <cadcam/values/BoundingBox.h>

#include <mmedia/values/vxOpenGLSceneSheetFeeder.h>

#include <cstdint>
#include <functional>
#include <map>
#include <vector>

namespace mmedia
{
class vx3dGraphicObject;
}

/// The picture of the machine, as far as the simulation has to do with it. Whoever uses it allows for there being none.
///
/// Objects are drawn where they stand and with the colours that they have at that moment, and stretched wires as long
/// as they are then, so nobody tells of each move. While updates aren't immediate, changes wait until they are flushed.
class ROVAN_API vxRovanGraphRepresentation
{
public:
    using Object = rovan::mkdKinematicObject;
    using Matrix = Object::Matrix;
    using Box = cadcam::vx3dBoundingBox<float>;
    /// The points by the names of the objects on which they stand.
    using WorkCoordinatePoints = std::map<misc::vxstring, cadcam::vxMatrix<double, 4, 4>>;

    /// There are always four views, of which one or several are seen.
    static constexpr std::uint32_t ViewCount = 4;

    virtual ~vxRovanGraphRepresentation() = default;

    // Objects of the machine

    virtual void CreateObjectGraphics(const Object& object) = 0;
    /// The object has another shape, or the first one that can be seen. How it is shown stays.
    virtual void UpdateObject(const Object& object) = 0;
    /// The object has other colours.
    virtual void SynchronizeViewsObject(const Object& object) = 0;
    virtual void RemoveObjectGraphics(const Object& object) = 0;
    /// All parts of a tool are shown, or none.
    virtual void SetVisualState(const Object& object, ObjectGroupVisualState state, std::uint32_t view) = 0;

    /// Shows these, and no others.
    virtual void ShowWorkCoordinatePoints(const WorkCoordinatePoints& points) = 0;
    /// The place where the machine's coordinates begin.
    virtual void SetShowSceneFlag(bool shows) = 0;
    /// How far the programme has come.
    virtual void ShowSimulationStatus(bool shows) = 0;
    [[nodiscard]] virtual bool IsSimulationStatusShown() const = 0;

    using SheetFeeder = misc::vxAutoPointer<mmedia::vxOpenGLSceneSheetFeeder>;
    /// A table over all views, until it is removed.
    virtual void AddInformationProvider(const SheetFeeder& provider) = 0;
    virtual void RemoveInformationProvider(const mmedia::vxOpenGLSceneSheetFeeder& provider) = 0;

    using AxisArrows = std::function<std::vector<rovan::AxisArrow>()>;
    /// Are asked for with each frame, and drawn before all else in the view that the user works with.
    virtual void SetAxisArrows(AxisArrows arrows) = 0;
    /// Shows arrows around these, and none around others.
    virtual void ShowTurningSpindles(const std::vector<rovan::TurningSpindle>& spindles) = 0;

    // Meshes of whoever wants to show more than the machine, in all views. Each is known by a name, stands where the
    // object of that name does, if there is one, and has an image upon it. Nothing where the host draws the picture.

    using CustomMesh = misc::vxAutoPointer<cadcam::vxTMesh<float>>;
    /// One for each point of the mesh: where it lies in the image, whose first row is at 0 and whose last one at 1.
    using ImagePoints = misc::vxAutoPointer<std::vector<cadcam::vxTPoint2d<float>>>;

    /// Takes the place of the one with this name. It is seen until somebody hides it.
    virtual void AddCustomGraphic(const misc::vxstring& name, const CustomMesh& mesh, const ImagePoints& points) = 0;
    virtual void RemoveCustomGraphic(const misc::vxstring& name) = 0;
    virtual void ClearCustomGraphics() = 0;
    /// @param image a file, or a resource of the module
    /// @param module the path of a library; may be empty
    virtual void SetCustomGraphicTexture(const misc::vxstring& name, const misc::vxstring& image,
                                         const misc::vxstring& module) = 0;
    /// Changes the focused view only.
    virtual void SetCustomGraphicVisible(const misc::vxstring& name, bool isVisible) = 0;
    virtual void SetCustomGraphicsVisible(bool areVisible) = 0;

    // Objects of the scene that belong to whoever adds them, in all views, also where the host draws the picture. They
    // stand where they say, and stay when the machine goes. See mmedia::vx3dCustomGraphic for one that draws itself.

    using GraphicObject = misc::vxAutoPointer<mmedia::vx3dGraphicObject>;

    /// Takes the place of the one with this key. GetPickedObjectId gives the key, unless an object of the machine has
    /// the same name.
    virtual void AddGraphicObject(const misc::vxstring& key, const GraphicObject& graphic) = 0;
    /// The same.
    void AddSceneGraphicObject(const misc::vxstring& key, const GraphicObject& graphic)
    {
        AddGraphicObject(key, graphic);
    }
    virtual void RemoveGraphicObject(const mmedia::vx3dGraphicObject& graphic) = 0;

    // When it is drawn

    /// @returns how it was before
    virtual bool SetImmediateUpdate(bool isOn) = 0;
    [[nodiscard]] virtual bool IsImmediateUpdate() const = 0;
    /// Does nothing while updates aren't immediate.
    /// @param isForced draws also when nothing has changed
    virtual void FlushPendingObjectUpdates(bool isForced) = 0;
    /// Serves long work: the views show their last frame until they are released. Nothing where the host draws the
    /// picture. While updates aren't immediate, views are frozen only in runs that nobody watches, but always released.
    virtual void SetViewsFrozen(bool areFrozen) = 0;
    [[nodiscard]] virtual bool AreViewsFrozen() const { return false; }

    // Views

    [[nodiscard]] virtual bool IsMultiView() const = 0;
    [[nodiscard]] virtual std::uint32_t GetFocusedView() const = 0;
    /// The one that is being drawn, else the focused one.
    [[nodiscard]] virtual std::uint32_t GetDrawnView() const { return GetFocusedView(); }
    virtual void FocusView(std::uint32_t view) = 0;
    /// The views that are seen with one of vxIRovanViewService::MultiViewLayout. None where the host draws the picture.
    [[nodiscard]] virtual std::vector<std::uint32_t> GetLayoutViews(std::uint32_t /*layout*/) const { return {}; }
    /// Whether the user sees which view has the focus, and the handlers hear of it. Off while views change together.
    virtual void SetViewsUpdateFlag(bool /*isOn*/) {}
    [[nodiscard]] virtual bool GetViewUpdateFlag() const { return false; }
    /// Is called when the user turns to another view, before the handlers hear of that.
    virtual void SetViewChangeListener(std::function<void()> listener) = 0;
    /// The view moves along with the object, which seems to stand still; null for none.
    virtual void FollowObject(const Object* object, std::uint32_t view) = 0;
    /// The focused view shows the whole scene.
    virtual void FitAll() = 0;
    /// All views show the whole scene from where they look at a new machine.
    virtual void ResetViewsContent() = 0;
    [[nodiscard]] virtual Box GetSceneBoundingBox() const = 0;
    /// How long the way to another place of the view takes, in ms.
    [[nodiscard]] virtual std::uint32_t GetAnimationLength() const { return 600; }
    /// Those of all lengths in the scene, in which they are written, too.
    virtual void SetUnits(measures::vxMeasurable::Units units) = 0;
    /// Where the machine stands in the scene.
    virtual void SetSceneTransform(const Matrix& transform) = 0;
};
