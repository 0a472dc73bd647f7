/*
 * Reads small machine definitions with vxV2XMLReader and checks the machine, the warnings or the
 * error that come out. The common pattern is to write machine.xml and its meshes into a
 * MachineFolder, call its Read and look objects up by name. Tests that need the reader's own
 * lists, or a host which serves files itself, build a vxIMachineStream and a reader on it instead.
 * Where log lines count, the ApplicationLog is created before reading and its lines are taken
 * afterwards. Triangles are written in different sizes, so that the bounding box of a mesh tells
 * which file it came from.
 */
#include <rovan/machine/model/mkdHeldTool.h>
#include <rovan/machine/model/mkdInitialStock.h>
#include <rovan/machine/model/mkdRevolvingSet.h>
#include <rovan/machine/model/mkdRotationalAxis.h>
#include <rovan/machine/model/mkdStockGeometry.h>
#include <rovan/machine/model/mkdToolpathGeometry.h>
#include <rovan/machine/model/mkdTranslationalAxis.h>
#include <rovan/machine/model/mkdWireEDMHead.h>
#include <rovan/machine/model/mkdWorkPiece.h>
#include <rovan/machine/query/mounting.h>

#include <cadcam/errors/codes.h>

#include <tests/rovan/machine/v2xml/ApplicationLog.h>
#include <tests/rovan/machine/v2xml/MachineFolder.h>
#include <tests/support/Exceptions.h>

#include <misc/files/vxStdInputStream.h>
#include <misc/numbers/vxValueValidator.h>

#include <gmock/gmock.h>

#include <mutex>
#include <set>
#include <thread>

namespace
{

using namespace tests;
using misc::vxstring;
using rovan::mkdObjectType;
using rovan::vxRovanMachDef;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::UnorderedElementsAre;
using Units = vxRovanMachDef::Units;
using Point = cadcam::vxTPoint3d<float>;

// Writes each object as its direct parent and its name, or as the bare name at the top of a tree,
// so that one list checks order and nesting together. A table below offset, which is below X,
// reads "offset/table" and not "X/offset/table".
std::vector<vxstring> Describe(const std::vector<vxRovanMachDef::Placed>& objects)
{
    std::vector<vxstring> names;
    for (const auto& [object, parent] : objects)
        names.push_back((parent ? parent->GetName() + u"/" : vxstring()) + object->GetName());
    return names;
}

// Finds an object by name as the given kind. The tests here leave out the tree, so they look among
// the objects that stand outside the magazines.
template <class Kind>
misc::vxAutoPointer<Kind> Get(const vxRovanMachDef& machine, const vxstring& name, const vxstring& tree = {})
{
    return vxRovanMachDef::GetObject<Kind>(name, machine.GetNameMap(tree));
}

// Builds a transform whose matrix is the identity, which raises no warning about the matrix and
// leaves nested objects where they are. The line break at the end matters: of two transforms in a
// row the second stands one line lower, and the test of broken machines expects the line number in
// the error to show it.
std::string Transform(const std::string& name, const std::string& attributes = {}, const std::string& nested = {})
{
    return "<transform id=\"" + name + "\" initialvalue=\"1,0,0,0,0,1,0,0,0,0,1,0,0,0,0,1\" " + attributes + ">" +
           nested + "</transform>\n";
}

TEST(vxV2XMLReader, ReadsAMachineThatMoves)
{
    const MachineFolder folder;
    folder.WriteTriangle("table.stl", 10);
    // The mesh is called Table.STL here but table.stl on disk, so the table gets its triangle only
    // if the lookup disregards case. The matrix is written row by row, so the 5 that ends its
    // second row is a shift along y.
    folder.Write(R"(
        <axis id="X" type="translation" x="1" y="0" z="0" minvalue="-100" maxvalue="200" initial_value="20">
            <transform id="offset" initialvalue="1,0,0,0, 0,1,0,5, 0,0,1,0, 0,0,0,1">
                <geometry name="table" geo="Table.STL" clrr="1" clrg="0.5" clrb="0" alpha="0.25" objtype="geometry"/>
            </transform>
        </axis>)");
    const auto machine = folder.Read({.listens = true});

    EXPECT_THAT(Describe(machine->GetMainTreeTopDown()), ElementsAre(u"X", u"X/offset", u"offset/table"));
    const auto axis = Get<rovan::mkdAxis>(*machine, u"X");
    EXPECT_EQ(axis->GetValue(), 20);
    const auto offset = Get<rovan::mkdCoordinateTransform>(*machine, u"offset");
    // The offset adds 5 along y and the axis, moved from its start at 20 to 30, adds 30 along x.
    // The table must therefore end up at 30, 5, 0, which shows that both objects above it take
    // part.
    offset->SetCurrentMatrix(offset->GetInitialMatrix());
    axis->SetValue(30);

    const auto table = Get<rovan::mkdPolygonalGeometry>(*machine, u"table");
    EXPECT_EQ(table->GetTransform().GetTranslation(), (Point{30, 5, 0}));
    EXPECT_EQ(table->GetMesh()->GetNumberOfTriangles(), 1);
    // The mesh stays in the table's own coordinates: its box still ends at 10, although the table
    // has moved by 30.
    EXPECT_EQ(table->GetMesh()->GetBoundingBox().max, (Point{10, 10, 0}));
    EXPECT_EQ(table->GetAppearance().GetColor(), misc::vxColor(1, 0.5F, 0));
    EXPECT_EQ(table->GetAppearance().GetTransparency(), 0.25F);
}

TEST(vxV2XMLReader, ReadsWhatTheFileSaysOfTheMachine)
{
    const MachineFolder folder;
    const std::string machineData = R"(<machine_data name="Mühle" version="1.5" units="inch" controller="C1">
        <view_transform initialvalue="1,0,0,7,0,1,0,0,0,0,1,0,0,0,0,1"/></machine_data>)";
    const std::string axis = R"(<axis id="X" x="1" y="0" z="0"/>)";
    WriteBytes(folder.GetSystemPath("machine.xml"), axis + machineData); // objects before units, and no root element
    const auto machine = folder.Read();
    EXPECT_EQ(machine->GetName(), u"Mühle");
    EXPECT_EQ(machine->GetVersion(), 1.5F);
    EXPECT_EQ(machine->GetControllerName(), u"C1");
    EXPECT_EQ(machine->GetViewTransform().GetTranslation().x, 7);
    EXPECT_EQ(machine->GetUnits(), Units::Inch);
    EXPECT_EQ(Get<rovan::mkdAxis>(*machine, u"X")->GetUnits(), Units::Inch);

