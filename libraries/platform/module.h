#pragma once

#include <string>
#include <string_view>

namespace platform
{

/// Finds a function of a shared library, which stays loaded from then on.
/// @param path the full one: nothing is looked for elsewhere
/// @returns null when the library has no such function
/// @throws std::system_error when the library can't be loaded
[[nodiscard]] void* LoadFunction(std::u16string_view path, const char* name);

/// A library that belongs to the system, such as "libz.so.1": looked for where the system keeps them, and loaded from
/// then on.
class SystemLibrary
{
public:
    enum class Reach
    {
        Here,        ///< only FindFunction finds its functions
        AllLibraries ///< so do libraries that are loaded later and don't say where they have them from
    };

    /// An empty one where there is no such library.
    explicit SystemLibrary(const std::string& name, Reach reach = Reach::Here) noexcept;

    /// The program itself, with all that it has loaded for everybody.
    [[nodiscard]] static SystemLibrary GetProgram() noexcept { return SystemLibrary(); }

    [[nodiscard]] explicit operator bool() const noexcept { return m_handle != nullptr; }

    /// Null when the library has no such function, or isn't there.
    [[nodiscard]] void* FindFunction(const char* name) const noexcept;

private:
    SystemLibrary() noexcept;

    void* m_handle;
};

} // namespace platform
