/*
 * Deletes names of OpenGL objects in the share group they were made in, whichever context is
 * current. Delete does so at once if that group is current or if its context is an own one that
 * can be made current for a moment. Otherwise the names wait in a list common to all owners, until
 * the next GlOwner is constructed in that group.
 */
#include <mmedia/drawing/GlOwner.h>

#include <mmedia/drawing/opengl.h>

#include <platform/lasting.h>

#include <map>
#include <mutex>
#include <new>
#include <vector>

using namespace mmedia;

namespace
{

using Kind = GlOwner::Kind;

void DeleteHere(Kind kind, std::span<const std::uint32_t> names)
{
    const auto count = static_cast<GLsizei>(names.size());
    if (kind == Kind::Buffers)
        glDeleteBuffers(count, names.data());
    else if (kind == Kind::Textures)
        glDeleteTextures(count, names.data());
    else
        for (const std::uint32_t list : names)
            glDeleteLists(list, 1);
}

/// Names whose context wasn't current when nobody needed them any more, by its share group.
class WaitingNames
{
public:
    void Add(std::uint64_t shareGroup, Kind kind, std::span<const std::uint32_t> names)
    {
        const std::lock_guard lock(m_mutex);
        std::vector<std::uint32_t>& waiting = m_names[{shareGroup, kind}];
        waiting.insert(waiting.end(), names.begin(), names.end());
    }

    void DeleteThoseOf(std::uint64_t shareGroup)
    {
        const std::lock_guard lock(m_mutex);
        // Extracting takes the names out of the map, so none is deleted twice, when its number may
        // already belong to a new object.
        for (const Kind kind : {Kind::Buffers, Kind::Textures, Kind::Lists})
            if (const auto found = m_names.extract({shareGroup, kind}))
                DeleteHere(kind, found.mapped());
    }

private:
    std::mutex m_mutex;
    std::map<std::pair<std::uint64_t, Kind>, std::vector<std::uint32_t>> m_names;
};

} // namespace

GlOwner::GlOwner() : m_context(platform::GlContext::GetCurrent())
{
    // The group is current at this moment, which DeleteHere relies on.
    platform::GetLasting<WaitingNames>().DeleteThoseOf(m_context.GetShareGroup());
}

void GlOwner::Delete(Kind kind, std::span<const std::uint32_t> names) const noexcept
{
    // Made without a current context, the owner has no place where names could be deleted.
    if (!m_context)
        return;
    const platform::GlContext former = platform::GlContext::GetCurrent();
    if (former.GetShareGroup() == m_context.GetShareGroup())
        return DeleteHere(kind, names);
    if (m_context.IsOwn())
    {
        if (!m_context.MakeCurrent())
            return;
        DeleteHere(kind, names);
        // The caller goes on drawing in his own context, so it has to be current again.
        former.MakeCurrent();
        return;
    }
    try
    {
        // If a host's group A made the names while B is current now, deleting them here would hit
        // objects of B with the same numbers.
        platform::GetLasting<WaitingNames>().Add(m_context.GetShareGroup(), kind, names);
    }
    catch (const std::bad_alloc&)
    {
        // they take room until their context goes
    }
}
