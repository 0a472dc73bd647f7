/*
 * Loads machine definitions from small XML files written to a folder and checks what the shell
 * holds, notifies and logs afterwards. The fixture joins the log, the folder and a loaded
 * simulation, whose witness records the order of events and can be told to fail or to supply axis
 * starts. Several tests start another load or a mode change from within a notification, and the
 * outer call must still end in a consistent state. Taking the witness's record empties it, so each
 * expectation covers only what happened since the last one.
 */
#include <rovan/machine/model/mkdAxis.h>

#include <misc/messages/codes.h>

#include <tests/rovan/machine/v2xml/ApplicationLog.h>
#include <tests/rovan/machine/v2xml/MachineFolder.h>
#include <tests/rovan/notify/ProgressWindow.h>
#include <tests/rovan/shell/LoadedSimulation.h>
#include <tests/support/Exceptions.h>

namespace
{

using namespace tests;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using Units = measures::vxMeasurable::Units;

// Lengths are metric and chosen to be round in inches: 508 is 20, 50.8 is 2 and 254 is 10.
constexpr char Axes[] = R"(
    <axis id="X" type="translation" x="1" y="0" z="0" minvalue="0" maxvalue="508" initial_value="50.8"/>
    <axis id="Y" type="translation" x="0" y="1" z="0" minvalue="0" maxvalue="508" initial_value="254"/>)";

struct MachineLoadingTest : testing::Test
{
    ApplicationLog log;
    MachineFolder folder;
    LoadedSimulation simulation;
};

TEST_F(MachineLoadingTest, TellsWhatHappensInItsOrder)
{
    folder.Write(Axes);
    simulation.Load(folder.GetPath());
    EXPECT_EQ(simulation.witness.Take(), "[begin unload forget [no machine] collisions start adopt end]");
    EXPECT_THAT(log.TakeLines(),
                ElementsAre(HasSubstr("vxRovanProcLoadMachineDefinition::before CreateMachineDefinition"),
                            HasSubstr("vxRovanProcLoadMachineDefinition::after CreateMachineDefinition"),
                            HasSubstr("vxRovanProcLoadMachineDefinition::after AddAllCollCheck"),
                            HasSubstr("vxRovanProcLoadMachineDefinition::after SetInfo"),
                            HasSubstr("vxRovanShell::after LoadMachineDefinition"),
                            HasSubstr("vxRovanShell::after AfterLoadMachineDefinition")));

    // The second call asks for the mode that is already on and must add nothing to the record; the
    // same goes for leaving it below.
    simulation.loading.SetEditMode(true);
    simulation.loading.SetEditMode(true);
    EXPECT_EQ(simulation.witness.Take(), "unload [no toolpath]");
    simulation.loading.SetEditMode(false);
    simulation.loading.SetEditMode(false);
    EXPECT_EQ(simulation.witness.Take(), "[new machine] adopt");

    simulation.loading.NewMachineDefinition();
    EXPECT_EQ(simulation.witness.Take(), "unload [no toolpath] forget collisions [no machine]");
    EXPECT_EQ(simulation.GetMachine().GetName(), u"New machine");
    EXPECT_TRUE(simulation.processor.GetObjectMap().empty());
}

/// Does something once within the notification that it waits for.
struct Meddler final : vxRovanPluginNotificationHandler
{
    void OnToolPathInvalidated() override { Meddle(onToolPathInvalidated); }
    void OnMachineDefinitionInvalidated() override { Meddle(onMachineInvalidated); }
    void OnNewMachineDefinitionLoaded() override { Meddle(onMachineLoaded); }

    std::function<void()> onToolPathInvalidated;
    std::function<void()> onMachineInvalidated;
    std::function<void()> onMachineLoaded;

private:
    static void Meddle(std::function<void()>& action)
    {
        // The slot is emptied before the action runs, so a notification raised by the action finds
        // null there and can't recurse.
        if (const auto once = std::exchange(action, nullptr))
            once();
    }
};

