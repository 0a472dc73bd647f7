#pragma once

#include <cadcam/streams/exchange.h>
#include <cadcam/tools/revolved/vxTypedRevolvedTool.h>
#include <cadcam/tools/turning/vxTypedExtrudedTool.h>

#include <concepts>

/// What files hold of each kind of tool, after its number. exchange.h tells how one list serves to write and to read.
namespace cadcam
{

/// Mills, drills and taps.
template <class Archive>
[[nodiscard]] misc::vxAutoPointer<vxTool> ListMill(Archive& archive, const vxTypedRevolvedTool& mill);

/// Inserts of turning tools.
template <class Archive>
[[nodiscard]] misc::vxAutoPointer<vxTool> ListInsert(Archive& archive, const vxTypedExtrudedTool& insert);

/// Drawn tools, saws, wires and single diamonds.
template <class Archive>
[[nodiscard]] misc::vxAutoPointer<vxTool> ListOtherTool(Archive& archive, const vxTool& tool);

extern template misc::vxAutoPointer<vxTool> ListMill(RecordWriter&, const vxTypedRevolvedTool&);
extern template misc::vxAutoPointer<vxTool> ListMill(RecordReader&, const vxTypedRevolvedTool&);
extern template misc::vxAutoPointer<vxTool> ListInsert(RecordWriter&, const vxTypedExtrudedTool&);
extern template misc::vxAutoPointer<vxTool> ListInsert(RecordReader&, const vxTypedExtrudedTool&);
extern template misc::vxAutoPointer<vxTool> ListOtherTool(RecordWriter&, const vxTool&);
extern template misc::vxAutoPointer<vxTool> ListOtherTool(RecordReader&, const vxTool&);

/// The list of kinds that have the same values.
template <class T, class... Kinds>
concept OneOf = (std::same_as<T, Kinds> || ...);

} // namespace cadcam
