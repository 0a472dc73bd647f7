/*
 * Ties error codes of the STL reader to their messages through a constant table. The constructor
 * looks the text up and overwrites what the base class was given, so that code and message belong
 * together.
 */
#include <cadcam/stl/vxSTLParserException.h>

#include <misc/core/CodeTable.h>

namespace cadcam
{
namespace
{

using namespace cadcam::codes;

constexpr misc::CodeText Texts[] = {
    {UnexpectedEndOfStream, u"Unexpected end of input stream occurred when reading .stl file"},
    {FileNotFound, u"File not found !"},
    {InvalidSTLFormat, u"Invalid .stl file format!"},
    {3502, u"Keyword 'facet' with wrong parameters found"},
    {3503, u"Not detected 'outer loop' keyword"},
    {3504, u"Keyword 'vertex' with wrong parameters found"},
    {3505, u"Found keyword 'endloop' or 'end loop' followed by other string"},
    {3506, u"Found keyword 'endfacet' or 'end facet' followed by other string"},
    {3507, u"Found word 'end' but not detected any of \n keywords' : 'end solid', 'end loop' ,'end facet' "},
    {3508, u"Error opening input file!"},
    {3509, u"Error reading triangle from file!"},
    {3510, u"Invalid Syntax"},
    {InvalidTriangleCount, u"Invalid number of triangles found in .stl file!"},
    {ParserNotImplemented, u"Parser not implemented"},
    {UnknownKeyword, u"Unknown keyword found while parsing .stl file"},
};
// Made at compile time, so it is ready even for an exception thrown during static initialisation.
constexpr misc::CodeTable Table(Texts);

} // namespace

vxSTLParserException::vxSTLParserException(std::uint32_t errorCode, const misc::vxException* previous)
    : vxRaisable(UnknownKeyword, previous)
{
    // Replaces UnknownKeyword, which the base class was given; InvalidTriangleCount would
    // otherwise be reported as an unknown keyword.
    SetErrorCode(errorCode);
    SetMessage(Table.GetText(errorCode, u"Unknown exception."));
}

} // namespace cadcam
