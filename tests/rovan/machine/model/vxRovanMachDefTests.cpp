/*
 * Checks how vxRovanMachDef keeps a machine as a main tree and named magazine trees, and how it
 * finds, adds, removes, renames, clones and converts what they hold. Except for the test of
 * scripts, each test starts from Machine, whose constructor fills both kinds of tree. A name may
 * stand once in a tree and again in another, and several trees can share one object. What is
 * refused raises an exception with a number; what is merely left out is told through
 * rovan::Messages, where a fixture collects the texts.
 */
#include <rovan/machine/model/mkdFixture.h>
#include <rovan/machine/model/mkdInitialStock.h>
#include <rovan/machine/model/mkdMountAdapter.h>
#include <rovan/machine/model/mkdStockGeometry.h>
#include <rovan/machine/model/mkdWorkPiece.h>
#include <rovan/machine/model/vxMachineKinematicsProcessorPlugin.h>
#include <rovan/machine/model/vxRovanMachDef.h>
#include <rovan/messages/vxRovanResource.h>

#include <post/vxGenericPostDef.h>

#include <tests/rovan/machine/model/Objects.h>
#include <tests/support/Exceptions.h>
#include <tests/support/TemporaryFolder.h>

#include <gmock/gmock.h>

#include <fstream>

namespace
{

using namespace tests;
using misc::MakeAutoPointer;
using misc::vxstring;
using rovan::mkdObjectType;
using rovan::vxRovanMachDef;
using rovan::vxRovanMachDefException;
using rovan::vxRovanMachDefSemanticException;
using testing::ElementsAre;
using testing::IsEmpty;
using Object = vxRovanMachDef::Object;
using Names = std::vector<vxstring>;

template <class Kind>
Object NewPart(const vxstring& name)
{
    // Fits the kinds whose constructors take these four arguments.
    return MakeAutoPointer<Kind>(name, nullptr, u"", Metric);
}

Names NamesOf(const std::vector<vxRovanMachDef::Placed>& objects)
{
    Names names;
    // Gives parent/name, or the bare name without a parent, in the order of the walk, so one list
    // shows both order and nesting.
    for (const auto& [object, parent] : objects)
        names.push_back((parent ? parent->GetName() + u"/" : vxstring()) + object->GetName());
    return names;
}

/// A table that carries the workpiece with what belongs to it, a head with an adapter, and a magazine with one tool.
struct Machine
{
    vxRovanMachDef definition{Metric, true};
    misc::vxAutoPointer<rovan::mkdTranslationalAxis> table = NewLinearAxis(u"table");
    Object head = NewTransform(u"head");
    Object adapter = MakeAutoPointer<rovan::mkdMountAdapter>(u"adapter", Metric);
    Object mounted = NewTransform(u"mounted");
    Object workpiece = NewPart<rovan::mkdWorkPiece>(u"workpiece");
    Object stock = NewPart<rovan::mkdStockGeometry>(u"stock");
    Object initialStock = NewPart<rovan::mkdInitialStock>(u"initial");
    Object tool = NewTransform(u"tool");

