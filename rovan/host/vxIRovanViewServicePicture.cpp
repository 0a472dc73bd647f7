/*
 * Carries out the host's calls on the picture of the current simulation: camera, views,
 * backgrounds, labels, edges, screenshots, films and mouse modes. Most methods pass a small lambda
 * to one of two families of helpers: Ask returns a value or a given fallback, Change acts or does
 * nothing. Both end in a function that takes a share of the simulation, throws if there is none
 * and passes over a missing picture. What needs only a MachinePicture also works in a picture of
 * the host, while what needs a Picture, its arenas or its interactor is silently skipped there.
 * Screenshots to file, the start of a film and the scene size go through NeedPicture of the
 * simulation instead.
 */
#include <rovan/host/vxIRovanViewService.h>

#include <rovan/host/HostedSimulation.h>
#include <rovan/host/notavailable.h>
#include <rovan/messages/warningkinds.h>
#include <rovan/verification/StockCutting.h>
#include <rovan/view/cameraview.h>

#include <mmedia/arena/pictures.h>
#include <mmedia/input/duZAPluginInteractor.h>
#include <video/FilmRecorder.h>

using Picture = vxRovanOwnContextGraphRepresentation;
using Scene = mmedia::vxOpenGLScene;
using Arena = mmedia::vxOpenGLInteractiveArena;
using Interactor = mmedia::duZAPluginInteractor;
using statemachines::StateOperation;

namespace
{

/// @throws misc::vxException when there is no simulation
MachinePicture* GetPictureOf(const std::shared_ptr<HostedSimulation>& simulation)
{
    if (simulation == nullptr)
        misc::ThrowNullAccess();
    // A missing simulation is an error but a missing picture is not, so the result may be null and
    // callers have to test it.
    return simulation->GetMachinePicture();
}

// Lets the simulation refuse an operation that its state forbids. It has to run before the change
// itself, because the Change helpers do not look at the state. Without a picture nothing is
// refused, and the getters go on to their fallback values.
void RequireOfPicture(const std::shared_ptr<HostedSimulation>& simulation, StateOperation operation)
{
    if (GetPictureOf(simulation) != nullptr)
        simulation->Require(operation);
}

/// The focused view, unless the user has gone to another one since the recording has begun.
Arena& GetRecordedArena(const Picture& picture)
{
    // The focused view is the starting point and also the result when no view is recording, so
    // callers get a valid arena in either case and can ask it whether a capture runs.
    Arena* recorded = &picture.GetFocusedArena();
    const auto take = [&](Arena& arena)
    {
        // The first recording view that is met wins, and a focused view that records is not
        // replaced. If recording began in view 1 and the focus is now on view 2, the search starts
        // with 2, finds that it is not recording, and changes to 1.
        if (!recorded->IsVideoCaptureRunning() && arena.IsVideoCaptureRunning())
            recorded = &arena;
    };
    picture.ForEachArena(take);
    return *recorded;
}

} // namespace

// A handler may destroy the simulation while a view is drawn, so each call keeps its share of it.

template <class Answer, class Question>
Answer vxIRovanViewService::AskMachinePicture(Answer none, const Question& question) const
{
    // m_simulation is dereferenced anew at each call, so the answer comes from whichever
    // simulation is current at this moment.
    const std::shared_ptr<HostedSimulation> simulation = *m_simulation;
    MachinePicture* const picture = GetPictureOf(simulation);
    // The type of the fallback sets the type of the result, and the answer is cast to it. With -1
    // as the fallback, for instance, a view number comes back as an int. Callers should therefore
    // write the fallback in the exact type they want, such as 1.0F or 0U.
    return picture != nullptr ? static_cast<Answer>(question(*picture)) : none;
}

// Needs only a MachinePicture, so it also answers for a picture of the host. False stands for no
// picture.
template <class Question>
bool vxIRovanViewService::AskFocusedScene(const Question& question) const
{
    return AskMachinePicture(false, [&](const MachinePicture& picture) { return question(picture.GetFocusedScene()); });
}

// Picks a fallback by the kind of picture: the first value if there is none, the second if there
// is one of any kind. It is meant to be passed as the fallback of a question that only a Picture
// can answer.
template <class Answer>
Answer vxIRovanViewService::ChooseDefault(Answer withoutPicture, Answer inHostPicture) const
{
    return AskMachinePicture(withoutPicture, [&](const MachinePicture&) { return inHostPicture; });
}

// Narrows the question to a Picture. The fallback is used at two places, once when there is no
// picture at all and once when the cast shows that the picture is of another class.
template <class Answer, class Question>
Answer vxIRovanViewService::AskPicture(Answer none, const Question& question) const
{
    return AskMachinePicture(none,
                             [&](MachinePicture& machine)
                             {
                                 auto* const picture = dynamic_cast<Picture*>(&machine);
                                 return picture != nullptr ? static_cast<Answer>(question(*picture)) : none;
                             });
}

