/*
 * Checks how the zero points of two streams are carried over to the programme merged from them.
 * Each stream has an operation with its own workpiece name and transforms, keyed by the stream's
 * own move numbers. A merged move points back to the place of either stream, and
 * CollectWorkCoordinatePoints follows these references to give the transforms the numbers of the
 * merged moves. The transforms and the moves have to be in place before that call.
 */
#include <rovan/operations/moves/ReferenceStreamLocation.h>
#include <rovan/shell/loading/streamzeropoints.h>

#include <gtest/gtest.h>

#include <array>

namespace
{

using Input = vxRovanCADCAMInputOperation;
using Operations = vxRovanOperationsProgramme::Operations;
using Matrix = cadcam::vxMatrix<double, 4, 4>;

// Row 0, column 3 holds the shift along x.
Matrix MoveAlongX(double distance)
{
    Matrix matrix;
    matrix(0, 3) = distance;
    return matrix;
}

/// What an operation of two streams consists of: at each of its moves, where either stream is.
struct TwoStreams
{
    // Both operations must exist before the first AddMove, which stores iterators into the list
    // and into their toolpaths.
    TwoStreams()
    {
        for (const misc::vxstring name : {u"first", u"second"})
        {
            Input& operation = operations.emplace_back();
            operation.SetEnrichedPostedTP(misc::MakeAutoPointer<cadcam::vxEnrichedPostedTP>());
            for (int count = 0; count < 3; ++count)
                operation.GetEnrichedPostedTP()->push_back(vxEnrichedPostedMove());
            operation.SetWorkCoordinatePoint(Input::Defines::WorkCoordinatePoint(name));
        }
    }

    // Takes the streams' own move numbers, which count from 1 and go up to 3. As the merged move
    // keeps a pointer into the array of three, there is room for three calls.
    void AddMove(std::uint64_t first, std::uint64_t second)
    {
        opCollection::StreamLocations& locations = all[merged.moves.size()];
        for (const auto& [stream, operation, number] :
             {std::tuple(1, operations.begin(), first), std::tuple(5, std::next(operations.begin()), second)})
            locations.push_back({static_cast<std::uint64_t>(stream),
                                 operation,
                                 std::next(operation->GetEnrichedPostedTP()->begin(), static_cast<long>(number) - 1),
                                 1,
                                 number});
        opCollection::vxRovanCoreMove& move = merged.moves.push_back(opCollection::vxRovanCoreMove());
        // The size is read after the push, so the numbers begin at 1.
        move.SetNciNr(static_cast<std::uint32_t>(merged.moves.size()));
        move.SetReferenceStreamLocations(&locations);
    }

    Operations operations;
    std::array<opCollection::StreamLocations, 3> all;
    opCollection::vxRovanCoreOperation merged;
};

TEST(StreamZeroPoints, ComeFromEachStream)
{
    TwoStreams streams;
    streams.operations.front().GetWorkCoordinatePoint().GetTransforms()->emplace(2, MoveAlongX(10));
    streams.operations.back().GetWorkCoordinatePoint().GetTransforms()->emplace(1, MoveAlongX(20));
    streams.AddMove(1, 1);
    streams.AddMove(2, 1);
    streams.AddMove(3, 2);
    shell::CollectWorkCoordinatePoints(streams.merged);
    const auto& points = streams.merged.workCoordinatePoints;
    ASSERT_EQ(points.size(), 2);
    using Transforms = Input::Defines::WorkCoordinatePoint::Transforms;
    EXPECT_EQ(points[0].GetWorkpieceName(), u"first");
    EXPECT_EQ(*points[0].GetTransforms(), (Transforms{{2, MoveAlongX(10)}}));
    EXPECT_EQ(points[1].GetWorkpieceName(), u"second");
    // The second stream waits at its move 1 during merged moves 1 and 2, so its one transform
    // appears under both numbers. The first stream's key stays 2, as its move 2 is merged move 2.
    EXPECT_EQ(*points[1].GetTransforms(), (Transforms{{1, MoveAlongX(20)}, {2, MoveAlongX(20)}}));
}

} // namespace
