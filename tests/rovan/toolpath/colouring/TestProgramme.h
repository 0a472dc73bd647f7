/*
 * Builds the recordings and graphics that ColourToolpaths needs from short lists of stands. The
 * constructor turns each operation into a core operation and then, for each tool, into a recorded
 * operation and a keeper. Colour hands these pairs over together with the public settings and
 * situation, which a test may change beforehand. Afterwards GetKeeper and GetScheme give access to
 * the results.
 */
#pragma once

#include <rovan/operations/store/vxRovanCoreOperation.h>
#include <rovan/toolpath/colouring/colourtoolpaths.h>

#include <list>

namespace tests
{

/// A programme with its toolpaths, made by hand.
class TestProgramme
{
public:
    using Point = cadcam::vxTPoint3d<float>;
    using MoveType = vxEnrichedPostedMoveN::Types;
    using Keeper = rovan::vxToolpathGraphicOpKeeper<float>;

    /// Where a move ends.
    struct Stand
    {
        Point point = {};
        float a = 0;
        float c = 0;
        Point toolAxis = {0, 0, 1};
        float poleAngle = 0;
        MoveType type = vxEnrichedPostedMoveN::CONTOUR_MOVE;
        bool isSubMove = false;
    };

    struct Operation
    {
        std::vector<Stand> stands;
        std::size_t tool = 0; ///< that works in it
        std::uint32_t number = 1;
        std::vector<misc::vxstring> axes = {u"X", u"Y", u"Z", u"A", u"C"}; ///< in the order of the values
    };

    // Each tool gets an entry for each operation, but only the tool that works in it gets points.
    // An operation's index is therefore the same in all graphics, which GetKeeper relies on. An
    // operation's tool must be less than toolCount.
    explicit TestProgramme(std::vector<Operation> operations, std::size_t toolCount = 1,
                           measures::vxUnitsFactory::Units units = measures::vxUnitsFactory::Metric)
        : m_operations(std::move(operations)), m_recordings(toolCount)
    {
        for (std::size_t tool = 0; tool < toolCount; ++tool)
        {
            m_recordings[tool].units = units;
            m_graphics.emplace_back(units);
        }
        // Goes through the member, because the parameter has already been moved from.
        for (const Operation& operation : m_operations)
        {
            const opCollection::vxRovanCoreOperation& core =
                m_coreOperations.emplace_back(MakeCoreOperation(operation));
            for (std::size_t tool = 0; tool < toolCount; ++tool)
            {
                // The reference holds only until the next operation is added to this vector, so
                // the keeper is made from it at once.
                const tpgraphic::RecordedOperation& recorded =
                    m_recordings[tool].operations.emplace_back(Record(operation, core, tool == operation.tool));
                m_graphics[tool].AddOperation(MakeKeeper(operation, recorded));
            }
        }
    }

    // Pairs each recording with the graphic of the same tool. The mode passed in replaces one set
    // in the settings before.
    void Colour(tpgraphic::vxToolpathColorScheme::ToolpathDrawModes mode)
    {
        settings.SetDrawMode(mode);
        std::vector<tpgraphic::ColouredToolpath> toolpaths;
        for (std::size_t tool = 0; tool < m_recordings.size(); ++tool)
            toolpaths.push_back({m_recordings[tool], m_graphics[tool]});
        ColourToolpaths(toolpaths, settings, situation);
    }

    // Follows the draw mode now in the settings, so after Colour it gives the scheme of the mode
    // that was coloured.
    const tpgraphic::vxToolpathColorScheme& GetScheme() const
    {
        return settings.GetColorSchemeTable().GetToolpathColorScheme(settings.GetDrawMode());
    }

    const Operation& GetOperation(std::size_t index) const { return m_operations[index]; }
    std::size_t GetOperationCount() const { return m_operations.size(); }
    const Keeper& GetKeeper(std::size_t operation) const
    {
        return m_graphics[m_operations[operation].tool].GetOperationByIndex(operation);
    }

    tpgraphic::vxToolpathGraphicIniParams settings;
    tpgraphic::ColouringSituation situation{{u"A", u"C"}, 0};

private:
    static opCollection::vxRovanCoreOperation MakeCoreOperation(const Operation& operation)
    {
        opCollection::vxRovanCoreOperation core;
        core.number = operation.number;
        opCollection::AxisNames::List names;
        for (const misc::vxstring& axis : operation.axes)
            names.push_back(misc::MakeAutoPointer<misc::vxstring>(axis));
        core.axisNames = opCollection::AxisNames(names);
        for (const Stand& stand : operation.stands)
        {
            opCollection::vxRovanCoreMove move;
            move.SetAxisCount(operation.axes.size());
            // Values are placed by axis name, so a test can reorder or drop axes. With the default
            // axes, a = 30 and c = 90 give -1, -1, -1, 30, 90.
            for (std::size_t axis = 0; axis < operation.axes.size(); ++axis)
                move.SetAxisValue(axis,
                                  operation.axes[axis] == u"A"   ? stand.a
                                  : operation.axes[axis] == u"C" ? stand.c
                                                                 : -1);
            move.SetSubMove(stand.isSubMove);
            core.moves.push_back(move);
        }
        return core;
    }

    static tpgraphic::RecordedOperation Record(const Operation& operation,
                                               const opCollection::vxRovanCoreOperation& core, bool isIncluded)
    {
        tpgraphic::RecordedOperation recorded;
        // Only the address is kept, so the core operation has to outlive the recording and stay in
        // its place.
        recorded.operation = &core;
        recorded.isIncluded = isIncluded;
        recorded.toolNumber = static_cast<std::uint32_t>(operation.tool) + 1;
        // Made even for a tool that isn't included, since MakeKeeper asks for the number of points
        // without checking the pointer.
        recorded.points = misc::MakeAutoPointer<std::vector<Point>>();
        if (isIncluded)
            for (const Stand& stand : operation.stands)
            {
                // The three lists grow together, so one index finds a stand's point, tool axis and
                // pole angle.
                recorded.points->push_back(stand.point);
                recorded.toolAxes.push_back(stand.toolAxis);
                recorded.poleAngles.push_back(stand.poleAngle);
            }
        return recorded;
    }

    static Keeper MakeKeeper(const Operation& operation, const tpgraphic::RecordedOperation& recorded)
    {
        Keeper keeper(!recorded.isIncluded);
        keeper.SetPoints(recorded.points);
        keeper.GetFeedMapPtr()->emplace(0, Keeper::FeedType::Feed);
        // The segment that leads to a point belongs to its move.
        for (std::size_t move = 1; move < recorded.points->size(); ++move)
            keeper.GetMoveMapPtr()->emplace(move - 1, operation.stands[move].type);
        return keeper;
    }

    std::vector<Operation> m_operations;
    // A list, because the recorded operations point at its elements, and these don't move when
    // more are added. A growing vector would leave the pointers dangling.
    std::list<opCollection::vxRovanCoreOperation> m_coreOperations;
    std::vector<tpgraphic::Recording> m_recordings;
    std::vector<rovan::vxToolPathGraphic<float>> m_graphics;
};

} // namespace tests