// With several views the answer depends on the focus, so the same getter may give another value
// after FocusView.
template <class Answer, class Question>
Answer vxIRovanViewService::AskFocusedView(Answer none, const Question& question) const
{
    return AskPicture(none, [&](Picture& picture) { return question(picture.GetFocusedArena()); });
}

// Counterpart of AskMachinePicture for actions. Without a picture the change is dropped and the
// caller is not told, but without a simulation it still throws.
template <class Change>
void vxIRovanViewService::ChangeMachinePicture(const Change& change)
{
    const std::shared_ptr<HostedSimulation> simulation = *m_simulation;
    if (MachinePicture* const picture = GetPictureOf(simulation))
        change(*picture);
}

// Reaches the scenes through MachinePicture, so these settings also apply in a picture of the
// host, unlike those made through ChangeViews.
template <class Change>
void vxIRovanViewService::ChangeScenes(const Change& change)
{
    ChangeMachinePicture([&](MachinePicture& picture) { picture.ForEachScene(change); });
}

// A picture that is not a Picture fails the cast and is left as it is, without an error.
template <class Change>
void vxIRovanViewService::ChangePicture(const Change& change)
{
    ChangeMachinePicture(
        [&](MachinePicture& machine)
        {
            if (auto* const picture = dynamic_cast<Picture*>(&machine))
                change(*picture);
        });
}

template <class Change>
void vxIRovanViewService::ChangeViews(const Change& change)
{
    ChangePicture([&](Picture& picture) { picture.ForEachArena(change); });
}

template <class Change>
void vxIRovanViewService::ChangeFocusedView(const Change& change)
{
    ChangePicture([&](Picture& picture) { change(picture.GetFocusedArena()); });
}

// An interactor is optional even in a Picture. Without one the change is dropped, and AskInput
// answers false.
template <class Change>
void vxIRovanViewService::ChangeInput(const Change& change)
{
    ChangePicture(
        [&](Picture& picture)
        {
            if (Interactor* const input = picture.GetInteractor())
                change(*input);
        });
}

// Takes a pointer to a const member function without arguments, so that each question about a
// mouse mode is a single line. False may mean that the mode is off, that there is no interactor or
// that there is no Picture.
bool vxIRovanViewService::AskInput(bool (Interactor::*question)() const) const
{
    return AskPicture(false,
                      [&](const Picture& picture)
                      {
                          const Interactor* const input = picture.GetInteractor();
                          return input != nullptr && (input->*question)();
                      });
}

// Flushes the pending updates of the graph in the view of the shell. It does not call Render of
// the picture, which SaveScreen does in addition.
void vxIRovanViewService::RenderScene()
{
    GetSimulation()->shell.GetView().FlushGraphUpdates();
}

// Zero means that there is no Picture or that the focused arena has no window.
std::uint32_t vxIRovanViewService::GetViewHWND() const
{
    return AskFocusedView(std::uint32_t{0},
                          [](const Arena& arena) { return arena.GetWindow() ? arena.GetWindow()->GetNumber() : 0; });
}

// The camera. What the state of the simulation forbids is refused only where there is a picture, whoever draws it.

void vxIRovanViewService::FitToScreen()
{
    RequireOfPicture(*m_simulation, StateOperation::FitToScreen);
    ChangePicture([](Picture& picture) { picture.FitAll(); });
}

// Reading is subject to the same check as writing, so even this getter can be refused. A zoom of 1
// is the answer without a Picture.
float vxIRovanViewService::GetZoom() const
{
    RequireOfPicture(*m_simulation, StateOperation::FitToScreen);
    return AskFocusedView(1.0F, [](const Arena& arena) { return arena.GetZoom(); });
}

void vxIRovanViewService::SetZoom(float width)
{
    RequireOfPicture(*m_simulation, StateOperation::FitToScreen);
    // Goes through ChangePicture and not ChangeFocusedView, because the picture itself has to be
    // asked whether the update is immediate. SetPan does the same.
    ChangePicture([&](Picture& picture) { picture.GetFocusedArena().ZoomToWidth(width, picture.IsImmediateUpdate()); });
}

cadcam::vxTPoint2d<float> vxIRovanViewService::GetPan() const
{
    RequireOfPicture(*m_simulation, StateOperation::FitToScreen);
    return AskFocusedView(cadcam::vxTPoint2d<float>(), [](const Arena& arena) { return arena.GetPan(); });
}

