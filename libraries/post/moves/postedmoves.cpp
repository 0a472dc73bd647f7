/*
 * Turns a posted move into the data of one simulation step. The axis values come first, the linear
 * ones before the rotary ones, then the rest of what the move says, with its type translated
 * through a table.
 */
#include <post/moves/postedmoves.h>

#include <cadcam/posted/vxShortestPathRotationAttribute.h>

#include <misc/core/vxException.h>

namespace post::vxPostedMoveCaster
{

void ThrowWrongKind()
{
    throw misc::vxException(2190, u"Wrong function called");
}

opCollection::vxRovanComplexMoveData::Types ToComplexMoveType(vxPostedMove::Type type)
{
    using namespace vxEnrichedPostedMoveN;
    // The value of the type is the index, so the entries must keep the order of
    // vxPostedMove::Type. The check below lets EndMarker itself through, which therefore needs an
    // entry, too.
    constexpr Types All[] = {APPROACH_MOVE,
                             ENTRY_MACRO_MOVE,
                             CONNECTION_NOT_CLEAREANCE_ARREA_MOVE,
                             CONNECTION_CLEAREANCE_ARREA_MOVE,
                             EXIT_MACRO_MOVE,
                             RETRACT_MOVE,
                             CONTOUR_MOVE,
                             REWIND_RETRACT_MOVE,
                             REWIND_MOVE,
                             REWIND_APPROACH_MOVE,
                             DWELL_MOVE,
                             TOOL_CHANGE_MOVE,
                             KEEP_THIS_LAST_TYPES};
    if (type > vxPostedMove::EndMarker)
        throw misc::vxException(0, u"Unknown vxPostedMove type!");
    return All[type];
}

opCollection::vxRovanComplexMoveData ToComplexMoveData(const vxPostedMove& move, const misc::vxstring& comment,
                                                       bool isPhantom, const opCollection::MoveAttributes& attributes)
{
    opCollection::vxRovanComplexMoveData data(GetNumberOfAxes(move));
    // Values are narrowed to float, which keeps about seven significant digits: near 1000,
    // neighbouring values are some 0.00006 apart.
    const auto setValue = [&](std::size_t index, double value) { data.SetAxisValue(index, static_cast<float>(value)); };
    setValue(0, move.GetPoint().x);
    setValue(1, move.GetPoint().y);
    setValue(2, move.GetPoint().z);
    // Rotary values follow the three linear ones. Two angles make five axes and fill the indices 3
    // and 4, which is why the data is created with GetNumberOfAxes.
    std::size_t index = 3;
    for (const double angle : move.GetAngles())
        setValue(index++, angle);

    data.SetComment(comment);
    data.SetRapid(move.IsRapid());
    data.SetFeedRate(static_cast<float>(move.GetFeedRate()));
    data.SetTime(static_cast<float>(move.GetTime()));
    data.SetPhantom(isPhantom);
    data.SetMoveType(ToComplexMoveType(move.GetMoveType()));
    data.SetAttributes(attributes);
    if (move.TurnsShortWay())
        data.AddAttribute(misc::MakeAutoPointer<vxShortestPathRotationAttribute>());
    return data;
}

} // namespace post::vxPostedMoveCaster