    Machine()
    {
        // Parents have to go in before their children. Workpiece, stock and initial stock become
        // siblings on the table, which is how the tests below expect them to be matched. The
        // magazine comes into being with its first object.
        definition.AddObject(table, nullptr);
        definition.AddObject(head, nullptr);
        definition.AddObject(adapter, head);
        definition.AddObject(mounted, adapter);
        definition.AddObject(workpiece, table);
        definition.AddObject(stock, table);
        definition.AddObject(initialStock, table);
        definition.AddObject(tool, nullptr, u"magazine");
    }
};

TEST(vxRovanMachDef, FindsObjectsByName)
{
    const Machine machine;
    const vxRovanMachDef& definition = machine.definition;
    EXPECT_EQ(definition.GetKinematicObject(u"stock"), machine.stock);
    EXPECT_EQ(definition.GetKinematicObject(u"tool", u"magazine"), machine.tool);
    EXPECT_TRUE(definition.ContainsObject(u"tool"));
    EXPECT_FALSE(definition.ContainsObject(u"Tool"));
    EXPECT_TRUE(definition.IsMagazineObject(u"tool"));
    EXPECT_FALSE(definition.IsMagazineObject(u"head"));
    EXPECT_EQ(definition.FindOwnerName(u"tool"), u"magazine");
    // Children come in the order they were added, not by name.
    EXPECT_THAT(definition.GetChildNames(u"table"), ElementsAre(u"workpiece", u"stock", u"initial"));
    EXPECT_THAT(definition.GetChildNames(u"", u"magazine"), ElementsAre(u"table", u"head"));

    // Without a magazine's name the search covers the main tree, where the tool is not found,
    // while ContainsObject above looks into the magazine too.
    EXPECT_THAT([&] { (void)definition.GetKinematicObject(u"tool"); }, Raises<vxRovanMachDefSemanticException>(10));
    EXPECT_THAT([&] { (void)definition.GetTree(u"other"); }, Raises<vxRovanMachDefSemanticException>(176));
    EXPECT_THAT([&] { definition.ForEachObject([](const Object&) {}, {}, u"other"); }, Raises(176));
    EXPECT_THAT(definition.GetMagazineNames(), ElementsAre(u"magazine"));
}

TEST(vxRovanMachDef, FindsWhatBelongsToTheWorkpiece)
{
    Machine machine;
    EXPECT_EQ(machine.definition.GetStockName(), u"stock");
    // Workpiece, stock and initial stock belong together by standing on the same table. The head
    // has no stock beside it, and for it as for an unknown name the result is null and not an
    // exception.
    EXPECT_EQ(machine.definition.GetStock(u"workpiece"), machine.stock);
    EXPECT_EQ(machine.definition.GetInitialStock(u"stock"), machine.initialStock);
    EXPECT_TRUE(machine.definition.GetStock(u"head").IsNull());
    EXPECT_TRUE(machine.definition.GetStock(u"nobody").IsNull());
    EXPECT_EQ(machine.definition.GetStockName(u"magazine"), u"");

    machine.definition.AddObject(NewPart<rovan::mkdWorkPiece>(u"workpiece2"), machine.head);
    // The workpiece added first is not preferred here. The searches from the table's node below
    // stay within that branch: they find the older workpiece, but not the adapter, which stands on
    // the head.
    EXPECT_EQ(machine.definition.GetWorkpieceName(), u"workpiece2");
    const auto tablePosition = machine.definition.GetObjectNode(u"table");
    EXPECT_EQ(vxRovanMachDef::FindFirstOfType(tablePosition, mkdObjectType::WorkPiece), u"workpiece");
    EXPECT_EQ(vxRovanMachDef::FindFirstOfType(tablePosition, mkdObjectType::MountAdapter), u"");
}

TEST(vxRovanMachDef, HandsObjectsOutAsWhatTheyAre)
{
    const Machine machine;
    const auto& names = machine.definition.GetNameMap();
    EXPECT_EQ(vxRovanMachDef::GetObject<rovan::mkdAxis>(u"table", names).Get(), machine.table.Get());
    // A base class will do as the kind asked for, but a plain transform cannot be had as an axis.
    // For an unknown name the number depends on the kind: 114 for an axis, 133 for a fixture.
    EXPECT_EQ(vxRovanMachDef::GetObject<rovan::mkdGeometry>(u"workpiece", names)->GetName(), u"workpiece");
    EXPECT_THAT([&] { (void)vxRovanMachDef::GetObject<rovan::mkdAxis>(u"head", names); }, Raises(0, u"NMI"));
    EXPECT_THAT([&] { (void)vxRovanMachDef::GetObject<rovan::mkdAxis>(u"X", names); },
                Raises<vxRovanMachDefException>(114));
    EXPECT_THAT([&] { (void)vxRovanMachDef::GetObject<rovan::mkdFixture>(u"X", names); },
                Raises<vxRovanMachDefException>(133));
}

TEST(vxRovanMachDef, WalksItsTrees)
{
    Machine machine;
    machine.definition.AddObject(NewTransform(u"Bed"), nullptr);
    // This walk has siblings in the order of their names and stops at the mount adapter, so
    // mounted is missing. The next one keeps the order of adding and goes on below the adapter.
    EXPECT_THAT(
        NamesOf(machine.definition.GetMainTreeTopDown()),
        ElementsAre(u"Bed", u"head", u"head/adapter", u"table", u"table/initial", u"table/stock", u"table/workpiece"));
    EXPECT_THAT(NamesOf(machine.definition.GetTreeTopDown(u"")),
                ElementsAre(u"table",
                            u"table/workpiece",
                            u"table/stock",
                            u"table/initial",
                            u"head",
                            u"head/adapter",
                            u"adapter/mounted",
                            u"Bed"));

    Names solids;
    machine.definition.ForEachObject([&](const Object& object) { solids.push_back(object->GetName()); },
                                     mkdObjectType::WorkPiece | mkdObjectType::StockGeometry);
    EXPECT_THAT(solids, ElementsAre(u"stock", u"workpiece"));
    // The callback removes objects while the walk is going on, so ForEachObject has to bear the
    // loss of what stands below the object it hands out. The table itself stays.
    machine.definition.ForEachObject([&](const Object& object)
                                     { machine.definition.RemoveDescendants(object->GetName()); },
                                     mkdObjectType::TranslationalAxis);
    EXPECT_THAT(machine.definition.GetChildNames(u"table"), IsEmpty());
}

struct Listener final : rovan::vxMachineKinematicsProcessorPlugin
{
    void OnObjectAdded(rovan::mkdKinematicObject* object, rovan::mkdKinematicObject* parent) override
    {
        // Builds a text of its own at the time of the event, so the list stays valid when the
        // object is gone.
        events.push_back(u"+" + object->GetName() + (parent != nullptr ? u" on " + parent->GetName() : vxstring()));
    }
    void OnObjectRemoved(rovan::mkdKinematicObject* object) override { events.push_back(u"-" + object->GetName()); }

