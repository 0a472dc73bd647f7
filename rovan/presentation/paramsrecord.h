/*
 * Lists the fields of the camera, the colour gradient and the proximity distances in the order in
 * which the file has them, and declares the reading and writing of the whole parameters that
 * contain them. Each ListFields serves both directions: a writer uses the getters, a reader the
 * setters. On the way in, colours are checked for their range and distances for being finite.
 */
#pragma once

#include <rovan/presentation/vxRovanPresentationParams.h>

#include <cadcam/streams/RecordReader.h>
#include <cadcam/streams/RecordWriter.h>

#include <cmath>

// What the file of a presentation's parameters holds behind its header.

inline constexpr std::uint32_t PresentationMarker = 0x4C4757A0;

/// @throws misc::vxRangeException<float> for one whose parts don't lie in 0 to 1
[[nodiscard]] misc::vxColor CheckColor(const misc::vxColor& color);

// Points are cast to doubles for the file and back again, so what is stored doesn't depend on the
// type of View::Point.
void ListFields(auto& archive, cadcam::Record<vxRovanView> auto& view)
{
    using View = vxRovanView;
    using Stored = cadcam::vxTPoint3d<double>;
    const auto point = [&view](auto getter, auto setter)
    {
        return cadcam::Property(
            view,
            [getter](const View& from) { return static_cast<Stored>((from.*getter)()); },
            [setter](View& to, const Stored& value) { (to.*setter)(static_cast<View::Point>(value)); });
    };
    archive(point(&View::GetSceneCenter, &View::SetSceneCenter),
            point(&View::GetViewPoint, &View::SetViewPoint),
            point(&View::GetUpDirection, &View::SetUpDirection));
    // Top comes before bottom. Exchanging the two calls would swap these bounds for files that
    // exist already.
    archive(cadcam::Property(view, &View::GetOrthoLeft, &View::SetOrthoLeft),
            cadcam::Property(view, &View::GetOrthoRight, &View::SetOrthoRight),
            cadcam::Property(view, &View::GetOrthoTop, &View::SetOrthoTop),
            cadcam::Property(view, &View::GetOrthoBottom, &View::SetOrthoBottom),
            cadcam::Property(view, &View::GetOrthoNear, &View::SetOrthoNear),
            cadcam::Property(view, &View::GetOrthoFar, &View::SetOrthoFar));
}

namespace mmedia
{

// Stands in the namespace of vxColorGradient, so that argument-dependent lookup finds it.
void ListFields(auto& archive, cadcam::Record<vxColorGradient> auto& gradient)
{
    using Gradient = vxColorGradient;
    // CheckColor throws before the setter is called, so a bad colour leaves the gradient's old one
    // in place.
    const auto color = [&gradient](auto getter, auto setter)
    {
        return cadcam::Property(
            gradient, getter, [setter](Gradient& to, const misc::vxColor& value) { (to.*setter)(CheckColor(value)); });
    };
    archive(cadcam::Property(gradient, &Gradient::GetType, &Gradient::SetType),
            color(&Gradient::GetStartColor, &Gradient::SetStartColor),
            color(&Gradient::GetEndColor, &Gradient::SetEndColor));
}

} // namespace mmedia

void ListFields(auto& archive, cadcam::Record<vxRovanProximityDetectionParameters> auto& distances)
{
    using Distances = vxRovanProximityDetectionParameters;
    // For infinity or NaN the setter gets the current distance, so such a field changes nothing.
    const auto distance = [&distances](auto getter, auto setter)
    {
        return cadcam::Property(distances,
                                getter,
                                [getter, setter](Distances& to, const double& value)
                                { (to.*setter)(std::isfinite(value) ? value : double{(to.*getter)()}); });
    };
    // Files before version 579 lack this threshold. It becomes 0, and reading goes on with the
    // fields below.
    if (archive.IsSince(579))
        archive(distance(&Distances::GetThreshold, &Distances::SetThreshold));
    else if constexpr (std::remove_cvref_t<decltype(archive)>::IsReading)
        distances.SetThreshold(0);
    archive(cadcam::Property(distances,
                             &Distances::IsToolPartsProximityDetectionEnabled,
                             &Distances::SetToolPartsProximityDetectionEnabled),
            distance(&Distances::GetToolHolderProximityThreshold, &Distances::SetToolHolderProximityThreshold),
            distance(&Distances::GetToolArborProximityThreshold, &Distances::SetToolArborProximityThreshold),
            distance(&Distances::GetToolShaftProximityThreshold, &Distances::SetToolShaftProximityThreshold));
}

// Doesn't write PresentationMarker; that is up to the caller.
void Write(cadcam::RecordWriter& writer, const vxRovanPresentationParams& params);
/// @throws misc::vxException for a damaged file; what was read before that stays
void Read(cadcam::RecordReader& reader, vxRovanPresentationParams& params);
