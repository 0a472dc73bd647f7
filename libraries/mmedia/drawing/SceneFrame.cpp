#include <mmedia/drawing/SceneFrame.h>

#include <mmedia/drawing/DrawingScope.h>
#include <mmedia/drawing/opengl.h>
#include <mmedia/drawing/vxAppearanceDefaultApplier.h>
#include <mmedia/objects/vx3dCustomGraphic.h>

#include <algorithm>
#include <cmath>

using namespace mmedia;

namespace
{

bool IsCustom(const vx3dGraphicObject& object)
{
    return dynamic_cast<const vx3dCustomGraphic*>(&object) != nullptr;
}

bool ObeysCulling(const vx3dGraphicObject& object)
{
    const auto* const custom = dynamic_cast<const vx3dCustomGraphic*>(&object);
    return custom != nullptr && custom->ObeysCulling();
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
    const vxAppearanceDefaultApplier& m_applier;
    const vxAppearance& m_appearance;
};

} // namespace

SceneFrame::SceneFrame(vxOpenGLScene& scene)
    : m_scene(scene), m_removalCount(scene.m_removalCount), m_lineScale(scene.GetLineScale())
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
    {
        glDepthMask(GL_FALSE);   // nothing is hidden behind what can be seen through
        glDisable(GL_CULL_FACE); // hosts may have it on
    }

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
    return m_removalCount == m_scene.m_removalCount ||
           std::ranges::any_of(m_scene.m_objects, [&](const auto& each) { return each.object.Get() == &object; });
}

std::vector<SceneFrame::Record> SceneFrame::GatherRecords(Pass pass, std::vector<Object>& hidden)
{
    std::vector<Record> records;
    std::int32_t pickName = 0;
    for (const auto& [object, displayList] : m_scene.m_objects)
    {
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

        records.push_back({object, displayList, pickName});
    }
    return pass == Pass::Transparent ? SortFromBehind(records) : records;
}

/// What has no box lies behind all.
std::vector<SceneFrame::Record> SceneFrame::SortFromBehind(const std::vector<Record>& records) const
{
    const Matrix view = GetView();
    std::vector<Record> sorted;
    std::vector<Record> pieces;
    SeenPieces seen;
    for (Record record : records)
    {
        const vx3dGraphicObject::Box box = record.object->GetBoundingBox();
        if (!box.IsInitialized())
        {
            sorted.push_back(record);
            continue;
        }
        const Matrix toView = Matrix::Multiply(view, record.object->GetTransformation());
        const GlMesh* const mesh = m_scene.GetDisplayListCache()->GetMeshDrawing(record.displayList).mesh.get();
        const auto add = [&](SeenPieces::Piece piece)
        {
            record.piece = piece;
            pieces.push_back(record);
            seen.Add(box, toView, piece, mesh != nullptr ? &mesh->GetSurface() : nullptr);
        };
        if (m_pick || !(mesh != nullptr || ObeysCulling(*record.object)))
            add(SeenPieces::Piece::All);
        else
            for (const auto piece : {SeenPieces::Piece::Back, SeenPieces::Piece::Front})
                add(piece);
    }
    for (const std::size_t piece : seen.SortFromBehind())
        sorted.push_back(pieces[piece]);
    return sorted;
}

SceneFrame::Matrix SceneFrame::GetView() const
{
    constexpr float tolerance = 1e-6F;
    const Matrix view = m_scene.GetModelViewMatrix();
    const float lastRow[] = {0, 0, 0, 1};
    for (std::size_t column = 0; column < 4; ++column)
        if (!(std::abs(view(3, column) - lastRow[column]) <= tolerance))
            throw misc::vxException(0, u"Unsupported model view matrix values");
    return view;
}

void SceneFrame::DrawRecord(const Record& record)
{
    vx3dGraphicObject& object = *record.object;
    const vxAppearance* appearance = &object.GetAppearance();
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
    if (record.piece == SeenPieces::Piece::Back)
        return;
    if (appearance->IsShowAxisTriad())
        DrawTriad(object, appearance->GetAxisLetters());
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
    if (m_lineScale != 1)
        glLineWidth(static_cast<GLfloat>(appearance.GetLineWidth()) * m_lineScale);

    if (record.piece != SeenPieces::Piece::All)
    {
        glEnable(GL_CULL_FACE);
        glCullFace(record.piece == SeenPieces::Piece::Back ? GL_FRONT : GL_BACK);
    }
    std::optional<DrawingScope> custom;
    if (IsCustom(object))
        custom.emplace();
    const MatrixScope place;
    if (IsMoved(object))
        glMultTransposeMatrixf(object.GetTransformation().GetData());
    glLoadName(static_cast<GLuint>(record.pickName));
    if (record.displayList == vxDisplayListCache::NoList)
        m_scene.DrawGraphicObjectImmediately(object);
    else
        m_scene.GetDisplayListCache()->Draw(record.displayList, m_lineScale);
    if (record.piece != SeenPieces::Piece::All)
        glDisable(GL_CULL_FACE);
}

void SceneFrame::DrawTriad(vx3dGraphicObject& object, const misc::vxstring& letters)
{
    const MatrixScope place;
    const auto entry = m_scene.m_names.find(m_scene.GetEntryNameOfObject(object));
    if (entry != m_scene.m_names.end() && entry->second.state.isShown)
    {
        const vxOpenGLScene::NameEntry& shown = entry->second;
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
    glMultTransposeMatrixf(object.GetTransformation().GetData());
    object.DrawHidden();
}

bool SceneFrame::IsMoved(const vx3dGraphicObject& object) const
{
    if (m_scene.AreObjectTransformationsApplied())
        return true;
    const auto* custom = dynamic_cast<const vx3dCustomGraphic*>(&object);
    return custom != nullptr && !custom->IsPreTransformed();
}
