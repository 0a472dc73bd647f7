/*
 * Checks how post settings get from a machine's file into vxGenericPostDef and back. Many tests
 * put a few XML elements into a temporary machine.xml, read them with vxPostDefXMLReader and
 * compare fields or error codes. Others go the whole way round: they set or read definitions, save
 * the machine, read the same file again and compare, in part with a change of units between. The
 * last ones use vxPostDefXMLWriter on a file that exists already and check what else in it stays
 * as it was.
 */
#include <rovan/machine/v2xml/vxPostDefXMLReader.h>
#include <rovan/machine/v2xml/vxPostDefXMLWriter.h>
#include <rovan/machine/v2xml/vxV2XMLWriter.h>

#include <rovan/machine/query/scaletounits.h>

#include <post/vxPostException.h>

#include <tests/rovan/machine/v2xml/MachineFolder.h>
#include <tests/support/Exceptions.h>

namespace
{

using namespace tests;
namespace codes = post::codes;
using post::GenericAxis;
using post::vxQDLParam;
using Units = rovan::vxRovanMachDef::Units;
using Definition = vxGenericPostDef;

constexpr char InMetric[] = R"(version="1.8" units="metric")";
constexpr char InInches[] = R"(version="1.8" units="inch")";

// The file has Z, X, Y, while the order attributes say X, Y, Z, so a reader that ignored them
// would be noticed.
const std::string LinearAxes = R"(
    <axis id="Z" type="translation" order="third" pos="head" x="0" y="0" z="1" minvalue="-400" maxvalue="0"/>
    <axis id="X" type="translation" order="first" pos="table" x="1" y="0" z="0" minvalue="-300" maxvalue="300"/>
    <axis id="Y" type="translation" order="second" pos="head" x="0" y="1" z="0" minvalue="-200" maxvalue="200"/>)";

std::string Rotary(const std::string& id, const std::string& attributes)
{
    // The axis runs along Z through the point (1, 2, 3). Order, place and limits come from the
    // attributes, if at all.
    return "<axis id=\"" + id + R"(" type="rotation" x="0" y="0" z="1" rzx="1" rzy="2" rzz="3" )" + attributes + "/>";
}

/// A section with post settings that hold the elements.
std::string Settings(const std::string& elements, const std::string& id = "p")
{
    return "<post_definition><post_settings id=\"" + id + "\">" + elements + "</post_settings></post_definition>";
}

Definition ReadOnly(const std::string& elements, const std::string& machineData = InMetric)
{
    const MachineFolder folder;
    folder.Write(Settings(elements), machineData);
    // The definition is complete before the folder goes with its file; at(0) throws if the file
    // gave none.
    return vxPostDefXMLReader().ReadPostDefinitions(folder.GetPath()).at(0);
}

TEST(PostDefinitions, AreReadWithTheirAxes)
{
    const Definition definition =
        ReadOnly(R"(
        <post_data detection_mode="manual_mode" machine_type="chain_saw"/>
        <machine_dynamics feed_rate="100"/>
        <axis id="saw" type="spindle" x="0" y="0" z="1" dx="1" dy="0"/>)" +
                 LinearAxes + Rotary("C", R"(order="first" pos="table" maxvalue="360" minvalue="0")") +
                 Rotary("locked", "") + R"(
        <use tool_name="saw" workpiece="table" workpiece_name=""/>
        <dynamic_direction x="0" y="0" z="0"/>
        <saw_direction x="0" y="1" z="0"/>)");

    EXPECT_EQ(definition.name, u"p");
    EXPECT_EQ(definition.version, 1.8F);
    EXPECT_EQ(definition.detectionMode, Definition::DetectionMode::ManualMode);
    EXPECT_EQ(definition.machineType, Definition::MachineType::Contour);
    EXPECT_EQ(definition.machineDynamics->feedRate, 100);
    // A rate that the element leaves out is 0.
    EXPECT_EQ(definition.machineDynamics->rapidRate, 0);
    // Linear axes come first, by their order, then the rotary ones; the spindle isn't among them.
    // The axes themselves stay as in the file, Z, X, Y, C, locked, which is why X is at 1 and
    // locked at 4 below.
    EXPECT_EQ(definition.axisOrderNames, (std::vector<misc::vxstring>{u"X", u"Y", u"Z", u"C", u"locked"}));
    EXPECT_EQ(definition.workpiece, u"table");
    // A direction of zero length counts as none.
    EXPECT_FALSE(definition.dynamicDirection);
    // The element saw_direction decides, and not dx and dy of the spindle, which say 1 and 0.
    EXPECT_EQ(definition.spindles.at(u"saw").secondDirection, (Definition::Direction{0, 1, 0}));
    EXPECT_FALSE(definition.parameters);

    // The tool goes the other way along a table.
    const GenericAxis x{.name = u"X",
                        .type = GenericAxis::Type::Translation,
                        .position = GenericAxis::Position::Table,
                        .direction = {-1, 0, 0},
                        .minimum = -300,
                        .maximum = 300};
    EXPECT_EQ(definition.axes.at(1), x);
    // A rotary axis may do without order, place and limits. It follows C, which is the first, and
    // so becomes the second.
    const GenericAxis locked{.name = u"locked",
                             .type = GenericAxis::Type::Rotation,
                             .order = GenericAxis::Order::Second,
                             .direction = {0, 0, 1},
                             .point = {1, 2, 3}};
    EXPECT_EQ(definition.axes.at(4), locked);
}

