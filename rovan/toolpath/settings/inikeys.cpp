/*
 * Ties the keys of an ini file to members of ToolpathSettings through a constant table of name,
 * default text, reader and writer. A member pointer given as template argument picks the setting,
 * so a handful of readers and writers serve the whole table. Readers go through ReadNumber, which
 * turns a failed conversion into an empty result, and each of them has its own answer to that: the
 * default text, a fixed value, another setting or no change. Colours and the section normal pass
 * through a Triple in both directions. The rows are meant to be worked through from top to bottom,
 * because a reader may look at what earlier rows have stored.
 */
#include <rovan/toolpath/settings/inikeys.h>

#include <misc/core/numbertext.h>
#include <misc/core/vxTokenizer.h>
#include <misc/core/vxmiscException.h>

#include <algorithm>
#include <array>
#include <optional>

namespace tpgraphic
{
namespace
{

using S = ToolpathSettings;
using Text = const misc::vxstring&;
using DefaultText = std::u16string_view;
using Triple = std::array<float, 3>;

// The member of a temporary has a reference type here, which has to be stripped before the type
// can be compared or used for a local value.
template <auto Member>
using ValueOf = std::remove_cvref_t<decltype(S().*Member)>;

// Only vxmiscException counts as "no number"; anything else that is thrown passes through to the
// caller.
template <class Number>
std::optional<Number> ReadNumber(Text text)
{
    try
    {
        return misc::FromString<Number>(text);
    }
    catch (const vxmiscException&)
    {
        return std::nullopt;
    }
}

// Takes every number as it is, without a range. The default text must be a number itself, since
// its conversion is not guarded and would throw out of the reader.
template <auto Member>
void ReadValue(S& settings, Text text, DefaultText defaultText)
{
    using Number = ValueOf<Member>;
    const std::optional<Number> number = ReadNumber<Number>(text);
    settings.*Member = number ? *number : misc::FromString<Number>(defaultText);
}

// Only 1 switches a flag on: "0" and "2" both give false. Text that is no number gives
// WhenNoNumber and not the default text, so the two can differ for the same key.
template <auto Member, bool WhenNoNumber>
void ReadFlag(S& settings, Text text, DefaultText)
{
    const std::optional<std::int32_t> number = ReadNumber<std::int32_t>(text);
    settings.*Member = number ? *number == 1 : WhenNoNumber;
}

// The choices are numbered from 1 to Count, and whatever lies outside becomes 1. With a Count of
// 4, "4" stays 4, while "5", "0" and "abc" give 1. The check comes before the cast, so that no
// number without a meaning gets into the setting.
template <auto Member, std::int32_t Count>
void ReadChoice(S& settings, Text text, DefaultText)
{
    const std::int32_t number = ReadNumber<std::int32_t>(text).value_or(1);
    settings.*Member = static_cast<ValueOf<Member>>(number >= 1 && number <= Count ? number : 1);
}

/// Keeps the setting when the text is no number.
template <auto Member, auto Minimum, auto Maximum>
void ReadWithin(S& settings, Text text, DefaultText)
{
    // The type of the limits decides how the text is read: 0 and 100000 read an integer, 0.001F
    // and 1000.F a float. Clamping happens in that type, before the cast to the member's type. For
    // segmentsBeforeTool "200000" becomes 100000 and "-5" becomes 0.
    if (const std::optional number = ReadNumber<decltype(Minimum)>(text))
        settings.*Member = static_cast<ValueOf<Member>>(std::clamp(*number, Minimum, Maximum));
}

void ReadLegacyMode(S& settings, Text text, DefaultText)
{
    // An empty optional is not equal to 0, so unreadable text leaves the setting alone, just as
    // "1" does.
    if (ReadNumber<std::int32_t>(text) == 0) // files can only switch it off
        settings.operationNumberLegacyMode = false;
}

/// Replaces the numbers up to the first one that can't be read.
void ReadTriple(Triple& triple, Text text)
{
    // Fields beyond the third are ignored, and missing ones leave their numbers as they were. With
    // 0,0,1 in the triple, the text "1,x,5" gives 1,0,1: the 5 is no longer looked at.
    misc::vxTokenizer fields(u",", u"\"", true);
    fields.Tokenize(text);
    for (std::size_t index = 0; index < std::min(triple.size(), fields.GetTokenCount()); ++index)
    {
        const std::optional<float> number = ReadNumber<float>(fields.GetToken(index));
        if (!number)
            return;
        triple[index] = *number;
    }
}

// The default is laid down first and the text written over it, so a short or broken text is filled
// up from the default. "0.5" with the default "0,1,0" gives 0.5,1,0.
Triple ReadTriple(Text text, DefaultText defaultText)
{
    Triple triple{};
    ReadTriple(triple, defaultText);
    ReadTriple(triple, text);
    return triple;
}

template <auto Member>
void ReadColor(S& settings, Text text, DefaultText defaultText)
{
    const Triple color = ReadTriple(text, defaultText);
    settings.*Member = misc::vxColor(color[0], color[1], color[2]);
}

void ReadSectionNormal(S& settings, Text text, DefaultText defaultText)
{
    // Used for the text and, if need be, for the default text. Both times gaps are filled from the
    // default.
    const auto read = [&](Text from)
    {
        const Triple normal = ReadTriple(from, defaultText);
        return cadcam::vxTPoint3d<float>{normal[0], normal[1], normal[2]};
    };
    // The length is tested after the gaps are filled, and as "not greater than 0", which also
    // holds for NaN. "0,0,0" therefore ends as 0,0,1. The normal is stored with the length it has
    // in the file, not scaled to 1.
    settings.sectionNormal = read(text);
    // Without a direction nothing could be drawn at all.
    if (!(GetSquaredLength(settings.sectionNormal) > 0))
        settings.sectionNormal = read(defaultText);
}

// Red, green, blue in this order is what the Part numbers 0, 1 and 2 of the single colour keys
// refer to.
Triple GetParts(const misc::vxColor& color)
{
    return {color.GetRed(), color.GetGreen(), color.GetBlue()};
}

/// @tparam Fallback where a part comes from that is no number
template <auto Member, std::size_t Part, auto Fallback>
void ReadColorPart(S& settings, Text text, DefaultText)
{
    // Starts from the colour as it is now, so that the three keys of a colour can be read one
    // after the other without undoing each other.
    Triple parts = GetParts(settings.*Member);
    parts[Part] = ReadNumber<float>(text).value_or(Fallback(settings)[Part]);
    settings.*Member = misc::vxColor(parts[0], parts[1], parts[2]);
}

// Unreadable text gives 0 for that part and not the default text of the row.
template <std::size_t Part>
constexpr auto ReadToolAxisPart = &ReadColorPart<&S::toolAxisColor, Part, [](const S&) { return Triple(); }>;
// Unreadable text gives the same part of the tool axis colour. That must already have been read,
// or the tip would take over the value from before the file.
template <std::size_t Part>
constexpr auto ReadToolTipPart =
    &ReadColorPart<&S::toolTipColor, Part, [](const S& settings) { return GetParts(settings.toolAxisColor); }>;

misc::vxstring ToText(float value)
{
    return misc::ToString(value, 6);
}

// The commas are those at which ReadTriple splits the text again.
misc::vxstring Join(const Triple& triple)
{
    return ToText(triple[0]) + u", " + ToText(triple[1]) + u", " + ToText(triple[2]);
}

// Picks the form by the type of the member. Flags, enumerations and whole numbers share the last
// branch: true is written as 1, the one number that ReadFlag takes for true, and a choice as the
// number that ReadChoice checks.
template <auto Member>
misc::vxstring Write(const S& settings)
{
    using Value = ValueOf<Member>;
    const Value& value = settings.*Member;
    if constexpr (std::is_same_v<Value, misc::vxColor>)
        return Join(GetParts(value));
    else if constexpr (std::is_same_v<Value, cadcam::vxTPoint3d<float>>)
        return Join({value.x, value.y, value.z});
    else if constexpr (std::is_same_v<Value, float>)
        return ToText(value);
    else if constexpr (std::is_same_v<Value, double>)
        return misc::ToString(value, 3);
    else
        return misc::ToString(static_cast<std::int32_t>(value));
}

// Counterpart of ReadColorPart for colours that are spread over three keys.
template <auto Member, std::size_t Part>
misc::vxstring WritePart(const S& settings)
{
    return ToText(GetParts(settings.*Member)[Part]);
}

// This and the functions after it build a row whose reader and writer are sure to use the same
// member. They are constexpr, so the table needs no code to run at start-up.
template <auto Member>
constexpr IniKey Value(std::u16string_view name, DefaultText defaultText)
{
    return {name, defaultText, &ReadValue<Member>, &Write<Member>};
}

// The default text and WhenNoNumber are given separately: tpShowCurrentMove has "1" for a missing
// key but false for unreadable text.
template <auto Member, bool WhenNoNumber>
constexpr IniKey Flag(std::u16string_view name, DefaultText defaultText)
{
    return {name, defaultText, &ReadFlag<Member, WhenNoNumber>, &Write<Member>};
}

// The default text is fixed to "1", the same choice that ReadChoice falls back to.
template <auto Member, std::int32_t Count>
constexpr IniKey Choice(std::u16string_view name)
{
    return {name, u"1", &ReadChoice<Member, Count>, &Write<Member>};
}

// The default text is only for a missing key; ReadWithin doesn't use it for unreadable text.
template <auto Member, auto Minimum, auto Maximum>
constexpr IniKey Within(std::u16string_view name, DefaultText defaultText)
{
    return {name, defaultText, &ReadWithin<Member, Minimum, Maximum>, &Write<Member>};
}

template <auto Member>
constexpr IniKey Color(std::u16string_view name, DefaultText defaultText)
{
    return {name, defaultText, &ReadColor<Member>, &Write<Member>};
}

// A new row needs its place chosen with care where its reader depends on another setting, as the
// tlTip rows do on the tlAx rows. The row of tpSweepForceUseLists has no writer, so whoever writes
// the table must test the pointer before calling it.
constexpr IniKey table[] = {
    Value<&S::liniarAxisReversalThresholdAngle>(u"ToolpathLiniarAxisReversalThresholdAngle", u"150.0"),
    Value<&S::rotaryAxisReversalThresholdAngle>(u"ToolpathRotaryAxisReversalThresholdAngle", u"0.1"),
    Choice<&S::renderingMode, 2>(u"tpDrawMode"),
    Choice<&S::complRenderingMode, 4>(u"tpComplDrawMode"),
    Choice<&S::toolpathPosition, 2>(u"tpPosition"),
    Choice<&S::sweepQuality, 6>(u"tpSweepQuality"),
    {u"tpSweepForceUseLists", u"0", &ReadFlag<&S::sweepForceUseLists, false>, nullptr},
    Flag<&S::layerIntervalEnabled, false>(u"tpLayerIntervalEnabled", u"0"),
    Flag<&S::layerThicknessManual, false>(u"tpLayerThicknessManual", u"0"),
    Value<&S::manualLayerThickness>(u"tpManualLayerThickness", u"1.0"),
    Flag<&S::sectionBySingleLayerEnabled, false>(u"tpSectioningBySingleLatyerIntervalEnabled", u"0"),
    Value<&S::singleLayerValue>(u"tpSingleLayerValue", u"1"),
    Flag<&S::upperLayerEnabled, true>(u"tpUpperLayerEnabled", u"1"),
    Value<&S::upperLayerValue>(u"tpUpperLayerValue", u"2"),
    Flag<&S::upperLayerShown, true>(u"tpUpperLayerShown", u"1"),
    Color<&S::upperLayerColor>(u"tpUpperLayerColor", u"0,1,0"),
    Flag<&S::lowerLayerEnabled, true>(u"tpLowerLayerEnabled", u"1"),
    Value<&S::lowerLayerValue>(u"tpLowerLayerValue", u"0"),
    Flag<&S::lowerLayerShown, true>(u"tpLowerLayerShown", u"1"),
    Color<&S::lowerLayerColor>(u"tpLowerLayerColor", u"0,0,1"),
    {u"tpSectionNormal", u"0,0,1", &ReadSectionNormal, &Write<&S::sectionNormal>},
    Value<&S::sectionPlaneTransparency>(u"tpSectionPlaneTransparency", u"0.3"),
    Flag<&S::currentLayerEnabled, false>(u"tpCurrentLayerEnabled", u"0"),
    Flag<&S::currentMoveEnabled, false>(u"tpShowCurrentMove", u"1"),
    Flag<&S::toolAxisEnabled, false>(u"tpShowToolAxis", u"0"),
    Flag<&S::toolTipPointsEnabled, false>(u"tpShowToolTipPoints", u"0"),
    Flag<&S::leadEnabled, false>(u"tpShowLeads", u"1"),
    Flag<&S::linkEnabled, false>(u"tpShowLinks", u"1"),
    Flag<&S::thickenOperationEnabled, false>(u"tpShowThickenOperation", u"0"),
    {u"OperationNumberLegacyMode", u"1", &ReadLegacyMode, &Write<&S::operationNumberLegacyMode>},
    Within<&S::segmentsBeforeTool, 0, 100000>(u"segmentsBeforeTool", u"20"),
    Within<&S::segmentsAfterTool, 0, 100000>(u"segmentsAfterTool", u"20"),
    Within<&S::toolAxisLength, 0.001F, 1000.F>(u"toolAxisLength", u"10"),
    Flag<&S::toolAxisByRadius, true>(u"toolAxisByToolRadius", u"1"),
    Flag<&S::toolAxisVectorColorAuto, true>(u"toolAxisVectorColorAuto", u"1"),
    Flag<&S::toolPathPointsColorAuto, true>(u"toolPathPointsColorAuto", u"1"),
    {u"tlAxRed", u"0.686", ReadToolAxisPart<0>, &WritePart<&S::toolAxisColor, 0>},
    {u"tlAxGreen", u"0.78", ReadToolAxisPart<1>, &WritePart<&S::toolAxisColor, 1>},
    {u"tlAxBlue", u"0.84", ReadToolAxisPart<2>, &WritePart<&S::toolAxisColor, 2>},
    {u"tlTipRed", u"0.196", ReadToolTipPart<0>, &WritePart<&S::toolTipColor, 0>},
    {u"tlTipGreen", u"0.33", ReadToolTipPart<1>, &WritePart<&S::toolTipColor, 1>},
    {u"tlTipBlue", u"0.42", ReadToolTipPart<2>, &WritePart<&S::toolTipColor, 2>},
    Within<&S::toolTipSize, 0.1F, 100.F>(u"tlTipSize", u"4.0"),
    Within<&S::normalSegmentWidth, 1.F, 10.F>(u"tpNormalSegmentWidth", u"1.5"),
    Flag<&S::compatibilityRenderMode, false>(u"tpCompatibilityRenderMode", u"0"),
};

} // namespace

// Refers to the table without copying it. Both are constant and last as long as the program.
const std::span<const IniKey> iniKeys = table;

} // namespace tpgraphic
