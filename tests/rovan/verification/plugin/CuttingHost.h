/*
 * Gives tests a host whose stock is cut while the simulation runs, and a job of two slots to run
 * on it. The host registers itself as a notification handler, so the start of a verification,
 * contacts and errors come back into its own members, where tests read them or hang a reaction on
 * them. AreSame then compares the meshes that different runs leave behind.
 */
#pragma once

#include <rovan/verification/vxIRovanVerification.h>

#include <tests/rovan/host/Host.h>
#include <tests/rovan/verification/stock/CutStock.h>

#include <algorithm>
#include <sstream>

namespace tests
{

using Mesh = rovan::vxIRovanVerification::Mesh;

/// The stock lies 100 by 80 by 48, its top at 108; the tool's tip stands at 420.
constexpr float Top = 108 - 420;
constexpr float Above = Top + 10;
constexpr float Deep = Top - 10;

/// Two slots, each in an operation of its own. On the way back, the second tool passes through the material at rapid.
inline vxRovanOperationsProgramme::Operations MakeSlots()
{
    const std::vector<misc::vxstring> axes = {u"X", u"Y", u"Z"};
    return {MakeOperation(axes,
                          {{{-70, -20, Above}, true}, {{-70, -20, Deep}}, {{0, -20, Deep}}, {{70, -20, Deep}}},
                          MakeEndMill(10)),
            MakeOperation(axes,
                          {{{70, 20, Above}, true},
                           {{70, 20, Deep}},
                           {{-70, 20, Deep}},
                           {{-70, 0, Deep}, true},
                           {{70, 0, Deep}, true}},
                          MakeEndMill(8))};
}

/// A host whose stocks are cut, and who writes down what has touched them.
class CuttingHost final : public vxRovanPluginNotificationHandler
{
public:
    explicit CuttingHost(const vxRovanOperationsProgramme::Operations& operations = MakeSlots(),
                         const std::string& machine = "mill3")
        : host(machine)
    {
        // Precedes the loading, as does switching on the cuts, so that the first start of a
        // verification is heard and gets its precision. The handler is only borrowed, so the
        // destructor has to take it back.
        host.facade.RegisterNotificationHandler(misc::Borrow<vxRovanPluginNotificationHandler>(this));
        host.facade.EnableVerification(true);
        Load(operations);
    }
    ~CuttingHost() override
    {
        host.facade.RemoveNotificationHandler(misc::Borrow<vxRovanPluginNotificationHandler>(this));
    }

    void Load(const vxRovanOperationsProgramme::Operations& operations)
    {
        host.facade.LoadOperations(operations, measures::vxUnitsFactory::Metric, nullptr, nullptr);
    }
    void Run()
    {
        host.facade.RunSimulation(false);
        ASSERT_TRUE(host.HandleMessages());
    }
    void GoTo(std::uint32_t nciNr)
    {
        auto operation = host.facade.GetOperationsBegin();
        // Passes over operations that end before the wanted number. In the slots, 6 passes the
        // first, since 1 + 4 <= 6, and stops at the second, since 5 + 5 > 6. The number has to
        // exist and operations need a move, because no end is checked.
        for (; operation->GetComplexMoveListBegin()->GetBlockNr() + operation->GetNumberOfMoves() <= nciNr; ++operation)
            ;
        auto move = operation->GetComplexMoveListBegin();
        while (move->GetBlockNr() < nciNr)
            move++;
        host.facade.SetCurrentMove(operation, move);
    }

    [[nodiscard]] rovan::vxIRovanVerification& GetService() { return *host.facade.GetVerificationService(); }
    [[nodiscard]] Mesh GetMesh() { return GetService().GetStockMesh(0, {}); }

    void OnVerificationStarted(vxRovanVerifier* verifier, unsigned long long /*index*/) override
    {
        verifier->SetPrecision(2);
        // Emptied before it is called, so that it runs once even if it sets off another start.
        if (reactToStart)
            std::exchange(reactToStart, nullptr)();
    }
    void OnSimulationError(misc::vxException /*error*/) override { ++errors; }
    void OnVerificationFailed(OperationIterator /*operation*/, MoveIterator move, const misc::vxstring& /*tool*/,
                              const misc::vxstring& /*stock*/, const double& fraction, unsigned int flags) override
    {
        std::ostringstream text;
        text << move->GetBlockNr() << " " << fraction << " " << flags;
        contacts.push_back(text.str());
        if (react)
            std::exchange(react, nullptr)();
    }

    Host host;
    std::vector<std::string> contacts;
    int errors = 0;
    std::function<void()> react; ///< to the next contact
    std::function<void()> reactToStart;
};

// Compares points and triangles in their order, so equal shapes meshed differently count as
// different. Neither mesh may be null.
inline bool AreSame(const Mesh& left, const Mesh& right)
{
    return std::ranges::equal(left->GetPoints(), right->GetPoints()) &&
           std::ranges::equal(
               left->GetTriangles(),
               right->GetTriangles(),
               {},
               [](const auto& each) { return each.points; },
               [](const auto& each) { return each.points; });
}

} // namespace tests
