#include <rovan/verification/plugin/presentationfiles.h>

#include <rovan/verification/stack/vxRovanVerifierLibrary.h>

#include <platform/path.h>

#include <tests/support/TemporaryFolder.h>

#include <gtest/gtest.h>

#include <fstream>

TEST(PresentationFiles, AreThoseThatThereAre)
{
    const tests::TemporaryFolder folder;
    for (const char* const name : {"own.ini", "engine.txt", "VerifierEngine.ini"})
        std::ofstream(folder.Path() / name) << "x";
    const auto getPath = [&](const char* name) { return platform::FromSystemPath((folder.Path() / name).native()); };
    const struct
    {
        const char* iniFile;
        const char* engineSettings;
        const char* library;
        const char* names;
    } cases[] = {
        {"own.ini", "engine.txt", "", "own.ini<own.ini VerifierEngine.ini<engine.txt "},
        {"own.ini", "", "other.so", "own.ini<own.ini VerifierEngine.ini<VerifierEngine.ini "},
        {"own.ini", "", "", "own.ini<own.ini "},
        {"none.ini", "none.txt", "other.so", ""},
    };
    for (const auto& [iniFile, engineSettings, library, names] : cases)
    {
        rovan::CutStocks::Settings settings;
        settings.iniFile = getPath(iniFile);
        if (*engineSettings != '\0')
            settings.hostString = getPath(engineSettings);
        vxRovanVerifierLibrary::SetPath(*library != '\0' ? misc::vxstring(getPath(library)) : misc::vxstring());
        std::string found;
        for (const vxRovanDependence& file : rovan::FindPresentationFiles(settings))
        {
            EXPECT_FALSE(file.isTemporary) << "they are the user's";
            found += file.name.ToAscii() + "<" + misc::vxFileName(file.path, false).GetFileName().ToAscii() + " ";
        }
        EXPECT_EQ(found, names);
    }
    vxRovanVerifierLibrary::SetPath({});
}