    // With neither units nor version in the file, the units come from the options and the version
    // counts as 1.
    folder.Write({}, "name=\"\"");
    EXPECT_EQ(folder.Read({.defaultUnits = Units::Inch})->GetUnits(), Units::Inch);
    EXPECT_EQ(folder.Read({.defaultUnits = Units::Inch})->GetVersion(), 1);
}

// Keeps apart the initial value that the file asks for and the value at which the axis really
// starts. They differ where the file asks for something that the limits do not allow.
TEST(vxV2XMLReader, GivesAxesTheirLimitsAndStart)
{
    struct Case
    {
        const char* attributes;
        double initialValue;
        double value;
        bool isOutside = false;
    };
    // Without an initial value the axis starts at 0 if its limits include it, else in their
    // middle, (10 + 20) / 2 = 15, or at 10 if the upper limit is infinite and there is no middle.
    // An initial value of 30 in 10 to 20 is kept as initial value, but the axis starts at 15 and
    // is listed as outside. The last case shows that an axis without limits in the file still has
    // some, since -1000.5 lies outside them.
    const Case cases[] = {
        {"", 0, 0},
        {R"(minvalue="-50" maxvalue="50")", 0, 0},
        {R"(minvalue="10" maxvalue="20")", 15, 15},
        {R"(minvalue="10" maxvalue="inf")", 10, 10},
        {R"(minvalue="10" maxvalue="20" initial_value="20")", 20, 20},
        {R"(minvalue="10" maxvalue="20" initial_value="30")", 30, 15, true},
        {R"(minvalue="20" maxvalue="10" initial_value="5")", 5, 0},
        {R"(initial_value="-1000.5")", -1000.5, 0, true},
    };
    for (const auto& [attributes, initialValue, value, isOutside] : cases)
    {
        SCOPED_TRACE(attributes);
        const MachineFolder folder;
        folder.Write("<axis id=\"A\" type=\"rotation\" x=\"0\" y=\"0\" z=\"2\" rzx=\"1\" rzy=\"2\" rzz=\"3\" " +
                     std::string(attributes) + "/>");
        // The reader is built by hand because the list of axes outside their limits belongs to it
        // and not to the machine. The list is asked for after Read, which fills it.
        vxIMachineStream stream(folder.GetPath());
        rovan::vxV2XMLReader reader(stream);
        const auto axis = Get<rovan::mkdRotationalAxis>(*reader.Read(), u"A");
        EXPECT_EQ(axis->GetInitialValue(), initialValue);
        EXPECT_EQ(axis->GetValue(), value);
        // The file gives 0, 0, 2 as direction; the axis must bring it to length 1, or each step
        // along or around it would be scaled.
        EXPECT_EQ(axis->GetDirection(), (Point{0, 0, 1}));
        EXPECT_EQ(axis->GetRotationCenter(), (Point{1, 2, 3}));
        EXPECT_EQ(reader.GetAxesOutsideLimits().size(), isOutside ? 1 : 0);
    }
}

TEST(vxV2XMLReader, KnowsTheValuesOfDiscreteAxes)
{
    struct Case
    {
        const char* attributes;
        std::vector<double> allowed;
        std::vector<double> refused;
    };
    // Steps count from minvalue: 5, 20, 35 and 50 are allowed, 15 is not. 65 would be 5 + 4 * 15
    // but lies above 50, and is refused as NotAllowed as well. A step of 0 still allows 1 and
    // refuses 0.5. Empty entries in a list are skipped, a discrete_list without values restricts
    // nothing here, and the list may also stand in valuetype itself.
    const Case cases[] = {
        {R"(valuetype="cont")", {0.1}, {}},
        {R"(valuetype="discrete_stepped" minvalue="5" maxvalue="50" step="15")", {5, 20, 50}, {15, 65}},
        {R"(valuetype="discrete_stepped" step="0")", {1}, {0.5}},
        {R"(valuetype="discrete_list" values="0,90,,180,")", {0, 90, 180}, {45}},
        {R"(valuetype="discrete_list")", {45}, {}},
        {R"(valuetype="0,90,180")", {90}, {45}},
    };
    for (const auto& [attributes, allowed, refused] : cases)
    {
        SCOPED_TRACE(attributes);
        const MachineFolder folder;
        folder.Write("<axis id=\"C\" x=\"0\" y=\"0\" z=\"1\" " + std::string(attributes) + "/>");
        const auto machine = folder.Read();
        const auto axis = Get<rovan::mkdAxis>(*machine, u"C");
        for (const double value : allowed)
            EXPECT_EQ(axis->CheckValue(value), rovan::vxAxisLimitViolation::None) << value;
        for (const double value : refused)
            EXPECT_EQ(axis->CheckValue(value), rovan::vxAxisLimitViolation::NotAllowed) << value;
    }
}

TEST(vxV2XMLReader, KnowsMountAdaptersOfAllVersions)
{
    struct Case
    {
        const char* version;
        const char* attributes;
        bool isAdapter;
        bool keepsWhatIsMounted;
    };
    // In version 1.7 the name ToolAdapter2 is enough to make a transform an adapter, and an
    // unknown objtype is put up with. In 1.8 the objtype decides: without it the same name is a
    // plain transform. An adapter declared this way drops the objects nested in it, while the one
    // recognised by its name keeps them.
    const Case cases[] = {
        {"1.7", "", true, true},
        {"1.7", R"(objtype="something")", true, true},
        {"1.8", "", false, true},
        {"1.8", R"(objtype="mountadapter")", true, false},
    };
    for (const auto& [version, attributes, isAdapter, keepsWhatIsMounted] : cases)
    {
        SCOPED_TRACE(std::string(version) + attributes);
        const MachineFolder folder;
        folder.Write(Transform("ToolAdapter2", attributes, Transform("mounted")),
                     "units=\"metric\" version=\"" + std::string(version) + "\"");
        const auto machine = folder.Read();
        EXPECT_EQ(machine->GetKinematicObject(u"ToolAdapter2")->GetType() == mkdObjectType::MountAdapter, isAdapter);
        EXPECT_EQ(machine->ContainsObject(u"mounted"), keepsWhatIsMounted);
    }
}