TEST_F(MachineLoadingTest, LetsHandlersMeddle)
{
    Meddler meddler;
    simulation.dispatcher.AddHandler(misc::Borrow<vxRovanPluginNotificationHandler>(&meddler));
    const MachineFolder other;
    other.Write(Geometry("A", R"(objtype="geometry")"));
    folder.Write(Axes);
    // The other machine is loaded in the middle of the outer load. The outer one finishes last and
    // must win: two objects, X and Y, and not the single geometry A.
    meddler.onMachineInvalidated = [&] { simulation.Load(other.GetPath()); };
    simulation.Load(folder.GetPath());
    EXPECT_EQ(simulation.processor.GetObjectMap().size(), 2);
    EXPECT_EQ(simulation.holder.GetFileName(), folder.GetPath());
    simulation.witness.Take();

    // Asks for edit mode while it is being entered, which must not repeat the events.
    meddler.onToolPathInvalidated = [&] { simulation.loading.SetEditMode(true); };
    simulation.loading.SetEditMode(true);
    EXPECT_EQ(simulation.witness.Take(), "unload [no toolpath]");

    // The handler's exception reaches the caller, and the machine stays in edit mode as if leaving
    // it had never been asked.
    meddler.onMachineLoaded = [] { throw misc::vxException(5, u"not now"); };
    EXPECT_THAT([&] { simulation.loading.SetEditMode(false); }, Raises(5));
    EXPECT_TRUE(simulation.holder.IsInEditMode());

    simulation.witness.Take();
    // The handler enters edit mode again while it is being left. The later request holds, although
    // the outer call still goes on to its "adopt".
    meddler.onMachineLoaded = [&] { simulation.loading.SetEditMode(true); };
    simulation.loading.SetEditMode(false);
    EXPECT_TRUE(simulation.holder.IsInEditMode());
    EXPECT_EQ(simulation.witness.Take(), "[new machine] unload [no toolpath] adopt");
}

TEST_F(MachineLoadingTest, LeavesEditModeAfterAFailedLoad)
{
    simulation.loading.SetEditMode(true);
    // Both axes appear twice, and the repeated names make the load fail.
    folder.Write(std::string(Axes) + Axes);
    EXPECT_THAT([&] { simulation.Load(folder.GetPath()); }, testing::Throws<misc::vxException>());
    simulation.witness.Take();
    // With no machine to take over, the mode is switched off without any event.
    simulation.loading.SetEditMode(false);
    EXPECT_FALSE(simulation.holder.IsInEditMode());
    EXPECT_EQ(simulation.witness.Take(), "");
}

TEST_F(MachineLoadingTest, ForgetsThatTheMachineBeforeCameFromAStream)
{
    folder.Write(Axes);
    simulation.Load(folder.GetPath());
    simulation.holder.SetLoadedFromStream(true);
    // Converting the machine keeps the mark, since it is still the same machine; only the next
    // load clears it.
    simulation.loading.ChangeDisplayUnits(Units::Inch);
    EXPECT_TRUE(simulation.holder.IsLoadedFromStream());
    simulation.Load(folder.GetPath());
    EXPECT_FALSE(simulation.holder.IsLoadedFromStream());
}

TEST_F(MachineLoadingTest, ConvertsTheMachineBeforeAnythingElse)
{
    folder.Write(Axes);
    // Set before the load, so the metric file has to be converted on its way in: the upper limit
    // 508 becomes 508 / 25.4 = 20.
    simulation.holder.SetDisplayUnits(Units::Inch);
    // Y starts at 3 in display units, which must not be converted again. Infinity is no position,
    // so X falls back to its initial value, 50.8 / 25.4 = 2, with a warning.
    simulation.witness.starts = {{u"Y", 3}, {u"X", std::numeric_limits<double>::infinity()}};
    simulation.Load(folder.GetPath());
    EXPECT_NEAR(simulation.processor.GetAxisValue(u"X"), 2, 1e-9); // whose start is none
    EXPECT_EQ(simulation.processor.GetAxisValue(u"Y"), 3);
    EXPECT_THAT(log.TakeLines(), testing::Contains(HasSubstr("The axis X can't start where it should")));
    // The simulation works on a copy of its own, so both machines have to be in the new units.
    for (const auto& machine : {simulation.holder.GetMachineDefinition(), simulation.holder.GetSimulationCopy()})
    {
        EXPECT_EQ(machine->GetUnits(), Units::Inch);
        EXPECT_NEAR(dynamic_cast<rovan::mkdAxis&>(*machine->GetKinematicObject(u"X")).GetMaxValue(), 20, 1e-9);
    }

    // Without these starts, Y can only keep its place by conversion: 3 * 25.4 = 76.2. A return to
    // its initial value would give 254.
    simulation.witness.starts.clear();
    simulation.loading.ChangeDisplayUnits(Units::Metric);
    EXPECT_NEAR(simulation.processor.GetAxisValue(u"Y"), 76.2, 1e-9);
    EXPECT_EQ(simulation.holder.GetSimulationCopy()->GetUnits(), Units::Metric);
    simulation.witness.Take();
    simulation.loading.ChangeDisplayUnits(Units::Metric);
    EXPECT_EQ(simulation.witness.Take(), "") << "has them already";
    // Inch has to come back even though Metric was asked for twice.
    simulation.loading.RestoreUnits();
    EXPECT_EQ(simulation.holder.GetUnits(), Units::Inch);
}

