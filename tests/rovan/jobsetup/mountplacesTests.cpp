/*
 * Checks what FindStockPlaces and FindToolPlaces find in a machine's object tree. Each case is a
 * one-line description that AddObjects turns into a definition, with the children of an object in
 * brackets behind it. The places found are written into a single text in the order in which they
 * come back, so the order counts as much as the names do.
 */
#include <rovan/jobsetup/mountplaces.h>

#include <tests/rovan/machine/query/Machines.h>

#include <gtest/gtest.h>

namespace
{

using namespace tests;
using rovan::vxRovanMachDef;

// A stock without a workpiece shows as "-", which keeps a fixture behind it from being read as the
// workpiece: "bed: S - F".
misc::vxstring Name(const misc::vxAutoPointer<rovan::mkdPolygonalGeometry>& part)
{
    return part ? part->GetName() : misc::vxstring(u"-");
}

TEST(StockPlaces, HaveTheNearestWorkpiece)
{
    // Stocks and workpieces on the same holder pair up in order, and a surplus stock gets none: S1
    // takes W, S2 shows "-". Fixtures on the holder come first, so F hides the outer G. Without
    // one there, those further out count, as F beside the bed does. A fixture that stands with a
    // stock of its own, as F with S2 on A, isn't given to the stock S further in.
    const struct
    {
        const char* machine;
        const char* places; ///< station: stock, workpiece, what holds them
    } cases[] = {
        {"slide:X ( workpiece:W stock:S )", "X: S W"},
        {"transform:bed ( workpiece:W stock:S )", "bed: S W"},
        {"turn:C1 ( workpiece:W1 stock:S1 ) turn:C2 ( stock:S2 )", "C1: S1 W1, C2: S2 -"},
        {"slide:X ( stock:S1 stock:S2 workpiece:W1 workpiece:W2 )", "X: S1 W1, X: S2 W2"},
        {"slide:X ( stock:S1 stock:S2 workpiece:W )", "X: S1 W, X: S2 -"},
        {"slide:X ( stock:S1 transform:P ( workpiece:W stock:S2 ) )", "X: S1 -, P: S2 W"},
        {"slide:X ( workpiece:W )", ""},
        {"slide:X ( fixture:F workpiece:W stock:S ) fixture:G", "X: S W F"},
        {"transform:bed ( stock:S ) fixture:F slide:Z ( fixture:G )", "bed: S - F"},
        {"turn:C ( slide:jaw ( fixture:F ) stock:S )", "C: S - F"},
        {"slide:X ( stock:S turn:A ( fixture:F stock:S2 ) )", "X: S -, A: S2 - F"},
        {"slide:X ( transform:P ( fixture:F stock:S ) transform:Q ( fixture:G stock:T ) )", "P: S - F, Q: T - G"},
        {"slide:X ( fixture:F transform:P ( stock:S ) transform:Q ( stock:T ) )", "P: S - F, Q: T - F"},
    };
    for (const auto& [machine, places] : cases)
    {
        vxRovanMachDef definition(Metric, false);
        AddObjects(definition, machine);
        misc::vxstring found;
        for (const rovan::StockPlace& place : FindStockPlaces(definition))
        {
            found += (found.empty() ? u"" : u", ") + place.station + u": " + Name(place.stock) + u" " +
                     Name(place.workpiece);
            for (const auto& fixture : place.fixtures)
                found += u" " + fixture->GetName();
        }
        EXPECT_EQ(found.ToAscii(), places) << machine;
    }
}

TEST(ToolPlaces, AreNamedAfterWhatHoldsThem)
{
    // With "Turret" in the name, the station takes up to eight characters from there on, then
    // "_index_" and the digits at the end: UpperTurret_Pos12 gives "Turret_P" and 12. Without
    // digits the last letter serves, as in "Turret_index_t". Holders match tools by whole names:
    // T12_block isn't T1's although it starts with T1, while T1T2_holder serves both.
    const struct
    {
        // Empty except in the cases that have fixtures among their objects.
        const char* machineName;
        const char* machine;
        const char* places; ///< station: holder, what stands between them
    } cases[] = {
        {"", "slide:Z ( transform:spindle ( transform:nose ( tool:T ) ) part:T_holder )", "spindle: T T_holder"},
        {"", "slide:Z ( tool:T )", "Z: T"},
        {"", "transform:Turret1 ( tool:T )", "Turret1_index_1: T"},
        {"", "transform:Turret ( tool:T )", "Turret_index_t: T"},
        {"", "transform:XTurret2Station7 ( tool:T )", "Turret2S_index_7: T"},
        {"", "turn:A ( transform:UpperTurret_Pos12 ( tool:T ) )", "Turret_P_index_12: T"},
        {"", "turn:A ( tool:T1 tool:T12 part:T1_block part:T12_block )", "A: T1 T1_block, A: T12 T12_block"},
        {"", "turn:A ( tool:T1 tool:T2 part:T1T2_holder )", "A: T1 T1T2_holder, A: T2 T1T2_holder"},
        {"", "turn:A ( tool:tool tool:tool_b part:tool_b_block )", "A: tool, A: tool_b tool_b_block"},
        {"", "turn:A ( tool:T part:T_block part:T_clamp ) part:T_box", "A: T T_block T_clamp"},
        {"NTX2000",
         "turn:A ( transform:station_transform_3 ( transform:P ( tool:T fixture:F ) ) fixture:G )",
         "station_transform_3: T F"},
        {"NTX2000", "turn:A ( transform:P ( tool:T ) ) turn:B ( fixture:G )", "P: T"},
        {"NTX2000", "turn:A ( tool:T turn:B ( fixture:G ) )", "A: T G"},
        {"NTX2000", "turn:A ( tool:T turn:B ( fixture:G stock:S ) )", "A: T"},
        {"NTX2000", "transform:P ( tool:T turn:B ( fixture:G ) )", "P: T"},
    };
    for (const auto& [machineName, machine, places] : cases)
    {
        vxRovanMachDef definition(Metric, false);
        // The search gets nothing but the definition, so the name has to be in it before
        // FindToolPlaces runs.
        definition.SetName(misc::vxstring(machineName));
        AddObjects(definition, machine);
        misc::vxstring found;
        for (const rovan::ToolPlace& place : FindToolPlaces(definition))
        {
            found += (found.empty() ? u"" : u", ") + place.station + u": " + place.holder;
            for (const auto& adapter : place.adapters)
                found += u" " + adapter->GetName();
        }
        EXPECT_EQ(found.ToAscii(), places) << machine;
    }
}

} // namespace
