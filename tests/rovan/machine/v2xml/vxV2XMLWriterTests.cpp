/*
 * Saves machine definitions through the XML writer and checks the resulting folder, often byte for
 * byte. A typical test fills a MachineFolder with a document and its meshes or scripts, reads them
 * into a vxRovanMachDef, passes that to Save, and then reads the folder again. ReadFolder gives a
 * snapshot of names and contents, which has to be taken before the save it is compared with.
 * GetMeshSize tells meshes apart by their extent, so meshes that must not be confused are given
 * different sizes. The later tests use ConvertedMachine, where a change of units alters both the
 * document and its meshes, so that a mixture of two saves shows up as a wrong size.
 */
#include <rovan/machine/model/mkdCoordinateTransform.h>
#include <rovan/machine/model/mkdFixture.h>
#include <rovan/machine/model/mkdStockGeometry.h>
#include <rovan/machine/query/scaletounits.h>
#include <rovan/machine/v2xml/vxV2XMLWriter.h>

#include <tests/rovan/machine/v2xml/ApplicationLog.h>
#include <tests/rovan/machine/v2xml/MachineFolder.h>
#include <tests/support/ChildProcess.h>
#include <tests/support/Exceptions.h>
#include <tests/support/FullDisk.h>

#include <misc/core/numbertext.h>

#include <gmock/gmock.h>

#include <csignal>
#include <map>
#include <set>
#include <thread>

namespace
{

using namespace tests;
using misc::vxstring;
using rovan::vxRovanMachDef;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using Object = vxRovanMachDef::Object;

// The 4x4 identity matrix as the writer prints it, sixteen numbers with eight decimals. The test
// below swaps it for a short word to keep the expected document readable.
constexpr char Identity[] = "1.00000000,0.00000000,0.00000000,0.00000000,0.00000000,1.00000000,0.00000000,0.00000000,"
                            "0.00000000,0.00000000,1.00000000,0.00000000,0.00000000,0.00000000,0.00000000,1.00000000";

// Errors leave this function as exceptions, which the tests for failed saves rely on.
void Save(const vxRovanMachDef& machine, const MachineFolder& folder, const std::string& document = "machine.xml")
{
    vxIMachineStream stream(folder.GetPath(document));
    rovan::vxV2XMLWriter(stream, machine).Write();
}

// Keys are paths relative to the folder, so snapshots of two different folders can be compared
// directly. Equality of two maps means the same set of files with the same bytes, including files
// in subfolders; empty directories don't count.
std::map<std::string, std::string> ReadFolder(const MachineFolder& folder)
{
    std::map<std::string, std::string> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder.GetSystemPath("")))
        if (entry.is_regular_file())
            files[std::filesystem::relative(entry.path(), folder.GetSystemPath("")).string()] = ReadBytes(entry.path());
    return files;
}

// Uses the largest x of the bounding box as the size. That equals the size passed to
// WriteTriangle, so a mesh read back can be matched to the file it came from. The name must belong
// to a polygonal geometry, as the result of the lookup is used without a check.
float GetMeshSize(const vxRovanMachDef& machine, const vxstring& name)
{
    return vxRovanMachDef::GetObject<rovan::mkdPolygonalGeometry>(name, machine.GetNameMap())
        ->GetMesh()
        ->GetBoundingBox()
        .max.x;
}

