/*
 * Pairs each error number with its text, so that whoever raises the exception gives only the
 * number and, if there is one, the exception that came before it.
 */
#include <post/vxQuadrelException.h>

#include <misc/core/CodeTable.h>

namespace
{

constexpr misc::CodeText Texts[] = {
    {2637, u"Unknown move type"},
    {5300, u"Wrong xml file passed to function vxMachDefReader::Read()."},
    {5301, u"DUZA binary log file version doesn't match logger version. Cannot process this file."},
    {5302, u"DUZA binary marker not found. Cannot process this file."},
};
constexpr misc::CodeTable Table(Texts);

} // namespace

vxQuadrelException::vxQuadrelException(std::uint32_t errorCode, const misc::vxException* previous)
    : vxRaisable(errorCode, Table.GetText(errorCode), previous)
{
}
