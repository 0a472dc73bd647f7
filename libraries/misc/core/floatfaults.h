#pragma once

#include <platform/export.h>

#include <cfenv>
#include <cstdint>
#include <exception>

/// Faults of floating-point arithmetic as exceptions, and the state of the calling thread's floating-point unit.
///
/// On this system a fault never interrupts the program: it gives an infinity or no number and goes on. Graphics drivers
/// cause such faults in their ordinary work, and an exception cannot leave a signal handler safely. So nothing here
/// sets a trap; a host may have set some, and they are kept out of the component's way and given back.
namespace misc
{

/// What all faults of floating-point arithmetic have in common; each kind below has its own text.
class ROVAN_API float_exception : public std::exception
{
public:
    /// The text is not copied: it must be a literal.
    explicit float_exception(const char* text) noexcept : m_text(text) {}
    [[nodiscard]] const char* what() const noexcept override { return m_text; }

private:
    const char* m_text;
};

struct ROVAN_API fe_denormal_operand final : float_exception
{
    fe_denormal_operand() noexcept : float_exception("Denormal operand") {}
};

struct ROVAN_API fe_divide_by_zero final : float_exception
{
    fe_divide_by_zero() noexcept : float_exception("Division by zero") {}
};

struct ROVAN_API fe_inexact_result final : float_exception
{
    fe_inexact_result() noexcept : float_exception("Inexact result") {}
};

struct ROVAN_API fe_invalid_operation final : float_exception
{
    fe_invalid_operation() noexcept : float_exception("Invalid operation") {}
};

struct ROVAN_API fe_overflow final : float_exception
{
    fe_overflow() noexcept : float_exception("Numeric overflow") {}
};

struct ROVAN_API fe_stack_check final : float_exception
{
    fe_stack_check() noexcept : float_exception("Floating point stack exception") {}
};

struct ROVAN_API fe_underflow final : float_exception
{
    fe_underflow() noexcept : float_exception("Numeric underflow") {}
};

struct ROVAN_API fe_unknown final : float_exception
{
    fe_unknown() noexcept : float_exception("Floating point Unknown exception") {}
};

/// Raises the exception that belongs to a fault code, 0xC000008D to 0xC0000093; any other code gives fe_unknown.
[[noreturn]] ROVAN_API void TranslateFloatFault(std::uint32_t faultCode);

/// Forgets the faults that are pending. It sets no trap for the given ones, see above.
ROVAN_API void EnableFloatExceptions(std::uint32_t exceptions) noexcept;

/// Takes away all traps and forgets the faults that are pending.
/// @returns what held before, for RestoreFloatExceptionMask; vxScopedFPExceptionMask does both
[[nodiscard]] ROVAN_API std::fenv_t MaskFloatExceptions() noexcept;

/// Gives the traps back; no fault is pending afterwards, neither a new one nor one from before the mask.
ROVAN_API void RestoreFloatExceptionMask(const std::fenv_t& saved) noexcept;

/// Keeps the host's floating-point traps away from this thread as long as the object lives.
class vxScopedFPExceptionMask
{
public:
    [[nodiscard]] vxScopedFPExceptionMask() noexcept : m_saved(MaskFloatExceptions()) {}
    ~vxScopedFPExceptionMask() { RestoreFloatExceptionMask(m_saved); }

    vxScopedFPExceptionMask(const vxScopedFPExceptionMask&) = delete;
    vxScopedFPExceptionMask& operator=(const vxScopedFPExceptionMask&) = delete;

private:
    const std::fenv_t m_saved;
};

} // namespace misc