TEST(PostDefinitions, InferTheKindOfMachineThatIsMissing)
{
    using enum Definition::MachineType;
    // Ends in the open attribute order=, which gets its quoted value where the axes are put
    // together.
    const std::string free = R"(pos="table" minvalue="0" maxvalue="360" order=)";
    const std::string a = Rotary("A", free + R"("first")");
    const std::string b = Rotary("B", free + R"("second")");
    const std::string saw =
        R"(<axis id="saw" type="spindle" x="0" y="0" z="1" dx="1" dy="0" dz="0"/><use tool_name="saw"/>)";
    // Without axes, the kind stays open. Three linear axes make a mill, also with one or two
    // rotary axes that have an order. A rotary axis without order and limits, such as T, makes a
    // turning machine, whether it stands before or behind the linear ones. With three rotary axes,
    // the saw that the element use names makes the difference between Contour and Mill.
    const struct
    {
        const char* name;
        std::string elements;
        Definition::MachineType type;
    } cases[] = {
        {"no axes", "", NotGiven},
        {"as older files say it",
         R"(<post_data detection_mode="unknown_detection_mode" machine_type="unknown_machine_definition_type"/>)",
         NotGiven},
        {"three", LinearAxes, Mill},
        {"four", LinearAxes + a, Mill},
        {"five", LinearAxes + a + b, Mill},
        {"five with a turret", LinearAxes + a + Rotary("T", ""), Turn},
        {"a turret before the linear axes", Rotary("T", "") + b + LinearAxes, Turn},
        {"six", saw + LinearAxes + a + b + Rotary("C", free + R"("third")"), Contour},
        {"six without a saw", LinearAxes + a + b + Rotary("C", free + R"("third")"), Mill},
    };
    for (const auto& each : cases)
    {
        SCOPED_TRACE(each.name);
        EXPECT_EQ(ReadOnly(each.elements).machineType, each.type);
    }
}

