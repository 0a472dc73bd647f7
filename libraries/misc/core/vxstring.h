#pragma once

#include <platform/export.h>

#include <compare>
#include <concepts>
#include <cstddef>
#include <string>
#include <string_view>
#include <utility>

namespace misc
{

/// The text of every interface: UTF-16, compared and ordered unit by unit, without regard to language.
///
/// Narrow text from outside is read as UTF-8 when it is well formed and as windows-1252 otherwise, up to its first
/// zero byte. None of these conversions fails.
class ROVAN_API vxstring
{
public:
    static constexpr std::size_t npos = std::u16string::npos;

    vxstring() = default;
    vxstring(const char16_t* text); ///< null gives an empty text
    vxstring(const char16_t* text, int count);
    vxstring(std::u16string text) noexcept : m_text(std::move(text)) {}
    vxstring(std::u16string_view text) : m_text(text) {}
    vxstring(const char* narrow); ///< null gives an empty text
    vxstring(const std::string& narrow);

    operator std::u16string_view() const noexcept { return m_text; }
    [[nodiscard]] std::u16string_view View() const noexcept { return m_text; }
    [[nodiscard]] const std::u16string& ToStdWString() const& noexcept { return m_text; }
    [[nodiscard]] std::u16string ToStdWString() && noexcept { return std::move(m_text); }

    /// The text in UTF-8; a surrogate without its partner becomes U+FFFD.
    [[nodiscard]] std::string ToAscii() const;

    [[nodiscard]] std::size_t size() const noexcept { return m_text.size(); }
    [[nodiscard]] bool empty() const noexcept { return m_text.empty(); }
    [[nodiscard]] const char16_t* c_str() const noexcept { return m_text.c_str(); }
    [[nodiscard]] char16_t operator[](std::size_t index) const noexcept { return m_text[index]; }
    [[nodiscard]] auto begin() const noexcept { return m_text.begin(); }
    [[nodiscard]] auto end() const noexcept { return m_text.end(); }

    /// Up to count units from the position on.
    /// @throws std::out_of_range when the position lies behind the end
    [[nodiscard]] vxstring Mid(std::size_t position, std::size_t count = npos) const;

    [[nodiscard]] std::size_t find(std::u16string_view text, std::size_t from = 0) const noexcept
    {
        return m_text.find(text, from);
    }
    [[nodiscard]] std::size_t rfind(std::u16string_view text, std::size_t from = npos) const noexcept
    {
        return m_text.rfind(text, from);
    }

    vxstring& operator+=(std::u16string_view text);
    template <std::same_as<char16_t> Unit> // only a character: `text += 5` must not compile
    vxstring& operator+=(Unit unit)
    {
        m_text += unit;
        return *this;
    }
    void erase(std::size_t position, std::size_t count = npos) { m_text.erase(position, count); }
    void clear() noexcept { m_text.clear(); }
    void resize(std::size_t size) { m_text.resize(size); }

    friend vxstring operator+(const vxstring& left, const vxstring& right) { return Join(left, right); }
    friend vxstring operator+(const vxstring& left, const char16_t* right) { return Join(left, right); }
    friend vxstring operator+(const char16_t* left, const vxstring& right) { return Join(left, right); }
    friend vxstring operator+(vxstring&& left, const vxstring& right) { return std::move(left += right); }
    friend vxstring operator+(vxstring&& left, const char16_t* right) { return std::move(left += right); }

    friend bool operator==(const vxstring& left, const vxstring& right) noexcept { return left.m_text == right.m_text; }
    template <std::convertible_to<std::u16string_view> Text>
    friend bool operator==(const vxstring& left, const Text& right) noexcept
    {
        return left.m_text == std::u16string_view(right);
    }
    friend std::strong_ordering operator<=>(const vxstring& left, const vxstring& right) noexcept
    {
        return left.m_text <=> right.m_text;
    }

private:
    static vxstring Join(std::u16string_view left, std::u16string_view right);

    std::u16string m_text;
};

} // namespace misc

template <>
struct std::hash<misc::vxstring>
{
    std::size_t operator()(const misc::vxstring& text) const noexcept
    {
        return std::hash<std::u16string_view>()(text.View());
    }
};
