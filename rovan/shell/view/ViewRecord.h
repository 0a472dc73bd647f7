#pragma once

#include <rovan/machine/model/mkdKinematicObject.h>
#include <rovan/view/ObjectGroups.h>

#include <map>

namespace shell
{

/// What one view shows of the machine, and how.
///
/// Each object is in the group of its kind, and may be in the machine's housing, too. Then the last choice for one of
/// them counts.
class ViewRecord
{
public:
    using Object = rovan::mkdKinematicObject;
    using State = ObjectGroupVisualState;

    /// What the view moves along with.
    enum class Focus
    {
        None,
        WorkArea,
        Tool
    };

    [[nodiscard]] State GetState(ObjectGroupType group) const;
    [[nodiscard]] State GetState(const Object& object) const;

    /// All objects of the group are shown like that, also those that come later.
    void SetState(ObjectGroupType group, State state);
    /// The same, but as if it had been chosen when the group's state was.
    void CorrectState(ObjectGroupType group, State state);
    /// For a single object, until its group gets another state.
    void SetState(const Object& object, State state);
    void RenameSingleObject(const misc::vxstring& oldName, const misc::vxstring& newName);
    void ForgetSingleObjects() noexcept { m_singleStates.clear(); }

    /// What it doesn't show while it looks at a tool or at the work area.
    static constexpr ObjectGroupType Surroundings[] = {ObjectGroupType::MachineHousing,
                                                       ObjectGroupType::Geometries,
                                                       ObjectGroupType::Fixture,
                                                       ObjectGroupType::TailStock};
    /// Begins a view that nobody sees yet.
    void BeginFocus(Focus first);

    Focus focus = Focus::None;
    const Object* followed = nullptr; ///< null when there is nothing to focus on
    misc::vxstring fittedName;        ///< of what it followed when it last was to show the whole scene
    bool highlightsToolpaths = false;

private:
    struct SingleState
    {
        rovan::mkdObjectType kind;
        State state;
    };

    struct Choice
    {
        State state = State::Visible;
        std::uint32_t number = 0; ///< greater for later ones
    };
    [[nodiscard]] Choice GetChoice(ObjectGroupType group) const;

    std::map<ObjectGroupType, Choice> m_choices;
    std::uint32_t m_lastChoice = 0;
    std::map<misc::vxstring, SingleState> m_singleStates; ///< by the names of the objects
};

/// All objects that can be seen are in one; what belongs to no other group is a geometry.
[[nodiscard]] ObjectGroupType GetObjectGroupOfType(rovan::mkdObjectType kind) noexcept;
[[nodiscard]] bool IsInGroup(const misc::vxstring& name, rovan::mkdObjectType kind, ObjectGroupType group);

} // namespace shell
