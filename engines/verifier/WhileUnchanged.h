#pragma once

#include <engines/verifier/core/Stock.h>

#include <optional>

namespace verifier
{

/// What has been found out about a stock. It holds until that changes.
template <class T>
class WhileUnchanged
{
public:
    /// @param update gets a std::optional<T> with what held before, and brings it up to date
    [[nodiscard]] T& Get(const Stock& stock, const auto& update)
    {
        if (!m_known || m_change != stock.GetChangeCount())
        {
            update(m_known);
            m_change = stock.GetChangeCount();
        }
        return *m_known;
    }

    /// It also holds for the stock as it is now.
    void Confirm(const Stock& stock) noexcept { m_change = stock.GetChangeCount(); }

    /// To be called before another stock comes.
    void Forget() noexcept { m_known.reset(); }

private:
    std::optional<T> m_known;
    std::uint32_t m_change = 0; ///< of the stock
};

}
