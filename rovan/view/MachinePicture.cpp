/*
 * Keeps the graphics of a machine's objects in step across several scenes. UpdateObject and
 * AddGraphicObject only queue a renewal; PrepareScenes works the queue off, then synchronises the
 * engine, places the work coordinate points and lets the views follow their objects. Scenes and
 * machine views lie in two lists under the same index. From m_firstSceneOfEngine on, unless that
 * is 0, scenes show the objects as the simulation engine has them. The host's handlers are called
 * while a scene is drawn and when the view changes, and may change the picture meanwhile.
 */
#include <rovan/view/MachinePicture.h>

#include <rovan/engine/vxDemsaGraphicNode.h>
#include <rovan/machine/model/mkdStockGeometry.h>
#include <rovan/settings/vxRovanStartUpParams.h>

#include <mmedia/drawing/DrawingScope.h>
#include <mmedia/drawing/HookDrawingScope.h>
#include <mmedia/drawing/arrows.h>
#include <mmedia/drawing/opengl.h>
#include <mmedia/text/AttributeScope.h>

#include <algorithm>

namespace
{

void ApplySettings(mmedia::vxOpenGLScene& scene, const vxRovanStartUpParams& params)
{
    scene.SetSmoothingAngle(params.GetMeshSmoothAngle());
    scene.ShowCompass(params.IsCoordinateSystemDisplayEnabled());
    scene.SetCoordinateSystemPosition(params.GetCoordinateSystemPosition());
    scene.ShowCube(params.IsCoordinateSystemCubeEnabled());
    scene.ShowRuler(params.IsReferenceRulerDisplayEnabled());
    scene.SetRulerPosition(params.GetReferenceRulerPosition());
    scene.ShowGrid(params.IsDynamicGridEnabled());
    scene.ShowGridAuto(params.IsDynamicGridAuto());
    scene.SetDynamicGridSpacing(params.GetDynamicGridSpacing());
    scene.SetScreenPositionForSimProgressEnabled(params.IsScreenPositionForSimProgressEnabled());
    scene.SetScreenPositionForSimProgress(params.GetScreenPositionForSimProgress());
    scene.SetGraphicsViewTextColor(params.GetGraphicsViewTextColor());
}

/// In the window of the simulation engine. As long as that cuts stocks, it has no parts, and there is nothing to see of
/// them. Else they are drawn as in the other views, where they don't shine through the stocks of the machine.
bool IsShownByEngine(const rovan::mkdKinematicObject& object, const demsa::vxMachineItemNode& node)
{
    using enum demsa::NodeType;
    // The reverse of the test below: a workpiece with a node gets its ordinary mesh, placed by
    // that node, and one without gets the engine's graphic.
    if (object.GetType() == rovan::mkdObjectType::WorkPiece)
        return !node.IsValidHandle();
    const demsa::NodeType type = node.GetNodeType();
    return node.IsValidHandle() && (type == MachineGeometry || type == WireGuide || type == Stock || type == Tool);
}

mmedia::vx3dGraphicObjectCollection MakeEngineGraphics(const rovan::vxDemsaPlugin& engine,
                                                       const rovan::mkdKinematicObject& object)
{
    mmedia::vx3dGraphicObjectCollection graphics;
    graphics.Add(misc::MakeAutoPointer<rovan::vxDemsaGraphicNode>(engine, object), u"");
    return graphics;
}

} // namespace

/// What is drawn with each frame beside the machine.
class MachinePicture::SceneDrawing final : public mmedia::vxOpenGLSceneNotificationHandler
{
public:
    explicit SceneDrawing(const MachinePicture& picture) : m_picture(picture) {}

    // Comes before the parts are drawn, whose places may be read from nodes of the engine during
    // the drawing.
    void OnBeforeSceneDraw() override { m_picture.SynchronizeEngine(); }
    void OnSceneDraw(mmedia::vxOpenGLScene& scene) override
    {
        // The same handler hangs on each scene, so the host is told once for each scene drawn,
        // while the arrows go only to the focused one.
        m_picture.DrawForHost();
        m_picture.DrawAxisArrows(scene);
    }

private:
    const MachinePicture& m_picture;
};