TEST(vxV2XMLReader, TellsOfAxesWhoseTypeIsMisspelt)
{
    // An empty type counts as misspelt too. Either way the machine is still read, so the line in
    // the log is what tells the user.
    for (const auto& [type, lines] : {std::pair("rotation", 0U), {"translation", 0U}, {"", 1U}, {"rotary", 1U}})
    {
        ApplicationLog log;
        const MachineFolder folder;
        // The element has both a direction and a centre of rotation, so that it is complete for
        // either type and a wrong type is the one thing left to log.
        folder.Write("<axis id=\"C\" x=\"0\" y=\"0\" z=\"1\" rzx=\"0\" rzy=\"0\" rzz=\"0\" type=\"" +
                     std::string(type) + "\"/>");
        static_cast<void>(folder.Read());
        EXPECT_EQ(log.TakeLines().size(), lines) << type;
    }
}

TEST(vxV2XMLReader, ReplacesMatricesThatDoMoreThanMove)
{
    struct Case
    {
        const char* version;
        const char* matrix;
        std::size_t warnings;
    };
    // The cases scale by 2, mirror x, or hold 15, 1 and 17 entries instead of 16. Each gives a
    // warning and a default matrix, so the shift of 9 is dropped with the rest. An x among 17
    // entries is a matter of the wrong count; with exactly 16 entries, a text that is no number is
    // an error, as the test of broken machines shows. In version 1.0 an empty matrix passes
    // without a warning.
    const Case cases[] = {
        {"1.8", "2,0,0,9,0,2,0,0,0,0,2,0,0,0,0,1", 1},
        {"1.8", "-1,0,0,9,0,1,0,0,0,0,1,0,0,0,0,1", 1},
        {"1.8", "1,0,0,9,0,1,0,0,0,0,1,0,0,0,0", 1},
        {"1.8", "abc", 1},
        {"1.8", "1,0,0,9,0,1,0,0,0,0,1,0,0,0,0,x,1", 1},
        {"1.0", "", 0},
    };
    for (const auto& [version, matrix, warnings] : cases)
    {
        SCOPED_TRACE(matrix);
        ApplicationLog log;
        const MachineFolder folder;
        folder.Write("<transform id=\"T\" initialvalue=\"" + std::string(matrix) + "\"/>",
                     "units=\"metric\" version=\"" + std::string(version) + "\"");
        // Nothing here holds the machine after this statement, so the transform has to live on
        // through its own pointer.
        const auto transform = Get<rovan::mkdCoordinateTransform>(*folder.Read(), u"T");
        EXPECT_EQ(transform->GetInitialMatrix(), rovan::mkdKinematicObject::Matrix());
        EXPECT_EQ(log.TakeLines().size(), warnings);
    }
}

// These machines can be read, but an object would move wrongly or a collision check would miss
// something. The reader must say so in its warnings instead of throwing.
TEST(vxV2XMLReader, WarnsOfWhatKeepsCollisionsFromBeingFound)
{
    const auto makeAxis = [](const std::string& attributes)
    { return "<axis id=\"A\" x=\"1\" y=\"0\" z=\"0\" rzx=\"0\" rzy=\"0\" rzz=\"0\" " + attributes + "/>"; };
    // The type "rotary" makes the axis slide, and "-0,5" has a decimal comma. The rows of the
    // matrix are rounded, with 2 * 0.7071 * 0.7071 = 0.99998, which is enough for a warning. A
    // group that names a transform has no shape, even if a vice with a shape is nested in that
    // transform. In "A, A" the blank behind the comma is what the user is told to leave out.
    const std::pair<std::string, const char*> cases[] = {
        {makeAxis(R"(type="rotary")"), "The axis A slides"},
        {makeAxis(R"(type="rotation" minvalue="-0,5" maxvalue="90")"), "minvalue=\"-0,5\""},
        {makeAxis(R"(type="rotation" minvalue="200" maxvalue="-400")"), "minvalue is above its maxvalue"},
        {R"(<transform id="T" initialvalue="0.7071,-0.7071,0,0, 0.7071,0.7071,0,0, 0,0,1,0, 0,0,0,1"/>)", "(T)"},
        {makeAxis(R"(type="rotation")") + R"(<collcheck id="all" group1="A" group2="A"/>)", "has no shape"},
        {R"(<magazine><head name="pallet"/></magazine><transform id="T">)" + Geometry("vice", R"(objtype="fixture")") +
             R"(</transform><collcheck id="all" group1="T" group2="vice"/>)",
         "\"T\", which has no shape"},
        {makeAxis(R"(type="rotation")") + R"(<collcheck id="all" group1="A"/>)", "one of its groups is empty"},
        {makeAxis(R"(type="rotation")") + R"(<collcheck id="all" group1="A" group2="A, A"/>)", "Leave out the blanks"},
        {R"(<collcheck id="all" group1="A" group2="B"/><collcheck id="all" group1="A" group2="C"/>)", "id \"all\" is"},
        {R"(<geometry name="table" geo="no.stl" clrr="0" clrg="0" clrb="0"/>)", "/no.stl\" is missing"},
    };
    for (const auto& [elements, warning] : cases)
    {
        const ApplicationLog log;
        const MachineFolder folder;
        folder.Write(elements);
        vxIMachineStream stream(folder.GetPath());
        rovan::vxV2XMLReader reader(stream);
        static_cast<void>(reader.Read());
        // All warnings are joined, so a case passes if one of them holds the expected words,
        // whatever else the reader warns of. The line breaks keep the end of one warning and the
        // start of the next from forming a match.
        std::string warnings;
        for (const vxstring& text : reader.GetWarnings())
            warnings += text.ToAscii() + "\n";
        EXPECT_THAT(warnings, HasSubstr(warning));
    }
}

TEST(vxV2XMLReader, TellsWhichSpindleTurnsWhat)
{
    const MachineFolder folder;
    // A revolving set without an objtype turns the holder. The chuck says TRUE in capitals, and
    // this must leave it not reversed.
    folder.Write(R"(<revolving_set id="holder" reverse_tool_spindle_rotation="true"/>
        <revolving_set id="chuck" objtype="workpiece_spindle" reverse_workpiece_spindle_orientation="TRUE"/>)");
    const auto machine = folder.Read();
    EXPECT_TRUE(Get<rovan::mkdRevolvingSet>(*machine, u"holder")->IsHolderSpindle());
    EXPECT_TRUE(Get<rovan::mkdRevolvingSet>(*machine, u"holder")->IsReverse());
    EXPECT_TRUE(Get<rovan::mkdRevolvingSet>(*machine, u"chuck")->IsWorkpieceSpindle());
    EXPECT_FALSE(Get<rovan::mkdRevolvingSet>(*machine, u"chuck")->IsReverse());
}

