#pragma once

#include <platform/process.h>

namespace platform
{

class FileLock;

/// A program that its user takes for this one, which only prepares it and tidies up behind it.
///
/// As long as the object lives, requests to end this process (of its user, of a terminal that goes, of another program)
/// wait for Run, which passes them on.
class Successor
{
public:
    Successor() noexcept;
    Successor(const Successor&) = delete;
    Successor& operator=(const Successor&) = delete;
    ~Successor();

    /// Returns with the program's end, as RunProgram does.
    /// @param lock which the program holds, too, should it outlive this process
    std::optional<int> Run(std::u16string_view program, const ProgramArguments& arguments, const FileLock& lock) const;
};

} // namespace platform
