#pragma once

#include <rovan/settings/IniFileUpdate.h>

/// A section of an ini file with "defaults" behind it: what the section lacks is looked up there.
class IniSection
{
public:
    enum class Lookup
    {
        WithDefaults,
        OwnOnly
    };

    /// The section can only be read.
    IniSection(const misc::vxstring& fileName, const misc::vxstring& name) : m_fileName(fileName), m_name(name) {}

    /// Of a file that is being changed, which must live as long. Reading gives what has been written so far.
    IniSection(IniFileUpdate& file, const misc::vxstring& name) : m_update(&file), m_name(name) {}

    /// The text has at most 254 characters.
    [[nodiscard]] misc::vxstring Read(const misc::vxstring& key, const misc::vxstring& defaultValue,
                                      Lookup lookup = Lookup::WithDefaults) const;

    void Write(const misc::vxstring& key, const misc::vxstring& value);

    /// Writes only where Read would give another value.
    void WriteUnlessRead(const misc::vxstring& key, const misc::vxstring& value, const misc::vxstring& defaultValue,
                         Lookup lookup = Lookup::WithDefaults);
    void Remove(const misc::vxstring& key);

private:
    IniFileUpdate* m_update = nullptr;
    misc::vxstring m_fileName;
    misc::vxstring m_name;
};
