/*
 * Works out how an object is shown in one view from two layers: a state of its own, kept by name,
 * and the numbered choices made for groups. An object's own state comes first, but setting a
 * group's state erases the own states of its members, so the later call counts. Nothing is drawn
 * here; callers read the result with GetState and show it themselves.
 */
#include <rovan/shell/view/ViewRecord.h>

namespace shell
{

ObjectGroupType GetObjectGroupOfType(rovan::mkdObjectType kind) noexcept
{
    using Kind = rovan::mkdObjectType;
    switch (kind)
    {
    case Kind::HeldTool:
        return ObjectGroupType::Tools;
    case Kind::WorkPiece:
        return ObjectGroupType::Workpiece;
    case Kind::StockGeometry:
        return ObjectGroupType::Stock;
    case Kind::ToolpathGeometry:
        return ObjectGroupType::Toolpath;
    case Kind::InitialStock:
        return ObjectGroupType::InitialStock;
    case Kind::Fixture:
        return ObjectGroupType::Fixture;
    case Kind::WireEDMHead:
        return ObjectGroupType::WireEDMHead;
    case Kind::TailStock:
        return ObjectGroupType::TailStock;
    default:
        return ObjectGroupType::Geometries;
    }
}

bool IsInGroup(const misc::vxstring& name, rovan::mkdObjectType kind, ObjectGroupType group)
{
    // The housing goes by name alone: "mh_" anywhere in it, not just at its start.
    // GetObjectGroupOfType never yields that group, so such an object is in the group of its kind
    // as well.
    return group == ObjectGroupType::MachineHousing ? name.View().find(u"mh_") != std::u16string_view::npos
                                                    : GetObjectGroupOfType(kind) == group;
}

ViewRecord::Choice ViewRecord::GetChoice(ObjectGroupType group) const
{
    const auto found = m_choices.find(group);
    return found != m_choices.end() ? found->second : Choice();
}

ObjectGroupVisualState ViewRecord::GetState(ObjectGroupType group) const
{
    return GetChoice(group).state;
}

ObjectGroupVisualState ViewRecord::GetState(const Object& object) const
{
    if (const auto single = m_singleStates.find(object.GetName()); single != m_singleStates.end())
        return single->second.state;
    const Choice ofKind = GetChoice(GetObjectGroupOfType(object.GetType()));
    const Choice ofHousing = GetChoice(ObjectGroupType::MachineHousing);
    const bool isHousing = IsInGroup(object.GetName(), object.GetType(), ObjectGroupType::MachineHousing);
    // Housing hidden as choice 1, then geometries made visible as choice 2: a geometry "mh_door"
    // is visible. If neither was chosen, both numbers are 0 and the default of its kind, Visible,
    // holds.
    return isHousing && ofHousing.number > ofKind.number ? ofHousing.state : ofKind.state;
}

void ViewRecord::SetState(ObjectGroupType group, State state)
{
    // Only here does a group get a new number. CorrectState leaves it alone, so a correction never
    // outranks a choice made later for the other group.
    m_choices[group].number = ++m_lastChoice;
    CorrectState(group, state);
}

void ViewRecord::CorrectState(ObjectGroupType group, State state)
{
    m_choices[group].state = state;
    // Just the name is left of the object here, which is why its kind is stored along with the
    // state.
    std::erase_if(m_singleStates,
                  [group](const auto& single) { return IsInGroup(single.first, single.second.kind, group); });
}

void ViewRecord::SetState(const Object& object, State state)
{
    m_singleStates.insert_or_assign(object.GetName(), SingleState{object.GetType(), state});
}

void ViewRecord::BeginFocus(Focus first)
{
    focus = first;
    if (focus != Focus::None)
        for (const ObjectGroupType group : Surroundings)
            SetState(group, State::Hidden);
}

void ViewRecord::RenameSingleObject(const misc::vxstring& oldName, const misc::vxstring& newName)
{
    if (auto single = m_singleStates.extract(oldName))
    {
        single.key() = newName;
        // The key of a map entry can't be changed in place, hence the extraction. If newName
        // already has a state, insert keeps that one and the moved one is dropped.
        m_singleStates.insert(std::move(single));
    }
}

} // namespace shell
