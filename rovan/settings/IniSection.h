#pragma once

#include <misc/core/vxstring.h>

/// A section of an ini file with "defaults" behind it: what the section lacks is looked up there.
class IniSection
{
public:
    enum class Lookup
    {
        WithDefaults,
        OwnOnly
    };

    IniSection(const misc::vxstring& fileName, const misc::vxstring& name) : m_fileName(fileName), m_name(name) {}

    /// At most 254 characters.
    [[nodiscard]] misc::vxstring Read(const misc::vxstring& key, const misc::vxstring& defaultValue,
                                      Lookup lookup = Lookup::WithDefaults) const;

    void Write(const misc::vxstring& key, const misc::vxstring& value);

    /// Writes only where Read would give another value.
    void WriteUnlessRead(const misc::vxstring& key, const misc::vxstring& value, const misc::vxstring& defaultValue,
                         Lookup lookup = Lookup::WithDefaults);
    void Remove(const misc::vxstring& key);

    /// Tells the log when something could not be written.
    void LogFailure() const;

private:
    misc::vxstring m_fileName;
    misc::vxstring m_name;
    bool m_hasFailed = false;
};
