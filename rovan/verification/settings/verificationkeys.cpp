/*
 * Lists the keys under which verification settings are kept as text, each with its name, the text
 * to take when it is missing, a reader, a writer and a place. The templates make readers and
 * writers for plain numbers and switches, while lists of points, colours and words have functions
 * of their own. Readers change one settings object in place, and writers give back a text, or
 * nothing when there is no fitting one. The table at the end joins them all and is handed out as a
 * span.
 */
#include <rovan/verification/settings/verificationkeys.h>

#include <misc/core/numbertext.h>
#include <misc/core/vxTokenizer.h>
#include <misc/files/inifile.h>

#include <algorithm>
#include <charconv>
#include <string>

namespace rovan
{
namespace
{

using S = VerificationSettings;
using Point = S::Point;
using Place = VerificationKey::Place;
using Written = std::optional<misc::vxstring>;
using Text = const misc::vxstring&;

// Marks keys that have no text to take when they are missing. It differs from u"", which is a text
// in itself, as for the points of the part.
constexpr const char16_t* Stays = nullptr;

// The bare type of a member, so that one template can read float and double alike.
template <auto Member>
using ValueOf = std::remove_cvref_t<decltype(S().*Member)>;

// Beware of passing a bare literal to Print: a pointer turns into bool more readily than into a
// string, so it would end up here and give 1.
misc::vxstring Print(bool value)
{
    return value ? u"1" : u"0";
}
misc::vxstring Print(std::int32_t value)
{
    return misc::ToString(value);
}
misc::vxstring Print(float value)
{
    return misc::ToString(value, 0);
}
misc::vxstring Print(double value)
{
    return misc::ToString(value, 0);
}
// Changes nothing, but lets Write serve members that are text already.
misc::vxstring Print(Text value)
{
    return value;
}
// The form "0,1,0" is what ReadPoints takes apart again.
misc::vxstring Print(const Point& value)
{
    return Print(value.x) + u"," + Print(value.y) + u"," + Print(value.z);
}
// Each point ends with a semicolon, the last one too; an empty list gives an empty text.
misc::vxstring Print(const std::vector<Point>& points)
{
    misc::vxstring text;
    for (const Point& point : points)
        text += Print(point) + u";";
    return text;
}

// The type of the member picks the Print that is used, so a member of a new type needs an overload
// of its own.
template <auto Member>
Written Write(const S& settings)
{
    return Print(settings.*Member);
}

/// Text that is no number raises.
template <auto Member>
constexpr VerificationKey Number(std::u16string_view name, const char16_t* whenMissing, Place place = Place::Common)
{
    // The member is a template argument and not a capture; only without captures can the lambda
    // become the plain function that a row holds.
    const auto read = [](S& settings, Text text) { settings.*Member = misc::FromString<ValueOf<Member>>(text); };
    return {name, whenMissing, read, &Write<Member>, place};
}

/// Text that is no number is 0.
template <auto Member>
constexpr VerificationKey Count(std::u16string_view name, const char16_t* whenMissing)
{
    const auto read = [](S& settings, Text text)
    { settings.*Member = static_cast<std::int32_t>(misc::ParseIniInt(text)); };
    return {name, whenMissing, read, &Write<Member>, Place::Common};
}

/// True for all but 0.
template <auto Member>
constexpr VerificationKey NonZero(std::u16string_view name, const char16_t* whenMissing)
{
    // A value of 2 counts as on here, but as off for Flag, so the two can't be exchanged without
    // changing how existing files are read.
    const auto read = [](S& settings, Text text) { settings.*Member = misc::ParseIniInt(text) != 0; };
    return {name, whenMissing, read, &Write<Member>, Place::Common};
}

/// True only for 1.
template <auto Member>
constexpr VerificationKey Flag(std::u16string_view name, const char16_t* whenMissing, Place place = Place::Common)
{
    const auto read = [](S& settings, Text text) { settings.*Member = misc::ParseIniInt(text) == 1; };
    return {name, whenMissing, read, &Write<Member>, place};
}

/// Stands in the file only while it is on.
template <auto Member>
constexpr VerificationKey OnlyOn(std::u16string_view name)
{
    VerificationKey key = NonZero<Member>(name, u"0");
    // Replaces the writer of NonZero, which would give 0 for a switch that is off. Here that is an
    // empty text; reading stays the same.
    key.write = [](const S& settings) -> Written { return settings.*Member ? u"1" : u""; };
    return key;
}

/// The points of a list such as "1,2,3;4,5,6;". One that isn't whole is left out.
std::vector<Point> ReadPoints(Text text)
{
    misc::vxTokenizer list(u";", u"\"", true);
    list.Tokenize(text);
    // A second tokenizer is needed because the first is still being iterated while each point is
    // split into its numbers.
    misc::vxTokenizer numbers(u",", u"\"", true);
    const auto get = [&](std::size_t index) { return misc::FromString<float>(numbers.GetToken(index)); };
    std::vector<Point> points;
    for (const misc::vxstring& each : list)
    {
        numbers.Tokenize(each);
        // Adding to the index avoids subtracting from an unsigned count that may be below 2. Of
        // "1,2,3,4,5" the first three make a point and the other two are dropped, while
        // "1,2,3,4,5,6" gives two points even without a semicolon.
        for (std::size_t index = 0; index + 2 < numbers.GetTokenCount(); index += 3)
            points.emplace_back(get(index), get(index + 1), get(index + 2));
    }
    return points;
}

// When the text holds several points, the last one counts; when it holds no whole one, such as
// "0,1", the normal stays as it was.
void ReadSectionNormal(S& settings, Text text)
{
    if (const std::vector<Point> points = ReadPoints(text); !points.empty())
        settings.sectionPlaneNormal = points.back();
}

/// Up to three numbers, each with any character behind it; what is no number is 0. Parts without text stay.
template <auto Member>
void ReadColor(S& settings, Text text)
{
    // Has to live until the end of the function, since the pointers below lead into it.
    const std::string ascii = text.ToAscii();
    const char* place = ascii.data();
    const char* const end = place + ascii.size();
    for (float Point::* const part : {&Point::x, &Point::y, &Point::z})
    {
        // std::from_chars doesn't skip leading blanks by itself.
        place = std::find_if(place, end, [](char each) { return each != ' ' && each != '\t'; });
        float& value = settings.*Member.*part;
        // Set beforehand, because std::from_chars leaves the value alone when it finds no number.
        value = 0;
        // Without a number the place doesn't move. In "0.5,x,1" red becomes 0.5, green 0 at the x,
        // and blue is then read from the comma behind it, which gives 0 as well.
        place = std::from_chars(place, end, value).ptr;
        // Nothing is left, so the other parts keep their values: "0.5,0.2" doesn't touch blue. It
        // also keeps the step below from leaving the text.
        if (place == end)
            return;
        // Steps over one character, whichever it is, so "0.5;0.2;0.1" is read just like a list
        // with commas.
        ++place;
    }
}

// Words

template <class Value>
struct Word
{
    // Views a literal, so the tables of words can be constants.
    std::u16string_view text;
    Value value;
};

using Mode = S::SelectionMode;
// Off has to stay first: ReadWordOrFirst and WriteSelectionMode both fall back on the first entry.
constexpr Word<Mode> SelectionModes[] = {
    {u"off", Mode::Off},
    {u"points", Mode::Points},
    {u"distances", Mode::Distances},
    {u"zoombox", Mode::ZoomBox},
    {u"chunkkeep", Mode::KeepChunk},
    {u"chunkdel", Mode::DeleteChunk},
    {u"chunkauto", Mode::AutomaticChunk},
    {u"chunktest", Mode::TestChunk},
    {u"chunkdelvolume", Mode::DeleteChunksByVolume},
};

using Draw = S::WorkpieceDrawModes;
// Solid has to stay first, as it stands in for words that aren't known.
constexpr Word<Draw> DrawModes[] = {
    {u"solid", Draw::Solid},
    {u"deviation", Draw::Deviation},
    {u"tool", Draw::Tool},
    {u"operation", Draw::Operation},
    {u"tplength", Draw::ToolpathLength},
    {u"height", Draw::Height},
    {u"orientation", Draw::Orientation},
    {u"chunks", Draw::Chunks},
    {u"textures", Draw::Textures},
    {u"texturescollisions", Draw::TexturesAndCollisions},
    {u"removedmaterial", Draw::RemovedMaterial},
    {u"gougeandexcess", Draw::GougeAndExcess},
};

constexpr Word<S::Units> UnitSystems[] = {
    {u"metric", measures::vxUnitsFactory::Metric},
    {u"inch", measures::vxUnitsFactory::Inch},
};

using Representation = S::WorkpieceRepresentations;
// The words for the automatic choice are left out, because they set another member; ReadModel and
// WriteModel deal with them.
constexpr Word<Representation> Representations[] = {
    {u"field", Representation::Field},
    {u"dexelblock", Representation::DexelBlock},
};

/// A word that isn't known changes nothing.
template <auto Member, const auto& Words>
void ReadWord(S& settings, Text text)
{
    // The comparison is exact, so "Off" is not taken for "off".
    const auto word = std::ranges::find(Words, text.View(), [](const auto& each) { return each.text; });
    if (word != std::end(Words))
        settings.*Member = word->value;
}

/// Nothing for a value without a word.
template <auto Member, const auto& Words>
Written WriteWord(const S& settings)
{
    const auto word = std::ranges::find(Words, settings.*Member, [](const auto& each) { return each.value; });
    return word != std::end(Words) ? Written(word->text) : std::nullopt;
}

/// A word that isn't known stands for the first.
template <auto Member, const auto& Words>
void ReadWordOrFirst(S& settings, Text text)
{
    // The first value is set in any case, and ReadWord then replaces it only if it knows the word.
    // So an unknown word resets the setting here, instead of leaving the former value.
    settings.*Member = Words[0].value;
    ReadWord<Member, Words>(settings, text);
}

// Unlike WriteWord alone, this always gives a text: a mode without a word is written as "off".
Written WriteSelectionMode(const S& settings)
{
    return WriteWord<&S::selectionMode, SelectionModes>(settings).value_or(SelectionModes[0].text);
}

// Any other word ends the automatic choice, even one that isn't known; the representation then
// stays as it was. "field" sets the simple model for good, while "auto" leaves the representation
// untouched.
void ReadModel(S& settings, Text text)
{
    settings.isModelAutomatic = text == u"auto" || text == u"extfield";
    ReadWord<&S::workpieceRepresentation, Representations>(settings, text);
}

// Both words for the automatic choice are written as "auto", so "extfield" doesn't survive reading
// and writing.
Written WriteModel(const S& settings)
{
    return settings.isModelAutomatic ? Written(u"auto")
                                     : WriteWord<&S::workpieceRepresentation, Representations>(settings);
}

/// Only one of accuracy and precision stands in the file, or nobody could tell which one counts.
template <auto Member, S::KeyTolerance Kind>
Written WriteCellSize(const S& settings)
{
    // With accuracy as the kind that counts and a value of 50, the key for accuracy gets "50" and
    // the one for precision an empty text.
    return settings.keyTolerance == Kind ? Print(settings.*Member) : misc::vxstring();
}

// Either function of a row may be null, so callers have to check: accuracy and precision have no
// reader here, and the labels' colours and transparency have no writer. The text for a missing key
// may differ from the default of the member: a missing drawMode is read as "solid", although a
// fresh settings object starts with Operation. The key "disable" is stored the other way round, so
// 0 means enabled, and dataModelEnable is on only for the exact text "1".
constexpr VerificationKey table[] = {
    OnlyOn<&S::gougesAfterFastForward3>(u"enableGetGougesAfterFFin3X"),
    OnlyOn<&S::gougesAfterFastForward5>(u"enableGetGougesAfterFFin5X"),
    OnlyOn<&S::gougesAfterFastForward32>(u"enableGetGougesAfterFFin3+2X"),
    NonZero<&S::indicatesInvalidGougeList>(u"indicateInvalidGougeList", u"0"),
    NonZero<&S::disablesMenuWindows>(u"disablemenuwindows", u"0"),

    {u"dataModel", u"extfield", &ReadModel, &WriteModel, Place::Common},
    {u"dataModelEnable",
     u"1",
     [](S& settings, Text text) { settings.isDataModelEnabled = text == u"1"; },
     &Write<&S::isDataModelEnabled>,
     Place::Common},
    NonZero<&S::checksEdge>(u"checkEdge", Stays),
    NonZero<&S::checksNCEdge>(u"checkNCEdge", Stays),
    NonZero<&S::checksArbor>(u"checkArbor", Stays),
    NonZero<&S::checksHolder>(u"checkHolder", Stays),
    NonZero<&S::cutsWithEdge>(u"cutEdge", Stays),
    NonZero<&S::cutsWithNCEdge>(u"cutNCEdge", Stays),
    NonZero<&S::cutsWithArbor>(u"cutArbor", Stays),
    NonZero<&S::cutsWithHolder>(u"cutHolder", Stays),

    Number<&S::deviationOffset>(u"GEOffsetToTarget", Stays, Place::OfProgram),
    Number<&S::deviationThreshold>(u"GERelativeThreshold", Stays, Place::OfProgram),
    Number<&S::manualStlResolution>(u"STLResolutionForManualSave", u"0", Place::OfProgram),
    Flag<&S::showsDeviationsOfUncut>(u"showGougeExcessForUncut", Stays, Place::BySession),
    Flag<&S::isSectionPlaneEnabled>(u"SectionPlaneEnable", u"0", Place::OfProgram),
    Number<&S::sectionPlaneShift>(u"SectionPlaneShift", u"0", Place::OfProgram),
    {u"SectionPlaneNormal", u"0,1,0", &ReadSectionNormal, &Write<&S::sectionPlaneNormal>, Place::OfProgram},
    {u"partPoints",
     u"",
     [](S& settings, Text text) { settings.partPoints = ReadPoints(text); },
     &Write<&S::partPoints>,
     Place::OfProgram},

    Flag<&S::changesFluteColor>(u"changeFluteColor", Stays),
    Count<&S::maxGouges>(u"maxNoOfDisplayedGouges", u"0"),
    Count<&S::maxExcesses>(u"maxNoOfDisplayedExcesses", u"0"),
    {u"accuracy", Stays, nullptr, &WriteCellSize<&S::accuracy, S::KeyTolerance::Accuracy>, Place::Common},
    {u"precision", Stays, nullptr, &WriteCellSize<&S::precision, S::KeyTolerance::Precision>, Place::Common},
    Count<&S::minSamples>(u"minsamples", Stays),
    Count<&S::mediumSamples>(u"medsamples", Stays),
    Count<&S::maxSamples>(u"maxsamples", Stays),
    Count<&S::minSamples32>(u"minsamples3+2axisDM", Stays),
    Count<&S::mediumSamples32>(u"medsamples3+2axisDM", Stays),
    Count<&S::maxSamples32>(u"maxsamples3+2axisDM", Stays),
    {u"disable",
     u"0",
     [](S& settings, Text text) { settings.isEnabled = misc::ParseIniInt(text) == 0; },
     [](const S& settings) { return Written(Print(!settings.isEnabled)); },
     Place::Common},

    {u"selectionMode", u"off", &ReadWordOrFirst<&S::selectionMode, SelectionModes>, &WriteSelectionMode, Place::Common},
    {u"labelBackColor", Stays, &ReadColor<&S::labelBackColor>, nullptr, Place::Common},
    {u"labelTextColor", Stays, &ReadColor<&S::labelTextColor>, nullptr, Place::Common},
    {u"labelTransparency", Stays, Number<&S::labelTransparency>({}, Stays).read, nullptr, Place::Common},
    NonZero<&S::adjustsPrecision>(u"precautoadjustmentenable", u"1"),
    NonZero<&S::adjustsQuality>(u"autoQualityDrawEnable", u"1"),
    {u"drawMode",
     u"solid",
     &ReadWordOrFirst<&S::drawMode, DrawModes>,
     &WriteWord<&S::drawMode, DrawModes>,
     Place::Inherited},
    Number<&S::uncutTextureWidth>(u"textureUncutWidth", u"80"),
    Number<&S::uncutTextureHeight>(u"textureUncutHeight", u"80"),
    Number<&S::cutTextureWidth>(u"textureCutWidth", u"16"),
    Number<&S::cutTextureHeight>(u"textureCutHeight", u"16"),
    Number<&S::deviationGraphicOffset>(u"deviationGraphicOffset", u"0"),
    Number<&S::toolChangeStlResolution>(u"STLResolutionForToolChangeBasedSave", u"0"),
    Flag<&S::isToolChangeStlResolutionUsed>(u"STLResolutionForToolChangeBasedSaveCheck", u"0"),
    Flag<&S::namesToolChangeStl>(u"STLNameForToolChangeBasedSave", u"0"),
    {u"STLFileNameForManualSave",
     u"",
     [](S& settings, Text text) { settings.manualStlFile = text; },
     &Write<&S::manualStlFile>,
     Place::Common},
    {u"displayunitsystem",
     Stays,
     &ReadWord<&S::displayUnits, UnitSystems>,
     &WriteWord<&S::displayUnits, UnitSystems>,
     Place::Common},
    Flag<&S::showsTextureAndCollisions>(u"ShowTexturePlusCollisions", u"0"),
    NonZero<&S::removesSmallChips>(u"RemoveSmallChipsAutoBasedOnVolume", u"0"),
    Count<&S::chipSelectionMode>(u"RemoveChipsSelectionMode", u"1"),
    Number<&S::chipVolume>(u"RemoveChipsVolumeThreshHold", u"0"),
};

} // namespace

// Only a view; the table behind it has static storage and so stays valid for as long as the
// program runs.
const std::span<const VerificationKey> verificationKeys = table;

} // namespace rovan
