/*
 * Lets memory run out at one allocation after another and checks what is left behind. The first
 * test asks those who keep knowledge of a stock, the next finishes cuts that have waited, and the
 * last two go through the whole verifier. Each attempt starts from a newly made stock or verifier,
 * works under a ScarceMemory with a count that grows, and ends the loop once nothing has thrown.
 * What follows a failure runs with plenty of memory again, because the ScarceMemory lives in the
 * try block and is gone before the handler starts.
 */
#include "cuts.h"

#include <engines/verifier/KnownDeviations.h>
#include <engines/verifier/core/SurfaceMesher.h>
#include <engines/verifier/vxRovanVerifier.h>

#include <cadcam/tools/revolved/vxEndMill.h>

#include <tests/support/ScarceMemory.h>
#include <tests/support/TemporaryFolder.h>

#include <gtest/gtest.h>

#include <functional>

namespace
{

/// A cube with one slot, which a second one cuts in two. It should have become lower.
struct CutCube
{
    cuts::Bodies mill = cuts::MakeBodies(cadcam::vxEndMill(MakeMillBody(3, 25, 30)), 0.01);
    verifier::Stock stock = cuts::MakeStock(1, 1);
    // The target is the cube pressed to 0.9 of its height, 18 instead of 20. So the uncut top
    // stands 2 too high, while the floor of the slot at 12 lies 6 too low, and there are
    // deviations of both signs to find.
    verifier::Target target = []
    {
        cadcam::vxTMesh<float> flat = cuts::MakeCube();
        flat.Transform(cadcam::vxMatrix<float, 4, 4>({1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0.9F, 0, 0, 0, 0, 1}));
        return verifier::Target(flat);
    }();

