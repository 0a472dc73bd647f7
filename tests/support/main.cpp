#include <tests/support/TemporaryFolder.h>

#include <gmock/gmock.h>

#include <stdlib.h>

/// Each program gets a home folder of its own, so that tests that run side by side share no settings, and never touch
/// those of whoever runs them. And nobody is asked anything on his screen.
int main(int argc, char** argv)
{
    testing::InitGoogleMock(&argc, argv);

    const tests::TemporaryFolder home;
    setenv("HOME", home.Path().c_str(), 1);
    for (const char* name : {"XDG_CONFIG_HOME", "XDG_DATA_HOME", "XDG_CACHE_HOME", "XDG_STATE_HOME", "DISPLAY"})
        unsetenv(name);
    return RUN_ALL_TESTS();
}
