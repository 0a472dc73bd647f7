#pragma once

#include <rovan/machine/model/mkdCoordinateTransform.h>
#include <rovan/machine/model/mkdRevolvingSet.h>

class TiXmlElement;

/// The elements "transform" and "revolving_set" and their objects.
namespace rovan
{

/// From this version of the format on, a mount adapter says that it is one, and its file holds nothing of what is
/// mounted there.
inline constexpr float EmptyAdaptersVersion = 1.8F;

/// A coordinate transform or a mount adapter. Up to version 1.7, adapters of the main tree are known by their names.
/// @throws vxRovanMachDefSemanticException 181 for another type of object
[[nodiscard]] misc::vxAutoPointer<mkdCoordinateTransform> ReadTransform(const TiXmlElement& element,
                                                                        const misc::vxstring& name,
                                                                        mkdKinematicObject::Units units, float version,
                                                                        bool isInMainTree);

/// Writes all but the name, as does the next function.
void WriteTransform(TiXmlElement& element, const mkdCoordinateTransform& transform);

/// @throws vxRovanMachDefSemanticException 181 for another type of object
[[nodiscard]] misc::vxAutoPointer<mkdRevolvingSet>
ReadRevolvingSet(const TiXmlElement& element, const misc::vxstring& name, mkdKinematicObject::Units units);
void WriteRevolvingSet(TiXmlElement& element, const mkdRevolvingSet& set);

} // namespace rovan
