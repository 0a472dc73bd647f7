#pragma once

#include <misc/automata/vxFunctionalAsciiFSM.h>
#include <misc/core/vxstring.h>

#include <cstdint>
#include <string>

namespace misc
{

/// Reports each byte of a text that leads its automaton into the error state, with the place and the lines around it.
class vxSyntaxChecker : public vxFunctionalAsciiFSM
{
public:
    /// @param description in its sparse form
    /// @param namesFile tells LoadNames where the names are; may be empty
    /// @throws as ReadFSMSpecification
    vxSyntaxChecker(std::istream& description, vxstring namesFile);

    /// What has been fed since the last line feed.
    [[nodiscard]] const std::string& GetCurrentLine() const noexcept { return m_currentLine; }

    /// The line comes without its line feed. A carriage return belongs to the line.
    [[nodiscard]] const std::string& GetPreviousLine() const noexcept { return m_previousLine; }

    /// Counted from 0.
    [[nodiscard]] std::uint64_t GetLine() const noexcept { return m_line; }

    /// That of the last byte, counted from 1; 0 after a line feed.
    [[nodiscard]] std::uint64_t GetColumn() const noexcept { return m_currentLine.size(); }

    /// Reads the names of states and bytes for the report. Without the file they stay what they were; of a damaged one
    /// count the names that are there.
    void LoadNames();

protected:
    void OnSymbol(unsigned char symbol) override;
    void OnTransition(std::uint16_t previous, unsigned char symbol, std::uint16_t next) override;

    /// Writes to standard output, and the automaton goes on. The line and the column count the byte already.
    virtual void ReportSyntaxError(std::uint16_t previous, unsigned char symbol, std::uint16_t next);

private:
    std::string m_currentLine;
    std::string m_previousLine;
    std::uint64_t m_line = 0;
    vxstring m_namesFile;
};

} // namespace misc
