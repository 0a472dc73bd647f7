/*
 * Gathers changes to an ini file and commits them together. Try turns a system error into a flag,
 * so a failed step doesn't stop the caller's work; Finish then commits, lets go of the change and
 * writes one log message, however many steps failed.
 */
#include <rovan/settings/IniFileUpdate.h>

#include <rovan/errors/vxFileAccessException.h>
#include <rovan/messages/applicationlog.h>

#include <misc/files/inifile.h>

#include <system_error>

IniFileUpdate::IniFileUpdate(const misc::vxstring& fileName) : m_fileName(fileName)
{
    // If this fails, m_change stays empty: Read then gives its default, and Write and Remove do
    // nothing.
    Try([&] { m_change.emplace(misc::GetIniFilePath(fileName)); });
}

template <class Work>
void IniFileUpdate::Try(const Work& work)
{
    try
    {
        // Exceptions of other types pass through to the caller.
        work();
    }
    catch (const std::system_error&)
    {
        m_hasFailed = true;
    }
}

misc::vxstring IniFileUpdate::Read(const misc::vxstring& section, const misc::vxstring& key,
                                   const misc::vxstring& defaultValue) const
{
    const auto value = m_change ? m_change->Find(section, key) : std::nullopt;
    return value ? misc::vxstring(*value) : defaultValue;
}

void IniFileUpdate::Write(const misc::vxstring& section, const misc::vxstring& key, const misc::vxstring& value)
{
    if (m_change)
        Try([&] { m_change->Set(section, key, value.View()); });
}

void IniFileUpdate::Remove(const misc::vxstring& section, const misc::vxstring& key)
{
    if (m_change)
        Try([&] { m_change->Set(section, key, std::nullopt); });
}

void IniFileUpdate::Finish()
{
    if (m_change)
        Try([&] { m_change->Commit(); });
    m_change.reset(); // others may write again, such as the log
    using exceptions::vxFileAccessException;
    // Comes last, so that a failed commit is reported, too.
    if (m_hasFailed)
        rovan::WriteToLog(vxFileAccessException(m_fileName, vxFileAccessException::Write).GetMessage());
}
