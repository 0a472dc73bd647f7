#pragma once

#include <misc/automata/vxAsciiFSM.h>

#include <string_view>

namespace misc
{

/// Calls a function for each output symbol. The description names the symbols in braces: "{SetX}".
class vxFunctionalAsciiFSM : public vxAsciiFSM
{
public:
    /// Gets the automaton that emits the symbol, which knows the byte and the states of the step.
    using Function = void (*)(vxFunctionalAsciiFSM& automaton);

    /// All output symbols begin with the given function, which may be null.
    /// @throws as ReadFSMSpecification
    vxFunctionalAsciiFSM(std::istream& description, bool isSparse, Function function);

    /// @param name without the braces
    /// @returns false when no output symbol has that name
    bool RegisterFunction(std::string_view name, Function function);

protected:
    /// @throws vxException "Function {SetX} is not defined" when the symbol has none
    void OnOutput(unsigned char output) override;

private:
    std::vector<Function> m_functions; ///< one for each output name
};

} // namespace misc
