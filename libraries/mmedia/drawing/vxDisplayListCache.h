#pragma once

#include <mmedia/objects/vx3dGraphicObject.h>

#include <cstdint>
#include <map>
#include <optional>

namespace mmedia
{

/// Keeps what OpenGL was told of an object, for as long as its appearance stays the same and somebody uses it.
///
/// Every call needs the context in which the lists were made, or one that shares them, to be current.
class vxDisplayListCache
{
public:
    /// Of an object that is drawn anew in each frame.
    static constexpr std::uint32_t NoList = 0xFFFFFFFF;

    vxDisplayListCache() = default;
    ~vxDisplayListCache();
    vxDisplayListCache(const vxDisplayListCache&) = delete;
    vxDisplayListCache& operator=(const vxDisplayListCache&) = delete;

    /// The object's list, unless its appearance has changed since that was stored.
    [[nodiscard]] std::optional<std::uint32_t> Lookup(const vx3dGraphicObject& object, bool countUse);
    /// Takes the place of an older list of the object. Counts one use.
    void Store(const vx3dGraphicObject& object, std::uint32_t list);

    void AddUse(std::uint32_t list);
    /// The list is deleted with its last use. Nothing for one that isn't known.
    void Release(std::uint32_t list);
    /// Whether the list was known.
    bool ReleaseIfKnown(std::uint32_t list);

private:
    struct Entry
    {
        vxAppearance appearance;
        std::uint32_t list;
    };

    std::map<const vx3dGraphicObject*, Entry> m_objects;
    std::map<std::uint32_t, std::uint32_t> m_uses;
};

} // namespace mmedia
