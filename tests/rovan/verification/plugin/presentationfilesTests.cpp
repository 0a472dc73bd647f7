/*
 * Sets up settings files in a temporary folder and checks which files a presentation would take
 * along. Each case gives the user's file, the engine's settings and the library's path, and the
 * answer of MakePresentationFiles is written as one string to compare. A temporary file appears
 * there with its contents, another one with the name of its source.
 */
#include <rovan/verification/plugin/presentationfiles.h>

#include <rovan/verification/stack/vxRovanVerifierLibrary.h>

#include <platform/path.h>

#include <tests/rovan/shell/Simulation.h>
#include <tests/support/TemporaryFolder.h>

#include <gtest/gtest.h>

#include <fstream>

/// The settings of the user's file go along in a copy, where those of the stocks are added.
TEST(PresentationFiles, AreThoseThatThereAre)
{
    tests::Simulation simulation("mill3");
    const tests::TemporaryFolder folder;
    for (const char* const name : {"own.ini", "engine.txt", "VerifierEngine.ini"})
        std::ofstream(folder.Path() / name) << "x";
    const auto getPath = [&](const char* name) { return platform::FromSystemPath((folder.Path() / name).native()); };
    const struct
    {
        // An empty string leaves the setting alone or clears the library's path. In the last case
        // none.txt is missing, and the VerifierEngine.ini beside other.so isn't taken in its
        // place.
        const char* iniFile;
        const char* engineSettings;
        const char* library;
        const char* names;
    } cases[] = {
        {"own.ini", "engine.txt", "", "own.ini<x VerifierEngine.ini<engine.txt "},
        {"own.ini", "", "other.so", "own.ini<x VerifierEngine.ini<VerifierEngine.ini "},
        {"own.ini", "", "", "own.ini<x "},
        {"none.ini", "none.txt", "other.so", "none.ini< "},
    };
    for (const auto& [iniFile, engineSettings, library, names] : cases)
    {
        rovan::CutStocks stocks(simulation.shell);
        rovan::CutStocks::Settings& settings = stocks.GetSettings();
        settings.iniFile = getPath(iniFile);
        if (*engineSettings != '\0')
            settings.hostString = getPath(engineSettings);
        vxRovanVerifierLibrary::SetPath(*library != '\0' ? misc::vxstring(getPath(library)) : misc::vxstring());
        std::string found;
        for (const vxRovanDependence& file : rovan::MakePresentationFiles(stocks))
        {
            const std::string path = platform::ToSystemPath(file.path);
            found += file.name.ToAscii() + "<" +
                     (file.isTemporary ? tests::ReadBytes(path) : std::filesystem::path(path).filename().string()) +
                     " ";
            // Temporary files are left to the caller, so they go once they are read.
            if (file.isTemporary)
                std::filesystem::remove(path);
        }
        EXPECT_EQ(found, names);
    }
    // The path is static and would otherwise reach later tests of this process.
    vxRovanVerifierLibrary::SetPath({});
}
