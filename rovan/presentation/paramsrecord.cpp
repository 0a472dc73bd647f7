/*
 * Lays out the parameters of a presentation as a plain sequence of fields. Shared functions list
 * groups of fields for both directions: a writer takes the values from the params, a reader puts
 * them there. The order of the calls is the format, and version numbers say from when on a file
 * has a field. Forms that only old files have are handled by functions or branches for reading.
 * The collision checks are gathered in an object of their own and handed over last, as later
 * fields still change them.
 */
#include <rovan/presentation/paramsrecord.h>

#include <concepts>

namespace
{

using Params = vxRovanPresentationParams;
using Checks = vxRovanCollisionDetectionParameters;

// Branches under it are compiled for the reader alone, since they call Take and setters, which the
// writer's const params don't allow.
template <class Archive>
constexpr bool IsReading = std::remove_cvref_t<Archive>::IsReading;

/// One of the settings that all records have. A number that is none changes nothing.
template <class Object, class T>
auto Of(Object& params, const rovan::Setting<T>& setting)
{
    // The setting is held by reference, so it has to outlive the property. On reading, a colour
    // goes through CheckColor, and in place of infinity or NaN the value that the params already
    // have is set again.
    return cadcam::Property(
        params,
        [&setting](const Params& from) { return from.Get(setting); },
        [&setting](Params& to, const T& value)
        {
            if constexpr (std::same_as<T, misc::vxColor>)
                to.Set(setting, CheckColor(value));
            else if constexpr (std::floating_point<T>)
                to.Set(setting, std::isfinite(value) ? value : to.Get(setting));
            else
                to.Set(setting, value);
        });
}

/// What one view shows or follows, stored as another type.
template <class Stored, class Object, class T>
auto OfView(Object& params, const rovan::Setting<rovan::PerView<T>>& setting, int view)
{
    // The setting keeps all views together, so one is changed by taking all, replacing one and
    // setting all again. With {1, 1, 1, 1} and 0 read for view 2, {1, 1, 0, 1} is set.
    const auto index = static_cast<std::size_t>(view);
    return cadcam::Property(
        params,
        [&setting, index](const Params& from) { return static_cast<Stored>(from.Get(setting)[index]); },
        [&setting, index](Params& to, Stored value)
        {
            rovan::PerView<T> values = to.Get(setting);
            values[index] = static_cast<T>(value);
            to.Set(setting, values);
        });
}

void ListFiles(auto& archive, auto& params)
{
    archive(cadcam::Property(params, &Params::GetMachineDefinitionFileName, &Params::SetMachineDefinitionFileName),
            cadcam::Property(params, &Params::UsingSIMFile, &Params::SetUsingSIMFile),
            cadcam::Property(params, &Params::GetNCFileName, &Params::SetNCFileName),
            cadcam::Property(params, &Params::GetResourceFileName, &Params::SetResourceFileName),
            cadcam::Property(params, &Params::GetVerifierFileName, &Params::SetVerifierFileName),
            cadcam::Property(params, &Params::GetVerifierGUIFileName, &Params::SetVerifierGUIFileName));
    // The field of version 249 stands before that of 245. A file of version 247 has only the
    // second, and sorting these calls by number would misread newer files.
    archive.Since(
        249,
        cadcam::Property(params, &Params::GetVerifierGUIResourceFileName, &Params::SetVerifierGUIResourceFileName));
    archive.Since(245,
                  cadcam::Property(params, &Params::GetVerifierGUIIniFileName, &Params::SetVerifierGUIIniFileName));
}

void WriteUnits(cadcam::RecordWriter& writer, const Params& params)
{
    const Params::Units& units = params.GetDisplayUnitSystem();
    writer(!units.IsNull());
    if (units)
        writer(*units);
}

void ReadUnits(cadcam::RecordReader& reader, Params& params)
{
    if (reader.Take<bool>())
        params.SetDisplayUnitSystem(
            misc::MakeAutoPointer<measures::vxUnitsFactory::Units>(reader.Take<measures::vxUnitsFactory::Units>()));
}

/// Without the first field, whether there are checks at all.
void ListChecks(auto& archive, cadcam::Record<Checks> auto& checks)
{
    archive(cadcam::Property(checks, &Checks::GetMode, &Checks::SetMode),
            cadcam::Property(checks,
                             &Checks::IsObjectComponentsCollisionDetailsComputingEnabled,
                             &Checks::SetObjectComponentsCollisionDetailsComputingEnabled));
    // Has to stay behind the mode: true replaces the mode just read by Interpolated, while false
    // leaves it alone. Writing gives false, which keeps the field's place.
    archive.Since(424,
                  cadcam::Property(
                      checks,
                      [](const Checks&) { return false; }, // the mode says it
                      [](Checks& to, bool isInterpolated)
                      {
                          if (isInterpolated)
                              to.SetMode(Checks::Interpolated);
                      }));
    archive(cadcam::Property(
        checks,
        [](const Checks& from)
        {
            const auto& steps = from.GetInterpolatedCheckingParameters();
            return std::pair(steps.GetMaxDistance(), steps.GetMaxAngleChange());
        },
        [](Checks& to, const std::pair<double, double>& steps)
        { to.SetInterpolatedCheckingParameters({steps.first, steps.second}); }));
    archive.Since(855,
                  cadcam::Property(checks,
                                   &Checks::IsCCWithWorkpieceEnabledWhenVerifierEnabled,
                                   &Checks::EnableCCWithWorkpieceWhenVerifierEnabled),
                  cadcam::Property(checks, &Checks::IsCollisionColoringEnabled, &Checks::EnableCollisionColoring));
    archive.Since(993,
                  cadcam::Property(checks,
                                   &Checks::IsCollisionColoringForTailstockWarningsEnabled,
                                   &Checks::EnableCollisionColoringForTailstockWarnings));
}

// Both callers get here only if the checks are enabled. Otherwise the file has none of these
// fields, and the params keep their values.
void ListTolerances(auto& archive, auto& params)
{
    archive.Since(251, Of(params, params.List().stlTolerance), Of(params, params.List().targetOffset));
    archive(Of(params, params.List().targetTolerance));
}

void WriteChecks(cadcam::RecordWriter& writer, const Params& params)
{
    const Checks& checks = params.GetCollisionDetectionParameters();
    writer(checks.IsCollisionControlEngineEnabled());
    if (!checks.IsCollisionControlEngineEnabled())
        return;
    ListChecks(writer, checks);
    ListTolerances(writer, params);
}

/// Later fields of old files change them further.
Checks ReadChecks(cadcam::RecordReader& reader, Params& params)
{
    Checks checks;
    checks.EnableCollisionControlEngine(reader.Take<bool>());
    if (!checks.IsCollisionControlEngineEnabled())
        return checks;
    // Older files have a single flag instead of the fields of ListChecks: true for Dynamic, false
    // for Discrete. The tolerances follow in either case.
    if (reader.IsSince(413))
        ListChecks(reader, checks);
    else
        checks.SetMode(reader.Take<bool>() ? Checks::Dynamic : Checks::Discrete);
    ListTolerances(reader, params);
    return checks;
}

void ListCameras(auto& archive, auto& params)
{
    // A file of version 1112 has the camera of view 0 alone; the other views keep those they have.
    const int count = archive.IsSince(1113) ? Params::ViewCount : 1;
    for (int view = 0; view < count; ++view)
        archive(cadcam::Property(
            params,
            [view](const Params& from) { return from.GetCapturedView(view); },
            [view](Params& to, const vxRovanView& camera) { to.SetCapturedView(camera, view); }));
}

/// Keys and buttons of the mouse, which have files of their own now.
void SkipBindings(cadcam::RecordReader& reader)
{
    if (reader.IsSince(839))
        return;
    // The count has to be exact, or the caption behind the bindings is read from the wrong place.
    // A file of version 300 has 32 + 3 + 3 + 1 = 39 entries, one of version 838 has 41.
    int count = 26 + 6;
    for (const auto& [version, more] : {std::pair{223U, 3}, {259U, 3}, {278U, 1}, {349U, 1}, {732U, 1}})
        if (reader.IsSince(version))
            count += more;
    for (; count > 0; --count)
    {
        static_cast<void>(reader.Take<std::uint32_t>());
        static_cast<void>(reader.Take<std::uint16_t>());
    }
}

template <class Archive>
void ListBackground(Archive& archive, auto& params)
{
    const rovan::SettingList& list = params.List();
    archive(Of(params, list.backgroundColor));
    // Before version 443 one flag stood here for all these fields: true for a gradient, false for
    // a plain colour. Position, image and icons then stay as they are.
    if (archive.IsSince(443))
        archive(Of(params, list.backgroundType),
                Of(params, list.backgroundPosition),
                Of(params, list.backgroundImage),
                cadcam::Property(params, &Params::GetCustomIconsDLLFileName, &Params::SetCustomIconsDLLFileName));
    else if constexpr (IsReading<Archive>)
        params.SetBgType(archive.template Take<bool>() ? mmedia::vxOpenGLBackgroundImage::Gradient
                                                       : mmedia::vxOpenGLBackgroundImage::Color);
    archive(Of(params, list.backgroundGradient), Of(params, list.multisample), Of(params, list.smoothAngle));
}

template <class Archive>
void ListOverlays(Archive& archive, auto& params)
{
    const rovan::SettingList& list = params.List();
    archive(Of(params, list.showsCross));
    // Files before version 822 don't say whether the cube is shown, so it first follows the
    // coordinate system. The cube's own field, if there is one, then overrides this.
    if constexpr (IsReading<Archive>)
        params.SetCoordinateSystemCubeEnable(params.IsCoordinateSystemDisplayEnabled());
    archive.Since(822, Of(params, list.showsCube));
    archive(Of(params, list.showsRuler));
    // ReadLook comes here from version 171 on, so files of 171 to 176 end this group early. The
    // return keeps the unconditional fields below from being taken, which these files don't have.
    if constexpr (IsReading<Archive>)
        if (!archive.IsSince(177))
        {
            params.SetCoordinateSystemPosition(mmedia::vxScreenPosition::BottomLeft);
            params.SetReferenceRulerPosition(mmedia::vxScreenPosition::BottomRight);
            params.SetAnimationEffectsLength(600);
            params.SetToolbarTipStyle(0);
            return;
        }
    archive(Of(params, list.crossPosition), Of(params, list.rulerPosition));
    archive.Since(1090, Of(params, list.showsGrid), Of(params, list.spacesGrid), Of(params, list.gridSpacing));
    archive.Since(363, Of(params, list.showsMoveList), Of(params, list.moveListPosition));
    archive(Of(params, list.animationLength));
    archive.Since(738, Of(params, list.toolbarTipStyle));
    archive.Since(459, Of(params, list.adjustsMeshes), Of(params, list.meshAdjustmentLevel));
}

// ListFirstView and ListAllViews both use this order, so a change here moves fields in two places
// of the file.
void ListVisibleObjects(auto& archive, auto& params, int view)
{
    const rovan::SettingList& list = params.List();
    archive(OfView<std::int32_t>(params, list.showsTool, view),
            OfView<bool>(params, list.showsToolpath, view),
            OfView<std::int32_t>(params, list.showsWorkpiece, view),
            OfView<std::int32_t>(params, list.showsStock, view),
            OfView<bool>(params, list.showsInitialStock, view),
            OfView<std::int32_t>(params, list.showsHousing, view));
}

void ListFocus(auto& archive, auto& params, int view)
{
    archive(OfView<bool>(params, params.List().focusesTool, view),
            OfView<bool>(params, params.List().focusesWorkpiece, view));
}

template <class Archive>
void ListFirstView(Archive& archive, auto& params)
{
    const rovan::SettingList& list = params.List();
    ListVisibleObjects(archive, params, 0);
    if (archive.IsSince(1074))
        archive(OfView<std::int32_t>(params, list.showsFixture, 0));
    else if constexpr (IsReading<Archive>)
        params.SetShowFixture(1, 0);
    archive(Of(params, list.showsCenter));
    if (archive.IsSince(690))
        ListFocus(archive, params, 0);
    archive.Since(694, Of(params, list.showsMachineEdges), Of(params, list.showsStockEdges));
}

/// Versions that had it as a number, or not at all, have further fields for the checks.
void ReadMetrics(cadcam::RecordReader& reader, Params& params, Checks& checks)
{
    // Files of versions 256 to 280 come here. The number behind the flag isn't used, but has to be
    // taken to reach the next field.
    if (!reader.IsSince(281))
    {
        params.SetSimulationMetrics(reader.Take<bool>() ? Params::TimeBased : Params::MoveBased);
        static_cast<void>(reader.Take<float>());
        return;
    }
    reader(Of(params, params.List().metrics));
    // Versions 281 to 379 have no such field and get false, 380 to 412 have it here, and from 413
    // on it belongs to ListChecks, so nothing is changed.
    if (!reader.IsSince(380))
        checks.SetObjectComponentsCollisionDetailsComputingEnabled(false);
    else if (!reader.IsSince(413))
        checks.SetObjectComponentsCollisionDetailsComputingEnabled(reader.Take<bool>());
}

/// They came one after the other, and each needs those before it.
void ReadLook(cadcam::RecordReader& reader, Params& params, Checks& checks)
{
    if (reader.IsSince(171))
        ListOverlays(reader, params);
    if (reader.IsSince(179))
        ListFirstView(reader, params);
    reader.Since(201, cadcam::Property(params, &Params::IsEnableVerification, &Params::SetEnableVerification));
    // Versions 755 to 854 have this flag here; from 855 on it is in ListChecks.
    if (reader.IsSince(755) && !reader.IsSince(855))
        checks.EnableCollisionColoring(reader.Take<bool>());
    if (reader.IsSince(256))
        ReadMetrics(reader, params, checks);
    // The name in the file is taken only to get past it, and the params get this fixed one. Files
    // before 381 leave theirs unchanged.
    if (reader.IsSince(381))
    {
        static_cast<void>(reader.Take<misc::vxstring>());
        params.SetToolpathGraphicIniFileName(u"gui_settings.ini");
    }
}

void WriteLook(cadcam::RecordWriter& writer, const Params& params)
{
    ListOverlays(writer, params);
    ListFirstView(writer, params);
    writer(params.IsEnableVerification(), params.GetSimulationMetrics(), params.GetToolpathGraphicIniFileName());
}

template <class Archive>
void ListProgress(Archive& archive, auto& params)
{
    const rovan::SettingList& list = params.List();
    if (!archive.IsSince(756))
    {
        if constexpr (IsReading<Archive>)
            params.SetScreenPositionForSimProgressEnabled(false);
        return;
    }
    archive(Of(params, list.showsProgress));
    // The position is there only if the flag is true. On reading, this asks for the flag that the
    // call above has just set, so the two can't change places.
    if (params.IsScreenPositionForSimProgressEnabled())
        archive(Of(params, list.progressPosition));
    archive(Of(params, list.textColor));
}

// View 0 comes here a second time after ListFirstView, and on reading this later copy counts.
// Before version 1096 the other views keep what they had.
void ListAllViews(auto& archive, auto& params)
{
    if (!archive.IsSince(1096))
        return;
    archive(Of(params, params.List().showsSeveralViews), Of(params, params.List().viewsLayout));
    for (int view = 0; view < Params::ViewCount; ++view)
    {
        ListVisibleObjects(archive, params, view);
        archive(OfView<std::int32_t>(params, params.List().showsFixture, view));
        ListFocus(archive, params, view);
    }
}

void ListEnd(auto& archive, auto& params)
{
    const rovan::SettingList& list = params.List();
    archive.Since(
        537, Of(params, list.usesStlColor), Of(params, list.checksProximity), Of(params, list.safetyDistances));
    // Passes over a number of some old versions that no param takes, so that the fields behind it
    // are found.
    archive.template Drop<std::uint32_t>(537, 643);
    ListProgress(archive, params);
    archive.Since(917, Of(params, list.maxFrameRate));
    // The order is that of the file, not of the versions: 980 stands before 926, and 1104 before
    // 1044.
    archive.Since(980, Of(params, list.invalidTimeThreshold));
    archive.Since(926, Of(params, list.keepsRevolvedAppearance));
    archive.Since(987, Of(params, list.coreEngine));
    archive.Since(1104, Of(params, list.drawsEngineInArena));
    archive.Since(1044, Of(params, list.hidesCutOffWorkpiece));
    archive.Since(1088, Of(params, list.selectedStream));
    ListAllViews(archive, params);
    archive.Since(1105, Of(params, list.revolvesAllJaws));
}

} // namespace