misc::vxstring GetSampleMachine()
{
    const std::filesystem::path file = DataFile("../samples/machines/trunnion5/trunnion5.xml");
    // The full path can be compared with the file name that the holder keeps.
    return misc::vxFileName(file.string(), false).GetFullPath();
}

TEST_F(MachineLoadingTest, TellsHandlersOfItsProgress)
{
    struct Listener final : vxRovanPluginNotificationHandler
    {
        void OnInternalProcessProgressUpdate(vxIProgressHandlerBase* progress) override
        {
            heard = progress;
            // Emptied before the call, because the load started here may report progress too.
            if (const auto once = std::exchange(meddle, nullptr))
                once();
        }
        const vxIProgressHandlerBase* heard = nullptr;
        std::function<void()> meddle;
    } listener;
    folder.Write(Axes);
    // Loads the small machine while the sample is still being loaded; the sample must be the one
    // that remains.
    listener.meddle = [&] { simulation.Load(folder.GetPath()); };
    simulation.dispatcher.AddHandler(misc::Borrow<vxRovanPluginNotificationHandler>(&listener));
    ProgressWindow window;
    vxIMachineStream stream(GetSampleMachine());
    vxRovanProcLoadMachineDefinition(stream, &simulation.loading).Run(&window);
    EXPECT_GT(window.step, 0); // of its meshes
    EXPECT_EQ(listener.heard, &window);
    EXPECT_EQ(simulation.holder.GetFileName(), GetSampleMachine());
    EXPECT_TRUE(simulation.processor.GetObjectMap().contains(u"A")); // which the other machine lacks

    // Meddles a second time, at a later stage of the load, once the window is shown this text.
    window.awaitedInfo = u"Setting up the machine";
    window.onInfo = [&] { simulation.Load(folder.GetPath()); };
    vxRovanProcLoadMachineDefinition(stream, &simulation.loading).Run(&window);
    // Proves that the text came and the action ran. Without this, the checks below would pass even
    // if nothing had interfered.
    EXPECT_EQ(window.onInfo, nullptr);
    EXPECT_EQ(simulation.holder.GetFileName(), GetSampleMachine());
    EXPECT_TRUE(simulation.processor.GetObjectMap().contains(u"A"));
}

TEST_F(MachineLoadingTest, LeavesNoMachineWhenItFails)
{
    const struct
    {
        const char* what;
        std::string content;
        // Null where the content alone makes the load fail; otherwise the witness throws this
        // during the load of a good file.
        std::function<void()> fail;
        // A vxException keeps its own code, here 5, while a thrown int has none and arrives as 9.
        std::uint32_t error;
    } cases[] = {
        {"an axis twice", std::string(Axes) + Axes, nullptr, codes::NameIsTaken},
        {"a script that nobody can run", R"(<preprocessor fileName="moves.py" instance="moves"/>)", nullptr, 0},
        {"a late error", Axes, [] { throw misc::vxException(5, u"late"); }, 5},
        {"an unknown error", Axes, [] { throw 1; }, 9},
    };
    // The script is there, so its absence can't be the reason for the failure.
    WriteBytes(folder.GetSystemPath("moves.py"), "script");
    for (const auto& test : cases)
    {
        SCOPED_TRACE(test.what);
        // The error of the round before would otherwise spoil this load, which has to succeed so
        // that there is a machine to lose.
        simulation.witness.fail = nullptr;
        folder.Write(Axes);
        simulation.Load(folder.GetPath());

        folder.Write(test.content);
        simulation.witness.fail = test.fail;
        EXPECT_THAT([&] { simulation.Load(folder.GetPath()); }, Raises(test.error));
        EXPECT_FALSE(simulation.holder.GetMachineDefinition());
        EXPECT_FALSE(simulation.holder.GetSimulationCopy());
        EXPECT_TRUE(simulation.holder.GetFileName().empty());
        EXPECT_TRUE(simulation.processor.GetObjectMap().empty());

        // Saving without a machine must throw before it touches the file, so the bytes are
        // compared and not just the exception.
        const std::string before = ReadBytes(folder.GetSystemPath("machine.xml"));
        EXPECT_THAT([&] { simulation.loading.SaveMachineDefinition(folder.GetPath()); },
                    testing::Throws<misc::vxException>());
        EXPECT_EQ(ReadBytes(folder.GetSystemPath("machine.xml")), before);
    }

    folder.Write(Axes);
    // A standard exception passes through with its type and text, unlike the int above.
    simulation.witness.fail = [] { throw std::runtime_error("what it was"); };
    EXPECT_THAT([&] { simulation.Load(folder.GetPath()); },
                testing::ThrowsMessage<std::runtime_error>(testing::StrEq("what it was")));
}

