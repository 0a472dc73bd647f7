#pragma once

#include <engines/verifier/core/Stock.h>

#include <platform/helperthreads.h>

#include <exception>
#include <functional>
#include <utility>

namespace verifier
{

/// A stock that may still be cut on the side, or looked at. Whoever works with it waits until that is done.
class BusyStock
{
public:
    BusyStock& operator=(std::unique_ptr<Stock> stock) noexcept
    {
        Wait();
        m_stock = std::move(stock);
        m_failure = nullptr;
        m_hasChanged = false;
        return *this;
    }

    [[nodiscard]] explicit operator bool() const noexcept { return m_stock != nullptr; }

    /// @throws what has gone wrong on the side, until another stock comes: this one may lack cuts
    [[nodiscard]] Stock& operator*() const
    {
        Wait();
        ThrowFailure();
        return *m_stock;
    }
    [[nodiscard]] Stock* operator->() const { return &**this; }

    /// For what can be done meanwhile: see Stock::ExecuteAside.
    [[nodiscard]] Stock& GetMeanwhile() const noexcept { return *m_stock; }

    /// Whether it is being cut.
    [[nodiscard]] bool IsBusy() const noexcept { return m_cuts.IsUnderWay(); }

    void Wait() const noexcept
    {
        m_cuts.Wait(); // which may have somebody look
        m_look.Wait();
    }

    /// Waits only for the cuts.
    /// @throws as operator*
    void FinishCuts() const
    {
        m_cuts.Wait();
        ThrowFailure();
    }

    /// Waits for the cuts before. The new ones stay where they are until they are made.
    /// @param pause see Stock::ExecuteAside. It belongs to the work on the side
    void ExecuteAside(std::span<const Cut> cuts, const Stock::Pause& pause)
    {
        FinishCuts();
        auto execute = [this, work = m_stock->ExecuteAside(cuts, pause)]
        {
            try
            {
                m_hasChanged |= work();
            }
            catch (...)
            {
                m_failure = std::current_exception();
            }
        };
        m_cuts.Start(std::move(execute)); // with all cuts
    }

    /// For such a pause: has something done with the stock as it is then, while it is cut further.
    /// @param look raises nothing
    void LookAside(std::uint32_t change, std::function<void(const Stock& frozen)> look)
    {
        std::shared_ptr<const Stock> frozen = m_stock->Freeze(change, std::max(m_stock->GetThreadCount() / 4, 1U));
        auto doLook = [stock = std::move(frozen), work = std::move(look)]() mutable
        {
            std::exchange(work, {})(*stock);
            stock.reset(); // so that the tiles needn't be copied any more
        };
        m_look.Start(std::move(doLook));
    }

    /// Waits, and tells whether cuts on the side have changed the stock since the last call.
    /// @throws as operator*
    [[nodiscard]] bool HasChangedAside()
    {
        static_cast<void>(**this);
        return std::exchange(m_hasChanged, false);
    }

private:
    void ThrowFailure() const
    {
        if (m_failure)
            std::rethrow_exception(m_failure);
    }

    std::unique_ptr<Stock> m_stock;
    std::exception_ptr m_failure;
    bool m_hasChanged = false;
    mutable platform::SideWork m_look; ///< only started by the cuts
    mutable platform::SideWork m_cuts; ///< goes first
};

}
