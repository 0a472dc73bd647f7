/*
 * Keeps the objects of a scene, each with its display list, and compiles and draws them. Adding an
 * object finds its list in the cache or records it there; the cache may be shared, so a list
 * number held by a drawable stands for one counted use, released when the drawable goes. Names lie
 * beside that in a map of collections and states. The index from objects back to names, and the
 * bounding box after a removal, are worked out when next asked for. What compiles or draws checks
 * first that the scene's context is current.
 */
#include <mmedia/drawing/vxOpenGLScene.h>

#include <mmedia/drawing/DrawingScope.h>
#include <mmedia/drawing/ListRecording.h>
#include <mmedia/drawing/SceneFrame.h>
#include <mmedia/drawing/opengl.h>
#include <mmedia/drawing/vxOpenGLCompiler.h>
#include <mmedia/objects/vx3dGroupGraphic.h>
#include <mmedia/objects/vxMeshGraphic.h>

#include <algorithm>

using namespace mmedia;

namespace
{

/// Takes a marker out of a name. Says whether it was there.
bool TakeMarker(misc::vxstring& name, std::u16string_view marker)
{
    const std::size_t position = name.find(marker);
    if (position == misc::vxstring::npos)
        return false;
    name.erase(position, marker.size());
    return true;
}

// "Part__Can_Show_Labels__" becomes "Part" with canShowLabels set. Only the first occurrence of
// each marker is taken out.
vx3dGraphicObjectState TakeMarkers(misc::vxstring& name)
{
    vx3dGraphicObjectState state;
    state.shouldSmoothAngle = TakeMarker(name, u"__Should_Smooth_Angle__");
    state.canShowLabels = TakeMarker(name, u"__Can_Show_Labels__");
    return state;
}

/// Also those of groups within a group: OpenGL takes none while it records.
void LoadTextures(vxAppearanceDefaultApplier& applier, const vx3dGraphicObject& object)
{
    applier.LoadTextures(object.GetAppearance());
    if (const auto* const group = dynamic_cast<const vx3dGroupGraphic*>(&object))
        for (const auto& child : group->GetChildren())
            LoadTextures(applier, *child);
}

} // namespace

vxOpenGLScene::vxOpenGLScene() : m_displayLists(misc::MakeAutoPointer<vxDisplayListCache>())
{
    RecreateQuadric();
}

vxOpenGLScene::~vxOpenGLScene()
{
    // The cache may be shared and outlive the scene, so the scene gives back its own uses.
    ReleaseDisplayLists();
    gluDeleteQuadric(m_quadric);
}

void vxOpenGLScene::SetRenderingContext(const platform::GlContext& context)
{
    // Lists belong to a share group: another context of the same group can go on with them. A
    // first context leaves the cache as it is.
    const bool losesObjects = m_context && m_context.GetShareGroup() != context.GetShareGroup();
    // Set before the cache is replaced, since RecompileAll checks the current context against it.
    // If lists are lost while there are objects, the new context must therefore be current
    // already.
    m_context = context;
    RecreateQuadric();
    if (!losesObjects)
        return;
    SetDisplayListCache(misc::MakeAutoPointer<vxDisplayListCache>());
}

void vxOpenGLScene::SetDisplayListCache(const DisplayLists& cache)
{
    ReleaseDisplayLists();
    m_displayLists = cache;
    if (!m_objects.empty())
        RecompileAll();
}

void vxOpenGLScene::ReleaseDisplayLists()
{
    // Each number is forgotten as it is released. In another cache the same number could mean a
    // different list, and RecompileAll releases whatever the drawable still holds.
    for (Drawable& drawable : m_objects)
        m_displayLists->Release(std::exchange(drawable.displayList, vxDisplayListCache::NoList));
}

void vxOpenGLScene::CheckRenderingContext() const
{
    // Without a context of its own the scene accepts whichever is current.
    if (m_context && !(m_context == platform::GlContext::GetCurrent()))
        throw misc::vxException(0, u"Critical error - rendering context has changed !");
}

void vxOpenGLScene::RecreateQuadric()
{
    // The constructor comes here too, when there is no former quadric.
    if (m_quadric != nullptr)
        gluDeleteQuadric(m_quadric);
    m_quadric = gluNewQuadric();
    gluQuadricDrawStyle(m_quadric, GLU_FILL);
    gluQuadricOrientation(m_quadric, GLU_INSIDE);
    gluQuadricNormals(m_quadric, GLU_SMOOTH);
}

