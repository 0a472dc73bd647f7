#include <misc/messages/vxLibraryHandle.h>

#include <misc/core/codes.h>
#include <misc/core/vxException.h>

#include <system_error>

namespace misc
{

void vxLibraryHandle::SetFileName(const vxstring& fileName)
{
    Unload();
    m_fileName = fileName;
    Load();
}

void vxLibraryHandle::Load()
{
    try
    {
        m_module = MakeAutoPointer<const platform::ResourceModule>(platform::ResourceModule::Load(m_fileName));
    }
    catch (const std::system_error&)
    {
        throw vxException(codes::CantLoadFile,
                          u"The requested resource file (" + m_fileName + u") couldn't be loaded!");
    }
}

} // namespace misc