void vxIRovanViewService::SetPan(const cadcam::vxTPoint2d<float>& pan)
{
    RequireOfPicture(*m_simulation, StateOperation::FitToScreen);
    ChangePicture([&](Picture& picture) { picture.GetFocusedArena().Pan(pan, picture.IsImmediateUpdate()); });
}

// The view is worked out from the camera at each call and is not stored here, so it also reflects
// what has moved the camera since SetCurrentView.
vxRovanView vxIRovanViewService::GetCurrentView() const
{
    RequireOfPicture(*m_simulation, StateOperation::ManipulateView);
    return AskFocusedView(vxRovanView(), [](const Arena& arena) { return GetViewOfCamera(arena.GetCamera()); });
}

void vxIRovanViewService::SetCurrentView(const vxRovanView& view)
{
    RequireOfPicture(*m_simulation, StateOperation::ManipulateView);
    ChangePicture(
        [&](Picture& picture)
        {
            Arena& arena = picture.GetFocusedArena();
            // This is a copy, so the arena keeps its old camera while the view is worked into the
            // new one. The animation below can therefore still start from the old position.
            mmedia::vxOpenGLCamera camera = arena.GetCamera();
            SetViewOfCamera(camera, view);
            // The animation gets only the eye position and the up direction. SetCamera has to
            // follow it, since that hands over the complete camera, and it is also the only step
            // when the update is not immediate.
            if (picture.IsImmediateUpdate())
                arena.AnimateToLookAt(camera.GetEyePosition(), camera.GetUpDirection(), arena.GetAnimationTime());
            arena.SetCamera(camera, false);
            RenderScene();
        });
}

// Does nothing while a single view is shown.
void vxIRovanViewService::ResetViewsContent()
{
    ChangePicture(
        [](Picture& picture)
        {
            if (picture.IsMultiView())
                picture.ResetShownViews();
        });
}

// SaveView and RestoreSavedView work on the history of whichever view has the focus. If the focus
// moves between the two calls, the second one turns to the history of another view.
void vxIRovanViewService::SaveViewerStateBeforePreview()
{
    ChangeFocusedView([](Arena& arena) { arena.GetViewHistory().SaveView(); });
}

void vxIRovanViewService::RestoreViewerStateBeforePreview()
{
    ChangeFocusedView([](Arena& arena) { arena.GetViewHistory().RestoreSavedView(); });
    RenderScene();
}

void vxIRovanViewService::UpdateViewerStateBuffer()
{
    ChangeFocusedView([](Arena& arena) { arena.GetViewHistory().RecordView(); });
}

// The index is handed to the history of the focused view without a check of its range here.
// GetNumberOfViewerStates counts the entries of that same history.
void vxIRovanViewService::LoadViewerState(int index)
{
    ChangeFocusedView([&](Arena& arena) { arena.GetViewHistory().LoadView(index); });
    RenderScene();
}

int vxIRovanViewService::GetNumberOfViewerStates() const
{
    return AskFocusedView(0, [](Arena& arena) { return arena.GetViewHistory().GetCount(); });
}

// Sizes

void vxIRovanViewService::SetSceneSize(int width, int height)
{
    const auto simulation = GetSimulation();
    // The size is taken if there is already a Picture, or if there is no graph representation at
    // all. With a representation but no Picture the call has no effect.
    if (simulation->GetPicture() != nullptr ||
        GetGraphRepresentation() == nullptr) // else the host says how large it is
        simulation->NeedPicture().SetSceneSize({width, height});
}

void vxIRovanViewService::GetSceneSize(int& width, int& height) const
{
    // The caller's own values serve as the fallback, so without a Picture both come back
    // unchanged. They are read before they are written and must be initialized by the caller.
    // GetFocusedViewSize works in the same way.
    const auto size =
        AskPicture(platform::PixelSize{width, height}, [](const Picture& picture) { return picture.GetSceneSize(); });
    width = size.width;
    height = size.height;
}

void vxIRovanViewService::GetFocusedViewSize(int& width, int& height) const
{
    const auto size = AskFocusedView(
        platform::PixelSize{width, height},
        [](const Arena& arena) { return platform::PixelSize{arena.GetViewport().width, arena.GetViewport().height}; });
    width = size.width;
    height = size.height;
}

// Several views

bool vxIRovanViewService::IsMultiView() const
{
    return AskPicture(false, [](const Picture& picture) { return picture.IsMultiView(); });
}

bool vxIRovanViewService::FocusView(int view)
{
    return AskPicture(false,
                      [&](Picture& picture)
                      {
                          // The number is passed on without a check, and the result comes from
                          // reading the focus back. A number that the picture does not accept
                          // gives false. A negative one wraps, so -1 becomes 4294967295.
                          picture.FocusView(static_cast<std::uint32_t>(view));
                          // With a single view the answer is false even if the number matches,
                          // though the picture has been told to focus it.
                          return picture.IsMultiView() && picture.GetFocusedView() == static_cast<std::uint32_t>(view);
                      });
}

