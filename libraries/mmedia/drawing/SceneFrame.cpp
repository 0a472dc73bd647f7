/*
 * Draws a scene's objects in an opaque and a transparent pass, or lets a pick read them one by one
 * if the scene has a request for it. Draw gathers records before it draws, because drawing an
 * object may change the scene's list; each record is checked again just before its turn. Invisible
 * objects come last, in both passes, and are given the chance to draw through DrawHidden. The
 * names of drawn objects add up over the passes.
 */
#include <mmedia/drawing/SceneFrame.h>

#include <mmedia/drawing/DrawingScope.h>
#include <mmedia/drawing/opengl.h>
#include <mmedia/drawing/vxAppearanceDefaultApplier.h>
#include <mmedia/objects/vx3dCustomGraphic.h>

#include <algorithm>
#include <cmath>
#include <limits>

using namespace mmedia;

namespace
{

bool IsCustom(const vx3dGraphicObject& object)
{
    return dynamic_cast<const vx3dCustomGraphic*>(&object) != nullptr;
}

/// By how much lines are thicker than they say: in very wide pictures, they take the same share as on a screen.
float GetLineScale()
{
    // A viewport 4000 pixels wide still gives 1, while one of 6400 gives 6400 / 1280 = 5.
    constexpr int widest = 4000;
    constexpr float ofScreen = 1280;
    const int width = ProjectionState::Get().viewport[2];
    return width > widest ? static_cast<float>(width) / ofScreen : 1;
}

/// Lets objects look so while it lives.
class AppliedAppearance
{
public:
    AppliedAppearance(const vxAppearanceDefaultApplier& applier, const vxAppearance& appearance)
        : m_applier(applier), m_appearance(appearance)
    {
        m_applier.Apply(m_appearance);
    }
    ~AppliedAppearance() { m_applier.Restore(m_appearance); }
    AppliedAppearance(const AppliedAppearance&) = delete;
    AppliedAppearance& operator=(const AppliedAppearance&) = delete;

private:
    // Both are only referred to, so the appearance must live until it has been restored.
    const vxAppearanceDefaultApplier& m_applier;
    const vxAppearance& m_appearance;
};

} // namespace

SceneFrame::SceneFrame(vxOpenGLScene& scene)
    : m_scene(scene), m_removalCount(scene.m_removalCount), m_lineScale(GetLineScale())
{
    if (scene.m_pickRequest)
        m_pick.emplace(*scene.m_pickRequest, scene.GetWindowSize().height);
}

void SceneFrame::Draw(Pass pass)
{
    const AttributeScope attributes(GL_DEPTH_BUFFER_BIT | GL_SCISSOR_BIT);
    if (m_pick)
        m_pick->DrawNothingElse();
    else if (pass == Pass::Transparent)
        glDepthMask(GL_FALSE); // nothing is hidden behind what can be seen through

    // Filled by GatherRecords as the first loop starts, so it is complete when the second one
    // runs.
    std::vector<Object> hidden;
    for (const Record& record : GatherRecords(pass, hidden))
        if (IsThere(*record.object))
            DrawRecord(record);
    for (const Object& object : hidden)
        if (IsThere(*object))
            DrawHidden(*object);
}

/// The drawing of another object may have removed it, with its display list and what it stands for.
bool SceneFrame::IsThere(const vx3dGraphicObject& object) const
{
    // As long as the scene's count is unchanged, nothing was removed and the search is spared.
    // Comparing addresses is enough, since the caller's shared pointer keeps the object alive and
    // its address can't be used again.
    return m_removalCount == m_scene.m_removalCount ||
           std::ranges::any_of(m_scene.m_objects, [&](const auto& each) { return each.object.Get() == &object; });
}

std::vector<SceneFrame::Record> SceneFrame::GatherRecords(Pass pass, std::vector<Object>& hidden)
{
    const Matrix view = pass == Pass::Transparent ? GetView() : Matrix();
    std::vector<Record> records;
    std::int32_t pickName = 0;
    for (const auto& [object, displayList] : m_scene.m_objects)
    {
        // Counted before anything is skipped, so that a name means the same object in both passes:
        // the third object gets 3 even if the first two are hidden.
        ++pickName;
        if (!object->IsVisible())
        {
            hidden.push_back(object);
            continue;
        }
        const bool isTransparent = object->GetAppearance().GetTransparency() > 0 && m_scene.IsTransparencyEnabled();
        if (isTransparent != (pass == Pass::Transparent))
            continue;
        if (m_pick && !m_pick->IsCandidate(*object, m_scene.GetEntryNameOfObject(*object)))
            continue;

        Record record{object, displayList, pickName, std::numeric_limits<float>::lowest()};
        const vx3dGraphicObject::Box box = object->GetBoundingBox();
        if (isTransparent && box.IsInitialized())
        {
            // The middle is moved into view coordinates, where z grows towards the viewer.
            Point center = box.min + 0.5F * (box.max - box.min);
            center.Transform(Matrix::Multiply(view, object->GetTransformation()));
            record.height = center.z;
        }
        records.push_back(std::move(record));
    }
    // Transparent objects are drawn from back to front: -10 comes before -3. In the opaque pass
    // all heights are equal, and the stable sort keeps the order of adding.
    std::ranges::stable_sort(records, {}, &Record::height);
    return records;
}

