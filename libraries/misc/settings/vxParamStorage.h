#pragma once

#include <misc/settings/vxParamStorageException.h>

#include <array>
#include <bit>
#include <concepts>
#include <cstddef>
#include <memory>
#include <span>
#include <utility>
#include <vector>

namespace misc
{

/// Settings that outlive a run: named parameters of fixed types, in a section of an application of a company.
///
/// A parameter is read with the type with which it was written. Reading it without a default, and all else that fails,
/// throws vxParamStorageException; reading with a default gives the default whatever is wrong with the parameter.
/// One object belongs to one thread at a time.
class ROVAN_API vxParamStorage
{
public:
    /// A name, and a text that is empty.
    using Entry = std::pair<vxstring, vxstring>;

    vxParamStorage(const vxstring& companyName, const vxstring& applicationName, const vxstring& sectionName);
    vxParamStorage(const vxParamStorage&) = delete;
    vxParamStorage& operator=(const vxParamStorage&) = delete;
    virtual ~vxParamStorage();

    virtual void SetCompanyName(const vxstring& name) { m_companyName = name; }
    [[nodiscard]] const vxstring& GetCompanyName() const noexcept { return m_companyName; }
    virtual void SetApplicationName(const vxstring& name) { m_applicationName = name; }
    [[nodiscard]] const vxstring& GetApplicationName() const noexcept { return m_applicationName; }
    virtual void SetSectionName(const vxstring& name) { m_sectionName = name; }
    [[nodiscard]] const vxstring& GetSectionName() const noexcept { return m_sectionName; }

    // clang-format off
    void WriteBool(const vxstring& name, bool value) { Write(name, value); }
    bool ReadBool(const vxstring& name) const { return Read<bool>(name); }
    bool ReadBool(const vxstring& name, bool otherwise) const { return ReadOr(name, otherwise); }

    void WriteFloat(const vxstring& name, float value) { Write(name, value); }
    float ReadFloat(const vxstring& name) const { return Read<float>(name); }
    float ReadFloat(const vxstring& name, float otherwise) const { return ReadOr(name, otherwise); }

    void WriteDouble(const vxstring& name, double value) { Write(name, value); }
    double ReadDouble(const vxstring& name) const { return Read<double>(name); }
    double ReadDouble(const vxstring& name, double otherwise) const { return ReadOr(name, otherwise); }

    /// @throws vxmiscException TextTooLong for a text of more than 4294967295 characters
    void WriteString(const vxstring& name, const vxstring& value) { WriteText(name, value); }
    /// Up to the first zero character.
    vxstring ReadString(const vxstring& name) const { return Read<vxstring>(name); }
    vxstring ReadString(const vxstring& name, const vxstring& otherwise) const { return ReadOr(name, otherwise); }

    void WriteInt(const vxstring& name, int value) { Write(name, value); }
    int ReadInt(const vxstring& name) const { return Read<int>(name); }
    int ReadInt(const vxstring& name, int otherwise) const { return ReadOr(name, otherwise); }

    void WriteUInt(const vxstring& name, unsigned int value) { Write(name, value); }
    unsigned int ReadUInt(const vxstring& name) const { return Read<unsigned int>(name); }
    unsigned int ReadUInt(const vxstring& name, unsigned int otherwise) const { return ReadOr(name, otherwise); }

    void WriteInt64(const vxstring& name, std::int64_t value) { Write(name, value); }
    std::int64_t ReadInt64(const vxstring& name) const { return Read<std::int64_t>(name); }
    std::int64_t ReadInt64(const vxstring& name, std::int64_t otherwise) const { return ReadOr(name, otherwise); }

    void WriteUInt64(const vxstring& name, std::uint64_t value) { Write(name, value); }
    std::uint64_t ReadUInt64(const vxstring& name) const { return Read<std::uint64_t>(name); }
    std::uint64_t ReadUInt64(const vxstring& name, std::uint64_t otherwise) const { return ReadOr(name, otherwise); }

