#pragma once

#include <platform/export.h>

class vxCLIFAliasCommand;
class vxCLIFArcMoveCommand;
class vxCLIFChuckJawsClampDirectionCommand;
class vxCLIFChuckJawsStateChangeCommand;
class vxCLIFCloneCommand;
class vxCLIFCommand;
class vxCLIFCutterCompensationEndCommand;
class vxCLIFCutterCompensationStartCommand;
class vxCLIFDwellCommand;
class vxCLIFKeepPartsCommand;
class vxCLIFMoveCommand;
class vxCLIFPartCoordinatesArcMoveCommand;
class vxCLIFPartCoordinatesMoveCommand;
class vxCLIFPostedMoveCommand;
class vxCLIFRTCPCommand;
class vxCLIFRegisterMachinePositionCommand;
class vxCLIFRetractToMachineLimitsCommand;
class vxCLIFSimulationStartCommand;
class vxCLIFStopCommand;
class vxCLIFToolPathArcMoveCommand;
class vxCLIFToolPathMoveCommand;
class vxCLIFToolpathTransformCommand;

/// Is told by a command what it is.
class ROVAN_API vxCLIFCommandVisitor
{
public:
    virtual ~vxCLIFCommandVisitor() = default;

    virtual void Visit(const vxCLIFCloneCommand& command) = 0;
    virtual void Visit(const vxCLIFRTCPCommand& command) = 0;
    virtual void Visit(const vxCLIFToolpathTransformCommand& command) = 0;
    virtual void Visit(const vxCLIFRegisterMachinePositionCommand& command) = 0;
    virtual void Visit(const vxCLIFAliasCommand& command) = 0;
    virtual void Visit(const vxCLIFChuckJawsStateChangeCommand& command) = 0;
    virtual void Visit(const vxCLIFChuckJawsClampDirectionCommand& command) = 0;
    virtual void Visit(const vxCLIFKeepPartsCommand& command) = 0;
    virtual void Visit(const vxCLIFDwellCommand& command) = 0;
    virtual void Visit(const vxCLIFStopCommand& command) = 0;
    virtual void Visit(const vxCLIFSimulationStartCommand& command) = 0;
    virtual void Visit(const vxCLIFCutterCompensationEndCommand& command) = 0;
    virtual void Visit(const vxCLIFCutterCompensationStartCommand& command) = 0;
    virtual void Visit(const vxCLIFToolPathArcMoveCommand& command) = 0;
    virtual void Visit(const vxCLIFPartCoordinatesArcMoveCommand& command) = 0;
    virtual void Visit(const vxCLIFRetractToMachineLimitsCommand& command) = 0;
    virtual void Visit(const vxCLIFToolPathMoveCommand& command) = 0;
    virtual void Visit(const vxCLIFPartCoordinatesMoveCommand& command) = 0;
    virtual void Visit(const vxCLIFPostedMoveCommand& command) = 0;

    // No command calls these: each tells its own kind.
    // @throws misc::vxException "Can't visit abstract vxCLIFCommand class" and the like

    virtual void Visit(const vxCLIFArcMoveCommand& command);
    virtual void Visit(const vxCLIFMoveCommand& command);
    virtual void Visit(const vxCLIFCommand& command);
};
