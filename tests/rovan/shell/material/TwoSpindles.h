/*
 * Connects the shell's core, view, motion and material directly to a loaded simulation, so that a
 * test can call single steps of a handover itself. The constructor completes the machine, places a
 * job, enters its second operation and supplies the bars. Tests then change bars, position or
 * clamping, call Transfer() or another step and read the pieces and meshes.
 */
#pragma once

#include "ChuckWithJaws.h"
#include "CutBar.h"

#include <rovan/machine/model/mkdStockGeometry.h>
#include <rovan/machine/model/mkdWorkPiece.h>
#include <rovan/shell/material/Material.h>

#include <gtest/gtest.h>

namespace tests
{

/// The rooms of a simulation without their doors: a lathe with a stock and a workpiece in each spindle, at the first
/// move of the second of three operations. The bar in the main spindle, which alone has a jaw, has been
/// cut through at 60.
struct TwoSpindles : testing::Test, private vxRovanFacadeLink
{
    TwoSpindles()
    {
        core.machine.SetMachineDefinition(host.simulation.shell.GetMachineDefinitionHolder().GetMachineDefinition());
        core.settings.targetTolerance = 0.1;
        rovan::vxRovanMachDef& machine = *core.machine.GetMachineDefinition();
        const auto parent = machine.GetKinematicObject(u"sub_workpiece_transform");
        const auto mesh = MakeBox(-10, 10, -10, 10, 0, 40);
        machine.AddObject(misc::MakeAutoPointer<rovan::mkdStockGeometry>(
                              u"sub_stock", mesh, misc::vxstring(), measures::vxUnitsFactory::Metric),
                          parent);
        machine.AddObject(misc::MakeAutoPointer<rovan::mkdWorkPiece>(
                              u"sub_workpiece", mesh, misc::vxstring(), measures::vxUnitsFactory::Metric),
                          parent);
        // Comes after the new objects have been added, since GetPart() looks them up in the
        // processor's map.
        core.processor.SetMachineDefinition(machine);
        GetPart(u"workpiece").SetMesh(finished);

        // Each operation has two moves, which gives the NCI numbers 1 and 2, 3 and 4, 5 and 6.
        host.simulation.Place({"millturn",
                               {u"Z", u"J", u"Z2"},
                               {{{0, 50, 0}, {10, 50, 0}}, {{20, 50, 0}, {30, 50, 0}}, {{40, 50, 0}, {50, 50, 0}}}});
        // Borrowed, as the host's shell goes on owning the list. The const is cast away because
        // tests alter the operations, for example their mountings.
        core.programme->operations = misc::Borrow(
            const_cast<opCollection::vxRovanOperationListImpl*>(host.simulation.shell.GetProgramme().get()));
        Enter(1);
        material.equipment.TakeProgramme();
        core.dispatcher.AddHandler(misc::Borrow<vxRovanPluginNotificationHandler>(&host.simulation.listener));
        core.verification = &verification;
        verification.lastNciNr = 2; // the last move of the operation before
        verification.bars.emplace(u"stock", CutBar(2, {{-50, 60}, {62, 100}}));
        verification.bars.emplace(u"sub_stock", CutBar(1, {}));
    }

    // Sets the position to the operation's first move and gives the parts the shapes they have
    // there. Equipment and clamping are not touched, so tests bring those up to date themselves.
    void Enter(std::size_t operation)
    {
        core.position.operation = core.programme->operations->GetOperationAt(operation);
        core.position.move = core.position.operation->moves.begin();
        material.meshes.Activate(*core.position.operation);
        material.meshes.NotifyChangedObjects();
    }
    [[nodiscard]] rovan::mkdPolygonalGeometry& GetPart(const misc::vxstring& name)
    {
        return *rovan::vxRovanMachDef::GetObject<rovan::mkdPolygonalGeometry>(name, core.processor.GetObjectMap());
    }
    // Returns a copy, which later cuts don't change. The bar has to exist, as null isn't checked
    // for.
    [[nodiscard]] std::vector<CutBar::Piece> GetPieces(const misc::vxstring& stock)
    {
        return static_cast<CutBar&>(*verification.FindStock(stock)).pieces;
    }
    bool Transfer()
    {
        return material.pieces.TransferStock({u"stock", u"workpiece"}, {u"sub_stock", u"sub_workpiece"});
    }

    // The core gets this object as its link to the facade, so requests to pause, run or stop have
    // no effect here.
    void PauseSimulation() override {}
    void RunSimulation(bool /*pausesAtProgramStops*/) override {}
    void StopSimulation(bool /*rewinds*/) override {}

    // The order of the members matters: each is built from those above it and destroyed before
    // them. The core's pointers to the verification and the programme thus stay valid to its end.
    const Mesh finished = MakeBox(-8, 8, -8, 8, 0, 95);
    BarVerification verification;
    ChuckWithJaws host{finished};
    shell::Core core{host.simulation.shell, *this, nullptr};
    shell::View view{core};
    shell::Motion motion{core};
    vxRovanShellCollisionControl collisions{core, view, {}, false, {}};
    shell::Material material{core, view, motion, collisions};
};

} // namespace tests
