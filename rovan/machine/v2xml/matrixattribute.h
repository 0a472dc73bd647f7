#pragma once

#include <rovan/machine/model/mkdKinematicObject.h>

class TiXmlElement;

/// Matrices stand in "initialvalue", row by row. They may only turn and move: of any other the user is warned, and the
/// identity takes its place.
namespace rovan
{

/// @param objectName for the warning
/// @param version of the file. Up to 1.0 there is no warning: such files lack matrices.
/// @throws misc::vxmiscException NoNumberInText when one of sixteen pieces is no number
[[nodiscard]] mkdKinematicObject::Matrix ReadMatrix(const TiXmlElement& element, const misc::vxstring& objectName,
                                                    float version);

/// @returns the warning that ReadMatrix gives, or an empty text
[[nodiscard]] misc::vxstring FindMatrixFault(const TiXmlElement& element, const misc::vxstring& objectName,
                                             float version);

void WriteMatrix(TiXmlElement& element, const misc::vxstring& objectName, const mkdKinematicObject::Matrix& matrix);

} // namespace rovan
