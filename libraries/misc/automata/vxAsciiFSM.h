#pragma once

#include <misc/automata/vxOutputFSMSpecification.h>

#include <cstdint>
#include <istream>
#include <string>
#include <vector>

namespace misc
{

/// Reads a text byte by byte with an automaton from a stored description. Derived classes learn of each step by three
/// hooks.
class vxAsciiFSM
{
public:
    /// Reads the description, and no byte behind it, in its sparse or its dense form.
    /// @throws as ReadFSMSpecification
    vxAsciiFSM(std::istream& description, bool isSparse);
    virtual ~vxAsciiFSM() = default;

    /// Feeds one byte. The error state ends nothing: it has transitions like any other state.
    /// @returns the state to which the byte led
    std::uint16_t ProcessSymbol(unsigned char symbol)
    {
        m_previousState = m_current.state;
        m_previousSymbol = m_currentSymbol;
        m_current = m_specification.rows[m_current.row][symbol];
        m_currentSymbol = symbol;

        OnSymbol(symbol);
        for (const unsigned char output : m_specification.outputs[m_current.output])
            OnOutput(output);
        OnTransition(m_previousState, m_currentSymbol, m_current.state);
        return m_current.state;
    }

    /// The hooks see the step of which they are told. Before the first step, the previous state is the error state and
    /// the symbols are 0.
    [[nodiscard]] std::uint16_t GetCurrentState() const noexcept { return m_current.state; }
    [[nodiscard]] std::uint16_t GetPreviousState() const noexcept { return m_previousState; }
    [[nodiscard]] unsigned char GetCurrentSymbol() const noexcept { return m_currentSymbol; }
    [[nodiscard]] unsigned char GetPreviousSymbol() const noexcept { return m_previousSymbol; }

protected:
    /// First in each step.
    virtual void OnSymbol(unsigned char /*symbol*/) {}

    /// For each output symbol of the transition, in their order.
    virtual void OnOutput(unsigned char /*output*/) {}

    /// Last in each step.
    virtual void OnTransition(std::uint16_t /*previous*/, unsigned char /*symbol*/, std::uint16_t /*next*/) {}

    [[nodiscard]] const vxOutputFSMSpecification& GetSpecification() const noexcept { return m_specification; }

    /// Names states and bytes where the description of the automaton doesn't.
    void SetNames(std::vector<std::string> stateNames, std::vector<std::string> symbolNames);

private:
    vxOutputFSMSpecification m_specification;
    vxOutputFSMSpecification::Transition m_current;
    std::uint16_t m_previousState;
    unsigned char m_currentSymbol = 0;
    unsigned char m_previousSymbol = 0;
};

} // namespace misc
