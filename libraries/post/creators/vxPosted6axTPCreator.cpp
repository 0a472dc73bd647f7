/*
 * Refuses a machine with fewer than three rotary axes while the base class's arguments are
 * evaluated, thus before a solver is made from it.
 */
#include <post/creators/vxPosted6axTPCreator.h>

#include <post/vxPostException.h>

namespace post
{
namespace
{

const vxMachDef& CheckKind(const vxMachDef& machine)
{
    if (machine.GetRotaryAxes().size() < 3)
        throw vxPostException(codes::WrongKind);
    return machine;
}

} // namespace

vxPosted6axTPCreator::vxPosted6axTPCreator(const vxMachDef& machine, const PostingSetup& setup)
    : vxPostedTPCreator(CheckKind(machine), setup)
{
}

} // namespace post
