/*
 * Finds the picture for a file name and keeps the texture made from it, so that later requests
 * share one ImageTexture. When the map has none yet, Load tries the module's resources, then the
 * file, then the built-in pictures. The result is kept even if it is empty, so a name without a
 * picture isn't searched for again until Clear.
 */
#include <mmedia/drawing/ImageTextureCache.h>

#include <mmedia/drawing/builtinimages.h>

#include <platform/ResourceModule.h>
#include <platform/imagefiles.h>
#include <platform/lasting.h>

#include <system_error>

namespace mmedia
{
namespace
{

/// Of the resources that are plain bytes.
constexpr std::uint16_t DataType = 10;

std::optional<platform::Image> LoadFromModule(const misc::vxstring& moduleName, const misc::vxstring& name)
try
{
    if (moduleName.empty())
        return {};
    const platform::ResourceModule module = platform::ResourceModule::Load(moduleName);
    const std::optional<std::string_view> bytes = module.Find(DataType, name.View());
    return bytes ? platform::DecodeImage(*bytes) : std::nullopt;
}
catch (const std::system_error&)
{
    return {}; // no module, or a damaged one: there may still be a file
}

platform::Image Load(const misc::vxstring& moduleName, const misc::vxstring& fileName)
{
    if (std::optional<platform::Image> image = LoadFromModule(moduleName, fileName))
        return *std::move(image);
    if (std::optional<platform::Image> image = platform::LoadImage(fileName))
        return *std::move(image);
    return MakeBuiltInImage(fileName.View());
}

} // namespace

ImageTextureCache& ImageTextureCache::Get()
{
    return platform::GetLasting<ImageTextureCache>();
}

misc::vxAutoPointer<ImageTexture> ImageTextureCache::GetOrCreate(const misc::vxstring& moduleName,
                                                                 const misc::vxstring& fileName)
{
    // For a new name this puts in a null pointer, which the next line tests. The module isn't part
    // of the key: the first request for a name settles the picture, even for callers that name
    // another module.
    misc::vxAutoPointer<ImageTexture>& image = m_images[fileName];
    if (image.IsNull())
        image = misc::MakeAutoPointer<ImageTexture>(Load(moduleName, fileName));
    return image;
}

} // namespace mmedia
