#pragma once

#include <engines/verifier/core/Stock.h>

#include <platform/helperthreads.h>

#include <functional>
#include <utility>

namespace verifier
{

/// A stock at which somebody may still be looking on the side. Whoever works with it waits until that is done, and
/// finds it cut on all sides.
class BusyStock
{
public:
    BusyStock& operator=(std::unique_ptr<Stock> stock) noexcept
    {
        Wait();
        m_stock = std::move(stock);
        return *this;
    }

    [[nodiscard]] explicit operator bool() const noexcept { return m_stock != nullptr; }

    [[nodiscard]] Stock& operator*() const
    {
        Wait();
        m_stock->Finish();
        return *m_stock;
    }
    [[nodiscard]] Stock* operator->() const { return &**this; }

    /// For cuts and whatever else can be done meanwhile.
    [[nodiscard]] Stock& GetMeanwhile() const noexcept { return *m_stock; }

    void Wait() const noexcept { m_look.Wait(); }

    /// Has something done with the stock as it is now, while it is cut further.
    /// @param look raises nothing
    void LookAside(std::function<void(const Stock& frozen)> look)
    {
        m_stock->Finish();
        std::shared_ptr<const Stock> frozen = m_stock->Freeze(std::max(m_stock->GetThreadCount() / 4, 1U));
        auto doLook = [stock = std::move(frozen), work = std::move(look)]() mutable
        {
            std::exchange(work, {})(*stock);
            stock.reset(); // so that the tiles needn't be copied any more
        };
        m_look.Start(std::move(doLook));
    }

private:
    std::unique_ptr<Stock> m_stock;
    mutable platform::SideWork m_look;
};

}
