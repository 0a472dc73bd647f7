/*
 * Keeps one path in a shared record whose mutex both functions hold while they copy, so a reader
 * gets the old path or the new one whole.
 */
#include <rovan/verification/verifierlibrarypath.h>

#include <platform/lasting.h>

#include <mutex>

namespace
{

struct Record
{
    std::mutex mutex;
    misc::vxstring path;
};

Record& GetRecord()
{
    return platform::GetLasting<Record>();
}

} // namespace

misc::vxstring GetVerifierLibraryPath()
{
    Record& record = GetRecord();
    const std::scoped_lock lock(record.mutex);
    return record.path;
}

void SetVerifierLibraryPath(const misc::vxstring& path)
{
    Record& record = GetRecord();
    const std::scoped_lock lock(record.mutex);
    record.path = path;
}