    Names events;
};

TEST(vxRovanMachDef, TellsOfEachChange)
{
    Machine machine;
    const auto listener = MakeAutoPointer<Listener>();
    // Added after Machine has filled the trees, so those eight objects are not heard of.
    machine.definition.AddPlugin(listener);
    machine.definition.AddObject(NewTransform(u"new"), machine.mounted);
    // The name is used above already, but in another tree.
    machine.definition.AddObject(NewTransform(u"new"), nullptr, u"magazine");
    // The pointer lies within the tree that loses the object.
    machine.definition.RemoveObject(machine.definition.GetObjectNode(u"head")->GetValue());
    // The lists of removals run from the deepest object up, so a listener hears of children before
    // their parent. The table's children go in the order they were added.
    machine.definition.RemoveDescendants(u"table");
    EXPECT_THAT(listener->events,
                ElementsAre(u"+new on mounted",
                            u"+new",
                            u"-new",
                            u"-mounted",
                            u"-adapter",
                            u"-head",
                            u"-workpiece",
                            u"-stock",
                            u"-initial"));
    EXPECT_THAT(machine.definition.GetChildNames(u""), ElementsAre(u"table"));
    // The name map covers the main tree only: the magazine still holds tool and new.
    EXPECT_EQ(machine.definition.GetNameMap().size(), 1);
}

/// Whoever renames an object that several trees share need not know them all.
TEST(vxRovanMachDef, EditsObjectsWhateverTheyAreCalledByNow)
{
    Machine machine;
    vxRovanMachDef& definition = machine.definition;
    // From here on one object stands in two trees, in the magazine and on the adapter.
    definition.AddObject(machine.tool, machine.adapter);
    definition.AddObject(NewTransform(u"insert"), machine.tool);
    machine.tool->SetName(u"head");
    // Only the magazine's entry follows the new name. The main tree still lists the object as
    // tool, beside another object that it lists as head.
    definition.RenameObjectEntry(u"tool", u"head", u"magazine");

    definition.AddObject(NewTransform(u"tip"), machine.tool); // and not on the machine's head
    EXPECT_THAT(definition.GetChildNames(u"tool"), ElementsAre(u"insert", u"tip"));
    // The clone takes over the name of the entry, although the object calls itself head.
    EXPECT_THAT(definition.Clone(false)->GetChildNames(u"tool"), ElementsAre(u"insert", u"tip"));
    // The entry is found by the object and not by its present name, which would lead to the
    // machine's own head. What hangs below goes with it.
    definition.RemoveObject(machine.tool);
    EXPECT_FALSE(definition.ContainsObjectInTree(u"tool", u""));
    EXPECT_FALSE(definition.ContainsObjectInTree(u"tip", u""));
    EXPECT_EQ(definition.GetKinematicObject(u"head"), machine.head);
}

TEST(vxRovanMachDef, RefusesObjectsItCannotPlace)
{
    Machine machine;
    // A name that is taken in the tree raises 48. A parent from another tree raises 10, as the
    // tool is in the magazine and not in the main tree.
    EXPECT_THAT([&] { machine.definition.AddObject(NewTransform(u"head"), nullptr); },
                Raises<vxRovanMachDefSemanticException>(48));
    EXPECT_THAT([&] { machine.definition.AddObjectToMainTree(NewTransform(u"new"), machine.tool); },
                Raises<vxRovanMachDefSemanticException>(10));
    EXPECT_THAT([&] { machine.definition.AddMagazineTree(u"magazine"); }, Raises<vxRovanMachDefSemanticException>(48));

    // The head does not stand in the rack, so placing fails, yet the magazine has been made by
    // then and stays. The lambda runs once for each matcher, so the second time the rack exists
    // already.
    const auto addBelowStranger = [&] { machine.definition.AddObject(NewTransform(u"new"), machine.head, u"rack"); };
    EXPECT_THAT(addBelowStranger, Raises(10));
    EXPECT_THAT(addBelowStranger, testing::Not(testing::Throws<vxRovanMachDefException>()));
    EXPECT_TRUE(machine.definition.HasMagazineTree(u"rack"));
    EXPECT_FALSE(machine.definition.ContainsObject(u"new"));
}

TEST(vxRovanMachDef, RenamesObjectsAndMagazines)
{
    Machine machine;
    machine.definition.RenameObjectEntry(u"head", u"spindle");
    EXPECT_EQ(machine.definition.GetKinematicObject(u"spindle"), machine.head);
    EXPECT_FALSE(machine.definition.ContainsObject(u"head"));
    // Renaming to the present name has to pass, and not meet the object's own entry as one that is
    // taken.
    machine.definition.RenameObjectEntry(u"spindle", u"spindle");
    EXPECT_THAT([&] { machine.definition.RenameObjectEntry(u"spindle", u"table"); }, Raises(48));
    EXPECT_THAT([&] { machine.definition.RenameObjectEntry(u"head", u"x"); }, Raises(10));
    EXPECT_THAT([&] { machine.definition.RenameObjectEntry(u"tool", u"x", u"other"); }, Raises(176));
    machine.definition.RemoveObject(machine.adapter);
    // Neither the refused renames nor the removal of its child has touched the renamed entry.
    EXPECT_EQ(machine.definition.GetKinematicObject(u"spindle"), machine.head);

    machine.definition.RenameMagazineTree(u"magazine", u"magazine");
    machine.definition.RenameMagazineTree(u"magazine", u"rack");
    EXPECT_THAT(machine.definition.GetMagazineNames(), ElementsAre(u"rack"));
    EXPECT_EQ(machine.definition.GetKinematicObject(u"tool", u"rack"), machine.tool);
    machine.definition.RemoveMagazineTree(u"rack");
    EXPECT_THAT([&] { machine.definition.RemoveMagazineTree(u"rack"); }, Raises(176));
}

TEST(vxRovanMachDef, ClonesObjectsAndSharesImportedOnes)
{
    Machine machine;
    machine.definition.SetName(u"mill");
    machine.definition.AddPlugin(MakeAutoPointer<Listener>());
    machine.definition.AddCollisionGroup(u"group", {}, {}, false);
    const auto clone = machine.definition.Clone(false);
    EXPECT_EQ(clone->GetName(), u"mill");
    EXPECT_EQ(clone->GetCollisionGroups(), machine.definition.GetCollisionGroups());
    EXPECT_EQ(NamesOf(clone->GetTreeTopDown(u"")), NamesOf(machine.definition.GetTreeTopDown(u"")));
    EXPECT_TRUE(clone->ContainsObjectInTree(u"tool", u"magazine"));

    // The clone has objects of its own: 5 on its table moves its stock to 5 and leaves that of the
    // source at 0.
    vxRovanMachDef::GetObject<rovan::mkdAxis>(u"table", clone->GetNameMap())->SetValue(5);
    EXPECT_EQ(clone->GetKinematicObject(u"stock")->GetTransform().GetTranslation().x, 5);
    EXPECT_EQ(machine.stock->GetTransform().GetTranslation().x, 0);

    vxRovanMachDef other(Metric, false);
    other.AddObject(NewTransform(u"hall"), nullptr);
    // Importing hangs the same objects into the other definition and copies none, as the
    // comparisons of pointers show.
    other.ImportTree(machine.definition.GetTree(), other.GetKinematicObject(u"hall"));
    other.CopyMagazinesFrom(machine.definition);
    EXPECT_EQ(other.GetKinematicObject(u"mounted"), machine.mounted);
    EXPECT_EQ(other.GetKinematicObject(u"tool", u"magazine"), machine.tool);
    EXPECT_THAT(other.GetChildNames(u"hall"), ElementsAre(u"table", u"head"));
    // Takes adapter and mounted out along with the head, which frees their names in this
    // definition for the next import. The source keeps them, so its node can still be read.
    other.RemoveObject(machine.head);
    other.ImportSubtree(*machine.definition.GetObjectNode(u"adapter"), machine.table);
    EXPECT_THAT(other.GetChildNames(u"table"), ElementsAre(u"workpiece", u"stock", u"initial", u"adapter"));
    EXPECT_THAT(other.GetChildNames(u"adapter"), ElementsAre(u"mounted"));
    machine.table->SetValue(7); // the listening tree still places them
    EXPECT_EQ(machine.stock->GetTransform().GetTranslation().x, 7);
}

TEST(vxRovanMachDef, ConvertsAllObjects)
{
    Machine machine;
    machine.table->SetMaxValue(254);
    // Given in Inch to a machine in Metric, the definition is converted on its way in.
    machine.definition.SetPostDefinitions({vxGenericPostDef(Inch)});
    EXPECT_EQ(machine.definition.GetPostDefinitions().front().GetUnits(), Metric);
    // 254 in Metric becomes 10 in Inch. The tool shows that magazines are converted as well.
    machine.definition.SetUnits(Inch);
    EXPECT_NEAR(machine.table->GetMaxValue(), 10, 1e-9);
    EXPECT_EQ(machine.tool->GetUnits(), Inch);
    EXPECT_EQ(machine.definition.GetPostDefinitions().front().GetUnits(), Inch);

    // With true the units change and the numbers stay, so 10 remains 10 instead of becoming 254.
    machine.definition.SetUnits(Metric, true);
    EXPECT_NEAR(machine.table->GetMaxValue(), 10, 1e-9);
    EXPECT_EQ(machine.tool->GetUnits(), Metric);
}

/// Collects what the user is told.
struct Warnings final : interact::vxLocaleIntf
{
    vxstring GetMsg(const vxstring&, unsigned int number) override
    {
        // Only number 62 gets a text, so that it can be recognised in the list.
        return number == 62 ? u"Couldn't access file " : u"";
    }
    int MsgBox(const vxstring& text, const vxstring&, unsigned int) override
    {
        // Keeps the text and returns at once, so no test waits for an answer.
        texts.push_back(text);
        return 1;
    }

