#pragma once

#include <gtest/gtest.h>

#include <cerrno>
#include <cstdio>
#include <system_error>
#include <utility>

#include <sys/wait.h>
#include <unistd.h>

/// For tests that give up rights, meet limits or end in the middle of something.
namespace tests
{

/// The system's number for what went wrong in the body, 0 when nothing did.
template <class Body>
int ErrorOf(Body&& body)
{
    try
    {
        std::forward<Body>(body)();
        return 0;
    }
    catch (const std::system_error& error)
    {
        return error.code().value();
    }
}

constexpr int ExpectationFailed = 255;

/// Runs the body in a copy of this process, which ends with it. Its expectations count when the caller waits for it.
template <class Body>
pid_t Fork(Body&& body)
{
    std::fflush(nullptr); // or the copy would print it again
    const pid_t child = fork();
    if (child < 0)
        throw std::system_error(errno, std::generic_category(), "fork");
    if (child > 0)
        return child;
    const int error = ErrorOf(std::forward<Body>(body));
    std::fflush(nullptr);
    _exit(testing::Test::HasFailure() ? ExpectationFailed : error);
}

/// @returns what ErrorOf told there, ExpectationFailed, or -1 when a signal ended it
inline int WaitFor(pid_t child)
{
    int status = 0;
    waitpid(child, &status, 0);
    return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
}

/// Runs the body as a user whom permissions bind, also when root runs the tests.
/// @returns as ErrorOf
template <class Body>
int ErrorOfOrdinaryUser(Body&& body)
{
    return WaitFor(Fork(
        [&body]
        {
            constexpr unsigned Nobody = 65534;
            const bool isRoot = geteuid() == 0;
            if (isRoot && (setgid(Nobody) != 0 || setuid(Nobody) != 0))
                throw std::system_error(errno, std::generic_category(), "setuid");
            std::forward<Body>(body)();
        }));
}
} // namespace tests