TEST(vxV2XMLWriter, WritesAllThatAMachineHas)
{
    const MachineFolder source;
    source.WriteTriangle("meshes/bed.stl", 1);
    WriteBytes(source.GetSystemPath("moves.py"), "script");
    WriteBytes(source.GetSystemPath("sky.bmp"), "picture");
    // Several values here are in a form that the writer doesn't use itself. The direction (0, 0,
    // -3) has length 3 and is saved as (0, 0, -1), show_slider "no" becomes "false", and the list
    // "0,45" moves from valuetype into an attribute of its own.
    source.Write(R"(
        <axis id="Z" type="rotation" x="0" y="0" z="-3" rzx="1" rzy="2.5" rzz="0" minvalue="-90" maxvalue="90"
              valuetype="0,45" show_slider="no" initial_value="45">
            <revolving_set id="chuck" objtype="workpiece_spindle"/>
            <transform id="adapter" objtype="mountadapter" initialvalue="1,0,0,0,0,1,0,0,0,0,1,0,0,0,0,1"/>
        </axis>
        <geometry name="Bed &amp; &lt;Köln&gt;" geo="meshes/bed.stl" clrr="1" clrg="0.5" clrb="0" alpha="0.25"
                  reflectivity="0.5" reflectivityBitmapFileName="sky.bmp" objtype="geometry"/>
        <geometry name="guide" geo="meshes/bed.stl" clrr="1" clrg="1" clrb="1" objtype="wireedmhead"
                  associatedheadname="other guide"/>
        <geometry name="spindle" geo="tools/mill.stl" alpha="0.25" reflectivityBitmapFileName="sky.bmp" arborr="0.1"
                  arborg="0.2" arborb="0.3" objtype="tool"/>
        <magazine><head name="heads"><axis id="W" x="1" y="0" z="0" valuetype="discrete_stepped" step="5"/></head>
        </magazine>
        <collcheck id="1" name="other" group1="Bed &amp; &lt;Köln&gt;,Z" group2="adapter"/>
        <preprocessor fileName="moves.py" instance="moves"/>
        <post_definition><post_settings id="p"><use tool_name="T &gt; 1"/></post_settings></post_definition>)",
                 R"(name="Mill" units="inch" version="1.8" controller="C")");
    const MachineFolder target;
    Save(*source.Read(), target);

    // The order and the names differ from the input on purpose: the transform comes before the
    // revolving_set, and the collcheck takes its id as its name. Mesh paths lose their folder, so
    // both uses of meshes/bed.stl share one bed.stl. The file tools/mill.stl was never created,
    // yet its name is kept. A colour of 0.3 appears as 0.30000001 because it is held as a float
    // and printed with eight decimals.
    const std::string expected = R"(<?xml version="1.0" encoding="UTF-8" ?>
<machine_definition>
    <machine_data name="Mill" version="1.8" units="inch" controller="C">
        <view_transform initialvalue="IDENTITY" />
    </machine_data>
    <preprocessor fileName="moves.py" instance="moves" />
    <geometry name="Bed &amp; &lt;Köln&gt;" geo="bed.stl" clrr="1.00000000" clrg="0.50000000" clrb="0.00000000" alpha="0.25" reflectivity="0.50" reflectivityBitmapFileName="sky.bmp" objtype="geometry" />
    <axis id="Z" type="rotation" x="0.00000000" y="0.00000000" z="-1.00000000" minvalue="-90.000000" maxvalue="90.000000" valuetype="discrete_list" values="0.00000000,45.00000000" show_slider="false" initial_value="45.000000" rzx="1.00000000" rzy="2.50000000" rzz="0.00000000">
        <transform id="adapter" initialvalue="IDENTITY" objtype="mountadapter" />
        <revolving_set id="chuck" reverse_workpiece_spindle_orientation="false" objtype="workpiece_spindle" />
    </axis>
    <geometry name="guide" geo="bed.stl" clrr="1.00000000" clrg="1.00000000" clrb="1.00000000" alpha="0.00" reflectivity="0.00" reflectivityBitmapFileName="" objtype="wireedmhead" associatedheadname="other guide" />
    <geometry name="spindle" geo="mill.stl" alpha="0.25" reflectivity="0.00" reflectivityBitmapFileName="sky.bmp" objtype="tool" cuttr="1.00000000" cuttg="0.50196081" cuttb="0.00000000" noncuttr="0.50000000" noncuttg="0.50000000" noncuttb="0.50000000" arborr="0.10000000" arborg="0.20000000" arborb="0.30000001" holderr="0.00000000" holderg="1.00000000" holderb="1.00000000" />
    <collcheck id="1" name="1" group1="Bed &amp; &lt;Köln&gt;,Z" group2="adapter" />
    <magazine>
        <head name="heads">
            <axis id="W" type="translation" x="1.00000000" y="0.00000000" z="0.00000000" minvalue="-1000.000000" maxvalue="1000.000000" valuetype="discrete_stepped" step="5.000000" initial_value="0.000000" />
        </head>
    </magazine>
    <post_definition>
        <post_settings id="p">
            <post_data detection_mode="autodetect_full" />
            <axis id="T &gt; 1" type="spindle" x="0.00000000" y="0.00000000" z="1.00000000" />
            <use tool_name="T &gt; 1" workpiece_name="" />
        </post_settings>
    </post_definition>