TEST(PostDefinitions, SayWhatIsWrong)
{
    const std::string free = R"(minvalue="0" maxvalue="360" )";
    // A missing version counts as too old. A rotary axis with limits needs an order and a place,
    // whereas one without them can do without both. B still fails behind a third axis, as no order
    // is left for it. Without linear axes, three rotary ones give InvalidAxisNames and two give
    // UnknownMachineMode. A lower limit without an upper one is an error as well.
    const struct
    {
        const char* name;
        std::string elements;
        std::uint32_t error;
        const char* machineData = InMetric;
    } cases[] = {
        {"old", "", codes::VersionTooOld, R"(version="1.4" units="metric")"},
        {"first version", "", codes::VersionTooOld, R"(units="metric")"},
        {"no units", "", codes::NoUnits, R"(version="1.8")"},
        {"other units", "", codes::UnknownUnits, R"(version="1.8" units="cm")"},
        {"no mode", "<post_data/>", codes::UnknownDetectionMode},
        {"other type", R"(<post_data detection_mode="manual_mode" machine_type="Mill"/>)", codes::UnknownMachineMode},
        {"no order", Rotary("A", free + R"(pos="head")"), codes::UnknownAxisOrder},
        {"behind the third", Rotary("A", R"(order="third")") + Rotary("B", ""), codes::UnknownAxisOrder},
        {"no place", Rotary("A", free + R"(order="first")"), codes::UnknownAxisPosition},
        {"no place of a linear axis",
         R"(<axis id="X" type="translation" order="first" x="1" y="0" z="0"/>)",
         codes::UnknownAxisPosition},
        {"no linear axes", Rotary("A", "") + Rotary("B", "") + Rotary("C", ""), codes::InvalidAxisNames},
        {"two axes", Rotary("A", "") + Rotary("B", ""), codes::UnknownMachineMode},
        {"no such spindle", R"(<post_data detection_mode="manual_mode"/><use tool_name="T"/>)", codes::UnknownTool},
        {"wide pole", R"(<qdlParam><param pole_angle_tol_degree="20"/></qdlParam>)", codes::InvalidParameters},
        {"no number", R"(<qdlParam><param interpolation_step="wide"/></qdlParam>)", codes::InvalidParameters},
        {"half a range", Rotary("A", R"(minvalue="0")"), misc::codes::NoNumberInText},
    };
    for (const auto& each : cases)
    {
        SCOPED_TRACE(each.name);
        EXPECT_THAT([&] { static_cast<void>(ReadOnly(each.elements, each.machineData)); }, Raises(each.error));
    }
}

/// One whose every value differs from what a file without it would give.
Definition MakeFullDefinition()
{
    Definition definition(Units::Inch);
    // Reading takes the name from the id of the settings, so the two have to be equal to come back
    // unchanged. The umlaut shows whether the encoding survives.
    definition.name = definition.id = u"Kopf \u00fc";
    // Saving brings the version up to the current one, so an older one would not compare equal
    // afterwards.
    definition.version = rovan::vxRovanMachDef::GetCurrentVersion();
    definition.detectionMode = Definition::DetectionMode::AutodetectSemiautomatic;
    definition.machineType = Definition::MachineType::Turn;
    using enum GenericAxis::Type;
    using enum GenericAxis::Position;
    using enum GenericAxis::Order;
    // This is the order in the file. The list of names below goes by kind and order instead: X, Y,
    // Z, then C.
    definition.axes = {{u"X", Translation, First, Table, {-1, 0, 0}, {}, -10, 20},
                       {u"C", Rotation, First, Table, {0, 0.6, 0.8}, {1, 2, 0.5}, -360, 360},
                       {u"Z", Translation, Third, Head, {0, 0, 1}, {}, -5, 0},
                       {u"Y", Translation, Second, Head, {0, 1, 0}, {}, -8, 8}};
    definition.axisOrderNames = {u"X", u"Y", u"Z", u"C"};
    definition.toolName = u"T1";
    definition.spindles[u"T1"] = {{1, 0, 0}, std::nullopt};
    definition.spindles[u"T2"] = {{0, 0, -1}, Definition::Direction{0, 1, 0}};
    // Equals the direction of T1, the spindle that toolName stands for.
    definition.toolSpindleDirection = {1, 0, 0};
    definition.dynamicDirection = {0, 0, 1};
    definition.workpieceName = u"part";
    definition.machineDynamics.emplace(Units::Inch).feedRate = 12.5;

    vxQDLParam& parameters = definition.parameters.emplace(Units::Inch);
    parameters.autoAnglePair = false;
    parameters.angleSelectOtherPair = true;
    parameters.startAngleType = vxQDLParam::ThirdSolution;
    parameters.solutionForStartAngleType = vxQDLParam::UseSecondSolution;
    parameters.startRotationAngleEnable = true;
    parameters.preferredStartAngle = 12.25;
    parameters.firstSolutionCloseTo0Enable = false;
    parameters.solutionForStartTranslation = vxQDLParam::UseCustom;
    parameters.customStartTranslation = {0, 0.5, 1};
    parameters.interpolationType = vxQDLParam::InterpolateAxes;
    parameters.interpolationStep = 1;
    parameters.interpolationStepEnable = true;
    parameters.interpolationDist = 0.75;
    parameters.interpolationDistEnable = true;
    parameters.interpolationRapidRateStep = 2;
    parameters.interpolationRapidRateStepEnable = true;
    parameters.interpolationRapidRateDist = 1.5;
    parameters.interpolationRapidRateDistEnable = true;
    parameters.angleChangeLimit = 90;
    parameters.retractDistForLargeAngleChange = 4;
    parameters.retractToolAtMaxEnable = true;
    parameters.retractAndRewindEnable = false;
    parameters.retractAndRewindAngleEnable = false;
    parameters.retractAndRewindAngleStep = 5;
    parameters.machineLimits = vxQDLParam::RotationalLimits;
    parameters.angleTolForMachineLimits = 0.5;
    parameters.limitLinearAxisTravel = false;
    parameters.poleHandling = vxQDLParam::ForceHeadAndTableRotation;
    parameters.toolpathAlignmentEnable = true;
    // So small a value would come back as 0 if the file had only a few decimals.
    parameters.toolpathTolerance = 1e-13;
    parameters.filterDuplicateMoves = true;
    parameters.SetPoleAngleTolDegree(1);
    return definition;
}

