/*
 * Checks start settings before storing them: negative tolerances and unknown simulation metrics
 * throw, anything else goes on to the base class. The constructor from an ini record passes its
 * values through the same setters. Their exceptions take texts from GetLocalizationHandler, which
 * needs the resource file name unless the host has set its own locale, so that name comes first.
 */
#include <rovan/settings/vxRovanStartUpParams.h>

#include <rovan/errors/vxRovanParameterException.h>
#include <rovan/messages/vxRovanLocale.h>
#include <rovan/settings/vxRovanIniParams.h>

using exceptions::vxRovanParameterException;

namespace
{

/// What a calculation may leave of zero.
constexpr double LeastTolerance = -1e-12;

}

vxRovanStartUpParams::vxRovanStartUpParams(const misc::vxstring& resourceFileName)
{
    SetResourceFileName(resourceFileName);
    SetUseStlColor(true);
}

vxRovanStartUpParams::vxRovanStartUpParams(const vxRovanIniParams& params)
    : SharedSettings(static_cast<const rovan::SharedSettings&>(params)),
      m_toolpathIniFile(params.GetToolpathGraphicIniFileName())
{
    // The shared settings copied from the ini record may bring a name along; it is dropped here.
    SetCrtKeyFileName({});
    // This has to precede the setters below, since their exceptions take the texts from this file.
    if (GetResourceFileName().empty())
        SetResourceFileName(vxRovanIniParams::GetUsualResourceFileName());

    // The ini record takes any of these.
    SetTargetTolerance(params.GetTargetTolerance());
    SetSTLTolerance(params.GetSTLTolerance());
    SetSimulationMetrics(params.GetSimulationMetrics());
}

void vxRovanStartUpParams::SetTargetTolerance(const double& tolerance)
{
    // Rounding errors are forgiven: -1e-13 passes and is stored as it is, while -1e-6 throws.
    if (tolerance < LeastTolerance)
        throw vxRovanParameterException(vxRovanParameterException::NegativeTargetTolerance, *GetLocalizationHandler());
    SharedSettings::SetTargetTolerance(tolerance);
}

void vxRovanStartUpParams::SetSTLTolerance(const double& tolerance)
{
    if (tolerance < LeastTolerance)
        throw vxRovanParameterException(vxRovanParameterException::NegativeSTLTolerance, *GetLocalizationHandler());
    SharedSettings::SetSTLTolerance(tolerance);
}

void vxRovanStartUpParams::SetSimulationMetrics(vxSimulationMetrics metrics)
{
    if (metrics < MoveBased || metrics > LengthBased)
        throw vxRovanParameterException(vxRovanParameterException::UnknownSimulationMetrics, *GetLocalizationHandler());
    SharedSettings::SetSimulationMetrics(metrics);
}

misc::vxAutoPointer<interact::vxLocaleIntf> vxRovanStartUpParams::GetLocalizationHandler() const
{
    if (HasCustomLocalizer())
        return m_locale;
    return misc::MakeAutoPointer<rovan::vxRovanLocale>(GetResourceFileName());
}