</machine_definition>
)";
    std::string document = ReadBytes(target.GetSystemPath("machine.xml"));
    // Searching from the start each time is fine, because the replacement doesn't contain the text
    // searched for and the loop therefore ends.
    for (std::size_t place = document.find(Identity); place != std::string::npos; place = document.find(Identity))
        document.replace(place, std::size(Identity) - 1, "IDENTITY");
    EXPECT_EQ(document, expected);

    // The folder stands for itself: what is read from it is the same machine.
    const MachineFolder copy;
    const auto machine = target.Read();
    Save(*machine, copy);
    // Compares the meshes, the script and the picture as well as the document, so a second save of
    // what was read must reproduce the first one exactly.
    EXPECT_EQ(ReadFolder(copy), ReadFolder(target));
    // The name is given unescaped here, which shows that the entities in the document and the
    // UTF-8 text survive both directions.
    EXPECT_EQ(GetMeshSize(*machine, u"Bed & <Köln>"), 1);
    EXPECT_EQ(ReadBytes(target.GetSystemPath("moves.py")), "script");
    EXPECT_EQ(ReadBytes(target.GetSystemPath("sky.bmp")), "picture");
}

TEST(vxV2XMLWriter, LeavesFilesAloneThatHaventChanged)
{
    const MachineFolder folder;
    // The file is Bed.stl but the document below asks for bed.stl, so a save must neither rename
    // the file nor add a second one. The header text would be lost if the mesh were written anew.
    folder.WriteTriangle("Bed.stl", 1, "made by hand");
    // A text STL. Writing the mesh again in binary form would keep its shape but change the bytes,
    // which the comparison below would notice.
    WriteBytes(folder.GetSystemPath("arm.stl"),
               "solid arm\nfacet normal 0 0 1\nouter loop\nvertex 0 0 0\nvertex 2 0 0\n"
               "vertex 0 2 0\nendloop\nendfacet\nendsolid\n");
    folder.WriteTriangle("stock.stl", 3, "stock");
    WriteBytes(folder.GetSystemPath("moves.py"), "script");
    folder.Write(Geometry("bed", R"(objtype="geometry" geo="bed.stl")") +
                 Geometry("arm", R"(objtype="geometry" geo="arm.stl")") +
                 Geometry("part", R"(objtype="workpiece" geo="stock.stl")") +
                 Geometry("blank", R"(objtype="stock" geo="stock.stl")") +
                 R"(<preprocessor fileName="moves.py" instance="moves"/>)");
    const auto before = ReadFolder(folder);
    // Without loaded meshes the writer has no geometry to write, and the files must still stay as
    // they are.
    for (const bool loadMeshes : {true, false})
    {
        Save(*folder.Read({.loadMeshes = loadMeshes}), folder);
        auto after = ReadFolder(folder);
        // The document itself may change, as the writer brings it into its own form. Putting the
        // old text into the snapshot limits the comparison to the other files, and still fails if
        // files were added or removed.
        after["machine.xml"] = before.at("machine.xml");
        EXPECT_EQ(after, before);
    }
    // Unchanged files are not enough: the saved document must also still refer to them.
    const auto machine = folder.Read();
    EXPECT_EQ(GetMeshSize(*machine, u"arm"), 2);
    EXPECT_EQ(GetMeshSize(*machine, u"blank"), 3);
}

