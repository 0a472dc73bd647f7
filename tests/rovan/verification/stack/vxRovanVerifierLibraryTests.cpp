/*
 * Asks a library given by its path for verifiers, and looks at the error or at the count of those
 * lent out. The path that SetPath takes stays in force for whoever creates a verifier next, so
 * both tests put the empty one back at their end.
 */
#include <rovan/errors/vxRovanException.h>
#include <rovan/verification/stack/vxRovanVerifierLibrary.h>

#include <platform/module.h>
#include <platform/process.h>

#include <tests/support/TemporaryFolder.h>

#include <gmock/gmock.h>

#include <cmath>
#include <dlfcn.h>
#include <fstream>

TEST(VerifierLibrary, TakesVerifiersOnlyFromLibrariesThatHaveThem)
{
    const tests::TemporaryFolder folder;
    const std::filesystem::path text = folder.Path() / "text.so";
    std::ofstream(text) << "no library";
    Dl_info other;
    // The cast picks one overload of cbrt, whose address then leads to the path of a library that
    // loads but lends no verifiers.
    ASSERT_NE(dladdr(reinterpret_cast<void*>(static_cast<double (*)(double)>(&std::cbrt)), &other), 0);

    const std::pair<std::string, std::string> cases[] = {
        {"", ""},
        {"c:\\somewhere\\vxVerifier.dll", ""},
        {text, "Verification: Could not load dll\n"},
        {"libm.so.6", "Verification: Could not load dll\n"},
        {other.dli_fname, "Verification: Could not retrieve verifier interface"}};
    for (const auto& [path, error] : cases)
    {
        vxRovanVerifierLibrary::SetPath(misc::vxstring(path));
        std::string found;
        try
        {
            EXPECT_TRUE(vxRovanVerifierLibrary::CreateVerifier());
        }
        catch (const exceptions::vxRovanException& exception)
        {
            found = exception.GetMessage().ToAscii();
        }
        // An empty error is the start of any text, so the next line has to tell success from an
        // unexpected failure.
        EXPECT_THAT(found, testing::StartsWith(error)) << path;
        EXPECT_EQ(found.empty(), error.empty()) << path;
    }
    vxRovanVerifierLibrary::SetPath({});
}

TEST(VerifierLibrary, GetsItsVerifiersBack)
{
    constexpr const char16_t* Library = u"test_verifier_library.so";
    auto* const countLent = reinterpret_cast<int (*)()>(
        platform::LoadFunction(platform::GetLibraryFolder() + Library, "CountLentVerifiers"));
    ASSERT_NE(countLent, nullptr);
    vxRovanVerifierLibrary::SetPath(Library);
    {
        const auto first = vxRovanVerifierLibrary::CreateVerifier();
        const auto second = vxRovanVerifierLibrary::CreateVerifier();
        EXPECT_EQ(countLent(), 2);
    }
    // Both holders ended with the block above, and that alone must have given their verifiers
    // back.
    EXPECT_EQ(countLent(), 0);
    vxRovanVerifierLibrary::SetPath({});
}
