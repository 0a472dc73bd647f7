/*
 * Builds pairs of functions that carry settings between an ini section and the parameters, mostly
 * where one key and one form are not enough. Reads look for the newer keys and, where these are
 * missing, derive the value from older ones; writes use the newer keys. The functions run long
 * after they are made, so they hold copies of their keys and of the settings they combine. Some
 * depend on parameters that others have set before, so the order in which settings are read
 * matters.
 */
#include <rovan/settings/inirules.h>

#include <rovan/settings/iniforms.h>
#include <rovan/settings/makeinisetting.h>
#include <rovan/settings/tolerances.h>
#include <rovan/settings/vxRovanIniParams.h>

#include <misc/core/vxException.h>
#include <misc/files/vxFileName.h>

#include <algorithm>
#include <array>
#include <cmath>

using namespace iniforms;
using Params = vxRovanIniParams;

namespace inirules
{
namespace
{

// Tolerances

constexpr double OldestTolerance = 0.1;

/// Nothing when the key is missing.
std::optional<double> FindDecimal(const IniSection& section, const char16_t* key)
{
    // The text stands for a missing key, so an entry of exactly "-1001" counts as missing too. The
    // comparison is by text: "-1001.0" would be read as a number.
    constexpr char16_t Missing[] = u"-1001";
    const misc::vxstring text = section.Read(key, Missing);
    return text == Missing ? std::nullopt : std::optional(misc::FromString<double>(text));
}

// Derives the three newer values from the older keys; ReadTolerances calls it when none of the
// newer keys exists. A lone "colldettolerance" of 0.05 gives a target tolerance of 0.05, with STL
// tolerance and offset 0. Once a part tolerance or an offset is there, these two describe the
// target, and the check's tolerance only serves to work out the STL tolerance.
void ReadOldTolerances(Params& params, const IniSection& section)
{
    const std::optional<double> check = FindDecimal(section, u"colldettolerance");
    const std::optional<double> part = FindDecimal(section, u"parttolerance");
    const std::optional<double> offset = FindDecimal(section, u"partoffset");
    const double tolerance = check.value_or(OldestTolerance);
    if (!part && !offset)
    {
        constexpr double Nothing = 1e-12;
        // A check tolerance of 0 becomes 0.1 here. In the case below it goes into the conversion
        // as 0.
        params.SetTargetTolerance(std::abs(tolerance) <= Nothing ? OldestTolerance : tolerance);
        params.SetSTLTolerance(0);
        params.SetTargetOffset(0);
        return;
    }
    params.SetTargetTolerance(part.value_or(0));
    params.SetTargetOffset(offset.value_or(0));
    // The part may be coarser than the check. No tolerance is negative, and the application would refuse to start.
    params.SetSTLTolerance(std::max(0.0, ConvertToSTLTolerance(tolerance, offset.value_or(0), part.value_or(0))));
}

void ReadTolerances(Params& params, const IniSection& section)
{
    const std::optional<double> target = FindDecimal(section, u"targettolerance");
    const std::optional<double> stl = FindDecimal(section, u"stltolerance");
    const std::optional<double> offset = FindDecimal(section, u"targetoffset");
    // One newer key is enough to rule out the older ones. With only "stltolerance" at 0.02, the
    // target tolerance and the offset become 0, whatever "parttolerance" or "partoffset" say.
    if (!target && !stl && !offset)
        return ReadOldTolerances(params, section);
    params.SetTargetTolerance(target.value_or(0));
    params.SetSTLTolerance(stl.value_or(0));
    params.SetTargetOffset(offset.value_or(0));
}

// Colours

using ColorKeys = std::array<const char16_t*, 3>;

// Each component is looked up on its own, so a section with only the red key keeps the default's
// green and blue. The default is printed and parsed like an entry, which limits it to six
// decimals.
misc::vxColor ReadColor(const IniSection& section, const ColorKeys& keys, const misc::vxColor& defaultColor)
{
    const auto read = [&](const char16_t* key, float defaultValue)
    { return misc::FromString<float>(section.Read(key, misc::ToString(defaultValue, 0))); };
    return {read(keys[0], defaultColor.GetRed()),
            read(keys[1], defaultColor.GetGreen()),
            read(keys[2], defaultColor.GetBlue())};
}

void WriteColor(IniSection& section, const ColorKeys& keys, const misc::vxColor& color)
{
    section.Write(keys[0], misc::ToString(color.GetRed(), 0));
    section.Write(keys[1], misc::ToString(color.GetGreen(), 0));
    section.Write(keys[2], misc::ToString(color.GetBlue(), 0));
}

// The member pointer is resolved when the setting reads or writes, not when it is made. Missing
// components come from an empty vxColor, not from the setting's own default. The keys are captured
// as a copy of the array, as callers pass a temporary one.
IniSetting MakeColor(const ColorKeys& keys, const rovan::Setting<misc::vxColor> rovan::SettingList::* setting)
{
    const auto read = [=](Params& params, const IniSection& section)
    { params.Set(rovan::SettingList::Get().*setting, ReadColor(section, keys, {})); };
    const auto write = [=](const Params& params, IniSection& section)
    { WriteColor(section, keys, params.Get(rovan::SettingList::Get().*setting)); };
    return {read, write};
}

using Colors = std::vector<misc::vxColor>;

// One row for each axis, in the order of the colour list. The loops index this table by the size
// of that list, so a list must not have more than three colours.
constexpr ColorKeys CrossKeys[] = {
    {u"crossxred", u"crossxgreen", u"crossxblue"},
    {u"crossyred", u"crossygreen", u"crossyblue"},
    {u"crosszred", u"crosszgreen", u"crosszblue"},
};

Colors GetUsualCross()
{
    return rovan::SettingList::Get().crossColors.defaultValue;
}

/// Of any components.
Colors ReadCross(const IniSection& section)
{
    // The copy gives the result its length, and each component without an entry its value.
    Colors colors = GetUsualCross();
    for (std::size_t axis = 0; axis < colors.size(); ++axis)
        colors[axis] = ReadColor(section, CrossKeys[axis], colors[axis]);
    return colors;
}

// Rebuilds the colour through the setters, so that whatever they enforce also holds for components
// that ReadColor handed straight to the constructor.
misc::vxColor Check(const misc::vxColor& color)
{
    misc::vxColor checked;
    checked.SetRed(color.GetRed());
    checked.SetGreen(color.GetGreen());
    checked.SetBlue(color.GetBlue());
    return checked;
}

// Tells the write in MakeCrossColors whether the section already gives the usual colours, be it by
// missing entries or by equal ones. Text that is no number counts as different, so that write
// replaces it instead of failing.
bool ReadsUsualCross(const IniSection& section)
{
    try
    {
        return ReadCross(section) == GetUsualCross();
    }
    catch (const misc::vxException&)
    {
        return false; // no numbers
    }
}

// Gradient

constexpr ColorKeys StartKeys = {u"bggradientstartred", u"bggradientstartgreen", u"bggradientstartblue"};
constexpr ColorKeys EndKeys = {u"bggradientendred", u"bggradientendgreen", u"bggradientendblue"};

/// By their numbers less 1.
constexpr std::array<std::u16string_view, 6> GradientTypes = {
    u"horizontal",
    u"vertical",
    u"diagonal_falling",
    u"diagonal_ascending",
    u"two_thirds_of_startcolor",
    u"one_half_of_startcolor",
};

/// The last one also for text that names none.
std::uint32_t ParseGradientType(const misc::vxstring& name)
{
    // The search leaves out the last name, so a failed search ends on it: "vertical" is found at
    // index 1 and gives 2, while unknown text ends at index 5 and gives 6.
    const auto last = GradientTypes.end() - 1;
    return static_cast<std::uint32_t>(std::find(GradientTypes.begin(), last, name.View()) - GradientTypes.begin()) + 1;
}

misc::vxstring PrintGradientType(std::uint32_t type)
{
    // Type 0 has to be caught before the subtraction, which would wrap it to a huge index.
    if (type < 1 || type > GradientTypes.size())
        throw misc::vxException(0, u"Unknown gradient type.");
    return GradientTypes[type - 1];
}

// Files

bool IsUsualResourceLibrary(const misc::vxstring& path)
{
    return misc::vxFileName(path, false) == misc::vxFileName(Params::GetUsualResourceFileName(), false);
}

} // namespace

IniSetting MakeDisplayUnits()
{
    using Units = measures::vxUnitsFactory;
    // Text other than the two names leaves the parameters as they are, so a unit system set before
    // stays.
    const auto read = [](Params& params, const IniSection& section)
    {
        const misc::vxstring name = section.Read(u"displayunitsystem", {});
        if (name == u"metric")
            params.SetDisplayUnitSystem(Units::Metric);
        else if (name == u"inch")
            params.SetDisplayUnitSystem(Units::Inch);
    };
    const auto write = [](const Params& params, IniSection& section)
    {
        // Without a unit system nothing is written, and an entry that is already there stays.
        if (params.HasDisplayUnitSystem())
            section.Write(u"displayunitsystem", params.GetDisplayUnitSystem() == Units::Metric ? u"metric" : u"inch");
    };
    return {read, write};
}

IniSetting MakeCollisionMode()
{
    using Collisions = vxRovanCollisionDetectionParameters;
    const auto readFlag = [](const IniSection& section, const char16_t* key)
    { return Flag.parse(section.Read(key, u"0"), false); };
    const auto read = [=](Params& params, const IniSection& section)
    {
        constexpr int Missing = -1;
        // An entry of -1 is the same as none. Text that is no number gives 0, not -1, so it
        // doesn't lead to the older switch below.
        int mode = Whole<int>.parse(section.Read(u"CollisionDetectionMode", u"-1"), Missing);
        // This switch goes before the mode: with "CollisionDetectionMode" at 0 and the switch at
        // 1, the mode is Interpolated. "betweenmovescollcontrolenabled" counts only when neither
        // decides.
        if (readFlag(section, u"LengthBasedModeInterpolatedCollisionCheckingEnabled"))
            mode = Collisions::Interpolated;
        else if (mode == Missing)
            mode = readFlag(section, u"betweenmovescollcontrolenabled") ? Collisions::Dynamic : Collisions::Discrete;
        // Only the mode changes in this copy, so limits that other settings have put there, such
        // as the greatest distance, survive.
        Collisions collisions = params.GetCollisionDetectionParameters();
        collisions.SetMode(static_cast<Collisions::CollisionDetectionMode>(mode));
        params.SetCollisionDetectionParameters(collisions);
    };
    const auto write = [](const Params& params, IniSection& section)
    { section.Write(u"CollisionDetectionMode", Whole<int>.print(params.GetCollisionDetectionParameters().GetMode())); };
    return {read, write};
}

IniSetting MakeTolerances()
{
    const auto write = [](const Params& params, IniSection& section)
    {
        // All three are written even when they are 0. The next read then finds the newer keys and
        // doesn't turn to older ones that may still stand in the section.
        section.Write(u"targettolerance", misc::ToString(params.GetTargetTolerance(), 0));
        section.Write(u"stltolerance", misc::ToString(params.GetSTLTolerance(), 0));
        section.Write(u"targetoffset", misc::ToString(params.GetTargetOffset(), 0));
    };
    return {ReadTolerances, write};
}

IniSetting MakeBackgroundType()
{
    using Background = mmedia::vxOpenGLBackgroundImage;
    const auto read = [](Params& params, const IniSection& section)
    {
        constexpr int Missing = -1;
        int type = Whole<int>.parse(section.Read(u"bgtype", u"-1"), Missing);
        if (type == Missing)
        {
            // With neither key the type is Gradient, because the older switch counts as 1 when
            // missing. Only an entry other than 1, such as "0", gives Color.
            const bool hasGradient = Flag.parse(section.Read(u"bggradientenabled", u"1"), true);
            type = hasGradient ? Background::Gradient : Background::Color;
        }
        params.SetBgType(static_cast<Background::bgType>(type));
    };
    const auto write = [](const Params& params, IniSection& section)
    { section.Write(u"bgtype", Whole<int>.print(params.GetBgType())); };
    return {read, write};
}

IniSetting MakeGradient()
{
    const auto read = [](Params& params, const IniSection& section)
    {
        const std::uint32_t type = ParseGradientType(section.Read(u"bggradienttype", {}));
        // These defaults run from white to a light grey, and hold for each component by itself.
        const misc::vxColor start = ReadColor(section, StartKeys, {1, 1, 1});
        const misc::vxColor end = ReadColor(section, EndKeys, {0.666667f, 0.666667f, 0.666667f});
        params.SetBgGradient({type, start, end});
    };
    const auto write = [](const Params& params, IniSection& section)
    {
        const mmedia::vxColorGradient& gradient = params.GetBgGradient();
        // This comes first because it throws for an unknown type; the section then has no
        // half-written gradient.
        section.Write(u"bggradienttype", PrintGradientType(gradient.GetType()));
        WriteColor(section, StartKeys, gradient.GetStartColor());
        WriteColor(section, EndKeys, gradient.GetEndColor());
    };
    return {read, write};
}

IniSetting MakeBackgroundColor()
{
    return MakeColor({u"bgred", u"bggreen", u"bgblue"}, &rovan::SettingList::backgroundColor);
}

IniSetting MakeTextColor()
{
    return MakeColor({u"graphicsViewColorRed", u"graphicsViewColorGreen", u"graphicsViewColorBlue"},
                     &rovan::SettingList::textColor);
}

IniSetting MakeCrossColors()
{
    const auto read = [](Params& params, const IniSection& section)
    {
        Colors colors = ReadCross(section);
        // Checking happens only here. ReadsUsualCross compares unchecked components, so an entry
        // that becomes a usual colour only by checking still counts as different when writing.
        std::transform(colors.begin(), colors.end(), colors.begin(), Check);
        params.SetCoordinateSystemColor(colors);
    };
    const auto write = [](const Params& params, IniSection& section)
    {
        const Colors& colors = params.GetCoordinateSystemColor();
        // Usual colours alone are no reason to skip the write. If the section still has
        // "crossxgreen" at 0.5, leaving it would bring that colour back at the next read, so all
        // components are written over it.
        if (colors == GetUsualCross() && ReadsUsualCross(section))
            return;
        for (std::size_t axis = 0; axis < colors.size(); ++axis)
            WriteColor(section, CrossKeys[axis], colors[axis]);
    };
    return {read, write};
}

IniSetting MakeCrossCube()
{
    constexpr char16_t Key[] = u"coordinatesystemcubeenabled";
    const auto read = [=](Params& params, const IniSection& section)
    {
        // The default comes from the parameters, not from the section, so the setting for the
        // cross has to be read before this one. Otherwise the cube would follow an outdated state.
        const bool hasCross = params.IsCoordinateSystemDisplayEnabled();
        params.SetCoordinateSystemCubeEnable(Flag.parse(section.Read(Key, Flag.print(hasCross)), hasCross));
    };
    const auto write = [=](const Params& params, IniSection& section)
    { section.Write(Key, Flag.print(params.IsCoordinateSystemCubeEnabled())); };
    return {read, write};
}

IniSetting MakeResources()
{
    constexpr char16_t Key[] = u"resourcefilename";
    const auto read = [=](Params& params, const IniSection& section)
    { params.SetResourceFileName(section.Read(Key, {})); };
    const auto write = [=](const Params& params, IniSection& section)
    {
        const misc::vxstring& path = params.GetResourceFileName();
        // An empty path takes the entry away. The Read below can still find a name, for instance
        // among defaults, and then an entry is written after all to override it.
        if (path.empty())
            section.Remove(Key);
        const bool isUsual = path.empty() || IsUsualResourceLibrary(path);
        // The usual library gets an entry only where reading finds some name already. What is
        // written is the given member of the setting, not the path tested above.
        if (!isUsual || !section.Read(Key, {}).empty())
            section.Write(Key, params.Get(rovan::SettingList::Get().resources).given);
    };
    return {read, write};
}

IniSetting MakeLayoutFile()
{
    return MakeIniSetting(u"layoutfilename",
                          Text,
                          std::mem_fn(&Params::GetPathToLayout),
                          std::mem_fn(&Params::SetPathToLayout),
                          {},
                          {.store = Store::UnlessRead});
}

IniSetting MakeCoreEngine()
{
    const IniSetting engine = MakeIniSetting(u"coreEngine",
                                             StrictWhole<std::int32_t>,
                                             std::mem_fn(&Params::GetCoreEngine),
                                             std::mem_fn(&Params::SetCoreEngine),
                                             0);
    const IniSetting integration = MakeIniSetting(u"DemsaIntegrateInOpenGLArena",
                                                  StrictWhole<std::int32_t>,
                                                  std::mem_fn(&Params::GetDemsaIntegrateInOpenGLArena),
                                                  std::mem_fn(&Params::SetDemsaIntegrateInOpenGLArena),
                                                  1);
    const IniSetting both = Join(std::array{engine, integration});
    const auto write = [=](const Params& params, IniSection& section)
    {
        // An engine other than 0 has both keys handled by their own settings. For 0 both entries
        // go, so the value of the integration is not kept in the section.
        if (params.GetCoreEngine() != 0)
        {
            both.write(params, section);
            return;
        }
        // The removal has to come before WriteUnlessRead, which should judge by what is found
        // without the section's own entry.
        section.Remove(u"coreEngine");
        section.Remove(u"DemsaIntegrateInOpenGLArena");
        section.WriteUnlessRead(u"coreEngine", u"0", u"0"); // "defaults" may name one
    };
    return {both.read, write};
}

IniSetting Join(std::span<const IniSetting> settings)
{
    // The span only views the caller's array, which in MakeCoreEngine is a temporary that is gone
    // when Join has returned. The functions below therefore need their own copy. They go through
    // it in the given order, so a later setting sees what earlier ones have set, and an exception
    // keeps the rest from running.
    const std::vector<IniSetting> all(settings.begin(), settings.end());
    const auto read = [=](Params& params, const IniSection& section)
    {
        for (const IniSetting& setting : all)
            setting.read(params, section);
    };
    const auto write = [=](const Params& params, IniSection& section)
    {
        for (const IniSetting& setting : all)
            setting.write(params, section);
    };
    return {read, write};
}

double GetMaxDistance(const vxRovanCollisionDetectionParameters& collisions)
{
    return collisions.GetInterpolatedCheckingParameters().GetMaxDistance();
}

void SetMaxDistance(vxRovanCollisionDetectionParameters& collisions, double distance)
{
    // The limits are changed in a copy and put back whole, so the greatest angle stays as it was.
    // A distance of -5 is stored as 5.
    auto limits = collisions.GetInterpolatedCheckingParameters();
    limits.SetMaxDistance(std::abs(distance));
    collisions.SetInterpolatedCheckingParameters(limits);
}

double GetMaxAngleChange(const vxRovanCollisionDetectionParameters& collisions)
{
    return collisions.GetInterpolatedCheckingParameters().GetMaxAngleChange();
}

void SetMaxAngleChange(vxRovanCollisionDetectionParameters& collisions, double angle)
{
    // As with the distance, the other limit survives, and an angle of -3 is stored as 3.
    auto limits = collisions.GetInterpolatedCheckingParameters();
    limits.SetMaxAngleChange(std::abs(angle));
    collisions.SetInterpolatedCheckingParameters(limits);
}

} // namespace inirules