TEST(vxV2XMLWriter, GivesEachMeshAFileOfItsOwn)
{
    const MachineFolder folder;
    // Four files compete for one name. Two differ only in case from each other's name, and the
    // last two have the same content, so p3 and p4 can share a file while p1 and p2 need their
    // own.
    folder.WriteTriangle("a/part.stl", 1);
    folder.WriteTriangle("b/Part.stl", 2);
    folder.WriteTriangle("part.stl", 3);
    folder.WriteTriangle("c/part.stl", 3);
    folder.Write(Geometry("p1", R"(objtype="geometry" geo="a/part.stl")") +
                 Geometry("p2", R"(objtype="fixture" geo="b/part.stl")") +
                 Geometry("p3", R"(objtype="stock" geo="part.stl")") +
                 Geometry("p4", R"(objtype="geometry" geo="c/part.stl")"));
    const auto machine = folder.Read();
    // This mesh is made in memory and has not been read from the folder, so the writer has to find
    // a file name for it.
    const auto made = misc::MakeAutoPointer<cadcam::vxTMesh<float>>(Cube<float>());
    machine->AddObject(misc::MakeAutoPointer<rovan::mkdFixture>(u"made", made, u"", machine->GetUnits()), nullptr);

    const MachineFolder elsewhere;
    // The empty folder comes first, then the one that holds the originals, where the new names may
    // clash with files that the machine still uses. The second save into each target meets the
    // files of the first.
    for (const MachineFolder* const target : {&elsewhere, &folder})
        for (int save = 0; save < 2; ++save)
        {
            Save(*machine, *target);
            const auto saved = target->Read();
            EXPECT_EQ(GetMeshSize(*saved, u"p1"), 1);
            EXPECT_EQ(GetMeshSize(*saved, u"p2"), 2);
            EXPECT_EQ(GetMeshSize(*saved, u"p3"), 3);
            EXPECT_EQ(GetMeshSize(*saved, u"p4"), 3);
            EXPECT_EQ(saved->GetKinematicObject(u"made")->GetType(), rovan::mkdObjectType::Fixture);
            EXPECT_EQ(GetMeshSize(*saved, u"made"), 1);
        }
    // The four are the triangles of sizes 1, 2 and 3 and the cube; a fifth mesh file would mean
    // that equal meshes were saved twice. The source folder isn't counted, since it also holds the
    // originals in subfolders.
    EXPECT_EQ(ReadFolder(elsewhere).size(), 5); // the document and four different meshes
}

/// Whatever the user calls the document.
TEST(vxV2XMLWriter, KeepsAMeshThatHasTheNameOfTheDocument)
{
    const MachineFolder folder;
    folder.WriteTriangle("new.xml", 2);
    folder.Write(Geometry("part", R"(objtype="workpiece" geo="new.xml")"));
    const auto machine = folder.Read();
    // The mesh and the new document want the same path. The document has to end up there, so the
    // mesh must be saved under another name before its only copy is replaced.
    Save(*machine, folder, "new.xml");
    vxIMachineStream stream(folder.GetPath("new.xml"));
    EXPECT_EQ(GetMeshSize(*rovan::vxV2XMLReader(stream).Read({}), u"part"), 2);
}

TEST(vxV2XMLWriter, GivesEachScriptAFileOfItsOwn)
{
    const MachineFolder other;
    WriteBytes(other.GetSystemPath("moves.py"), "other");
    const MachineFolder folder;
    WriteBytes(folder.GetSystemPath("moves.py"), "own");
    // The first script is given by its full path in another folder, the second by a name relative
    // to this one. Both end in moves.py, so one of them needs a new name when they are saved
    // together.
    folder.Write("<preprocessor instance=\"other\" fileName=\"" + other.GetSystemPath("moves.py").string() +
                 R"("/><preprocessor instance="own" fileName="moves.py"/>)");
    const auto machine = folder.Read();
    const MachineFolder elsewhere;
    for (const MachineFolder* const target : {&elsewhere, &folder})
    {
        Save(*machine, *target);
        const auto saved = target->Read();
        for (const rovan::vxPreprocessorRecord& script : saved->GetPreprocessorDefinitions())
        {
            // The saved name may have been changed, so it is taken from the machine that was read
            // back. Each script contains its own instance name, which makes a mix-up visible.
            const std::string name = misc::vxFileName(script.fileName, false).GetFileName().ToAscii();
            EXPECT_EQ(ReadBytes(target->GetSystemPath(name)), script.instance.ToAscii());
        }
    }
    // In its own folder the script "own" keeps its name, and the foreign script has to give way.
    EXPECT_EQ(ReadBytes(folder.GetSystemPath("moves.py")), "own");
}

