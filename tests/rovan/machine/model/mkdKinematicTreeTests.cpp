/*
 * Drives mkdKinematicTree through small machines and checks where objects stand afterwards and
 * what the tree remembers of their motion. A value or current matrix set on an object moves what
 * hangs below it and leaves its own transform alone. A tree built with true places its objects as
 * values change, and keeps for each moved one the transform from before, until ForgetChanges. A
 * Posing holds the placing back until it ends. The random test compares the tree with a recursion
 * that multiplies motion matrices along the parents.
 */
#include <tests/rovan/machine/model/Objects.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

#include <map>
#include <random>

namespace
{

using namespace tests;
using rovan::mkdKinematicTree;
using Object = mkdKinematicTree::Object;

Matrix Shift(float x)
{
    return Matrix::CreateTranslation({x, 0, 0});
}

float GetX(const rovan::mkdKinematicObject& object)
{
    return object.GetTransform().GetTranslation().x;
}

/// From where objects have moved, by their names.
std::map<misc::vxstring, float> GetChanges(mkdKinematicTree& tree)
{
    std::map<misc::vxstring, float> changes;
    // emplace fails on a name that is there already, so an object reported twice fails the test.
    tree.ForEachChange([&](const Object& object, const Matrix& before)
                       { EXPECT_TRUE(changes.emplace(object->GetName(), before.GetTranslation().x).second); });
    return changes;
}
using Changes = std::map<misc::vxstring, float>;

/// base carries arm and table, arm carries tool.
struct SmallMachine
{
    misc::vxAutoPointer<rovan::mkdCoordinateTransform> base = NewTransform(u"base");
    misc::vxAutoPointer<rovan::mkdTranslationalAxis> arm = NewLinearAxis(u"arm");
    misc::vxAutoPointer<rovan::mkdCoordinateTransform> tool = NewTransform(u"tool");
    misc::vxAutoPointer<rovan::mkdCoordinateTransform> table = NewTransform(u"table");
    mkdKinematicTree tree{true};
    // Members initialise in this order, so the tree and the objects exist before the first
    // AddObject, and each parent's position before its children need it. It also makes arm the
    // first child of base and table the second, as the clone test expects.
    mkdKinematicTree::Position basePosition = tree.AddObject(base);
    mkdKinematicTree::Position armPosition = tree.AddObject(arm, basePosition);
    mkdKinematicTree::Position tablePosition = tree.AddObject(table, basePosition);
    mkdKinematicTree::Position toolPosition = tree.AddObject(tool, armPosition);
};

TEST(mkdKinematicTree, MovesWhatStandsBelow)
{
    SmallMachine machine;
    machine.arm->SetValue(5);
    EXPECT_EQ(GetX(*machine.tool), 5);
    EXPECT_EQ(GetX(*machine.table), 0);

    machine.base->SetCurrentMatrix(Shift(100));
    EXPECT_EQ(GetX(*machine.base), 0);
    EXPECT_EQ(GetX(*machine.tool), 105);
    EXPECT_EQ(GetX(*machine.table), 100);

    // The current matrix set above still counts, so a new initial matrix does not move the table.
    machine.base->SetInitialMatrix(Shift(7));
    EXPECT_EQ(GetX(*machine.table), 100);
}

TEST(mkdKinematicTree, RemembersFromWhereObjectsMoved)
{
    SmallMachine machine;
    for (const float value : {1.0f, 2.0f, 3.0f})
        machine.arm->SetValue(value);
    // Three moves leave one entry, with the place before the first of them: 0 and not 2. The arm
    // is missing because its own value does not move it.
    EXPECT_EQ(GetChanges(machine.tree), (Changes{{u"tool", 0}}));

    machine.tree.ForgetChanges();
    EXPECT_EQ(GetChanges(machine.tree), Changes());
    machine.base->SetCurrentMatrix(Shift(10));
    // The tool stood at 3, from the arm's last value, when the changes were forgotten.
    EXPECT_EQ(GetChanges(machine.tree), (Changes{{u"arm", 0}, {u"table", 0}, {u"tool", 3}}));

    machine.tree.AddObject(NewTransform(u"new"), machine.basePosition); // keeps what is known of the others
    machine.tree.RemoveObject(machine.toolPosition);
    EXPECT_EQ(GetChanges(machine.tree), (Changes{{u"arm", 0}, {u"table", 0}}));

    machine.tree.ForgetChanges();
    machine.tree.SetTrackChanges(false);
    machine.base->SetCurrentMatrix(Shift(20));
    EXPECT_EQ(GetChanges(machine.tree), Changes());
}

TEST(mkdKinematicTree, TakesJumpsForNoMotion)
{
    SmallMachine machine;
    machine.arm->SetValue(1);
    machine.tree.SetRebaseChanges(true);
    machine.base->SetCurrentMatrix(Shift(10));
    machine.tree.SetRebaseChanges(false);
    // The place after the jump becomes the start: 11 for the tool is 10 from base and 1 from arm,
    // and its earlier motion from 0 to 1 is gone.
    EXPECT_EQ(GetChanges(machine.tree), (Changes{{u"arm", 10}, {u"table", 10}, {u"tool", 11}}));
    machine.arm->SetValue(2);
    EXPECT_EQ(GetChanges(machine.tree)[u"tool"], 11);
}

TEST(mkdKinematicTree, LetsGoOfItsObjects)
{
    const auto arm = NewLinearAxis(u"arm");
    const auto tool = NewTransform(u"tool");
    {
        // The tree ends with this block while arm and tool live on, so its destructor has to cut
        // the link between them.
        mkdKinematicTree tree(true);
        tree.AddObject(tool, tree.AddObject(arm));
    }
    arm->SetValue(5); // nobody is there to listen
    EXPECT_EQ(GetX(*tool), 0);

    SmallMachine machine;
    machine.tree.RemoveObject(machine.armPosition);
    machine.arm->SetValue(5);
    EXPECT_EQ(GetX(*machine.tool), 0);
    machine.tree.Clear();
    EXPECT_EQ(machine.tree.GetRoot().GetChildren().size(), 0);
    machine.base->SetCurrentMatrix(Shift(10));
    EXPECT_EQ(GetX(*machine.table), 0);
}

TEST(mkdKinematicTree, LeavesSharedObjectsToTheTreeThatListenedLast)
{
    SmallMachine machine;
    // Built with false, this tree holds the same objects without taking them over: neither filling
    // nor clearing it keeps machine.tree from moving the tool.
    mkdKinematicTree definition(false);
    definition.AddObject(machine.tool, definition.AddObject(machine.arm));
    machine.arm->SetValue(5);
    EXPECT_EQ(GetX(*machine.tool), 5);
    definition.Clear();
    machine.arm->SetValue(6);
    EXPECT_EQ(GetX(*machine.tool), 6);

    {
        // A listening tree takes the tool over, so the arm's 7 does not reach it.
        mkdKinematicTree other(true);
        other.AddObject(machine.tool);
        machine.arm->SetValue(7);
        EXPECT_EQ(GetX(*machine.tool), 6);
    }
    machine.base->SetCurrentMatrix(Shift(10));
    EXPECT_EQ(GetX(*machine.arm), 10);
}

TEST(mkdKinematicTree, ClonesWithObjectsOfItsOwn)
{
    SmallMachine machine;
    machine.base->SetCurrentMatrix(Shift(10));
    // The clone starts without changes, although its source has some, but keeps the places: 10
    // from base and 5 from its own arm give 15.
    const auto clone = machine.tree.Clone(false);
    EXPECT_EQ(GetChanges(*clone), Changes());

    const auto& base = *clone->GetRoot().GetChildren().front();
    ASSERT_EQ(base.GetChildren().size(), 2);
    const auto& arm = *base.GetChildren().front();
    EXPECT_EQ(base.GetChildren().back()->GetValue()->GetName(), u"table");
    EXPECT_EQ(arm.GetChildren().front()->GetValue()->GetName(), u"tool");
    dynamic_cast<rovan::mkdAxis&>(*arm.GetValue()).SetValue(5);
    EXPECT_EQ(GetX(*arm.GetChildren().front()->GetValue()), 15);
    EXPECT_EQ(GetX(*machine.tool), 10);
}

TEST(mkdKinematicTree, RefusesNoObject)
{
    mkdKinematicTree tree(true);
    EXPECT_THAT([&] { tree.AddObject({}); }, Raises(0, u"Accessing VX_NULL pointer"));
    EXPECT_EQ(tree.GetRoot().GetChildren().size(), 0);
}

/// A tree grown and moved at random, beside a plain calculation that asks each object's parents.
class RandomMachine
{
public:
    explicit RandomMachine(unsigned seed) : m_random(seed) {}

