/*
 * Loads six pictures, or one picture six times, into a cube map and sets up OpenGL's fixed texture
 * stages to show it. The constructor reads the files and makes the texture; where this fails, the
 * name stays 0 and both ways of enabling do nothing. EnableReflection and EnableCover act on the
 * texture unit that is active when they are called, and Disable has to be called with the same
 * unit active. Between the two modes Disable is needed as well, since EnableCover leaves the
 * generated coordinates of a reflection on.
 */
#include <mmedia/drawing/duZAReflectionTexture.h>

#include <mmedia/drawing/BitmapFile.h>
#include <mmedia/drawing/opengl.h>

#include <misc/files/filesystem.h>
#include <misc/files/vxFileName.h>

#include <algorithm>
#include <array>

using namespace mmedia;

namespace
{

using Faces = std::array<BitmapFile, 6>;

Faces ReadFaces(const misc::vxstring& path)
{
    constexpr std::array names = {
        u"posx.bmp", u"negx.bmp", u"posy.bmp", u"negy.bmp", u"posz.bmp", u"negz.bmp"}; // in the order of OpenGL
    const misc::vxstring folder = misc::vxFileName(path, false).GetFolder();
    Faces faces;
    // All six or none: if one is missing, the others aren't read either, and the picture at path
    // fills each face.
    if (std::ranges::all_of(names, [&](const char16_t* name) { return misc::FileExists(folder + name); }))
        std::ranges::transform(names, faces.begin(), [&](const char16_t* name) { return BitmapFile(folder + name); });
    else
        faces.fill(BitmapFile(path));
    return faces;
}

bool FitTogether(const Faces& faces)
{
    const BitmapFile& first = faces.front();
    return std::ranges::all_of(faces,
                               [&](const BitmapFile& face)
                               {
                                   // A cube map is complete only with square faces of one size and
                                   // format, so pictures that differ are refused before a texture
                                   // is made. A width of 0 is refused, too.
                                   return face.GetWidth() > 0 && face.GetWidth() == face.GetHeight() &&
                                          face.GetWidth() == first.GetWidth() && face.IsGrey() == first.IsGrey();
                               });
}

std::uint32_t MakeTexture(const Faces& faces)
{
    GLint largest = 0;
    glGetIntegerv(GL_MAX_CUBE_MAP_TEXTURE_SIZE, &largest);
    if (!FitTogether(faces) || faces.front().GetWidth() > largest)
        return 0;

    GLuint texture = 0;
    glGenTextures(1, &texture);
    glBindTexture(GL_TEXTURE_CUBE_MAP, texture);
    const GLenum format = faces.front().IsGrey() ? GL_LUMINANCE : GL_RGB; // blue comes as red, and the other way round
    // The six targets are consecutive numbers in the order +x, -x, +y, -y, +z, -z, so counting up
    // matches the order of the names in ReadFaces.
    GLenum target = GL_TEXTURE_CUBE_MAP_POSITIVE_X;
    for (const BitmapFile& face : faces)
        glTexImage2D(target++,
                     0,
                     static_cast<GLint>(format),
                     face.GetWidth(),
                     face.GetHeight(),
                     0,
                     format,
                     GL_UNSIGNED_BYTE,
                     face.GetPixels());
    // The default filter for shrinking wants mipmaps. There are none here, and the texture would
    // count as incomplete without this.
    glTexParameteri(GL_TEXTURE_CUBE_MAP, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_CUBE_MAP, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glBindTexture(GL_TEXTURE_CUBE_MAP, 0);
    return texture;
}

// Sources fill the places 0, 1 and 2 in turn, and each operand is found at the same offset from
// its own first name. OpenGL has three such places, so no more sources may be given.
void CombineWith(GLint function, std::initializer_list<GLint> sources)
{
    glTexEnvi(GL_TEXTURE_ENV, GL_TEXTURE_ENV_MODE, GL_COMBINE);
    glTexEnvi(GL_TEXTURE_ENV, GL_COMBINE_RGB, function);
    GLenum place = GL_SOURCE0_RGB;
    for (const GLint source : sources)
    {
        glTexEnvi(GL_TEXTURE_ENV, place, source);
        glTexEnvi(GL_TEXTURE_ENV,
                  place - GL_SOURCE0_RGB + GL_OPERAND0_RGB,
                  source == GL_CONSTANT ? GL_SRC_ALPHA : GL_SRC_COLOR);
        ++place;
    }
}

} // namespace

duZAReflectionTexture::duZAReflectionTexture(const misc::vxstring& path) : m_texture(MakeTexture(ReadFaces(path))) {}

duZAReflectionTexture::~duZAReflectionTexture()
{
    m_owner.Delete(GlOwner::Kind::Textures, {&m_texture, 1});
}

void duZAReflectionTexture::EnableReflection(float intensity) const
{
    if (IsEmpty())
        return;
    Enable();
    const GLfloat color[] = {0, 0, 0, intensity};
    glTexEnvfv(GL_TEXTURE_ENV, GL_TEXTURE_ENV_COLOR, color);
    // Gives texture * intensity + previous * (1 - intensity): with 0.3, a mirrored 1 over a drawn
    // 0.5 becomes 0.3 + 0.35 = 0.65.
    CombineWith(GL_INTERPOLATE, {GL_TEXTURE, GL_PREVIOUS, GL_CONSTANT});
    // OpenGL computes these coordinates from the normals, so what is drawn has to bring normals.
    for (const GLenum coordinate : {GL_S, GL_T, GL_R})
        glTexGeni(coordinate, GL_TEXTURE_GEN_MODE, GL_REFLECTION_MAP);
    for (const GLenum generator : {GL_TEXTURE_GEN_S, GL_TEXTURE_GEN_T, GL_TEXTURE_GEN_R})
        glEnable(generator);
}

void duZAReflectionTexture::EnableCover() const
{
    if (IsEmpty())
        return;
    Enable();
    // Multiplies both colours, so white in the picture leaves the drawn one as it is.
    CombineWith(GL_MODULATE, {GL_PREVIOUS, GL_TEXTURE});
}

void duZAReflectionTexture::Enable() const
{
    glBindTexture(GL_TEXTURE_CUBE_MAP, m_texture);
    glEnable(GL_TEXTURE_CUBE_MAP);
}

void duZAReflectionTexture::Disable()
{
    // Only switches are turned off. The combine mode and the bound texture stay on the unit, so
    // whoever enables a texture there next has to set the mode it needs.
    for (const GLenum enabled :
         {GL_TEXTURE_GEN_S, GL_TEXTURE_GEN_T, GL_TEXTURE_GEN_R, GL_TEXTURE_2D, GL_TEXTURE_CUBE_MAP})
        glDisable(enabled);
}