SceneFrame::Matrix SceneFrame::GetView() const
{
    constexpr float tolerance = 1e-6F;
    const Matrix view = m_scene.GetModelViewMatrix();
    const float lastRow[] = {0, 0, 0, 1};
    // With another last row, as in a perspective, z would have to be divided before heights could
    // be compared. The negated comparison also rejects NaN.
    for (std::size_t column = 0; column < 4; ++column)
        if (!(std::abs(view(3, column) - lastRow[column]) <= tolerance))
            throw misc::vxException(0, u"Unsupported model view matrix values");
    return view;
}

void SceneFrame::DrawRecord(const Record& record)
{
    vx3dGraphicObject& object = *record.object;
    const vxAppearance* appearance = &object.GetAppearance();
    // Holds the changed copy, so that the object's own appearance stays as it is. It has to live
    // to the end of the method, because the pointer may lead into it.
    std::optional<vxAppearance> plainer;
    if (!m_scene.IsTransparencyEnabled() || !m_scene.IsReflectionEnabled())
    {
        plainer = *appearance;
        if (!m_scene.IsTransparencyEnabled())
            plainer->SetTransparency(0);
        if (!m_scene.IsReflectionEnabled())
            plainer->SetReflectivity(0);
        appearance = &*plainer;
    }

    DrawObject(record, *appearance);
    if (appearance->IsShowAxisTriad())
        DrawTriad(object, appearance->GetAxisLetters());
    // DrawObject may have left a scaled width, which mustn't reach the next object.
    glLineWidth(1);
    if (m_pick)
        m_pick->Read(record.pickName);
    if (const misc::vxstring name = m_scene.GetEntryNameOfObject(object); !name.empty())
        m_drawnNames.insert(name);
}

void SceneFrame::DrawObject(const Record& record, const vxAppearance& appearance)
{
    vx3dGraphicObject& object = *record.object;
    const AppliedAppearance applied(m_scene.GetDisplayListCache()->GetApplier(), appearance);
    // Has to follow the applied appearance, to replace the width that this may have set.
    if (m_lineScale != 1)
        glLineWidth(static_cast<GLfloat>(appearance.GetLineWidth()) * m_lineScale);

    std::optional<DrawingScope> custom;
    if (IsCustom(object))
        custom.emplace();
    // Declared last, so the matrix is restored before the custom scope and the appearance end.
    const MatrixScope place;
    if (IsMoved(object))
        glMultTransposeMatrixf(object.GetTransformation().GetData());
    glLoadName(static_cast<GLuint>(record.pickName));
    if (record.displayList == vxDisplayListCache::NoList)
        m_scene.DrawGraphicObjectImmediately(object);
    else
        m_scene.GetDisplayListCache()->Draw(record.displayList, m_lineScale);
}

void SceneFrame::DrawTriad(vx3dGraphicObject& object, const misc::vxstring& letters)
{
    const MatrixScope place;
    const auto entry = m_scene.m_names.find(m_scene.GetEntryNameOfObject(object));
    if (entry != m_scene.m_names.end() && entry->second.state.isShown)
    {
        const vxOpenGLScene::NameEntry& shown = entry->second;
        // OpenGL multiplies from the right, so points are moved by the state's transformation
        // first and by that of the first part after it. The latter is widened to double for the
        // call.
        const cadcam::vxMatrix<double, 4, 4> first(shown.collection.GetFirstPartTransformation());
        glMultTransposeMatrixd(first.GetData());
        glMultTransposeMatrixd(shown.state.transformation.GetData());
    }
    else if (IsMoved(object))
        glMultTransposeMatrixf(object.GetTransformation().GetData());
    m_scene.DrawObjectTriad(letters);
}

void SceneFrame::DrawHidden(vx3dGraphicObject& object)
{
    std::optional<DrawingScope> custom;
    if (IsCustom(object))
        custom.emplace();
    const MatrixScope place;
    // Applied without asking IsMoved, so hidden objects are moved even when the scene's
    // transformations are switched off.
    glMultTransposeMatrixf(object.GetTransformation().GetData());
    object.DrawHidden();
}

bool SceneFrame::IsMoved(const vx3dGraphicObject& object) const
{
    if (m_scene.AreObjectTransformationsApplied())
        return true;
    // With the transformations switched off, only custom objects are still moved, unless they say
    // that their geometry is transformed already.
    const auto* custom = dynamic_cast<const vx3dCustomGraphic*>(&object);
    return custom != nullptr && !custom->IsPreTransformed();
}
