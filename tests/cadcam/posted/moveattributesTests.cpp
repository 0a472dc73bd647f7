/*
 * Checks how the attributes of posted moves are compared and how they are found in the list of a
 * move. The helpers wrap attributes of different kinds in pointers to the common base, so that one
 * table can compare them through the base's operator and one list can hold them all. The two
 * retrievers differ when a list has several arcs: one hands out the first arc itself, the other a
 * separate object with the values of the last.
 */
#include <cadcam/posted/vxAdditionalInfoAttribute.h>
#include <cadcam/posted/vxArcAttributeRetriever.h>
#include <cadcam/posted/vxChuckJawsStateChangeAttribute.h>
#include <cadcam/posted/vxConcreteExtendedMoveAttributeRetriever.h>
#include <cadcam/posted/vxCustomerMoveAttribute.h>
#include <cadcam/posted/vxKeepPartsAttribute.h>
#include <cadcam/posted/vxShortestPathRotationAttribute.h>
#include <cadcam/posted/vxThreadAttribute.h>

#include <tests/support/Exceptions.h>

#include <limits>

namespace
{

using misc::MakeAutoPointer;
using misc::vxstring;
using Attribute = misc::vxAutoPointer<vxExtendedMoveAttribute>;
using Jaws = vxChuckJawsStateChangeAttribute;
using KeptParts = vxKeepPartsAttribute;

// Puts a copy of the attribute on the heap and returns it as a pointer to the base, which lets
// different kinds share one table or list.
template <class Kind>
Attribute Make(const Kind& attribute)
{
    return MakeAutoPointer<Kind>(attribute);
}

// The change is applied last and so overrides the common values. A case built this way differs
// from the plain arc in just the one property that it sets.
Attribute MakeArc(const auto& change)
{
    vxArcAttribute arc;
    arc.SetCenter({1, 2, 3});
    arc.SetAxis({0, 0, 1});
    arc.SetTotalTime(4);
    change(arc);
    return Make(arc);
}

Attribute MakeThread(double first, double second)
{
    vxThreadAttribute thread;
    thread.SetFirstValue(first);
    thread.SetSecondValue(second);
    return Make(thread);
}

// Each inner list is added as a group of its own; comparison keeps the groups apart, so {a}, {b,
// c} isn't equal to {a, b}, {c}.
Attribute MakeInfo(const std::vector<std::vector<vxstring>>& information)
{
    vxAdditionalInfoAttribute info;
    for (const auto& texts : information)
        info.AddInformation(texts);
    return Make(info);
}

TEST(MoveAttributes, AreComparedByWhatTheirKindSays)
{
    constexpr double NotANumber = std::numeric_limits<double>::quiet_NaN();
    const Attribute arc = MakeArc([](vxArcAttribute&) {});
    const Attribute thread = MakeThread(1, 2);
    const Attribute jaws = Make(Jaws({u"J1", u"J2"}, Jaws::Clamp));
    // The number sets both the position of the part and a corner of its box, so parts(1) and
    // parts(2) differ in both.
    const auto parts = [](float x, bool isPersistent = false, const vxstring& stock = u"S")
    { return Make(KeptParts({{x, 0, 0}}, {{{0, 0, 0}, {1, 1, x}}}, stock, isPersistent)); };
    Jaws clampingStock({u"J1", u"J2"}, Jaws::Clamp);
    clampingStock.SetClampTargetId(u"Stock");

    // Some differences don't count: axis names, the reversed flag of an arc and the offset of the
    // jaws. Arc centres are compared with a tolerance, as 1.0000005 passes for 1 and 1.00001
    // doesn't. Thread values have none that would cover 1e-7, and a value that is no number makes
    // a thread unequal even to one built the same way.
    const struct
    {
        const char* name;
        Attribute left;
        Attribute right;
        bool areEqual;
    } cases[] = {
        {"other kinds", arc, thread, false},
        {"axis names", Make(vxShortestPathRotationAttribute({u"A"})), Make(vxShortestPathRotationAttribute()), true},
        {"customer", Make(vxCustomerMoveAttribute()), Make(vxCustomerMoveAttribute()), true},
        {"centre within tolerance", arc, MakeArc([](auto& other) { other.SetCenter({1.0000005F, 2, 3}); }), true},
        {"centre", arc, MakeArc([](auto& other) { other.SetCenter({1.00001F, 2, 3}); }), false},
        {"axis", arc, MakeArc([](auto& other) { other.SetAxis({0, 0, -1}); }), false},
        {"sub-move", arc, MakeArc([](auto& other) { other.SetSubMove(true); }), false},
        {"total time", arc, MakeArc([](auto& other) { other.SetTotalTime(5); }), false},
        {"reversed", arc, MakeArc([](auto& other) { other.SetReversed(true); }), true},
        {"host's value", arc, MakeArc([](auto& other) { other.SetHostValue(1); }), false},
        {"thread", thread, MakeThread(1, 2), true},
        {"thread's first value", thread, MakeThread(1.0000001, 2), false},
        {"thread's second value", thread, MakeThread(1, 3), false},
        {"no number", MakeThread(NotANumber, 2), MakeThread(NotANumber, 2), false},
        {"offset", Make(Jaws(u"R", Jaws::Unclamp, 1)), Make(Jaws(u"R", Jaws::Unclamp, 2)), true},
        {"revolving set", Make(Jaws(u"R", Jaws::Unclamp, 1)), Make(Jaws(u"Q", Jaws::Unclamp, 1)), false},
        {"clamp state", jaws, Make(Jaws({u"J1", u"J2"}, Jaws::Unclamp)), false},
        {"order of jaws", jaws, Make(Jaws({u"J2", u"J1"}, Jaws::Clamp)), false},
        {"clamp target", jaws, Make(clampingStock), false},
        {"information", MakeInfo({{u"a"}, {u"b", u"c"}}), MakeInfo({{u"a"}, {u"b", u"c"}}), true},
        {"groups of information", MakeInfo({{u"a"}, {u"b", u"c"}}), MakeInfo({{u"a", u"b"}, {u"c"}}), false},
        {"parts", parts(1), parts(1), true},
        {"places of parts", parts(1), parts(2), false},
        {"persistent parts", parts(1), parts(1, true), false},
        {"stock", parts(1), parts(1, false, u"T"), false},
    };
    // Comparing both ways round shows that the result doesn't depend on which side's operator is
    // called.
    for (const auto& [name, left, right, areEqual] : cases)
    {
        EXPECT_EQ(*left == *right, areEqual) << name;
        EXPECT_EQ(*right == *left, areEqual) << name;
    }
}

TEST(MoveAttributes, LeaveOutEmptyAxisNames)
{
    EXPECT_EQ(vxShortestPathRotationAttribute({u"A", u"", u"C"}).GetAxisNames(), (std::vector<vxstring>{u"A", u"C"}));
}

TEST(MoveAttributes, AreFoundByKind)
{
    const Attribute first = MakeArc([](vxArcAttribute&) {});
    const Attribute second = MakeArc([](vxArcAttribute& arc) { arc.SetTotalTime(9); });
    const auto keep = [](const char16_t* stock) { return Make(KeptParts({}, {}, stock, false)); };
    // Two arcs and two attributes for kept parts, with others between them, show which one is
    // picked when a kind occurs more than once.
    const opCollection::MoveAttributes attributes = {
        keep(u"S1"), Make(vxCustomerMoveAttribute()), first, second, keep(u"S2"), MakeThread(1, 2)};

    // Comparing the pointers shows that this is the first arc of the list itself and not an equal
    // one.
    EXPECT_EQ(vxArcAttributeRetriever(attributes).GetArcAttribute().Get(), first.Get());
    EXPECT_TRUE(vxArcAttributeRetriever({MakeThread(1, 2)}).GetArcAttribute().IsNull());

    const vxConcreteExtendedMoveAttributeRetriever found(attributes);
    // Here the last arc wins: its total time is 9, while the first has 4.
    EXPECT_EQ(found.GetArcAttribute()->GetTotalTime(), 9);
    EXPECT_NE(found.GetArcAttribute().Get(), second.Get()) << "who changes it would change the move";
    EXPECT_EQ(found.GetThreadAttribute()->GetSecondValue(), 2);
    EXPECT_TRUE(found.GetChuckJawsStateChangeAttribute().IsNull());
    EXPECT_TRUE(found.GetShortestPathRotationAttribute().IsNull());
    EXPECT_TRUE(found.GetAdditionalInfoAttribute().IsNull());
    // Kept parts are the exception: all of them are collected, in the order of the list, instead
    // of one replacing another.
    std::vector<vxstring> stocks;
    for (const auto& parts : found.GetKeepPartsAttributes())
        stocks.push_back(parts->GetStockId());
    EXPECT_EQ(stocks, (std::vector<vxstring>{u"S1", u"S2"}));

    // An empty pointer is refused as soon as a retriever is constructed, whether it comes alone or
    // in a list.
    const auto raisesNullAccess = tests::Raises(0, u"Accessing VX_NULL pointer");
    EXPECT_THAT([] { vxConcreteExtendedMoveAttributeRetriever{Attribute()}; }, raisesNullAccess);
    EXPECT_THAT([] { vxArcAttributeRetriever{{Attribute()}}; }, raisesNullAccess);
}

} // namespace