    Names texts;
};

struct vxRovanMachDefWarnings : testing::Test
{
    // Members are initialised before this body runs, so warnings is there although declared below.
    // The destructor takes it out again, lest later tests report to a listener of this one.
    vxRovanMachDefWarnings() { rovan::Messages::SetInstance(warnings); }
    ~vxRovanMachDefWarnings() override { rovan::Messages::SetInstance(nullptr); }

    misc::vxAutoPointer<Warnings> warnings = MakeAutoPointer<Warnings>();
};

rovan::vxCollisionGroup Side(const Names& names)
{
    rovan::vxCollisionGroup side;
    for (const vxstring& name : names)
        side.AddName(name);
    return side;
}

TEST_F(vxRovanMachDefWarnings, NameWhatCannotCollide)
{
    Machine machine;
    vxRovanMachDef& definition = machine.definition;
    // The tool is left out for lying in a magazine, and the head beside it stays in the group.
    definition.AddCollisionGroup(u"g", Side({u"tool", u"head"}), Side({u"table"}), false);
    EXPECT_THAT(definition.GetCollisionGroups().at(u"g").firstSide.GetNames(), ElementsAre(u"head"));
    // An unknown name is reported too, and the group keeps the side it had.
    definition.AddCollisionGroup(u"g", Side({u"nobody"}), Side({u"table"}), false);
    EXPECT_THAT(definition.GetCollisionGroups().at(u"g").firstSide.GetNames(), ElementsAre(u"head"));
    EXPECT_THAT(warnings->texts,
                ElementsAre(u"Magazine based object (tool) can't be used in collision checking groups and will be "
                            u"ignored. Please reference mount adapters instead.",
                            u"Undefined collision object: nobody"));

    // With true the names go in unchecked: nobody replaces head, and there is no third warning.
    definition.AddCollisionGroup(u"g", Side({u"nobody"}), {}, true);
    EXPECT_THAT(definition.GetCollisionGroups().at(u"g").firstSide.GetNames(), ElementsAre(u"nobody"));
    EXPECT_EQ(warnings->texts.size(), 2);
    definition.RemoveCollisionGroup(u"g");
    EXPECT_THAT([&] { definition.RemoveCollisionGroup(u"g"); }, Raises<vxRovanMachDefSemanticException>(10));
}

TEST_F(vxRovanMachDefWarnings, NameScriptsThatAreNotCopied)
{
    const TemporaryFolder folder;
    const auto source = folder.Path() / "from" / "script.js";
    std::filesystem::create_directories(source.parent_path());
    std::filesystem::create_directories(folder.Path() / "to");
    // The stream is a temporary that closes with this statement, so the six bytes are written
    // before anything is copied.
    std::ofstream(source) << "script";

    vxRovanMachDef definition(Metric, false);
    definition.AddPreprocessorDefinition({.fileName = source.string(), .instance = u"", .type = {}});
    definition.CopyPreprocessorFiles((folder.Path() / "to").string() + "\\");
    // Source and target are one file here, which must neither be emptied nor cause a warning.
    definition.CopyPreprocessorFiles((folder.Path() / "from").string() + "\\"); // onto itself
    EXPECT_THAT(warnings->texts, IsEmpty());
    EXPECT_EQ(std::filesystem::file_size(folder.Path() / "to" / "script.js"), 6);
    EXPECT_EQ(std::filesystem::file_size(source), 6);

    definition.AddPreprocessorDefinition({.fileName = u"missing.js", .instance = u"", .type = {}});
    // script.js is copied once more over the earlier copy, without a word. The warning is the text
    // of number 62 with the file's name behind it.
    definition.CopyPreprocessorFiles((folder.Path() / "to").string() + "\\");
    EXPECT_THAT(warnings->texts, ElementsAre(u"Couldn't access file missing.js"));
}

} // namespace
