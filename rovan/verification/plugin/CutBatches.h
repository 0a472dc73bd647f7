#pragma once

#include <rovan/verification/plugin/CutStocks.h>

#include <deque>
#include <memory>
#include <vector>

namespace rovan
{

/// Has the cuts of the stocks made, many at a time, and tells what the tools have touched, each contact with its move.
class CutBatches
{
public:
    /// Both live longer.
    CutBatches(VerifiedSimulation& simulation, CutStocks& stocks) : m_simulation(simulation), m_stocks(stocks) {}

    /// The programme is another one: finds out how many moves make a batch.
    void TakeProgramme();

    /// Another move of a stock waits, or the way to another place.
    void Count() noexcept { ++m_count; }
    /// The size in moves, or in places where stocks are cut up to each of them.
    [[nodiscard]] std::uint32_t GetSize() const;
    /// The host wants checks on the way: stocks are cut up to each of them, and batches are counted in these.
    [[nodiscard]] bool CutsEachPlace() const;

    /// Makes the cuts that wait. Handlers hear of contacts then, and may do anything, also have more cuts made: of
    /// those they hear afterwards, in the order of the moves.
    /// @param isWalk the simulation only catches up, and nobody listens
    /// @returns whether a stock has changed
    /// @throws what a stock raises, when the others are cut
    bool Execute(bool isWalk = false);
    /// Whether there are enough of them, or they have waited for long.
    [[nodiscard]] bool AreDue() const;

private:
    using Programme = std::shared_ptr<const opCollection::vxRovanOperationListImpl>;

    struct Contact
    {
        Programme programme;
        opCollection::MovePlace place;
        double completion = 1; ///< of the move
        misc::vxstring tool;
        misc::vxstring stock;
        std::uint32_t parts = 0; ///< see CutRecord::Contact
    };
    using Contacts = std::vector<Contact>;

    [[nodiscard]] Contacts FindContacts(const vxRovanVerification& stock, std::vector<CutRecord> records) const;
    void Tell(const Contact& contact) const;

    VerifiedSimulation& m_simulation;
    CutStocks& m_stocks;
    std::uint32_t m_size = 50; ///< in moves
    std::uint32_t m_count = 0;
    StepMeasures::Clock::time_point m_last; ///< when some were made
    std::deque<Contact> m_untold;
    bool m_isTelling = false;
};

} // namespace rovan
