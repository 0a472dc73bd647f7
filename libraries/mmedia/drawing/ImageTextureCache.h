#pragma once

#include <mmedia/drawing/ImageTexture.h>

#include <misc/core/vxAutoPointer.h>
#include <misc/core/vxstring.h>

#include <map>

namespace mmedia
{

/// The pictures that all views share. Each file is read once.
class ImageTextureCache
{
public:
    /// The one of this process.
    [[nodiscard]] static ImageTextureCache& Get();

    /// Reads the picture from the resources of a module, if one of them has the file's name, else from the file, else
    /// takes one that is built in. It is known by the file name alone, and empty when there is none.
    [[nodiscard]] misc::vxAutoPointer<ImageTexture> GetOrCreate(const misc::vxstring& moduleName,
                                                                const misc::vxstring& fileName);

    /// All files are read anew when they are needed next.
    void Clear() noexcept { m_images.clear(); }

private:
    std::map<misc::vxstring, misc::vxAutoPointer<ImageTexture>> m_images;
};

} // namespace mmedia
