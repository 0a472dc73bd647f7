// A self-extracting program: behind it lies a package of files, which pack::vxGUISEExe has written. It asks for a
// folder in a window. With a folder as its argument it asks nothing, and tells of failures on the error output only.
//
// A presentation doesn't ask: its files go into a folder of their own, and are deleted when it has ended. Arguments
// that begin with "-" are for the program in the package.

#include <apps/extractor/ExtractionWindow.h>

#include <misc/pack/ExtractorParameters.h>
#include <misc/pack/PackageReader.h>
#include <platform/FileReplacement.h>
#include <platform/Successor.h>
#include <platform/TemporaryFolder.h>
#include <platform/file.h>
#include <platform/messagebox.h>
#include <platform/path.h>
#include <platform/process.h>
#include <platform/text.h>

#include <algorithm>
#include <csignal>
#include <cstdio>
#include <exception>
#include <filesystem>
#include <fstream>
#include <functional>
#include <string>
#include <system_error>
#include <utility>

namespace
{

using pack::ExtractorParameters;
using pack::PackageEntry;

// The running program itself, on Linux: main reads the package from it, and OpenWindow resolves
// the link to learn the program's place and name.
constexpr const char* OwnFile = "/proc/self/exe";
// Stands for the caption as long as none has been read, and when the package has an empty one.
constexpr std::u16string_view FailureCaption = u"The presentation failed";
constexpr std::u16string_view FolderFailure = u"Failed to create extraction folder";

constexpr const char* Help = "usage: %s [folder]\n"
                             "Unpacks its files into the folder, for which it else asks in a window.\n";
constexpr const char* PresentationHelp =
    "usage: %s [--check [part.stl] | folder]\n"
    "Shows a job on its machine. With --check nobody watches: the simulation runs to its end, and the program tells\n"
    "what it has found, and saves what is left of the stock. Given a folder, its files are unpacked there, to stay.\n";

/// What the user is to read.
struct Failure
{
    // The type is no std::exception, so main needs a handler of its own for it.
    std::u16string text;
};

// Gives the text, and below it the reason, with the subject before it if there is one, as in
// "part.stl: No space left on device".
Failure Explain(std::u16string_view text, const std::exception& reason, std::u16string_view subject = {})
{
    std::u16string explained(text);
    explained += u'\n';
    if (!subject.empty())
        explained.append(subject) += u": ";
    const auto* const error = dynamic_cast<const std::system_error*>(&reason); // its own text names functions, too
    return {explained + platform::DecodeText(error != nullptr ? error->code().message() : reason.what())};
}

ExtractorParameters ReadParameters(pack::PackageReader& package)
{
    const auto& entries = package.GetEntries();
    const auto entry = std::ranges::find(entries, ExtractorParameters::EntryName, &PackageEntry::name);
    if (entry == entries.end())
        throw std::runtime_error("no parameters");
    std::string bytes;
    package.Extract(*entry, [&bytes](std::string_view part) { bytes += part; });
    auto parameters = pack::ParseExtractorParameters(bytes);
    if (!parameters)
        throw std::runtime_error("damaged parameters");

    // Each text that the package leaves empty gets its English one, so the windows and messages
    // after this needn't look for gaps.
    const std::pair<std::u16string ExtractorParameters::*, std::u16string_view> englishTexts[] = {
        {&ExtractorParameters::caption, u"Presentation"},
        {&ExtractorParameters::folderLabel, u"Extract to:"},
        {&ExtractorParameters::progressLabel, u"Extracting ..."},
        {&ExtractorParameters::failureCaption, FailureCaption},
        {&ExtractorParameters::acceptLabel, u"OK"},
        {&ExtractorParameters::refuseLabel, u"Cancel"},
    };
    for (const auto& [text, english] : englishTexts)
    {
        if (((*parameters).*text).empty())
            (*parameters).*text = english;
    }
    // The parameters lie inside the optional; without the move they would be copied.
    return std::move(*parameters);
}

/// What ".." in a name, or a link that lies in the folder already, would lead out of it, is refused.
void CheckStaysInside(const std::filesystem::path& folder, const std::filesystem::path& target)
{
    // A target /tmp/out/../x.txt becomes /tmp/x.txt, which seen from /tmp/out is ../x.txt, so it
    // is refused.
    const std::filesystem::path inside = weakly_canonical(target).lexically_relative(canonical(folder));
    // weakly_canonical doesn't follow a link to something that doesn't exist, so without this test
    // such a link would pass for a file inside.
    const bool isDeadLink = is_symlink(target) && !exists(target);
    if (inside.empty() || *inside.begin() == ".." || isDeadLink)
        throw std::runtime_error("It would lie outside the folder.");
}

/// The file appears under its name only when all of it is there and sound.
void ExtractEntry(pack::PackageReader& package, const PackageEntry& entry, const std::string& folder)
{
    const std::filesystem::path target = folder + "/" + platform::ToExactSystemPath(entry.name);
    try
    {
        // Comes before create_directories, which would else make folders outside.
        CheckStaysInside(folder, target);
        create_directories(target.parent_path());
        platform::FileReplacement file(target.string());
        package.Extract(entry, [&file](std::string_view part) { file.Write(part.data(), part.size()); });
        // An exception from Extract skips this, and with it the step that gives the file its name.
        file.Commit(platform::FileReplacement::Durability::Process);
    }
    catch (const std::exception& reason)
    {
        throw Explain(u"Failed to decompress data", reason, entry.name);
    }
}

// Stops at the first entry that fails, and leaves the files written before it where they are.
void ExtractAll(pack::PackageReader& package, const std::string& folder,
                const std::function<void(double)>& showProgress)
{
    try
    {
        // CheckStaysInside relies on this, since canonical throws for a folder that doesn't exist.
        std::filesystem::create_directories(folder);
    }
    catch (const std::exception& reason)
    {
        throw Explain(FolderFailure, reason, platform::DecodeText(folder));
    }
    double size = 0;
    for (const PackageEntry& entry : package.GetEntries())
        size += entry.record.packedSize;
    double done = 0;
    for (const PackageEntry& entry : package.GetEntries())
    {
        // Told before the entry is extracted: packed sizes of 300 and 100 give 0 and then 0.75.
        showProgress(done / size);
        // The parameters aren't written out, but their size counts in both sums, so the parts
        // still fit the whole.
        if (entry.name != ExtractorParameters::EntryName)
            ExtractEntry(package, entry, folder);
        done += entry.record.packedSize;
    }
}

/// Blanks part the arguments, unless they stand between double quotes.
platform::ProgramArguments SplitCommandLine(std::u16string_view line)
{
    // From -a "b c" d"e f" come three arguments: -a, b c and de f. The quotes themselves are
    // dropped and can't be escaped.
    platform::ProgramArguments arguments;
    std::u16string argument;
    bool isQuoted = false;
    const auto finish = [&]
    {
        // Several blanks in a row yield no empty arguments; nor does a pair of quotes with nothing
        // between.
        if (!argument.empty())
            arguments.push_back(platform::EncodeUtf8(std::exchange(argument, {})));
    };
    for (const char16_t unit : line)
    {
        if (unit == u'"')
            isQuoted = !isQuoted;
        else if (unit == u' ' && !isQuoted)
            finish();
        else
            argument += unit;
    }
    // The last argument has no blank behind it; one whose quote isn't closed ends here as well.
    finish();
    return arguments;
}

/// @param run gets the program's path and arguments
/// @returns its exit code, when it has ended by itself
template <class Run>
int RunProgram(const ExtractorParameters& parameters, const std::u16string& folder, const Run& run)
{
    const std::u16string program = folder + u'\\' + parameters.program;
    platform::MakeExecutable(program); // a package doesn't tell which of its files are programs
    std::optional<int> code;
    try
    {
        code = run(program, SplitCommandLine(parameters.commandLine));
    }
    catch (const std::exception& reason)
    {
        throw Explain(u"Failed to start presentation.", reason, parameters.program);
    }
    constexpr int LibraryIsMissing = 127; // so the system's loader ends a program
    // An empty code is equal to no number, so it passes here and becomes 0 below.
    if (code == LibraryIsMissing)
        throw Failure{u"The simulator could not be loaded due to missing dependencies."};
    return code.value_or(0);
}

Failure ExplainCode(int code)
{
    return {u"Simulator process exited with code: " + platform::DecodeText(std::to_string(code))};
}

// The try block spans the whole function, so failures of both steps are told as a folder that
// couldn't be made.
std::unique_ptr<platform::TemporaryFolder> MakeFolder(std::u16string_view kind, platform::TemporaryContent content)
try
{
    platform::TemporaryFolder::DeleteAbandoned(kind, content);
    return std::make_unique<platform::TemporaryFolder>(kind, content);
}
catch (const std::exception& reason)
{
    throw Explain(FolderFailure, reason);
}

/// @returns the exit code of the presentation, which has told of its errors itself
int ShowPresentation(pack::PackageReader& package, const ExtractorParameters& parameters,
                     const platform::ProgramArguments& more)
{
    constexpr int FirstOfSignals = 128;
    const platform::Successor presentation;
    // The pointer holds the folder until the function is left, by return or exception, so it
    // outlasts the extraction and the run.
    const auto folder = MakeFolder(u"presentation", platform::TemporaryContent::Programs);
    ExtractAll(package, platform::ToExactSystemPath(folder->GetPath()), [](double) {});
    const auto run = [&](const std::u16string& program, platform::ProgramArguments arguments)
    {
        // Those from the package come first, then the user's.
        arguments.insert(arguments.end(), more.begin(), more.end());
        return presentation.Run(program, arguments, folder->GetLock());
    };
    const int code = RunProgram(parameters, folder->GetPath(), run);
    constexpr int Wanted[] = {SIGINT, SIGHUP, SIGTERM};
    // Codes above 128 stand for a signal: 139 is 128 + 11, a segmentation fault, and is told as a
    // failure, whereas 143 is 128 + 15, SIGTERM, and is passed on like the codes up to 128.
    if (code > FirstOfSignals && std::ranges::count(Wanted, code - FirstOfSignals) == 0)
        throw ExplainCode(code);
    return code;
}

std::unique_ptr<ExtractionWindow> OpenWindow(const ExtractorParameters& parameters)
{
    auto window = platform::ScreenWindow::Open();
    if (!window)
        throw Failure{u"There is no screen to ask for a folder. Give it as the argument."};
    // Without this, the name taken below would be that of the link, "exe".
    const std::filesystem::path ownFile = std::filesystem::read_symlink(OwnFile);
    std::u16string parent =
        parameters.folder.empty() ? platform::FromSystemPath(ownFile.parent_path().string()) : parameters.folder;
    if (!parent.ends_with(u'\\'))
        parent += u'\\';
    // A program part.run offers the folder part-files.
    const std::u16string newFolder = platform::FromSystemPath(ownFile.stem().string()) + u"-files";
    return std::make_unique<ExtractionWindow>(std::move(window), parameters, std::move(parent), newFolder);
}

void Run(pack::PackageReader& package, const ExtractorParameters& parameters, const char* givenFolder)
{
    std::string folder;
    if (givenFolder != nullptr)
    {
        folder = givenFolder;
        ExtractAll(package, folder, [](double) {});
    }
    else
    {
        // Lives in this block only, so the window is gone before the program below starts.
        const auto window = OpenWindow(parameters);
        const auto chosen = window->AskForFolder();
        // To refuse is no failure: main then returns 0.
        if (!chosen)
            return;
        folder = platform::ToExactSystemPath(*chosen);
        ExtractAll(package, folder, [&window](double part) { window->ShowProgress(part); });
    }
    if (parameters.startsProgram && !parameters.program.empty())
    {
        const std::u16string place = platform::FromSystemPath(folder);
        const auto run = [&place](const std::u16string& program, const platform::ProgramArguments& arguments)
        { return platform::RunProgram(program, arguments, place); };
        // Unlike in ShowPresentation, each code but 0 is a failure.
        if (const int code = RunProgram(parameters, place, run); code != 0)
            throw ExplainCode(code);
    }
}

} // namespace

