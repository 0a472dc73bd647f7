#pragma once

#include <mmedia/objects/vx3dGraphicObject.h>

#include <misc/core/vxstring.h>

#include <cstdint>
#include <map>

namespace mmedia
{

/// Graphic objects that belong together, such as the holder and the edge of a tool. Copies share the objects.
class vx3dGraphicObjectCollection
{
public:
    using Object = misc::vxAutoPointer<vx3dGraphicObject>;
    using Parts = std::map<misc::vxstring, Object>;

    /// @throws misc::vxException "graphicObjectId already present"
    void Add(const Object& object, const misc::vxstring& graphicObjectId);

    [[nodiscard]] const Parts& GetParts() const noexcept { return m_parts; }
    [[nodiscard]] const vx3dGraphicObject::Box& GetBoundingBox() const noexcept { return m_box; }
    [[nodiscard]] bool Holds(const vx3dGraphicObject& object) const;

    /// Shows or hides one part, or all of them for an empty identifier.
    void SetPartsVisible(bool isVisible, const misc::vxstring& graphicObjectId);
    [[nodiscard]] bool HasVisiblePart() const;

    /// Shows or hides the collection as a whole; its parts stay as they are.
    void SetVisible(bool isVisible) noexcept { m_isVisible = isVisible; }
    [[nodiscard]] bool IsVisible() const noexcept { return m_isVisible; }

    /// @throws misc::vxException "Accessing VX_NULL pointer" without parts
    [[nodiscard]] vx3dGraphicObject::Matrix GetFirstPartTransformation() const;

    /// How the objects are to be seen, kept for whoever asks.
    void SetVisualState(bool isVisible, bool isTransparent, bool isOpaque) noexcept;
    [[nodiscard]] bool IsHidden() const noexcept { return m_visualState == Hidden; }
    [[nodiscard]] bool IsTransparent() const noexcept { return m_visualState == Transparent; }

private:
    enum VisualState : std::uint32_t
    {
        TransparentOpaque,
        Plain,
        Transparent,
        Opaque,
        Hidden
    };

    Parts m_parts;
    vx3dGraphicObject::Box m_box;
    bool m_isVisible = true;
    VisualState m_visualState = Plain;
};

/// Lets a box grow by that of an object, which is taken as a little thicker where it is flat.
void ExtendBox(vx3dGraphicObject::Box& box, const vx3dGraphicObject& object);

} // namespace mmedia