void Save(const rovan::vxRovanMachDef& machine, const MachineFolder& folder)
{
    // Writes over machine.xml, which folder.Read() opens, so a save followed by a read is a full
    // round trip.
    vxIMachineStream stream(folder.GetPath());
    rovan::vxV2XMLWriter(stream, machine).Write();
}

TEST(PostDefinitions, StayWithTheirMachine)
{
    const MachineFolder folder;
    folder.Write("", InInches);
    const auto machine = folder.Read();
    Definition automatic(Units::Inch); // nothing is known of its axes
    automatic.name = automatic.id = u"auto";
    machine->SetPostDefinitions({MakeFullDefinition(), automatic});
    Save(*machine, folder);

    const auto loaded = folder.Read();
    ASSERT_EQ(loaded->GetPostDefinitions().size(), 2);
    // The values set in MakeFullDefinition differ from the defaults, so a field lost in writing or
    // reading would show here.
    EXPECT_EQ(loaded->GetPostDefinitions()[0], MakeFullDefinition());
    EXPECT_EQ(loaded->GetPostDefinitions()[1].machineType, Definition::MachineType::NotGiven);

    rovan::vxRovanMachDefHelper::ScaleToUnits(*loaded, Units::Metric);
    Save(*loaded, folder);
    const Definition converted = folder.Read()->GetPostDefinitions().at(0);
    EXPECT_EQ(converted.GetUnits(), Units::Metric);
    // An inch is 25.4 mm: the limit 20 becomes 508, the coordinate 2 becomes 50.8, the distance 4
    // becomes 101.6 and the feed rate 12.5 becomes 317.5.
    EXPECT_DOUBLE_EQ(converted.axes[0].maximum, 508);
    EXPECT_DOUBLE_EQ(converted.axes[1].point.y, 50.8F);
    EXPECT_DOUBLE_EQ(converted.parameters->retractDistForLargeAngleChange, 101.6);
    EXPECT_DOUBLE_EQ(converted.machineDynamics->feedRate, 317.5);
}

TEST(PostDefinitions, KeepShortTimesInOtherUnits)
{
    const MachineFolder folder;
    folder.Write(Settings(R"(<machine_dynamics feed_rate="0.1" rapid_rate="1" tool_change_time="0.1"/>)"));
    // Each round reads the file, converts the machine and saves it, first to inches and then back.
    // A feed rate of 0.1 is about 0.0039 in inches, so rounding to a few decimals in the file
    // would cost much of it.
    for (const Units units : {Units::Inch, Units::Metric})
    {
        const auto machine = folder.Read();
        rovan::vxRovanMachDefHelper::ScaleToUnits(*machine, units);
        Save(*machine, folder);
    }
    const post::vxMachDynamics dynamics = *folder.Read()->GetPostDefinitions().at(0).machineDynamics;
    EXPECT_NEAR(dynamics.feedRate, 0.1, 1e-6);
    EXPECT_NEAR(dynamics.toolChangeTime, 0.1, 1e-6);
}

