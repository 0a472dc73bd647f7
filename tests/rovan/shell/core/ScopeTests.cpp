/*
 * Checks that a scope guard tells its end action whether an exception is leaving that very scope.
 * The lambdas write the answer to a shared optional, empty until an action has run.
 */
#include <rovan/shell/core/Scope.h>

#include <gtest/gtest.h>

#include <optional>
#include <stdexcept>

namespace
{

using shell::Scope;

TEST(Scope, KnowsWhetherAnExceptionPasses)
{
    std::optional<bool> isFailing;
    const auto failing = [&](bool passes)
    {
        isFailing = passes;
        throw std::logic_error("from the end");
    };
    EXPECT_THROW(Scope scope(failing), std::logic_error);
    EXPECT_EQ(isFailing, false);

    const auto fail = [&]
    {
        const Scope scope(failing);
        throw std::runtime_error("on the way");
    };
    EXPECT_THROW(fail(), std::runtime_error); // what the end raises is lost
    EXPECT_EQ(isFailing, true);

    // Within the clean-up after an exception, an ordinary end is one.
    struct CleanUp
    {
        ~CleanUp()
        {
            // The temporary dies at the semicolon, while the runtime_error still unwinds. That
            // error is older than the guard, so false is expected.
            Scope([&](bool passes) { isFailing = passes; });
        }
        std::optional<bool>& isFailing;
    };
    try
    {
        const CleanUp cleanUp{isFailing};
        throw std::runtime_error("");
    }
    catch (const std::runtime_error&)
    {
        EXPECT_EQ(isFailing, false);
    }
}

} // namespace
