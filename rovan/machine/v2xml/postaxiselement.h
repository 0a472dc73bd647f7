#pragma once

#include <post/vxGenericPostDef.h>

class TiXmlElement;

/// Axes and spindles of a post definition. They differ from those of the machine itself: they carry nothing, and say
/// instead whether they stand in the head or in the table.
namespace rovan
{

/// @param before the axes of the definition that stand before this one
/// @throws post::vxPostException UnknownAxisOrder or UnknownAxisPosition for a missing or an unknown word, where a
/// locked axis doesn't make up for it
[[nodiscard]] post::GenericAxis ReadPostAxis(const TiXmlElement& element, const std::vector<post::GenericAxis>& before);
[[nodiscard]] vxGenericPostDef::Spindle ReadPostSpindle(const TiXmlElement& element);
[[nodiscard]] vxGenericPostDef::Direction ReadPostDirection(const TiXmlElement& element);

void WritePostAxis(TiXmlElement& element, const post::GenericAxis& axis);
void WritePostSpindle(TiXmlElement& element, const misc::vxstring& name, const vxGenericPostDef::Spindle& spindle);
void WritePostDirection(TiXmlElement& element, const vxGenericPostDef::Direction& direction);

} // namespace rovan
