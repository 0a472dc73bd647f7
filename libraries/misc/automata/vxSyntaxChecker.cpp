#include <misc/automata/vxSyntaxChecker.h>

#include <misc/files/filestreams.h>

#include <iostream>
#include <utility>

namespace misc
{

vxSyntaxChecker::vxSyntaxChecker(std::istream& description, vxstring namesFile)
    : vxFunctionalAsciiFSM(description, true, nullptr), m_namesFile(std::move(namesFile))
{
}

void vxSyntaxChecker::LoadNames()
{
    const auto file = MakeInputFileStream(m_namesFile, std::ios_base::in | std::ios_base::binary);
    if (!file->is_open())
        return;
    std::vector<std::string> symbolNames = ReadFSMNames(*file, 256);
    std::uint32_t stateCount = 0;
    file->read(reinterpret_cast<char*>(&stateCount), sizeof stateCount);
    SetNames(ReadFSMNames(*file, stateCount), std::move(symbolNames));
}

void vxSyntaxChecker::OnSymbol(unsigned char symbol)
{
    if (symbol != '\n')
    {
        m_currentLine += static_cast<char>(symbol);
        return;
    }
    m_previousLine.swap(m_currentLine);
    m_currentLine.clear();
    ++m_line;
}

void vxSyntaxChecker::OnTransition(std::uint16_t previous, unsigned char symbol, std::uint16_t next)
{
    if (next == GetSpecification().errorState)
        ReportSyntaxError(previous, symbol, next);
}

void vxSyntaxChecker::ReportSyntaxError(std::uint16_t previous, unsigned char symbol, std::uint16_t next)
{
    std::cout << "\tUnexpected symbol at: " << std::to_string(m_line) << ':' << std::to_string(GetColumn())
              << std::endl;
    std::cout << " Previous line: '" << m_previousLine << '\'' << std::endl;
    std::cout << " Current line: \"" << m_currentLine << '"' << std::endl;
    LoadNames();
    const vxOutputFSMSpecification& names = GetSpecification();
    std::cout << GetFSMName(names.stateNames, previous) << " -> " << GetFSMName(names.symbolNames, symbol) << " -> "
              << GetFSMName(names.stateNames, next) << std::endl;
}

} // namespace misc