    void Grow()
    {
        // 0 picks the root and n the axis with index n - 1. An axis can hang only on one made
        // before it, so there are no cycles.
        const auto parent = m_random() % (m_axes.size() + 1);
        m_parents.push_back(parent);
        // The last component is at least 1, so the direction cannot have zero length.
        const Point direction = {Pick(), Pick(), Pick() + 2};
        if (m_random() % 2 == 0)
            m_axes.push_back(NewRotaryAxis(u"axis", direction, {Pick(), Pick(), Pick()}));
        else
            m_axes.push_back(NewLinearAxis(u"axis", direction));
        m_positions.push_back(tree.AddObject(m_axes.back(), m_positions[parent]));
    }

    void Move() { m_axes[m_random() % m_axes.size()]->SetValue(100 * Pick()); }

    void PlaceTopLevel()
    {
        for (std::size_t i = 0; i < m_axes.size(); ++i)
            if (m_parents[i] == 0)
                m_axes[i]->SetTransform(Shift(Pick()));
    }

    void ExpectAllInPlace() const
    {
        for (std::size_t i = 0; i < m_axes.size(); ++i)
        {
            const Matrix& place = m_axes[i]->GetTransform();
            // An axis on the root has no parent to calculate from and is compared with itself.
            EXPECT_EQ(place, m_parents[i] == 0 ? place : GetPlaceBelow(m_parents[i])) << "axis " << i;
        }
    }

