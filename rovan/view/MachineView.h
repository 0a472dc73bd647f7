#pragma once

#include <rovan/view/ObjectGraphics.h>
#include <rovan/view/ObjectGroups.h>

#include <mmedia/drawing/vxOpenGLScene.h>

#include <map>

namespace rovan
{

/// The objects of the machine in one scene, each shown in the way that this view wants it.
class MachineView
{
public:
    using Object = mkdKinematicObject;

    explicit MachineView(mmedia::vxOpenGLScene& scene) : m_scene(scene) {}

    /// Takes the place of the graphics that the object had.
    void SetGraphics(const Object& object, const mmedia::vx3dGraphicObjectCollection& graphics);
    /// The object is about to go.
    void Remove(const Object& object);

    /// Also for graphics that come later.
    void Show(const Object& object, ObjectGroupVisualState state);

    /// The scene moves so that this object stands still; null for none.
    void Follow(const Object* object);
    /// To be called before each frame.
    void FollowObject();

private:
    struct Entry
    {
        mmedia::vx3dGraphicObjectCollection graphics;
        ObjectGroupVisualState state = ObjectGroupVisualState::Visible;

        void Show();
    };

    void RemoveGraphics(const Entry& entry);

    mmedia::vxOpenGLScene& m_scene;
    std::map<const Object*, Entry> m_objects;
    const Object* m_followed = nullptr;
};

} // namespace rovan
