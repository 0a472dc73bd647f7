#pragma once

#include <rovan/shell/collision/vxRovanShellCollisionControl.h>

namespace rovan
{
class mkdHeldTool;
}

namespace shell
{

/// The tools in the holders of the machine. A tool is only made anew when the next operation has another one.
class HeldTools
{
public:
    using Operation = Core::Operation;

    HeldTools(Core& core, View& view, vxRovanShellCollisionControl& collisions)
        : m_core(core), m_view(view), m_collisions(collisions)
    {
    }

    /// Takes out all other tools. Where nobody sees or hears anything, tools are only noted, without their shapes.
    /// @throws exceptions::vxRovanException 30 for a tool that has no holder or no shape. Those before it are in place.
    void Change(const Operation& operation);
    /// Has the next change make all tools anew.
    void Forget() { m_shown.clear(); }

    void ApplyColours(const Operation& operation);
    /// The job has gone.
    void GiveBackColours();

    /// Whether the holder itself is a spindle that stands still.
    [[nodiscard]] static bool IsSpindleDriven(const misc::vxstring& holder, const Operation& operation);
    /// Of the last tool, for its mesh.
    [[nodiscard]] double GetTolerance() const noexcept { return m_tolerance; }

private:
    struct Shown
    {
        vxRovanToolData tool;
        bool isSpindleDriven;
    };

    [[nodiscard]] bool IsShown(const vxRovanToolData& tool, const Operation& operation) const;
    void TakeOutOthers(const Operation& operation);
    void Mount(const vxRovanToolData& tool, const Operation& operation, bool isSeen);
    void Show(const rovan::mkdHeldTool& holder);

    Core& m_core;
    View& m_view;
    vxRovanShellCollisionControl& m_collisions;
    std::map<misc::vxstring, Shown> m_shown; ///< by the names of the holders
    double m_tolerance = 0.1;
};

} // namespace shell
