#pragma once

#include <engines/verifier/core/Stock.h>

#include <platform/helperthreads.h>

#include <exception>
#include <functional>
#include <utility>

namespace verifier
{

/// A stock that may still be cut on the side. Whoever works with it waits until that is done.
class BusyStock
{
public:
    BusyStock& operator=(std::unique_ptr<Stock> stock) noexcept
    {
        m_work.Wait();
        m_stock = std::move(stock);
        m_failure = nullptr;
        m_hasChanged = false;
        return *this;
    }

    [[nodiscard]] explicit operator bool() const noexcept { return m_stock != nullptr; }

    /// @throws what has gone wrong on the side, until another stock comes: this one may lack cuts
    [[nodiscard]] Stock& operator*() const
    {
        m_work.Wait();
        if (m_failure)
            std::rethrow_exception(m_failure);
        return *m_stock;
    }
    [[nodiscard]] Stock* operator->() const { return &**this; }

    /// For what can be done meanwhile: see Stock::ExecuteAside.
    [[nodiscard]] Stock& GetMeanwhile() const noexcept { return *m_stock; }

    [[nodiscard]] bool IsBusy() const noexcept { return m_work.IsUnderWay(); }

    void Wait() const noexcept { m_work.Wait(); }

    /// Waits for the cuts before. The new ones stay where they are until they are made.
    /// @param next comes after the cuts, unless these fail, and raises nothing. It belongs to the work on the side
    void ExecuteAside(std::span<const Cut> cuts, std::function<void()> next = {})
    {
        auto execute = [this, work = (*this)->ExecuteAside(cuts), doNext = std::move(next)]
        {
            try
            {
                m_hasChanged |= work();
                if (doNext)
                    doNext();
            }
            catch (...)
            {
                m_failure = std::current_exception();
            }
        };
        m_work.Start(std::move(execute)); // with all cuts
    }

    /// Waits, and tells whether cuts on the side have changed the stock since the last call.
    /// @throws as operator*
    [[nodiscard]] bool HasChangedAside()
    {
        static_cast<void>(**this);
        return std::exchange(m_hasChanged, false);
    }

private:
    std::unique_ptr<Stock> m_stock;
    std::exception_ptr m_failure;
    bool m_hasChanged = false;
    mutable platform::SideWork m_work; ///< goes first
};

}