TEST(vxV2XMLReader, GuessesWhatGeometriesAre)
{
    // No objtype is given, so the name and the file have to tell the type. Where neither fits a
    // special type, as with part7, a plain polygonal geometry is the result.
    const std::pair<const char*, const char*> guesses[] = {
        {"toolpath1", "path.ASC"}, {"werkstueck", ""}, {"fixture", ""}, {"stock", ""}, {"part7", "Part7.STL"}};
    const MachineFolder folder;
    std::string elements;
    for (const auto& [name, file] : guesses)
        elements += Geometry(name, "geo=\"" + std::string(file) + "\"");
    folder.Write(elements);
    // By default a workpiece can be given stocks that the file does not name. They have no place
    // in this test, so their creation is turned off.
    const auto machine = folder.Read({.createMissingStocks = false});
    std::vector<mkdObjectType> types;
    for (const auto& [name, file] : guesses)
        types.push_back(machine->GetKinematicObject(name)->GetType());
    EXPECT_THAT(types,
                ElementsAre(mkdObjectType::ToolpathGeometry,
                            mkdObjectType::WorkPiece,
                            mkdObjectType::Fixture,
                            mkdObjectType::StockGeometry,
                            mkdObjectType::PolygonalGeometry));
}

TEST(vxV2XMLReader, KnowsHowThePartsOfToolsLook)
{
    using misc::vxColor;
    // The fractions are whole steps of 255: 128 / 255 = 0.50196 and 192 / 255 = 0.75294. They are
    // compared exactly, so rounding them further would break the test.
    const vxColor orange(1, 0.50196081F, 0);
    const vxColor lightGrey(0.75294119F, 0.75294119F, 0.75294119F);
    struct Case
    {
        const char* version;
        vxColor cutting;
        vxColor arbor;
    };
    // Version 1.1 takes the cutting part's colour from clrr, clrg and clrb and leaves the arbor
    // light grey, whatever the file says of it. Version 1.2 takes the arbor's colour from the file
    // and shows the cutting part in orange. The lone cuttr, without green and blue, must change
    // nothing in either version.
    for (const auto& [version, cutting, arbor] : {Case{"1.1", {1, 0, 0}, lightGrey}, Case{"1.2", orange, {0, 0, 1}}})
    {
        SCOPED_TRACE(version);
        const MachineFolder folder;
        folder.Write(R"(<geometry name="tool1" geo="T1.stl" alpha="0.5" clrr="1" clrg="0" clrb="0" cuttr="0.1"
                         arborr="0" arborg="0" arborb="1" holderr="0" holderg="0" holderb="0"/>)",
                     "units=\"inch\" version=\"" + std::string(version) + "\"");
        const auto tool = Get<rovan::mkdHeldTool>(*folder.Read(), u"tool1");
        EXPECT_EQ(tool->GetCuttingPartAppearance().GetColor(), cutting);
        EXPECT_EQ(tool->GetArborPartAppearance().GetColor(), arbor);
        EXPECT_EQ(tool->GetHolderPartAppearance().GetColor(), vxColor(0, 0, 0));
        EXPECT_EQ(tool->GetNonCuttingPartAppearance().GetTransparency(), 0.5F);
        EXPECT_EQ(tool->GetAppearance().GetTransparency(), 0.5F);
        // The test writes no T1.stl, yet the tool has a mesh. Its height of 7 mm must be converted
        // to the machine's units: 7 / 25.4 = 0.2756 inches.
        EXPECT_NEAR(tool->GetMesh()->GetBoundingBox().GetSizeZ(), 7 / 25.4, 1e-5);

        // Without loading, the mesh is still there but empty, so callers can ask it for its
        // triangles without checking for null first.
        const auto withoutMesh = Get<rovan::mkdHeldTool>(*folder.Read({.loadMeshes = false}), u"tool1");
        EXPECT_EQ(withoutMesh->GetMesh()->GetNumberOfTriangles(), 0);
    }
}

TEST(vxV2XMLReader, PutsObjectsInAGeometryBesideIt)
{
    const MachineFolder folder;
    // In the file, inner is nested in housing. In the tree it must hang on head, so that it still
    // moves with the same parent as the housing.
    folder.Write(Transform("head",
                           "",
                           "<geometry name=\"housing\" clrr=\"0\" clrg=\"0\" clrb=\"0\" objtype=\"geometry\">" +
                               Transform("inner") + "</geometry>"));
    EXPECT_THAT(Describe(folder.Read()->GetMainTreeTopDown()), ElementsAre(u"head", u"head/housing", u"head/inner"));
}

TEST(vxV2XMLReader, ReadsMagazinesScriptsAndCollisionGroups)
{
    ApplicationLog log;
    const MachineFolder folder;
    // An empty script will do, but it has to exist: a preprocessor whose file is not found makes
    // the whole read fail.
    WriteBytes(folder.GetSystemPath("moves.py"), "");
    // The quotes keep "a,b" together as one name although it holds the separator, and the empty
    // entry behind it is skipped. The id 1 is used twice, and the group with the id 2 names an arm
    // that stands in a magazine.
    folder.Write(Transform("a,b") + Transform("c") + R"(
        <magazine><head name="head1">)" +
                 Transform("arm", "", Transform("hand")) + R"(</head></magazine>
        <preprocessor fileName="moves.py" instance="moves" type="inserter"/>
        <collcheck id="1" group1="&quot;a,b&quot;,,c" group2="c"/>
        <collcheck id="1" group1="c" group2="c"/>
        <collcheck id="2" group1="arm" group2="c"/>)");
    const auto machine = folder.Read();
    EXPECT_THAT(Describe(machine->GetTreeTopDown(u"head1")), ElementsAre(u"arm", u"arm/hand"));
    EXPECT_THAT(machine->GetPreprocessorDefinitions(),
                ElementsAre(rovan::vxPreprocessorRecord{
                    folder.GetPath("moves.py"), u"moves", rovan::vxPreprocessorRecord::Inserter}));
    // One group is left of three. The first with the id 1 wins, as its two names show, since the
    // second has just c on that side. The group with the arm is left out and logged. The repeated
    // id adds no line to the log; the reader's warnings tell of it.
    ASSERT_EQ(machine->GetCollisionGroups().size(), 1);
    EXPECT_THAT(machine->GetCollisionGroups().at(u"1").firstSide.GetNames(), ElementsAre(u"a,b", u"c"));
    EXPECT_THAT(log.TakeLines(), ElementsAre(HasSubstr("Magazine based object (arm)")));
}

