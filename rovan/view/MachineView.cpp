#include <rovan/view/MachineView.h>
#include <rovan/view/MachinePartGraphic.h>
#include <rovan/view/vxStockCustomGraphic.h>

#include <algorithm>
#include <utility>

namespace rovan
{
namespace
{

/// Labels stick to stocks, and their surfaces are smoothed. The scene takes these out of the name.
constexpr char16_t StockMarkers[] = u"__Can_Show_Labels____Should_Smooth_Angle__";

/// What knows how the graphic looks in a view; null for those that always look the same.
MachinePartGraphic* GetLook(mmedia::vx3dGraphicObject& graphic)
{
    if (auto* const stock = dynamic_cast<vxStockCustomGraphic*>(&graphic))
        return &stock->GetLook();
    return dynamic_cast<MachinePartGraphic*>(&graphic);
}

} // namespace

/// The new graphics are there before the old ones go, so that OpenGL keeps the meshes that both show.
void MachineView::SetGraphics(const Object& object, const mmedia::vx3dGraphicObjectCollection& graphics)
{
    Entry next = m_objects[&object];
    next.graphics = graphics;
    next.look.surroundsWork = object.GetType() == mkdObjectType::InitialStock;
    next.Show();
    const misc::vxstring& name = object.GetName();
    const bool isStock = object.GetType() == mkdObjectType::StockGeometry;
    const mmedia::vx3dGraphicObjectState before = m_scene.GetGraphicObjectState(name);
    m_scene.AddGraphicObjectCollection(graphics, isStock ? name + StockMarkers : name);
    m_scene.ShowGraphicObject(name, before.isShown);
    m_scene.SetGraphicObjectTransformation(name, before.transformation);
    RemoveGraphics(std::exchange(m_objects[&object], next));
}

void MachineView::Remove(const Object& object)
{
    if (m_followed == &object)
        Follow(nullptr);
    m_shields.erase(&object);
    if (const auto found = m_objects.find(&object); found != m_objects.end())
    {
        const Entry old = found->second;
        m_objects.erase(found);
        RemoveGraphics(old);
    }
}

void MachineView::RemoveGraphics(const Entry& entry)
{
    for (const auto& [name, graphic] : entry.graphics.GetParts())
        m_scene.RemoveGraphicObject(*graphic, false);
}

void MachineView::Show(const Object& object, ObjectGroupVisualState state)
{
    Entry& entry = m_objects[&object];
    entry.look.state = state;
    entry.Show();
}

bool MachineView::IsVisible(const Object& object) const
{
    const auto found = m_objects.find(&object);
    return found != m_objects.end() && found->second.look.state != ObjectGroupVisualState::Hidden &&
           found->second.graphics.HasVisiblePart();
}

void MachineView::Entry::Show(float part) const
{
    const ChangingLook changing{drawnLook.value_or(look), look, part};
    for (const auto& [name, graphic] : graphics.GetParts())
        if (MachinePartGraphic* const shown = GetLook(*graphic))
        {
            shown->Show(changing);
            graphic->SetVisible(shown->IsVisible());
        }
        else
            graphic->SetVisible(!changing.IsHidden());
}

/// What stays the same to the eye doesn't change.
bool MachineView::Entry::IsChanging() const
{
    if (!drawnLook || *drawnLook == look)
        return false;
    return std::ranges::any_of(graphics.GetParts(),
                               [this](const auto& part)
                               {
                                   const MachinePartGraphic* const shown = GetLook(*part.second);
                                   return shown != nullptr && shown->CanTell(*drawnLook, look);
                               });
}

bool MachineView::HasChanges() const
{
    return std::ranges::any_of(m_objects, [](const auto& object) { return object.second.IsChanging(); });
}

void MachineView::ShowChanges(float part)
{
    for (const auto& [object, entry] : m_objects)
        entry.Show(part);
}

void MachineView::SettleChanges()
{
    for (auto& [object, entry] : m_objects)
        entry.drawnLook = entry.look;
}

void MachineView::Follow(const Object* object)
{
    m_followed = object;
    m_scene.SetModelMatrixEnabled(object != nullptr);
}

/// Parts of a tool come and go like its colours.
void MachineView::FollowObject()
{
    for (auto& [object, entry] : m_objects)
    {
        entry.look.isShield = m_shields.contains(object);
        if (entry.drawnLook)
            entry.drawnLook->isShield = entry.look.isShield; // so that a change of operation takes no time
        entry.Show();
    }
    if (m_followed != nullptr)
        m_scene.SetModelMatrix(m_followed->GetTransform().GetInverse());
}

} // namespace rovan
