#pragma once

#include <exception>

namespace misc
{

/// Does several things that may fail, each whatever became of those before, and raises the first error in the end.
class Attempts
{
public:
    template <class Action>
    void Try(Action&& action)
    {
        try
        {
            action();
        }
        catch (...)
        {
            if (!m_failure)
                m_failure = std::current_exception();
        }
    }
    void Finish() const
    {
        if (m_failure)
            std::rethrow_exception(m_failure);
    }
    /// The first error, for who doesn't raise it; null when there was none.
    [[nodiscard]] const std::exception_ptr& GetFailure() const noexcept { return m_failure; }

private:
    std::exception_ptr m_failure;
};

} // namespace misc
