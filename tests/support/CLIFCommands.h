/*
 * Builds a list of sample commands, each paired with the name of its class, so that a test can run
 * through the kinds in one loop and say which one it is at. The samples share a few arguments made
 * at the top of the function, and a small generic lambda wraps each finished command. Each call
 * makes new command objects.
 */
#pragma once

#include <rovan/clif/vxCLIFAliasCommand.h>
#include <rovan/clif/vxCLIFChuckJawsClampDirectionCommand.h>
#include <rovan/clif/vxCLIFChuckJawsStateChangeCommand.h>
#include <rovan/clif/vxCLIFCloneCommand.h>
#include <rovan/clif/vxCLIFCutterCompensationEndCommand.h>
#include <rovan/clif/vxCLIFCutterCompensationStartCommand.h>
#include <rovan/clif/vxCLIFDwellCommand.h>
#include <rovan/clif/vxCLIFKeepPartsCommand.h>
#include <rovan/clif/vxCLIFPartCoordinatesArcMoveCommand.h>
#include <rovan/clif/vxCLIFPartCoordinatesMoveCommand.h>
#include <rovan/clif/vxCLIFPostedMoveCommand.h>
#include <rovan/clif/vxCLIFRTCPCommand.h>
#include <rovan/clif/vxCLIFRegisterMachinePositionCommand.h>
#include <rovan/clif/vxCLIFRetractToMachineLimitsCommand.h>
#include <rovan/clif/vxCLIFSimulationStartCommand.h>
#include <rovan/clif/vxCLIFStopCommand.h>
#include <rovan/clif/vxCLIFToolPathArcMoveCommand.h>
#include <rovan/clif/vxCLIFToolPathMoveCommand.h>
#include <rovan/clif/vxCLIFToolpathTransformCommand.h>

#include <vector>

namespace tests
{

struct NamedCommand
{
    // Not owned, so the text has to outlive the entry. The string literals used below do.
    const char* className;
    // Held through the base class, so that commands of different kinds fit into one vector.
    misc::vxAutoPointer<vxCLIFCommand> command;
};

/// One command of each kind, in the order of their numbers. Those that can hold the same do.
inline std::vector<NamedCommand> MakeOneOfEachKind()
{
    using misc::MakeAutoPointer;
    // The two axes differ in name and value, so a lost or swapped one shows up in a comparison.
    const vxCLIFMoveCommand::AxisValues axes = {{u"X", 1.5}, {u"C", 90}};
    const auto radius = MakeAutoPointer<double>(5);
    // Command is deduced as the concrete class, so the pointer is made for the whole object and
    // converted to the base class only in NamedCommand. Nothing ties the name to that class, so
    // the two have to be kept equal by hand.
    const auto make = []<class Command>(const char* name, const Command& command)
    { return NamedCommand{name, MakeAutoPointer<Command>(command)}; };
    // A new kind belongs at the place of its number, not simply at the end. Mind the order of
    // arguments, which differs between constructors: the tool path move takes 7 before u"c", its
    // arc move u"c" before 7. The vector copies its entries out of the braces, so NamedCommand has
    // to stay copyable.
    return {
        make("vxCLIFToolPathMoveCommand", vxCLIFToolPathMoveCommand(axes, 7, u"c", false, 1, 2, 3, false)),
        make("vxCLIFToolPathArcMoveCommand",
             vxCLIFToolPathArcMoveCommand(axes, radius, {}, {}, {}, false, u"c", 7, false, 1, 1)),
        make("vxCLIFPartCoordinatesMoveCommand",
             vxCLIFPartCoordinatesMoveCommand(axes, {}, 7, u"c", false, 1, 2, 3, false)),
        make("vxCLIFPartCoordinatesArcMoveCommand",
             vxCLIFPartCoordinatesArcMoveCommand(axes, radius, {}, {}, {}, false, u"c", 7, false, 1, 0, 1)),
        make("vxCLIFPostedMoveCommand", vxCLIFPostedMoveCommand(axes, 7, u"c", false, 1, 2, 3, false)),
        make("vxCLIFRetractToMachineLimitsCommand", vxCLIFRetractToMachineLimitsCommand(0, 7, u"c", 1)),
        make("vxCLIFCutterCompensationStartCommand", vxCLIFCutterCompensationStartCommand(0)),
        make("vxCLIFCutterCompensationEndCommand", vxCLIFCutterCompensationEndCommand()),
        make("vxCLIFSimulationStartCommand", vxCLIFSimulationStartCommand()),
        make("vxCLIFStopCommand", vxCLIFStopCommand()),
        make("vxCLIFKeepPartsCommand", vxCLIFKeepPartsCommand(vxCLIFKeepPartsCommand::Points(), u"A", false)),
        make("vxCLIFChuckJawsStateChangeCommand", vxCLIFChuckJawsStateChangeCommand(true, u"A", 0, u"c", 1, 0, u"7")),
        make("vxCLIFAliasCommand", vxCLIFAliasCommand(u"A")),
        make("vxCLIFRegisterMachinePositionCommand", vxCLIFRegisterMachinePositionCommand(axes)),
        make("vxCLIFDwellCommand", vxCLIFDwellCommand(0, u"A", false)),
        make("vxCLIFToolpathTransformCommand", vxCLIFToolpathTransformCommand()),
        make("vxCLIFRTCPCommand", vxCLIFRTCPCommand(vxCLIFRTCPCommand::Mode::Off, false)),
        make("vxCLIFCloneCommand", vxCLIFCloneCommand(u"A", u"B")),
        make("vxCLIFChuckJawsClampDirectionCommand",
             vxCLIFChuckJawsClampDirectionCommand(u"A", vxCLIFChuckJawsClampDirectionCommand::ClampDirection::Inwards)),
    };
}

} // namespace tests