MachinePicture::MachinePicture(const vxRovanStartUpParams& params, const vxRovanNotificationDispatcher& dispatcher)
    : m_dispatcher(dispatcher),
      m_sceneDrawing(misc::MakeAutoPointer<SceneDrawing>(*this)),
      m_showsWorkpieceSpindles(params.GetDisplayWorkpieceSpindleDirection()),
      m_showsToolSpindles(params.GetDisplayToolSpindleDirection())
{
}

MachinePicture::~MachinePicture() = default;

void MachinePicture::AddScene(mmedia::vxOpenGLScene& scene, const vxRovanStartUpParams& params)
{
    ApplySettings(scene, params);
    scene.AddNotificationHandler(m_sceneDrawing);
    // Both lists must grow together, as a place in one is used as an index into the other.
    m_scenes.push_back(&scene);
    m_machines.emplace_back(scene);
}

void MachinePicture::RemoveLastScene()
{
    // The machine view was made from the scene, so it goes first.
    m_machines.pop_back();
    m_scenes.pop_back();
}

void MachinePicture::DrawFromEngine(const Engine& engine, std::size_t firstScene)
{
    m_engine = engine;
    m_firstSceneOfEngine = firstScene;
    // Sets what is set already, so that the new engine is told of it, too.
    SetEdges(m_edges);
}

void MachinePicture::SetEdges(const rovan::ObjectGraphics::Edges& edges)
{
    m_edges = edges;
    // Place 0 never belongs to the engine, so 0 stands for no such scene. An engine that is off is
    // told nothing; the edges stay in m_edges.
    if (m_firstSceneOfEngine != 0 && m_engine && m_engine->IsPoweredOn())
        m_engine->GetKinematicTreeAdapter().SetEdgesDisplay(edges.areShown, edges.width);
}

void MachinePicture::SynchronizeEngine() const
{
    if (m_engine)
        m_engine->Synchronize();
}

/// The host draws once for itself and once where each object stands.
void MachinePicture::DrawForHost() const
{
    const mmedia::HookDrawingScope light;
    const mmedia::DrawingScope scope;
    m_dispatcher.NotifyRender();
    // Walks over a copy, since a handler that adds or removes objects would otherwise break the
    // iteration.
    for (const Object* const object : std::vector(m_objects))
        if (std::ranges::find(m_objects, object) != m_objects.end()) // a handler may unload the machine
        {
            const mmedia::AttributeScope own; // what is set for one object doesn't count for the next
            const mmedia::MatrixScope placed;
            // OpenGL reads matrices column by column, so a transposed copy is handed over.
            Matrix matrix = object->GetTransform();
            matrix.Transpose();
            glMultMatrixf(matrix.GetData());
            m_dispatcher.NotifyObjectRender(object->GetName());
        }
}

/// They keep their size on the screen, so they need a camera.
void MachinePicture::DrawAxisArrows(const mmedia::vxOpenGLScene& scene) const
{
    constexpr float Size = 1.5F;
    constexpr double NearestTenth = 0.1;
    if (&scene != &GetFocusedScene() || !m_axisArrows)
        return;
    const mmedia::HookDrawingScope light;
    // Squeezes the depths of the arrows into the range from 0 to 0.1: one at 0.5 is written as
    // 0.05, and so lies before whatever is deeper than that, while the arrows still hide one
    // another in the right order.
    glDepthRange(0, NearestTenth);
    for (const rovan::AxisArrow& arrow : m_axisArrows())
        (arrow.isRotational ? mmedia::DrawRotationIndicator
                            : mmedia::DrawAxisArrow)(scene, {arrow.origin, arrow.direction, arrow.color, Size, true});
}

MachinePicture::Source MachinePicture::GetSource(const Object& object) const
{
    Source source;
    // What isn't a stock keeps the default version, so its source changes only when it goes over
    // to the engine or comes back.
    if (const auto* const stock = dynamic_cast<const rovan::mkdStockGeometry*>(&object))
        source.stockVersion = stock->GetStockHandleVersion();
    source.isEngine = m_firstSceneOfEngine != 0 && m_engine && IsShownByEngine(object, m_engine->GetNode(object));
    return source;
}

