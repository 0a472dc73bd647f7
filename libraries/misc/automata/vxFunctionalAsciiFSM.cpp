/*
 * Ties output symbols to functions by position: an output byte indexes both the names in the
 * description and m_functions, which the constructor makes equally long.
 */
#include <misc/automata/vxFunctionalAsciiFSM.h>

#include <misc/core/vxException.h>

#include <algorithm>

namespace misc
{

vxFunctionalAsciiFSM::vxFunctionalAsciiFSM(std::istream& description, bool isSparse, Function function)
    : vxAsciiFSM(description, isSparse), m_functions(GetSpecification().outputNames.size(), function)
{
}

bool vxFunctionalAsciiFSM::RegisterFunction(std::string_view name, Function function)
{
    const std::vector<std::string>& names = GetSpecification().outputNames;
    std::string symbol = "{";
    symbol.append(name).append("}");
    // Where a name occurs twice, only the first symbol gets the function.
    const auto found = std::ranges::find(names, symbol);
    if (found == names.end())
        return false;
    m_functions[static_cast<std::size_t>(found - names.begin())] = function;
    return true;
}

void vxFunctionalAsciiFSM::OnOutput(unsigned char output)
{
    // An output byte may lie beyond the named symbols; the message then shows its number instead,
    // as in "Function 7 is not defined".
    if (output >= m_functions.size() || m_functions[output] == nullptr)
        throw vxException(
            0, u"Function " + vxstring(GetFSMName(GetSpecification().outputNames, output)) + u" is not defined");
    m_functions[output](*this);
}

} // namespace misc