void vxOpenGLScene::AddGraphicObject(const Object& object, const misc::vxstring& name,
                                     const misc::vxstring& graphicObjectId)
{
    misc::vxstring cleanName = name;
    const vx3dGraphicObjectState state = TakeMarkers(cleanName);
    CheckRenderingContext();

    // A copy, taken over only at the end, so that the box keeps its extent if anything below
    // throws.
    Box box = GetBoundingBox();
    ExtendBox(box, *object);
    // Brings one use of the list, which belongs to the new drawable; if that can't be kept, the
    // use is given back below.
    const std::uint32_t displayList = CompileGraphicObject(*object);
    try
    {
        // The state from the markers counts only for a new name; one that is there keeps its
        // state. A name made of nothing but markers is empty by now, and the object stays without
        // one.
        if (!cleanName.empty())
            m_names.try_emplace(cleanName, NameEntry{{}, state}).first->second.collection.Add(object, graphicObjectId);
        m_objects.push_back({object, displayList});
    }
    catch (...)
    {
        m_displayLists->Release(displayList);
        throw;
    }
    m_areEntryNamesStale = true;
    m_box = box;
}

void vxOpenGLScene::AddGraphicObjectCollection(const vx3dGraphicObjectCollection& collection,
                                               const misc::vxstring& name)
{
    misc::vxstring cleanName = name;
    const vx3dGraphicObjectState state = TakeMarkers(cleanName);
    CheckRenderingContext();

    const std::size_t first = m_objects.size();
    const Box formerBox = GetBoundingBox();
    try
    {
        // Without names, as the whole collection is entered under its name afterwards.
        for (const auto& [graphicObjectId, object] : collection.GetParts())
            AddGraphicObject(object, {}, {});
    }
    catch (...)
    {
        // With 4 objects before and a failure at the third part, the drawables with indices 4 and
        // 5 go and the first 4 stay.
        RemoveDrawablesFrom(first);
        m_box = formerBox;
        throw;
    }
    // Replaces only the entry: objects of a former collection of that name stay among the
    // drawables.
    m_names.insert_or_assign(cleanName, NameEntry{collection, state});
    m_areEntryNamesStale = true;
}

void vxOpenGLScene::RemoveDrawablesFrom(std::size_t first)
{
    ++m_removalCount;
    for (; m_objects.size() > first; m_objects.pop_back())
        m_displayLists->Release(m_objects.back().displayList);
}

void vxOpenGLScene::RemoveAllGraphicObjects()
{
    CheckRenderingContext();
    RemoveDrawablesFrom(0);
    m_names.clear();
    m_areEntryNamesStale = true;
    m_box = {};
    m_isBoxStale = false;
}

/// In any context: the object is about to go, and lists are deleted only where they belong.
void vxOpenGLScene::RemoveGraphicObject(const vx3dGraphicObject& object, bool redraw)
{
    const auto drawable = std::ranges::find(m_objects, &object, [](const Drawable& each) { return each.object.Get(); });
    Object removed; // lives until all is done
    if (drawable != m_objects.end())
    {
        // The scene may hold the last share of the object, and the reference is still needed for
        // the search by name.
        removed = drawable->object;
        m_displayLists->Release(drawable->displayList);
        m_objects.erase(drawable);
        ++m_removalCount;
    }
    // A box can't be made smaller by taking one object out of it, so it is built anew when next
    // asked for. Removing many objects in a row then costs one pass.
    m_isBoxStale = true;

    if (const misc::vxstring* const name = FindEntryName(object))
    {
        const auto entry = m_names.find(*name);
        // The index points to the key of this entry, so the parts leave the index before the entry
        // goes.
        for (const auto& [graphicObjectId, part] : entry->second.collection.GetParts())
            m_entryNames.erase(part.Get());
        // If each object has one name, the index is right again after this. Otherwise a part may
        // still be there under another name, and only a rebuild finds that.
        m_areEntryNamesStale = m_haveObjectsSeveralNames;
        m_names.erase(entry);
    }
    if (redraw)
        Draw(true);
}

