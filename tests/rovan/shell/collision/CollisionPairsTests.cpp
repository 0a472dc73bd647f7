/*
 * Checks which pairs of objects the control looks at. One test draws random scenes and compares
 * the reported pairs with those of a plain model that loops over groups and clamp records. The
 * others build small machines by hand and change one thing after the start, such as a mounted
 * part, a stock handle or a parameter, and then check again. No axis moves in them, so a changed
 * answer comes from a changed choice of pairs.
 */
#include "CheckedMachine.h"

#include <rovan/machine/model/mkdHeldTool.h>
#include <rovan/machine/model/mkdInitialStock.h>
#include <rovan/machine/model/mkdMountAdapter.h>

#include <gmock/gmock.h>

#include <random>

/// Which pairs are checked, beside a model that goes by the rules one by one. All objects stand in the same place, so
/// each pair that is checked collides.
namespace
{

using namespace tests;
using misc::vxstring;
using rovan::mkdObjectType;
using Mode = vxRovanOperationDefines::TurningSpindleMode;
using Names = std::vector<vxstring>;
using Pairs = std::set<std::pair<vxstring, vxstring>>; ///< the smaller name first
using Random = std::mt19937;

// Gives a/b and b/a the same key, from whichever side a pair is listed or reported.
std::pair<vxstring, vxstring> Order(const vxstring& a, const vxstring& b)
{
    return a < b ? std::pair(a, b) : std::pair(b, a);
}

class CollectingHandler final : public vxRovanPluginNotificationHandler
{
public:
    void OnCollisionEvent(const vxRovCollisionEvent& event) override
    {
        // The set swallows repeats, so a pair that is reported twice looks the same as one
        // reported once.
        pairs.insert(Order(event.GetFirstObjectId(), event.GetSecondObjectId()));
    }

