#pragma once

#include <rovan/machine/model/mkdFixture.h>
#include <rovan/machine/model/mkdTranslationalAxis.h>

#include <cadcam/posted/vxChuckJawsStateChangeAttribute.h>
#include <tests/rovan/shell/Simulation.h>
#include <tests/rovan/shell/material/boxes.h>

#include <numbers>

namespace tests
{

/// A lathe whose main spindle has a jaw: a block from x = 50 on, 20 wide, which the axis J moves by 0 to 100 along x.
/// The stock reaches from z = 60 to 160, as the jaw does.
class ChuckWithJaws
{
public:
    /// @param stock in its own coordinates, which begin at z = 60
    explicit ChuckWithJaws(const Mesh& stock, double jawStart = 50)
    {
        const auto parent = GetMachine().GetKinematicObject(u"main_spindle");
        const auto axis = misc::MakeAutoPointer<rovan::mkdTranslationalAxis>(
            u"J", rovan::mkdAxis::Point{1, 0, 0}, measures::vxUnitsFactory::Metric);
        axis->SetMinValue(-100);
        axis->SetMaxValue(100);
        const auto jaw = misc::MakeAutoPointer<rovan::mkdFixture>(
            u"jaw", MakeBox(50, 80, -10, 10, 60, 160), misc::vxstring(), measures::vxUnitsFactory::Metric);
        Add(axis, parent);
        Add(jaw, axis);
        GetPart(u"stock").SetMesh(stock);
        simulation.shell.ApplyAxisValue(u"J", jawStart);
        simulation.shell.GetSettings().targetTolerance = 0.1;

        const auto start = static_cast<float>(jawStart);
        simulation.Place({"millturn",
                          {u"X", u"Z", u"C1", u"J"},
                          {{{0, 300, 0, start}, {0, 300, 0, start}, {0, 200, 0, start}, {-50, 200, 90, start}},
                           {{0, 300, 0, start}, {0, 250, 0, start}, {0, 300, 0, start}}}});
        simulation.listener.Take();
    }

    [[nodiscard]] rovan::vxRovanMachDef& GetMachine()
    {
        return *simulation.shell.GetMachineDefinitionHolder().GetMachineDefinition();
    }
    [[nodiscard]] rovan::mkdPolygonalGeometry& GetPart(const misc::vxstring& name)
    {
        return *rovan::vxRovanMachDef::GetObject<rovan::mkdPolygonalGeometry>(name, GetMachine().GetNameMap());
    }
    [[nodiscard]] opCollection::vxRovanCoreMove& GetMove(std::size_t operation, std::size_t move)
    {
        return simulation.shell.GetProgramme()->GetOperationAt(operation)->moves[move];
    }
    /// Where the programme has the jaw in all moves.
    [[nodiscard]] std::vector<std::vector<float>> GetJawValues()
    {
        std::vector<std::vector<float>> values;
        for (const auto& operation : simulation.shell.GetProgramme()->GetOperations())
        {
            values.emplace_back();
            for (const auto& move : operation->moves)
                values.back().push_back(move.GetAxisValue(3));
        }
        return values;
    }

    Simulation simulation{"millturn"};

private:
    void Add(const rovan::vxRovanMachDef::Object& object, const rovan::vxRovanMachDef::Object& parent)
    {
        GetMachine().AddObject(object, parent);
        simulation.shell.GetKinematicsProcessor().AddObject(object, parent);
    }
};

} // namespace tests
