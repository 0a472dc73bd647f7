#include <rovan/verification/plugin/CutBatches.h>

#include <rovan/control/measures/vxRovanSimulationMovesCache.h>
#include <rovan/errors/vxRovanException.h>
#include <rovan/settings/vxRovanCollisionDetectionParameters.h>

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
    constexpr double LeastOnTheWay = 200;
    constexpr std::uint32_t Least = 2;
    const vxRovanCollisionDetectionParameters& checks = m_simulation.GetCollisionDetectionParameters();
    if (checks.GetMode() != vxRovanCollisionDetectionParameters::Interpolated)
    {
        m_size = std::max(m_simulation.GetProgramme()->GetOverallMoveCount() / BatchesInProgramme, Least);
        return;
    }
    const double distance = m_simulation.GetStepsOnTheWay().GetMaxDistance();
    const double placeCount =
        m_simulation.GetMeasures().GetSimulationMovesCache()->GetTotal() / (distance > 1e-12 ? distance : 1);
    m_size = static_cast<std::uint32_t>(std::clamp(placeCount / BatchesInProgramme, LeastOnTheWay, 1e9));
}

bool CutBatches::CanWait() const
{
    bool canWait = true;
    m_stocks.ForEach([&](vxRovanVerification& stock) { canWait = canWait && stock.CanCutsWait(); }); // which may cut
    return canWait;
}

bool CutBatches::Execute()
{
    if (m_isExecuting)
        return false;
    const misc::ValueScope executing(m_isExecuting, true);
    m_count = 0;
    bool hasChanged = false;
    Contacts contacts;
    misc::Attempts attempts;
    m_stocks.ForEach(
        [&](vxRovanVerification& stock)
        {
            attempts.Try(
                [&]
                {
                    const std::vector<CutRecord> records = stock.ExecuteCuts();
                    hasChanged = hasChanged || std::ranges::any_of(records, &CutRecord::hasChangedStock);
                    std::ranges::move(FindContacts(stock, records), std::back_inserter(contacts));
                });
        });
    const auto getPlace = [](const Contact& contact)
    { return std::pair(contact.place.move->GetNciNr(), contact.completion); };
    std::ranges::stable_sort(contacts, {}, getPlace); // or their order would depend on what a batch holds
    const auto isToldNow = [&](const Contact& contact) { return contact.place.move->GetNciNr() > m_lastKept; };
    const auto now = std::ranges::stable_partition(contacts, std::not_fn(isToldNow)).begin();
    m_kept.insert(m_kept.end(), std::move_iterator(contacts.begin()), std::move_iterator(now));
    contacts.erase(contacts.begin(), now);
    attempts.Try([&] { Tell(contacts); });
    attempts.Finish();
    return hasChanged;
}

void CutBatches::TellAfter(std::uint32_t lastMove, const std::function<void()>& function)
{
    const auto programme = m_simulation.GetProgramme();
    misc::Attempts attempts;
    attempts.Try(
        [&]
        {
            const misc::ValueScope keeping(m_lastKept, lastMove);
            function();
        });
    const Contacts contacts = std::exchange(m_kept, {});
    const misc::ValueScope executing(m_isExecuting, true);
    if (m_simulation.GetProgramme() == programme)
        attempts.Try([&] { Tell(contacts); });
    attempts.Finish();
}

void CutBatches::ExecuteAside()
{
    if (m_isExecuting)
        return;
    bool areAllBegun = true;
    m_stocks.ForEach([&](vxRovanVerification& stock) { areAllBegun = stock.ExecuteCutsAside() && areAllBegun; });
    if (areAllBegun)
        m_count = 0;
    else
        Execute();
}

vxRovanVerifier::Preparation CutBatches::PreparePicture()
{
    using Preparation = vxRovanVerifier::Preparation;
    if (m_isExecuting)
        return Preparation::None;
    bool isUnderway = false;
    bool isDone = true;
    m_stocks.ForEach(
        [&](vxRovanVerification& stock)
        {
            const Preparation preparation = stock.PreparePicture();
            isUnderway = isUnderway || preparation == Preparation::Underway;
            isDone = isDone && preparation == Preparation::Done;
        });
    return isUnderway ? Preparation::Underway : isDone ? Preparation::Done : Preparation::None;
}

CutBatches::Contacts CutBatches::FindContacts(const vxRovanVerification& stock, std::vector<CutRecord> records) const
{
    const auto getKey = [](const CutRecord& record) { return std::tuple(record.tag, record.contacts, record.tool); };
    std::erase_if(records, [](const CutRecord& record) { return record.contacts == 0; });
    std::ranges::sort(records, {}, getKey);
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
        const double part = record.tag - whole;
        const bool isOnTheWay = part > PlaceTolerance;
        const auto number = static_cast<std::uint32_t>(whole) + (isOnTheWay ? 1 : 0);
        contacts.push_back({programme->GetMoveByNciNumber(std::max(number, 1U)),
                            isOnTheWay ? part : 1,
                            stock.GetToolNames()[record.tool],
                            stock.GetStockName(),
                            record.contacts});
    }
    return contacts;
}

void CutBatches::Tell(const Contacts& contacts) const
{
    const auto programme = m_simulation.GetProgramme();
    misc::Attempts attempts;
    for (const Contact& contact : contacts)
        if (m_simulation.GetProgramme() == programme) // else a handler has unloaded it
            attempts.Try(
                [&]
                {
                    m_simulation.ReportVerifierToolCollision(
                        contact.place, contact.tool, contact.stock, contact.completion, contact.parts);
                });
    attempts.Finish();
}

} // namespace rovan
