/*
 * Checks that one cache answers what is asked about the axes of operations: their columns by name,
 * which of them rotate, and where they stand after the simulation jumps. The fixture sets up a
 * small machine with a table that is not mounted yet, and Append makes operations of a single move
 * with the axes a test needs. Each test holds several operations and asks about pairs of them, so
 * the answer for one pair must not be given for another.
 */
#include <rovan/machine/query/mounting.h>
#include <rovan/operations/store/vxRovanOperationAxisCache.h>

#include <tests/rovan/machine/query/Machines.h>

#include <gtest/gtest.h>

namespace
{

using misc::vxstring;
using opCollection::vxRovanCoreOperation;
using opCollection::vxRovanOperationAxisCache;
using rovan::vxRovanMachDef;
using AxisValues = vxRovanOperationAxisCache::AxisValues;
using Indices = vxRovanOperationAxisCache::Indices;
using Names = vxRovanOperationAxisCache::Names;

/// A mill whose rotary table is mounted.
struct vxRovanOperationAxisCacheTest : testing::Test
{
    vxRovanOperationAxisCacheTest()
    {
        // B and the adapter hang on Y, which hangs on X, while W stands apart. C belongs to the
        // separate tree of the table and joins the others once the table is mounted.
        tests::AddObjects(machine, "slide:X ( slide:Y ( turn:B adapter:place ) ) slide:W");
        machine.AddMagazineTree(u"table");
        tests::AddObjects(machine, "turn:C", u"table");
        // A value other than 0 lets the jump test tell the machine's own position of W from a
        // default.
        vxRovanMachDef::GetObject<rovan::mkdAxis>(u"W", machine.GetNameMap())->SetValue(70);
    }

    /// @param values of its only move
    vxRovanCoreOperation& Append(const Names& names, const std::vector<float>& values, bool mountsTable = false)
    {
        // Callers keep this reference while they append more operations, so the list must not move
        // them in memory.
        vxRovanCoreOperation& operation = list.AppendOperation();
        opCollection::AxisNames::List shared;
        for (const vxstring& name : names)
            shared.push_back(misc::MakeAutoPointer<vxstring>(name));
        operation.axisNames = opCollection::AxisNames(shared);
        opCollection::vxRovanCoreMove move(vxEnrichedPostedMove(values.size()));
        for (std::size_t axis = 0; axis < values.size(); ++axis)
            move.SetAxisValue(axis, values[axis]);
        operation.moves.push_back(move);
        if (mountsTable)
            operation.mountings.emplace_back(u"place", u"table", false);
        return operation;
    }

    vxRovanMachDef machine{tests::Metric, false};
    opCollection::vxRovanOperationListImpl list;
    vxRovanOperationAxisCache cache;
};

TEST_F(vxRovanOperationAxisCacheTest, FindsAxesByName)
{
    const vxRovanCoreOperation& one = Append({u"Z", u"X", u"Y"}, {1, 2, 3});
    const vxRovanCoreOperation& other = Append({u"B", u"X", u"W"}, {1, 2, 3});
    EXPECT_EQ(cache.GetAxisColumnHeader(one), u"Z<EOC>X<EOC>Y<EOC>");
    // The indices come in ascending order and without duplicates, whatever the order of the
    // request: Z is column 0, Y is column 2 although asked for twice, and the unknown Q is left
    // out.
    EXPECT_EQ(cache.GetAxisIndices(one, {u"Y", u"Q", u"Z", u"Y"}), (Indices{0, 2}));
    EXPECT_EQ(cache.GetMissingAxisNames(one, other), (Names{u"B", u"W"}));
}

TEST_F(vxRovanOperationAxisCacheTest, FindsRotaryAxesAlsoOfWhatIsMounted)
{
    const vxRovanCoreOperation& plain = Append({u"X", u"B", u"C"}, {0, 0, 0});
    const vxRovanCoreOperation& withTable = Append({u"C", u"X", u"B"}, {0, 0, 0}, true);
    const vxRovanCoreOperation& withTableToo = Append({u"C", u"X"}, {0, 0}, true);
    const auto find = [&](const vxRovanCoreOperation& operation, const vxRovanCoreOperation& current)
    { return cache.GetRotaryAxisNames(operation, current, machine); };

    // The answer depends on both operations, and so on what is mounted at the moment.
    EXPECT_EQ(find(plain, plain), Names{u"B"});
    // C counts although the table is not mounted yet, because the operation brings the mounting
    // with it. The order is that of the operation's axes.
    EXPECT_EQ(find(withTable, plain), (Names{u"C", u"B"}));
    rovan::vxRovanMachDefHelper::MountSubDefinition(machine, u"place", u"table");
    EXPECT_EQ(find(withTable, withTable), (Names{u"C", u"B"}));
    EXPECT_EQ(find(withTableToo, withTable), Names{u"C"});
    EXPECT_EQ(find(plain, withTable), Names{u"B"});
    // The next query starts from the machine as it is now, with the table mounted, so C turns up
    // even for an operation that mounts nothing.
    cache.Clear();
    EXPECT_EQ(find(plain, plain), (Names{u"B", u"C"})) << "as if the table always stood there";
}

TEST_F(vxRovanOperationAxisCacheTest, BringsAxesAlongWhenTheSimulationJumps)
{
    const vxRovanCoreOperation& first = Append({u"X", u"Y"}, {1, 2});
    Append({u"X", u"W", u"Q"}, {3, 4, 5});
    const vxRovanCoreOperation& third = Append({u"X", u"B"}, {6, 7});
    list.Build();
    const auto jump = [&](const vxRovanCoreOperation& from, const vxRovanCoreOperation& to)
    { return cache.GetAxisStateForJump(from, to, list, machine); };

    EXPECT_EQ(jump(third, third), (AxisValues{{u"X", 6}, {u"B", 7}}));
    // Going forward, each axis takes its latest value on the way: Y from the first operation, W
    // from the one between, and X and B from the target, whose X of 6 replaces 1 and 3.
    EXPECT_EQ(jump(first, third), (AxisValues{{u"Y", 2}, {u"W", 4}, {u"X", 6}, {u"B", 7}}))
        << "Q is no axis of the machine";
    // Going back must not bring later values along: B is 0 and not the 7 of the third operation, W
    // is 70 and not the 4 of the second.
    EXPECT_EQ(jump(third, first), (AxisValues{{u"B", 0}, {u"W", 70}, {u"X", 1}, {u"Y", 2}}))
        << "back at the start, the other axes stand where the machine has them";
}

} // namespace
