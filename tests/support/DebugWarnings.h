/*
 * Switches debug warnings on while an action runs, and returns everything written to stderr
 * meanwhile.
 */
#pragma once

#include <misc/messages/debugwarning.h>

#include <gtest/gtest.h>

#include <string>

namespace tests
{

/// What the action tells developers.
template <class Action>
[[nodiscard]] std::string GetDebugWarnings(Action&& action)
{
    misc::ShowDebugWarnings(true);
    testing::internal::CaptureStderr();
    action();
    // Leaves them off, whatever the setting was before.
    misc::ShowDebugWarnings(false);
    return testing::internal::GetCapturedStderr();
}

} // namespace tests
