/*
 * Names the keys, and a few fixed values, by which the text of a job set-up's manifest is written
 * and found again; a key holds no colon, since ParseManifest ends it at the first one.
 */
#pragma once

#include <cstdint>

/// The keys of the manifest.
namespace vxJobSetup::keys
{

inline constexpr char ManifestFile[] = "manifest.txt";
inline constexpr char Format[] = "format";
inline constexpr std::int32_t NewestFormat = 1;

inline constexpr char Machine[] = "machine";
inline constexpr char NCFile[] = "NC file";
inline constexpr char Lengths[] = "lengths";
// The two units are values of the entry for lengths, not keys, hence the wider characters.
inline constexpr char16_t Millimetres[] = u"mm";
inline constexpr char16_t Inches[] = u"inches";

// SummarizeManifest starts from these two only, and looks for them at the top level.
inline constexpr char StockStation[] = "stock station";
inline constexpr char ToolStation[] = "tool station";
inline constexpr char Title[] = "title";
inline constexpr char Operation[] = "from operation";

inline constexpr char StockAdapter[] = "stock adapter";
inline constexpr char ToolAdapter[] = "tool adapter";
inline constexpr char Stock[] = "stock";
inline constexpr char Tool[] = "tool";

inline constexpr char Plug[] = "plug";
inline constexpr char Socket[] = "socket";
inline constexpr char Place[] = "place";

inline constexpr char Shape[] = "shape"; ///< of an adapter
inline constexpr char Fixture[] = "fixture";
inline constexpr char FinishedPart[] = "finished part";
inline constexpr char RawPart[] = "raw part";
inline constexpr char Number[] = "number";
inline constexpr char Comment[] = "comment";
inline constexpr char File[] = "file";

// For people only

inline constexpr char Kind[] = "kind";
// SummarizeTool prints this key and the next two as labels, so their wording shows in the summary,
// too.
inline constexpr char Diameter[] = "diameter";
inline constexpr char Reach[] = "length out of the holder";
inline constexpr char Length[] = "length over all";
inline constexpr char Size[] = "size"; ///< of a raw part

} // namespace vxJobSetup::keys
