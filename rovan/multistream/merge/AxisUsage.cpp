/*
 * Decides which stream may write an axis that several streams have. Update rebuilds the table of
 * exclusions when the operation of a stream or its state of moving and holding has changed;
 * IsExcluded then just reads that table, so Update has to come first. For each axis with two or
 * more users it checks that sharing is allowed, leaves out the streams that wait and picks the one
 * with the weakest objections. Axes are handled in the order of their names, which also settles
 * the order of warnings and which error comes first.
 */
#include <rovan/multistream/merge/AxisUsage.h>

#include <rovan/machine/query/names.h>
#include <rovan/messages/errortext.h>
#include <rovan/messages/vxRovanResource.h>
#include <rovan/multistream/compose/addwarning.h>
#include <rovan/multistream/streams/streamerrors.h>

#include <cadcam/tools/queries/vxToolTypes.h>

#include <misc/messages/codes.h>

#include <algorithm>
#include <array>
#include <numeric>

namespace
{

using rovan::mkdObjectType;
using rovan::vxRovanMachDef;
using Operation = vxRovanCADCAMInputOperation;
namespace helper = rovan::vxRovanMachDefHelper;

/// On some machines all streams have this one.
constexpr char16_t SharedTranslationalAxis[] = u"T_f_axis";

// Tells the kind of an axis, which may stand in the machine or in the tree of another owner. An
// unknown name ends in an exception whose history says that an axis was looked for.
mkdObjectType GetType(const vxRovanMachDef& definition, const misc::vxstring& axisName)
{
    if (!definition.ContainsObject(axisName))
    {
        rovan::vxRovanMachDefSemanticException error(codes::UnknownObject, axisName);
        error.AddToHistory(
            {{codes::AxisNameNotFound, rovan::GetErrorText(*rovan::Messages::GetInstance(), codes::AxisNameNotFound)}});
        throw error;
    }
    return definition.GetKinematicObject(axisName, definition.FindOwnerName(axisName))->GetType();
}

/// Where the axis stands in the moves of the operation; their number when it isn't there.
std::size_t FindOwnAxis(const StreamOperation& operation, std::size_t axis)
{
    // The list holds, for each axis of the operation, its index in the merged move. With 0, 3, 5
    // the merged axis 3 is the operation's own axis 1, while axis 4 gives 3, the size of the list.
    const std::vector<std::size_t>& axes = operation.GetMergedAxes();
    return static_cast<std::size_t>(std::ranges::find(axes, axis) - axes.begin());
}

/// Whether the operation needs the axis where it stands, or turns it.
bool NeedsAxis(const StreamOperation& operation, std::size_t axis)
{
    // The first move alone decides here: an operation that begins with an approach or a contour
    // needs the axis even if it never turns it.
    const auto type = operation.GetFirstMove().posted->GetMoveType();
    return operation.MovesAxis(FindOwnAxis(operation, axis)) || type == vxEnrichedPostedMoveN::APPROACH_MOVE ||
           type == vxEnrichedPostedMoveN::CONTOUR_MOVE;
}

/// Whether the tool of the first job is one; then the stock turns, and the axis with it.
bool WorksWithTurningTool(const Operation& operation)
{
    return !operation.GetToolJobs().empty() &&
           std::ranges::any_of(operation.GetTools(),
                               [&](const cadcam::vxEnrichedTool& tool)
                               {
                                   return tool.GetName() == operation.GetToolJobs().front().toolName &&
                                          cadcam::vxToolTypes::IsTurningTool(*tool.GetTool());
                               });
}

/// What speaks against the operation when several of them have the axis, the weightiest first: it keeps the axis where
/// it is, its tool doesn't need the axis, and neither do its moves.
std::array<bool, 3> GetObjections(const StreamOperation& operation, std::size_t axis)
{
    // Arrays compare from the front and false is less than true, so the smallest one wins. A
    // stream that moves the axis with a turning tool (false, true, false) beats one that keeps it
    // still with another tool (true, false, false). The last entry matters just between streams
    // that both keep the axis still, because moving it already means needing it.
    return {!operation.MovesAxis(FindOwnAxis(operation, axis)),
            WorksWithTurningTool(operation.GetInput()),
            !NeedsAxis(operation, axis)};
}

/// Whether several streams need the axis, and in different places.
bool IsContested(std::span<const Stream> streams, const std::vector<std::size_t>& users, std::size_t axis)
{
    const auto getFirstValue = [&](std::size_t stream)
    {
        const StreamOperation& operation = streams[stream].GetOperation();
        return streams[stream].GetAxisValues(operation.GetFirstMove())[FindOwnAxis(operation, axis)];
    };
    const auto needsAxis = [&](std::size_t stream) { return NeedsAxis(streams[stream].GetOperation(), axis); };
    // Comparing neighbours is enough, for if no two neighbours differ, all values are equal. First
    // values 0, 0, 90 are contested if at least two of the streams need the axis; 90, 90 never
    // are.
    return std::ranges::count_if(users, needsAxis) > 1 &&
           std::ranges::adjacent_find(users, std::ranges::not_equal_to(), getFirstValue) != users.end();
}

} // namespace

