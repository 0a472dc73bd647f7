#include <rovan/clif/vxCLIFCommandComparator.h>

bool vxCLIFCommandComparator::Compare(const vxCLIFCommand& first, const vxCLIFCommand& second)
{
    return &first == &second || (first.GetKind() == second.GetKind() && first.IsEqualTo(second));
}

bool vxCLIFCommandComparator::Compare(const misc::vxAutoPointer<vxCLIFCommand>& first,
                                      const misc::vxAutoPointer<vxCLIFCommand>& second)
{
    return first.IsNull() || second.IsNull() ? first.IsNull() == second.IsNull() : Compare(*first, *second);
}
