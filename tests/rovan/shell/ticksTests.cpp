/*
 * Checks that the timing of ticks changes neither what a verified simulation reports nor what it
 * cuts. DescribeRun takes a programme through a simulation whose clock it moves on itself, while
 * ContactWitness collects contacts and gouges, and returns them as a text together with a summary
 * of the stock. The first test compares the text of a steady run with that of runs with uneven
 * pauses, changing speeds and other metrics. The second one checks that a contact is reported with
 * its place within a slow move. MakeProgramme draws its moves from a seeded generator, so a
 * failing round can be repeated.
 */
#include <rovan/verification/plugin/vxRovanVerificationPlugin.h>

#include <gmock/gmock.h>

#include <tests/rovan/verification/stock/CutStock.h>

#include <algorithm>
#include <random>
#include <sstream>

namespace
{

using namespace std::chrono_literals;
using tests::Simulation;
using Metrics = rovan::SimulationMetrics::vxSimulationMetrics;
using Parameters = vxRovanCollisionDetectionParameters;
using Operations = vxRovanOperationsProgramme::Operations;

/// Writes down what a host hears of contacts, each line with its move.
class ContactWitness final : public vxRovanPluginNotificationHandler
{
public:
    void OnCollisionEvent(const vxRovCollisionEvent& event, OperationIterator /*operation*/, MoveIterator move,
                          const double& fraction) override
    {
        Write("touches", event, move, fraction);
    }
    void OnProximityEvent(const vxRovProximityEvent& event, OperationIterator /*operation*/, MoveIterator move,
                          const double& fraction) override
    {
        Write("is near", event, move, fraction);
    }
    void OnGougeReport(vxRovanDeviationReport& report) override
    {
        // Gouges are kept in a multiset, so several on one move are counted and not merged.
        for (const vxRovanDeviation& gouge : report.items)
            gouges.insert(gouge.nciNumber);
    }
    void OnVerificationStarted(vxRovanVerifier* verifier, unsigned long long /*index*/) override
    {
        // Set at each start, so that all the runs compared here cut with the same precision.
        verifier->SetPrecision(2);
    }
    void OnSimulationError(misc::vxException error) override
    {
        // Errors are listed under 0 and so sort ahead of the contacts. One that only one of two
        // runs meets shows up as a difference between their texts.
        lines.emplace_back(0, error.GetMessageWithHistory().ToAscii());
    }

