/*
 * Reads and writes typed settings as text in ini files. Whole numbers, and the bool built on them,
 * are read by ReadIniInt; the other types start from ReadIniString and convert its text. The typed
 * writes turn their value into text and end in Write, where a failure of the system becomes false.
 * Each access passes the file name through GetIniFilePath, and nothing is kept between calls.
 */
#include <misc/files/inifile.h>

#include <misc/core/numbertext.h>
#include <misc/core/vxTokenizer.h>
#include <misc/files/namesetting.h>

#include <platform/IniFile.h>
#include <platform/file.h>

#include <algorithm>
#include <optional>
#include <system_error>

namespace misc
{
namespace
{

constexpr unsigned int LongestNumber = 100;
constexpr unsigned int LongestFlagList = 255;

// A value of std::nullopt removes the key, while an empty text is written as a value.
bool Write(const vxstring& section, const vxstring& key, std::optional<std::u16string_view> value,
           const vxstring& fileName)
{
    try
    {
        platform::WriteIniValue(GetIniFilePath(fileName), section, key, value);
        return true;
    }
    catch (const std::system_error&)
    {
        return false;
    }
}

template <class T>
T ReadNumber(const vxstring& section, const vxstring& key, T defaultValue, const vxstring& fileName)
{
    // The empty default makes a missing key look like an empty value, and both end in
    // defaultValue. At most 99 characters are read.
    const vxstring text = ReadIniString(section, key, vxstring(), fileName, LongestNumber);
    // FromString overwrites the parameter, which is this function's own copy.
    if (!text.empty())
        NameSettingOnFailure(section, key, fileName, [&] { FromString(text, defaultValue); });
    return defaultValue;
}

} // namespace

vxstring GetIniFilePath(const vxstring& fileName)
{
    if (fileName.View().find_first_of(u"\\/") != vxstring::npos)
        return fileName;
    try
    {
        return platform::GetCurrentFolder() + fileName.ToStdWString();
    }
    catch (const std::system_error&)
    {
        return fileName; // somebody has removed the current folder
    }
}

bool ReadIniBool(const vxstring& section, const vxstring& key, bool defaultValue, const vxstring& fileName)
{
    // The default passes the same comparison as 1 or 0. The value "1x" is true; "10" and "true"
    // are false, whatever the default.
    return ReadIniInt(section, key, defaultValue ? 1 : 0, fileName) == 1;
}

/// An optional minus and the digits behind it; more than 32 bits wrap around.
unsigned int ParseIniInt(const vxstring& value)
{
    const bool negative = value.View().starts_with(u'-');
    std::uint32_t number = 0;
    // Stops at the first character that is no digit: "12 px" gives 12, "+5" gives 0, and "-5"
    // gives 4294967291.
    for (const char16_t unit : value.View().substr(negative ? 1 : 0))
    {
        if (unit < u'0' || unit > u'9')
            break;
        // Unsigned arithmetic wraps in a defined way, so 4294967297 becomes 1.
        number = number * 10 + (unit - u'0');
    }
    return negative ? 0 - number : number;
}

unsigned int ReadIniInt(const vxstring& section, const vxstring& key, unsigned int defaultValue,
                        const vxstring& fileName)
{
    const auto value = platform::ReadIniValue(GetIniFilePath(fileName), section, key);
    return value ? ParseIniInt(*value) : defaultValue;
}

vxstring ReadIniString(const vxstring& section, const vxstring& key, const vxstring& defaultValue,
                       const vxstring& fileName, unsigned int length)
{
    auto text = platform::ReadIniValue(GetIniFilePath(fileName), section, key).value_or(defaultValue.ToStdWString());
    // A length of 100 leaves at most 99 characters. A length of 0 counts as 1, since 0 - 1 would
    // wrap to a huge limit. The minimum keeps a shorter text from being filled up with zero
    // characters.
    text.resize(std::min<std::size_t>(text.size(), std::max(length, 1u) - 1));
    return text;
}

double ReadIniDouble(const vxstring& section, const vxstring& key, double defaultValue, const vxstring& fileName)
{
    return ReadNumber(section, key, defaultValue, fileName);
}

float ReadIniFloat(const vxstring& section, const vxstring& key, float defaultValue, const vxstring& fileName)
{
    return ReadNumber(section, key, defaultValue, fileName);
}

unsigned int ReadIniFlags(const vxstring& section, const vxstring& key, const unsigned int& defaultMask,
                          const unsigned int& fullMask, const vxstring& fileName)
{
    const vxstring text = ReadIniString(section, key, vxstring(), fileName, LongestFlagList);
    if (text.empty())
        return defaultMask;
    if (text.size() == 1)
        return text[0] == u'1' ? fullMask : 0;

    vxTokenizer list(u",;", u"\"", true);
    list.Tokenize(text);
    // Numbers and states alternate in the list. With a default of 6 and a full mask of 7,
    // "1,1;3,0" gives 6 | 1 = 7 and then 7 & ~4 = 3.
    unsigned int flags = defaultMask;
    // A last number without a state is ignored.
    for (std::size_t index = 0; index + 1 < list.GetTokenCount(); index += 2)
    {
        unsigned int number = 0;
        FromString(list.GetToken(index), number);
        // Numbers outside 1 to 32 give 0, which changes no flag below; 33 would otherwise shift by
        // the whole width, which is undefined.
        const unsigned int bit = number >= 1 && number <= 32 ? 1u << (number - 1) : 0;
        if (bit <= fullMask)
            flags = list.GetToken(index + 1) == u"1" ? flags | bit : flags & ~bit;
    }
    return flags;
}

bool WriteIniString(const vxstring& section, const vxstring& key, const vxstring& value, const vxstring& fileName)
{
    return Write(section, key, value.View(), fileName);
}

bool WriteIniBool(const vxstring& section, const vxstring& key, bool value, const vxstring& fileName)
{
    return WriteIniInt(section, key, value ? 1 : 0, fileName);
}

bool WriteIniInt(const vxstring& section, const vxstring& key, unsigned int value, const vxstring& fileName)
{
    // The number is written signed: 4294967295 goes out as -1, which ParseIniInt turns back into
    // 4294967295.
    return WriteIniString(section, key, ToString(static_cast<int>(value)), fileName);
}

bool WriteIniDouble(const vxstring& section, const vxstring& key, double value, const vxstring& fileName)
{
    return WriteIniString(section, key, ToString(value, 0), fileName);
}

bool WriteIniFloat(const vxstring& section, const vxstring& key, float value, const vxstring& fileName)
{
    return WriteIniString(section, key, ToString(value, 0), fileName);
}

bool DeleteIniKey(const vxstring& section, const vxstring& key, const vxstring& fileName)
{
    return Write(section, key, std::nullopt, fileName);
}

} // namespace misc
