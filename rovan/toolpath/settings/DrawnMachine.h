#pragma once

namespace rovan
{
class vxRovanMachDef;
}

namespace tpgraphic
{

/// Knows the machine on which toolpaths are drawn. Colour schemes ask it how far the axes go.
class DrawnMachine
{
public:
    DrawnMachine() noexcept { newest = this; }
    DrawnMachine(const DrawnMachine&) = delete;
    DrawnMachine& operator=(const DrawnMachine&) = delete;

    /// Null without one.
    [[nodiscard]] virtual const rovan::vxRovanMachDef* GetMachine() const = 0;

    static inline const DrawnMachine* newest = nullptr; ///< null without a simulation

protected:
    ~DrawnMachine()
    {
        if (newest == this)
            newest = nullptr;
    }
};

} // namespace tpgraphic