int main(int argc, char** argv)
{
    std::signal(SIGPIPE, SIG_IGN); // a screen that goes away must not end the extraction
    const char* const givenFolder = argc > 1 ? argv[1] : nullptr;
    // A string_view can't be made from a null pointer, so a missing argument counts as an empty
    // one.
    const std::string_view option = givenFolder != nullptr ? givenFolder : "";
    // Stands outside the try block, as the message below needs it even if the parameters can't be
    // read.
    std::u16string caption(FailureCaption);
    Failure failure;
    try
    {
        std::ifstream file(OwnFile, std::ios_base::binary);
        pack::PackageReader package(file);
        const ExtractorParameters parameters = ReadParameters(package);
        caption = parameters.failureCaption;
        const bool isPresentation = parameters.number == ExtractorParameters::Presentation;
        // Comes only after the parameters, as they tell which of the two texts fits.
        if (option == "-h" || option == "--help")
        {
            std::printf(isPresentation ? PresentationHelp : Help, argv[0]);
            return 0;
        }
        // The first argument decides: with --check all of them go on to the program in the
        // package, while a plain name is a folder for Run.
        if (isPresentation && (option.empty() || option.starts_with('-')))
            return ShowPresentation(package, parameters, {argv + 1, argv + argc});
        Run(package, parameters, givenFolder);
        return 0;
    }
    catch (const Failure& known)
    {
        failure = known;
    }
    catch (const std::exception& reason)
    {
        failure = Explain(u"Corrupt archive parameters", reason);
    }
    // This goes by whether there was an argument, so a presentation started with --check opens no
    // message box here.
    if (givenFolder == nullptr)
        platform::ShowMessageBox(failure.text, caption, platform::ButtonsOk);
    else
        std::fprintf(stderr, "%s\n", platform::EncodeUtf8(failure.text).c_str());
    return 1;
}