    void WriteLong(const vxstring& name, std::int32_t value) { Write(name, value); }
    std::int32_t ReadLong(const vxstring& name) const { return Read<std::int32_t>(name); }
    std::int32_t ReadLong(const vxstring& name, std::int32_t otherwise) const { return ReadOr(name, otherwise); }

    void WriteULong(const vxstring& name, std::uint32_t value) { Write(name, value); }
    std::uint32_t ReadULong(const vxstring& name) const { return Read<std::uint32_t>(name); }
    std::uint32_t ReadULong(const vxstring& name, std::uint32_t otherwise) const { return ReadOr(name, otherwise); }

    void WriteShort(const vxstring& name, short value) { Write(name, value); }
    short ReadShort(const vxstring& name) const { return Read<short>(name); }
    short ReadShort(const vxstring& name, short otherwise) const { return ReadOr(name, otherwise); }

    void WriteUShort(const vxstring& name, unsigned short value) { Write(name, value); }
    unsigned short ReadUShort(const vxstring& name) const { return Read<unsigned short>(name); }
    unsigned short ReadUShort(const vxstring& name, unsigned short otherwise) const { return ReadOr(name, otherwise); }

    void WriteChar(const vxstring& name, char value) { Write(name, value); }
    char ReadChar(const vxstring& name) const { return Read<char>(name); }
    char ReadChar(const vxstring& name, char otherwise) const { return ReadOr(name, otherwise); }

    void WriteUChar(const vxstring& name, unsigned char value) { Write(name, value); }
    unsigned char ReadUChar(const vxstring& name) const { return Read<unsigned char>(name); }
    unsigned char ReadUChar(const vxstring& name, unsigned char otherwise) const { return ReadOr(name, otherwise); }
    // clang-format on

    /// The sections below this one and the parameters in it, in an order that stays.
    [[nodiscard]] virtual std::vector<Entry> GetSections() const = 0;
    [[nodiscard]] virtual std::vector<Entry> GetParameters() const = 0;

    /// The section must hold no other.
    virtual void DeleteSection(const vxstring& name) = 0;
    virtual void DeleteParameter(const vxstring& name) = 0;

    /// The size in bytes of what the data then point to.
    virtual std::uint32_t ReadBinary(const vxstring& name, std::unique_ptr<std::uint8_t[]>& data) const = 0;
    virtual void WriteBinary(const vxstring& name, const void* data, std::uint32_t size) = 0;

    [[nodiscard]] virtual bool QueryFlag() const = 0;

protected:
    /// The bytes of a parameter that always has that many.
    virtual void WriteBytes(const vxstring& name, std::span<const std::byte> bytes) = 0;
    virtual void ReadBytes(const vxstring& name, std::span<std::byte> bytes) const = 0;
    virtual void WriteText(const vxstring& name, const vxstring& value) = 0;
    [[nodiscard]] virtual vxstring ReadText(const vxstring& name) const = 0;

private:
    template <class T>
    void Write(const vxstring& name, T value)
    {
        WriteBytes(name, std::as_bytes(std::span(&value, 1)));
    }

    template <class T>
    T Read(const vxstring& name) const
    {
        if constexpr (std::same_as<T, vxstring>)
            return ReadText(name);
        else
        {
            std::array<std::byte, sizeof(T)> bytes{};
            ReadBytes(name, bytes);
            if constexpr (std::same_as<T, bool>)
                return bytes[0] != std::byte(0);
            else
                return std::bit_cast<T>(bytes);
        }
    }

    template <class T>
    T ReadOr(const vxstring& name, T otherwise) const
    {
        try
        {
            return Read<T>(name);
        }
        catch (const vxParamStorageException&)
        {
            return otherwise;
        }
    }

    vxstring m_companyName;
    vxstring m_applicationName;
    vxstring m_sectionName;
};

} // namespace misc
