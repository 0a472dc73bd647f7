#include <platform/settingstext.h>

#include <platform/lasting.h>
#include <platform/path.h>
#include <platform/settings.h>
#include <platform/text.h>

#include <charconv>
#include <optional>
#include <system_error>

namespace platform
{
namespace
{

constexpr std::u16string_view FirstLine = u"rovan settings 1";
constexpr std::u16string_view LastLine = u"end"; // without it, the file has lost its tail

/// The code of an error is the number of a line.
class DamageCategory final : public std::error_category
{
public:
    [[nodiscard]] const char* name() const noexcept override { return "settings"; }
    [[nodiscard]] std::string message(int line) const override
    {
        return "Line " + std::to_string(line) + " of " + ToSystemPath(GetSettingsPath()) + " is damaged";
    }
};

[[noreturn]] void ThrowDamage(int line)
{
    throw std::system_error(line, GetLasting<DamageCategory>());
}

void AppendHexadecimal(std::u16string& text, std::uint32_t number, int digits)
{
    for (int shift = 4 * (digits - 1); shift >= 0; shift -= 4)
        text += u"0123456789abcdef"[(number >> shift) & 0xF];
}

/// The number that the whole text stands for.
std::optional<std::uint32_t> ParseNumber(std::u16string_view text, int base)
{
    const std::string digits = EncodeUtf8(text);
    const char* const end = digits.data() + digits.size();
    std::uint32_t number = 0;
    const auto result = std::from_chars(digits.data(), end, number, base);
    return result.ec == std::errc() && result.ptr == end ? std::optional(number) : std::nullopt;
}

/// Every UTF-16 unit survives: as %XXXX where the file could not hold it or would mean something else by it.
void AppendQuoted(std::u16string& text, std::u16string_view content)
{
    text += u'"';
    for (const char16_t unit : content)
    {
        const bool isControl = unit < 0x20 || (unit >= 0x7F && unit < 0xA0);
        const bool isSurrogate = unit >= 0xD800 && unit < 0xE000;
        if (isControl || isSurrogate || unit == u'"' || unit == u'%')
        {
            text += u'%';
            AppendHexadecimal(text, unit, 4);
        }
        else
            text += unit;
    }
    text += u'"';
}

/// Cuts a quoted text off the line.
std::optional<std::u16string> TakeQuoted(std::u16string_view& line)
{
    const std::size_t end = line.find(u'"', 1);
    if (!line.starts_with(u'"') || end == line.npos)
        return std::nullopt;
    std::u16string_view rest = line.substr(1, end - 1);
    line.remove_prefix(end + 1);

    std::u16string content;
    while (!rest.empty())
    {
        const std::size_t length = rest.front() == u'%' ? 5 : 1;
        if (length > rest.size())
            return std::nullopt;
        const auto unit = length == 1 ? std::optional<std::uint32_t>(rest.front()) : ParseNumber(rest.substr(1, 4), 16);
        if (!unit)
            return std::nullopt;
        content += static_cast<char16_t>(*unit);
        rest.remove_prefix(length);
    }
    return content;
}

bool Take(std::u16string_view& text, std::u16string_view start)
{
    const bool isThere = text.starts_with(start);
    text.remove_prefix(isThere ? start.size() : 0);
    return isThere;
}

std::optional<SettingsValue> ParseValue(std::u16string_view text)
{
    if (auto content = TakeQuoted(text))
        return text.empty() ? std::optional<SettingsValue>(std::move(*content)) : std::nullopt;
    if (!Take(text, u"hex "))
        return ParseNumber(text, 10);
    std::vector<std::uint8_t> bytes;
    for (; text.size() >= 2; text.remove_prefix(2))
    {
        const auto byte = ParseNumber(text.substr(0, 2), 16);
        if (!byte)
            return std::nullopt;
        bytes.push_back(static_cast<std::uint8_t>(*byte));
    }
    return text.empty() ? std::optional<SettingsValue>(std::move(bytes)) : std::nullopt;
}

struct ValueWriter
{
    std::u16string& text;

    void operator()(const std::u16string& content) const { AppendQuoted(text, content); }
    void operator()(std::uint32_t number) const { text += DecodeText(std::to_string(number)); }
    void operator()(const std::vector<std::uint8_t>& bytes) const
    {
        text += u"hex ";
        for (const std::uint8_t byte : bytes)
            AppendHexadecimal(text, byte, 2);
    }
};

void AppendSection(std::u16string& text, const SettingsSection& section, const std::u16string& path)
{
    for (const SettingsSection::Value& value : section.GetValues())
    {
        AppendQuoted(text, value.name);
        text += u" = ";
        std::visit(ValueWriter{text}, value.content);
        text += u'\n';
    }
    for (const SettingsSection& inner : section.GetSections())
    {
        const std::u16string innerPath = path + inner.GetName();
        text += u"\n[";
        AppendQuoted(text, innerPath);
        text += u"]\n";
        AppendSection(text, inner, innerPath + u'\\');
    }
}

/// False for a line that says nothing. Values go to the section that was named last.
bool ParseLine(std::u16string_view line, SettingsSection& root, SettingsSection*& section)
{
    if (Take(line, u"["))
    {
        const auto path = TakeQuoted(line);
        if (!path || line != u"]")
            return false;
        section = &root.OpenSection(*path);
        return true;
    }
    const auto name = TakeQuoted(line);
    if (!name || !Take(line, u" = "))
        return false;
    auto value = ParseValue(line);
    if (value)
        section->SetValue(*name, std::move(*value));
    return value.has_value();
}

} // namespace

std::string FormatSettings(const SettingsSection& root)
{
    std::u16string text(FirstLine);
    text += u'\n';
    AppendSection(text, root, {});
    return EncodeUtf8(text.append(u"\n").append(LastLine).append(u"\n"));
}

SettingsSection ParseSettings(std::string_view bytes)
{
    SettingsSection root;
    SettingsSection* section = &root;
    int number = 0;
    bool isComplete = bytes.empty();
    while (!bytes.empty())
    {
        const std::string_view lineBytes = TakeLine(bytes);
        const std::u16string line = DecodeText(lineBytes);
        ++number;
        isComplete = line == LastLine || (isComplete && line.empty());
        const bool isFine =
            number == 1 ? line == FirstLine : isComplete || line.empty() || ParseLine(line, root, section);
        if (!isFine || !IsWellFormedUtf8(lineBytes))
            ThrowDamage(number);
    }
    if (!isComplete)
        ThrowDamage(number);
    return root;
}

} // namespace platform
