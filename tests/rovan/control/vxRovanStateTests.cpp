/*
 * Walks the state machine through sequences of operations and checks which state refuses what,
 * with which message, and when a change takes effect. A StateChange asks the current state for its
 * successor and leaves it waiting; Commit makes it current, and a change that ends without Commit
 * is dropped. Most tests go through Do, which commits at once, while the later ones hold a change
 * open to see what happens in between. The last test works on the orchestrator's swap, commit and
 * rollback directly.
 */
#include <rovan/control/StateChange.h>

#include <rovan/errors/vxRovanStateException.h>

#include <tests/support/Exceptions.h>

#include <vector>

namespace
{

using enum statemachines::StateOperation;
using statemachines::StateChange;
using statemachines::StateOperation;
using statemachines::vxRovanStateOrchestrator;

/// Does these operations one after the other.
/// @returns the name of the state that refuses the first one that can't be done; empty when all can
misc::vxstring Do(vxRovanStateOrchestrator& states, const std::vector<StateOperation>& operations)
{
    for (const StateOperation operation : operations)
    {
        try
        {
            // A refusal stops the loop but undoes nothing: the operations before it stay
            // committed, and later calls go on from there.
            StateChange(states, operation).Commit();
        }
        catch (const exceptions::vxRovanStateException& refusal)
        {
            return refusal.GetStateName();
        }
    }
    return {};
}

TEST(vxRovanState, DecidesWhatMayFollow)
{
    struct Case
    {
        std::vector<StateOperation> operations;
        std::u16string refusedBy; ///< the last operation, by this state
    };
    // Some rows show that an operation can be accepted without leading to another state. In the
    // fifth, PauseSimulation passes before anything runs, and StopSimulation is then refused by
    // the same vxRovanToolPathLoadedState.
    const Case cases[] = {
        {{DisableGUI}, u"vxRovanStateUninitialized"},
        {{Create, LoadToolPath}, u"vxRovanInitialState"},
        {{Create, Destroy, SetBGColor}, u"vxRovanStateUninitialized"},
        {{Create, LoadMachineDefinition, LoadMachineDefinition, RunSimulation}, u"vxRovanStateMachDefLoaded"},
        {{Create, LoadMachineDefinition, LoadToolPath, PauseSimulation, StopSimulation}, u"vxRovanToolPathLoadedState"},
        {{Create, LoadMachineDefinition, LoadToolPath, RunSimulation, GetMoveInformation}, u"vxRovanAutoRunState"},
        {{Create, LoadMachineDefinition, LoadToolPath, RunSimulation, PauseSimulation, SetAxisValue},
         u"vxRovanStateSimulationPaused"},
        {{Create,
          LoadMachineDefinition,
          LoadToolPath,
          RunSimulation,
          StopSimulation,
          UnloadSimulation,
          SetSimulationSpeed},
         u"vxRovanToolPathUnloadedState"},
        {{Create, LoadMachineDefinition, EnterManualMode, SetAxisValue, EnterManualMode, RunSimulation},
         u"vxRovanStateManual"},
        {{Create,
          LoadMachineDefinition,
          EnterManualMode,
          EnterManualMode,
          LeaveManualMode,
          LeaveManualMode,
          SetAxisValue},
         u"vxRovanStateMachDefLoaded"}};
    for (const Case& test : cases)
    {
        SCOPED_TRACE(testing::PrintToString(test.refusedBy));
        vxRovanStateOrchestrator states;
        // Each row needs at least one operation, since the last is split off here. The others must
        // pass, or the refusal would come from the wrong state.
        const std::vector<StateOperation> allowed(test.operations.begin(), test.operations.end() - 1);
        EXPECT_EQ(Do(states, allowed), u"");
        EXPECT_EQ(Do(states, {test.operations.back()}), test.refusedBy);
    }
}

TEST(vxRovanState, TellsWhatItRefuses)
{
    const vxRovanStateOrchestrator states;
    // The text names ManipulateManualMode although LeaveManualMode was asked for.
    EXPECT_THAT([&] { (void)states.GetCurrentState()->Ask(LeaveManualMode); },
                tests::Raises(61,
                              u"vxRovanStateException[Operation: ManipulateManualMode is not supported in the state: "
                              u"vxRovanStateUninitialized]"));
}

TEST(vxRovanState, TellsWhatAHostCanDoInstead)
{
    const struct
    {
        std::vector<StateOperation> operations; ///< the last one is refused
        misc::vxstring advice;
    } cases[] = {{{Create, Create}, u"There is a simulation already. Destroy it first."},
                 {{Create, LoadToolPath}, u"There is no machine yet. Load one first."},
                 {{Create, LoadMachineDefinition, SetAxisValue}, u"Axes are moved by hand only in the manual mode."},
                 {{Create, LoadMachineDefinition, LoadToolPath, RunSimulation, LoadToolPath},
                  u"The simulation is running. Stop it first."}};
    for (const auto& [operations, advice] : cases)
    {
        vxRovanStateOrchestrator states;
        EXPECT_EQ(Do(states, {operations.begin(), operations.end() - 1}), u"");
        // Asks the state directly because Do would catch the exception and keep only the state's
        // name. The history must hold exactly one entry, the advice under 0.
        EXPECT_THAT([&] { (void)states.GetCurrentState()->Ask(operations.back()); },
                    testing::Throws<misc::vxException>(testing::Property(
                        &misc::vxException::GetHistory, testing::ElementsAre(testing::Pair(0, advice)))));
    }
}

/// A simulation with a job, and what handlers do while it starts, stops or fails to.
struct StateChangeTest : testing::Test
{
    // Each test starts in vxRovanToolPathLoadedState, which accepts GetMoveInformation;
    // vxRovanAutoRunState refuses it. The tests use this to tell the two apart.
    StateChangeTest() { EXPECT_EQ(Do(states, {Create, LoadMachineDefinition, LoadToolPath}), u""); }

