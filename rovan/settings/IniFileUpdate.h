#pragma once

#include <misc/core/vxstring.h>

#include <platform/IniFile.h>

/// Writes settings into an ini file, all of them at once: `IniFileUpdate::Run(fileName, [](IniFileUpdate& file)
/// {...})`.
///
/// Nobody sees a file with some of them, and one replacement is much faster than a hundred.
class IniFileUpdate
{
public:
    /// What the work has written before it throws is kept. The log tells what could not be written.
    template <class Work>
    static void Run(const misc::vxstring& fileName, const Work& work)
    {
        IniFileUpdate file(fileName);
        try
        {
            work(file);
        }
        catch (...)
        {
            file.Finish();
            throw;
        }
        file.Finish();
    }

    [[nodiscard]] misc::vxstring Read(const misc::vxstring& section, const misc::vxstring& key,
                                      const misc::vxstring& defaultValue) const;
    void Write(const misc::vxstring& section, const misc::vxstring& key, const misc::vxstring& value);
    void Remove(const misc::vxstring& section, const misc::vxstring& key);

private:
    explicit IniFileUpdate(const misc::vxstring& fileName);

    template <class Work>
    void Try(const Work& work);
    void Finish();

    misc::vxstring m_fileName;
    std::optional<platform::IniFileChange> m_change; ///< nothing when the file can't be changed
    bool m_hasFailed = false;
};
