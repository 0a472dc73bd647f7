#pragma once

#include <misc/core/vxstring.h>

#include <map>
#include <string>
#include <vector>

namespace misc
{

/// The arguments and options of a program, such as `in.txt -mode=fast "-title=My file"`.
class vxCommandLine
{
public:
    vxCommandLine() = default;

    /// Splits the text at its blanks; double quotes keep a piece together.
    explicit vxCommandLine(const vxstring& text);

    /// A text with "-" in front is an option: its value follows after the first "=", or after the first blank where
    /// there is none. Any other one is an argument.
    void AddArgument(const vxstring& token);

    /// An option that is there already gets the value, and stands in the command line once more.
    void SetOption(const vxstring& name, const vxstring& value);

    [[nodiscard]] bool HasOption(const vxstring& name) const { return m_options.contains(name); }

    /// @throws vxException "Option not present!"
    [[nodiscard]] const vxstring& GetOption(const vxstring& name) const;

    /// What the caller adds here stays an argument, whatever it begins with.
    [[nodiscard]] std::vector<vxstring>& GetArguments() noexcept { return m_arguments; }

    [[nodiscard]] auto ArgumentsBegin() const noexcept { return m_arguments.begin(); }
    [[nodiscard]] auto ArgumentsEnd() const noexcept { return m_arguments.end(); }
    [[nodiscard]] auto OptionNamesBegin() const noexcept { return m_optionNames.begin(); }
    [[nodiscard]] auto OptionNamesEnd() const noexcept { return m_optionNames.end(); }

    /// The text is for people and for programs that take one text. It is not for starting a program, since a quote in a
    /// name would make further arguments of it, and not to be read again: an option and its value stand apart, as in
    /// `-mode fast`.
    [[nodiscard]] vxstring ToString() const;

    /// The same pieces for platform::StartProgram, whatever they hold. Whoever puts the path of a file into the command
    /// line takes it from platform::ToSystemPath.
    [[nodiscard]] std::vector<std::string> GetProgramArguments() const;

private:
    std::vector<vxstring> m_arguments;
    std::vector<vxstring> m_optionNames; ///< in the order in which they came
    std::map<vxstring, vxstring> m_options;
};

} // namespace misc
