#include <rovan/view/MachineView.h>
#include <rovan/view/MachinePartGraphic.h>
#include <rovan/view/vxStockCustomGraphic.h>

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
    Entry& entry = m_objects[&object];
    const Entry old = entry;
    entry.graphics = graphics;
    entry.Show();
    const misc::vxstring& name = object.GetName();
    const bool isStock = object.GetType() == mkdObjectType::StockGeometry;
    const mmedia::vx3dGraphicObjectState before = m_scene.GetGraphicObjectState(name);
    m_scene.AddGraphicObjectCollection(graphics, isStock ? name + StockMarkers : name);
    m_scene.ShowGraphicObject(name, before.isShown);
    m_scene.SetGraphicObjectTransformation(name, before.transformation);
    RemoveGraphics(old);
}

void MachineView::Remove(const Object& object)
{
    if (m_followed == &object)
        Follow(nullptr);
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
    entry.state = state;
    entry.Show();
}

void MachineView::Entry::Show()
{
    for (const auto& [name, graphic] : graphics.GetParts())
        if (MachinePartGraphic* const look = GetLook(*graphic))
        {
            look->Show(state);
            graphic->SetVisible(look->IsVisible());
        }
        else
            graphic->SetVisible(state != ObjectGroupVisualState::Hidden);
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
        entry.Show();
    if (m_followed != nullptr)
        m_scene.SetModelMatrix(m_followed->GetTransform().GetInverse());
}

} // namespace rovan
