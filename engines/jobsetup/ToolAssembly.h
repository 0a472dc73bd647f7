#pragma once

#include <engines/jobsetup/MountedPart.h>

#include <cadcam/tools/base/vxTool.h>

#include <cstdint>
#include <optional>

namespace vxJobSetup
{

/// A part of a tool that is used with others, too.
template <class Definition>
class ROVAN_API ToolHolding
{
public:
    explicit ToolHolding(misc::vxstring partName) : name(std::move(partName)) {}

    /// Null until one is set.
    [[nodiscard]] const Definition* GetDefinition() const noexcept { return m_definition ? &*m_definition : nullptr; }

    misc::vxstring name;

protected:
    std::optional<Definition> m_definition;
};

class ROVAN_API Holder final : public ToolHolding<cadcam::vxHolderDefinition>
{
public:
    using ToolHolding::ToolHolding;

    void SetHolderDefinition(const cadcam::vxHolderDefinition& definition) { m_definition = definition; }
};

class ROVAN_API Arbor final : public ToolHolding<cadcam::vxArborDefinition>
{
public:
    using ToolHolding::ToolHolding;

    void SetArborDefinition(const cadcam::vxArborDefinition& definition) { m_definition = definition; }
};

/// A tool, ready to be put into the machine.
class ROVAN_API ToolAssembly final : public MountedPart
{
public:
    using Tool = misc::vxAutoPointer<cadcam::vxTool>;

    using MountedPart::MountedPart;

    /// The one with which it sits in the machine.
    void SetPlug(const Plug& plug) { m_plugs.assign(1, plug); }

    /// @param tool is shared, and stays as it is
    void CreateToolAssemblyFromVXTool(const Tool& tool) { m_tool = tool; }
    /// Null until there is one.
    [[nodiscard]] const Tool& GetTool() const noexcept { return m_tool; }

    // Null for tools without such a part.

    misc::vxAutoPointer<Holder> holder;
    misc::vxAutoPointer<Arbor> arbor;

    std::uint32_t number = 0; ///< in the programme; 0 for none
    misc::vxstring comment;

private:
    Tool m_tool;
};

} // namespace vxJobSetup
