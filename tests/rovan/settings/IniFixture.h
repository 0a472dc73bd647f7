/*
 * Gives each test a temporary folder of its own and helpers that write x.ini there, read it into a
 * record or look up a single key.
 */
#pragma once

#include <rovan/settings/vxRovanIniParams.h>

#include <misc/files/inifile.h>

#include <platform/path.h>

#include <tests/support/Files.h>
#include <tests/support/TemporaryFolder.h>

#include <gtest/gtest.h>

namespace tests
{

/// A folder with an ini file. The section in use is "startup".
class IniFixture : public testing::Test
{
protected:
    // The params type is static state, so a test that sets it would otherwise change the tests
    // after it.
    ~IniFixture() override { vxRovanIniParams::SetParamsType(vxRovanIniParams::DefaultSet); }

    [[nodiscard]] misc::vxstring GetPath(const char* name = "x.ini") const
    {
        return platform::FromSystemPath((m_folder.Path() / name).native());
    }

    void Hold(std::string_view content) const { WriteBytes(m_folder.Path() / "x.ini", content); }
    [[nodiscard]] std::string GetContent() const { return ReadBytes(m_folder.Path() / "x.ini"); }

    [[nodiscard]] vxRovanIniParams Read() const { return {GetPath(), vxRovanIniParams::CurrentSet}; }
    // Replaces the whole file first, so nothing of an earlier content is left.
    vxRovanIniParams Read(std::string_view content) const
    {
        Hold(content);
        return Read();
    }

    [[nodiscard]] misc::vxstring Find(const misc::vxstring& key, const misc::vxstring& section = u"startup") const
    {
        return misc::ReadIniString(section, key, u"(missing)", GetPath(), 255);
    }

    const TemporaryFolder m_folder;
};

} // namespace tests