TEST(PostDefinitions, KeepWhatTheFileLeavesOpenInItsUnits)
{
    const MachineFolder folder;
    folder.Write(Settings(R"(<qdlParam><param retract_dist_for_large_angle_change="4"/>
        <param interpolation_step="7" auto_angle_pair="no"/><param limit_linear_axis_travel="no"/>
        <param pole_handling="other"/><param solution_for_start_translation="use_custom" x="0" y="1"/></qdlParam>)"),
                 InInches);
    // The step, the limit of linear travel and the pole handling aren't set here, so what the file
    // says of them has to leave the values of a new vxQDLParam in inches. The same goes for the
    // custom translation, which has x and y but no z.
    vxQDLParam expected(Units::Inch);
    expected.retractDistForLargeAngleChange = 4;
    expected.autoAnglePair = false;
    expected.solutionForStartTranslation = vxQDLParam::UseCustom;
    expected.interpolationDist = 10;

    vxPostDefXMLReader reader;
    // These defaults are metric and the file is in inches, so they are converted before they fill
    // the gaps: 254 mm become the 10 expected above.
    vxQDLParam defaults(Units::Metric);
    defaults.interpolationDist = 254;
    defaults.interpolationRapidRateDist = 2.54;
    reader.SetDefaultParams(defaults);
    const vxQDLParam parameters = *reader.ReadPostDefinitions(folder.GetPath()).at(0).parameters;
    EXPECT_EQ(parameters, expected);
    // Defaults belong to the one reader they were given to. Reading the whole machine doesn't use
    // them and gives 0.25 for the same file.
    EXPECT_EQ(folder.Read()->GetPostDefinitions().at(0).parameters->interpolationDist, 0.25);
}

/// Names and first feed rates.
std::vector<std::pair<misc::vxstring, double>> Summarize(const std::vector<Definition>& definitions)
{
    std::vector<std::pair<misc::vxstring, double>> summary;
    // Settings without dynamics are listed with the rate of a default vxMachDynamics.
    for (const Definition& definition : definitions)
        summary.emplace_back(definition.name, definition.machineDynamics.value_or(post::vxMachDynamics()).feedRate);
    return summary;
}

TEST(PostDefinitions, AreFoundByTheirIds)
{
    const MachineFolder folder;
    const std::string settings = R"(<post_settings id="a"><machine_dynamics feed_rate="1"/></post_settings>
                                    <post_settings id="a"><machine_dynamics feed_rate="2"/></post_settings>
                                    <post_settings><machine_dynamics feed_rate="3"/></post_settings>)";
    folder.Write("<post_definition>" + settings + "</post_definition>");
    const vxPostDefXMLReader reader;
    const misc::vxstring path = folder.GetPath();
    // Ids may occur twice, and settings without one get an empty name. Both listings keep the
    // order of the file.
    EXPECT_THAT(Summarize(reader.ReadPostDefinitions(path)),
                testing::ElementsAre(std::pair(u"a", 1), std::pair(u"a", 2), std::pair(u"", 3)));
    EXPECT_EQ(reader.ListPostSettingsIds(path), (std::vector<misc::vxstring>{u"a", u"a", u""}));
    // Of two settings with the same id the first is taken, hence 1 and not 2.
    EXPECT_EQ(reader.ReadPostSettings(path, u"a", false).machineDynamics->feedRate, 1);
    EXPECT_THAT([&] { static_cast<void>(reader.ReadPostSettings(path, u"b", false)); },
                Raises(codes::UnknownPostSettings));
    // With true as the last argument the settings need axes, and these have none.
    EXPECT_THAT([&] { static_cast<void>(reader.ReadPostSettings(path, u"a", true)); }, Raises(codes::InvalidAxisCount));

    // Who asks for none gets none from an old file.
    folder.Write(Settings("<post_data/>", "a"), R"(version="1.4" units="metric")");
    // With an empty id, neither the old version nor the lack of axes is an error, and the version
    // of the file is still reported.
    EXPECT_EQ(reader.ReadPostSettings(path, u"", true).version, 1.4F);
    EXPECT_THAT([&] { static_cast<void>(reader.ReadPostSettings(path, u"a", false)); }, Raises(codes::VersionTooOld));

    // This error and the next have the code 0, so they are told apart by their text.
    EXPECT_THAT([&] { static_cast<void>(reader.ReadPostDefinitions(folder.GetPath("other.xml"))); },
                Raises(0, u"Xml file not found."));
    WriteBytes(folder.GetSystemPath("machine.xml"), "<machine_definition>");
    EXPECT_THAT([&] { static_cast<void>(reader.ReadPostDefinitions(path)); }, Raises(0, u"Corrupted Xml file."));
}

