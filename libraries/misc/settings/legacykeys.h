#pragma once

namespace misc
{

/// Copies the settings of older installations, which lie below the maker's earlier names, to Software\VX. What is there
/// already stays as it is, and so do the old settings; where several have a value, the latest name wins.
///
/// Does nothing where settings can't be read or written, nor when Software\VX exists and the environment has
/// VX_KEEP_OLD_VX_REGISTRY. vxWinRegParamStorage calls it; who reads Software\VX in another way does so, too, once
/// when the process starts: what the user has deleted comes back.
void MigrateLegacyRegistryKeys();

} // namespace misc
