#pragma once

#include <rovan/machine/model/mkdObjectType.h>

#include <misc/core/vxstring.h>

namespace rovan
{

/// What stands behind "objtype" of a geometry.
struct GeometryKind
{
    std::u16string_view word;
    mkdObjectType type;
    bool belongsToSetup =
        false;                 ///< comes with the job: hosts may keep the meshes of such parts in a folder of their own
    bool keepsItsFile = false; ///< is saved by copying its file, not its mesh
};

/// Null for an unknown word.
[[nodiscard]] const GeometryKind* FindGeometryKind(const misc::vxstring& word) noexcept;

/// The type must be one of a geometry.
[[nodiscard]] const GeometryKind& GetGeometryKind(mkdObjectType type) noexcept;

/// Old files don't say what their geometries are. Then names tell it.
/// @param fileName in small letters
/// @returns an empty word when they tell nothing
[[nodiscard]] misc::vxstring GuessGeometryKind(const misc::vxstring& objectName, const misc::vxstring& fileName);

} // namespace rovan
