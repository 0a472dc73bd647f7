#pragma once

#include <post/vxGenericPostDef.h>

class TiXmlElement;

namespace rovan
{

/// Those of machines before this version can't be read.
inline constexpr float FirstPostSettingsVersion = 1.5F;

/// One post definition. It is kept in the units of the file.
/// @param version of the file
/// @param defaults for the parameters that the file leaves out, in the file's units
/// @throws post::vxPostException VersionTooOld, and others that say what is wrong or missing
/// @throws misc::vxmiscException NoNumberInText for what should be a number
[[nodiscard]] vxGenericPostDef ReadPostSettings(const TiXmlElement& element, float version,
                                                const post::vxQDLParam& defaults);

void WritePostSettings(TiXmlElement& postDefinition, const vxGenericPostDef& definition);

} // namespace rovan