AxisUsage::AxisUsage(const vxRovanMachDef& definition, const Operations& operations, const Operation::Texts& axisNames)
    : m_definition(definition), m_operations(operations), m_axisNames(axisNames), m_byName(axisNames.size())
{
    // Filled in the order of the names, so that m_types and m_axisNames share their indices.
    for (const misc::vxstring& name : axisNames)
        m_types.push_back(GetType(definition, name));
    std::iota(m_byName.begin(), m_byName.end(), std::size_t(0));
    // Sorts indices and leaves the names in place: C, A, B gives 1, 2, 0.
    std::ranges::sort(m_byName, {}, [&](std::size_t axis) -> const misc::vxstring& { return axisNames[axis]; });
}

void AxisUsage::Update(std::span<const Stream> streams, Operation& output)
{
    // Without a change the table of the last call still holds.
    if (!HasChanged(streams))
        return;
    // Starts with nobody excluded, which remains so for an axis with fewer than two moving users.
    m_excluded.assign(streams.size(), std::vector<bool>(m_axisNames.size()));
    std::vector<Users> users = FindUsers(streams);
    Operation::Texts warnings = output.GetWarningMessages();
    for (const std::size_t axis : m_byName)
    {
        if (users[axis].size() < 2)
            continue;
        // Checked before the waiting streams are taken out, since an axis that can't be shared
        // mustn't be held by one stream while another has it.
        RequireSharedAxis(axis, output);
        // A waiting stream writes no axis values, so it needs no exclusion and can't be the chosen
        // one.
        std::erase_if(users[axis], [&](std::size_t stream) { return !streams[stream].IsMoving(); });
        if (users[axis].size() < 2)
            continue;
        if (m_types[axis] == mkdObjectType::RotationalAxis && IsContested(streams, users[axis], axis))
            AddWarningOnce(m_axisNames[axis], codes::vxRovan::SharedRotaryAxis, warnings);
        const auto getObjections = [&](std::size_t stream)
        { return GetObjections(streams[stream].GetOperation(), axis); };
        // Among equals min_element takes the first, which is the stream with the lowest place, as
        // FindUsers lists them in that order.
        const std::size_t chosen = *std::ranges::min_element(users[axis], {}, getObjections);
        for (const std::size_t stream : users[axis])
            m_excluded[stream][axis] = stream != chosen;
    }
    if (warnings != output.GetWarningMessages())
        output.SetWarningMessages(warnings);
}

bool AxisUsage::HasChanged(std::span<const Stream> streams)
{
    // Operations are compared by their addresses, not by their contents.
    const auto isSame = [](const Stream& stream, const StreamState& state) { return StreamState(stream) == state; };
    if (std::ranges::equal(streams, m_states, isSame))
        return false;
    m_states = std::vector<StreamState>(streams.begin(), streams.end());
    return true;
}

/// Of each axis.
std::vector<AxisUsage::Users> AxisUsage::FindUsers(std::span<const Stream> streams) const
{
    std::vector<Users> users(m_axisNames.size());
    for (std::size_t index = 0; index < streams.size(); ++index)
        if (streams[index].HoldsAxes())
            for (const std::size_t axis : streams[index].GetOperation().GetMergedAxes())
                users[axis].push_back(index);
    return users;
}

void AxisUsage::RequireSharedAxis(std::size_t axis, const Operation& output) const
{
    // Kinds other than these two pass without a check.
    if (m_types[axis] == mkdObjectType::TranslationalAxis && m_axisNames[axis] != SharedTranslationalAxis)
        ThrowStreamError(codes::SharedTranslationAxis, {m_axisNames[axis]});
    if (m_types[axis] == mkdObjectType::RotationalAxis && !CanBeShared(axis, output))
        ThrowStreamError(codes::SharedRotationAxis, {m_axisNames[axis]});
}

/// Whether the axis carries a stock, be it that some operation mounts it there.
bool AxisUsage::CanBeShared(std::size_t axis, const Operation& output) const
{
    const rovan::vxNameMap& names = m_definition.GetNameMap();
    const misc::vxstring& axisName = m_axisNames[axis];
    const auto mountsStock = [&](const Operation& operation)
    {
        return std::ranges::any_of(operation.GetMountings(),
                                   [&](const vxRovanOperationDefines::Mounting& mounting)
                                   {
                                       return helper::FindInSubtree(names, axisName, mounting.mountPoint) &&
                                              !m_definition.GetStockName(mounting.object).empty();
                                   });
    };
    // Any operation of the programme will do, so the answer doesn't depend on whether the stock is
    // mounted at present.
    return !helper::FindByName(names, axisName, mkdObjectType::StockGeometry).empty() || mountsStock(output) ||
           std::ranges::any_of(m_operations, mountsStock);
}
