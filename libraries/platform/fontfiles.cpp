#include <platform/fontfiles.h>

#include <platform/systemerror.h>

#include <array>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <string_view>

namespace platform
{
namespace
{

using FileNames = std::array<std::string_view, 3>; ///< the best first

constexpr FileNames Proportional = {"DejaVuSans.ttf", "LiberationSans-Regular.ttf", "FreeSans.ttf"};
constexpr FileNames ProportionalBold = {"DejaVuSans-Bold.ttf", "LiberationSans-Bold.ttf", "FreeSansBold.ttf"};
constexpr FileNames FixedWidth = {"DejaVuSansMono.ttf", "LiberationMono-Regular.ttf", "FreeMono.ttf"};
constexpr FileNames FixedWidthBold = {"DejaVuSansMono-Bold.ttf", "LiberationMono-Bold.ttf", "FreeMonoBold.ttf"};

const FileNames& GetFileNames(const FontKind& kind)
{
    if (kind.isFixedWidth)
        return kind.isBold ? FixedWidthBold : FixedWidth;
    return kind.isBold ? ProportionalBold : Proportional;
}

/// Every distribution has folders of its own, but below the same ones.
std::map<std::string, std::string, std::less<>> ListFontFiles()
{
    using std::filesystem::directory_options;
    constexpr auto Options = directory_options::follow_directory_symlink | directory_options::skip_permission_denied;
    const char* const home = std::getenv("HOME");
    std::map<std::string, std::string, std::less<>> files;
    for (const std::string& folder : {std::string("/usr/share/fonts"),
                                      std::string("/usr/local/share/fonts"),
                                      std::string(home != nullptr ? home : "") + "/.local/share/fonts"})
    {
        std::error_code error;
        for (std::filesystem::recursive_directory_iterator entry(folder, Options, error), end; !error && entry != end;
             entry.increment(error))
            files.emplace(entry->path().filename().string(), entry->path().string());
    }
    return files;
}

} // namespace

const std::string& FindFontFile(const FontKind& kind)
{
    static const auto files = ListFontFiles();
    for (const std::string_view name : GetFileNames(kind))
        if (const auto found = files.find(name); found != files.end())
            return found->second;
    ThrowError(ENOENT, "No font is installed here; fonts-dejavu-core has what is needed");
}

} // namespace platform
