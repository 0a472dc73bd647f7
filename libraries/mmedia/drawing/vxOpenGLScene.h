#pragma once

#include <mmedia/drawing/ProjectionState.h>
#include <mmedia/drawing/SceneSettings.h>
#include <mmedia/drawing/ViewportRectangle.h>
#include <mmedia/drawing/vx3dScene.h>
#include <mmedia/drawing/vxDisplayListCache.h>
#include <mmedia/text/OutlineFont.h>
#include <mmedia/values/vxOpenGLSceneSheetFeeder.h>

#include <platform/GlContext.h>

#include <cstdint>
#include <map>
#include <optional>
#include <unordered_map>
#include <vector>

class GLUquadric;

namespace mmedia
{

class vxOpenGLScene;

/// Draws with every frame of a scene, before its objects.
class vxOpenGLSceneNotificationHandler
{
public:
    virtual ~vxOpenGLSceneNotificationHandler() = default;
    virtual void OnSceneDraw(vxOpenGLScene&) {}
    /// Comes first.
    virtual void OnBeforeSceneDraw() {}
};

struct WindowSize
{
    std::int32_t width = 0;
    std::int32_t height = 0;

    bool operator==(const WindowSize&) const = default;
};

/// Draws graphic objects with OpenGL: those that are opaque first, then the transparent ones.
///
/// It draws into whatever is bound, so a host can use one in a context of its own. Once bound to a context, it refuses
/// to work in another: "Critical error - rendering context has changed !".
class vxOpenGLScene : public vx3dScene, public SceneSettings
{
public:
    using SceneHandler = misc::vxAutoPointer<vxOpenGLSceneNotificationHandler>;
    using SheetFeeder = misc::vxAutoPointer<vxOpenGLSceneSheetFeeder>;
    using DisplayLists = misc::vxAutoPointer<vxDisplayListCache>;

    struct SheetEntry
    {
        SheetFeeder feeder;
        std::vector<std::int32_t> columnWidths; ///< in characters; the view fits them to the sheet
    };
    using SheetFeeders = std::map<std::uint64_t, SheetEntry>;

    struct NameEntry
    {
        vx3dGraphicObjectCollection collection;
        vx3dGraphicObjectState state;
    };
    using NameMap = std::map<misc::vxstring, NameEntry>;

    /// Which object is nearest within a square of the window. Set before a frame is drawn, read after it.
    struct PickRequest
    {
        static constexpr std::int32_t Nothing = -1;

        std::int32_t x = 0; ///< pixels from the window's upper left corner
        std::int32_t y = 0;
        std::int32_t size = 1;
        misc::vxstring name; ///< only objects of this name, unless it is empty
        float bestDepth = 1;
        std::int32_t bestName = Nothing; ///< the object's place in the scene, counted from 1
    };

    vxOpenGLScene();
    ~vxOpenGLScene() override;

    /// Binds the scene to a context, which must be current. Objects are added after that; those that are there are
    /// compiled anew when this context doesn't share what the former one had of them.
    void SetRenderingContext(const platform::GlContext& context);
    [[nodiscard]] const platform::GlContext& GetRenderingContext() const noexcept { return m_context; }
    /// @throws misc::vxException "Critical error - rendering context has changed !" when the scene is bound to another
    /// one than the current
    void CheckRenderingContext() const;

    void AddGraphicObject(const Object& object, const misc::vxstring& name,
                          const misc::vxstring& graphicObjectId) override;
    void AddGraphicObjectCollection(const vx3dGraphicObjectCollection& collection, const misc::vxstring& name) override;
    void RemoveAllGraphicObjects() override;
    void RemoveGraphicObject(const vx3dGraphicObject& object, bool redraw) override;

    void Draw(bool drawLabels) override;
    void DrawObjects(bool drawLabels) override;
    void DrawLabels(const misc::vxstring&) override {}
    /// An object that draws itself may change any state of OpenGL: see DrawingScope.
    void DrawGraphicObjectImmediately(vx3dGraphicObject& object) override;

    std::uint32_t CompileGraphicObject(vx3dGraphicObject& object) override;
    void RecompileAll() override;
    void RecompileAndDraw() override;

