#pragma once

#include <rovan/view/ObjectGroups.h>
#include <rovan/view/vxRovanKeyboardBindings.h>
#include <rovan/view/vxRovanMouseBindings.h>
#include <rovan/view/vxRovanView.h>

#include <cadcam/values/vxTPoint2d.h>

#include <mmedia/values/vxColorGradient.h>
#include <mmedia/values/vxLabelAppearance.h>
#include <mmedia/values/vxLabelData.h>
#include <mmedia/values/vxOpenGLBackgroundImage.h>
#include <mmedia/values/vxScreenPosition.h>

#include <misc/core/vxstring.h>

#include <list>
#include <map>
#include <memory>
#include <optional>
#include <vector>

class HostedSimulation;
class vxRovanFacade;
class vxRovanGraphRepresentation;

namespace mmedia
{
class duZAPluginInteractor;
}

/// The picture of the simulation, for the program that uses it. vxRovanFacade::GetViewService has it.
///
/// What is shown and followed is remembered, and shown as soon as there is a picture: from the start in a window of the
/// host, else with the first SaveScreen or SetSceneSize. Until then all else does nothing, and answers what a new
/// picture would.
///
/// In a picture that the host draws itself, there are only the objects of the machine and how they are drawn. All else
/// does nothing there, but for pictures in files, which can't be made.
///
/// Copies belong to the same facade. Before vxRovanFacade::Create and after its Destroy, calls that need the simulation
/// raise exceptions::vxRovanException 118; those that only concern the picture raise "Accessing VX_NULL pointer".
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

    /// Which of the four views are seen.
    enum MultiViewLayout : std::uint32_t
    {
        OneView,
        TwoViewsA, ///< the first and the third
        TwoViewsB, ///< the first and the second
        ThreeViews,
        FourViews
    };
    /// Where the views of each layout are divided, as shares of the window.
    using SliderPositions = std::map<MultiViewLayout, std::list<float>>;

    class MultiViewUpdate;

    using Window = std::uint32_t;
    using RenderingContext = void*;

    vxIRovanViewService(const vxIRovanViewService&) = default;
    vxIRovanViewService& operator=(const vxIRovanViewService&) = delete;
    virtual ~vxIRovanViewService();

    /// Null without a picture.
    [[nodiscard]] vxRovanGraphRepresentation* GetGraphRepresentation() const;

    // Pictures that begin later than the simulation. What is shown and followed is as it was chosen.

    /// The picture lies in a window of the host.
    /// @throws exceptions::vxRovanException "Rendering context state exception" when there is a picture
    void Create(vxRovanFacade* facade, const Window& window);
    /// The picture is drawn in a context of the host that is current. It may have another one before: the objects go
    /// along.
    /// @param context like that of vxRovanFacade::Create
    /// @throws exceptions::vxRovanException "Foreign context not accepted by the current graphic representation module"
    /// when there is a picture of our own
    void Create(RenderingContext context);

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

    /// Draws what has changed.
    void RenderScene();

    // The numbers of X11 windows; 0 for none.

    [[nodiscard]] std::uint32_t GetViewHWND() const;
    [[nodiscard]] std::uint32_t GetVerifierViewHWND() const { return 0; }

    // The camera

    void FitToScreen();
    /// How many times larger things are than on the screen.
    [[nodiscard]] float GetZoom() const;
    /// @param width of what is then seen
    void SetZoom(float width);
    /// How far it was moved last.
    [[nodiscard]] cadcam::vxTPoint2d<float> GetPan() const;
    void SetPan(const cadcam::vxTPoint2d<float>& pan);
    [[nodiscard]] vxRovanView GetCurrentView() const;
    /// @throws misc::vxException when nobody can look so, as along the up direction; nothing changes then
    void SetCurrentView(const vxRovanView& view);
    /// Changes all views that are seen.
    void ResetViewsContent();

    // Cameras that are kept

    void SaveViewerStateBeforePreview();
    void RestoreViewerStateBeforePreview();
    void UpdateViewerStateBuffer();
    void LoadViewerState(int index);
    [[nodiscard]] int GetNumberOfViewerStates() const;

    // In pixels. Without a picture, the arguments stay as they are.

    void SetSceneSize(int width, int height);
    void GetSceneSize(int& width, int& height) const;
    void GetFocusedViewSize(int& width, int& height) const;

    // Several views side by side, for simulations that were created with SetMultiviewEnabled

    [[nodiscard]] bool IsMultiView() const;
    /// @returns whether there are several
    bool FocusView(int view);
    /// -1 for a single one.
    [[nodiscard]] int GetFocusedView() const;
    [[nodiscard]] MultiViewLayout GetMultiViewLayout() const;
    void SetMultiViewLayout(MultiViewLayout layout);
    [[nodiscard]] SliderPositions GetMultiViewSliderPositions() const;
    void SetMultiViewSliderPositions(SliderPositions positions);
    void ResetMultiViewSliderPositions();
    void DisplayViewNames(bool isShown);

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
    /// An image of yours, in a corner of the view.
    /// @param module the path of a library
    /// @param resource the number of a PNG in it
    void SetBrandImage(const misc::vxstring& module, int resource);
    void SetBrandingEnabled(bool isEnabled);
    void SetBrandImagePos(const Position& position);

    // What is drawn over the scene

    /// The coordinate cross.
    void ShowCompass(bool isShown);
    [[nodiscard]] bool IsShowCompass() const;
    void SetCoordinateSystemPosition(Position position);
    [[nodiscard]] Position GetCoordinateSystemPosition() const;
    void ShowCube(bool isShown);
    [[nodiscard]] bool IsShowCube() const;
    void ShowRuler(bool isShown);
    [[nodiscard]] bool IsShowRuler() const;
    void SetRulerPosition(Position position);
    [[nodiscard]] Position GetRulerPosition() const;
    void ShowGrid(bool isShown);
    [[nodiscard]] bool IsShowGrid() const;
    void ShowGridAuto(bool isAutomatic);
    [[nodiscard]] bool IsShowGridAuto() const;
    void SetDynamicGridSpacing(double spacing);
    [[nodiscard]] double GetDynamicGridSpacing() const;

    // Labels, pinned to the stocks of the machine: other objects show none. Labels of one name and one object belong
    // together.

    /// @param isEnabled counts for the first label of that name and object
    void AddLabel(misc::vxstring name, mmedia::vxLabelData label, bool isEnabled, misc::vxstring object);
    /// The look counts for all labels whose name contains this one.
    void AddLabelAppearance(misc::vxstring name, const mmedia::vxLabelAppearance& appearance);
    void EnableLabels(misc::vxstring partOfName, bool areEnabled, misc::vxstring object);
    void EnableLabels(misc::vxstring partOfName, misc::vxstring otherPart, bool areEnabled, misc::vxstring object);
    /// @returns whether there were any
    bool RemoveLabels(misc::vxstring partOfName, misc::vxstring object);
    void ClearAppearances();
    void ClearAllLabels();

    // How far the simulation has come

    void SetScreenPositionForSimProgress(Position position);
    [[nodiscard]] Position GetScreenPositionForSimProgress() const;
    void SetScreenPositionForSimProgressEnabled(bool isEnabled);
    [[nodiscard]] bool IsScreenPositionForSimProgressEnabled() const;

    // One colour for all texts of the view, with two names.

    void SetGraphicsViewTextColor(const misc::vxColor& color);
    [[nodiscard]] misc::vxColor GetGraphicsViewTextColor() const;
    void SetScreenPositionForSimProgressColor(const misc::vxColor& color) { SetGraphicsViewTextColor(color); }
    [[nodiscard]] misc::vxColor GetScreenPositionForSimProgressColor() const { return GetGraphicsViewTextColor(); }

    // How it is drawn

    void SetShowEdges(bool isShown);
    [[nodiscard]] bool GetShowEdges() const;
    void SetEdgesSize(float size);
    [[nodiscard]] float GetEdgesSize() const;
    /// Arrows around what turns with a spindle, for as long as an operation turns it.
    void SetDisplayWorkpieceSpindleDirection(bool isShown);
    [[nodiscard]] bool GetDisplayWorkpieceSpindleDirection() const;
    /// Kept for you: tools have no such arrows.
    void SetDisplayToolSpindleDirection(bool isShown);
    [[nodiscard]] bool GetDisplayToolSpindleDirection() const;
    /// The angle is in degrees.
    void SetMeshSmoothAngle(double angle);
    [[nodiscard]] double GetMeshSmoothAngle() const;
    void SetMultisample(int samples);
    [[nodiscard]] int GetMultisample() const;
    /// The length is in milliseconds.
    void SetAnimationLength(unsigned int length);
    [[nodiscard]] unsigned int GetAnimationLength() const;

    // Pictures and films.

    /// @param isToFile or else it goes to the clipboard
    void TakeScreenshot(unsigned int width, unsigned int height, bool isToFile, misc::vxstring fileName);
    /// Shows how the simulation stands, also to a host without a screen.
    /// @param width 0 with a height of 0 for the size of the scene
    /// @param format "image/png", "image/jpeg" or "image/bmp"
    /// @throws misc::vxException when the picture can't be drawn or written
    void SaveScreen(const misc::vxstring& fileName, int width, int height, const misc::vxstring& format);
    /// Records the focused view as it is drawn from now on, by time, until EndVideoCapture. An older film of that name
    /// stays until then. Without the libraries that write films nothing is recorded, and the handlers are warned.
    /// @param codec 4294967295 for H.264, which every player takes, or MPEG-4 where nothing writes that; else four
    /// characters, the first in the lowest byte
    /// @throws misc::vxException when the file can't be written, and for views above 1920 x 1080 pixels
    void StartVideoCapture(misc::vxstring fileName, unsigned int framesPerSecond, unsigned int codec);
    /// What a user lacks for films; empty when they can be recorded.
    [[nodiscard]] static misc::vxstring GetMissingFilmLibraries();
    /// Ends the film also when another view has the focus by now.
    /// @throws misc::vxException when the film couldn't be finished, on a full disk for instance
    void EndVideoCapture();
    [[nodiscard]] bool CaptureInProgress() const;

    // What lies below the mouse

    [[nodiscard]] misc::vxstring GetPickedObjectId() const;
    bool IsMouseNearObject(misc::vxstring& objectId) const;
    /// Finds the line of a toolpath that passes nearest to a pixel, in the view that the user works with.
    /// vxRovanFacade::PickToolpathPoint takes the simulation there.
    /// @param x, y counted from the upper left corner of the picture with all its views
    /// @param point the end of the line that is nearer to the pixel. Both stay as they are when there is no such line
    /// @param end the other one
    bool PickMousePositionFromToolpath(std::int32_t x, std::int32_t y, Point& point, Point& end) const;

    // What the mouse does

    void EnableContinuousRotation();
    [[nodiscard]] bool IsContinuousRotationEnabled() const;
    /// One step.
    void ContinuousRotate();
    /// A click chooses a point, about which the view then turns along with the mouse until the next one.
    void EnablePickPointDynamicRotation();
    void DisablePickPointDynamicRotation();
    [[nodiscard]] bool IsPickPointDynamicRotationEnabled() const;
    /// The user draws the rectangle that he wants to see.
    void EnableZoomWindow();
    [[nodiscard]] bool IsZoomWindowEnabled() const;
    /// Each click moves the tool.
    void EnableToolReposition(ToolRepositionCommand command);
    void DisableToolReposition();
    [[nodiscard]] bool IsToolRepositionEnabled() const;

    // Keys and mouse buttons, kept until there is a picture. One that the host draws has none: most calls throw.

    [[nodiscard]] vxRovanKeyboardBindings GetKeyboardBindings() const;
    [[nodiscard]] vxRovanMouseBindings GetMouseBindings() const;
    [[nodiscard]] vxRovanKeyboardBindings GetDefaultKeyboardBindings() const;
    [[nodiscard]] vxRovanMouseBindings GetDefaultMouseBindings() const;
    void SetKeyboardBindings(const vxRovanKeyboardBindings& bindings);
    void SetMouseBindings(const vxRovanMouseBindings& bindings);
    void SetDefaultKeyboardBindings(vxRovanKeyboardBindings& bindings);
    void SetDefaultMouseBindings(vxRovanMouseBindings& bindings);

    // Key-map files: what they don't name stays as it is.

    /// @returns false when the file can't be read
    bool SetGraphPluginCurrentKeyBindingsFromStdFile(const misc::vxstring& file);
    bool SetGraphPluginDefaultKeyBindingsFromStdFile(const misc::vxstring& file);
    /// @throws misc::vxException when the file can't be written; it is then as it was
    void SaveKeyboardBindings(misc::vxstring file);

    // In the user's settings, below a path such as Software\CAM\Keys.

    /// @returns false when they can't be written
    bool SetKeyBindingsToRegistry(const misc::vxstring& keyPath);
    void LoadtKeyBindingsFromRegistry(const misc::vxstring& keyPath);

