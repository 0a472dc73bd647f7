/*
 * Checks which tool job is chosen for an operation and which tools are found for an object. Jobs
 * are looked up across the whole programme, so the answer for one operation may come from an
 * earlier one. If the programme has no jobs at all, one is made up from the tools and the
 * workpiece of the machine.
 */
#include <rovan/operations/tooljobs/operationjobs.h>

#include <tests/rovan/machine/query/Machines.h>

#include <gmock/gmock.h>

namespace
{

using misc::vxstring;
using vxRovanToolAssociation::ToolJob;
using Names = std::vector<vxstring>;

/// As CheckToolJobs fills them in: tool, object, and the branch that carries it.
ToolJob MakeJob(const vxstring& tool, const vxstring& object, const vxstring& branch)
{
    ToolJob job(tool, object);
    job.kinematicBranch = branch;
    return job;
}

void AddOperation(opCollection::vxRovanOperationListImpl& list, const Names& tools, const std::vector<ToolJob>& jobs)
{
    auto& operation = list.AppendOperation();
    // The name is enough here, so no tool is behind it.
    for (const vxstring& name : tools)
        operation.tools.emplace_back(cadcam::vxEnrichedTool(nullptr, name));
    operation.toolJobs = jobs;
}

Names GetToolsOn(const opCollection::vxRovanOperationListImpl& list, const vxstring& object)
{
    Names names;
    for (const vxRovanToolData* tool : vxRovanToolAssociation::GetToolsAssociatedWith(list, object))
        names.push_back(tool->name);
    return names;
}

TEST(OperationJobs, PreferTheFirstJobOfTheProgramme)
{
    const rovan::vxRovanMachDef machine(tests::Metric, false);
    opCollection::vxRovanOperationListImpl list;
    AddOperation(list, {u"T1"}, {});
    AddOperation(list, {u"T1"}, {MakeJob(u"T1", u"part", u"table")});
    AddOperation(list, {u"T2", u"T1"}, {MakeJob(u"T2", u"part", u"table"), MakeJob(u"T1", u"vice", u"table")});
    // The third operation gets the programme's first job, T1 on the part, although its own job for
    // T1 names the vice. In this one T1 sits on another branch, the spindle, and the operation's
    // own first job, T2 on the part, is expected.
    AddOperation(list, {u"T2", u"T1"}, {MakeJob(u"T2", u"part", u"table"), MakeJob(u"T1", u"part", u"spindle")});
    list.Build();

    Names objects;
    for (const auto& operation : list.GetOperations())
    {
        const ToolJob job = vxRovanToolAssociation::GetToolJob(*operation, list, machine);
        objects.push_back(job.toolName + u" " + job.objectName);
    }
    EXPECT_THAT(objects, testing::ElementsAre(u" ", u"T1 part", u"T1 part", u"T2 part"));
    // One entry for each job on the part, in programme order, so a tool can appear twice.
    EXPECT_EQ(GetToolsOn(list, u"part"), (Names{u"T1", u"T2", u"T2", u"T1"}));
    EXPECT_EQ(GetToolsOn(list, u"vice"), Names{u"T1"});
}

TEST(OperationJobs, AreMadeUpForAProgrammeWithoutAny)
{
    rovan::vxRovanMachDef machine(tests::Metric, false);
    tests::AddObjects(machine, "slide:X ( workpiece:part )");
    opCollection::vxRovanOperationListImpl list;
    for (const Names& tools : {Names{u"T1"}, Names{}, Names{u"T2", u"T1"}, Names{u"T3"}})
        AddOperation(list, tools, {});
    list.Build();

    EXPECT_TRUE(vxRovanToolAssociation::HasNoToolJobs(list));
    Names tools;
    for (const auto& operation : list.GetOperations())
    {
        const ToolJob job = vxRovanToolAssociation::GetToolJob(*operation, list, machine);
        EXPECT_EQ(job.workpieceName, vxstring(operation->tools.empty() ? u"" : u"part"));
        tools.push_back(job.toolName);
    }
    // The programme's first tool is preferred wherever it is used: the third operation lists T2
    // first and still gets T1. The last does not use it and gets its own T3, and without tools the
    // job stays empty.
    EXPECT_THAT(tools, testing::ElementsAre(u"T1", u"", u"T1", u"T3"));
    // Without jobs the name of the object makes no difference, and the first tool is the answer.
    EXPECT_EQ(GetToolsOn(list, u"anything"), Names{u"T1"});
}

} // namespace