    CutCube() { Cut(12); }
    // The height is that of the tip. At 12 it leaves a slot 8 deep; at -1 the mill passes below
    // the bottom, and the cube falls into two pieces.
    void Cut(float height)
    {
        stock.Execute(cuts::MakeCuts({MakePose(10, -5, height), MakePose(10, 25, height)}, mill));
    }
};

using Answer = std::vector<double>;

/// Is asked before and after something has changed, and keeps what it knows.
using Question = std::function<Answer(bool isLater)>;

// The answer holds the count of pieces and which piece each vertex of one row in the first tile
// belongs to, so a wrong number shows even where the count is right. The map sits behind a shared
// pointer since std::function needs something that can be copied. The cube has to outlive the
// question.
Question AskForChunks(const CutCube& cube)
{
    const auto chunks = std::make_shared<verifier::ChunkMap>(cube.stock.GetField(), 1);
    return [chunks](bool)
    {
        chunks->Update();
        Answer answer = {double(chunks->GetCount())};
        for (int x = 0; x < verifier::Lattice::TileSize; ++x)
            answer.push_back(chunks->Find({0, 0, 0}, {x, 10, 10}));
        return answer;
    };
}

/// Later on, also about smaller ones.
Question AskForDeviations(const CutCube& cube)
{
    // The top that stands 2 too high lies between the limits 3.0 and 0.1. The first question
    // passes over it and the later one has to find it, so there is new work even when the stock
    // hasn't been cut in between.
    const auto deviations = std::make_shared<verifier::KnownDeviations>(cube.stock, cube.target);
    return [deviations](bool isLater)
    {
        Answer answer;
        for (const verifier::Deviation& deviation : deviations->Find({-0.1, isLater ? 0.1 : 3.0}))
            answer.insert(answer.end(),
                          {double(deviation.cause), deviation.lowest.distance, deviation.highest.distance});
        return answer;
    };
}

// Compares the points as well as the count of triangles, so the mesh has to come out in the same
// order too.
Question AskForMesh(const CutCube& cube)
{
    const auto mesher = std::make_shared<verifier::SurfaceMesher>(cube.stock, 0);
    return [mesher](bool)
    {
        const auto mesh = mesher->MakeMesh(measures::vxUnitsFactory::Metric);
        Answer answer = {double(mesh.GetNumberOfTriangles())};
        for (const auto& point : mesh.GetPoints())
            answer.insert(answer.end(), {point.x, point.y, point.z});
        return answer;
    };
}

/// Lets a question fail at many of the places where it asks for memory, and asks again.
TEST(ScarceMemory, LeavesNoWrongAnswersBehind)
{
    const std::pair<const char*, Question (*)(const CutCube&)> questions[] = {
        {"chunks", AskForChunks}, {"deviations", AskForDeviations}, {"mesh", AskForMesh}};
    for (const auto& [name, begin] : questions)
        for (const bool isCutFurther : {false, true})
        {
            bool hasFailed = true;
            // Goes through 0, 1, 2, 4, 7, 11, 17, 26 and so on. Small counts are tried closely and
            // large ones in steps of about a half, since a question may ask for memory very often.
            for (int count = 0; hasFailed; count += 1 + count / 2)
            {
                CutCube cube;
                const Question ask = begin(cube);
                // Fills what the question keeps while there is plenty of memory. Otherwise the
                // failure would hit the first filling and not the update of something already
                // known.
                static_cast<void>(ask(false));
                if (isCutFurther)
                    cube.Cut(-1);
                try
                {
                    const tests::ScarceMemory scarce(count);
                    static_cast<void>(ask(true));
                    hasFailed = false;
                }
                catch (const std::bad_alloc&)
                {
                    // The same question, asked again after its failure, must say what a new one
                    // says that has never failed. Both look at the same cube, cut further or not.
                    ASSERT_EQ(ask(true), begin(cube)(true)) << name << " after " << count;
                }
            }
        }
}

/// Of two holes, one waits. After it, the mill passes closely above the cube, which takes more memory. Where that
/// fails, the hole is there, and whoever keeps what he knows of the stock has to hear of it.
TEST(ScarceMemory, HidesNoCutsThatHaveWaited)
{
    const cuts::Bodies mill = cuts::MakeBodies(cadcam::vxEndMill(MakeMillBody(1, 25, 30)), 0.01);
    cuts::Poses above;
    // A hundred poses between 20.1 and 20.199, all above the top at 20, so these moves take work
    // and memory but no material.
    for (int i = 0; i < 100; ++i)
        above.push_back(MakePose(8 + i % 2, 8 + i % 3, 20.1 + 0.001 * i));
    std::vector<verifier::Cut> moves;
    // Each way is turned into cuts by itself, so that no cut leads from the end of one hole to the
    // start of the next.
    for (const cuts::Poses& way :
         {cuts::Poses{MakePose(18, 2, 5), MakePose(18, 2, 4)}, {MakePose(2, 2, 19), MakePose(2, 2, 18)}, above})
        std::ranges::copy(cuts::MakeCuts(way, mill), std::back_inserter(moves));

    bool hasFailed = true;
    for (int count = 0; hasFailed; ++count)
    {
        verifier::Stock stock = cuts::MakeStock(0.5, 1);
        // Answers at once but may leave cutting for later. What waits is done by Finish, which is
        // where memory gets scarce.
        stock.ExecuteForNow(moves);
        try
        {
            const tests::ScarceMemory scarce(count);
            stock.Finish();
            hasFailed = false;
        }
        catch (const std::bad_alloc&)
        {
            // A second call has to take up what the failed one has left, wherever that one
            // stopped.
            stock.Finish();
        }
        int changedTiles = 0;
        // A last change of 0 marks a tile that has never been changed. The holes change three
        // tiles, and that number must not depend on where the failure came.
        for (std::size_t tile = 0; tile < stock.GetField().GetLattice().GetTileCount(); ++tile)
            changedTiles += stock.GetField().GetLastChange(tile) == 0 ? 0 : 1;
        ASSERT_EQ(changedTiles, 3) << "after " << count;
    }
}

/// With a cube, and a mill of that diameter.
std::unique_ptr<vxRovanVerifier> MakeVerifier(double diameter)
{
    std::unique_ptr<vxRovanVerifier> verifier(CreateVerifier());
    verifier->SetPrecision(1);
    verifier->SetStockModel(misc::MakeAutoPointer<cadcam::vxTMesh<float>>(cuts::MakeCube()), 0.01F);
    // The 7 is the number of the tool, by which a picked point later tells who has cut it.
    verifier->SetTools({{misc::MakeAutoPointer<cadcam::vxEndMill>(MakeMillBody(diameter, 5, 30)), 7}});
    return verifier;
}

/// Where not all cuts have been made or not all contacts were told, nobody may take the stock for whole.
TEST(ScarceMemory, DropsAStockThatLacksCuts)
{
    bool hasFailed = true;
    for (int count = 0; hasFailed; ++count)
    {
        const auto verifier = MakeVerifier(3);
        // Plunges from above the top to 5, so there is material to remove and something to lose
        // when memory runs out.
        verifier->Cut(MakePose(10, 10, 25), MakePose(10, 10, 5));
        std::vector<CutRecord> records;
        try
        {
            const tests::ScarceMemory scarce(count);
            records = verifier->ExecuteCuts();
            hasFailed = false;
        }
        catch (const std::bad_alloc&)
        {
        }
        // Both directions count: after a failure the stock must be gone, and without one it must
        // still be there. The records stay empty after a failure because the assignment is never
        // reached.
        ASSERT_EQ(verifier->HasStock(), !hasFailed) << "after " << count;
        ASSERT_EQ(records.empty(), hasFailed);
    }
}

/// Whoever has got a stock can ask which move has left a place of it.
TEST(ScarceMemory, HandsOverNoStockThatDoesntKnowItsMoves)
{
    const tests::TemporaryFolder folder;
    const misc::vxstring path = (folder.Path() / "stock").string();
    // Leaves a slot 6 wide with its floor at 16, made by tool 7. It is made with plenty of memory,
    // so only the handing over can fail.
    const auto makeCutVerifier = []
    {
        auto verifier = MakeVerifier(6);
        verifier->Cut(MakePose(10, -5, 16), MakePose(10, 25, 16));
        verifier->ExecuteCuts();
        return verifier;
    };
    makeCutVerifier()->SaveWorkpieceFile(path);
    for (const bool isLoaded : {false, true})
    {
        bool hasFailed = true;
        for (int count = 0; hasFailed; ++count)
        {
            const auto verifier = makeCutVerifier();
            const std::unique_ptr<vxRovanVerifier> other(CreateVerifier());
            try
            {
                const tests::ScarceMemory scarce(count);
                if (isLoaded)
                    other->LoadWorkpieceFile(path);
                else
                    verifier->MoveChunksTo({0}, other.get());
                hasFailed = false;
            }
            catch (const std::bad_alloc&)
            {
                // A failure that leaves no stock is in order, and the next count is tried. If
                // there is a stock in spite of the failure, it has to answer like one that came
                // over whole.
                if (!other->HasStock())
                    continue;
            }
            // Looks straight down the middle of the slot, from 30 to 0, and so meets the floor
            // that the mill has left.
            const std::optional<PickedPoint> floor = other->PickStockPoint({10, 10, 30}, {10, 10, 0});
            ASSERT_TRUE(floor) << "after " << count;
            ASSERT_EQ(floor->toolNumber, 7) << "after " << count;
        }
    }
}

}
