#include <rovan/settings/vxRovanIniParams.h>

#include <cstdio>

/// Looks for a file that lies beside the library, far from this program.
int main()
{
    std::puts(vxRovanIniParams::GetFullPathRelativeToExeLocation(u"librovan.so").ToAscii().c_str());
}