// The answer -1 means that there is no Picture.
int vxIRovanViewService::GetFocusedView() const
{
    return AskPicture(-1, [](const Picture& picture) { return picture.GetFocusedView(); });
}

vxIRovanViewService::MultiViewLayout vxIRovanViewService::GetMultiViewLayout() const
{
    return AskPicture(OneView, [](const Picture& picture) { return picture.GetMultiViewLayout(); });
}

void vxIRovanViewService::SetMultiViewLayout(MultiViewLayout layout)
{
    ChangePicture(
        [&](Picture& picture)
        {
            // Values above FourViews are ignored. A layout that is already in use is skipped as
            // well, which saves the flush of the pending updates.
            if (layout <= FourViews && layout != picture.GetMultiViewLayout())
            {
                picture.SetMultiViewLayout(layout);
                picture.FlushPendingObjectUpdates(false);
            }
        });
}

vxIRovanViewService::SliderPositions vxIRovanViewService::GetMultiViewSliderPositions() const
{
    return AskPicture(SliderPositions(),
                      [](Picture& picture)
                      {
                          SliderPositions positions;
                          // The maps of the picture and of the service are different types, so the
                          // key is cast and the shares are copied element by element. Without a
                          // Picture the map is empty.
                          for (const auto& [layout, shares] : picture.GetMultiViewSliderPositions())
                              positions[static_cast<MultiViewLayout>(layout)].assign(shares.begin(), shares.end());
                          return positions;
                      });
}

void vxIRovanViewService::SetMultiViewSliderPositions(SliderPositions positions)
{
    ChangePicture(
        [&](Picture& picture)
        {
            // The whole map is built first and handed over in one call, so the picture gets
            // exactly the layouts that the caller has listed.
            Picture::SliderPositions all;
            for (const auto& [layout, shares] : positions)
                all[layout].assign(shares.begin(), shares.end());
            picture.SetMultiViewSliderPositions(all);
        });
}

void vxIRovanViewService::ResetMultiViewSliderPositions()
{
    ChangePicture([](Picture& picture) { picture.ResetMultiViewSliderPositions(); });
}

void vxIRovanViewService::DisplayViewNames(bool isShown)
{
    ChangePicture([&](Picture& picture) { picture.DisplayViewNames(isShown); });
}

// Settings of all views. The focused one is asked.

void vxIRovanViewService::SetBgColor(const misc::vxColor& color)
{
    ChangeViews([&](Arena& arena) { arena.SetBgColor(color); });
}

misc::vxColor vxIRovanViewService::GetBgColor() const
{
    return AskFocusedView(misc::vxColor(), [](const Arena& arena) { return arena.GetBgColor(); });
}

void vxIRovanViewService::SetBgGradientColor(const mmedia::vxColorGradient& gradient)
{
    ChangeViews([&](Arena& arena) { arena.SetBgGradient(gradient); });
}

mmedia::vxColorGradient vxIRovanViewService::GetBgGradientColor() const
{
    return AskFocusedView(mmedia::vxColorGradient(), [](const Arena& arena) { return arena.GetBgGradient(); });
}

void vxIRovanViewService::SetBgType(const mmedia::vxOpenGLBackgroundImage::bgType& type)
{
    ChangeViews([&](Arena& arena) { arena.SetBgType(type); });
}

mmedia::vxOpenGLBackgroundImage::bgType vxIRovanViewService::GetBgType() const
{
    return AskFocusedView(mmedia::vxOpenGLBackgroundImage::Color, [](const Arena& arena) { return arena.GetBgType(); });
}

void vxIRovanViewService::SetBgImage(const misc::vxstring& fileName)
{
    ChangeViews([&](Arena& arena) { arena.SetBgImage(fileName); });
}

misc::vxstring vxIRovanViewService::GetBgImage() const
{
    return AskFocusedView(misc::vxstring(), [](const Arena& arena) { return arena.GetBgImage(); });
}

void vxIRovanViewService::SetBgImagePos(const Position& position)
{
    ChangeViews([&](Arena& arena) { arena.SetBgImagePos(position); });
}

vxIRovanViewService::Position vxIRovanViewService::GetBgImagePos() const
{
    return AskFocusedView(mmedia::vxScreenPosition::Fill, [](const Arena& arena) { return arena.GetBgImagePos(); });
}