TEST(vxV2XMLReader, FindsScriptsWhereverTheProcessIs)
{
    const MachineFolder folder;
    const MachineFolder process;
    for (const MachineFolder* const each : {&folder, &process})
        std::filesystem::create_directories(each->GetSystemPath("scripts"));
    // own.py lies in both folders and must come from the machine's. shared.py lies in the working
    // directory alone, which is searched as a second choice. Its name is written with a backslash,
    // which must work like a slash.
    WriteBytes(folder.GetSystemPath("scripts/own.py"), "");
    WriteBytes(process.GetSystemPath("scripts/own.py"), "");
    WriteBytes(process.GetSystemPath("scripts/shared.py"), "");
    folder.Write(R"(<preprocessor fileName="scripts/own.py" instance="a"/>
                    <preprocessor fileName="scripts\shared.py" instance="b"/>)");

    // The working directory belongs to the whole process, not to this test, so it is put back
    // right after reading and ahead of the checks.
    const std::filesystem::path before = std::filesystem::current_path();
    std::filesystem::current_path(process.GetSystemPath(""));
    const auto machine = folder.Read();
    std::filesystem::current_path(before);
    std::vector<vxstring> files;
    for (const rovan::vxPreprocessorRecord& script : machine->GetPreprocessorDefinitions())
        files.push_back(script.fileName);
    EXPECT_THAT(files, ElementsAre(folder.GetPath("scripts/own.py"), process.GetPath("scripts/shared.py")));
}

// Each triangle has its own size, so the numbers below name the files: 1 is meshes/table.stl, 2 is
// moved.stl and so on.
TEST(vxV2XMLReader, FindsMeshesWhereverTheyAreKept)
{
    const MachineFolder folder;
    folder.WriteTriangle("meshes/table.stl", 1);
    folder.WriteTriangle("moved.stl", 2);
    folder.WriteTriangle("werkstueck.stl", 3);
    folder.WriteTriangle("job/vice.stl", 4);
    folder.WriteTriangle("vice.stl", 5);
    folder.WriteTriangle("Arm.stl", 6);
    folder.WriteTriangle("arm.stl", 7);
    // The table differs from its file in case and in the kind of slash. The full path of moved
    // leads nowhere, so the file beside the machine is taken. A workpiece without workpiece.stl
    // may use werkstueck.stl. Arm.stl and arm.stl both exist, and an exact match must go before
    // one that disregards case; they are two files only where the file system tells case apart.
    folder.Write(Geometry("table", R"(objtype="geometry" geo="Meshes\Table.STL")") +
                 Geometry("moved", R"(objtype="geometry" geo="D:\elsewhere\moved.stl")") +
                 Geometry("workpiece", R"(objtype="workpiece" geo="workpiece.stl")") +
                 Geometry("vice", R"(objtype="fixture" geo="vice.stl")") +
                 Geometry("arm1", R"(objtype="geometry" geo="Arm.stl")") +
                 Geometry("arm2", R"(objtype="geometry" geo="arm.stl")"));

    const auto getSizes = [&](const MachineFolder::Options& options)
    {
        const auto machine = folder.Read(options);
        std::vector<float> sizes;
        for (const char16_t* const name : {u"table", u"moved", u"workpiece", u"vice", u"arm1", u"arm2"})
            sizes.push_back(Get<rovan::mkdPolygonalGeometry>(*machine, name)->GetMesh()->GetBoundingBox().max.x);
        return sizes;
    };
    // Without a mesh folder, job is not searched: the vice has size 5 and the workpiece takes
    // werkstueck.stl with 3.
    EXPECT_THAT(getSizes({}), ElementsAre(1, 2, 3, 5, 6, 7));
    folder.WriteTriangle("job/workpiece.stl", 8);
    // With job as mesh folder its files go first: the vice changes from 5 to 4 and the workpiece
    // from 3 to 8. The other meshes are not in job and are found as before.
    EXPECT_THAT(getSizes({.meshFolder = folder.GetPath("job")}), ElementsAre(1, 2, 8, 4, 6, 7));
}

TEST(vxV2XMLReader, LogsEachMissingMeshOnce)
{
    ApplicationLog log;
    const MachineFolder folder;
    WriteBytes(folder.GetSystemPath("empty.stl"), "");
    WriteBytes(folder.GetSystemPath("hollow.stl"), BinarySTL("", {}));
    folder.WriteTriangle("werkstueck.stl", 1); // which only a workpiece may take for its own
    // a and b share a missing file, which must give one line in the log but two objects without a
    // mesh. An empty file and a valid one with no facets are reported alike. e is a fixture, so
    // werkstueck.stl must not stand in for its workpiece.stl, whereas f asks for werkstueck.stl by
    // name and gets it.
    folder.Write(Geometry("a", R"(objtype="geometry" geo="none.stl")") +
                 Geometry("b", R"(objtype="geometry" geo="none.stl")") +
                 Geometry("c", R"(objtype="geometry" geo="empty.stl")") +
                 Geometry("d", R"(objtype="geometry" geo="hollow.stl")") +
                 Geometry("e", R"(objtype="fixture" geo="workpiece.stl")") +
                 Geometry("f", R"(objtype="geometry" geo="werkstueck.stl")"));
    vxIMachineStream stream(folder.GetPath());
    rovan::vxV2XMLReader reader(stream);
    const auto machine = reader.Read();
    EXPECT_THAT(log.TakeLines(),
                ElementsAre(HasSubstr("none.stl\" is missing"),
                            HasSubstr("empty.stl\" holds no triangles"),
                            HasSubstr("hollow.stl\" holds no triangles"),
                            HasSubstr("workpiece.stl\" is missing")));
    EXPECT_THAT(reader.GetObjectsWithoutMesh(), ElementsAre(u"a", u"b", u"c", u"d", u"e"));
    // An object whose file is missing has an empty mesh, not a null pointer.
    EXPECT_EQ(Get<rovan::mkdPolygonalGeometry>(*machine, u"a")->GetMesh()->GetNumberOfTriangles(), 0);
}

