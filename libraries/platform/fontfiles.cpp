/*
 * Finds the files in the system's font folders and ranks them for each of four kinds of font.
 * ListFolders joins fixed folders with those that the fontconfig files name, FindFontFiles maps
 * file names to paths, and SortFontFiles puts the preferred names first and the rest behind them
 * by fit. All this happens once, at the first call of ListFontFiles, so fonts installed later stay
 * unseen until the process starts anew. Files are judged by name alone and not opened.
 */
#include <platform/fontfiles.h>

#include <platform/path.h>
#include <platform/process.h>

#include <algorithm>
#include <array>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <functional>
#include <iterator>
#include <map>
#include <set>

namespace platform
{
namespace
{

using Paths = std::vector<std::string>;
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

/// What other fonts say of themselves in their names. Upright letters matter more than their weight.
int GetFit(const FontKind& kind, std::string_view fileName)
{
    const auto has = [fileName](std::string_view word) { return fileName.find(word) != std::string_view::npos; };
    // Each weight exceeds the sum of those after it, so a later trait only breaks ties. For
    // fixed-width bold, DejaVuSansMono-BoldOblique.ttf gets 8 + 0 + 2 + 1 = 11 and loses to
    // FreeMono.ttf with 8 + 4 + 0 + 0 = 12.
    return 8 * static_cast<int>(has("Mono") == kind.isFixedWidth) +
           4 * static_cast<int>(!has("Italic") && !has("Oblique")) + 2 * static_cast<int>(has("Bold") == kind.isBold) +
           static_cast<int>(has("Sans"));
}

Paths ListFiles(const std::string& folder, bool isRecursive)
{
    using namespace std::filesystem;
    constexpr auto Options = directory_options::follow_directory_symlink | directory_options::skip_permission_denied;
    Paths files;
    std::error_code error;
    // A missing folder sets the error at once and gives an empty list. An error on the way ends
    // the walk but keeps what was found.
    for (recursive_directory_iterator entry(folder, Options, error), end; !error && entry != end;
         entry.increment(error))
    {
        // Has an error of its own, so that a link that leads nowhere is skipped and doesn't end
        // the loop.
        if (std::error_code ignored; entry->is_regular_file(ignored))
            files.push_back(entry->path().string());
        if (!isRecursive)
            entry.disable_recursion_pending();
    }
    return files;
}

/// Every distribution has folders of its own, mostly below the first ones.
std::set<std::string> ListFolders()
{
    const char* const variable = std::getenv("HOME");
    const std::string home = variable != nullptr ? variable : "";
    // The set drops duplicates and sorts by path, which decides whose file wins when names are
    // equal: /usr/local/share/fonts comes before /usr/share/fonts.
    std::set<std::string> folders{"/usr/share/fonts", "/usr/local/share/fonts", home + "/.local/share/fonts"};
    folders.insert(ToExactSystemPath(GetLibraryFolder()) + "fonts"); // presentations bring one along

    Paths configurations = ListFiles("/etc/fonts/conf.d", false);
    configurations.emplace_back("/etc/fonts/fonts.conf");
    configurations.emplace_back("/etc/fonts/local.conf");
    if (const char* const own = std::getenv("FONTCONFIG_FILE"))
        configurations.emplace_back(own);
    for (const std::string& configuration : configurations)
    {
        // A file that can't be opened gives an empty text and so no folders.
        std::ifstream file(configuration);
        const std::string text(std::istreambuf_iterator<char>(file), {});
        for (std::string& folder : ListConfiguredFolders(text, home))
            folders.insert(std::move(folder));
    }
    return folders;
}

/// By their names; of several with one name the first.
std::map<std::string, std::string, std::less<>> FindFontFiles()
{
    std::map<std::string, std::string, std::less<>> files;
    for (const std::string& folder : ListFolders())
        for (const std::string& file : ListFiles(folder, true))
            files.emplace(std::filesystem::path(file).filename().string(), file);
    return files;
}

Paths SortFontFiles(const FontKind& kind)
{
    static const auto files = FindFontFiles();
    Paths sorted;
    for (const std::string_view name : GetFileNames(kind))
        if (const auto found = files.find(name); found != files.end())
            sorted.push_back(found->second);
    // Marks where the ranked part begins. The preferred files occur in it a second time, as the
    // loop below adds all files.
    const auto others = static_cast<std::ptrdiff_t>(sorted.size());
    for (const auto& [name, path] : files)
        sorted.push_back(path);
    // Looks only behind the last slash, so a folder called Bold doesn't count.
    const auto getFit = [&](const std::string& path)
    { return GetFit(kind, std::string_view(path).substr(path.rfind('/') + 1)); };
    // Being stable, it leaves files of equal fit in the map's order, by name.
    std::ranges::stable_sort(sorted.begin() + others, sorted.end(), std::greater(), getFit);
    return sorted;
}

} // namespace

const std::vector<std::string>& ListFontFiles(const FontKind& kind)
{
    static const std::array lists = {SortFontFiles({false, false}),
                                     SortFontFiles({false, true}),
                                     SortFontFiles({true, false}),
                                     SortFontFiles({true, true})};
    // The order of the lists must match this index: fixed width and bold give 2 * 1 + 1 = 3, the
    // last one.
    return lists[2 * std::size_t{kind.isFixedWidth} + std::size_t{kind.isBold}];
}

std::vector<std::string> ListConfiguredFolders(std::string_view text, const std::string& home)
{
    constexpr std::string_view End = "</dir>";
    Paths folders;
    for (std::size_t start = text.find("<dir"); start != std::string_view::npos; start = text.find("<dir", start))
    {
        // The search above leaves the bracket open to allow for attributes, which are skipped
        // here. If no bracket follows, start is npos, the next search fails too, and the loop ends
        // with the folders found so far.
        start = text.find('>', start);
        const std::size_t end = text.find(End, start);
        if (end == std::string_view::npos)
            break;
        // With a home of /home/u, ~/.fonts becomes /home/u/.fonts. Other relative paths are left
        // out.
        const std::string folder(text.substr(start + 1, end - start - 1));
        if (folder.starts_with('/'))
            folders.push_back(folder);
        else if (folder.starts_with("~/"))
            folders.push_back(home + folder.substr(1));
        start = end;
    }
    return folders;
}

} // namespace platform
