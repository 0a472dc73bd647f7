/*
 * Sets up an automaton from its stored description, ready for the first byte.
 */
#include <misc/automata/vxAsciiFSM.h>

#include <utility>

namespace misc
{

// The start and error states are taken from m_specification, which therefore has to stay declared
// before the other members.
vxAsciiFSM::vxAsciiFSM(std::istream& description, bool isSparse)
    : m_specification(ReadFSMSpecification(description, isSparse)),
      m_current(m_specification.start),
      m_previousState(m_specification.errorState)
{
}

void vxAsciiFSM::SetNames(std::vector<std::string> stateNames, std::vector<std::string> symbolNames)
{
    m_specification.stateNames = std::move(stateNames);
    m_specification.symbolNames = std::move(symbolNames);
}

} // namespace misc
