/*
 * Throws one exception whose message joins a fixed text and the name of what is missing.
 */
#include <rovan/host/notavailable.h>

#include <rovan/errors/vxRovanException.h>

#include <misc/messages/codes.h>

void ThrowNotAvailable(const misc::vxstring& name)
{
    throw exceptions::vxRovanException(codes::NotAvailable,
                                       {{codes::NotAvailable, u"Not available in this version: "}, {0, name}});
}
