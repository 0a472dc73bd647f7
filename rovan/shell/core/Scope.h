#pragma once

#include <exception>
#include <utility>

namespace shell
{

/// What lasts until the end of a block, on every way out:
///
///     const Scope scope([&, before = std::exchange(flag, true)](bool) { flag = before; });
///
/// While an exception passes, the end must neither check, draw nor tell anybody: it is called with true then, and what
/// it raises is lost.
template <class End>
class [[nodiscard]] Scope
{
public:
    /// @param end takes whether an exception passes
    explicit Scope(End end) : m_end(std::move(end)) {}
    Scope(const Scope&) = delete;
    Scope& operator=(const Scope&) = delete;

    ~Scope() noexcept(false)
    {
        if (std::uncaught_exceptions() == m_exceptions)
        {
            m_end(false);
            return;
        }
        try
        {
            m_end(true);
        }
        catch (...)
        {
            // the exception that passes tells more
        }
    }

private:
    End m_end;
    int m_exceptions = std::uncaught_exceptions();
};

} // namespace shell
