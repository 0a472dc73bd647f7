#include <tests/support/TemporaryFolder.h>

#include <misc/core/vxException.h>

#include <gmock/gmock.h>

#include <exception>
#include <iostream>
#include <string_view>

#include <link.h>
#include <stdlib.h>

namespace
{

/// GoogleTest knows only the standard exceptions; of ours it would say no more than that one was thrown.
class ExceptionPrinter : public testing::EmptyTestEventListener
{
    void OnTestPartResult(const testing::TestPartResult& result) override
    {
        const std::exception_ptr current = std::current_exception();
        if (!result.failed() || current == nullptr)
            return;
        try
        {
            std::rethrow_exception(current);
        }
        catch (const misc::vxException& exception)
        {
            std::cout << "It was " << testing::PrintToString(exception) << std::endl;
        }
        catch (...)
        {
        }
    }
};

} // namespace

#ifdef __SANITIZE_THREAD__
/// The software renderer and the libraries that write films destroy what their threads have just let go of, which the
/// sanitizer can't see from outside.
extern "C" __attribute__((visibility("default"))) const char* __tsan_default_suppressions()
{
    return "race:swrast_dri.so\n"
           "race:libgallium\n" // as it is called from Mesa 24.2 on
           "race:libavcodec.so\n"
           "race:libavutil.so\n"
           "race:libswscale.so\n";
}
#endif

#ifdef __SANITIZE_ADDRESS__
/// The C library never frees the path that it makes of LOCPATH, Mesa loses a few bytes with display lists, x264 with
/// films that it refuses, and Python leaves much behind when it ends.
extern "C" __attribute__((visibility("default"))) const char* __lsan_default_suppressions()
{
    return "leak:argz_add_sep\nleak:swrast_dri.so\nleak:libx264\nleak:python2.7";
}

/// Now and then the search for leaks itself crashes, while the threads of the software renderer end. So it is left out
/// where that was loaded, which means: by tests that make pictures.
extern "C" __attribute__((visibility("default"))) int __lsan_is_turned_off()
{
    const auto isRenderer = [](dl_phdr_info* library, std::size_t, void*)
    { return static_cast<int>(std::string_view(library->dlpi_name).find("_dri.so") != std::string_view::npos); };
    return dl_iterate_phdr(isRenderer, nullptr);
}
#endif

/// Each program gets a home folder of its own, so that tests that run side by side share no settings, and never touch
/// those of whoever runs them. And nobody is asked anything on his screen.
int main(int argc, char** argv)
{
    testing::InitGoogleMock(&argc, argv);
    testing::UnitTest::GetInstance()->listeners().Append(new ExceptionPrinter); // which GoogleTest will delete

    const tests::TemporaryFolder home;
    setenv("HOME", home.Path().c_str(), 1);
    for (const char* name : {"XDG_CONFIG_HOME", "XDG_DATA_HOME", "XDG_CACHE_HOME", "XDG_STATE_HOME", "DISPLAY"})
        unsetenv(name);
    return RUN_ALL_TESTS();
}