// Builds the colour anew through the setters, since those check the range, while a colour taken
// whole from a file may hold other numbers. A red of 1.5 ends in the exception.
misc::vxColor CheckColor(const misc::vxColor& color)
{
    misc::vxColor checked;
    checked.SetRed(color.GetRed());
    checked.SetGreen(color.GetGreen());
    checked.SetBlue(color.GetBlue());
    return checked;
}

// Has to keep the order of Read. Nothing is written between background and caption, where old
// files have their bindings.
void Write(cadcam::RecordWriter& writer, const Params& params)
{
    ListFiles(writer, params);
    WriteUnits(writer, params);
    WriteChecks(writer, params);
    writer(params.GetDisableMachineConfig());
    ListCameras(writer, params);
    ListBackground(writer, params);
    writer(params.GetCaption());
    WriteLook(writer, params);
    ListEnd(writer, params);
}

void Read(cadcam::RecordReader& reader, Params& params)
{
    ListFiles(reader, params);
    ReadUnits(reader, params);
    Checks checks = ReadChecks(reader, params);
    reader(Of(params, params.List().disablesMachineConfig));
    ListCameras(reader, params);
    ListBackground(reader, params);
    SkipBindings(reader);
    params.SetCaption(reader.Take<misc::vxstring>());
    ReadLook(reader, params, checks);
    ListEnd(reader, params);
    // Only now, as ReadLook may still have changed the checks. If reading fails earlier, the
    // params keep their old checks, though other fields are set already.
    params.SetCollisionDetectionParameters(checks);
}
