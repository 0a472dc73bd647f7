/*
 * Splits a path into folder, name and extension and joins them again. Slashes become backslashes,
 * a folder that isn't empty ends in one, and the extension is kept without its dot. Every part
 * goes through NormalizePathPart, which also applies the choice of lower case.
 */
#include <misc/files/vxFileName.h>

#include <platform/text.h>

#include <algorithm>

namespace misc
{
namespace
{

constexpr std::size_t NoPosition = std::u16string_view::npos;

std::u16string_view WithoutFirstBackslash(std::u16string_view folder)
{
    return folder.starts_with(u'\\') ? folder.substr(1) : folder;
}

} // namespace

vxFileName::vxFileName(const vxstring& path, bool lowerCase) : m_lowerCase(lowerCase)
{
    Parse(path);
}

vxFileName& vxFileName::operator=(const vxstring& path)
{
    // Parse sets only the parts it finds, so a fresh object keeps the old name from surviving when
    // the new path is just a folder.
    return *this = vxFileName(path, m_lowerCase);
}

vxstring vxFileName::GetFileName() const
{
    return m_extension.empty() ? m_name : m_name + u"." + m_extension;
}

void vxFileName::SetExtension(const vxstring& extension)
{
    m_extension = NormalizePathPart(extension);
    // Accepts both ".txt" and "txt", but removes one dot at most.
    if (m_extension.View().starts_with(u'.'))
        m_extension.erase(0, 1);
}

void vxFileName::SetFileName(const vxstring& nameAndExtension)
{
    const std::u16string_view text = nameAndExtension;
    // The last dot counts: "a.tar.gz" gives "a.tar" and "gz".
    const std::size_t dot = text.rfind(u'.');
    m_name = NormalizePathPart(text.substr(0, dot));
    m_extension = dot == NoPosition ? vxstring() : NormalizePathPart(text.substr(dot + 1));
}

void vxFileName::AppendFolder(const vxstring& subFolder)
{
    // The present folder already ends in a backslash, so a leading one would double it.
    SetFolder(m_folder + vxstring(WithoutFirstBackslash(NormalizePathPart(subFolder))));
}

void vxFileName::PrependFolder(const vxstring& baseFolder)
{
    SetFolder(NormalizeFolderPath(baseFolder) + vxstring(WithoutFirstBackslash(m_folder)));
}

bool vxFileName::MakeFolderRelative(const vxstring& baseFolder)
{
    if (!m_folder.View().starts_with(NormalizeFolderPath(baseFolder)))
        return false;
    m_folder.erase(0, baseFolder.size());
    return true;
}

void vxFileName::Parse(std::u16string_view path)
{
    // "C:" has no slash and would otherwise be taken for a file name; it becomes the folder "C:\".
    const bool isDrive = path.size() == 2 && path[1] == u':';
    if (isDrive || path.ends_with(u'\\'))
    {
        m_folder = NormalizeFolderPath(path);
        return;
    }
    const std::size_t slash = path.find_last_of(u"\\/");
    if (slash == 0)
        m_folder = u"\\"; // the root, which has no name before its slash
    else if (slash != NoPosition)
        m_folder = NormalizeFolderPath(path.substr(0, slash));
    SetFileName(path.substr(slash + 1)); // 0 when there is no slash
}

vxstring vxFileName::NormalizePathPart(std::u16string_view text) const
{
    std::u16string part = m_lowerCase ? platform::ToLower(text) : std::u16string(text);
    std::replace(part.begin(), part.end(), u'/', u'\\');
    return part;
}

vxstring vxFileName::NormalizeFolderPath(std::u16string_view text) const
{
    vxstring folder = NormalizePathPart(text);
    // Empty stays empty, since a lone backslash would mean the root.
    if (!folder.empty() && !folder.View().ends_with(u'\\'))
        folder += u'\\';
    return folder;
}

} // namespace misc
