/*
 * Gives each known error number its text through a constant table, which the constructor searches
 * before it hands number, text and previous exception to the base class.
 */
#include <cadcam/solidmeshes/vxWMException.h>

#include <misc/core/CodeTable.h>

namespace
{

using namespace cadcam::codes;

constexpr misc::CodeText Texts[] = {
    {0, u"Unknown exception."},
    {1, u"Index out of range in WMAdapter"},
    {2, u"Negative Polynom degree"},
    {7051, u"Division by zero in polynom"},
    {7052, u"Different dimmensions of input data in Approx"},
    {CantTriangulate, u"Contour triangulation error"},
};
// Being constexpr, it is ready even for exceptions thrown while other globals are still being set
// up.
constexpr misc::CodeTable Table(Texts);

} // namespace

vxWMException::vxWMException(std::uint32_t errorCode, const misc::vxException* previous)
    : vxRaisable(errorCode, Table.GetText(errorCode, u""), previous)
{
}