/// Somebody may begin to cut a stock at any time, and from then on draw it himself. The simulation engine has stocks
/// only while it cuts them, and else the parts.
void MachinePicture::FollowSources()
{
    for (const Object* const object : m_objects)
        if (const Source source = GetSource(*object); std::exchange(m_sources[object], source) != source)
            UpdateObject(*object);
}

std::optional<MachinePicture::Point> MachinePicture::PickStockPoint(const Point& from, const Point& to)
{
    std::optional<Point> nearest;
    for (const Object* const object : m_objects)
    {
        const auto* const stock = dynamic_cast<const rovan::mkdStockGeometry*>(object);
        if (stock == nullptr || stock->GetStockHandle() == nullptr || !m_machines[GetFocusedPlace()].IsVisible(*object))
            continue;
        // The ray goes into the coordinates of the stock, and a hit comes back out of them, so
        // that the hits of all stocks lie in the same frame as the ray.
        const Matrix toStock = stock->GetTransform().GetInverse();
        Point start = from;
        // The next stock is searched only up to the nearest hit so far: after a hit halfway, only
        // the first half of the ray is left.
        Point end = nearest.value_or(to);
        start.Transform(toStock);
        end.Transform(toStock);
        if (auto point = stock->GetStockHandle()->PickStockPoint(start, end))
        {
            point->Transform(stock->GetTransform());
            nearest = point;
        }
    }
    // Must wait until the loop is done, which needs the point in the frame of the ray. Without a
    // scene it stays in that frame.
    if (nearest && !m_scenes.empty())
        nearest->Transform(m_scenes.front()->GetViewMatrix());
    return nearest;
}

void MachinePicture::UpdateObject(const Object& object)
{
    if (std::ranges::find(m_objects, &object) == m_objects.end())
        m_objects.push_back(&object);
    // The queue keeps a reference to the object, so RemoveObjectGraphics has to be called before
    // the object ends.
    Renew(&object, [this, &object] { RenewGraphics(object); });
}

void MachinePicture::Renew(const void* object, std::function<void()> renew)
{
    // One renewal covers all changes so far. The new entry also forgets that an earlier one
    // failed, so a failure after a change is reported again.
    Forget(object);
    m_stale.push_back({object, std::move(renew)});
}

void MachinePicture::Forget(const void* object)
{
    // The address serves only as a key, so that one queue can hold machine objects and graphic
    // objects alike.
    std::erase_if(m_stale, [&](const StaleObject& stale) { return stale.object == object; });
}

/// An object that fails is tried again with each frame, as memory may be free by then, but it keeps no other from being
/// seen.
void MachinePicture::PrepareScenes()
{
    // Comes first, as it may add to the queue that is worked off below.
    FollowSources();
    std::exception_ptr newFailure;
    // The index moves on only past a failure; after a success the next entry slides into its
    // place. Of A, B and C, where B fails, A runs at 0, B at 0 and C at 1, and B stays for the
    // next frame.
    for (std::size_t index = 0; index < m_stale.size();)
    {
        const StaleObject stale = m_stale[index]; // a host may draw its object at once, and change others
        try
        {
            stale.renew();
            Forget(stale.object);
        }
        catch (...)
        {
            // The first new failure is kept for the end. An entry that has failed before stays
            // silent, or it would be reported with each frame.
            if (!stale.hasFailed && newFailure == nullptr)
                newFailure = std::current_exception();
            // Looked up again, since the renewal may have moved the entry or taken it out.
            if (const auto failed = std::ranges::find(m_stale, stale.object, &StaleObject::object);
                failed != m_stale.end())
                failed->hasFailed = true;
            ++index;
        }
    }
    SynchronizeEngine();
    PlaceWorkCoordinatePoints();
    for (rovan::MachineView& machine : m_machines)
        machine.FollowObject();
    // Thrown last, so that the points and the views are in place despite the failure.
    if (newFailure != nullptr)
        std::rethrow_exception(newFailure);
}

