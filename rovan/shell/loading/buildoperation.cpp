/*
 * Checks what the host says of one operation and copies it into what the simulation keeps. The
 * checks only read the input and throw at the first thing they object to, with a message that
 * begins with the operation's number. They have to run before CopyInput, which doesn't look at
 * matrices, names or axis counts again. PutCarriersFirst belongs before it too, since the
 * mountings are copied in the order they have by then.
 */
#include <rovan/shell/loading/buildoperation.h>

#include <rovan/kinematics/axisvaluefaults.h>
#include <rovan/operations/tooljobs/associations.h>
#include <rovan/shell/loading/movelistcolumns.h>

#include <misc/core/numbertext.h>

#include <algorithm>
#include <cmath>
#include <set>

namespace shell
{
namespace
{

using exceptions::vxRovanException;
using Matrix = cadcam::vxMatrix<double, 4, 4>;

bool KeepsShape(const Matrix& matrix)
{
    constexpr double Exact = 1e-12;
    constexpr double Orthonormal = 1e-5;
    // The bottom row must be zero, or the matrix would do more than turn and shift. The comparison
    // is a negated <= so that NaN is refused as well: a plain > would be false for it and let it
    // through.
    for (std::size_t column = 0; column < 3; ++column)
        if (!(std::abs(matrix(3, column)) <= Exact) || !std::isfinite(matrix(column, 3)))
            return false;
    Matrix turned = matrix.GetRotation();
    const double determinant = turned.GetDeterminant();
    // Transpose works in place, hence the copy. A matrix that keeps lengths and angles gives the
    // identity when multiplied by its transpose. One that doubles a single axis gives a 4 on the
    // diagonal instead and is refused.
    Matrix back = turned;
    back.Transpose();
    return Matrix::Multiply(turned, back).IsIdentity(Orthonormal) && std::abs(determinant + 1) > Exact;
}

void CheckToolNames(const vxRovanCADCAMInputOperation& input)
{
    // The insertion fails for a name that is already there, so the second of two equal names
    // throws. Two tools with empty names count as equal too.
    std::set<misc::vxstring> names;
    for (const cadcam::vxEnrichedTool& tool : input.GetTools())
        if (!names.insert(tool.GetName()).second)
            throw vxRovanException(
                codes::DuplicatedToolName,
                DescribeOperationError(
                    input.GetNumber(),
                    {{codes::DuplicatedToolName, u"Duplicated tool name"}, {0, u": "}, {0, tool.GetName()}}));
}

void CheckAxisCount(const vxRovanCADCAMInputOperation& input, std::size_t values)
{
    // The message ends with both counts, the names first: 5 names and a move of 4 values give "5 /
    // 4".
    const std::size_t names = input.GetAxisNames().size();
    if (names != values)
        throw vxRovanException(
            codes::AxisCountMismatch,
            DescribeOperationError(
                input.GetNumber(),
                {{codes::AxisCountMismatch,
                  u"The number of axis names doesn't match the number of axis values provided for each move"},
                 {0, u": "},
                 {0, misc::ToString(names)},
                 {0, u" / "},
                 {0, misc::ToString(values)}}));
}

/// A move that can't be carried out would be tried again and again.
void CheckMoves(const vxRovanCADCAMInputOperation& input)
{
    if (!input.GetEnrichedPostedTP() || input.GetEnrichedPostedTP()->empty())
        return;
    // The first move must have a value for each name; only later ones may come without values.
    // With 3 names, moves of 3, 0 and 3 values pass, while 0, 3 and 3 throw here.
    CheckAxisCount(input, input.GetEnrichedPostedTP()->front().GetAxisCount());
    for (std::size_t number = 0; const vxEnrichedPostedMove& move : *input.GetEnrichedPostedTP())
    {
        // Counted up before the checks, so that the message calls the first move 1.
        ++number;
        if (move.GetAxisCount() != 0) // else it leaves the machine where it is
            CheckAxisCount(input, move.GetAxisCount());
        for (const float value : move.GetAxisValues())
            if (const misc::vxstring fault = rovan::FindAxisValueFault(value); !fault.empty())
                throw vxRovanException(
                    codes::CantSetOperation,
                    DescribeOperationError(input.GetNumber(),
                                           {{0, fault + u" in move "}, {0, misc::ToString(number)}}));
    }
}

} // namespace

vxRovanException::MessageBits DescribeOperationError(std::int32_t operationNumber,
                                                     const vxRovanException::MessageBits& reason)
{
    // Operation 7 gives "Error setting Operation 7. " and then the reason, whose parts keep their
    // own codes.
    vxRovanException::MessageBits bits = {{codes::CantSetOperation, u"Error setting Operation "},
                                          {0, misc::ToString(operationNumber) + u". "}};
    bits.insert(bits.end(), reason.begin(), reason.end());
    return bits;
}

void CheckTransforms(const vxRovanCADCAMInputOperation& input)
{
    for (const auto& [name, matrix] : input.GetTransforms())
        if (!KeepsShape(matrix))
            throw vxRovanException(
                codes::MatrixChangesShape,
                DescribeOperationError(
                    input.GetNumber(),
                    {{codes::MatrixChangesShape, u"Given matrix determines conformation changes: "}, {0, name}}));
}

void CheckNames(const vxRovanCADCAMInputOperation& input)
{
    CheckToolNames(input);
    CheckMoves(input);
}

vxRovanCADCAMInputOperation::Mountings PutCarriersFirst(const rovan::vxRovanMachDef& machine,
                                                        vxRovanCADCAMInputOperation::Mountings mountings)
{
    using Mounting = vxRovanOperationDefines::Mounting;
    // Looks at the list by reference, so it sees only mountings that haven't been taken yet. Once
    // a carrier is erased below, what goes onto it no longer waits.
    const auto waits = [&](const Mounting& mounting)
    {
        return std::ranges::any_of(mountings,
                                   [&](const Mounting& other)
                                   {
                                       return machine.HasMagazineTree(other.object) &&
                                              machine.ContainsObjectInTree(mounting.mountPoint, other.object);
                                   });
    };
    vxRovanCADCAMInputOperation::Mountings ordered;
    while (!mountings.empty())
    {
        // Takes the first one that doesn't wait. If a tool is to go onto a point within a magazine
        // that is named after it, the tool is passed over, the magazine is taken, and the next
        // round takes the tool. Each round erases one mounting, so the loop ends even when they
        // wait in a circle.
        auto next = std::ranges::find_if_not(mountings, waits);
        if (next == mountings.end()) // they wait for each other, which fails when they are mounted
            next = mountings.begin();
        // Copied before the erasure, which makes the iterator invalid.
        ordered.push_back(*next);
        mountings.erase(next);
    }
    return ordered;
}

void CopyInput(const vxRovanCADCAMInputOperation& input, bool hasStreams, opCollection::vxRovanCoreOperation& operation)
{
    opCollection::AxisNames::List axisNames;
    for (const misc::vxstring& name : input.GetAxisNames())
        axisNames.push_back(misc::MakeAutoPointer<misc::vxstring>(name));
    // Both start with the names of the host. Inserted moves may later replace axisNames, while
    // inputAxisNames isn't touched by that.
    operation.axisNames = operation.inputAxisNames = opCollection::AxisNames(axisNames);

    operation.comment = input.GetComment();
    operation.number = static_cast<std::uint32_t>(input.GetNumber());
    operation.uniqueNumber = input.GetUniqueNumber();
    operation.parentNumber = input.GetParentNumber();
    operation.toolPoints = input.GetToolsAndCustomToolPointsForToolpathRendering();
    // Stored as float, though CheckTransforms looks at the doubles of the host.
    for (const auto& [name, matrix] : input.GetTransforms())
        operation.transforms.insert_or_assign(name, cadcam::vxMatrix<float, 4, 4>(matrix));
    SetMoveListColumns(input, operation);

    operation.tools = {input.GetTools().begin(), input.GetTools().end()};
    operation.toolParams = input.GetToolParams();
    operation.mountings = input.GetMountings();
    operation.stopPositions = input.GetStopPositions();
    operation.indexedStopCommands = input.GetIndexedStopCommands();
    operation.indexedRTCPCommands = input.GetIndexedRTCPCommands();
    operation.toolJobs = vxRovanToolAssociation::GetUniqueToolJobs(input.GetToolJobs());
    operation.postConfig = input.GetPostConfig();
    operation.warnings = input.GetWarningMessages();
    operation.meshReplacements = input.GetMeshReplacements();
    // With streams this stays unset here; BuildOperations has the points collected once the moves
    // are in place.
    if (!hasStreams)
        operation.workCoordinatePoints = {input.GetWorkCoordinatePoint()};
    // Still as the host names them. SpindleAssignment completes them afterwards and needs the tool
    // jobs and mountings from above for it.
    operation.spindles = input.GetSpindleInformation();
}

} // namespace shell
