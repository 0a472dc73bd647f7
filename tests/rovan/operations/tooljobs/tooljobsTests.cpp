/*
 * Resolves the objects named in tool jobs against a machine and compares the outcome: the branch
 * that carries the object, the mounting it hangs on and the workpiece that goes with it. Machines
 * come from sample files or short tree texts, operations from short word lists, and results and
 * trees are flattened to strings for comparison. CheckToolJobs writes its findings into the
 * operations it is given, while the machine's tree has to come out as it went in. The later tests
 * fill their jobs by hand and so need no such check first.
 */
#include <rovan/errors/vxRovanException.h>
#include <rovan/errors/vxRovanMachDefSemanticException.h>
#include <rovan/machine/query/mounting.h>
#include <rovan/machine/v2xml/vxV2XMLReader.h>
#include <rovan/operations/tooljobs/associations.h>
#include <rovan/operations/tooljobs/checktooljobs.h>
#include <rovan/operations/tooljobs/jobobjects.h>

#include <tests/rovan/machine/query/Machines.h>
#include <tests/rovan/machine/v2xml/ApplicationLog.h>
#include <tests/support/Exceptions.h>
#include <tests/support/Files.h>

#include <functional>
#include <sstream>

namespace
{

using misc::vxstring;
using rovan::mkdObjectType;
using rovan::vxRovanMachDef;
using Operation = vxRovanCADCAMInputOperation;
using ToolJob = vxRovanOperationDefines::ToolJob;
using Machine = misc::vxAutoPointer<vxRovanMachDef>;

Machine LoadSample(const std::string& name)
{
    // Stays in scope until the reader is done.
    const tests::ApplicationLog log;
    const auto file = tests::DataFile("../samples/machines/" + name + "/" + name + ".xml");
    vxIMachineStream stream(misc::vxFileName(file.string(), false).GetFullPath());
    return rovan::vxV2XMLReader(stream).Read();
}

/// A sample machine with two parts to mount: a pallet, on which a vice can stand, and that vice with its work.
Machine MakeMachine(const std::string& name)
{
    Machine machine = LoadSample(name);
    tests::AddObjects(*machine, "transform:pallet_zero ( part:plate adapter:pallet_mount )", u"pallet");
    // The last argument is the name that mountings use, as in "tool_mount<vice". In mill3 the main
    // tree has an object called vice as well, so the fixture in here is called second_vice to keep
    // the two apart in the results.
    tests::AddObjects(
        *machine, "transform:jaws ( fixture:second_vice workpiece:second_part stock:second_stock )", u"vice");
    return machine;
}

/// All objects of the main tree with what carries them.
std::string Describe(const vxRovanMachDef& machine)
{
    // An object that is moved, added or left behind changes this text. For "slide:X (
    // transform:zero )" it contains "X>zero".
    std::string description;
    for (const auto& [object, parent] : machine.GetTreeTopDown({}))
        description += tests::NameOf(parent).ToAscii() + ">" + object->GetName().ToAscii() + " ";
    return description;
}

// A name is enough here, as jobs refer to their tools by name; the first argument stays null.
cadcam::vxEnrichedTool MakeTool(const vxstring& name)
{
    return cadcam::vxEnrichedTool(nullptr, name);
}

/// @param jobs the objects that tool T1 works on, with blanks between them; "T2:vice" for another tool
/// @param mountings such as "tool_mount<probe"
Operation MakeOperation(const std::string& jobs, const std::string& mountings = {})
{
    // Cuts the text at blanks and each word at its first separator. A word without a separator is
    // passed on as the second half with an empty first one: "T3:workpiece" gives "T3" and
    // "workpiece", "workpiece" gives "" and "workpiece". An empty text gives no calls, so an
    // operation can be made without jobs or mountings.
    const auto split = [](const std::string& text, char separator, const auto& add)
    {
        std::istringstream words(text);
        for (std::string word; words >> word;)
        {
            const std::size_t end = word.find(separator);
            add(end == std::string::npos ? std::string() : word.substr(0, end),
                end == std::string::npos ? word : word.substr(end + 1));
        }
    };
    Operation::ToolJobs toolJobs;
    // An empty first half stands for the usual tool T1.
    split(jobs,
          ':',
          [&](const std::string& tool, const std::string& object)
          { toolJobs.emplace_back(tool.empty() ? "T1" : tool, object); });
    Operation::Mountings parts;
    split(mountings,
          '<',
          [&](const std::string& point, const std::string& part) { parts.emplace_back(point, part, false); });
    Operation operation;
    // T1 and T2 are the tools an operation has, whatever its jobs say. A job for T3 therefore
    // names a tool that can't be found.
    operation.SetTools({MakeTool(u"T1"), MakeTool(u"T2")});
    operation.SetToolJobs(toolJobs);
    operation.SetMountings(parts);
    return operation;
}

std::string Describe(const ToolJob& job)
{
    std::string description = job.objectName.ToAscii() + ": on " + job.kinematicBranch.ToAscii();
    // The mounting is left out when both of its names are empty, but branch and workpiece are
    // written even then. A job for which nothing was found reads ": on  with ".
    if (!job.mountingObject.empty() || !job.mountingTarget.empty())
        description += " by " + job.mountingObject.ToAscii() + "<" + job.mountingTarget.ToAscii();
    return description + " with " + job.workpieceName.ToAscii();
}

// An object of the main tree keeps its own workpiece even while a vice is mounted elsewhere. An
// object of a mounted part gets the branch below the mounting point and the workpiece of that
// part. With a vice on a pallet, the innermost mounting is reported, pallet_mount<vice, while the
// branch is still Z. A mounting point as the object counts as what stands on it, so tool_mount
// leads to second_part.
TEST(CheckToolJobs, FindsWhatToolsWorkOn)
{
    const struct
    {
        const char* machine;
        const char* object;
        const char* mountings;
        // The job as Describe writes it after the check.
        const char* filled;
    } cases[] = {
        {"mill3", "workpiece", "", "workpiece: on X with workpiece"},
        {"mill3", "vice", "", "vice: on X with workpiece"},
        {"mill3", "initialstock", "", "initialstock: on X with workpiece"},
        {"mill3", "workpiece_transform", "", "workpiece_transform: on X with workpiece"},
        {"mill3", "workpiece", "tool_mount<vice", "workpiece: on X with workpiece"},
        {"mill3", "second_part", "tool_mount<vice", "second_part: on Z by tool_mount<vice with second_part"},
        {"mill3", "second_stock", "tool_mount<vice", "second_stock: on Z by tool_mount<vice with second_part"},
        {"mill3", "jaws", "tool_mount<vice", "jaws: on Z by tool_mount<vice with second_part"},
        {"mill3", "tool_mount", "tool_mount<vice", "tool_mount: on Z by tool_mount<vice with second_part"},
        {"mill3",
         "second_stock",
         "tool_mount<pallet pallet_mount<vice",
         "second_stock: on Z by pallet_mount<vice with second_part"},
        {"mill3", // both stand there
         "second_part",
         "tool_mount<vice tool_mount<pallet",
         "second_part: on Z by tool_mount<vice with second_part"},
        {"trunnion5", "workpiece", "", "workpiece: on C with workpiece"},
        {"gantry5", "workpiece", "", "workpiece: on workpiece_transform with workpiece"},
        {"millturn", "stock", "", "stock: on main_spindle with workpiece"},
        {"wireedm", "workpiece", "", "workpiece: on X with workpiece"},
    };
    // Loaded once per name and used again by later cases. This works because a check takes back
    // its mountings; a vice left on tool_mount would disturb the cases after it.
    std::map<std::string, Machine> machines;
    for (const auto& each : cases)
    {
        SCOPED_TRACE(std::string(each.machine) + ", " + each.object);
        Machine& machine = machines[each.machine];
        // The subscript above has put a null pointer there when the name is new.
        if (!machine)
            machine = MakeMachine(each.machine);
        const std::string before = Describe(*machine);
        // The check works on a list of operations and fills their jobs in place, so the result is
        // read from the same list.
        std::list operations = {MakeOperation(each.object, each.mountings)};
        vxRovanToolAssociation::CheckToolJobs(operations, *machine);
        EXPECT_EQ(Describe(operations.front().GetToolJobs().front()), each.filled);
        EXPECT_EQ(Describe(*machine), before);
    }
}

/// On a fixed table.
TEST(CheckToolJobs, FindsWhatStandsInTheMachineItself)
{
    // Without a slide or spindle below it, the workpiece itself is named as the branch, also for
    // the stock beside it: "raw: on block with block". Without a workpiece, the stock takes its
    // place in both names.
    for (const auto& [parts, object, filled] :
         {std::tuple("fixture:clamp workpiece:block stock:raw toolpath:way", "block", "block: on block with block"),
          {"fixture:clamp workpiece:block stock:raw toolpath:way", "raw", "raw: on block with block"},
          {"stock:raw toolpath:way", "raw", "raw: on raw with raw"}})
    {
        const auto machine = misc::MakeAutoPointer<vxRovanMachDef>(tests::Metric, true);
        tests::AddObjects(*machine, parts);
        std::list operations = {MakeOperation(object)};
        vxRovanToolAssociation::CheckToolJobs(operations, *machine);
        const ToolJob& job = operations.front().GetToolJobs().front();
        EXPECT_EQ(Describe(job), filled);
        // Stock and toolpath are found from the filled job in all three machines, also where the
        // stock stands in for the workpiece.
        for (const auto& [kind, name] :
             {std::pair(mkdObjectType::StockGeometry, u"raw"), {mkdObjectType::ToolpathGeometry, u"way"}})
            EXPECT_EQ(vxRovanToolAssociation::FindObjectOfTypeForToolJob(job, *machine, kind, false), name) << filled;
    }
}

// A check succeeds for all operations or changes none. The sound operation comes first in the
// list, so a check that filled jobs as it went would have altered it before the second one fails.
TEST(CheckToolJobs, RefusesWhatItCantFindAndLeavesNothingBehind)
{
    // The message names each object that wasn't found, with commas between them. Of "bed workpiece
    // nothing" it names bed and nothing, since the workpiece is there.
    const auto invalid = [](const char16_t* names)
    { return tests::Raises(197, vxstring(u"The associated object in a given tool job is invalid : ") + names); };
    const struct
    {
        const char* jobs;
        const char* mountings;
        // The matchers have different types, so they are held behind a common one. Code 10 comes
        // up for a mounting point that isn't there, 176 for a part that isn't. The last case
        // belongs to the first kind: pallet_mount is on the pallet, which doesn't stand in the
        // machine yet. The vice named before it must not stay mounted either.
        testing::Matcher<std::function<void()>> raises;
    } cases[] = {
        {"T3:workpiece", "", tests::Raises(23, u"Could not find tool: T3")},
        {"X", "", invalid(u"X")},
        {"bed workpiece nothing", "", invalid(u"bed, nothing")},
        {"tool_transform", "", invalid(u"tool_transform")},
        {"tool_mount", "", invalid(u"tool_mount")},
        {"second_part", "", invalid(u"second_part")},
        {"second_part", "tool_mount<probe", invalid(u"second_part")},
        {"workpiece", "tool_mount<nothing", tests::Raises<rovan::vxRovanMachDefSemanticException>(176)},
        {"workpiece", "nothing<vice", tests::Raises<rovan::vxRovanMachDefSemanticException>(10)},
        {"second_part",
         "tool_mount<vice pallet_mount<pallet",
         tests::Raises<rovan::vxRovanMachDefSemanticException>(10)},
    };
    // Shared by all cases, so a mounting that survived a refusal would show in the next
    // comparison.
    const Machine machine = MakeMachine("mill3");
    const std::string before = Describe(*machine);
    for (const auto& each : cases)
    {
        SCOPED_TRACE(std::string(each.jobs) + ", " + each.mountings);
        std::list operations = {MakeOperation("second_part", "tool_mount<vice"),
                                MakeOperation(each.jobs, each.mountings)};
        // Copied before the check, as the check works on the list itself. The first job has to
        // read "second_part: on  with " afterwards, too.
        const std::list unchecked = operations;
        const std::function<void()> check = [&] { vxRovanToolAssociation::CheckToolJobs(operations, *machine); };
        EXPECT_THAT(check, each.raises);
        EXPECT_EQ(Describe(*machine), before);
        EXPECT_EQ(Describe(operations.front().GetToolJobs().front()),
                  Describe(unchecked.front().GetToolJobs().front()));
    }
}

// The steps build on each other: the same machine loses its workpiece, has its vice mounted and
// gets new workpieces, and each call has to answer for the state at that moment.
TEST(BuildToolJob, SeesTheMachineAsItIsNow)
{
    const Machine machine = MakeMachine("trunnion5");
    // The operation is made for its mountings alone and has no jobs; the job is built for T1 from
    // what the machine holds.
    const auto build = [&](const char* mountings)
    {
        return Describe(
            vxRovanToolAssociation::BuildToolJob(u"T1", MakeOperation("", mountings).GetMountings(), *machine));
    };
    EXPECT_EQ(build(""), "workpiece: on C with workpiece");
    // The workpiece of the main tree goes before that of the mounted vice.
    EXPECT_EQ(build("tool_mount<vice"), "workpiece: on C with workpiece");

    // Now the vice has the one workpiece left to find.
    machine->RemoveObject(machine->GetKinematicObject(u"workpiece"));
    EXPECT_EQ(build("tool_mount<vice"), "second_part: on Z by tool_mount<vice with second_part");
    EXPECT_EQ(build(""), ": on  with ") << "mountings must not stay";

    // While another operation has the vice elsewhere.
    tests::AddObjects(*machine, "slide:V ( adapter:station )");
    // The vice is put on station, below V, and the call after that still has to find it on Z,
    // where the given mountings want it.
    machine->SetObjectsToClear({u"station", u"tool_mount"});
    rovan::vxRovanMachDefHelper::MountSubDefinition(*machine, u"station", u"vice");
    EXPECT_EQ(build("tool_mount<vice"), "second_part: on Z by tool_mount<vice with second_part");
    // The vice on station doesn't count here, as the call names no mountings.
    EXPECT_EQ(build(""), ": on  with ");

    tests::AddObjects(*machine, "workpiece:fixed");
    EXPECT_EQ(build(""), "fixed: on fixed with fixed") << "nothing carries it";
    // Taken away again so that the workpiece added next is the only one in the main tree.
    machine->RemoveObject(machine->GetKinematicObject(u"fixed"));

    tests::AddObjects(*machine, "slide:W ( workpiece:other )");
    EXPECT_EQ(build(""), "other: on W with other");
    EXPECT_THAT([&] { build("tool_mount<nothing"); }, tests::Raises<rovan::vxRovanMachDefSemanticException>(176));
    // The refused call in between must not have changed the answer.
    EXPECT_EQ(build(""), "other: on W with other");
}

// Fills in by hand what CheckToolJobs would find, so that jobs can be compared without a machine.
// The mounting point stays empty; the jobs below differ by tool, object, branch and mounted part.
ToolJob MakeJob(const vxstring& tool, const vxstring& object, const vxstring& branch, const vxstring& target = {},
                const vxstring& workpiece = {})
{
    ToolJob job(tool, object);
    job.kinematicBranch = branch;
    job.mountingTarget = target;
    job.workpieceName = workpiece;
    return job;
}

TEST(ToolAssociations, AreTheSameOnOneBranchOrMountedPart)
{
    using namespace vxRovanToolAssociation;
    const ToolJob onTable = MakeJob(u"T1", u"part", u"table");
    const ToolJob viceOnTable = MakeJob(u"T1", u"vice", u"table");
    const ToolJob onSpindle = MakeJob(u"T1", u"part", u"spindle");
    const ToolJob onPallet = MakeJob(u"T1", u"part", u"table", u"pallet");
    // The objects differ, but branch and mounted part are the same, and these decide.
    EXPECT_TRUE(AreToolJobsEquivalent(onTable, viceOnTable));
    EXPECT_FALSE(AreToolJobsEquivalent(onTable, onSpindle));
    // Asked both ways round, since a mounted part on one side alone has to count whichever side it
    // is.
    EXPECT_FALSE(AreToolJobsEquivalent(onPallet, onTable));
    EXPECT_FALSE(AreToolJobsEquivalent(onTable, onPallet));
    EXPECT_EQ(GetUniqueToolJobs({onTable, onPallet}).size(), 2);
    // Here the tool counts as well, although table and part agree.
    EXPECT_FALSE(IsSameToolAssociation(onTable, MakeJob(u"T2", u"part", u"table")));
    // Five jobs become three. The vice on the table goes with the part before it and the second
    // job on the spindle repeats the first. Of equal ones the first is kept, and the order stays.
    EXPECT_THAT(GetUniqueToolJobs({onTable, viceOnTable, onSpindle, MakeJob(u"T2", u"part", u"table"), onSpindle}),
                testing::ElementsAre(onTable, onSpindle, MakeJob(u"T2", u"part", u"table")));
    // A job without a branch hasn't been checked yet and is refused rather than compared.
    EXPECT_THAT([&] { (void)AreToolJobsEquivalent(onTable, ToolJob(u"T1", u"part")); },
                tests::Raises(0, u"Tool jobs must be validated first. Please use CheckToolJobs function first."));

    ToolJob unique = onPallet;
    // Both jobs name "part", which doesn't tell them apart. The second one is changed to name its
    // mounted part instead.
    MakeToolJobsUnique(onSpindle, unique);
    EXPECT_EQ(unique.objectName, u"pallet");
    EXPECT_THAT([&] { MakeToolJobsUnique(onTable, unique = viceOnTable); },
                tests::Raises(0, u"Tool jobs are equivalent, so they can not be made unique."));
}

// In mill3 the tool side hangs on Z, so an operation with the axes X and Z moves the tool and one
// with X and Y doesn't. The answer is the index of the first suitable operation: 1 for driven,
// driving, driving. A job for the tool makes an operation suitable even when it has X alone.
TEST(ToolAssociations, ChooseTheOperationThatMovesTheTool)
{
    const Machine machine = LoadSample("mill3");
    const auto make = [](const std::string& jobs, const Operation::Texts& axes)
    {
        Operation operation = MakeOperation(jobs);
        operation.SetAxisNames(axes);
        return operation;
    };
    const Operation driven = make("", {u"X", u"Y"});
    const Operation driving = make("", {u"X", u"Z"});
    const Operation working = make("tool:workpiece", {u"X"});
    const struct
    {
        // Pointers to the operations above, which live as long as the table.
        std::vector<const Operation*> operations;
        // Empty when no operation qualifies, as with two driven ones or with none at all.
        std::optional<std::size_t> chosen;
    } cases[] = {
        {{&driven, &driving, &driving}, 1},
        {{&driven, &working, &driving}, 1},
        {{&driven, &driving, &working}, 1}, // the last one's job counts for all
        {{&driven, &driven}, {}},
        {{}, {}},
    };
    for (const auto& each : cases)
        EXPECT_EQ(vxRovanToolAssociation::ChooseCandidate(u"tool", *machine, each.operations), each.chosen);
}

TEST(ToolJobObjects, BelongToTheBranchOfTheWorkpiece)
{
    using namespace vxRovanToolAssociation;
    const auto machine = misc::MakeAutoPointer<vxRovanMachDef>(tests::Metric, true);
    // The blank and the toolpath stand beside zero, not on it, so that zero can later be displaced
    // against them. The pallet is a tree of its own and isn't mounted at first.
    tests::AddObjects(
        *machine,
        "slide:X ( transform:zero ( fixture:vice workpiece:part workpiece:second ) stock:blank toolpath:way ) "
        "slide:Z ( adapter:mount )");
    tests::AddObjects(*machine, "transform:jaws ( workpiece:other stock:rest )", u"pallet");
    const ToolJob job = MakeJob(u"T1", u"vice", u"X", {}, u"part");
    EXPECT_EQ(GetToolJobBranch(job, *machine), u"X");
    // The blank isn't below zero like the vice, but it is on the same branch X, and that is
    // enough.
    EXPECT_EQ(FindObjectOfTypeForToolJob(job, *machine, mkdObjectType::StockGeometry, false), u"blank");
    EXPECT_EQ(FindObjectOfTypeForToolJob(job, *machine, mkdObjectType::HeldTool, true), u"");
    EXPECT_EQ(GetToolpathGeometryOfToolJob(job, *machine, true), u"way");
    // Of two workpieces on the branch the one named in the job is taken, not the first one in the
    // tree.
    const ToolJob second = MakeJob(u"T1", u"second", u"X", {}, u"second");
    EXPECT_EQ(FindObjectOfTypeForToolJob(second, *machine, mkdObjectType::WorkPiece, false), u"second");

    // A displacement between the workpiece and the toolpath counts only where they are to stand together.
    auto& zero = dynamic_cast<rovan::mkdCoordinateTransform&>(*machine->GetKinematicObject(u"zero"));
    rovan::mkdKinematicObject::Matrix displaced;
    // The fourth column holds the translation, so this is a shift by 1 along the first axis.
    displaced(0, 3) = 1;
    zero.SetCurrentMatrix(displaced);
    EXPECT_EQ(GetToolpathGeometryOfToolJob(job, *machine, true), u"way") << "the workpiece's own carriers don't count";
    const ToolJob blankJob = MakeJob(u"T1", u"vice", u"X", {}, u"blank");
    // The blank doesn't stand on zero, but the vice does, so here the displacement lies in between
    // and no toolpath is found. Without the demand to stand together, as in the next line, it is
    // found again.
    EXPECT_EQ(GetToolpathGeometryOfToolJob(blankJob, *machine, true), u"");
    EXPECT_EQ(GetToolpathGeometryOfToolJob(blankJob, *machine, false), u"way");

    // The part of a mounted job is looked for where it stands, or in its magazine while it isn't mounted.
    const ToolJob mounted = MakeJob(u"T1", u"other", u"Z", u"pallet", u"other");
    // The branch is looked up in the machine; the Z stored in the job doesn't help while the
    // pallet isn't mounted.
    EXPECT_EQ(GetToolJobBranch(mounted, *machine), u"");
    EXPECT_EQ(FindObjectOfTypeForToolJob(mounted, *machine, mkdObjectType::StockGeometry, false), u"");
    // With true, the search goes on into the part that isn't mounted.
    EXPECT_EQ(FindObjectOfTypeForToolJob(mounted, *machine, mkdObjectType::StockGeometry, true), u"rest");
    rovan::vxRovanMachDefHelper::MountSubDefinition(*machine, u"mount", u"pallet");
    EXPECT_EQ(GetToolJobBranch(mounted, *machine), u"Z");
    EXPECT_EQ(FindObjectOfTypeForToolJob(mounted, *machine, mkdObjectType::StockGeometry, false), u"rest");
}

} // namespace
