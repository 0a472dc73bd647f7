#pragma once

#include <rovan/view/ObjectGraphics.h>
#include <rovan/view/ObjectLook.h>

#include <mmedia/drawing/vxOpenGLScene.h>

#include <map>
#include <optional>
#include <set>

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

    /// The state counts also for graphics that come later.
    void Show(const Object& object, ObjectGroupVisualState state);
    /// Hints at these, and shows all others as they are wanted.
    void SetShields(std::set<const Object*> shields) { m_shields = std::move(shields); }
    [[nodiscard]] bool IsVisible(const Object& object) const;

    /// The scene moves so that this object stands still; null for none.
    void Follow(const Object* object);
    /// To be called before each frame.
    void FollowObject();

    // Objects that the view wants to see otherwise than before can change little by little.

    /// Whether there is any that would look otherwise than in the last frame.
    [[nodiscard]] bool HasChanges() const;
    /// @param part of the way to the new look. It counts until FollowObject
    void ShowChanges(float part);
    /// A frame has been drawn.
    void SettleChanges();

private:
    struct Entry
    {
        mmedia::vx3dGraphicObjectCollection graphics;
        ObjectLook look;
        std::optional<ObjectLook> drawnLook; ///< in the last frame; empty for what is new

        void Show(float part = 1) const;
        [[nodiscard]] bool IsChanging() const;
    };

    void RemoveGraphics(const Entry& entry);

    mmedia::vxOpenGLScene& m_scene;
    std::map<const Object*, Entry> m_objects;
    std::set<const Object*> m_shields;
    const Object* m_followed = nullptr;
};

} // namespace rovan
