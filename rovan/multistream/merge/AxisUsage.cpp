#include <rovan/multistream/merge/AxisUsage.h>

#include <rovan/machine/query/names.h>
#include <rovan/multistream/compose/addwarning.h>
#include <rovan/multistream/streams/streamerrors.h>

#include <cadcam/tools/queries/vxToolTypes.h>

#include <misc/messages/codes.h>

#include <algorithm>
#include <numeric>

namespace
{

using rovan::mkdObjectType;
using rovan::vxRovanMachDef;
using Operation = vxRovanCADCAMInputOperation;
namespace helper = rovan::vxRovanMachDefHelper;

/// On some machines all streams have this one.
constexpr char16_t SharedTranslationalAxis[] = u"T_f_axis";

mkdObjectType GetType(const vxRovanMachDef& definition, const misc::vxstring& axisName)
{
    if (!definition.ContainsObject(axisName))
        ThrowStreamError(codes::UnknownExceptionOccurred);
    return definition.GetKinematicObject(axisName, definition.FindOwnerName(axisName))->GetType();
}

/// Where the axis stands in the moves of the operation; their number when it isn't there.
std::size_t FindOwnAxis(const StreamOperation& operation, std::size_t axis)
{
    const std::vector<std::size_t>& axes = operation.GetMergedAxes();
    return static_cast<std::size_t>(std::ranges::find(axes, axis) - axes.begin());
}

float GetFirstValue(const Stream& stream, std::size_t axis)
{
    const StreamOperation& operation = stream.GetOperation();
    return stream.GetAxisValues(operation.GetFirstMove())[FindOwnAxis(operation, axis)];
}

bool IsIdle(const StreamOperation& operation, std::size_t axis)
{
    const auto type = operation.GetFirstMove().posted->GetMoveType();
    return !operation.MovesAxis(FindOwnAxis(operation, axis)) && type != vxEnrichedPostedMoveN::APPROACH_MOVE &&
           type != vxEnrichedPostedMoveN::CONTOUR_MOVE;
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

} // namespace

AxisUsage::AxisUsage(const vxRovanMachDef& definition, const Operations& operations, const Operation::Texts& axisNames)
    : m_definition(definition), m_operations(operations), m_axisNames(axisNames), m_byName(axisNames.size())
{
    for (const misc::vxstring& name : axisNames)
        m_types.push_back(GetType(definition, name));
    std::iota(m_byName.begin(), m_byName.end(), std::size_t(0));
    std::ranges::sort(m_byName, {}, [&](std::size_t axis) -> const misc::vxstring& { return axisNames[axis]; });
}

void AxisUsage::Reset() noexcept
{
    m_isSettled = false;
    m_states.clear();
}

void AxisUsage::Update(std::span<Stream> streams, Operation& output)
{
    if (m_isSettled)
        return;
    PassOverHeldStreams(streams);
    if (!HasChanged(streams))
        return;

    m_excluded.assign(streams.size(), std::vector<bool>(m_axisNames.size()));
    std::vector<SharedAxis> sharedAxes = FindSharedAxes(streams, output);
    for (SharedAxis& shared : sharedAxes)
        GiveUpIdleAxis(shared, streams);
    std::erase_if(sharedAxes, [](const SharedAxis& shared) { return shared.streams.size() < 2; });

    Operation::Texts warnings = output.GetWarningMessages();
    for (const SharedAxis& shared : sharedAxes)
        AddWarningOnce(m_axisNames[shared.axis], codes::vxRovan::SharedRotaryAxis, warnings);
    if (!sharedAxes.empty())
        output.SetWarningMessages(warnings);

    if (CountExcludingStreams() != 1)
    {
        m_excluded.assign(streams.size(), std::vector<bool>(m_axisNames.size()));
        for (const SharedAxis& shared : sharedAxes)
            ChooseStream(shared.axis, streams);
    }
    m_isSettled = CountExcludingStreams() != 0;
}

/// A stream that waits at the start of an operation hasn't taken over its axes yet.
void AxisUsage::PassOverHeldStreams(std::span<Stream> streams) const
{
    const auto isRotary = [this](std::size_t axis) { return m_types[axis] == mkdObjectType::RotationalAxis; };
    for (Stream& stream : streams)
        if (stream.IsHeldBack() || (!stream.HasAdvanced() && stream.IsWaiting() &&
                                    std::ranges::any_of(stream.GetOperation().GetMergedAxes(), isRotary)))
            stream.SetTakesSlices(false);
}

bool AxisUsage::HasChanged(std::span<const Stream> streams)
{
    const auto isSame = [](const Stream& stream, const StreamState& state)
    { return StreamState{&stream.GetOperation(), stream.HasAdvanced()} == state; };
    if (std::ranges::equal(streams, m_states, isSame))
        return false;
    m_states.clear();
    for (const Stream& stream : streams)
        m_states.push_back({&stream.GetOperation(), stream.HasAdvanced()});
    return true;
}

std::vector<AxisUsage::SharedAxis> AxisUsage::FindSharedAxes(std::span<const Stream> streams,
                                                             const Operation& output) const
{
    std::vector<std::vector<std::size_t>> users(m_axisNames.size());
    for (std::size_t index = 0; index < streams.size(); ++index)
        for (const std::size_t axis : streams[index].GetOperation().GetMergedAxes())
            if (users[axis].empty() || streams[index].HasAdvanced())
                users[axis].push_back(index);

    std::vector<SharedAxis> shared;
    for (const std::size_t axis : m_byName)
    {
        if (users[axis].size() < 2)
            continue;
        if (m_types[axis] == mkdObjectType::TranslationalAxis && m_axisNames[axis] != SharedTranslationalAxis)
            ThrowStreamError(codes::SharedTranslationAxis, {m_axisNames[axis]});
        if (m_types[axis] != mkdObjectType::RotationalAxis)
            continue;
        if (!CanBeShared(axis, output))
            ThrowStreamError(codes::SharedRotationAxis, {m_axisNames[axis]});
        shared.push_back({axis, users[axis]});
    }
    return shared;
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
    return !helper::FindByName(names, axisName, mkdObjectType::StockGeometry).empty() || mountsStock(output) ||
           std::ranges::any_of(m_operations, mountsStock);
}

/// Streams that keep the axis where it is need it no longer, and none does when all start at the same place.
void AxisUsage::GiveUpIdleAxis(SharedAxis& shared, std::span<const Stream> streams)
{
    const auto getFirstValue = [&](std::size_t stream) { return GetFirstValue(streams[stream], shared.axis); };
    const bool isSameStart =
        std::ranges::adjacent_find(shared.streams, std::ranges::not_equal_to(), getFirstValue) == shared.streams.end();

    std::erase_if(shared.streams,
                  [&](std::size_t stream)
                  {
                      const bool isIdle = IsIdle(streams[stream].GetOperation(), shared.axis);
                      if (isIdle)
                          Exclude(stream, shared.axis);
                      return isIdle;
                  });
    if (isSameStart)
        shared.streams.clear();
}

/// One stream gives the axis up. Turning tools never need it.
void AxisUsage::ChooseStream(std::size_t axis, std::span<const Stream> streams)
{
    std::size_t chosen = 0;
    bool hasUser = false;
    for (std::size_t index = 0; index < streams.size(); ++index)
    {
        const StreamOperation& operation = streams[index].GetOperation();
        if (FindOwnAxis(operation, axis) == operation.GetMergedAxes().size())
            continue;
        if (WorksWithTurningTool(operation.GetInput()))
            Exclude(index, axis);
        if (!streams[index].HasAdvanced() || hasUser)
            chosen = index;
        else
            hasUser = true;
    }
    Exclude(chosen, axis);
}

std::size_t AxisUsage::CountExcludingStreams() const
{
    return static_cast<std::size_t>(std::ranges::count_if(
        m_excluded, [](const std::vector<bool>& axes) { return std::ranges::count(axes, true) != 0; }));
}
