#pragma once

#include <rovan/kinematics/vxKinematicLineApplier.h>
#include <rovan/kinematics/vxMachineKinematicsProcessor.h>
#include <rovan/machine/model/mkdGeometry.h>

namespace tpgraphic
{

/// An object of a machine, and where it stands after each move. Unless wires are stretched, the machine itself doesn't
/// have to be moved for that.
class FollowedObject
{
public:
    using Matrix = rovan::mkdKinematicObject::Matrix;

    /// @param machine in which nothing is mounted or taken away meanwhile
    FollowedObject(const rovan::vxMachineKinematicsProcessor& machine, const misc::vxstring& name)
        : m_isPosed(machine.HasWireTool()),
          m_object(GetObject(machine, name, m_isPosed)),
          m_geometry(dynamic_cast<const rovan::mkdGeometry*>(m_object.Get())),
          m_line(machine.GetKinematicChain(name), m_object)
    {
    }

    /// See vxKinematicLineApplier::Apply. A machine with a wire has taken the values already.
    void Move(std::span<const misc::vxstring> axisNames, std::span<const float> values)
    {
        if (!m_isPosed)
            m_line.Apply(axisNames, values);
    }

    [[nodiscard]] const rovan::mkdKinematicObject& Get() const noexcept { return *m_object; }
    /// The matrix includes the transform that its shape has for itself.
    [[nodiscard]] const Matrix& GetTransform() const noexcept { return m_object->GetTransform(); }
    /// The same without that transform.
    [[nodiscard]] const Matrix& GetPlacement() const noexcept
    {
        return m_geometry != nullptr ? m_geometry->GetPlacement() : m_object->GetTransform();
    }

private:
    using Object = rovan::vxMachineKinematicsProcessor::Object;

    static Object GetObject(const rovan::vxMachineKinematicsProcessor& machine, const misc::vxstring& name,
                            bool isPosed)
    {
        const Object object = rovan::vxRovanMachDef::GetObject<rovan::mkdKinematicObject>(name, machine.GetObjectMap());
        return isPosed ? object : object->Clone(true);
    }

    bool m_isPosed;
    Object m_object;                      ///< or a copy that stands for it
    const rovan::mkdGeometry* m_geometry; ///< the same when it can be seen
    rovan::vxKinematicLineApplier m_line;
};

} // namespace tpgraphic