TEST(vxPostDefXMLWriter, ChangesNothingElseInTheFile)
{
    // Writes one definition and then an empty list. The second call must change nothing, although
    // its last argument asks for clearing. The rate of 254 is metric, so a file in inches gives it
    // back as 254 / 25.4 = 10.
    const auto write = [](const MachineFolder& folder, const char16_t* name, bool clears)
    {
        Definition definition;
        definition.name = name;
        definition.machineDynamics.emplace().feedRate = 254;
        vxIMachineStream stream(folder.GetPath());
        vxPostDefXMLWriter::WritePostDefinitions(stream, {definition}, clears);
        vxPostDefXMLWriter::WritePostDefinitions(stream, {}, true);
        return Summarize(vxPostDefXMLReader().ReadPostDefinitions(folder.GetPath()));
    };
    using testing::ElementsAre;
    const MachineFolder folder;
    // The folder has no machine.xml yet, so the writer has to create it.
    EXPECT_THAT(write(folder, u"first", true), ElementsAre(std::pair(u"first", 254)));
    folder.Write("<!-- mine -->", InInches);
    EXPECT_THAT(write(folder, u"old", false), ElementsAre(std::pair(u"old", 10)));
    // Without clearing, new settings go behind those in the file; with it, as in the next call,
    // they replace them.
    EXPECT_THAT(write(folder, u"new", false), ElementsAre(std::pair(u"old", 10), std::pair(u"new", 10)));
    EXPECT_THAT(write(folder, u"newer", true), ElementsAre(std::pair(u"newer", 10)));
    EXPECT_NE(ReadBytes(folder.GetSystemPath("machine.xml")).find("<!-- mine -->"), std::string::npos);

    // A machine may also stand in its file without an element around it.
    WriteBytes(folder.GetSystemPath("machine.xml"), R"(<machine_data version="1.8" units="metric"/>)");
    EXPECT_THAT(write(folder, u"only", false), ElementsAre(std::pair(u"only", 254)));
}

TEST(vxPostDefXMLWriter, BringsOldFilesUpToDate)
{
    const MachineFolder folder;
    // The group named later is defined nowhere in this file, as may happen when a machine is
    // loaded in parts or completed afterwards; the update has to keep the name.
    folder.Write(R"(<axis id="X" type="translation" x="1" y="0" z="0"/><collcheck id="c" group1="X" group2="later"/>)" +
                     Geometry("part", R"(objtype="workpiece")") + Settings("", "old"),
                 R"(version="1.5" units="metric")");
    Definition definition;
    definition.name = u"new";
    vxPostDefXMLWriter::WriteToFile(folder.GetPath(), {definition}, false, false);
    // Looks at the text itself, since a reader could drop the unknown name or add an object of its
    // own. The name later must still be there, and no stock may have been added to the workpiece.
    const std::string text = ReadBytes(folder.GetSystemPath("machine.xml"));
    EXPECT_NE(text.find("later"), std::string::npos);
    EXPECT_EQ(text.find("stock"), std::string::npos);
    // The option keeps the unknown group name from getting in the way of reading.
    const auto machine = folder.Read({.keepUnknownCollisionNames = true});
    EXPECT_EQ(machine->GetVersion(), rovan::vxRovanMachDef::GetCurrentVersion());
    EXPECT_TRUE(machine->ContainsObject(u"X"));
    // The settings old and new: with false as the third argument, those in the file stay.
    EXPECT_EQ(machine->GetPostDefinitions().size(), 2);

    // Version 2.0 is above the current 1.8, so the file is refused, with both numbers in the
    // message.
    folder.Write("", R"(version="2.0" units="metric")");
    EXPECT_THAT([&] { vxPostDefXMLWriter::WriteToFile(folder.GetPath(), {definition}, true, false); },
                Raises(0,
                       u"Xml file version is newer than current version.\n(Current release verion = 1.800000, XML "
                       u"verion = 2.000000 )."));
}

} // namespace