private:
    friend class vxRovanFacade;

    /// @param simulation that of the facade, whichever it has
    explicit vxIRovanViewService(const std::shared_ptr<HostedSimulation>& simulation) noexcept
        : m_simulation(&simulation)
    {
    }

    /// Whoever works with it keeps this share: a handler may destroy it.
    /// @throws exceptions::vxRovanException 118 when there is none
    [[nodiscard]] std::shared_ptr<HostedSimulation> GetSimulation() const;

    // Also in a picture that the host draws.

    template <class Change>
    void ChangeMachinePicture(const Change& change);
    template <class Change>
    void ChangeScenes(const Change& change);
    /// @param none the answer without a picture
    template <class Answer, class Question>
    [[nodiscard]] Answer AskMachinePicture(Answer none, const Question& question) const;
    template <class Question>
    [[nodiscard]] bool AskFocusedScene(const Question& question) const;
    /// What can't be chosen there has a fixed value.
    template <class Answer>
    [[nodiscard]] Answer ChooseDefault(Answer withoutPicture, Answer inHostPicture) const;

    /// In all views, or in the one that the user works with. None does anything without a picture of our own.
    template <class Change>
    void ChangePicture(const Change& change);
    template <class Change>
    void ChangeViews(const Change& change);
    template <class Change>
    void ChangeFocusedView(const Change& change);
    /// Nothing without a window.
    template <class Change>
    void ChangeInput(const Change& change);
    [[nodiscard]] bool AskInput(bool (mmedia::duZAPluginInteractor::*question)() const) const;
    /// Asks the view that the user works with.
    /// @param none the answer without a picture of our own
    template <class Answer, class Question>
    [[nodiscard]] Answer AskFocusedView(Answer none, const Question& question) const;
    template <class Answer, class Question>
    [[nodiscard]] Answer AskPicture(Answer none, const Question& question) const;

    /// What isn't given stays.
    void ChangeEdges(std::optional<bool> areShown, std::optional<float> width);
    void EnableGroup(ObjectGroupType group, bool isShown, bool isTransparent, bool isOpaque);
    [[nodiscard]] bool HasState(ObjectGroupType group, ObjectGroupVisualState state) const;

    const std::shared_ptr<HostedSimulation>* m_simulation;
};