    vxRovanStateOrchestrator states;
};

TEST_F(StateChangeTest, OutlivesWhatHandlersAsk)
{
    StateChange start(states, RunSimulation);
    // These run while the start is still waiting, so the old state answers them. Their own changes
    // must not displace the waiting one, or the Commit below would not lead to
    // vxRovanAutoRunState.
    EXPECT_EQ(Do(states, {GetMoveInformation, PauseSimulation}), u"");
    start.Commit();
    EXPECT_EQ(Do(states, {GetMoveInformation}), u"vxRovanAutoRunState");
}

TEST_F(StateChangeTest, LetsHandlersGoOnFromTheNewState)
{
    EXPECT_EQ(Do(states, {RunSimulation}), u"");
    {
        StateChange stop(states, StopSimulation);
        stop.Commit();
        // The stop is committed but still in scope. Its end must not undo the new start, which the
        // refusal below confirms.
        EXPECT_EQ(Do(states, {RunSimulation}), u"");
    }
    EXPECT_EQ(Do(states, {GetMoveInformation}), u"vxRovanAutoRunState");
}

TEST_F(StateChangeTest, IsDroppedWhenTheWorkFails)
{
    const auto fail = [&]
    {
        // Never committed: the exception ends it, and the job is still loaded afterwards.
        const StateChange unload(states, UnloadSimulation);
        throw misc::vxException(7, u"no");
    };
    EXPECT_THAT(fail, tests::Raises(7));
    EXPECT_EQ(Do(states, {SetBGColor, GetMoveInformation}), u"");
}

TEST(vxRovanStateOrchestrator, KeepsOneStateWaiting)
{
    vxRovanStateOrchestrator states;
    const auto* const first = states.GetCurrentState();
    // Ask only looks up the successor. The current state remains the first one, though the chain
    // already reaches the machine.
    const auto* const next = first->Ask(Create);
    const auto* const machine = next->Ask(LoadMachineDefinition);
    EXPECT_FALSE(first->IsInManualMode());
    EXPECT_TRUE(machine->Ask(EnterManualMode)->IsInManualMode());

    states.SwapState(next);
    states.RollBackStateSwap();
    // After the rollback nothing is waiting, so this commit changes nothing.
    states.CommitStateSwap();
    EXPECT_EQ(states.GetCurrentState(), first);
    states.SwapState(next);
    // The later swap replaces the earlier one, so next never becomes current.
    states.SwapState(first);
    states.CommitStateSwap();
    EXPECT_EQ(states.GetCurrentState(), first);
    states.SwapState(next);
    states.SwapState(machine);
    states.CommitStateSwap();
    // The first commit used up the waiting state; a second one leaves machine in place.
    states.CommitStateSwap();
    EXPECT_EQ(states.GetCurrentState(), machine);
}

} // namespace
