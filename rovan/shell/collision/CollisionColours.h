#pragma once

#include <rovan/machine/model/mkdHeldTool.h>
#include <rovan/shell/view/View.h>

#include <map>

namespace shell
{

/// Colours what collides, and takes that back.
class CollisionColours
{
public:
    static constexpr std::uint32_t TailstockLevel = 1000; ///< a tail stock that touches its part as it should

    CollisionColours(const Core& core, View& view) noexcept : m_core(core), m_view(view) {}

    /// @param component of the object, as collision events name it
    /// @param level how bad it is: 1, 2 and 3 for tools, TailstockLevel, or any other number
    /// @param byParts colours only that part of a tool
    /// @throws rovan::vxRovanMachDefSemanticException 200 when it is no part of a tool
    void Highlight(const misc::vxstring& name, const misc::vxstring& component, std::uint32_t level, bool byParts);

    /// All parts of tools that have been coloured.
    void RestoreTools();
    void RestoreObject(const misc::vxstring& name);

    /// Colours the object again if it is coloured now, for somebody has painted it over.
    void Renew(const misc::vxstring& name);

private:
    using Part = rovan::ToolPartDisplays::Part;

    [[nodiscard]] rovan::mkdGeometry* FindGeometry(const misc::vxstring& name) const;
    [[nodiscard]] rovan::mkdHeldTool* FindTool(const misc::vxstring& name) const;
    static void Paint(rovan::mkdHeldTool& tool, Part part, const misc::vxColor& colour);
    static void Paint(rovan::mkdGeometry& object, const misc::vxColor& colour);

    const Core& m_core;
    View& m_view;
    std::map<misc::vxstring, std::map<Part, misc::vxColor>> m_tools; ///< what is coloured, and how, as the next
    std::map<misc::vxstring, misc::vxColor> m_objects;               ///< that are no tools
};

} // namespace shell