/// Changes several views in the same way: each of them has the focus in turn. At its end, the layout and the focus are
/// as they were.
///
///     vxIRovanViewService::MultiViewUpdate update(&service, vxIRovanViewService::MultiViewUpdate::AllViews);
///     for (auto view = update.begin(); view != update.end(); ++view)
///         service.EnableStock(true, true, false);
class ROVAN_API vxIRovanViewService::MultiViewUpdate
{
public:
    /// May be added up. Of those that choose views, the first one counts.
    enum Mask : std::int32_t
    {
        WithoutFrames = 2, ///< the user doesn't see the focus move, and handlers don't hear of it
        Queued = 4,        ///< nothing is drawn until the end
        FocusedView = 16,
        ShownViews = 32,
        HiddenViews = 64, ///< that the layout doesn't show
        AllViews = 128
    };

    /// Gives each view the focus as it gets there.
    class ROVAN_API iterator
    {
    public:
        iterator() = default;

        /// Views have the numbers 0 to 3; a single one has -1.
        [[nodiscard]] const int& operator*() const { return m_views.at(static_cast<std::size_t>(m_position)); }
        [[nodiscard]] const int* operator->() const { return &**this; }
        iterator& operator++();
        iterator operator++(int);

        /// Only the places count, not the views.
        friend bool operator==(const iterator& left, const iterator& right) noexcept
        {
            return left.m_position == right.m_position;
        }

    private:
        friend class MultiViewUpdate;

        iterator(vxIRovanViewService* service, std::vector<int> views);

        vxIRovanViewService* m_service = nullptr;
        std::vector<int> m_views;
        std::int32_t m_position = -1; ///< at the end
    };

    /// @param service must outlive this
    MultiViewUpdate(vxIRovanViewService* service, int mask);
    MultiViewUpdate(const MultiViewUpdate&) = default;
    MultiViewUpdate& operator=(const MultiViewUpdate&) = default;
    ~MultiViewUpdate();

    [[nodiscard]] iterator begin() const { return {m_service, m_views}; }
    [[nodiscard]] iterator end() const { return {}; }

private:
    explicit MultiViewUpdate(vxIRovanViewService* service);

    vxIRovanViewService* m_service;
    std::vector<int> m_views;
    MultiViewLayout m_layout;
    int m_focusedView;
    bool m_isImmediate = true;
    bool m_marksFocus = true;
};
