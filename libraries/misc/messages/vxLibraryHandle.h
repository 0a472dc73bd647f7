#pragma once

#include <misc/core/vxAutoPointer.h>
#include <misc/core/vxstring.h>

#include <platform/ResourceModule.h>

namespace misc
{

/// A file of resources by its name: a Windows library, which is only read and never run.
class ROVAN_API vxLibraryHandle
{
public:
    /// Gives up the library that was there, keeps the new name and loads.
    /// @throws vxException CantLoadFile
    void SetFileName(const vxstring& fileName);

    /// @throws vxException CantLoadFile when the file can't be read or is no library
    void Load();
    void Unload() noexcept { m_module = nullptr; }

    [[nodiscard]] const vxstring& GetFileName() const noexcept { return m_fileName; }

    /// Empty when nothing is loaded. Who shares it can go on reading after Unload.
    [[nodiscard]] const vxAutoPointer<const platform::ResourceModule>& GetModule() const noexcept { return m_module; }

private:
    vxstring m_fileName;
    vxAutoPointer<const platform::ResourceModule> m_module;
};

} // namespace misc
