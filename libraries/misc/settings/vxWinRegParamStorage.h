#pragma once

#include <misc/settings/vxParamStorage.h>

namespace misc
{

/// Keeps the parameters in the settings of the user, in the section Software\company\application\section.
///
/// The constructor creates the section, and so does each change of a name. Where nothing can be stored, the section is
/// empty and only writing fails. What other storages and processes write there is seen at once. The first storage of a
/// process brings over what older installations stored (MigrateLegacyRegistryKeysOnce).
class ROVAN_API vxWinRegParamStorage final : public vxParamStorage
{
public:
    vxWinRegParamStorage(const vxstring& companyName, const vxstring& applicationName, const vxstring& sectionName);

    void SetCompanyName(const vxstring& name) override;
    void SetApplicationName(const vxstring& name) override;
    void SetSectionName(const vxstring& name) override;

    [[nodiscard]] std::vector<Entry> GetSections() const override;
    [[nodiscard]] std::vector<Entry> GetParameters() const override;
    void DeleteSection(const vxstring& name) override;
    void DeleteParameter(const vxstring& name) override;

    std::uint32_t ReadBinary(const vxstring& name, std::unique_ptr<std::uint8_t[]>& data) const override;
    void WriteBinary(const vxstring& name, const void* data, std::uint32_t size) override;

    [[nodiscard]] bool QueryFlag() const override { return false; }

private:
    void WriteBytes(const vxstring& name, std::span<const std::byte> bytes) override;
    void ReadBytes(const vxstring& name, std::span<std::byte> bytes) const override;
    void WriteText(const vxstring& name, const vxstring& value) override;
    [[nodiscard]] vxstring ReadText(const vxstring& name) const override;

    [[nodiscard]] vxstring GetPath() const;
    void Open() const;
};

} // namespace misc
