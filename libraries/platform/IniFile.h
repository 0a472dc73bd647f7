#pragma once

#include <platform/FileLock.h>
#include <platform/TextFormat.h>

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>

namespace platform
{

/// The content of an ini file: `key = value` lines below `[section]` lines, which people edit, too.
///
/// Names are compared without regard to case, and the first of several counts. Blanks around a value, and one pair of
/// quotes around it, are no part of it. Lines that begin with ";", and all others that say nothing here, are kept.
/// No content is refused: what can't be understood holds no values.
class IniFile
{
public:
    explicit IniFile(std::string_view bytes);

    [[nodiscard]] std::optional<std::u16string_view> Find(std::u16string_view section, std::u16string_view key) const;

    struct Changed
    {
        std::string bytes;
        std::shared_ptr<const IniFile> file; ///< what these bytes say
    };

    /// The file after a change; without a value the key goes. All else stays as it was: order, comments, line ends, and
    /// the encoding unless it lacks a character of the new value. Then the file becomes UTF-16.
    /// @throws std::system_error invalid_argument for what would not read back, such as a line break in a value
    [[nodiscard]] Changed Change(std::u16string_view section, std::u16string_view key,
                                 std::optional<std::u16string_view> value) const;

private:
    TextFormat m_format;
    std::u16string m_text;
    std::unordered_map<std::u16string, std::u16string> m_values;
};

/// Nothing when the file, the section or the key is missing, or the file can't be read.
/// Sees every change that was complete before, by whichever process of this computer.
[[nodiscard]] std::optional<std::u16string> ReadIniValue(std::u16string_view path, std::u16string_view section,
                                                         std::u16string_view key);

/// Several changes of one file that readers see at once, when they are committed, or never. A missing file is created,
/// in UTF-16.
///
/// Writers in other threads and processes wait until this object goes; this thread must not write any other way into
/// the same folder meanwhile.
class IniFileChange
{
public:
    /// @throws std::system_error for a file that can't be read, or when somebody else doesn't finish with it
    explicit IniFileChange(std::u16string_view path);

    /// The value includes the changes so far.
    [[nodiscard]] std::optional<std::u16string_view> Find(std::u16string_view section, std::u16string_view key) const;

    /// Changes one key, or removes it when there is no value.
    /// @throws std::system_error for IniFile::Change's reason; the other changes still hold
    void Set(std::u16string_view section, std::u16string_view key, std::optional<std::u16string_view> value);

    /// Does nothing when the file says all that already.
    /// @throws std::system_error when the file stays as it was, because it can't be written
    void Commit() const;

private:
    std::u16string m_path;
    FileLock m_lock;
    std::shared_ptr<const IniFile> m_file; ///< null while it is missing
    std::optional<std::string> m_newBytes;
};

/// One such change. At every moment the file is whole.
/// @throws std::system_error when the file stays as it was, because it can't be written or for IniFile::Change's reason
void WriteIniValue(std::u16string_view path, std::u16string_view section, std::u16string_view key,
                   std::optional<std::u16string_view> value);

} // namespace platform