TEST(vxV2XMLWriter, SavesStocksThatHaveNoFile)
{
    const MachineFolder folder;
    folder.WriteTriangle("part.stl", 1);
    folder.WriteTriangle("stock.stl", 2);
    // The document mentions only the part, although stock.stl lies beside it. The machine read
    // from here has a stock and an initial stock all the same, and the expected size of 2 matches
    // stock.stl and not the part.
    folder.Write(Geometry("part", R"(objtype="workpiece" geo="part.stl")"));
    const auto machine = folder.Read();
    const MachineFolder target;
    Save(*machine, target);
    EXPECT_EQ(GetMeshSize(*target.Read(), u"stock"), 2);
    EXPECT_EQ(GetMeshSize(*target.Read(), u"initialstock"), 2);
}

TEST(vxV2XMLWriter, KeepsColoursInMeshFiles)
{
    const MachineFolder folder;
    folder.WriteTriangle("bed.stl", 1);
    folder.Write(Geometry("bed", R"(objtype="geometry" geo="bed.stl" alpha="0.5")"));
    Save(*folder.Read({.useSTLColors = true}), folder);
    // The length of 10 is needed because the text contains a zero byte, at which a plain C string
    // would end: 6 characters for "COLOR=" and 4 colour bytes. The last byte is the alpha value,
    // 0.5 * 255 = 127.5, cut to 127 or 0x7F.
    EXPECT_THAT(ReadBytes(folder.GetSystemPath("bed.stl")),
                testing::StartsWith(std::string("COLOR=\xFF\x7F\0\x7F", 10)));
}

TEST(vxV2XMLWriter, KeepsOldDocumentsThatHeldMore)
{
    ApplicationLog log;
    const MachineFolder folder;
    folder.Write("", "units=\"metric\" version=\"1.7\"");
    const std::string old = ReadBytes(folder.GetSystemPath("machine.xml"));
    // Occupies the first name for a backup, so the writer has to move on to machine-2.xml and
    // leave this file alone.
    WriteBytes(folder.GetSystemPath("machine-1.xml"), "mine");
    const auto machine = folder.Read();
    Save(*machine, folder);
    // The second save finds a document that the writer made itself, so it must not put another
    // copy aside. Hence there are three files and a single line in the log.
    Save(*machine, folder);
    EXPECT_EQ(ReadBytes(folder.GetSystemPath("machine-1.xml")), "mine");
    EXPECT_EQ(ReadBytes(folder.GetSystemPath("machine-2.xml")), old);
    EXPECT_EQ(ReadFolder(folder).size(), 3);
    EXPECT_THAT(log.TakeLines(), ElementsAre(HasSubstr("machine-2.xml")));

    // A document without the machine_definition element around it is also put aside and not simply
    // overwritten.
    const std::string withoutRoot = R"(<machine_data units="metric" version="1.7"/>)";
    WriteBytes(folder.GetSystemPath("machine.xml"), withoutRoot);
    Save(*machine, folder);
    EXPECT_EQ(ReadBytes(folder.GetSystemPath("machine-3.xml")), withoutRoot);
}

TEST(vxV2XMLWriter, KeepsCollisionGroupsWhateverNamesTheyHold)
{
    // Groups are saved as lists separated by commas, so commas and quotes inside names are the
    // hard cases. The name "," in quotes, for example, looks like the border between two quoted
    // names.
    const std::vector<vxstring> names = {u"a,b", u"c", u"5\" chuck", u"\"", u"\"\"", u"\",\"", u"d\"", u"it's"};
    vxRovanMachDef machine(vxRovanMachDef::Units::Metric, false);
    rovan::vxCollisionGroup all;
    for (const vxstring& name : names)
    {
        machine.AddObject(misc::MakeAutoPointer<rovan::mkdCoordinateTransform>(name, machine.GetUnits()), nullptr);
        // This group grows with each round, so the saved lists hold from one up to all eight
        // names, and each name also stands alone in the second group.
        all.AddName(name);
        rovan::vxCollisionGroup single;
        single.AddName(name);
        machine.AddCollisionGroup(name, all, single, false);
    }
    const MachineFolder folder;
    Save(machine, folder);
    // Makes sure that no group was rejected or merged when it was added; otherwise the comparison
    // below could succeed with fewer groups than intended.
    EXPECT_EQ(machine.GetCollisionGroups().size(), names.size());
    EXPECT_EQ(folder.Read()->GetCollisionGroups(), machine.GetCollisionGroups());
}

