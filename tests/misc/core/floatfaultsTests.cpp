/*
 * Checks how fault codes become exceptions with their own classes and texts, and how a mask holds
 * floating-point traps off for a while. The second test changes the floating-point environment of
 * the running thread, so it has to take back the trap that it enables.
 */
#include <misc/core/floatfaults.h>

#include <gmock/gmock.h>

#include <cmath>

namespace
{

template <class Fault>
void ExpectFault(std::uint32_t code, const char* text)
{
    EXPECT_THAT([code] { misc::TranslateFloatFault(code); },
                testing::Throws<Fault>(testing::Property(&misc::float_exception::what, testing::StrEq(text))));
}

double DivideByZero()
{
    // Volatile keeps the division until run time, where it sets the fault flag or traps.
    volatile double zero = 0;
    return 1 / zero;
}

TEST(floatfaults, HaveAClassEach)
{
    // Seven consecutive codes have a class of their own; the next one, 0xC0000094, falls to
    // fe_unknown.
    ExpectFault<misc::fe_denormal_operand>(0xC000008D, "Denormal operand");
    ExpectFault<misc::fe_divide_by_zero>(0xC000008E, "Division by zero");
    ExpectFault<misc::fe_inexact_result>(0xC000008F, "Inexact result");
    ExpectFault<misc::fe_invalid_operation>(0xC0000090, "Invalid operation");
    ExpectFault<misc::fe_overflow>(0xC0000091, "Numeric overflow");
    ExpectFault<misc::fe_stack_check>(0xC0000092, "Floating point stack exception");
    ExpectFault<misc::fe_underflow>(0xC0000093, "Numeric underflow");
    ExpectFault<misc::fe_unknown>(0xC0000094, "Floating point Unknown exception");
}

TEST(floatfaults, KeepTheHostsTrapsAwayAndGiveThemBack)
{
    DivideByZero(); // a fault from before that nobody has forgotten
    feenableexcept(FE_DIVBYZERO);
    {
        const misc::vxScopedFPExceptionMask mask;
        EXPECT_EQ(fegetexcept(), 0);
        EXPECT_TRUE(std::isinf(DivideByZero()));
    }
    EXPECT_EQ(fegetexcept(), FE_DIVBYZERO);
    // The trap is the test's own; left enabled, it could end the last division below with a signal
    // instead of infinity.
    fedisableexcept(FE_DIVBYZERO);
    EXPECT_EQ(std::fetestexcept(FE_DIVBYZERO), 0) << "no fault may outlive the mask";

    misc::EnableFloatExceptions(30);
    EXPECT_TRUE(std::isinf(DivideByZero()));
}

} // namespace