std::uint32_t vxOpenGLScene::CompileGraphicObject(vx3dGraphicObject& object)
{
    CheckRenderingContext();
    // Found or new, a list comes with one use that the caller has to release; NoList needs no
    // release.
    if (const std::optional<std::uint32_t> known = m_displayLists->Lookup(object, true))
        return *known;
    const DrawingScope scope;
    LoadTextures(m_displayLists->GetApplier(), object);
    // Comes after the textures, since a dynamic object gets no list but still needs its pictures
    // when it is drawn.
    if (object.IsDynamic())
        return vxDisplayListCache::NoList;

    ListRecording recording;
    if (const auto* mesh = dynamic_cast<const vxMeshGraphic*>(&object))
    {
        const bool showsEdges = mesh->GetShowEdges();
        const vxDisplayListCache::MeshDrawing drawing{
            m_displayLists->GetMeshes().Get(*mesh->GetMesh(), m_smoothingAngle, showsEdges),
            showsEdges ? mesh->GetEdgesSize() : 0,
            mesh->GetLayer()};
        // The mesh isn't drawn into the recording: the list only supplies a number under which the
        // cache finds the drawing.
        const std::uint32_t list = recording.Finish();
        m_displayLists->Store(object, list, drawing);
        return list;
    }
    DrawGraphicObjectImmediately(object);
    const std::uint32_t list = recording.Finish();
    // Waits for the end of the recording, so that nothing it tells OpenGL ends up in the list.
    m_outlineFont.UploadLetters();
    m_displayLists->Store(object, list);
    return list;
}

void vxOpenGLScene::DrawGraphicObjectImmediately(vx3dGraphicObject& object)
{
    CheckRenderingContext();
    vxOpenGLCompiler compiler(m_smoothingAngle, *m_displayLists);
    object.AcceptVisitor(compiler);
}

void vxOpenGLScene::RecompileAll()
{
    CheckRenderingContext();
    for (Drawable& drawable : m_objects)
    {
        const auto kept = m_displayLists->GetMeshDrawing(drawable.displayList); // so that OpenGL gets no mesh twice
        // Takes back one use only. If others use the list and the appearance is unchanged, the
        // compilation below finds the same list again.
        m_displayLists->Release(drawable.displayList);
        // If compiling throws, the drawable must not keep a number that it has already released.
        drawable.displayList = vxDisplayListCache::NoList;
        drawable.displayList = CompileGraphicObject(*drawable.object);
    }
}

void vxOpenGLScene::RecompileAndDraw()
{
    CheckRenderingContext();
    RecompileAll();
    Draw(true);
}

void vxOpenGLScene::Draw(bool drawLabels)
{
    CheckRenderingContext();
    const DrawingScope scope;
    // This call reads the matrix row by row, unlike SetTransformation, whose numbers go to OpenGL
    // column by column.
    glMultTransposeMatrixf(GetSceneTransformation().GetData());
    if (!m_pickRequest) // what they draw isn't any of the objects that are looked for
        NotifyHandlers();
    DrawObjects(drawLabels);
}

void vxOpenGLScene::DrawObjects(bool drawLabels)
{
    CheckRenderingContext();
    SceneFrame frame(*this);
    // Transparent objects are blended with what is already in the picture, so the opaque ones must
    // be there first.
    frame.Draw(SceneFrame::Pass::Opaque);
    frame.Draw(SceneFrame::Pass::Transparent);
    if (drawLabels)
        for (const misc::vxstring& name : frame.GetDrawnNames())
            DrawLabels(name);
}

const vxOpenGLScene::Box& vxOpenGLScene::GetBoundingBox() const
{
    UpdateBox();
    return m_box;
}

void vxOpenGLScene::UpdateBox() const
{
    if (!m_isBoxStale)
        return;
    m_isBoxStale = false;
    m_box = {{0, 0, 0}, {0, 0, 0}};
    // The first object replaces the box of zeros instead of extending it. One object from 5 to 7
    // gives 5 to 7; extending would pull in the origin and give 0 to 7.
    for (const Drawable& drawable : m_objects)
        if (&drawable == &m_objects.front())
            m_box = drawable.object->GetBoundingBox();
        else
            m_box.Extend(drawable.object->GetBoundingBox());
}

// Takes in only visible objects, with their transformations and that of the scene, and is worked
// out anew at each call, unlike GetBoundingBox.
vxOpenGLScene::Box vxOpenGLScene::GetWorldBoundingBox() const
{
    Box all;
    const Matrix scene = GetSceneTransformation();
    for (const auto& [object, displayList] : m_objects)
    {
        if (!object->IsVisible())
            continue;
        Box box = object->GetBoundingBox();
        box.Transform(Matrix::Multiply(scene, object->GetTransformation()));
        all.Extend(box);
    }
    return all;
}

void vxOpenGLScene::AcceptConstSceneVisitor(vx3dSceneVisitor& visitor) const
{
    CheckRenderingContext();
    visitor.Visit(*this);
}

void vxOpenGLScene::AcceptSceneVisitor(vx3dSceneVisitor& visitor)
{
    CheckRenderingContext();
    visitor.Visit(*this);
}

vx3dGraphicObject& vxOpenGLScene::GetGraphicObjectAt(std::size_t index) const
{
    // Throws std::out_of_range for an index beyond the last object. Indices shift when an earlier
    // object is removed.
    return *m_objects.at(index).object;
}

