#include <misc/settings/vxWinRegParamStorage.h>

#include <misc/core/vxmiscException.h>
#include <misc/settings/legacykeys.h>

#include <platform/settings.h>

#include <algorithm>
#include <cstring>
#include <functional>
#include <limits>
#include <optional>
#include <system_error>

namespace misc
{
namespace
{

using platform::SettingsSection;
using Bytes = std::vector<std::uint8_t>;
using Kind = vxParamStorageException::Kind;

constexpr char16_t LengthSuffix[] = u"wrps_string_length";

[[noreturn]] void Raise(Kind kind, const char16_t* failure, const vxstring& name, const std::error_code& error)
{
    throw vxParamStorageException(kind, failure + name + u" [" + vxstring(error.message()) + u"].");
}

Bytes AsBytes(const void* data, std::size_t size)
{
    const auto* const first = static_cast<const std::uint8_t*>(data);
    return Bytes(first, first + size);
}

/// All of the values, or none of them.
void WriteValues(const vxstring& path, const std::vector<SettingsSection::Value>& values, const char16_t* failure,
                 const vxstring& name)
{
    try
    {
        platform::ChangeSettings(
            [&](SettingsSection& root)
            {
                SettingsSection& section = root.OpenSection(path);
                for (const SettingsSection::Value& value : values)
                    section.SetValue(value.name, value.content);
            });
    }
    catch (const std::system_error& error)
    {
        Raise(Kind::Write, failure, name, error.code());
    }
}

void Delete(const vxstring& path, void (SettingsSection::*remove)(std::u16string_view), const vxstring& name)
{
    try
    {
        platform::ChangeSettings([&](SettingsSection& root) { (root.OpenSection(path).*remove)(name); });
    }
    catch (const std::system_error& error)
    {
        throw vxParamStorageException(Kind::Delete, error.code().message());
    }
}

std::shared_ptr<const SettingsSection> ReadSettings(const char16_t* failure, const vxstring& name)
{
    try
    {
        return platform::ReadSettings();
    }
    catch (const std::system_error& error)
    {
        Raise(Kind::Read, failure, name, error.code());
    }
}

/// Without bytes, the error tells why; it is 0 when the value has another type, or fewer bytes.
struct BinaryValue
{
    std::optional<Bytes> bytes;
    std::error_code error;
};

BinaryValue FindBinary(const SettingsSection& root, const vxstring& path, const vxstring& name,
                       std::optional<std::size_t> size = std::nullopt)
{
    const SettingsSection* const section = root.FindSection(path);
    const platform::SettingsValue* const value = section == nullptr ? nullptr : section->FindValue(name);
    if (value == nullptr)
        return {std::nullopt, std::make_error_code(std::errc::no_such_file_or_directory)};
    const Bytes* const bytes = std::get_if<Bytes>(value);
    if (bytes == nullptr || bytes->size() < size.value_or(0))
        return {};
    if (size && bytes->size() > *size)
        return {std::nullopt, std::make_error_code(std::errc::value_too_large)};
    return {*bytes, {}};
}

/// The value, or the exception with which it is missed; a string has a text of its own.
Bytes ReadBinaryValue(const vxstring& path, const char16_t* failure, const vxstring& name,
                      std::optional<std::size_t> size = std::nullopt)
{
    BinaryValue value = FindBinary(*ReadSettings(failure, name), path, name, size);
    if (value.error)
        Raise(Kind::Read, failure, name, value.error);
    if (!value.bytes)
        Raise(Kind::Read, u"Parameter type/length mismatch:", name, {});
    return std::move(*value.bytes);
}

/// Nothing when the section can't be reached.
template <class GetEntries, class GetName>
std::vector<vxParamStorage::Entry> ListNames(const vxstring& path, GetEntries getEntries, GetName getName)
{
    try
    {
        std::vector<vxParamStorage::Entry> names;
        const auto root = platform::ReadSettings();
        if (const SettingsSection* const section = root->FindSection(path))
            for (const auto& entry : std::invoke(getEntries, *section))
                names.emplace_back(std::invoke(getName, entry), vxstring());
        return names;
    }
    catch (const std::system_error&)
    {
        return {};
    }
}

} // namespace

vxWinRegParamStorage::vxWinRegParamStorage(const vxstring& companyName, const vxstring& applicationName,
                                           const vxstring& sectionName)
    : vxParamStorage(companyName, applicationName, sectionName)
{
    MigrateLegacyRegistryKeysOnce();
    Open();
}

void vxWinRegParamStorage::SetCompanyName(const vxstring& name)
{
    vxParamStorage::SetCompanyName(name);
    Open();
}

void vxWinRegParamStorage::SetApplicationName(const vxstring& name)
{
    vxParamStorage::SetApplicationName(name);
    Open();
}

void vxWinRegParamStorage::SetSectionName(const vxstring& name)
{
    vxParamStorage::SetSectionName(name);
    Open();
}

std::vector<vxParamStorage::Entry> vxWinRegParamStorage::GetSections() const
{
    return ListNames(GetPath(), &SettingsSection::GetSections, &SettingsSection::GetName);
}

std::vector<vxParamStorage::Entry> vxWinRegParamStorage::GetParameters() const
{
    return ListNames(GetPath(), &SettingsSection::GetValues, &SettingsSection::Value::name);
}

void vxWinRegParamStorage::DeleteSection(const vxstring& name)
{
    Delete(GetPath(), &SettingsSection::DeleteSection, name);
}

void vxWinRegParamStorage::DeleteParameter(const vxstring& name)
{
    Delete(GetPath(), &SettingsSection::DeleteValue, name);
}

std::uint32_t vxWinRegParamStorage::ReadBinary(const vxstring& name, std::unique_ptr<std::uint8_t[]>& data) const
{
    const Bytes bytes = ReadBinaryValue(GetPath(), u"Couldn't read binary parameter:", name);
    data = std::make_unique<std::uint8_t[]>(bytes.size());
    std::ranges::copy(bytes, data.get());
    return static_cast<std::uint32_t>(bytes.size());
}

void vxWinRegParamStorage::WriteBinary(const vxstring& name, const void* data, std::uint32_t size)
{
    Open();
    WriteValues(GetPath(), {{name.ToStdWString(), AsBytes(data, size)}}, u"Couldn't write binary parameter:", name);
}

void vxWinRegParamStorage::WriteBytes(const vxstring& name, std::span<const std::byte> bytes)
{
    Open();
    WriteValues(GetPath(),
                {{name.ToStdWString(), AsBytes(bytes.data(), bytes.size())}},
                u"Couldn't write registry value:",
                name);
}

void vxWinRegParamStorage::ReadBytes(const vxstring& name, std::span<std::byte> bytes) const
{
    Open();
    const Bytes value = ReadBinaryValue(GetPath(), u"Couldn't read registry value:", name, bytes.size());
    std::ranges::copy(std::as_bytes(std::span(value)), bytes.begin());
}

void vxWinRegParamStorage::WriteText(const vxstring& name, const vxstring& value)
{
    Open();
    if (value.size() > std::numeric_limits<std::uint32_t>::max())
        throw vxmiscException(codes::TextTooLong);
    const auto length = static_cast<std::uint32_t>(value.size());
    WriteValues(GetPath(),
                {{(name + LengthSuffix).ToStdWString(), AsBytes(&length, sizeof length)},
                 {name.ToStdWString(), AsBytes(value.c_str(), value.size() * sizeof(char16_t))}},
                u"Couldn't write string parameter:",
                name);
}

vxstring vxWinRegParamStorage::ReadText(const vxstring& name) const
{
    constexpr const char16_t* Failure = u"Couldn't read string parameter:";
    const auto root = ReadSettings(Failure, name);
    std::uint32_t length = 0;
    BinaryValue value = FindBinary(*root, GetPath(), name + LengthSuffix, sizeof length);
    if (value.bytes)
    {
        std::memcpy(&length, value.bytes->data(), sizeof length);
        value = FindBinary(*root, GetPath(), name, length * sizeof(char16_t));
    }
    if (!value.bytes)
        Raise(Kind::Read, Failure, name, value.error);
    std::u16string text(length, u'\0');
    std::ranges::copy(*value.bytes, reinterpret_cast<std::uint8_t*>(text.data()));
    return text.substr(0, text.find(u'\0'));
}

vxstring vxWinRegParamStorage::GetPath() const
{
    return u"Software\\" + GetCompanyName() + u"\\" + GetApplicationName() + u"\\" + GetSectionName();
}

void vxWinRegParamStorage::Open() const
{
    const vxstring path = GetPath();
    try
    {
        if (platform::ReadSettings()->FindSection(path) != nullptr)
            return;
    }
    catch (const std::system_error& error)
    {
        Raise(Kind::Open, u"Couldn't open registry for the key: HKEY_CURRENT_USER\\", path, error.code());
    }
    try
    {
        platform::ChangeSettings([&path](SettingsSection& root) { root.OpenSection(path); });
    }
    catch (const std::system_error&)
    {
        // A service may have no home that it could write to. It reads its defaults, and whoever writes is told.
    }
}

} // namespace misc
