/*
 * Keeps graphic objects under unique identifiers, with one box around them. The box grows when an
 * object is added, by the size it has then, so later changes to the object don't reach it. Hiding
 * parts sets flags in the shared objects themselves.
 */
#include <mmedia/objects/vx3dGraphicObjectCollection.h>

#include <misc/core/vxException.h>

#include <algorithm>
#include <cmath>

using namespace mmedia;

void vx3dGraphicObjectCollection::Add(const Object& object, const misc::vxstring& graphicObjectId)
{
    // A duplicate identifier throws before the box grows, and the object stored first stays.
    if (!m_parts.emplace(graphicObjectId, object).second)
        throw misc::vxException(0, u"graphicObjectId already present");
    ExtendBox(m_box, *object);
}

bool vx3dGraphicObjectCollection::Holds(const vx3dGraphicObject& object) const
{
    return std::ranges::any_of(m_parts, [&](const auto& part) { return part.second.Get() == &object; });
}

void vx3dGraphicObjectCollection::SetPartsVisible(bool isVisible, const misc::vxstring& graphicObjectId)
{
    for (const auto& [id, object] : m_parts)
        if (graphicObjectId.empty() || id == graphicObjectId)
            object->SetVisible(isVisible);
}

bool vx3dGraphicObjectCollection::HasVisiblePart() const
{
    return std::ranges::any_of(m_parts, [](const auto& part) { return part.second->IsVisible(); });
}

vx3dGraphicObject::Matrix vx3dGraphicObjectCollection::GetFirstPartTransformation() const
{
    // First in the order of identifiers, not of adding, since the map is sorted.
    const Object first = m_parts.empty() ? Object() : m_parts.begin()->second;
    return first->GetTransformation();
}

void vx3dGraphicObjectCollection::SetVisualState(bool isVisible, bool isTransparent, bool isOpaque) noexcept
{
    if (!isVisible)
        m_visualState = Hidden;
    else if (isTransparent)
        m_visualState = isOpaque ? TransparentOpaque : Transparent;
    else
        m_visualState = isOpaque ? Opaque : Plain;
}

void mmedia::ExtendBox(vx3dGraphicObject::Box& box, const vx3dGraphicObject& object)
{
    constexpr float flat = 1e-12F;
    vx3dGraphicObject::Box added = object.GetBoundingBox();
    if (!added.IsInitialized())
        return;
    // One flat side is enough. A plane at z = 50 gets a thickness of 0.05 there, so its box
    // reaches from 49.95 to 50.05.
    if (std::min({added.GetSizeX(), added.GetSizeY(), added.GetSizeZ()}) < flat)
    {
        const auto centre = 0.5F * (added.min + added.max);
        const cadcam::vxTPoint3d<float> thickness{
            std::abs(centre.x) * 0.001F, std::abs(centre.y) * 0.001F, std::abs(centre.z) * 0.001F};
        added.Extend(centre - thickness);
        added.Extend(centre + thickness);
    }
    box.Extend(added);
}
