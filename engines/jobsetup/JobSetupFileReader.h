#pragma once

#include <engines/jobsetup/JobSetup.h>

#include <string_view>

namespace vxJobSetup
{

/// Reads what JobSetupFileWriter has written, also after somebody has packed it anew. Coordinates of meshes come back
/// as floats, and places with nine decimals.
class ROVAN_API JobSetupFileReader
{
public:
    /// @throws misc::vxException when there is no such file, and for a damaged one
    [[nodiscard]] static misc::vxAutoPointer<JobSetup> ReadFile(const misc::vxstring& path);

    /// The same for the bytes of a file.
    [[nodiscard]] static misc::vxAutoPointer<JobSetup> Read(std::string_view archive);
};

} // namespace vxJobSetup