    void PushTransformation(const Matrix& matrix) override;
    void PopTransformation() override;
    void PopAllTransformations() override;
    void SetTransformation(const Matrix& matrix) override;
    void LoadIdentityTransformation() override;
    void PushTranslation(const Point& translation) override;
    void PushRotation(const Point& axis, double angle) override;
    void PushScaling(double x, double y, double z) override;
    [[nodiscard]] Matrix GetModelViewMatrix() override;

    [[nodiscard]] const Box& GetBoundingBox() const override;

    void AcceptConstSceneVisitor(vx3dSceneVisitor& visitor) const override;
    void AcceptSceneVisitor(vx3dSceneVisitor& visitor) override;

    [[nodiscard]] bool IsTransparencyEnabled() const override { return true; }
    [[nodiscard]] bool IsReflectionEnabled() const override { return true; }
    void RotateView(float, float, float) override {}
    [[nodiscard]] vxOpenGLCamera GetCamera() const override { return {}; }

    void SetFrozenImage(bool freeze, bool captureNow) override;
    [[nodiscard]] bool IsImageFrozen() const override { return m_frozenImage.isFrozen; }

    void SetGraphicObjectState(const misc::vxstring& name, const vx3dGraphicObjectState& state) override;
    [[nodiscard]] vx3dGraphicObjectState GetGraphicObjectState(const misc::vxstring& name) const override;

    /// Each does nothing for a name that isn't there. A shown object has its axes drawn.
    void ShowGraphicObject(const misc::vxstring& name, bool isShown);
    [[nodiscard]] bool IsGraphicObjectShown(const misc::vxstring& name) const;
    void ClearShownFlags();
    void SetGraphicObjectTransformation(const misc::vxstring& name, const cadcam::vxMatrix<double, 4, 4>& matrix);
    [[nodiscard]] std::optional<cadcam::vxMatrix<double, 4, 4>>
    GetGraphicObjectTransformation(const misc::vxstring& name) const;

    /// @param index from 0, below the number of objects
    [[nodiscard]] vx3dGraphicObject& GetGraphicObjectAt(std::size_t index) const;
    [[nodiscard]] std::size_t GetNumberOfGraphicObjects() const noexcept { return m_objects.size(); }
    [[nodiscard]] const NameMap& GetNameMap() const noexcept { return m_names; }
    /// The name under which an object was added; empty for one without.
    [[nodiscard]] misc::vxstring GetEntryNameOfObject(const vx3dGraphicObject& object) const;
    /// The box around all that is visible, where it stands.
    [[nodiscard]] Box GetWorldBoundingBox() const;

    /// The scene is moved by view matrix * model matrix.
    void SetModelMatrix(const Matrix& matrix) noexcept { m_modelMatrix = matrix; }
    /// Switching it off also resets it.
    void SetModelMatrixEnabled(bool isEnabled) noexcept;
    void SetViewMatrix(const Matrix& matrix) noexcept { m_viewMatrix = matrix; }
    [[nodiscard]] const Matrix& GetViewMatrix() const noexcept { return m_viewMatrix; }
    [[nodiscard]] Matrix GetSceneTransformation() const { return Matrix::Multiply(m_viewMatrix, m_modelMatrix); }

    /// The size is in pixels. Whoever owns the view keeps both up to date.
    void SetWindowSize(const WindowSize& size) noexcept { m_windowSize = size; }
    [[nodiscard]] const WindowSize& GetWindowSize() const noexcept { return m_windowSize; }
    void SetViewport(const ViewportRectangle& viewport) noexcept { m_viewport = viewport; }
    [[nodiscard]] const ViewportRectangle& GetViewport() const noexcept { return m_viewport; }

    /// In degrees: where triangles meet at less, the surface looks round. Objects show it when they are compiled anew.
    void SetSmoothingAngle(double angle) noexcept { m_smoothingAngle = angle; }
    [[nodiscard]] double GetSmoothingAngle() const noexcept { return m_smoothingAngle; }

    void AddNotificationHandler(const SceneHandler& handler);
    /// Nothing for a handler that isn't there.
    void RemoveNotificationHandler(const SceneHandler& handler);
    void NotifyHandlers();

