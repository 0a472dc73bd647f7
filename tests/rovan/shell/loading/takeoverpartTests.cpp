/*
 * Checks how a part that was left on a machine replaces the blank in the operations ahead of its
 * clamping. Three equal operations go through TakeOverPart together with a record of the clamping,
 * and each is then written as a short text, so that one comparison covers mountings, tool jobs and
 * transforms.
 */
#include <rovan/shell/loading/takeoverpart.h>

#include <gtest/gtest.h>

#include <string>

namespace
{

using Input = vxRovanCADCAMInputOperation;
using Matrix = cadcam::vxMatrix<double, 4, 4>;

Matrix MoveAlongX(double distance)
{
    Matrix matrix;
    matrix(0, 3) = distance;
    return matrix;
}

Input MakeOperation(std::int32_t number)
{
    Input operation;
    operation.SetNumber(number);
    operation.SetMountings({{u"spindle", u"blank", false}, {u"table", u"blank", false}});
    operation.SetToolJobs({{u"tool", u"blank"}, {u"tool", u"other"}});
    operation.SetTransforms({{u"table", MoveAlongX(1)}, {u"stock", MoveAlongX(2)}});
    return operation;
}

// An exclamation mark follows a mounting that transfers its stock. Of each matrix only the whole
// part of the shift along x is written, so an unchanged operation gives "blank blank blank other
// table1stock2".
std::string Write(const Input& operation)
{
    std::string text;
    for (const auto& mounting : operation.GetMountings())
        text += mounting.object.ToAscii() + (mounting.transfersStock ? "! " : " ");
    for (const auto& job : operation.GetToolJobs())
        text += job.objectName.ToAscii() + " ";
    for (const auto& [name, matrix] : operation.GetTransforms())
        text += name.ToAscii() + std::to_string(static_cast<int>(matrix(0, 3)));
    return text;
}

TEST(TakeOverPart, ChangesOperationsBeforeTheClamping)
{
    const std::string unchanged = Write(MakeOperation(1));
    const auto takeOver = [](const shell::MountingRecord& left)
    {
        vxRovanOperationsProgramme::Operations operations{MakeOperation(1), MakeOperation(2), MakeOperation(3)};
        shell::TakeOverPart(left, operations);
        std::vector<std::string> texts;
        for (const Input& operation : operations)
            texts.push_back(Write(operation));
        return texts;
    };
    shell::MountingRecord left;
    // Operations 2 and 3 are not before the clamping and have to stay as they are.
    left.operationNumber = 2;
    left.mountedWorkpiece = u"blank";
    left.stock.name = u"stock";
    left.workpiece = {u"part", MoveAlongX(8)};
    EXPECT_EQ(takeOver(left), std::vector(3, unchanged)); // the part has not moved
    left.stock.matrix = MoveAlongX(7);
    // In operation 1 only the first mounting and the first tool job change from blank to part. The
    // stock's shift goes from 2 to 7, and the part is added with its 8.
    EXPECT_EQ(takeOver(left),
              (std::vector<std::string>{"part! blank part other table1stock7part8", unchanged, unchanged}));
}

} // namespace
