#pragma once

#include <mmedia/drawing/GlMeshes.h>
#include <mmedia/drawing/vxAppearanceDefaultApplier.h>
#include <mmedia/objects/vx3dGraphicObject.h>

#include <cstdint>
#include <map>
#include <optional>
#include <vector>

namespace mmedia
{

/// Keeps what OpenGL was told of an object, for as long as its appearance stays the same and somebody uses it.
///
/// Meshes lie in buffers, which objects share and no change of an appearance touches; the list of such an object is
/// only a name. Draw knows both.
///
/// The lists of one cache are made and drawn in one context, or in several that share them. They can be released
/// anywhere.
class vxDisplayListCache
{
public:
    /// The list of an object that is drawn anew in each frame.
    static constexpr std::uint32_t NoList = 0xFFFFFFFF;

    struct MeshDrawing
    {
        std::shared_ptr<const GlMesh> mesh;
        float edgesWidth = 0; ///< pixels; 0 for no edges
        int layer = 0;
    };

    vxDisplayListCache() = default;
    ~vxDisplayListCache();
    vxDisplayListCache(const vxDisplayListCache&) = delete;
    vxDisplayListCache& operator=(const vxDisplayListCache&) = delete;

    /// The object's list, unless its appearance has changed since that was stored.
    [[nodiscard]] std::optional<std::uint32_t> Lookup(const vx3dGraphicObject& object, bool countUse);
    /// Takes the place of an older list of the object. Counts one use.
    void Store(const vx3dGraphicObject& object, std::uint32_t list);
    /// The list stands for the mesh from now on.
    void Store(const vx3dGraphicObject& object, std::uint32_t list, const MeshDrawing& drawing);

    void AddUse(std::uint32_t list);
    /// The list is deleted with its last use. Nothing for one that isn't known.
    void Release(std::uint32_t list);
    /// Whether the list was known.
    bool ReleaseIfKnown(std::uint32_t list);

    /// @param lineScale by how much the edges of meshes are thicker than they say
    void Draw(std::uint32_t list, float lineScale) const;
    /// Without a mesh for a list of OpenGL, and one that isn't known.
    [[nodiscard]] MeshDrawing GetMeshDrawing(std::uint32_t list) const;

    [[nodiscard]] GlMeshes& GetMeshes() noexcept { return m_meshes; }
    [[nodiscard]] vxAppearanceDefaultApplier& GetApplier() noexcept { return m_applier; }

private:
    struct Entry
    {
        vxAppearance appearance;
        std::uint32_t list;
    };
    struct List
    {
        std::uint32_t uses = 0;
        std::vector<const vx3dGraphicObject*> objects; ///< that had it; some may have another one by now
    };

    std::optional<GlOwner> m_owner; ///< since there are lists
    std::map<const vx3dGraphicObject*, Entry> m_objects;
    std::map<std::uint32_t, List> m_lists;
    std::map<std::uint32_t, MeshDrawing> m_drawings;
    GlMeshes m_meshes;
    vxAppearanceDefaultApplier m_applier;
};

} // namespace mmedia