// The number of the resource must fit into 16 bits, since 65537 would arrive as 1. The try block
// also covers the views, so a std::system_error from one of them turns branding off in the same
// way as a library that cannot be loaded.
void vxIRovanViewService::SetBrandImage(const misc::vxstring& module, int resource)
{
    try
    {
        const platform::ResourceModule library = platform::ResourceModule::Load(module);
        ChangeViews([&](Arena& arena) { arena.SetBrandImage(library, static_cast<std::uint16_t>(resource)); });
    }
    catch (const std::system_error&)
    {
        SetBrandingEnabled(false); // as for a library without such an image
    }
}

void vxIRovanViewService::SetBrandingEnabled(bool isEnabled)
{
    ChangeViews([&](Arena& arena) { arena.SetBrandingEnabled(isEnabled); });
}

void vxIRovanViewService::SetBrandImagePos(const Position& position)
{
    ChangeViews([&](Arena& arena) { arena.SetBrandImagePos(position); });
}

// The compass, the cube and the ruler are switched through the scenes and so also work in a
// picture of the host. Their positions belong to the arenas and need a Picture.
void vxIRovanViewService::ShowCompass(bool isShown)
{
    ChangeScenes([&](Scene& scene) { scene.ShowCompass(isShown); });
}

bool vxIRovanViewService::IsShowCompass() const
{
    return AskFocusedScene([](const Scene& scene) { return scene.IsShowCompass(); });
}

void vxIRovanViewService::SetCoordinateSystemPosition(Position position)
{
    ChangeViews([&](Arena& arena) { arena.SetCoordinateSystemPosition(position); });
    RenderScene();
}

vxIRovanViewService::Position vxIRovanViewService::GetCoordinateSystemPosition() const
{
    return AskFocusedView(mmedia::vxScreenPosition::BottomLeft,
                          [](const Arena& arena) { return arena.GetCoordinateSystemPosition(); });
}

void vxIRovanViewService::ShowCube(bool isShown)
{
    ChangeScenes([&](Scene& scene) { scene.ShowCube(isShown); });
}

bool vxIRovanViewService::IsShowCube() const
{
    return AskFocusedScene([](const Scene& scene) { return scene.IsShowCube(); });
}

void vxIRovanViewService::ShowRuler(bool isShown)
{
    ChangeScenes([&](Scene& scene) { scene.ShowRuler(isShown); });
}

bool vxIRovanViewService::IsShowRuler() const
{
    return AskFocusedScene([](const Scene& scene) { return scene.IsShowRuler(); });
}

void vxIRovanViewService::SetRulerPosition(Position position)
{
    ChangeViews([&](Arena& arena) { arena.SetRulerPosition(position); });
    RenderScene();
}

vxIRovanViewService::Position vxIRovanViewService::GetRulerPosition() const
{
    // There are three outcomes: BottomLeft without a picture, BottomRight with a picture that is
    // not a Picture, and otherwise the position held by the focused arena.
    return AskFocusedView(ChooseDefault(mmedia::vxScreenPosition::BottomLeft, mmedia::vxScreenPosition::BottomRight),
                          [](const Arena& arena) { return arena.GetRulerPosition(); });
}

void vxIRovanViewService::ShowGrid(bool isShown)
{
    ChangeViews([&](Arena& arena) { arena.ShowGrid(isShown); });
    RenderScene();
}

bool vxIRovanViewService::IsShowGrid() const
{
    return AskFocusedView(false, [](const Arena& arena) { return arena.IsShowGrid(); });
}

void vxIRovanViewService::ShowGridAuto(bool isAutomatic)
{
    ChangeViews([&](Arena& arena) { arena.ShowGridAuto(isAutomatic); });
}

bool vxIRovanViewService::IsShowGridAuto() const
{
    return AskFocusedView(false, [](const Arena& arena) { return arena.IsShowGridAuto(); });
}

void vxIRovanViewService::SetDynamicGridSpacing(double spacing)
{
    ChangeViews([&](Arena& arena) { arena.SetDynamicGridSpacing(spacing); });
}

double vxIRovanViewService::GetDynamicGridSpacing() const
{
    return AskFocusedView(0.0, [](const Arena& arena) { return arena.GetDynamicGridSpacing(); });
}

// The position is kept twice, in the arenas and in the progress display of the shell, and both
// must be set together. The display is set even without a Picture, but the getter asks the arena
// and then still answers TopRight. The enabled flag and the text color follow the same pattern.
void vxIRovanViewService::SetScreenPositionForSimProgress(Position position)
{
    ChangeViews([&](Arena& arena) { arena.SetScreenPositionForSimProgress(position); });
    GetSimulation()->shell.GetProgressDisplay().SetScreenPosition(position);
    RenderScene();
}

