#pragma once

#include <engines/verifier/core/Stock.h>

#include <memory>

namespace verifier
{

/// A stock that everybody finds cut on all sides. Only cuts themselves may leave that until later.
class WholeStock
{
public:
    WholeStock& operator=(std::unique_ptr<Stock> stock) noexcept
    {
        m_stock = std::move(stock);
        return *this;
    }

    [[nodiscard]] explicit operator bool() const noexcept { return m_stock != nullptr; }

    [[nodiscard]] Stock& operator*() const
    {
        m_stock->Finish();
        return *m_stock;
    }
    [[nodiscard]] Stock* operator->() const { return &**this; }

    /// For cuts, and for what has nothing to do with its shape.
    [[nodiscard]] Stock& GetUnfinished() const noexcept { return *m_stock; }

private:
    std::unique_ptr<Stock> m_stock;
};

}
