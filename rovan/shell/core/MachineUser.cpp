/*
 * Accepts a machine without scripts and refuses any other, naming its first script, unless a
 * derived class overrides this.
 */
#include <rovan/shell/core/MachineUser.h>

#include <misc/core/vxException.h>

void MachineUser::InstallMovePreprocessors(const std::vector<rovan::vxPreprocessorRecord>& scripts)
{
    if (!scripts.empty())
        throw misc::vxException(0,
                                u"The machine can't be used without its scripts, and nothing here can run them: " +
                                    scripts.front().fileName);
}
