/*
 * Counts the uses of each display list and deletes it with the last one. Three maps work together:
 * from an object to its list and the appearance it was made for, from a list to its uses and
 * objects, and from a list to the mesh it stands for. Store, AddUse and Lookup with countUse each
 * add a use that somebody has to give back through Release.
 */
#include <mmedia/drawing/vxDisplayListCache.h>

#include <mmedia/drawing/opengl.h>

using namespace mmedia;

vxDisplayListCache::~vxDisplayListCache()
{
    // There is an owner whenever there is a list, since AddUse makes it before the first entry.
    for (const auto& [list, users] : m_lists)
        m_owner->Delete(GlOwner::Kind::Lists, {&list, 1});
}

std::optional<std::uint32_t> vxDisplayListCache::Lookup(const vx3dGraphicObject& object, bool countUse)
{
    const auto entry = m_objects.find(&object);
    if (entry == m_objects.end() || !(entry->second.appearance == object.GetAppearance()))
        return std::nullopt;
    if (countUse)
        AddUse(entry->second.list);
    return entry->second.list;
}

void vxDisplayListCache::Store(const vx3dGraphicObject& object, std::uint32_t list)
{
    // Finds only a list made for the same appearance; one made for a former appearance stays until
    // its users release it.
    if (const std::optional<std::uint32_t> former = Lookup(object, false))
        Release(*former);
    m_objects.insert_or_assign(&object, Entry{object.GetAppearance(), list});
    AddUse(list);
    m_lists[list].objects.push_back(&object);
}

void vxDisplayListCache::Store(const vx3dGraphicObject& object, std::uint32_t list, const MeshDrawing& drawing)
{
    Store(object, list);
    m_drawings.insert_or_assign(list, drawing);
}

void vxDisplayListCache::AddUse(std::uint32_t list)
{
    if (!m_owner)
        m_owner.emplace();
    ++m_lists[list].uses;
}

void vxDisplayListCache::Release(std::uint32_t list)
{
    const auto released = m_lists.find(list);
    if (released == m_lists.end() || --released->second.uses > 0)
        return;
    // An object may have got another list meanwhile. If it had list 3 and now has 5, the release
    // of 3 leaves its entry alone.
    for (const vx3dGraphicObject* const object : released->second.objects)
        if (const auto entry = m_objects.find(object); entry != m_objects.end() && entry->second.list == list)
            m_objects.erase(entry);
    m_lists.erase(released);
    m_drawings.erase(list);
    m_owner->Delete(GlOwner::Kind::Lists, {&list, 1});
}

bool vxDisplayListCache::ReleaseIfKnown(std::uint32_t list)
{
    const bool isKnown = m_lists.contains(list);
    Release(list);
    return isKnown;
}

void vxDisplayListCache::Draw(std::uint32_t list, float lineScale) const
{
    const auto drawing = m_drawings.find(list);
    if (drawing == m_drawings.end())
        glCallList(list);
    else
        drawing->second.mesh->Draw(drawing->second.edgesWidth * lineScale, drawing->second.layer);
}

vxDisplayListCache::MeshDrawing vxDisplayListCache::GetMeshDrawing(std::uint32_t list) const
{
    const auto drawing = m_drawings.find(list);
    return drawing == m_drawings.end() ? MeshDrawing() : drawing->second;
}
