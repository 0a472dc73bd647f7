#pragma once

namespace misc
{

/// Copies the settings of older installations, which lie below the maker's earlier names, to Software\VX. What is there
/// already stays as it is, and so do the old settings; where several have a value, the latest name wins.
///
/// Does nothing where settings can't be read or written, nor when Software\VX exists and the environment has
/// VX_KEEP_OLD_VX_REGISTRY. What the user has deleted comes back, so a process does this only once.
void MigrateLegacyRegistryKeys();

/// The same at the first call in this process, and nothing later. vxWinRegParamStorage calls it; so does whoever reads
/// or writes Software\VX in another way, before he does.
void MigrateLegacyRegistryKeysOnce();

} // namespace misc
