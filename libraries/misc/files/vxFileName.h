#pragma once

#include <misc/core/vxstring.h>

namespace misc
{

/// A path in its three parts: C:\dir\ + file + txt.
///
/// Slashes of both kinds separate folders; the parts hold backslashes only. A folder that is not empty ends in one.
class ROVAN_API vxFileName
{
public:
    vxFileName() = default;

    /// @param lowerCase keeps all parts in lower case, now and whenever one is set
    vxFileName(const vxstring& path, bool lowerCase);
    vxFileName& operator=(const vxstring& path);

    [[nodiscard]] vxstring GetFullPath() const { return m_folder + GetFileName(); }
    [[nodiscard]] vxstring GetFullName() const { return GetFullPath(); }

    /// Name and extension, without the folder.
    [[nodiscard]] vxstring GetFileName() const;
    [[nodiscard]] const vxstring& GetFolder() const noexcept { return m_folder; }
    [[nodiscard]] const vxstring& GetName() const noexcept { return m_name; }
    [[nodiscard]] const vxstring& GetExtension() const noexcept { return m_extension; }

    void SetFolder(const vxstring& folder) { m_folder = NormalizeFolderPath(folder); }
    void SetName(const vxstring& name) { m_name = NormalizePathPart(name); }

    /// The extension may come with or without its dot.
    void SetExtension(const vxstring& extension);

    /// Name and extension in one; a text without a dot empties the extension.
    void SetFileName(const vxstring& nameAndExtension);

    void AppendFolder(const vxstring& subFolder);
    void PrependFolder(const vxstring& baseFolder);
    void AppendToName(const vxstring& text) { SetName(m_name + text); }
    void AppendToExtension(const vxstring& text) { m_extension = NormalizePathPart(m_extension + text); }

    /// Takes as many characters from the folder as the base has. So a base without its last backslash leaves one at
    /// the start of the folder. False when the folder does not lie below the base, and then nothing changes.
    bool MakeFolderRelative(const vxstring& baseFolder);

    /// Compares unit by unit, and the lower-case flags too.
    bool operator==(const vxFileName&) const = default;

private:
    void Parse(std::u16string_view path);
    [[nodiscard]] vxstring NormalizePathPart(std::u16string_view text) const;
    [[nodiscard]] vxstring NormalizeFolderPath(std::u16string_view text) const;

    vxstring m_folder;
    vxstring m_name;
    vxstring m_extension; ///< without its dot
    bool m_lowerCase = false;
};

} // namespace misc
