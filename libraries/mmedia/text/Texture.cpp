/*
 * Owns the name of one texture and can be moved but leaves deletion to later. A destroyed texture
 * only puts its name on a list for its share group, as a context of that group may not be current
 * then. The next texture made in the group deletes what is listed.
 */
#include <mmedia/text/Texture.h>

#include <platform/GlContext.h>
#include <platform/lasting.h>

#include <GL/gl.h>

#include <map>
#include <mutex>
#include <utility>
#include <vector>

namespace mmedia
{
namespace
{

/// The textures without an owner, by their group of contexts.
class DiscardedTextures
{
public:
    void Add(std::uint64_t shareGroup, GLuint name)
    {
        const std::scoped_lock lock(m_mutex);
        m_names[shareGroup].push_back(name);
    }

    /// A context of the group must be current.
    void Delete(std::uint64_t shareGroup)
    {
        const std::scoped_lock lock(m_mutex);
        // Takes the names out of the map, so none is deleted twice.
        const auto names = m_names.extract(shareGroup);
        if (!names.empty())
            glDeleteTextures(static_cast<GLsizei>(names.mapped().size()), names.mapped().data());
    }

private:
    std::mutex m_mutex;
    std::map<std::uint64_t, std::vector<GLuint>> m_names;
};

DiscardedTextures& GetDiscarded()
{
    return platform::GetLasting<DiscardedTextures>();
}

} // namespace

Texture::Texture() : m_shareGroup(platform::GlContext::GetCurrent().GetShareGroup())
{
    GetDiscarded().Delete(m_shareGroup);
    glGenTextures(1, &m_name);
    Bind();
}

Texture::~Texture()
{
    // A name of 0 marks a texture that was moved from and owns nothing.
    if (m_name != 0)
        GetDiscarded().Add(m_shareGroup, m_name);
}

Texture::Texture(Texture&& other) noexcept : m_shareGroup(other.m_shareGroup), m_name(std::exchange(other.m_name, 0)) {}

Texture& Texture::operator=(Texture&& other) noexcept
{
    // The old name passes to the other object, whose destructor discards it.
    std::swap(m_shareGroup, other.m_shareGroup);
    std::swap(m_name, other.m_name);
    return *this;
}

void Texture::Bind() const
{
    glBindTexture(GL_TEXTURE_2D, m_name);
}

} // namespace mmedia
