/*
 * Reads and writes the keys of one section, through a running IniFileUpdate or, for reading alone,
 * straight from the file.
 */
#include <rovan/settings/IniSection.h>

#include <misc/files/inifile.h>

namespace
{

constexpr unsigned int TextBuffer = 255;

}

misc::vxstring IniSection::Read(const misc::vxstring& key, const misc::vxstring& defaultValue, Lookup lookup) const
{
    const auto read = [&](const misc::vxstring& section, const misc::vxstring& otherwise)
    {
        // Cut to 254 characters, the limit that Read keeps for either source.
        return m_update != nullptr ? m_update->Read(section, key, otherwise).Mid(0, TextBuffer - 1)
                                   : misc::ReadIniString(section, key, otherwise, m_fileName, TextBuffer);
    };
    // What "defaults" gives becomes the fallback for the section itself, so the section's own
    // value wins.
    return read(m_name, lookup == Lookup::OwnOnly ? defaultValue : read(u"defaults", defaultValue));
}

void IniSection::Write(const misc::vxstring& key, const misc::vxstring& value)
{
    m_update->Write(m_name, key, value);
}

void IniSection::Remove(const misc::vxstring& key)
{
    m_update->Remove(m_name, key);
}

void IniSection::WriteUnlessRead(const misc::vxstring& key, const misc::vxstring& value,
                                 const misc::vxstring& defaultValue, Lookup lookup)
{
    // With WithDefaults, a value that "defaults" already gives gets no key here.
    if (Read(key, defaultValue, lookup) != value)
        Write(key, value);
}
