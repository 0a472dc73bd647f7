/*
 * Draws named meshes with blended textures over a scene that is already in the depth buffer. Draw
 * sets the OpenGL state once, then gives each visible mesh its matrix, color and texture before
 * DrawTriangles sends its corners. The other methods only change the objects in the map, and take
 * effect with the next Draw.
 */
#include <mmedia/arena/TexturedObjects.h>

#include <mmedia/drawing/ImageTextureCache.h>
#include <mmedia/drawing/opengl.h>
#include <mmedia/drawing/vxOpenGLScene.h>
#include <mmedia/text/AttributeScope.h>
#include <mmedia/text/MatrixScope.h>

#include <algorithm>

namespace mmedia
{

namespace
{

void DrawTriangles(const vxMeshGraphic& graphic)
{
    const misc::vxAutoPointer<vxMeshGraphic::Mesh> mesh = graphic.GetMesh();
    const vxMeshGraphic::TextureCoordinates& coordinates = graphic.GetTextureCoordinates();
    const std::vector<vxMeshGraphic::Mesh::Point>& points = mesh->GetPoints();
    // A corner needs both a point and a texture coordinate. With 4 points and 3 coordinates,
    // triangles that use corner 3 are left out.
    const std::size_t count = std::min(points.size(), coordinates.size());
    glBegin(GL_TRIANGLES);
    for (const auto& triangle : mesh->GetTriangles())
    {
        if (std::ranges::max(triangle.points) >= count)
            continue; // as a whole: OpenGL makes triangles of any three corners
        glNormal3fv(&triangle.normal.x);
        for (const std::uint32_t corner : triangle.points)
        {
            glTexCoord2fv(&coordinates[corner].x);
            glVertex3fv(&points[corner].x);
        }
    }
    glEnd();
}

} // namespace

void TexturedObjects::Show(const misc::vxstring& name, bool isShown)
{
    if (const auto found = m_objects.find(name); found != m_objects.end())
        found->second->SetVisible(isShown);
}

void TexturedObjects::ShowAll(bool areShown)
{
    for (const auto& [name, object] : m_objects)
        object->SetVisible(areShown);
}

void TexturedObjects::SetTexture(const misc::vxstring& name, const misc::vxstring& fileName,
                                 const misc::vxstring& moduleName)
{
    const auto found = m_objects.find(name);
    if (found == m_objects.end())
        return;
    vxAppearance appearance = found->second->GetAppearance(); // others may share the object's own
    appearance.SetTextureBitmapFileName(misc::vxFileName(fileName, false));
    appearance.GetTexture().SetName(moduleName);
    found->second->SetAppearance(appearance);
}

void TexturedObjects::Draw(const vxOpenGLScene& scene) const
{
    if (m_objects.empty())
        return;

    const AttributeScope attributes;
    const MatrixScope sceneMatrix;
    // Lets glColor4f set the material, so that the color also counts under lighting.
    glEnable(GL_COLOR_MATERIAL);
    glEnable(GL_TEXTURE_2D);
    glEnable(GL_BLEND);
    glBlendFunc(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA);
    // The meshes are still hidden by what is in front of them, but leave no depth themselves. They
    // come in the order of their names, and one drawn early would otherwise cut out those behind
    // it that follow.
    glDepthMask(GL_FALSE);
    glEnable(GL_POLYGON_OFFSET_FILL); // many lie close upon other objects, whose edges would show through
    glPolygonOffset(-1, -1);
    glTexEnvi(GL_TEXTURE_ENV, GL_TEXTURE_ENV_MODE, GL_MODULATE);
    glMultTransposeMatrixf(scene.GetSceneTransformation().GetData());

    for (const auto& [name, object] : m_objects)
    {
        // The map takes any graphic object, but only meshes have triangles and texture coordinates
        // to draw.
        const auto* const graphic = dynamic_cast<const vxMeshGraphic*>(object.Get());
        if (graphic == nullptr || !graphic->IsVisible())
            continue;

        // Lives for one turn of the loop, so that the transformations of the objects don't add up.
        const MatrixScope objectMatrix;
        const auto entry = scene.GetNameMap().find(name);
        // An entry without parts has no transformation to offer, so the mesh's own counts then
        // too.
        if (entry != scene.GetNameMap().end() && !entry->second.collection.GetParts().empty())
            glMultTransposeMatrixf(entry->second.collection.GetFirstPartTransformation().GetData());
        else
            glMultTransposeMatrixf(graphic->GetTransformation().GetData());

        const vxAppearance& appearance = graphic->GetAppearance();
        const misc::vxColor& color = appearance.GetUnlitColor();
        // Alpha is 1, which leaves the transparency to the picture, as GL_MODULATE multiplies the
        // two.
        glColor4f(color.GetRed(), color.GetGreen(), color.GetBlue(), 1);
        const vxAppearanceTexture& texture = appearance.GetTexture();
        const misc::vxstring fileName = texture.GetBitmapFileName().GetFullName();
        // Without a picture of its own, a mesh would otherwise wear the one bound for the mesh
        // before.
        if (!ImageTextureCache::Get().GetOrCreate(texture.GetName(), fileName)->Bind(ImageTexture::Wrap::Repeat))
            glBindTexture(GL_TEXTURE_2D, 0);
        DrawTriangles(*graphic);
    }
}

} // namespace mmedia
