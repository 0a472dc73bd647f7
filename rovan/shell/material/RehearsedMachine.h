#pragma once

#include <rovan/shell/core/Core.h>

namespace shell
{

/// A copy of the machine, without shapes, that stands as the machine does at a move of the programme: with what the
/// operation mounts, and with axes where the operations before have left them. Nobody hears of it.
class RehearsedMachine
{
public:
    using Matrix = Programme::NamedMatrices::mapped_type;

    /// @param transforms hold beside those of the operation
    RehearsedMachine(const Core& core, const Core::Operation& operation, const Core::Move& move,
                     const Programme::NamedMatrices& transforms);

    [[nodiscard]] bool Contains(const misc::vxstring& name) const { return m_processor.GetObjectMap().contains(name); }
    /// Where the object stands.
    [[nodiscard]] const Matrix& GetPlace(const misc::vxstring& name) const
    {
        return m_processor.GetObjectTransform(name);
    }
    /// Where the transform of that name puts what it carries.
    [[nodiscard]] const Matrix& GetPlaceOnTop(const misc::vxstring& name) const;

private:
    void SetTransforms(const Programme::NamedMatrices& transforms);

    rovan::vxMachineKinematicsProcessor m_processor{true};
};

} // namespace shell