void MachinePicture::RenewGraphics(const Object& object)
{
    const rovan::ObjectGraphics graphics(object);
    const auto node = m_engine ? m_engine->GetNode(object) : demsa::vxMachineItemNode();
    // With three scenes and m_firstSceneOfEngine at 2, scenes 0 and 1 get meshes that stand where
    // the object stands, and scene 2 gets the engine's graphic or a mesh placed by the node. At 0
    // the first two tests fail for each scene, so all get a mesh with the node, if there is one.
    for (std::size_t scene = 0; scene < m_machines.size(); ++scene)
        if (scene < m_firstSceneOfEngine)
            m_machines[scene].SetGraphics(object, graphics.Make(m_edges));
        else if (m_firstSceneOfEngine != 0 && m_engine && IsShownByEngine(object, node))
            m_machines[scene].SetGraphics(object, MakeEngineGraphics(*m_engine, object));
        else
            m_machines[scene].SetGraphics(object, graphics.Make(m_edges, node));
}

void MachinePicture::AddGraphicObject(const misc::vxstring& key, const GraphicObject& graphic)
{
    const GraphicObject added = graphic; // the reference may lead to the one that goes
    // A graphic has one key at a time, so it leaves its former one first.
    RemoveGraphicObject(*added);
    // A key has one graphic at a time, and emplace wouldn't replace the former one. The copy of
    // the pointer keeps that graphic alive while its entry is erased.
    if (const auto former = m_graphicObjects.find(key); former != m_graphicObjects.end())
        RemoveGraphicObject(*GraphicObject(former->second));
    m_graphicObjects.emplace(key, added);
    Renew(added.Get(), [this, key, added] { PlaceGraphicObject(key, added); });
}

void MachinePicture::PlaceGraphicObject(const misc::vxstring& key, const GraphicObject& graphic)
{
    for (mmedia::vxOpenGLScene* const scene : m_scenes)
    {
        scene->RemoveGraphicObject(*graphic, false); // another scene may have failed
        // A key that is taken in this scene isn't used there a second time; the graphic is added
        // without it.
        scene->AddGraphicObject(graphic, scene->GetNameMap().contains(key) ? misc::vxstring() : key, {});
    }
}

void MachinePicture::RemoveGraphicObject(const mmedia::vx3dGraphicObject& graphic)
{
    // A renewal still in the queue would add the graphic again with the next frame.
    Forget(&graphic);
    for (mmedia::vxOpenGLScene* const scene : m_scenes)
        scene->RemoveGraphicObject(graphic, false);
    std::erase_if(m_graphicObjects, [&](const auto& each) { return each.second.Get() == &graphic; });
}

void MachinePicture::SetMeshSmoothAngle(double angle)
{
    for (mmedia::vxOpenGLScene* const scene : m_scenes)
        scene->SetSmoothingAngle(angle);
    // The objects are only queued here and get their new graphics with the next PrepareScenes.
    for (const Object* const object : m_objects)
        UpdateObject(*object);
}

void MachinePicture::TakeSettings(const MachinePicture& former)
{
    // Only stored: an engine learns of the edges through SetEdges or DrawFromEngine.
    m_edges = former.m_edges;
    m_showsWorkpieceSpindles = former.m_showsWorkpieceSpindles;
    m_showsToolSpindles = former.m_showsToolSpindles;
    m_isImmediate = former.m_isImmediate;
    // The cast confines the copy to the settings; whatever else a scene holds stays its own.
    // Scenes added later get nothing from here.
    for (mmedia::vxOpenGLScene* const scene : m_scenes)
        static_cast<mmedia::SceneSettings&>(*scene) = former.GetFocusedScene();
    SetMeshSmoothAngle(former.GetMeshSmoothAngle());
    for (const auto& [key, graphic] : former.m_graphicObjects)
        AddGraphicObject(key, graphic);
}

std::size_t MachinePicture::GetFocusedPlace() const
{
    const std::uint32_t focused = GetFocusedView();
    // With two scenes, a focus on view 1 gives 1, and one on view 2 gives 0. Without scenes it is
    // 0 as well, so whoever uses it as an index needs a scene first.
    return focused < m_scenes.size() ? focused : 0;
}

void MachinePicture::RemoveObjectGraphics(const Object& object)
{
    // The queue, the list and the sources hold bare addresses, and the next frame would follow
    // them.
    Forget(&object);
    std::erase(m_objects, &object);
    m_sources.erase(&object);
    for (rovan::MachineView& machine : m_machines)
        machine.Remove(object);
}

