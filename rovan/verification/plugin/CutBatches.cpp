/*
 * Collects cuts into batches, has the stocks make them, and turns the records they leave into
 * contacts with a move, a tool and a stock. Callers count waiting moves or places, ask whether a
 * batch is due, and then execute it. Contacts go through a queue that nested calls share, so a
 * handler may cause more cuts while it is being told of earlier ones.
 */
#include <rovan/verification/plugin/CutBatches.h>

#include <rovan/control/measures/vxRovanSimulationMovesCache.h>
#include <rovan/errors/vxRovanException.h>

#include <misc/core/Attempts.h>
#include <misc/core/ValueScope.h>
#include <misc/core/numbertext.h>
#include <misc/messages/codes.h>

#include <algorithm>
#include <cmath>
#include <tuple>

namespace rovan
{
namespace
{

using opCollection::MovePlace;

/// A batch is a hundredth of the programme.
constexpr std::uint32_t BatchesInProgramme = 100;

/// By which a place within a move may miss its end.
constexpr double PlaceTolerance = 1e-6;

} // namespace

void CutBatches::TakeProgramme()
{
    constexpr std::uint32_t Least = 2;
    // The division drops the remainder: 12000 moves give batches of 120, and anything below 300
    // moves gives the least, 2.
    m_size = std::max(m_simulation.GetProgramme()->GetOverallMoveCount() / BatchesInProgramme, Least);
}

std::uint32_t CutBatches::GetSize() const
{
    if (!CutsEachPlace())
        return m_size;
    constexpr double LeastOnTheWay = 200;
    constexpr double LeastDistance = 1e-12; // what is below says nothing, and counts as 1
    const double distance = m_simulation.GetStepsOnTheWay().GetMaxDistance();
    // A total of 100000 with a distance of 0.5 makes 200000 places, and so batches of 2000. The
    // upper limit below keeps the result within 32 bits.
    const double placeCount =
        m_simulation.GetMeasures().GetSimulationMovesCache()->GetTotal() / (distance > LeastDistance ? distance : 1);
    return static_cast<std::uint32_t>(std::clamp(placeCount / BatchesInProgramme, LeastOnTheWay, 1e9));
}

bool CutBatches::CutsEachPlace() const
{
    return m_simulation.GetCollisionDetectionParameters().GetMode() ==
           vxRovanCollisionDetectionParameters::Interpolated;
}

bool CutBatches::AreDue() const
{
    using namespace std::chrono_literals;
    constexpr std::uint32_t Few = 100; // take no time; of more, each takes less when they are many
    // With 40 counted, 25 ms since the last batch are enough; with 150 it takes 200 ms, unless the
    // size is reached before. Where each place is cut, only the count matters.
    return m_count >= GetSize() ||
           (!CutsEachPlace() && m_simulation.GetMeasures().IsPast(m_last + (m_count < Few ? 25ms : 200ms)));
}

bool CutBatches::Execute(bool isWalk)
{
    m_count = 0;
    bool hasChanged = false;
    Contacts contacts;
    misc::Attempts attempts;
    attempts.Try([&] { m_stocks.ForEach([](vxRovanVerification& stock) { stock.ExecuteCuts(); }); });
    m_last = m_simulation.GetMeasures().GetTime(); // or moves that take long to cut would come one by one
    const auto find = [&](vxRovanVerification& stock)
    {
        const std::vector<CutRecord> records = stock.TakeRecords();
        hasChanged = hasChanged || std::ranges::any_of(records, &CutRecord::hasChangedStock);
        std::ranges::move(FindContacts(stock, records), std::back_inserter(contacts));
    };
    attempts.Try([&] { m_stocks.ForEach(find); });
    const auto getPlace = [](const Contact& contact)
    { return std::pair(contact.place.move->GetNciNr(), contact.completion); };
    // Contacts at the same place keep the order of the stocks, as the sort is stable.
    std::ranges::stable_sort(contacts, {}, getPlace); // or their order would depend on what a batch holds
    if (isWalk)
        for (const Contact& contact : contacts)
            attempts.Try([&] { Tell(contact); });
    else
        std::ranges::move(contacts, std::back_inserter(m_untold));
    // A handler that has more cuts made gets here again while m_isTelling is set. That inner call
    // only adds to the queue and returns, and the loop of the outer one tells of its contacts.
    if (!isWalk && !m_isTelling) // else whoever tells goes on with these
    {
        const misc::ValueScope telling(m_isTelling, true);
        while (!m_untold.empty())
        {
            const Contact contact = std::move(m_untold.front());
            // Out of the queue before the handler hears of it, since the handler may add to the
            // queue.
            m_untold.pop_front();
            attempts.Try([&] { Tell(contact); });
        }
    }
    attempts.Finish();
    return hasChanged;
}

CutBatches::Contacts CutBatches::FindContacts(const vxRovanVerification& stock, std::vector<CutRecord> records) const
{
    const auto getKey = [](const CutRecord& record) { return std::tuple(record.tag, record.contacts, record.tool); };
    std::erase_if(records, [](const CutRecord& record) { return record.contacts == 0; });
    std::ranges::sort(records, {}, getKey);
    // Needs the sort by the same key, as only neighbours are compared. One tool part touching at
    // one place is told once per stock.
    const auto repeated = std::ranges::unique(records, {}, getKey);
    records.erase(repeated.begin(), repeated.end());

    Contacts contacts;
    const auto programme = m_simulation.GetProgramme();
    for (const CutRecord& record : records)
    {
        if (record.tool >= stock.GetToolNames().size())
            throw exceptions::vxRovanException(
                codes::ToolNotFound,
                {{codes::ToolNotFound, u"Could not find tool: "}, {0, misc::ToString(record.tool)}});
        // n is the end of move n, and what follows lies in the next one
        const double whole = std::floor(record.tag + PlaceTolerance);
        // 7.4 gives 7 and 0.4, which is move 8 at 0.4. 6.9999999 is taken for 7: the part is
        // slightly below 0, so it is the end of move 7. A tag of 0 would give move 0, and is
        // raised to move 1 below.
        const double part = record.tag - whole;
        const bool isOnTheWay = part > PlaceTolerance;
        const auto number = static_cast<std::uint32_t>(whole) + (isOnTheWay ? 1 : 0);
        contacts.push_back({programme,
                            programme->GetMoveByNciNumber(std::max(number, 1U)),
                            isOnTheWay ? part : 1,
                            stock.GetToolNames()[record.tool],
                            stock.GetStockName(),
                            record.contacts});
    }
    return contacts;
}

void CutBatches::Tell(const Contact& contact) const
{
    if (m_simulation.GetProgramme() == contact.programme) // else a handler has unloaded it
        m_simulation.ReportVerifierToolCollision(
            contact.place, contact.tool, contact.stock, contact.completion, contact.parts);
}

} // namespace rovan
