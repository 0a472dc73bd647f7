#include <rovan/clif/programme/vxCLIFOperationsProgramme.h>

#include <misc/core/holdequal.h>

bool vxCLIFOperationsProgramme::operator==(const vxCLIFOperationsProgramme& other) const
{
    return this == &other || (m_operations == other.m_operations && misc::HoldEqual(GetUnits(), other.GetUnits()) &&
                              misc::HoldEqual(GetSynchronizationData(), other.GetSynchronizationData()));
}