TEST(vxV2XMLReader, TakesColoursFromMeshFilesIfAsked)
{
    const MachineFolder folder;
    // The header of the file holds the colour as bytes behind "COLOR=", here 255, 1, 1 and a
    // fourth one. plain.stl has no such entry, so its objects must keep the colour from the XML
    // even if mesh colours are asked for.
    folder.WriteTriangle("red.stl", 1, "COLOR=\xFF\x01\x01\xFF");
    folder.WriteTriangle("plain.stl", 1);
    folder.Write(Geometry("red", R"(objtype="geometry" geo="red.stl")") +
                 Geometry("first", R"(objtype="geometry" geo="plain.stl")") +
                 "<geometry name=\"second\" clrr=\"0\" clrg=\"0\" clrb=\"1\" objtype=\"geometry\" geo=\"plain.stl\"/>");
    const auto getColors = [](const vxRovanMachDef& machine)
    {
        std::vector<std::array<int, 3>> colors;
        for (const char16_t* const name : {u"red", u"first", u"second"})
        {
            // Colours are compared as whole numbers from 0 to 255. The cast cuts off the fraction,
            // so a channel of 0.5 gives 127.5 and then 127.
            const misc::vxColor color = Get<rovan::mkdGeometry>(machine, name)->GetInitialAppearance().GetColor();
            colors.push_back({static_cast<int>(color.GetRed() * 255),
                              static_cast<int>(color.GetGreen() * 255),
                              static_cast<int>(color.GetBlue() * 255)});
        }
        return colors;
    };
    using Color = std::array<int, 3>;
    EXPECT_THAT(getColors(*folder.Read()), ElementsAre(Color{255, 127, 0}, Color{255, 127, 0}, Color{0, 0, 255}));
    const auto machine = folder.Read({.useSTLColors = true});
    EXPECT_THAT(getColors(*machine), ElementsAre(Color{255, 1, 1}, Color{255, 127, 0}, Color{0, 0, 255}));
    // Both objects name plain.stl and share one mesh, although their colours differ. Their colour
    // must therefore stay with the object; a change to the mesh would show on both.
    EXPECT_EQ(Get<rovan::mkdPolygonalGeometry>(*machine, u"first")->GetMesh(),
              Get<rovan::mkdPolygonalGeometry>(*machine, u"second")->GetMesh());
}

TEST(vxV2XMLReader, GivesEachWorkpieceItsStocks)
{
    ApplicationLog log;
    const MachineFolder folder;
    folder.WriteTriangle("stock3.stl", 3);
    WriteBytes(folder.GetSystemPath("blank.wp"), "for material removal only");
    const std::string workpiece = R"(objtype="workpiece" geo="werkstueck.stl")";
    folder.WriteTriangle("werkstueck.stl", 1);
    // wp3 and blank have no stock beside them, so both a stock and an initial stock must be added.
    // part already has cut beside it and lacks just the initial stock. The heads of the magazine
    // repeat both situations. The collision group names stock3, which the file does not define, so
    // stocks have to be created before the groups are put together.
    folder.Write(
        Geometry("wp3", workpiece) + Transform("table", "", Geometry("blank", workpiece)) +
        Transform("table2", "", Geometry("part", workpiece) + Geometry("cut", R"(objtype="stock" geo="blank.wp")")) +
        R"(<magazine><head name="pallet">)" + Geometry("spare", workpiece) + R"(</head><head name="rack">)" +
        Geometry("rod", workpiece) + Geometry("bar", R"(objtype="stock" geo="blank.wp")") +
        R"(</head><head name="shelf">)" + Geometry("lid", workpiece) +
        Geometry("sheet", R"(objtype="stock" geo="blank.wp")") + R"(</head><head name="tray">)" +
        Geometry("pin", workpiece) + R"(</head></magazine><collcheck id="new" group1="wp3" group2="stock3"/>)");
    const auto machine = folder.Read();
    // New stocks stand beside their workpiece and take over the number in its name: wp3 gets
    // stock3 and initialstock3, blank gets names without a number. Where a name is taken, a suffix
    // sets it apart, as in initialstock-1. wp3 comes last here though it is first in the file,
    // whereas the heads below keep the order of the file with the new stocks behind.
    EXPECT_THAT(Describe(machine->GetMainTreeTopDown()),
                ElementsAre(u"initialstock3",
                            u"stock3",
                            u"table",
                            u"table/blank",
                            u"table/initialstock",
                            u"table/stock",
                            u"table2",
                            u"table2/cut",
                            u"table2/initialstock-1",
                            u"table2/part",
                            u"wp3"));
    EXPECT_THAT(Describe(machine->GetTreeTopDown(u"pallet")),
                ElementsAre(u"spare", u"stock-1", u"initialstock1")); // to stand beside the others
    EXPECT_THAT(Describe(machine->GetTreeTopDown(u"rack")), ElementsAre(u"rod", u"bar", u"initialstock-2"));
    EXPECT_THAT(Describe(machine->GetTreeTopDown(u"shelf")), ElementsAre(u"lid", u"sheet", u"initialstock-3"));
    EXPECT_THAT(Describe(machine->GetTreeTopDown(u"tray")), ElementsAre(u"pin", u"stock-2", u"initialstock2"));
    const auto stock = Get<rovan::mkdStockGeometry>(*machine, u"stock3");
    const auto initialStock = Get<rovan::mkdInitialStock>(*machine, u"initialstock3");
    // The size of 3 shows that stock3.stl was found through the name of the created stock. The
    // initial stock shares that mesh and differs in its transparency.
    EXPECT_EQ(stock->GetMesh()->GetBoundingBox().max.x, 3);
    EXPECT_EQ(initialStock->GetMesh(), stock->GetMesh());
    EXPECT_EQ(initialStock->GetAppearance().GetTransparency(), 0.8F);
    // A stock whose file is no mesh, such as blank.wp, has no mesh at all here, unlike an object
    // whose STL file is missing, which has an empty one.
    EXPECT_FALSE(Get<rovan::mkdStockGeometry>(*machine, u"cut")->GetMesh());
    EXPECT_TRUE(machine->GetCollisionGroups().contains(u"new"));
    // rack and shelf are both mounted on the same table. This works only if the names of their
    // created stocks differ from each other and from those in the main tree, which is why the
    // numbering runs across all the trees.
    for (const char16_t* const part : {u"rack", u"shelf"})
        EXPECT_NO_THROW(rovan::vxRovanMachDefHelper::AddSubDefinition(*machine, u"table", part));
    // Created stocks without a file, and the stocks that name blank.wp, must not be logged as
    // missing meshes.
    EXPECT_THAT(log.TakeLines(), IsEmpty());
}