    bool tellsPlaces = true; ///< within moves
    std::vector<std::pair<std::uint32_t, std::string>> lines;
    std::multiset<std::int32_t> gouges;

private:
    // The stream writes six significant digits by default, so differences in the fraction beyond
    // those don't count.
    void Write(const char* verb, const vxRovObjectInterferenceEvent& event, const MoveIterator& move, double fraction)
    {
        std::ostringstream text;
        text << event.GetFirstObjectCollidingComponentId().ToAscii() << " " << verb << " "
             << event.GetSecondObjectCollidingComponentId().ToAscii();
        if (tellsPlaces)
            text << " at " << fraction;
        lines.emplace_back(move->GetNciNr(), text.str());
    }
};

/// How a run goes.
struct Pace
{
    // A Pace with nothing set is the steady reference: move based, at speed 0, with a tick each
    // millisecond.
    Metrics metrics = Metrics::MoveBased;
    std::function<std::chrono::nanoseconds()> getPause = [] { return 1ms; }; ///< before the next tick
    std::function<std::int16_t()> getSpeed = [] { return std::int16_t(0); }; ///< for the next tick
};

/// @param isExact else the places of contacts within a move don't count
std::string DescribeRun(const Operations& operations, Parameters::CollisionDetectionMode mode, const Pace& pace,
                        bool isExact)
{
    vxRovanStartUpParams params;
    params.SetCollControlEnabled(true);
    params.SetProximityDetectionEnabled(true);
    Parameters parameters;
    parameters.SetMode(mode);
    params.SetCollisionDetectionParameters(parameters);
    Simulation simulation("mill3", params);
    vxRovanShell& shell = simulation.shell;
    shell.GetKinematicsProcessor().RemoveAllPlugins();
    shell.AttachGUI(nullptr, nullptr, std::make_unique<rovan::vxRovanVerificationPlugin>(shell, params));
    // The loop below moves simulation.now on, so a pause of several seconds costs no waiting.
    shell.GetMeasures().SetClock([&] { return simulation.now; });
    ContactWitness witness;
    witness.tellsPlaces = isExact;
    shell.GetNotificationDispatcher().AddHandler(misc::Borrow<vxRovanPluginNotificationHandler>(&witness));
    shell.EnableVerification(true);
    // The witness is registered and the verification enabled before this, so that nothing reported
    // from here on is missed.
    simulation.Load(operations);
    shell.SetSimulationMetrics(pace.metrics);
    shell.RunSimulation(false);
    // The limit keeps a run that doesn't finish from hanging the test. At the default pause it
    // amounts to 100 s of simulated time.
    for (int tick = 0; shell.GetSimulationStatus() == vxRovanSimulationStatus::Running && tick < 100'000; ++tick)
    {
        // Asked once a tick and always before the pause. Both may draw from one generator, so
        // swapping the two calls would change the sequence of a seed.
        if (const std::int16_t speed = pace.getSpeed(); speed != shell.GetSimulationController()->GetSimulationSpeed())
            shell.SetSimulationSpeed(speed);
        simulation.now += pace.getPause();
        shell.Tick();
    }

    // Without this, gouges heard during the run would be counted along with those of the report
    // requested next.
    witness.gouges.clear();
    vxRovanDeviationReport report;
    shell.GetNotificationDispatcher().NotifyGougeReport(report);
    const auto mesh = dynamic_cast<rovan::vxIRovanVerification&>(*shell.GetVerification()).GetStockMesh(0, {});
    // The dispatcher holds the address of the witness, which is declared after the simulation and
    // so destroyed before it. It has to be taken out first.
    shell.GetNotificationDispatcher().RemoveHandler(misc::Borrow<vxRovanPluginNotificationHandler>(&witness));

    std::ranges::sort(witness.lines); // contacts with the stock come with their batch, which depends on the time
    std::ostringstream text;
    for (const auto& [move, line] : witness.lines)
        text << move << ": " << line << "\n";
    for (const std::int32_t move : witness.gouges)
        text << move << ": gouge\n";
    // The weights tell the coordinates apart: a point at (1, 0, 0) adds 1, one at (0, 0, 1) adds
    // 3. A plain sum would miss swapped coordinates.
    double sum = 0;
    for (const auto& point : mesh->GetPoints())
        sum += point.x + 2 * point.y + 3 * point.z;
    text << "stock of " << mesh->GetNumberOfTriangles() << " triangles, " << sum << "\n";
    return text.str();
}

/// Moves in and about the stock, so that tools, holders and the machine touch much of what they shouldn't. Moves take a
/// second, and places are round, so ticks often end where somebody looks for collisions.
Operations MakeProgramme(std::mt19937& random)
{
    // Gives multiples of 5, so choose(-14, 14) lies between -70 and 70.
    const auto choose = [&](int low, int high)
    { return 5.0F * static_cast<float>(std::uniform_int_distribution(low, high)(random)); };
    Operations operations;
    for (int operation = 0; operation < 3; ++operation)
    {
        // Each operation starts at Z -290, above all the depths drawn below, and gets ten moves in
        // all.
        std::vector<tests::PostedMove> moves = {{{choose(-14, 14), choose(-12, 12), -290}, true}};
        while (moves.size() < 10)
        {
            // Two moves in three change X and Y and keep the depth. The others change only Z: a
            // quarter of them to between -400 and -360, the rest to between -345 and -300.
            std::vector<float> place = moves.back().values;
            if (random() % 3 != 0)
                place = {choose(-14, 14), choose(-12, 12), place[2]};
            else
                place[2] = random() % 4 == 0 ? choose(-80, -72) : choose(-69, -60);
            moves.push_back({place, random() % 3 == 0});
        }
        operations.push_back(tests::MakeOperation(
            {u"X", u"Y", u"Z"}, moves, tests::MakeEndMill(random() % 2 == 0 ? 10 : 6, random() % 2 == 0 ? 12 : 60)));
    }
    return operations;
}

/// Late by seconds, several at once, or in the middle of anything.
TEST(Ticks, ChangeNothingButThePace)
{
    constexpr unsigned RoundCount = 4;
    for (unsigned round = 0; round < RoundCount; ++round)
    {
        std::mt19937 random{round}; // NOLINT: the same in each run
        const Operations programme = MakeProgramme(random);
        const auto getPause = [&]() -> std::chrono::nanoseconds
        {
            // Each call takes three numbers from the generator, whichever entry is picked. The
            // pauses reach from nothing to 4999 ms, and 100 ms stands twice to come up in two of
            // six cases.
            const std::chrono::nanoseconds pauses[] = {
                0ns, std::chrono::nanoseconds(random() % 1000), 100ms, 100ms, 300ms, 1ms * (random() % 5000)};
            return pauses[random() % std::size(pauses)];
        };
        std::int16_t speed = 0;
        const auto getSpeed = [&]
        {
            // About one tick in twenty draws a new speed from -2 to 5. The cast to int comes
            // before the subtraction, because an unsigned 0 less 2 would wrap. The speed is kept
            // from one run of the round to the next.
            if (random() % 20 == 0)
                speed = static_cast<std::int16_t>(static_cast<int>(random() % 8) - 2);
            return speed;
        };
        for (const auto mode : {Parameters::Discrete, Parameters::Dynamic, Parameters::Interpolated})
            for (const Metrics metrics : {Metrics::MoveBased, Metrics::TimeBased, Metrics::LengthBased})
            {
                SCOPED_TRACE(testing::Message()
                             << "round " << round << ", mode " << mode << ", metrics " << static_cast<int>(metrics));
                // In the other combinations contacts are compared by their move and the two
                // components, without the fraction.
                const bool isExact = mode != Parameters::Interpolated && metrics == Metrics::MoveBased;
                // The empty Pace is move based whatever the metrics of this pass, so the time and
                // length based runs are measured against the move based one as well.
                const std::string expected = DescribeRun(programme, mode, {}, isExact);
                // Makes sure that there is something to compare, since two runs without contacts
                // could agree too easily.
                EXPECT_NE(expected.find("touches"), std::string::npos);
                EXPECT_EQ(DescribeRun(programme, mode, {metrics, getPause, getSpeed}, isExact), expected);
            }
    }
}

/// Who watches hears of a contact when he sees it, and not when the move is over.
TEST(Ticks, TellOfContactsWithinSlowMoves)
{
    // One straight move of 140 mm along X, from -70 to 70, at a constant depth.
    const Operations programme = {tests::MakeOperation(
        {u"X", u"Y", u"Z"}, {{{-70, 0, -320}, true}, {{70, 0, -320}, true}}, tests::MakeEndMill(10))};
    const Pace pace = {.metrics = Metrics::TimeBased, .getPause = [] { return 20ms; }};
    // 15 / 140 is about 0.107, which the text begins with 0.1. Any fraction from 0.1 to just below
    // 0.2 matches, which is 14 to 28 mm of the way.
    EXPECT_THAT(DescribeRun(programme, Parameters::Discrete, pace, true), testing::HasSubstr("touches stock at 0.1"))
        << "after 15 mm of 140";
}

} // namespace
