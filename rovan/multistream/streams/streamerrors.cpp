/*
 * Creates the exception without a text of its own, then fills the inserts into the message that it
 * reports.
 */
#include <rovan/multistream/streams/streamerrors.h>

#include <rovan/errors/vxRovanException.h>

#include <misc/messages/FillInserts.h>

void ThrowStreamError(std::uint32_t code, std::initializer_list<misc::vxstring> inserts)
{
    exceptions::vxRovanException error(code, misc::vxstring());
    error.SetMessage(misc::FillInserts(error.GetMessage(), inserts));
    throw error;
}
