#pragma once

#include <misc/core/vxstring.h>

class vxRovanFacade;

namespace rovan
{

/// Carries out one command of the command file. Hosts derive from it to add commands of their own.
class ROVAN_API vxSimulationCommandProcessor
{
public:
    /// @param facade lives as long as this object
    explicit vxSimulationCommandProcessor(vxRovanFacade& facade) noexcept : m_facade(facade) {}
    vxSimulationCommandProcessor(const vxSimulationCommandProcessor&) = default;
    vxSimulationCommandProcessor& operator=(const vxSimulationCommandProcessor&) = delete;
    virtual ~vxSimulationCommandProcessor() = default;

    /// Does nothing when the arguments are wrong. What the facade raises passes through.
    /// @param arguments the rest of the line, without blanks at its start
    virtual void Execute(const misc::vxstring& arguments) = 0;

protected:
    [[nodiscard]] vxRovanFacade& GetFacade() const noexcept { return m_facade; }

private:
    vxRovanFacade& m_facade;
};

} // namespace rovan
