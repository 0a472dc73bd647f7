#include <misc/core/floatfaults.h>

namespace misc
{

void TranslateFloatFault(std::uint32_t faultCode)
{
    std::feclearexcept(FE_ALL_EXCEPT);
    switch (faultCode)
    {
    case 0xC000008D:
        throw fe_denormal_operand();
    case 0xC000008E:
        throw fe_divide_by_zero();
    case 0xC000008F:
        throw fe_inexact_result();
    case 0xC0000090:
        throw fe_invalid_operation();
    case 0xC0000091:
        throw fe_overflow();
    case 0xC0000092:
        throw fe_stack_check();
    case 0xC0000093:
        throw fe_underflow();
    default:
        throw fe_unknown();
    }
}

void EnableFloatExceptions(std::uint32_t /*exceptions*/) noexcept
{
    std::feclearexcept(FE_ALL_EXCEPT);
}

std::fenv_t MaskFloatExceptions() noexcept
{
    std::fenv_t saved;
    std::feholdexcept(&saved);
    return saved;
}

void RestoreFloatExceptionMask(const std::fenv_t& saved) noexcept
{
    std::fesetenv(&saved); // with the faults that were pending then
    std::feclearexcept(FE_ALL_EXCEPT);
}

} // namespace misc
