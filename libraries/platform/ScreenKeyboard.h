#pragma once

#include <platform/ScreenConnection.h>

#include <cstdint>
#include <vector>

/// For the sources of this folder only.
namespace platform
{

/// The keys of the X11 server by the codes that Windows has for them.
class ScreenKeyboard
{
public:
    struct Key
    {
        std::uint32_t code = 0; ///< 0 for one that has none
        bool isExtended = false;
    };

    explicit ScreenKeyboard(const ScreenConnection& connection) : m_connection(connection) { Reload(); }

    /// To be called when the user has changed his layout.
    void Reload();

    /// @param number the server's for the key
    /// @param modifiers as in the server's events
    [[nodiscard]] Key Find(std::uint8_t number, std::uint16_t modifiers) const;

    /// Whether any key of that code is held.
    [[nodiscard]] bool IsDown(std::uint32_t code) const;

private:
    [[nodiscard]] std::uint32_t GetSymbol(std::uint8_t number, int level) const;

    const ScreenConnection& m_connection;
    int m_first = 0; ///< the number of the first key
    int m_levels = 0;
    std::vector<std::uint32_t> m_symbols; ///< key by key, as many levels each
};

} // namespace platform
