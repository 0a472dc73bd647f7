/*
 * Compares two programmes, the operations first by their own operator== and the global tools and
 * transforms last; the first difference ends it, and a programme compared with itself is equal at
 * once.
 */
#include <rovan/operations/input/vxRovanOperationsProgramme.h>

#include <misc/core/holdequal.h>

bool vxRovanOperationsProgramme::operator==(const vxRovanOperationsProgramme& other) const
{
    return this == &other || (m_operations == other.m_operations && misc::HoldEqual(GetUnits(), other.GetUnits()) &&
                              misc::HoldEqual(GetSynchronizationData(), other.GetSynchronizationData()) &&
                              misc::HoldEqual(GetInitialPosition(), other.GetInitialPosition()) &&
                              m_globalTools == other.m_globalTools && m_globalTransforms == other.m_globalTransforms);
}
