/*
 * Gives each numbered error of the verifier its English text and builds the exception that carries
 * both.
 */
#include <engines/verifier/core/VerifierException.h>

#include <misc/core/CodeTable.h>

namespace verifier
{
namespace
{

// A new number in codes needs its line here, too, since nothing but this list ties it to a text.
// The lines follow the numbers, from 16001 to 16022.
constexpr misc::CodeText Texts[] = {
    {codes::NotImplemented, u"Not implemented"},
    {codes::NoStock, u"There is no stock to cut"},
    {codes::OpenStock, u"The mesh of the stock must be closed"},
    {codes::TooManyCells, u"The stock can't be kept at this precision: it has too many cells"},
    {codes::TooManyMoves, u"The stock can't remember more moves"},
    {codes::TornSurface, u"The surface of the stock is torn"},
    {codes::OpenTarget, u"The mesh of the target must be closed"},
    {codes::NoStockFile, u"This is no stock file"},
    {codes::OtherFileVersion, u"The stock file was written by another version"},
    {codes::DamagedFile, u"The stock file is damaged"},
    {codes::NoTool, u"There is no tool to cut with"},
    {codes::SawWithoutShape, u"Nothing can be cut with a saw of which only the thickness is known"},
    {codes::OpenCuttingPart, u"A part of a tool can only cut when its mesh is closed"},
    {codes::NoRoomToAdd, u"Material can only be added in the room that was set together with the stock"},
    {codes::NoPlace, u"A cut leads to a place that is none"},
    {codes::NoTurningAxis, u"There is no such axis to turn about"},
    {codes::NoChunkAtPoints, u"No part of the stock lies at the points that tell which ones are meant"},
    {codes::NoChunksToMove, u"There are no such chunks to be moved"},
    {codes::NoOtherVerifier, u"Chunks can only be moved between two verifiers"},
    {codes::ForeignChunks, u"What isn't a part of this stock can't be put back into it"},
    {codes::WayAcrossAxes, u"The way of a chunk can only be told along an axis"},
    {codes::NoSectionPlane, u"OpenGL has no plane left to show a section"},
};
// Built by the compiler, so it is ready even for an exception thrown while other static objects
// are still being made.
constexpr misc::CodeTable Table(Texts);

} // namespace

// Whoever throws gives only the number: 16006 from a torn surface finds its line in the table, and
// the base class gets the number together with that text.
VerifierException::VerifierException(std::uint32_t errorCode) : vxRaisable(errorCode, Table.GetText(errorCode)) {}

}