// A count of zero or less gives an empty text.
std::string Repeat(int times, const std::string& text)
{
    std::string result;
    while (times-- > 0)
        result += text;
    return result;
}

/// What the user must mend stands in the error.
TEST(vxV2XMLReader, SaysWhatIsWrongWithABrokenMachine)
{
    struct Case
    {
        const char* fault;
        std::string elements;
        std::uint32_t code;
        std::vector<const char*> texts;
        // The default is a complete machine_data, so that a case fails for its own fault alone.
        // Cases about the units replace it.
        const char* machineData = R"(version="1.8" units="metric")";
    };
    const Case cases[] = {
        {"unknown type", Geometry("vice", R"(objtype="Workpiece")"), 181, {"Unknown objtype", "Workpiece", "vice"}},
        {"unknown transform", Transform("a", R"(objtype="b")"), 181, {"\"a\"", "line 4"}},
        {"name twice", Transform("head") + Transform("head"), 48, {"already exists", "head", "line 5"}},
        {"no name", "<axis x=\"1\" y=\"0\" z=\"0\"/>", 1, {"empty axis name"}},
        {"no number",
         R"(<axis id="X" x="1" y="0" z="nan"/>)",
         misc::codes::NoNumberInText,
         {"Conversion", "\"X\"", "z=\"nan\""}},
        {"no place",
         R"(<axis id="X" type="rotation" x="1" y="0" z="0" rzx="inf"/>)",
         misc::codes::NoNumberInText,
         {"rzx=\"inf\""}},
        {"no limit",
         R"(<axis id="X" x="1" y="0" z="0" minvalue="1"/>)",
         misc::codes::NoNumberInText,
         {"maxvalue=\"\""}},
        {"no direction", R"(<axis id="X" x="0" y="0" z="0"/>)", cadcam::codes::NullVector, {"\"X\""}},
        {"no colour",
         R"(<geometry name="bed" objtype="geometry"/>)",
         misc::codes::NoNumberInText,
         {"bed", "clrr=\"\""}},
        {"no matrix",
         R"(<transform id="T" initialvalue="1,0,0,0,0,1,0,0,0,0,1,0,0,0,0,x"/>)",
         misc::codes::NoNumberInText,
         {"\"T\"", "=\"x\""}},
        {"no end", "<axis>", 179, {"Corrupted Xml file", "machine.xml", "Line 5"}},
        {"too deep", Repeat(100'000, "<transform id=\"a\">"), 179, {"Corrupted Xml file", "machine.xml"}},
        {"script", R"(<preprocessor fileName="a.py" instance="a"/>)", 182, {"not found", "a.py"}},
        {"script's object", R"(<preprocessor fileName="a.py"/>)", 70, {"instance variable"}},
        {"no colour of a tool",
         R"(<geometry name="tool1" holderr="a" holderg="0" holderb="0"/>)",
         misc::codes::NoNumberInText,
         {"tool1"}},
        {"mesh", Geometry("arm", R"(objtype="geometry" geo="huge.stl")"), 183, {"huge.stl", "Unexpected end"}},
        {"no units", "", 70, {"no specified units"}, "version=\"1.8\""},
        {"unknown units", "", 180, {"Unknown units", "Inch"}, "units=\"Inch\""},
    };
    const MachineFolder folder;
    // The file claims 4,000,000,000 facets but holds one. At 50 bytes each they would fill 200 GB,
    // so the reader has to notice the early end of the file instead of relying on the count.
    WriteBytes(folder.GetSystemPath("huge.stl"), BinarySTL("", {{}}, 4'000'000'000));
    for (const Case& each : cases)
    {
        SCOPED_TRACE(each.fault);
        folder.Write(each.elements, each.machineData);
        try
        {
            (void)folder.Read();
            // Without this line a fault that goes unnoticed would let its case pass, since the
            // checks stand in the handler.
            ADD_FAILURE() << "was read";
        }
        catch (const misc::vxException& error)
        {
            EXPECT_EQ(error.GetErrorCode(), each.code);
            for (const char* const text : each.texts)
                EXPECT_THAT(error.GetMessageWithHistory().ToAscii(), HasSubstr(text));
        }
    }
    // Another root element is refused even if an axis stands inside it. A file with no root at all
    // is accepted, as an earlier test shows, so it is the wrong root that counts.
    for (const char* const other : {"<report/>", "<html><axis id=\"X\"/></html>", "<post_definition/>"})
    {
        WriteBytes(folder.GetSystemPath("machine.xml"), other);
        EXPECT_THAT([&] { (void)folder.Read(); }, Raises<rovan::vxRovanMachDefException>(179)) << other;
    }
    // The right root with nothing in it is a valid, empty machine, and asks for no units.
    WriteBytes(folder.GetSystemPath("machine.xml"), "<machine_definition/>");
    EXPECT_THAT(folder.Read()->GetMainTreeTopDown(), IsEmpty());

    // A missing file has a code of its own, so that it can be told from one that is there but
    // corrupted.
    std::filesystem::remove(folder.GetSystemPath("machine.xml"));
    EXPECT_THAT([&] { (void)folder.Read(); }, Raises<rovan::vxRovanMachDefException>(175));
}

TEST(vxV2XMLReader, ReportsTheFirstOfManyBadMeshes)
{
    const MachineFolder folder;
    std::string elements;
    for (int index = 0; index < 50; ++index)
    {
        const std::string file = "mesh" + std::to_string(index) + ".stl";
        folder.WriteTriangle(file, 1);
        // Files 0 to 6 stay good, and 7 to 49 are overwritten with text that breaks off. The error
        // must name the first bad file in the order of the machine, mesh7.stl.
        if (index >= 7)
            WriteBytes(folder.GetSystemPath(file), "solid a\n facet");
        elements += Geometry("part" + std::to_string(index), "objtype=\"geometry\" geo=\"" + file + "\"");
    }
    folder.Write(elements);
    // If meshes are read at the same time, a later file may fail first, and a single run could
    // still be right by luck. Repeating the read makes such a mix-up likely to show.
    for (int run = 0; run < 20; ++run)
        try
        {
            (void)folder.Read();
            ADD_FAILURE() << "was read";
        }
        catch (const misc::vxException& error)
        {
            ASSERT_THAT(error.GetMessageWithHistory().ToAscii(), HasSubstr("mesh7.stl"));
        }
}

/// A host that has the meshes in a database of its own.
struct Database final : vxIMachineStream
{
    using vxIMachineStream::vxIMachineStream;

    bool FileExists(vxstring path) override { return path.find(u"part") != vxstring::npos; }
    bool ProvidesMeshes() override { return true; }
    // Hands out a new cube for each call and notes who asked for what. The test judges the reader
    // by these notes, so a call must not be left out of them.
    misc::vxAutoPointer<Mesh> GetMesh(vxstring path, Units units) override
    {
        {
            const std::scoped_lock lock(mutex);
            threads.insert(std::this_thread::get_id());
        }
        paths.push_back(path);
        auto mesh = misc::MakeAutoPointer<Mesh>(Cube<float>());
        mesh->SetUnits(units, true);
        return mesh;
    }

    // The set of threads has one entry as long as all calls come from the same thread. The paths
    // are kept in a vector because a set would hide that a mesh was asked for twice.
    std::mutex mutex;
    std::set<std::thread::id> threads;
    std::vector<vxstring> paths;
};

TEST(vxV2XMLReader, AsksAHostForEachMeshOnceAndOnOneThread)
{
    const MachineFolder folder;
    std::string elements;
    // The length of the text so far serves as number, so the first object is object0 and the
    // others get different names because the text grows. Four objects name three files, with
    // part2.stl used twice.
    for (const char* const number : {"1", "2", "3", "2"})
        elements += Geometry(std::string("object") + std::to_string(elements.size()),
                             std::string("objtype=\"geometry\" geo=\"part") + number + ".stl\"");
    folder.Write(elements, "units=\"inch\"");
    Database stream(folder.GetPath());
    const auto machine = rovan::vxV2XMLReader(stream).Read();
    const auto mesh = Get<rovan::mkdPolygonalGeometry>(*machine, u"object0")->GetMesh();
    // A cube has six sides of two triangles each. Its corner stays at 1, 1, 1 in a machine in
    // inches: the host is told the units and its numbers are taken as they are.
    EXPECT_EQ(mesh->GetNumberOfTriangles(), 12);
    EXPECT_EQ(mesh->GetUnits(), Units::Inch);
    EXPECT_EQ(mesh->GetBoundingBox().max, (Point{1, 1, 1}));
    EXPECT_EQ(stream.paths.size(), 3);
    // Comparing with the thread of the test, and not just counting, also rules out that the reader
    // asks from a single thread of its own. A host may thus rely on being called where it started
    // the read.
    EXPECT_THAT(stream.threads, ElementsAre(std::this_thread::get_id()));
}

TEST(vxV2XMLReader, TakesMeshFilesFromAHostThatKeepsThemElsewhere)
{
    struct Archive final : vxIMachineStream
    {
        using vxIMachineStream::vxIMachineStream;

        // No arm.stl lies beside the machine, so the host has to claim that the file exists;
        // otherwise the object would count as one without a mesh.
        bool FileExists(vxstring) override { return true; }
        misc::vxAutoPointer<misc::vxBinInputStream> OpenBinarySTL(vxstring path) override
        {
            // Turns the path the reader asks for into the name used in the archive: .../arm.stl
            // becomes arm.packed. The size of 7 checked below proves that the triangle came from
            // there.
            const vxstring name = misc::vxFileName(path, false).GetName();
            return misc::MakeAutoPointer<misc::vxStdInputStream>(archive.GetPath(name.ToAscii() + ".packed"));
        }

        MachineFolder archive;
    };
    const MachineFolder folder;
    folder.Write(Geometry("arm", R"(objtype="geometry" geo="arm.stl")"));
    Archive stream(folder.GetPath());
    stream.archive.WriteTriangle("arm.packed", 7);
    const auto machine = rovan::vxV2XMLReader(stream).Read();
    EXPECT_EQ(Get<rovan::mkdPolygonalGeometry>(*machine, u"arm")->GetMesh()->GetBoundingBox().max.x, 7);
}

TEST(vxV2XMLReader, AcceptsWhatStandsBehindTheTrianglesUnlessItMayBeTriangles)
{
    const cadcam::STLFacet facet{{0, 0, 1}, {{{0, 0, 0}, {1, 0, 0}, {0, 1, 0}}}};
    const MachineFolder folder;
    folder.Write(Geometry("arm", R"(objtype="geometry" geo="arm.stl")"));
    // The 12 bytes behind the triangle are fewer than the 50 of a facet, so they cannot be a
    // triangle that the count leaves out.
    WriteBytes(folder.GetSystemPath("arm.stl"), BinarySTL("", {facet}) + "made by hand");
    EXPECT_EQ(Get<rovan::mkdPolygonalGeometry>(*folder.Read(), u"arm")->GetMesh()->GetNumberOfTriangles(), 1);

    // The last argument is the count written into the file. In the first file one facet too many
    // leaves 50 bytes over, in the second a count of 0 leaves 50 + 12 = 62. Either rest could hold
    // a triangle, and dropping it would leave a hole in the object, so the read must fail.
    for (const std::string& file : {BinarySTL("", {facet, facet}, 1), BinarySTL("", {facet}, 0) + "made by hand"})
    {
        WriteBytes(folder.GetSystemPath("arm.stl"), file);
        EXPECT_THAT([&] { (void)folder.Read(); }, Raises<rovan::vxRovanMachDefException>(183));
    }
}

/// An object without its mesh would never collide.
TEST(vxV2XMLReader, RefusesAMachineWhoseHostFailsInAnyWay)
{
    struct Failing final : vxIMachineStream
    {
        using vxIMachineStream::vxIMachineStream;

        // The host claims that the file is there and has content, so the reader goes on to ask for
        // the mesh and meets the failure.
        bool FileExists(vxstring) override { return true; }
        bool IsMissingOrEmpty(vxstring) override { return false; }
        bool ProvidesMeshes() override { return true; }
        // An int is not derived from any exception class, so a handler for std::exception would
        // let it through. The reader has to catch whatever a host throws and turn it into its own
        // error.
        misc::vxAutoPointer<Mesh> GetMesh(vxstring, Units) override { throw 5; }
    };
    const MachineFolder folder;
    folder.Write(Geometry("arm", R"(objtype="geometry" geo="arm.stl")"));
    Failing stream(folder.GetPath());
    EXPECT_THAT([&] { (void)rovan::vxV2XMLReader(stream).Read(); }, Raises<rovan::vxRovanMachDefException>(184));
}

} // namespace
