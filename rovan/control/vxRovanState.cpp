/*
 * Decides by a table whether an operation is allowed in a state, and which state follows. Ask
 * takes the operation as the row and the kind of the state as the column. The answer is a refusal,
 * the same state, the one below manual mode, or one of the fixed objects in States. A refusal
 * becomes an exception with the names of state and operation and some advice. All this rests on
 * order: the kinds, the state arrays, the names, the advice and the columns must agree, and the
 * rows must follow StateOperation.
 */
#include <rovan/control/vxRovanState.h>

#include <rovan/errors/vxRovanStateException.h>

#include <array>

namespace statemachines
{

// The values serve as indices, so a new kind needs its place in the table and in each array.
// Manual stays last, because Plain has no entry for it.
enum class vxRovanState::Kind
{
    Uninitialized,
    Initial,
    MachDefLoaded,
    ToolPathLoaded,
    AutoRun,
    SimulationPaused,
    ToolPathUnloaded,
    Manual
};

/// All states there are. Manual mode has one for each state that it can be entered from.
struct States
{
    using Kind = vxRovanState::Kind;

    // Each state must stand at the index of its kind, since Ask picks it by number. The objects
    // can't be copied; they are built in place and keep their addresses.
    static constexpr std::array<vxRovanState, 7> Plain = {vxRovanState(Kind::Uninitialized),
                                                          vxRovanState(Kind::Initial),
                                                          vxRovanState(Kind::MachDefLoaded),
                                                          vxRovanState(Kind::ToolPathLoaded),
                                                          vxRovanState(Kind::AutoRun),
                                                          vxRovanState(Kind::SimulationPaused),
                                                          vxRovanState(Kind::ToolPathUnloaded)};
    // Entry i lies over Plain[i], so one index finds both. From SimulationPaused, which is 5, the
    // way leads to Manual[5] and later back to Plain[5]. The table lets manual mode be entered
    // only from places 2, 3, 5 and 6; the other entries keep the indices equal.
    static constexpr std::array<vxRovanState, 7> Manual = {vxRovanState(Kind::Manual, &Plain[0]),
                                                           vxRovanState(Kind::Manual, &Plain[1]),
                                                           vxRovanState(Kind::Manual, &Plain[2]),
                                                           vxRovanState(Kind::Manual, &Plain[3]),
                                                           vxRovanState(Kind::Manual, &Plain[4]),
                                                           vxRovanState(Kind::Manual, &Plain[5]),
                                                           vxRovanState(Kind::Manual, &Plain[6])};
};

namespace
{

constexpr std::array StateNames = {u"vxRovanStateUninitialized",
                                   u"vxRovanInitialState",
                                   u"vxRovanStateMachDefLoaded",
                                   u"vxRovanToolPathLoadedState",
                                   u"vxRovanAutoRunState",
                                   u"vxRovanStateSimulationPaused",
                                   u"vxRovanToolPathUnloadedState",
                                   u"vxRovanStateManual"};

/// The first ones lead to the plain state of the same place.
enum Answer
{
    // Closed to Unload count from 0 to 6, just like the entries of Plain, and are used as its
    // indices. An answer that names no plain state must come after them.
    Closed,
    Started,
    Machine,
    Job,
    Run,
    Pause,
    Unload,
    Manual,
    Back, ///< from manual mode
    Stay,
    No ///< refused
};

struct Row
{
    // Serves only the text of the exception, as rows are found by number. That is why
    // ManipulateManualMode can stand twice: the first row enters manual mode, the second leaves
    // it.
    const char16_t* operation;
    std::array<Answer, 8> answers; ///< of the states, in the order of their kinds
};

// clang-format off
constexpr std::array<Row, 24> Answers = {{
    //                               none     initial  machine  job     run     paused  unloaded manual
    {u"LoadMachineDefinition",      {No,      Machine, Stay,    Machine, No,     No,     Machine, No}},
    {u"LoadToolPath",               {No,      No,      Job,     Stay,    No,     No,     Job,     No}},
    {u"DisableGUI",                 {No,      Stay,    Stay,    Stay,    Stay,   Stay,   Stay,    Stay}},
    {u"RunSimulation",              {No,      No,      No,      Run,     Stay,   Run,    No,      No}},
    {u"StopSimulation",             {No,      No,      No,      No,      Job,    Job,    No,      No}},
    {u"PauseSimulation",            {No,      No,      No,      Stay,    Pause,  Stay,   No,      No}},
    {u"UnloadSimulation",           {No,      No,      No,      Unload,  No,     Unload, Stay,    No}},
    {u"SetBGColor",                 {No,      Stay,    Stay,    Stay,    Stay,   Stay,   Stay,    Stay}},
    {u"FitToScreen",                {No,      No,      Stay,    Stay,    Stay,   Stay,   Stay,    Stay}},
    {u"SaveMachineDefinition",      {No,      No,      Stay,    Stay,    Stay,   Stay,   Stay,    No}},
    {u"SetSimulationSpeed",         {No,      Stay,    Stay,    Stay,    Stay,   Stay,   No,      Stay}},
    {u"ManipulateVisibility",       {No,      Stay,    Stay,    Stay,    Stay,   Stay,   Stay,    Stay}},
    {u"ManipulateView",             {No,      Stay,    Stay,    Stay,    Stay,   Stay,   Stay,    Stay}},
    {u"ManipulateManualMode",       {No,      No,      Manual,  Manual,  No,     Manual, Manual,  Stay}},
    {u"ManipulateManualMode",       {No,      No,      Stay,    Stay,    No,     Stay,   Stay,    Back}},
    {u"SetAxisValue",               {No,      No,      No,      No,      No,     No,     No,      Stay}},
    {u"GetAxesInformation",         {No,      No,      Stay,    Stay,    No,     No,     Stay,    Stay}},
    {u"GetOperationInformation",    {No,      No,      No,      Stay,    No,     No,     No,      No}},
    {u"GetMoveInformation",         {No,      No,      No,      Stay,    No,     No,     No,      No}},
    {u"SaveAsExe",                  {No,      No,      No,      Stay,    No,     Stay,   No,      No}},
    {u"ManipulateCurrentOperation", {No,      No,      No,      Stay,    No,     Stay,   No,      Stay}},
    {u"ManipulateCurrentMove",      {No,      No,      No,      Stay,    No,     Stay,   No,      Stay}},
    {u"Create",                     {Started, No,      No,      No,      No,     No,     No,      No}},
    {u"Destroy",                    {No,      Closed,  Closed,  Closed,  Closed, Closed, Closed,  Closed}},
}};
// clang-format on

/// What a host can do, for each state.
constexpr std::array Advice = {u"There is no simulation yet. Create one first.",
                               u"There is no machine yet. Load one first.",
                               u"There is no job yet. Load one first.",
                               u"The simulation isn't running.",
                               u"The simulation is running. Stop it first.",
                               u"The simulation is paused. Stop it first.",
                               u"The job was unloaded. Load one first.",
                               u"The axes are moved by hand. Leave the manual mode first."};

const char16_t* GetAdvice(StateOperation operation, std::size_t state)
{
    // Create is refused in each state but the first. The advice of the state wouldn't fit there:
    // it might tell the host to load a machine.
    if (operation == StateOperation::Create)
        return u"There is a simulation already. Destroy it first.";
    // In state 0 the missing simulation is the first hindrance, so the general advice holds.
    // Manual mode doesn't get here, as the table allows the operation there.
    if (operation == StateOperation::SetAxisValue && state > 0)
        return u"Axes are moved by hand only in the manual mode.";
    return Advice[state];
}

[[noreturn]] void Refuse(StateOperation operation, std::size_t state)
{
    exceptions::vxRovanStateException error(StateNames[state], Answers[static_cast<std::size_t>(operation)].operation);
    // The exception itself names state and operation; the advice goes along as an entry of its
    // history.
    error.AddToHistory({{0, GetAdvice(operation, state)}});
    throw error;
}

} // namespace

const vxRovanState* vxRovanState::GetFirst()
{
    return &States::Plain.front();
}

bool vxRovanState::HasJob() const noexcept
{
    // Manual mode is a kind of its own, so the answer is false there, even if it was entered from
    // a state with a job.
    return m_kind == Kind::ToolPathLoaded || m_kind == Kind::AutoRun || m_kind == Kind::SimulationPaused;
}

// Only finds the next state and changes none; bringing it in is up to the caller.
const vxRovanState* vxRovanState::Ask(StateOperation operation) const
{
    const auto place = static_cast<std::size_t>(m_kind);
    const Row& row = Answers[static_cast<std::size_t>(operation)];
    switch (const Answer answer = row.answers[place])
    {
    case No:
        // Refuse doesn't return, so control can't fall into the next case.
        Refuse(operation, place);
    case Stay:
        // In manual mode this keeps the very object that knows the way back.
        return this;
    case Back:
        // Back stands only in the column of manual mode, where the state below is set.
        return m_stateBelow;
    case Manual:
        return &States::Manual[place];
    default:
        // StopSimulation while paused, for example, is row 4, column 5: the answer Job is 3, and
        // Plain[3] is ToolPathLoaded. Destroy in manual mode answers Closed, which is 0, and so
        // leads to Plain[0].
        return &States::Plain[answer];
    }
}

} // namespace statemachines