vxIRovanViewService::Position vxIRovanViewService::GetScreenPositionForSimProgress() const
{
    return AskFocusedView(mmedia::vxScreenPosition::TopRight,
                          [](const Arena& arena) { return arena.GetScreenPositionForSimProgress(); });
}

void vxIRovanViewService::SetScreenPositionForSimProgressEnabled(bool isEnabled)
{
    ChangeViews([&](Arena& arena) { arena.SetScreenPositionForSimProgressEnabled(isEnabled); });
    GetSimulation()->shell.GetProgressDisplay().SetEnabled(isEnabled);
    RenderScene();
}

bool vxIRovanViewService::IsScreenPositionForSimProgressEnabled() const
{
    return AskFocusedView(false, [](const Arena& arena) { return arena.IsScreenPositionForSimProgressEnabled(); });
}

void vxIRovanViewService::SetGraphicsViewTextColor(const misc::vxColor& color)
{
    ChangeViews([&](Arena& arena) { arena.SetGraphicsViewTextColor(color); });
    GetSimulation()->shell.GetProgressDisplay().SetTextColor(color);
    RenderScene();
}

misc::vxColor vxIRovanViewService::GetGraphicsViewTextColor() const
{
    return AskFocusedView(misc::vxColor(), [](const Arena& arena) { return arena.GetGraphicsViewTextColor(); });
}

// Setting needs a Picture because it goes to the arenas, while GetAnimationLength asks any
// MachinePicture. In a picture of the host the getter may thus give a length that this method
// cannot change.
void vxIRovanViewService::SetAnimationLength(unsigned int length)
{
    ChangeViews([&](Arena& arena) { arena.SetAnimationTime(length); });
}

unsigned int vxIRovanViewService::GetAnimationLength() const
{
    return AskMachinePicture(0U, [](const MachinePicture& picture) { return picture.GetAnimationLength(); });
}

// Labels

void vxIRovanViewService::AddLabel(misc::vxstring name, mmedia::vxLabelData label, bool isEnabled,
                                   misc::vxstring object)
{
    // Each arena has its own set of labels, so the methods for labels repeat their change for each
    // one to keep the sets alike.
    ChangeViews([&](Arena& arena) { arena.GetLabels().AddLabel(name, label, isEnabled, object); });
}

void vxIRovanViewService::AddLabelAppearance(misc::vxstring name, const mmedia::vxLabelAppearance& appearance)
{
    ChangeViews([&](Arena& arena) { arena.GetLabels().AddLabelAppearance(name, appearance); });
}

void vxIRovanViewService::EnableLabels(misc::vxstring partOfName, bool areEnabled, misc::vxstring object)
{
    EnableLabels(partOfName, {}, areEnabled, object);
}

void vxIRovanViewService::EnableLabels(misc::vxstring partOfName, misc::vxstring otherPart, bool areEnabled,
                                       misc::vxstring object)
{
    ChangeViews([&](Arena& arena) { arena.GetLabels().EnableLabels(partOfName, otherPart, areEnabled, object); });
}

bool vxIRovanViewService::RemoveLabels(misc::vxstring partOfName, misc::vxstring object)
{
    bool areRemoved = false;
    // The or-assignment evaluates its right side each time, so the labels are removed from the
    // remaining views too after the first success. The result is true if at least one view has
    // removed something.
    ChangeViews([&](Arena& arena) { areRemoved |= arena.GetLabels().RemoveLabels(partOfName, object); });
    return areRemoved;
}

void vxIRovanViewService::ClearAppearances()
{
    ChangeViews([](Arena& arena) { arena.GetLabels().ClearAppearances(); });
}

void vxIRovanViewService::ClearAllLabels()
{
    ChangeViews([](Arena& arena) { arena.GetLabels().ClearAllLabels(); });
}

// How objects are drawn

void vxIRovanViewService::ChangeEdges(std::optional<bool> areShown, std::optional<float> width)
{
    // An argument that is left out keeps its present value, so the two setters can share this
    // method. With edges shown at width 1, a call with only width 2 sets shown and 2.
    const bool areNew =
        AskMachinePicture(false,
                          [&](MachinePicture& picture)
                          {
                              const auto before = picture.GetEdges();
                              picture.SetEdges({areShown.value_or(before.areShown), width.value_or(before.width)});
                              // The edges are read back and not compared with what was asked for,
                              // so a value that the picture has not taken over counts as no
                              // change.
                              return picture.GetEdges() != before;
                          });
    // Rebuilding the graphics of the machine is kept for a real change. Setting width 2 a second
    // time finds equal edges and ends here.
    if (areNew)
        GetSimulation()->shell.GetView().RebuildMachineGraphics();
}

