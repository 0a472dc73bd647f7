/*
 * Opens a machine through the host's own library, if there is one. Without the library the caller
 * gets null and can go on in another way, but a library that loads and then gives no stream is an
 * error and throws.
 */
#include <rovan/host/customstream.h>

#include <rovan/errors/vxRovanException.h>
#include <rovan/machine/v2xml/vxIMachineStream.h>
#include <rovan/messages/vxRovanResource.h>

#include <misc/files/filesystem.h>
#include <misc/messages/codes.h>

#include <platform/module.h>

namespace
{

using GetStreamer = vxIMachineStream*(misc::vxstring);

// A null function, an exception from the library and a null stream all come out as null, which
// OpenCustomStream turns into one exception.
std::unique_ptr<vxIMachineStream> CallGetStreamer(GetStreamer* getStreamer, const misc::vxstring& path)
{
    if (getStreamer == nullptr)
        return nullptr;
    try
    {
        return std::unique_ptr<vxIMachineStream>(getStreamer(path));
    }
    catch (...)
    {
        return nullptr;
    }
}

} // namespace

std::unique_ptr<vxIMachineStream> OpenCustomStream(const misc::vxstring& path, const misc::vxstring& folder)
{
    const misc::vxstring library = folder + CustomStreamLibrary;
    if (!misc::FileExists(library))
        return nullptr;
    void* function = nullptr;
    try
    {
        function = platform::LoadFunction(library, "GetStreamer");
    }
    catch (const std::system_error&)
    {
        rovan::Messages::DisplayWarning(
            exceptions::vxRovanException(codes::CantLoadStreamService,
                                         u"CustomStreamService dll found but could not be loaded!")
                .GetMessage());
        return nullptr;
    }
    // The cast checks nothing, so the GetStreamer type above must match the function that the
    // library exports.
    auto stream = CallGetStreamer(reinterpret_cast<GetStreamer*>(function), path);
    if (stream == nullptr)
        throw exceptions::vxRovanException(codes::IncompatibleStreamService,
                                           u"Error wile using CustomStreamService dll! Incompatible versions of "
                                           u"CustomStreamService and rovan dll!");
    return stream;
}
