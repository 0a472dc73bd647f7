#pragma once

#include <rovan/shell/material/vxRovanOperationMeshKeeper.h>

#include <engines/collision/vxRovCollisionChecker.h>

#include <optional>

namespace rovan
{

/// Finds out where jaws stop when they close.
///
/// It moves a copy of the machine, so that nobody hears of that and the machine itself stays where it is.
class vxRovanClampingPositionCalculator
{
public:
    using Names = std::vector<misc::vxstring>;
    using Operation = shell::Core::Operation;
    using Move = shell::Core::Move;

    struct JawAxis
    {
        std::size_t index = 0; ///< of its value in a move
        float start = 0;
        float target = 0;
    };
    struct Jaws
    {
        Names names;
        Names parts; ///< on which they close; empty for whatever they meet
        std::vector<JawAxis> axes;
    };
    struct Stop
    {
        float way = 0; ///< the part of it that they go; they touch something just behind
        Names touched; ///< each once
    };

    /// Copies the machine as it stands.
    vxRovanClampingPositionCalculator(const shell::Core& core, const vxRovanOperationMeshKeeper& meshes,
                                      const Operation& operation);

    /// Goes in steps as long as the target tolerance, and tries one step beyond the target: jaws may have been told to
    /// close just as far as to the part.
    /// @param move gives the values of all other axes
    /// @returns nothing when they touch nothing on the way, or have less than two steps to go
    [[nodiscard]] std::optional<Stop> FindStop(const Jaws& jaws, const Move& move);

private:
    class Contacts;

    [[nodiscard]] std::size_t CountSteps(const Jaws& jaws) const;
    void SetUpChecker(const Jaws& jaws);
    void AddObject(const misc::vxstring& name);
    void IgnoreSeats();
    [[nodiscard]] bool Touches(const Jaws& jaws, const Move& move, float way);
    [[nodiscard]] std::size_t FindStretchBeforeContact(const Jaws& jaws, const Move& move, std::size_t steps);

    const shell::Core& m_core;
    const vxRovanOperationMeshKeeper& m_meshes;
    vxMachineKinematicsProcessor m_machine;
    std::vector<misc::vxstring> m_axisNames;
    Names m_checked; ///< the objects in the checker
    misc::vxAutoPointer<Contacts> m_contacts;
    std::unique_ptr<vxRovCollisionChecker> m_checker;
};

} // namespace rovan
