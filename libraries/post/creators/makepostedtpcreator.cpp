/*
 * Picks the creator class by the machine type and hands it the machine and the setup unchanged, so
 * that callers need to know only the base class.
 */
#include <post/creators/makepostedtpcreator.h>

#include <post/creators/vxPosted3axTPCreator.h>
#include <post/creators/vxPosted4axTPCreator.h>
#include <post/creators/vxPosted5axTPCreator.h>
#include <post/creators/vxPosted6axTPCreator.h>

namespace post
{

misc::vxAutoPointer<vxPostedTPCreator> MakePostedTPCreator(const misc::vxAutoPointer<const vxMachDef>& machine,
                                                           const PostingSetup& setup)
{
    switch (machine->GetMachineType())
    {
    case vxMachDef::ThreeAxis:
        return misc::MakeAutoPointer<vxPosted3axTPCreator>(*machine, setup);
    case vxMachDef::FourAxis:
        return misc::MakeAutoPointer<vxPosted4axTPCreator>(*machine, setup);
    case vxMachDef::FiveAxis:
        return misc::MakeAutoPointer<vxPosted5axTPCreator>(*machine, setup);
    case vxMachDef::SixAxis:
    case vxMachDef::ChainSaw:
        break;
    }
    // Six-axis machines and chain saws both end here, and so would a type without a case, which
    // then has to pass the count of rotary axes in CheckKind.
    return misc::MakeAutoPointer<vxPosted6axTPCreator>(*machine, setup);
}

} // namespace post