/// Null for an object without a name.
const misc::vxstring* vxOpenGLScene::FindEntryName(const vx3dGraphicObject& object) const
{
    if (m_areEntryNamesStale)
    {
        m_entryNames.clear();
        m_haveObjectsSeveralNames = false;
        // An object with several names keeps the first one met. A second try_emplace for it fails,
        // which sets the flag that RemoveGraphicObject relies on.
        for (const auto& [name, entry] : m_names)
            for (const auto& [graphicObjectId, part] : entry.collection.GetParts())
                m_haveObjectsSeveralNames |= !m_entryNames.try_emplace(part.Get(), &name).second;
        m_areEntryNamesStale = false;
    }
    const auto found = m_entryNames.find(&object);
    return found == m_entryNames.end() ? nullptr : found->second;
}

misc::vxstring vxOpenGLScene::GetEntryNameOfObject(const vx3dGraphicObject& object) const
{
    const misc::vxstring* const name = FindEntryName(object);
    return name != nullptr ? *name : misc::vxstring();
}

void vxOpenGLScene::SetGraphicObjectState(const misc::vxstring& name, const vx3dGraphicObjectState& state)
{
    // Replaces the whole state, including isShown and the transformation that other methods set
    // one by one.
    if (const auto entry = m_names.find(name); entry != m_names.end())
        entry->second.state = state;
}

vx3dGraphicObjectState vxOpenGLScene::GetGraphicObjectState(const misc::vxstring& name) const
{
    const auto entry = m_names.find(name);
    return entry == m_names.end() ? vx3dGraphicObjectState() : entry->second.state;
}

void vxOpenGLScene::ShowGraphicObject(const misc::vxstring& name, bool isShown)
{
    if (const auto entry = m_names.find(name); entry != m_names.end())
        entry->second.state.isShown = isShown;
}

bool vxOpenGLScene::IsGraphicObjectShown(const misc::vxstring& name) const
{
    // For an unknown name this is what a default state says.
    return GetGraphicObjectState(name).isShown;
}

void vxOpenGLScene::ClearShownFlags()
{
    for (auto& [name, entry] : m_names)
        entry.state.isShown = false;
}

void vxOpenGLScene::SetGraphicObjectTransformation(const misc::vxstring& name,
                                                   const cadcam::vxMatrix<double, 4, 4>& matrix)
{
    if (const auto entry = m_names.find(name); entry != m_names.end())
        entry->second.state.transformation = matrix;
}

std::optional<cadcam::vxMatrix<double, 4, 4>>
vxOpenGLScene::GetGraphicObjectTransformation(const misc::vxstring& name) const
{
    const auto entry = m_names.find(name);
    if (entry == m_names.end())
        return std::nullopt;
    return entry->second.state.transformation;
}

void vxOpenGLScene::SetModelMatrixEnabled(bool isEnabled) noexcept
{
    // Switching off forgets the matrix itself; switching on later doesn't bring it back.
    if (!isEnabled)
        m_modelMatrix = {};
}

void vxOpenGLScene::AddNotificationHandler(const SceneHandler& handler)
{
    // A handler added twice is called twice in each round, and RemoveNotificationHandler takes out
    // one of the two.
    m_handlers.push_back(handler);
}

void vxOpenGLScene::RemoveNotificationHandler(const SceneHandler& handler)
{
    if (const auto found = std::ranges::find(m_handlers, handler); found != m_handlers.end())
        m_handlers.erase(found);
}

void vxOpenGLScene::NotifyHandlers()
{
    CheckRenderingContext();
    const std::vector<SceneHandler> handlers = m_handlers; // they may come and go meanwhile
    // A handler removed during this round is still called in it; one added is first called in the
    // next. Each handler does both steps before the following one begins.
    for (const SceneHandler& handler : handlers)
    {
        handler->OnBeforeSceneDraw();
        handler->OnSceneDraw(*this);
    }
}

std::uint64_t vxOpenGLScene::AddSheetFeeder(const SheetEntry& entry)
{
    // Numbers only count up, so that of a removed feeder isn't given out again.
    m_sheetFeeders.emplace(++m_lastSheet, entry);
    return m_lastSheet;
}

void vxOpenGLScene::RemoveSheetFeeder(std::uint64_t identifier)
{
    m_sheetFeeders.erase(identifier);
}

void vxOpenGLScene::ResetSheetColumns(const SheetFeeder& feeder)
{
    // The same feeder may have several entries, each with widths of its own, so the search goes on
    // after a match.
    for (auto& [identifier, entry] : m_sheetFeeders)
        if (entry.feeder == feeder)
            entry.columnWidths.clear();
}