    /// @returns an identifier to remove it by
    std::uint64_t AddSheetFeeder(const SheetEntry& entry);
    void RemoveSheetFeeder(std::uint64_t identifier);
    void ResetSheetColumns(const SheetFeeder& feeder);
    [[nodiscard]] SheetFeeders& GetSheetFeeders() noexcept { return m_sheetFeeders; }

    /// Scenes in one share group may share it. Objects that are there already are compiled anew.
    void SetDisplayListCache(const DisplayLists& cache);
    [[nodiscard]] const DisplayLists& GetDisplayListCache() const noexcept { return m_displayLists; }

    /// From here on drawing is in pixels, from the lower left corner of the viewport or of the whole window, without
    /// light and depth. OverlayScope does both.
    void EnterOverlayMode(bool wholeWindow, bool switchOffScissor);
    void LeaveOverlayMode();

    /// The length in the scene that one pixel stands for.
    [[nodiscard]] static float GetPixelSize();
    /// Where a point lies in the window: pixels from its lower left corner, and the depth.
    [[nodiscard]] static Point ProjectPoint(const Point& point);
    [[nodiscard]] static Point ProjectPoint(const Point& point, const ProjectionState& state);

    /// Three arrows with their letters, where the model-view matrix stands. They keep their size on the screen.
    void DrawObjectTriad(const misc::vxstring& letters);

    /// How DrawOutlineText places a text.
    struct OutlineTextPlacement
    {
        Point position = {};
        float size = 1;
        Point rotation = {}; ///< degrees about x, y and z
        bool isCentered = false;
        bool facesViewer = false;
    };
    void DrawOutlineText(const misc::vxstring& text, const OutlineTextPlacement& placement);
    [[nodiscard]] OutlineFont& GetOutlineFont() noexcept { return m_outlineFont; }

    [[nodiscard]] GLUquadric* GetQuadric() const noexcept { return m_quadric; }
    void RecreateQuadric();

protected:
    struct FrozenImage
    {
        bool isFrozen = false;
        bool isCapturePending = false;
        std::int32_t width = 0;
        std::int32_t height = 0;
        std::vector<std::uint8_t> pixels = {}; ///< red, green, blue; the lowest row first, without gaps
    };

    /// Fills the view's own rectangle with the frozen image, however large it has become.
    void DrawFrozenImage();
    /// From now on the view shows what its rectangle holds.
    void CaptureFrozenImage();
    [[nodiscard]] const FrozenImage& GetFrozenImage() const noexcept { return m_frozenImage; }

    /// While there is one, frames are drawn to find the object.
    [[nodiscard]] std::optional<PickRequest>& GetPickRequest() noexcept { return m_pickRequest; }

private:
    friend class SceneFrame;

    struct Drawable
    {
        Object object; ///< shared, so that a frame never meets an object that is gone
        std::uint32_t displayList = vxDisplayListCache::NoList;
    };

    void ReleaseDisplayLists();
    void RemoveDrawablesFrom(std::size_t first);
    void UpdateBox() const;
    [[nodiscard]] const misc::vxstring* FindEntryName(const vx3dGraphicObject& object) const;

    platform::GlContext m_context;
    GLUquadric* m_quadric = nullptr;
    std::vector<Drawable> m_objects; ///< in the order in which they are drawn
    NameMap m_names;
    mutable std::unordered_map<const vx3dGraphicObject*, const misc::vxstring*> m_entryNames; ///< found in m_names
    mutable bool m_areEntryNamesStale = false;
    mutable bool m_haveObjectsSeveralNames = false; ///< then the first one counts
    mutable Box m_box;
    mutable bool m_isBoxStale = false;
    std::size_t m_removalCount = 0; ///< of objects so far: the drawing of one may remove others
    Matrix m_modelMatrix;
    Matrix m_viewMatrix;
    WindowSize m_windowSize;
    ViewportRectangle m_viewport;
    double m_smoothingAngle = 20;
    DisplayLists m_displayLists;
    std::vector<SceneHandler> m_handlers;
    SheetFeeders m_sheetFeeders;
    std::uint64_t m_lastSheet = 0;
    FrozenImage m_frozenImage;
    std::optional<PickRequest> m_pickRequest;
    OutlineFont m_outlineFont;
};

} // namespace mmedia
