#pragma once

class TiXmlElement;

namespace post
{
class vxQDLParam;
}

namespace rovan
{

/// Takes what the element "qdlParam" says; all else stays as it is.
/// @throws misc::vxException for what is no number, or none that is allowed
void ReadPostParameters(const TiXmlElement& element, post::vxQDLParam& parameters);

void WritePostParameters(TiXmlElement& postSettings, const post::vxQDLParam& parameters);

} // namespace rovan
