/*
 * Checks the walks through a machine's trees: down to all or direct descendants, up to parents and
 * carriers, and sideways to siblings. The tests share the fixture's machine, in which the names
 * upper and T occur in both the main tree and the magazine, so that a walk in the wrong tree
 * shows. Results are compared as joined names, which checks their order too.
 */
#include <rovan/machine/query/walks.h>

#include <tests/rovan/machine/query/Machines.h>
#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

namespace
{

using namespace tests;
using namespace rovan::vxRovanMachDefHelper;
using rovan::mkdObjectType;

/// A table with two levels of transforms, and a head.
class Walks : public testing::Test
{
protected:
    Walks()
    {
        AddObjects(definition,
                   "slide:X ( transform:upper ( adapter:middle ( transform:lower ( workpiece:W ) ) part:P ) ) "
                   "turn:B ( spindle:S ( adapter:A ( tool:T ) ) )");
        AddObjects(definition, "transform:upper ( tool:T tool:U )", u"magazine");
    }

    // An empty tree name means the main tree.
    [[nodiscard]] auto Get(const misc::vxstring& name, const misc::vxstring& tree = {}) const
    {
        return definition.GetKinematicObject(name, tree);
    }

    rovan::vxRovanMachDef definition{Metric, true};
};

TEST_F(Walks, GoDownFromAnObject)
{
    const rovan::mkdKinematicTree& tree = definition.GetTree();
    // Each object comes before what it carries, and a branch is finished before the next begins.
    // The start, if there is one, isn't listed.
    EXPECT_EQ(Join(CollectMatchingNodes(tree, nullptr)), u"X upper middle lower W P B S A T");
    EXPECT_EQ(Join(CollectMatchingNodes(tree, Get(u"upper"))), u"middle lower W P");
    EXPECT_EQ(Join(CollectMatchingNodes(tree, Get(u"W"))), u"");
    // U is only in the magazine, so there is nothing below it in the main tree.
    EXPECT_EQ(Join(CollectMatchingNodes(tree, Get(u"U", u"magazine"))), u"");
    EXPECT_EQ(Join(CollectMatchingNodes(definition.GetTree(u"magazine"), Get(u"upper"))), u"T U"); // names decide
    EXPECT_EQ(Join(CollectMatchingChildren(tree, nullptr)), u"X B");
    EXPECT_EQ(Join(CollectMatchingChildren(tree, Get(u"upper"))), u"middle P");
    EXPECT_EQ(Join(CollectChildrenOfKind(definition, Get(u"upper"), mkdObjectType::PolygonalGeometry)), u"P");
    EXPECT_EQ(Join(CollectChildrenOfKind(definition, nullptr, mkdObjectType::RotationalAxis)), u"B");
}

TEST_F(Walks, LeaveOutBranchesThatHoldSomething)
{
    const auto collect = [&](const char* machine)
    {
        rovan::vxRovanMachDef other(Metric, false);
        AddObjects(other, machine);
        return Join(
            CollectMatchingNodesFiltered(other.GetTree(), nullptr, mkdObjectType::Fixture, mkdObjectType::HeldTool));
    };
    // F holds a tool somewhere below, so its whole branch goes, M and T included. U is a tool as
    // well but stays, as no fixture carries it.
    EXPECT_EQ(collect("fixture:F ( transform:M ( tool:T ) ) fixture:G ( part:P ) tool:U"), u"G P U");
    // What an inner branch keeps to itself doesn't block the outer one.
    EXPECT_EQ(collect("fixture:F ( fixture:G ( tool:T ) part:P )"), u"F P");
}

TEST_F(Walks, GoUpFromAnObject)
{
    EXPECT_EQ(NameOf(GetParent(definition, u"upper")), u"X");
    EXPECT_EQ(NameOf(GetParent(definition, u"U", u"magazine")), u"upper");
    // A top-level object and an unknown one both give null; only an unknown tree raises an error.
    EXPECT_EQ(NameOf(GetParent(definition, u"X")), u"");
    EXPECT_EQ(NameOf(GetParent(definition, u"other")), u"");
    EXPECT_THAT([&] { (void)GetParent(definition, u"X", u"other"); }, Raises(176));

    // The nearest carrier comes first, and the object itself is left out.
    EXPECT_EQ(Join(GetAncestors(definition.GetNameMap(), u"W")), u"lower middle upper X");
    EXPECT_EQ(Join(GetAncestors(definition.GetNameMap(), u"X")), u"");
    EXPECT_EQ(Join(GetAncestors(definition.GetNameMap(), u"other")), u"");

    EXPECT_EQ(Join(GetSiblings(definition, u"middle")), u"P");
    // Objects at the top level are siblings of each other although they have no parent.
    EXPECT_EQ(Join(GetSiblings(definition, u"X")), u"B");
    EXPECT_EQ(Join(GetSiblings(definition, u"T", u"magazine")), u"U");
}

TEST_F(Walks, FindWhatCarriesAnObject)
{
    EXPECT_EQ(NameOf(GetTranslationalAxisAbove(definition, u"W")), u"X");
    EXPECT_EQ(NameOf(GetRotationalAxisAbove(definition, u"W")), u"");
    // The walk passes S on its way to B: a spindle isn't taken for a rotational axis.
    EXPECT_EQ(NameOf(GetRotationalAxisAbove(definition, u"T")), u"B");
    EXPECT_EQ(NameOf(GetRotationalAxisAbove(definition, u"B")), u""); // only what is above it
    EXPECT_EQ(NameOf(GetRevolvingSetAbove(definition, u"T")), u"S");
    // An unknown name gives null here, whereas the search for an axis raises an error.
    EXPECT_EQ(NameOf(GetRevolvingSetAbove(definition, u"other")), u"");
    EXPECT_THAT([&] { (void)GetRotationalAxisAbove(definition, u"other"); }, Raises(10));

    // Both lower and upper lie between W and the axis X; the one closest to the axis wins. Asked
    // about upper itself, nothing is left in between.
    EXPECT_EQ(GetTopTransformBelowAxis(definition, u"W"), u"upper");
    EXPECT_EQ(GetTopTransformBelowAxis(definition, u"upper"), u"");
    // S is closest to the axis B but is skipped, so the adapter A below it is the answer.
    EXPECT_EQ(GetTopTransformBelowAxis(definition, u"T"), u"A"); // spindles don't count
}

TEST_F(Walks, ExpandNamesToBranches)
{
    // A is named before S and also lies below it, yet S, A and T come out once each, with S first.
    EXPECT_EQ(Join(ExpandNames(definition, {u"P", u"A", u"S", u"middle"})), u"P S A T");
    EXPECT_THAT([&] { (void)ExpandNames(definition, {u"other"}); }, Raises(10));
}

} // namespace
