#pragma once

#include <rovan/messages/applicationlog.h>

#include <misc/core/vxException.h>

#include <exception>

namespace rovan
{

/// Does work whose errors can't be passed on, as in a destructor: they go to the log. That goes to the notification
/// handlers, too, and may fail like them.
template <class Work>
void LogErrors(const Work& work) noexcept
{
    try
    {
        try
        {
            work();
        }
        catch (const misc::vxException& error)
        {
            WriteToLog(error.GetMessageWithHistory());
        }
        catch (const std::exception& error)
        {
            WriteToLog(error.what());
        }
    }
    catch (...)
    {
    }
}

} // namespace rovan