    mkdKinematicTree tree{true};

private:
    float Pick() { return std::uniform_real_distribution<float>(-1, 1)(m_random); }

    // The place an axis gives to its children. For number 3 with parent 1, which is on the root,
    // this is the transform of axis 0, times its motion, times the motion of axis 2. The recursion
    // ends because a parent's number is smaller than that of its child.
    [[nodiscard]] Matrix GetPlaceBelow(std::size_t number) const
    {
        const rovan::mkdAxis& axis = *m_axes[number - 1];
        const std::size_t parent = m_parents[number - 1];
        return Matrix::MultiplyAffine(parent == 0 ? axis.GetTransform() : GetPlaceBelow(parent),
                                      axis.ComputeMotionMatrix(static_cast<float>(axis.GetValue())));
    }

    std::mt19937 m_random;
    std::vector<misc::vxAutoPointer<rovan::mkdAxis>> m_axes;
    std::vector<std::size_t> m_parents; ///< 0 for the root, else one more than the index of the axis
    std::vector<mkdKinematicTree::Position> m_positions = {{}};
};

TEST(mkdKinematicTree, PlacesEveryObjectWhereItsParentsSay)
{
    // The seed fixes what the generator yields and the trace names it, so a failing machine can be
    // grown again.
    for (unsigned seed = 0; seed < 50; ++seed)
    {
        SCOPED_TRACE(seed);
        RandomMachine machine(seed);
        for (int round = 0; round < 10; ++round)
        {
            for (int i = 0; i < 4; ++i)
                machine.Grow();
            machine.PlaceTopLevel();
            machine.ExpectAllInPlace();
            for (int i = 0; i < 5; ++i)
                machine.Move();
            machine.ExpectAllInPlace();
            {
                // The block ends the posing before the check, as places are out of date until
                // then.
                const mkdKinematicTree::Posing posing(machine.tree);
                for (int i = 0; i < 5; ++i)
                    machine.Move();
            }
            machine.ExpectAllInPlace();
        }
    }
}

TEST(mkdKinematicTree, MovesOnceForManyValues)
{
    SmallMachine machine;
    {
        const mkdKinematicTree::Posing posing(machine.tree);
        machine.base->SetCurrentMatrix(Shift(10));
        machine.arm->SetCurrentMatrix(Shift(7));
        machine.arm->SetValue(5); // of both, the last one counts
        EXPECT_EQ(GetX(*machine.tool), 0);
        machine.tree.AddObject(NewTransform(u"new"), machine.armPosition);
    }
    EXPECT_EQ(GetX(*machine.tool), 15);
    EXPECT_EQ(GetChanges(machine.tree), (Changes{{u"arm", 0}, {u"new", 0}, {u"table", 0}, {u"tool", 0}}));
}

TEST(mkdKinematicTree, LetsObjectsLeaveAmidAPosing)
{
    SmallMachine machine;
    {
        const mkdKinematicTree::Posing posing(machine.tree);
        machine.base->SetCurrentMatrix(Shift(10));
        machine.arm->SetValue(5);
        // What was set before the removal still counts for those who leave: 10 for the arm, and 10
        // + 5 = 15 below it.
        machine.tree.RemoveObject(machine.armPosition);
    }
    EXPECT_EQ(GetX(*machine.arm), 10);
    EXPECT_EQ(machine.arm->GetChildTransform(), Shift(15));
    EXPECT_EQ(GetX(*machine.tool), 15);

    // Arm and tool are gone with their entries, so the table's is the last one, and leaving has to
    // drop it.
    machine.tree.RemoveObject(machine.tablePosition);
    machine.tree.AddObject(machine.table, machine.basePosition);
    EXPECT_EQ(GetChanges(machine.tree), Changes()); // coming back is no motion
}

TEST(mkdKinematicTree, TakesEachValueOfAPosingAsItWasMeant)
{
    SmallMachine machine;
    {
        const mkdKinematicTree::Posing posing(machine.tree);
        // Rebasing and tracking count as they are when a value is set, not when the posing ends.
        // The base's jump makes 10 the start, and the arm's 5 is a motion from there: the tool
        // arrives at 15 with 10 remembered, though tracking is off by then.
        machine.tree.SetRebaseChanges(true);
        machine.base->SetCurrentMatrix(Shift(10));
        machine.tree.SetRebaseChanges(false);
        machine.arm->SetValue(5);
        machine.tree.SetTrackChanges(false);
    }
    EXPECT_EQ(GetX(*machine.tool), 15);
    EXPECT_EQ(GetChanges(machine.tree), (Changes{{u"arm", 10}, {u"table", 10}, {u"tool", 10}}));
}

} // namespace
