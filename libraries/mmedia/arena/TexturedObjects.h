#pragma once

#include <mmedia/objects/vxMeshGraphic.h>

#include <misc/core/vxstring.h>

#include <map>

namespace mmedia
{

class vxOpenGLScene;

/// Meshes with a picture upon them that a view has beside the objects of its scene. Each is known by a name, and stands
/// where the scene's object of the same name does, if there is one, else where it says itself.
class TexturedObjects
{
public:
    using Object = misc::vxAutoPointer<vx3dGraphicObject>;

    /// Replaces the one of that name.
    void Add(const misc::vxstring& name, const Object& object) { m_objects[name] = object; }
    void Remove(const misc::vxstring& name) { m_objects.erase(name); }
    void Clear() noexcept { m_objects.clear(); }

    // Each does nothing for a name that isn't there.

    void Show(const misc::vxstring& name, bool isShown);
    void ShowAll(bool areShown);
    /// @param moduleName the path of a library that may hold the picture, see ImageTextureCache
    void SetTexture(const misc::vxstring& name, const misc::vxstring& fileName, const misc::vxstring& moduleName);

    /// Within a frame, after the scene. What is behind them shines through where their pictures let it.
    void Draw(const vxOpenGLScene& scene) const;

private:
    std::map<misc::vxstring, Object> m_objects;
};

} // namespace mmedia