/// What can be saved can be read again, and what can't leaves the old machine.
TEST(vxV2XMLWriter, SavesChainsOfObjectsAsLongAsTheyCanBeRead)
{
    const MachineFolder folder;
    folder.Write("");
    // The two lengths around the limit come first, then one far beyond it, which must end in an
    // exception as well and not in a crash.
    for (const int length : {499, 500, 100'000})
    {
        vxRovanMachDef machine(vxRovanMachDef::Units::Metric, false);
        // Empty at first, so the first object becomes a root; each later object hangs below the
        // one before it, which makes the depth equal to the length.
        Object parent;
        for (int number = 0; number < length; ++number)
        {
            const Object object =
                misc::MakeAutoPointer<rovan::mkdCoordinateTransform>(misc::ToString(number), machine.GetUnits());
            machine.AddObject(object, parent);
            parent = object;
        }
        if (length < 500)
            Save(machine, folder);
        else
            EXPECT_THAT([&] { Save(machine, folder); }, Raises(0)) << length;
        // Holds after each round: the first saves 499 objects, and the two failed saves must leave
        // that document readable and unchanged in size.
        EXPECT_EQ(folder.Read()->GetMainTreeTopDown().size(), 499);
    }
}

TEST(vxV2XMLWriter, KeepsTheSizeOfConvertedStocks)
{
    const MachineFolder folder;
    folder.WriteTriangle("stock.stl", 254);
    folder.Write(Geometry("stock", R"(objtype="stock" geo="stock.stl")") +
                 Geometry("initialstock", R"(objtype="initialstock" geo="stock.stl")"));
    const auto machine = folder.Read();
    // The file is 254 mm wide, which is 254 / 25.4 = 10 inches. Both stocks come from the same
    // file, and both must be saved with the converted size.
    machine->SetUnits(vxRovanMachDef::Units::Inch);
    Save(*machine, folder);
    EXPECT_FLOAT_EQ(GetMeshSize(*folder.Read(), u"stock"), 10);
    EXPECT_FLOAT_EQ(GetMeshSize(*folder.Read(), u"initialstock"), 10);
}

TEST(vxV2XMLWriter, LeavesTheOldMachineWhenItCannotSave)
{
    const MachineFolder folder;
    folder.WriteTriangle("bed.stl", 1);
    folder.Write(Geometry("bed", R"(objtype="geometry" geo="bed.stl")"));
    const auto before = ReadFolder(folder);
    const auto machine = folder.Read();
    {
        // The block ends the shortage of space before the folder is compared with its earlier
        // state.
        const FullDisk disk(100);
        EXPECT_THAT([&] { Save(*machine, folder); }, Raises<rovan::vxRovanMachDefException>(62));
    }
    EXPECT_EQ(ReadFolder(folder), before);
}

/// A machine whose size doesn't depend on the units in which it was saved.
class ConvertedMachine
{
public:
    // In millimetres; the same part measures 10 in an inch document.
    static constexpr float Size = 254;

    // Gives each part a mesh file of its own, so a conversion has several files to replace and can
    // be interrupted between them.
    ConvertedMachine()
    {
        std::string parts;
        for (int number = 0; number < PartCount; ++number)
        {
            const std::string name = "part" + std::to_string(number);
            m_folder.WriteTriangle(name + ".stl", Size);
            parts += Geometry(name, "objtype=\"geometry\" geo=\"" + name + ".stl\"");
        }
        m_folder.Write(parts);
    }

    [[nodiscard]] const MachineFolder& GetFolder() const noexcept { return m_folder; }

    /// Turns the machine from metric to inch, or back.
    [[nodiscard]] misc::vxAutoPointer<vxRovanMachDef> Convert() const
    {
        // Reads the folder anew, so the result depends on the last successful save. Saving it
        // switches the units of the folder, and calling this again afterwards leads back. Nothing
        // is written here.
        const auto machine = m_folder.Read();
        const bool isMetric = machine->GetUnits() == vxRovanMachDef::Units::Metric;
        rovan::vxRovanMachDefHelper::ScaleToUnits(
            *machine, isMetric ? vxRovanMachDef::Units::Inch : vxRovanMachDef::Units::Metric);
        return machine;
    }

    // Checks that a document and its meshes belong together, whichever units it has. A failed
    // assertion only leaves this function, so a caller that must stop as well has to check for it.
    void ExpectSound(const std::string& document = "machine.xml") const
    {
        vxIMachineStream stream(m_folder.GetPath(document));
        const auto machine = rovan::vxV2XMLReader(stream).Read();
        // Brings sizes back to millimetres. A sound inch machine gives 25.4 * 10 = 254. An inch
        // document with a metric mesh would give 25.4 * 254 = 6451.6, and a metric document with
        // an inch mesh 10, so a mixture can't pass.
        const float unit = machine->GetUnits() == vxRovanMachDef::Units::Inch ? 25.4F : 1;
        for (int number = 0; number < PartCount; ++number)
            ASSERT_NEAR(unit * GetMeshSize(*machine, u"part" + misc::ToString(number)), Size, 1e-3) << number;
    }

    // Leaves the contents out, for checks where files may be rewritten but none may be added or
    // lost.
    [[nodiscard]] std::set<std::string> GetFileNames() const
    {
        std::set<std::string> names;
        for (const auto& [name, bytes] : ReadFolder(m_folder))
            names.insert(name);
        return names;
    }

private:
    static constexpr int PartCount = 5;
    MachineFolder m_folder;
};

TEST(vxV2XMLWriter, ChangesNoMeshThatSomebodyElseUses)
{
    const ConvertedMachine machine;
    const MachineFolder& folder = machine.GetFolder();
    const std::set<std::string> names = machine.GetFileNames();
    Save(*machine.Convert(), folder);
    machine.ExpectSound();
    // With no other document in the folder the meshes may be replaced under their old names, and
    // no temporary or outdated files may remain.
    EXPECT_EQ(machine.GetFileNames(), names);

    // Another document of the folder, an old one that was put aside, and one that nobody can read.
    const std::string document = ReadBytes(folder.GetSystemPath("machine.xml"));
    for (const char* const other : {"other.xml", "machine.XML.old", "broken.xml"})
    {
        SCOPED_TRACE(other);
        // The broken file has an opening tag and nothing else, so it can't be found out which
        // meshes it uses. The writer must then treat the existing meshes as used.
        const bool isBroken = std::string_view(other) == "broken.xml";
        const std::string bytes = ReadBytes(folder.GetSystemPath("machine.xml"));
        WriteBytes(folder.GetSystemPath(other), isBroken ? "<machine_definition>" : bytes);
        const auto before = ReadFolder(folder);
        Save(*machine.Convert(), folder);
        machine.ExpectSound();
        // Looks only at files that existed before the save. New ones are allowed, since the
        // converted meshes need other names while the old ones are in use.
        for (const auto& [name, content] : before)
            EXPECT_TRUE(name == "machine.xml" || ReadBytes(folder.GetSystemPath(name)) == content) << name;
        // Removed so that the next name is tested alone and not protected by this document.
        std::filesystem::remove(folder.GetSystemPath(other));
    }

    // A new document beside the one from which the machine comes.
    Save(*machine.Convert(), folder, "new.xml");
    machine.ExpectSound("new.xml");
    machine.ExpectSound();

    // A folder where somebody else has a file of that name.
    const MachineFolder elsewhere;
    WriteBytes(elsewhere.GetSystemPath("part0.stl"), "mine");
    // This document has an object called part0.stl and a mesh of that name in a subfolder, but
    // doesn't use the file beside it. Finding the name somewhere in the text is therefore no proof
    // that the file may be replaced.
    elsewhere.Write(Geometry("part0.stl", R"(objtype="geometry" geo="parts/part0.stl")"));
    Save(*folder.Read(), elsewhere);
    EXPECT_EQ(ReadBytes(elsewhere.GetSystemPath("part0.stl")), "mine");
}

TEST(vxV2XMLWriter, KeepsTheMeshesOfAnOldDocumentWithIt)
{
    ApplicationLog log;
    const ConvertedMachine machine;
    const MachineFolder& folder = machine.GetFolder();
    std::string document = ReadBytes(folder.GetSystemPath("machine.xml"));
    // An older version number makes the writer put the document aside as machine-1.xml when it
    // saves.
    WriteBytes(folder.GetSystemPath("machine.xml"), document.replace(document.find("1.8"), 3, "1.7"));
    Save(*machine.Convert(), folder);
    machine.ExpectSound();
    // The document put aside keeps its old units, so the meshes it refers to must keep their old
    // size while the new document gets converted ones.
    machine.ExpectSound("machine-1.xml");
}

TEST(vxV2XMLWriter, LeavesAWholeMachineWheneverTheProcessIsKilled)
{
    constexpr int KillCount = 30;
    const ConvertedMachine machine;
    // Converted before the clock starts, so that the measured time covers the save alone.
    const auto converted = machine.Convert();
    const auto start = std::chrono::steady_clock::now();
    Save(*converted, machine.GetFolder());
    const auto duration = std::chrono::steady_clock::now() - start;
    for (int count = 0; count < KillCount; ++count)
    {
        // Read and converted before the fork, so the child has only to save. Depending on whether
        // the last child got far enough, this turns the folder one way or the other; both are
        // fine.
        const auto next = machine.Convert();
        const pid_t writer = Fork([&] { EXPECT_NO_THROW(Save(*next, machine.GetFolder())); });
        // Spreads the kills evenly over the time that one save took. With 30 ms measured, they
        // come after 0, 1, 2 and so on up to 29 ms.
        std::this_thread::sleep_for(duration * count / KillCount);
        kill(writer, SIGKILL);
        // The child must be gone before the folder is read, or the check could run while files
        // still change.
        WaitFor(writer);
        ASSERT_NO_FATAL_FAILURE(machine.ExpectSound()) << count;
    }
}

TEST(vxV2XMLWriter, LeavesAllFilesWhenOneCannotBeWritten)
{
    const ConvertedMachine machine;
    const MachineFolder& folder = machine.GetFolder();
    const cadcam::STLFacet facet{{0, 0, 1}, {{{0, 0, 0}, {1, 0, 0}, {0, 1, 0}}}};
    // A binary STL has a header of 84 bytes and 50 bytes for each facet, so this one takes 50,084
    // bytes and can't fit into either of the limits below.
    WriteBytes(folder.GetSystemPath("large.stl"), BinarySTL("", std::vector(1000, facet)));
    std::string document = ReadBytes(folder.GetSystemPath("machine.xml"));
    const std::string last = Geometry("z", R"(objtype="geometry" geo="large.stl")");
    // Inserted before the last closing tag, which makes it the last geometry of the document. The
    // machine has to be converted after this, or it would lack the large mesh.
    WriteBytes(folder.GetSystemPath("machine.xml"), document.insert(document.rfind("</"), last));
    const auto converted = machine.Convert();
    const auto before = ReadFolder(folder);
    for (const std::size_t size : {100, 20'000}) // the second has room for all but the last mesh
    {
        const FullDisk disk(size);
        EXPECT_THAT([&] { Save(*converted, folder); }, testing::Throws<misc::vxException>()) << size;
        // No file may have been replaced by then, not even a small mesh that was written
        // successfully before the large one failed.
        EXPECT_EQ(ReadFolder(folder), before) << size;
    }

    // Opens the folder to other users, so that the read-only file is the only obstacle. In a
    // writable folder such a file could still be replaced by renaming another over it, but the
    // save is expected to respect the protection.
    std::filesystem::permissions(folder.GetSystemPath(""), std::filesystem::perms(0777));
    for (const char* const name : {"machine.xml", "part3.stl"})
    {
        // Also lifts the protection from the file of the previous round.
        for (const auto& [file, bytes] : before)
            std::filesystem::permissions(folder.GetSystemPath(file), std::filesystem::perms(0666));
        std::filesystem::permissions(folder.GetSystemPath(name), std::filesystem::perms(0444));
        const auto save = [&]
        { EXPECT_THAT([&] { Save(*converted, folder); }, Raises<rovan::vxRovanMachDefException>(62)) << name; };
        // Permission bits don't hold back root, so the save has to run as an ordinary user for the
        // read-only file to matter.
        EXPECT_EQ(ErrorOfOrdinaryUser(save), 0);
        EXPECT_EQ(ReadFolder(folder), before) << name;
    }
}

} // namespace