    Pairs pairs;
};

// Both the machine and the model are made from this, so they can only differ in how they apply the
// rules.
struct Scene
{
    std::map<vxstring, mkdObjectType> kinds;
    std::vector<std::pair<Names, Names>> groups;
    shell::ClampRecords records;
    std::map<vxstring, Mode> spindles; ///< by the name of the stock
};

template <class Values>
auto Pick(Random& random, const Values& values)
{
    // The values mustn't be empty, or the upper bound would be -1, below the lower one.
    return *std::next(std::begin(values),
                      std::uniform_int_distribution<std::ptrdiff_t>(0, std::ssize(values) - 1)(random));
}

Scene MakeScene(Random& random)
{
    // Fixture stands here twice and is drawn in 2 of 5 cases, the others in 1 of 5. One rule of
    // IsClamped needs a fixture as the holder.
    constexpr mkdObjectType Kinds[] = {mkdObjectType::PolygonalGeometry,
                                       mkdObjectType::Fixture,
                                       mkdObjectType::Fixture,
                                       mkdObjectType::WorkPiece,
                                       mkdObjectType::StockGeometry};
    Scene scene;
    Names names;
    for (const char16_t* const name : {u"a", u"b", u"c", u"d", u"e", u"f", u"g", u"h"})
    {
        scene.kinds[name] = Pick(random, Kinds);
        names.emplace_back(name);
    }
    const auto pickNames = [&]
    {
        // The first three of a shuffled list are three different names. Two sides are drawn apart
        // from each other and may share a name, which GetExpected passes over.
        std::ranges::shuffle(names, random);
        return Names(names.begin(), names.begin() + 3);
    };
    for (int i = 0; i < 4; ++i)
        scene.groups.emplace_back(pickNames(), pickNames());
    for (int i = 0; i < 2; ++i)
    {
        auto& group = scene.records.emplace_back();
        // An entry may come out as its own holder. That does no harm, as GetExpected never asks
        // about an object and itself.
        for (int j = 0; j < 3; ++j)
            group.push_back({Pick(random, names), pickNames()});
    }
    // Any name may turn out to be the stock of a record, and IsClamped looks its mode up with
    // at(), which throws if there is none.
    for (const vxstring& name : names)
        scene.spindles[name] =
            Pick(random, std::array{Mode::NotTurning, Mode::Turning, Mode::TurningClockwise, Mode::Undefined});
    return scene;
}

/// What a clamp makes meaningless.
bool IsClamped(const Scene& scene, const vxstring& a, const vxstring& b)
{
    const auto isKind = [&](const vxstring& name, mkdObjectType kind) { return scene.kinds.at(name) == kind; };
    for (const auto& group : scene.records)
    {
        // The first stock geometry among the entries is the stock of the whole group. Later ones
        // don't replace it, and a group without one clamps nothing.
        vxstring stock;
        for (const auto& entry : group)
            if (stock.empty() && isKind(entry.name, mkdObjectType::StockGeometry))
                stock = entry.name;
        if (stock.empty())
            continue;
        const Mode mode = scene.spindles.at(stock);
        const bool rotates = mode == Mode::Turning || mode == Mode::TurningClockwise;
        for (const auto& entry : group)
            for (const vxstring& holder : entry.holders)
            {
                // The order is left out of account, since a collision group may have the holder on
                // either side.
                if (Order(entry.name, holder) != Order(a, b))
                    continue;
                const bool isWorkpiece = isKind(entry.name, mkdObjectType::WorkPiece);
                // While the stock turns, it and the workpieces are let off against each of their
                // holders, whatever kind these are.
                if (rotates && (entry.name == stock || isWorkpiece))
                    return true;
                // This rule needs no turning, but a fixture as the holder. If stock a is held by
                // fixture b and by plain geometry c, only a/b is left out at a standstill, but a/b
                // and a/c when it turns.
                if (isKind(holder, mkdObjectType::Fixture) &&
                    (isWorkpiece || isKind(entry.name, mkdObjectType::StockGeometry)))
                    return true;
            }
    }
    return false;
}

Pairs GetExpected(const Scene& scene, bool isClamped)
{
    Pairs expected;
    // Sides {a, b, c} and {a, d, e} make 9 combinations; a/a falls away, so 8 pairs are left.
    for (const auto& [first, second] : scene.groups)
        for (const vxstring& a : first)
            for (const vxstring& b : second)
                if (a != b && !(isClamped && IsClamped(scene, a, b)))
                    expected.insert(Order(a, b));
    return expected;
}

void Build(CheckedMachine& machine, const Scene& scene)
{
    for (const auto& [name, kind] : scene.kinds)
        switch (kind)
        {
        case mkdObjectType::Fixture:
            machine.Add(NewPart<rovan::mkdFixture>(name, {}, {1, 1, 1}));
            break;
        case mkdObjectType::WorkPiece:
            machine.Add(NewPart<rovan::mkdWorkPiece>(name, {}, {1, 1, 1}));
            break;
        case mkdObjectType::StockGeometry:
            machine.Add(NewPart<rovan::mkdStockGeometry>(name, {}, {1, 1, 1}));
            break;
        // The only other kind that MakeScene draws is PolygonalGeometry.
        default:
            machine.Add(NewPart<rovan::mkdPolygonalGeometry>(name, {}, {1, 1, 1}));
        }
    for (const auto& [first, second] : scene.groups)
        machine.Separate(first, second);
}

TEST(CollisionPairs, AreThoseOfTheGroupsButForWhatHoldsAPart)
{
    // With a fixed seed, the same standard library draws the same scenes in each run, so a failure
    // can be repeated.
    Random random(1);
    std::size_t clampedCount = 0;
    CheckedMachine machine;
    for (int i = 0; i < 200; ++i)
    {
        const Scene scene = MakeScene(random);
        machine.Renew();
        Build(machine, scene);
        // The spindles belong to the operation, which Renew leaves alone, so those of the last
        // scene would still be there.
        machine.core.position.operation->stockSpindles.clear();
        for (const auto& [stock, mode] : scene.spindles)
        {
            auto& spindle = machine.core.position.operation->stockSpindles.emplace_back();
            spindle.SetId(stock);
            spindle.SetMode(mode);
        }
        machine.Start();

        CollectingHandler handler;
        machine.core.dispatcher.AddHandler(misc::Borrow<vxRovanPluginNotificationHandler>(&handler));
        const auto check = [&]
        {
            // Cleared first and returned as a copy, so each result holds the pairs of one check
            // alone.
            handler.pairs.clear();
            machine.Check();
            return handler.pairs;
        };
        EXPECT_EQ(check(), GetExpected(scene, false));
        // The records come after Start, so the control has to notice them at the next check
        // without taking the machine again.
        machine.core.programme->clampRecords[0] = std::make_shared<const shell::ClampRecords>(scene.records);
        EXPECT_EQ(check(), GetExpected(scene, true));
        // Clamping only takes pairs away, so the difference of the unsigned sizes can't wrap
        // around.
        clampedCount += GetExpected(scene, false).size() - GetExpected(scene, true).size();
        machine.core.programme->clampRecords.clear();
        EXPECT_EQ(check(), GetExpected(scene, false)) << "once it is released";
        // The handler ends with this round but the dispatcher doesn't, so it has to let go of it.
        // EXPECT_EQ doesn't leave the loop, so this line is reached after a mismatch too.
        machine.core.dispatcher.RemoveHandler(misc::Borrow<vxRovanPluginNotificationHandler>(&handler));
    }
    // If no scene had a clamped pair, the comparisons above would say nothing about clamps.
    EXPECT_GT(clampedCount, 0U);
}

/// Groups name the places at which operations mount parts.
TEST(CollisionPairs, IncludeWhatIsMounted)
{
    CheckedMachine machine;
    const auto table = machine.Add(misc::MakeAutoPointer<rovan::mkdMountAdapter>(u"table", Metric));
    const auto spindle = machine.Add(misc::MakeAutoPointer<rovan::mkdMountAdapter>(u"spindle", Metric));
    machine.Add(NewPart<rovan::mkdPolygonalGeometry>(u"door", {}, {1, 1, 1}));
    // The adapters are made without a mesh, so there is nothing to collide until something is
    // mounted on them.
    machine.Separate({u"table"}, {u"spindle", u"door"});
    machine.Start();
    EXPECT_EQ(machine.Check(), "");

    const auto mount = [&](const rovan::vxRovanMachDef::Object& object, const rovan::vxRovanMachDef::Object& carrier)
    {
        // The processor makes the object known to the control at once; the definition is what
        // TakeMachine reads further down.
        machine.Add(object, carrier);
        machine.core.processor.AddObject(object, carrier);
    };
    const auto pallet = NewTransform(u"pallet");
    mount(pallet, table);
    // No group names the vice. It counts because the table is above it, with the pallet in
    // between.
    mount(NewPart<rovan::mkdFixture>(u"vice", {}, {1, 1, 1}), pallet);
    EXPECT_EQ(machine.Check(), "collision vice/door");
    mount(NewPart<rovan::mkdPolygonalGeometry>(u"head", {}, {1, 1, 1}), spindle);
    // An object that is added later stands first in its new pair, hence head/vice.
    EXPECT_EQ(machine.Check(), "collision vice/door, collision head/vice");
    machine.control.TakeMachine(machine.definition);
    // Taken anew, the pairs follow the group: the table's side comes first, and the spindle before
    // the door.
    EXPECT_EQ(machine.Check(), "collision vice/head, collision vice/door");
    // Head and door are left, but they stand on the same side of the group, so no pair remains.
    machine.core.processor.RemoveChildren(u"table");
    EXPECT_EQ(machine.Check(), "");
}

// It needs to do nothing: that a stock has a handle at all is what changes the pairs.
struct StockHandle final : rovan::vxStockHandle
{
    void SetStockColor(const misc::vxColor& /*color*/, float /*transparency*/) override {}
};

/// Who names a place means all that is mounted there, also the stock as it was. Its material may be gone.
TEST(CollisionPairs, LeaveOutWhatAStockWasOnceItIsCut)
{
    CheckedMachine machine;
    const auto table = machine.Add(misc::MakeAutoPointer<rovan::mkdMountAdapter>(u"table", Metric));
    machine.Add(NewPart<rovan::mkdPolygonalGeometry>(u"head", {}, {1, 1, 1}));
    machine.Add(NewPart<rovan::mkdWorkPiece>(u"part", {}, {1, 1, 1}), table);
    const auto stock = machine.Add(NewPart<rovan::mkdStockGeometry>(u"stock", {}, {1, 1, 1}), table);
    machine.Add(NewPart<rovan::mkdInitialStock>(u"before", {}, {1, 1, 1}), table);
    machine.Separate({u"head"}, {u"table"});
    machine.Start();
    const std::string all = "collision head/part, collision head/stock, collision head/before";
    EXPECT_EQ(machine.Check(), all);

    StockHandle cutter;
    stock->SetStockHandle(&cutter);
    // The head is checked against the stock itself, so both the part and the stock as it was are
    // left out.
    EXPECT_EQ(machine.Check(), "collision head/stock");
    stock->SetStockHandle(nullptr);
    EXPECT_EQ(machine.Check(), all);
}

TEST(CollisionPairs, LeaveAPartToItsStockWhereThatIsChecked)
{
    CheckedMachine machine;
    machine.Add(misc::MakeAutoPointer<rovan::mkdHeldTool>(u"tool",
                                                          misc::MakeAutoPointer<cadcam::vxEndMill>(),
                                                          0.1,
                                                          vxstring(),
                                                          rovan::mkdHeldTool::Appearances(),
                                                          Metric,
                                                          true));
    for (const char16_t* const name : {u"head", u"door"})
        machine.Add(NewPart<rovan::mkdPolygonalGeometry>(name, {}, {1, 1, 1}));
    machine.Add(NewPart<rovan::mkdWorkPiece>(u"part", {}, {1, 1, 1}));
    const auto stock = machine.Add(NewPart<rovan::mkdStockGeometry>(u"stock", {}, {1, 1, 1}));
    // The tool and the head are set against the part alone, the door against the stock as well.
    // The result with a handle hangs on this difference.
    machine.Separate({u"tool", u"head", u"door"}, {u"part"});
    machine.Separate({u"door"}, {u"stock"});
    machine.Start();
    const std::string all = "collision tool/part, collision head/part, collision door/part, collision door/stock";
    EXPECT_EQ(machine.Check(), all);

    StockHandle cutter;
    stock->SetStockHandle(&cutter);
    // The door meets the stock, so door/part is dropped, while the head has no pair with the stock
    // and keeps the part. The tool's pair goes too, although no group sets it against the stock.
    EXPECT_EQ(machine.Check(), "collision head/part, collision door/stock");
    auto parameters = machine.control.GetCollisionDetectionParameters();
    parameters.EnableCCWithWorkpieceWhenVerifierEnabled(true);
    machine.control.SetCollisionDetectionParameters(parameters);
    EXPECT_EQ(machine.Check(), all);
    // Switched off before the handle goes, so that only the missing handle can bring the pairs
    // back.
    parameters.EnableCCWithWorkpieceWhenVerifierEnabled(false);
    machine.control.SetCollisionDetectionParameters(parameters);
    stock->SetStockHandle(nullptr);
    EXPECT_EQ(machine.Check(), all);
}

TEST(CollisionPairs, AreToldWhenTheyCantBeChecked)
{
    CheckedMachine machine;
    machine.Add(NewPart<rovan::mkdFixture>(u"a", {}, {1, 1, 1}));
    machine.Add(NewPart<rovan::mkdFixture>(u"b", {}, {1, 1, 1}));
    // No object is called ghost. Its pair is logged and passed over, and b, which comes after it,
    // is still checked.
    machine.Separate({u"a"}, {u"ghost", u"b"});
    // Emptied first, because ElementsAre below wants exactly one line, that of Start.
    static_cast<void>(machine.GetLog().TakeLines());
    machine.Start();
    EXPECT_THAT(
        machine.GetLog().TakeLines(),
        testing::ElementsAre(testing::HasSubstr("Exception while creating collision checking object: a + ghost")));
    EXPECT_EQ(machine.Check(), "collision a/b");
}

} // namespace