TEST_F(MachineLoadingTest, NeedsTheNameOfAFile)
{
    struct Nameless final : vxIMachineStream
    {
        Nameless() : vxIMachineStream(misc::vxstring()) {}
        NamedFile OpenDefinitionFile() override
        {
            // Opening succeeds but yields a stream without a name, so it is the missing name that
            // the load has to report. The null passed to Run shows that a progress window is
            // optional.
            return misc::MakeAutoPointer<vxFileNameStream>(false, misc::vxstring());
        }
    } stream;
    EXPECT_THAT([&] { vxRovanProcLoadMachineDefinition(stream, &simulation.loading).Run(nullptr); },
                Raises(8,
                       u"Machine Definition file path is not determined in the settings file.\n"
                       u"Machine definition could not be loaded!"));
}

TEST_F(MachineLoadingTest, WarnsOfAxesThatCantStartWhereTheyShould)
{
    std::string axes;
    // Each axis starts at 6 with a maximum of 5. The three are named together in one warning and
    // don't stop the load.
    for (const char* const name : {"A", "B", "C"})
        axes += "<axis id=\"" + std::string(name) +
                R"(" type="translation" x="1" y="0" z="0" minvalue="0" maxvalue="5" initial_value="6"/>)";
    folder.Write(axes);
    simulation.Load(folder.GetPath());
    EXPECT_THAT(log.TakeLines(),
                testing::Contains(HasSubstr("The initial value for axis:  A,B,C is not within the axis limits.")));
}

TEST_F(MachineLoadingTest, MendsCollisionPairs)
{
    // B is on both sides of pair 1 and leaves both, so A against C remains. Pair 2 sets A against
    // itself, is left with nothing and goes, which leaves one pair.
    folder.Write(Geometry("A", R"(objtype="geometry")") + Geometry("B", R"(objtype="geometry")") +
                 Geometry("C", R"(objtype="geometry")") + R"(<collcheck id="1" name="1" group1="A,B" group2="B,C"/>
                     <collcheck id="2" name="2" group1="A" group2="A"/>)");
    simulation.Load(folder.GetPath());
    const auto& pairs = simulation.GetMachine().GetCollisionGroups();
    ASSERT_EQ(pairs.size(), 1);
    EXPECT_THAT(pairs.begin()->second.firstSide.GetNames(), ElementsAre(u"A"));
    EXPECT_THAT(pairs.begin()->second.secondSide.GetNames(), ElementsAre(u"C"));

    // Joined into one text, so the warnings may come in any order and on any line.
    std::string text;
    for (const std::string& line : log.TakeLines())
        text += line + "\n";
    for (const char* const warning : {"\"B\" was removed from both groups of the collision pair 1",
                                      "\"A\" was removed from both groups of the collision pair 2",
                                      "The collision pair \"2\" was removed"})
        EXPECT_THAT(text, HasSubstr(warning));
}

TEST_F(MachineLoadingTest, RenamesAnObjectWhereverTheMachineNamesIt)
{
    // A refers to B, and B to an object that doesn't exist. The collision pair names B too, so a
    // rename has several places to follow.
    folder.Write(Geometry("A", R"(objtype="wireedmhead" associatedheadname="B")") +
                 Geometry("B", R"(objtype="wireedmhead" associatedheadname="lost")") +
                 R"(<collcheck id="1" name="1" group1="A" group2="B"/>)");
    simulation.Load(folder.GetPath());
    const auto object = simulation.GetMachine().GetKinematicObject(u"B");
    // The name A is taken, so the rename fails and B must keep its name.
    EXPECT_THAT([&] { simulation.loading.RenameObject(object, u"A", {}); }, Raises(48));
    EXPECT_EQ(object->GetName(), u"B");
    simulation.loading.RenameObject(object, u"D", {});
    // It is the same object under its new name, not a copy.
    EXPECT_EQ(simulation.GetMachine().GetKinematicObject(u"D").Get(), object.Get());
    EXPECT_TRUE(simulation.processor.GetObjectMap().contains(u"D"));
    EXPECT_THAT(simulation.GetMachine().GetCollisionGroups().begin()->second.secondSide.GetNames(), ElementsAre(u"D"));

    const MachineFolder target;
    // Reads the references back from the saved text: A's reference to B is now to D, and the one
    // that led nowhere isn't written.
    simulation.loading.SaveMachineDefinition(target.GetPath());
    const std::string document = ReadBytes(target.GetSystemPath("machine.xml"));
    EXPECT_THAT(document, HasSubstr(R"(associatedheadname="D")"));
    EXPECT_THAT(document, testing::Not(HasSubstr("lost")));
}

} // namespace