void vxIRovanViewService::SetShowEdges(bool isShown)
{
    ChangeEdges(isShown, {});
}

bool vxIRovanViewService::GetShowEdges() const
{
    return AskMachinePicture(false, [](const MachinePicture& picture) { return picture.GetEdges().areShown; });
}

void vxIRovanViewService::SetEdgesSize(float size)
{
    ChangeEdges({}, size);
}

float vxIRovanViewService::GetEdgesSize() const
{
    return AskMachinePicture(0.0F, [](const MachinePicture& picture) { return picture.GetEdges().width; });
}

void vxIRovanViewService::SetDisplayWorkpieceSpindleDirection(bool isShown)
{
    // An unchanged value ends here and saves the redraw. Without a picture the getter says false,
    // so hiding returns at once, while showing changes nothing but still reaches RenderScene.
    if (GetDisplayWorkpieceSpindleDirection() == isShown)
        return;
    ChangeMachinePicture([&](MachinePicture& picture) { picture.SetDisplayWorkpieceSpindleDirection(isShown); });
    RenderScene();
}

bool vxIRovanViewService::GetDisplayWorkpieceSpindleDirection() const
{
    return AskMachinePicture(
        false, [](const MachinePicture& picture) { return picture.GetDisplayWorkpieceSpindleDirection(); });
}

void vxIRovanViewService::SetDisplayToolSpindleDirection(bool isShown)
{
    ChangeMachinePicture([&](MachinePicture& picture) { picture.SetDisplayToolSpindleDirection(isShown); });
}

bool vxIRovanViewService::GetDisplayToolSpindleDirection() const
{
    return AskMachinePicture(false,
                             [](const MachinePicture& picture) { return picture.GetDisplayToolSpindleDirection(); });
}

void vxIRovanViewService::SetMeshSmoothAngle(double angle)
{
    ChangeMachinePicture([&](MachinePicture& picture) { picture.SetMeshSmoothAngle(angle); });
}

double vxIRovanViewService::GetMeshSmoothAngle() const
{
    return AskMachinePicture(0.0, [](const MachinePicture& picture) { return picture.GetMeshSmoothAngle(); });
}

// Applies to the canvas of the focused view only, unlike the settings that go to each view.
void vxIRovanViewService::SetMultisample(int samples)
{
    ChangeFocusedView([&](Arena& arena) { arena.GetCanvas()->SetSamples(samples); });
}

int vxIRovanViewService::GetMultisample() const
{
    return AskFocusedView(0, [](const Arena& arena) { return arena.GetCanvas()->GetSamples(); });
}

// Pictures and films

void vxIRovanViewService::TakeScreenshot(unsigned int width, unsigned int height, bool isToFile,
                                         misc::vxstring fileName)
{
    const int scaledWidth = static_cast<int>(width);
    const int scaledHeight = static_cast<int>(height);
    // For a file SaveScreen does the whole work, including the replacement of a size of zero by
    // zero. The clipboard gets the size just as it was passed.
    if (isToFile)
        SaveScreen(fileName, scaledWidth, scaledHeight, u"image/bmp");
    else
    {
        const auto simulation = GetSimulation();
        // Copying to the clipboard ends quietly when there is no picture. This has to be tested
        // before NeedPicture is called.
        if (simulation->GetMachinePicture() == nullptr)
            return;
        Arena& arena = simulation->NeedPicture().GetFocusedArena();
        RenderScene();
        mmedia::CopyViewToClipboard(arena, {scaledWidth, scaledHeight});
    }
}

void vxIRovanViewService::SaveScreen(const misc::vxstring& fileName, int width, int height,
                                     const misc::vxstring& format)
{
    const auto simulation = GetSimulation();
    Picture& picture = simulation->NeedPicture();
    // Only zero by zero stands for the size of the scene. One number other than zero is enough for
    // the given size to be used.
    const bool hasSize = width != 0 || height != 0;
    simulation->shell.GetView().FlushGraphUpdates(); // what belongs to the position, such as arrows at spindles
    // Rendering has to follow the flush, or the saved image would lack the updates that were still
    // pending.
    picture.Render();
    mmedia::SaveFramebufferImage(picture.GetFocusedArena(),
                                 fileName,
                                 hasSize ? platform::PixelSize{width, height} : picture.GetSceneSize(),
                                 format);
}

void vxIRovanViewService::StartVideoCapture(misc::vxstring fileName, unsigned int framesPerSecond, unsigned int codec)
{
    const auto simulation = GetSimulation();
    Arena& arena = simulation->NeedPicture().GetFocusedArena();
    const auto recorder = vxVideo::FilmRecorder::Create(fileName, framesPerSecond, codec);
    arena.StartVideoCapture(recorder);
    // Without a recorder the call still returns normally, and the host learns of the failure only
    // through this warning, which lists the missing libraries.
    if (!recorder)
        simulation->shell.GetNotificationDispatcher().NotifyWarningMessage(
            {rovan::PlainWarning,
             u"No film is recorded. These libraries are missing: " + vxVideo::GetMissingFilmLibraries()});
}

