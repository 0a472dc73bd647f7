#include <rovan/settings/IniSection.h>

#include <rovan/errors/vxFileAccessException.h>
#include <rovan/messages/applicationlog.h>

#include <misc/files/inifile.h>

namespace
{

constexpr unsigned int TextBuffer = 255;

}

misc::vxstring IniSection::Read(const misc::vxstring& key, const misc::vxstring& defaultValue, Lookup lookup) const
{
    const misc::vxstring other = lookup == Lookup::OwnOnly
                                     ? defaultValue
                                     : misc::ReadIniString(u"defaults", key, defaultValue, m_fileName, TextBuffer);
    return misc::ReadIniString(m_name, key, other, m_fileName, TextBuffer);
}

void IniSection::Write(const misc::vxstring& key, const misc::vxstring& value)
{
    m_hasFailed |= !misc::WriteIniString(m_name, key, value, m_fileName);
}

void IniSection::WriteUnlessRead(const misc::vxstring& key, const misc::vxstring& value,
                                 const misc::vxstring& defaultValue, Lookup lookup)
{
    if (Read(key, defaultValue, lookup) != value)
        Write(key, value);
}

void IniSection::Remove(const misc::vxstring& key)
{
    m_hasFailed |= !misc::DeleteIniKey(m_name, key, m_fileName);
}

void IniSection::LogFailure() const
{
    using exceptions::vxFileAccessException;
    if (m_hasFailed)
        rovan::WriteToLog(vxFileAccessException(m_fileName, vxFileAccessException::Write).GetMessage());
}