template <class Function>
void MachinePicture::ForEachMachineOf(std::uint32_t view, const Function& function)
{
    // Scenes of the engine go along with view 0. With three scenes and m_firstSceneOfEngine at 2,
    // view 0 reaches scenes 0 and 2, view 1 reaches scene 1, and view 2 none.
    const std::size_t viewCount = m_firstSceneOfEngine != 0 ? m_firstSceneOfEngine : m_machines.size();
    for (std::size_t scene = 0; scene < m_machines.size(); ++scene)
        if ((scene < viewCount ? scene : 0) == view)
            function(m_machines[scene]);
}

void MachinePicture::SetVisualState(const Object& object, ObjectGroupVisualState state, std::uint32_t view)
{
    ForEachMachineOf(view, [&](rovan::MachineView& machine) { machine.Show(object, state); });
}

void MachinePicture::FollowObject(const Object* object, std::uint32_t view)
{
    ForEachMachineOf(view, [&](rovan::MachineView& machine) { machine.Follow(object); });
}

/// Objects may have come or gone since the last frame.
void MachinePicture::PlaceWorkCoordinatePoints()
{
    for (mmedia::vxOpenGLScene* const scene : m_scenes)
    {
        // Starts from nothing shown, so a point that has left the map isn't shown any longer.
        scene->ClearShownFlags();
        for (const auto& [name, placement] : m_workCoordinatePoints)
        {
            scene->ShowGraphicObject(name, true);
            scene->SetGraphicObjectTransformation(name, placement);
        }
    }
}

void MachinePicture::SetShowSceneFlag(bool shows)
{
    for (mmedia::vxOpenGLScene* const scene : m_scenes)
        scene->ShowOriginTriad(shows);
}

/// Other tables stay on the screen when this one goes.
void MachinePicture::ShowSimulationStatus(bool shows)
{
    m_showsSimulationStatus = shows;
    if (shows)
        for (mmedia::vxOpenGLScene* const scene : m_scenes)
            scene->ShowSheets(true);
}

void MachinePicture::AddInformationProvider(const SheetFeeder& provider)
{
    for (mmedia::vxOpenGLScene* const scene : m_scenes)
        scene->AddSheetFeeder({provider, {}});
}

void MachinePicture::ShowTurningSpindles(const std::vector<rovan::TurningSpindle>& spindles)
{
    // A shield that several spindles share counts once. Without spindles the views get an empty
    // set, which takes the place of the former one.
    std::set<const Object*> shields;
    for (const rovan::TurningSpindle& spindle : spindles)
        for (const rovan::TurningSpindle::Object& shield : spindle.shields)
            shields.insert(shield.Get());
    for (rovan::MachineView& machine : m_machines)
        machine.SetShields(shields);
}

void MachinePicture::RemoveInformationProvider(const mmedia::vxOpenGLSceneSheetFeeder& provider)
{
    // Compares addresses, so it takes the very object that was added, not an equal one.
    for (mmedia::vxOpenGLScene* const scene : m_scenes)
        std::erase_if(scene->GetSheetFeeders(),
                      [&](const auto& entry) { return entry.second.feeder.Get() == &provider; });
}

void MachinePicture::SetUnits(measures::vxMeasurable::Units units)
{
    for (mmedia::vxOpenGLScene* const scene : m_scenes)
        scene->SetUnits(units);
}

void MachinePicture::SetSceneTransform(const Matrix& transform)
{
    for (mmedia::vxOpenGLScene* const scene : m_scenes)
        scene->SetViewMatrix(transform);
}

void MachinePicture::TellOfNextView() const
{
    if (!m_isImmediate)
        return;
    // The picture's own callback runs before the handlers of the host are told.
    if (m_onViewChange)
        m_onViewChange();
    m_dispatcher.NotifyBeforeSelectedViewChange();
}

void MachinePicture::TellOfNewView() const
{
    if (m_isImmediate)
        m_dispatcher.NotifySelectedViewChanged();
}

void MachinePicture::FlushPendingObjectUpdates(bool)
{
    const auto share = weak_from_this().lock(); // a handler may put another picture in its place
    // Otherwise nothing is drawn here, and what is queued waits.
    if (m_isImmediate)
        Render();
}
