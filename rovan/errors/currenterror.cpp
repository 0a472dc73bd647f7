/*
 * Sorts whatever exception is being handled into a misc::vxException by throwing it again and
 * catching it by type.
 */
#include <rovan/errors/currenterror.h>

#include <misc/messages/codes.h>

#include <new>

namespace exceptions
{

misc::vxException GetCurrentError()
{
    try
    {
        // With no exception being handled, this ends in std::terminate.
        throw;
    }
    catch (const misc::vxException& error)
    {
        return error;
    }
    catch (const std::bad_alloc&)
    {
        return {codes::OutOfMemory, u"Not enough memory exception!"};
    }
    catch (const std::exception& error)
    {
        return {0, error.what()};
    }
    catch (...)
    {
        return {codes::UnknownExceptionOccurred, u"Unknown Exception occurred! "};
    }
}

} // namespace exceptions
