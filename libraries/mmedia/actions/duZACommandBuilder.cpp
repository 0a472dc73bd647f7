/*
 * Registers the view actions that have a function; the application may add the others.
 */
#include <mmedia/actions/duZACommandBuilder.h>

#include <mmedia/actions/viewactions.h>

namespace mmedia
{

void duZACommandBuilder::InitCommands()
{
    for (const ViewAction& action : GetViewActions())
        if (action.run != nullptr)
            AddCommand(action.name, action.run);
}

} // namespace mmedia