misc::vxstring vxIRovanViewService::GetMissingFilmLibraries()
{
    return vxVideo::GetMissingFilmLibraries();
}

void vxIRovanViewService::EndVideoCapture()
{
    // Looks for the view that records, because the focus may have moved since the start.
    // StopVideoCapture is called on the focused view if none is recording. CaptureInProgress
    // searches in the same way.
    ChangePicture([](Picture& picture) { GetRecordedArena(picture).StopVideoCapture(); });
}

bool vxIRovanViewService::CaptureInProgress() const
{
    return AskPicture(false, [](Picture& picture) { return GetRecordedArena(picture).IsVideoCaptureRunning(); });
}

// What lies below the mouse

misc::vxstring vxIRovanViewService::GetPickedObjectId() const
{
    return AskFocusedView(misc::vxstring(), [](Arena& arena) { return arena.GetObjectNameUnderCursor(); });
}

// objectId is an output that only the arena can fill. Without a Picture it stays as the caller
// passed it and the answer is false.
bool vxIRovanViewService::IsMouseNearObject(misc::vxstring& objectId) const
{
    return AskFocusedView(false, [&](Arena& arena) { return arena.IsObjectUnderCursor(objectId); });
}

bool vxIRovanViewService::PickMousePositionFromToolpath(std::int32_t x, std::int32_t y, Point& point, Point& end) const
{
    const auto edge =
        AskFocusedView(std::optional<mmedia::EdgePicker::Edge>(), [&](Arena& arena) { return arena.PickEdge(x, y); });
    // Both points are assigned together, point from the nearer and end from the farther one of the
    // edge. If no edge is hit they keep the caller's values, so they may be used only after true
    // has been returned.
    if (edge)
        std::tie(point, end) = std::tie(edge->nearer, edge->farther);
    return edge.has_value();
}

// Continuous rotation

void vxIRovanViewService::EnableContinuousRotation()
{
    // The switch belongs to the focused scene and also works in a picture of the host.
    // ContinuousRotate goes through the interactor instead and needs a Picture that has one.
    ChangeMachinePicture([](MachinePicture& picture) { picture.GetFocusedScene().EnableContinuousRotation(true); });
}

bool vxIRovanViewService::IsContinuousRotationEnabled() const
{
    return AskFocusedScene([](const Scene& scene) { return scene.IsContinuousRotationEnabled(); });
}

void vxIRovanViewService::ContinuousRotate()
{
    ChangeInput([](Interactor& input) { input.ContinuousRotate(); });
}

// Modes of the mouse

void vxIRovanViewService::EnablePickPointDynamicRotation()
{
    ChangeInput([](Interactor& input) { input.EnablePickPointDynamicRotation(); });
}

void vxIRovanViewService::DisablePickPointDynamicRotation()
{
    ChangeInput([](Interactor& input) { input.DisablePickPointDynamicRotation(); });
}

bool vxIRovanViewService::IsPickPointDynamicRotationEnabled() const
{
    return AskInput(&Interactor::IsPickPointDynamicRotationEnabled);
}

void vxIRovanViewService::EnableZoomWindow()
{
    ChangeInput([](Interactor& input) { input.EnableZoomWindow(); });
}

bool vxIRovanViewService::IsZoomWindowEnabled() const
{
    return AskInput(&Interactor::IsZoomWindowEnabled);
}

void vxIRovanViewService::EnableToolReposition(ToolRepositionCommand command)
{
    // Any command other than the two that are compared here selects the teleport action, including
    // a value added to the enumeration later. The interactor is given the action by its name, so
    // these texts must match the names it knows.
    const char16_t* const action = command == RepositionOnPlaneOrthogonalOnItsOrientation
                                       ? u"Action_Tool_Reposition_On_Plane_Orthogonal_On_Its_Orientation"
                                   : command == RepositionAlongItsAxis ? u"Action_Tool_Reposition_Along_Its_Axis"
                                                                       : u"Action_Tool_Teleport";
    ChangeInput([&](Interactor& input) { input.EnableToolReposition(action); });
}

void vxIRovanViewService::DisableToolReposition()
{
    ChangeInput([](Interactor& input) { input.DisableToolReposition(); });
}

bool vxIRovanViewService::IsToolRepositionEnabled() const
{
    return AskInput(&Interactor::IsToolRepositionEnabled);
}
