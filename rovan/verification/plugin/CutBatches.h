#pragma once

#include <rovan/verification/plugin/CutStocks.h>

#include <functional>

namespace rovan
{

/// Cuts wait until many can be made at a time. This makes them, and tells what the tools have touched, each contact
/// with its move.
class CutBatches
{
public:
    /// Both live longer.
    CutBatches(VerifiedSimulation& simulation, CutStocks& stocks) : m_simulation(simulation), m_stocks(stocks) {}

    /// The programme is another one: finds out how many moves make a batch.
    void TakeProgramme();

    /// Another move of a stock waits.
    void Count() noexcept { ++m_count; }
    [[nodiscard]] bool IsFull() const noexcept { return m_count >= m_size; }

    /// Whether nobody would hear of anything if they were made now.
    [[nodiscard]] bool CanWait() const;

    /// Makes the cuts that wait. Handlers hear of contacts, and may do anything.
    /// @returns whether a stock has changed
    /// @throws what a stock raises, when the others are cut
    bool Execute();
    /// The same while the simulation goes on, where nobody will have to be told of anything.
    void ExecuteAside();
    /// Calls a function within which no handler hears of contacts, and tells them afterwards, up to this move.
    void TellAfter(std::uint32_t lastMove, const std::function<void()>& function);
    /// Has the next picture of the stocks made: see vxRovanVerifier::PreparePicture.
    vxRovanVerifier::Preparation PreparePicture();
    /// Within Execute, which can't be called again then: it does nothing.
    [[nodiscard]] bool IsExecuting() const noexcept { return m_isExecuting; }

private:
    struct Contact
    {
        opCollection::MovePlace place;
        double completion = 1; ///< of the move
        misc::vxstring tool;
        misc::vxstring stock;
        std::uint32_t parts = 0; ///< see CutRecord::Contact
    };
    using Contacts = std::vector<Contact>;

    [[nodiscard]] Contacts FindContacts(const vxRovanVerification& stock, std::vector<CutRecord> records) const;
    void Tell(const Contacts& contacts) const;

    VerifiedSimulation& m_simulation;
    CutStocks& m_stocks;
    std::uint32_t m_size = 50;
    std::uint32_t m_count = 0;
    bool m_isExecuting = false;
    std::uint32_t m_lastKept = 0; ///< the contacts of moves up to this one are told later
    Contacts m_kept;
};

} // namespace rovan
