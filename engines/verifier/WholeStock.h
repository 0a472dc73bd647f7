#pragma once

#include <engines/verifier/core/Stock.h>

#include <memory>

namespace verifier
{

/// A stock that is only seen and changed as a whole, though some of its cuts may wait.
class WholeStock
{
public:
    WholeStock& operator=(std::unique_ptr<Stock> stock) noexcept
    {
        m_stock = std::move(stock);
        return *this;
    }

    [[nodiscard]] explicit operator bool() const noexcept { return m_stock != nullptr; }

    /// Makes the cuts that wait. That may take a good part of a second, and raises std::bad_alloc when memory is short.
    [[nodiscard]] Stock& Finish()
    {
        m_stock->Finish();
        return *m_stock;
    }

    /// For cuts, and for what has nothing to do with its shape.
    [[nodiscard]] Stock& GetUnfinished() const noexcept { return *m_stock; }

private:
    std::unique_ptr<Stock> m_stock;
};

}
