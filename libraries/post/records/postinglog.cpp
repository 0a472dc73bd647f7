/*
 * Writes a compressed log of a posting: the settings, a thin tool of the known length, the
 * toolpath and the moves that came out. An ini file beside the program turns this on and names the
 * folder. WriteEngineDebugLog looks the folder up, adds a name made from the local time and calls
 * WritePostingLog, which may throw. The two debug functions swallow what is raised, so that a
 * failing log can't stop a posting.
 */
#include <post/records/postinglog.h>

#include <post/records/postedtoolpathrecords.h>
#include <post/records/settingrecords.h>

#include <cadcam/streams/toolpathrecords.h>
#include <cadcam/streams/toolrecords.h>
#include <cadcam/tools/revolved/vxTaperMill.h>
#include <cadcam/values/tolerances.h>

#include <misc/files/filestreams.h>
#include <misc/files/filesystem.h>
#include <misc/files/inifile.h>
#include <misc/pack/vxCompressedOutputFileStream.h>

#include <platform/process.h>

#include <cmath>
#include <cstdio>
#include <ctime>

namespace post
{
namespace
{

/// Its toolpath was posted without a tool, of which only the length is known.
misc::vxAutoPointer<cadcam::vxTool> MakeLoggedTool(const PoseSolver& solver)
{
    constexpr double Thin = 0.0001;
    const double known = solver.GetSetup().toolLength;
    // A length of about 0 is replaced so that the mill has some: 0 gives a flute of 0.0001 and a
    // shoulder of 0.0002, while 50 gives 50 and 50.0001.
    const double length = std::abs(known) <= cadcam::Rounding ? Thin : known;
    const auto units = solver.GetMachine().GetUnits();
    return misc::MakeAutoPointer<cadcam::vxTaperMill>(cadcam::MillBody{.diameter = Thin,
                                                                       .fluteLength = length,
                                                                       .shoulderLength = length + Thin,
                                                                       .holder = cadcam::vxHolderDefinition(units),
                                                                       .arbor = cadcam::vxArborDefinition(units),
                                                                       .units = units},
                                                      cadcam::MillCorner{},
                                                      2.0);
}

void WriteSettings(cadcam::RecordWriter& writer, const PoseSolver& solver, const ToolpathOptions& options)
{
    const PostingSetup& setup = solver.GetSetup();
    writer(solver.GetMachine());
    // No count goes before the modes, so a reader has to know how many there are.
    for (const auto mode : setup.angleModes)
        writer(mode);
    writer(setup.offset, setup.toolLength, setup.parameters, setup.dynamics, options.transform, options.hasLatheTool);
}

/// Month, day and year, then the time, each with two digits.
misc::vxstring MakeLogName()
{
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    char text[40] = {};
    // The name has 33 characters, which with the closing zero fit into the 40.
    static_cast<void>(std::strftime(text, sizeof text, "QDLLogFile_%m_%d_%y__%H_%M_%S.qdl", &local));
    return {static_cast<const char*>(text)};
}

/// Ends in a backslash. Empty when nothing is to be logged.
misc::vxstring FindLogFolder()
{
    constexpr const char16_t* Missing = u"__LUMO__TEST__";
    const misc::vxstring programFolder(platform::GetProgramFolder());
    const misc::vxstring settings = programFolder + u"QuadrelEngine.ini";
    if (!misc::FileExists(settings))
        return {};
    // The default tells a key that isn't there from one that is empty: the first turns logging
    // off, the second leads to the program's folder.
    misc::vxstring folder = misc::ReadIniString(u"DebugEngine", u"LogFilesLocation", Missing, settings, 255);
    if (folder == Missing)
        return {};
    if (folder.empty() || !misc::IsDirectory(folder))
        return programFolder;
    return folder.View().ends_with(u'\\') ? folder : folder + u"\\";
}

} // namespace

void WritePostingLog(const misc::vxstring& fileName, const cadcam::vxToolPath& toolpath, const PoseSolver& solver,
                     const ToolpathOptions& options, const PostedSteps& steps)
{
    constexpr std::uint32_t Marker = 0x204C4451; // "QDL "
    using pack::vxCompressedOutputFileStream;
    std::FILE* const file = misc::OpenFile(fileName, "wb+");
    if (file == nullptr)
        throw misc::vxException(0, u"The posting log can't be written: " + fileName);
    // The method's name stands uncompressed at the front, so it is written before the stream
    // starts on the file.
    std::fputs("BZIP2", file); // the stream tells of a disk that is full
    vxCompressedOutputFileStream stream(file, vxCompressedOutputFileStream::Method::Bzip2, true);
    cadcam::RecordWriter writer(stream);
    writer(Marker, cadcam::NewestStreamVersion);
    // TakeFormat in binarypostdefinition.cpp takes such flags in the same order, strings before
    // sizes.
    writer(true, true); // characters of two bytes, sizes of eight
    WriteSettings(writer, solver, options);
    writer(MakeLoggedTool(solver), toolpath);
    // The number of rotary axes comes from the machine and holds for all steps, so each must have
    // as many angles.
    writer(PostedToolpathRecord{steps, solver.GetMachine().GetRotaryAxes().size(), options.transform});
    stream.Close();
}

// The try covers the whole body, since an exception that left a noexcept function would end the
// program.
bool HasEngineDebugLog() noexcept
try
{
    return !FindLogFolder().empty();
}
catch (...) // then nothing will be logged either
{
    return false;
}

void WriteEngineDebugLog(const cadcam::vxToolPath& toolpath, const PoseSolver& solver, const ToolpathOptions& options,
                         const PostedSteps& steps) noexcept
try
{
    const misc::vxstring folder = FindLogFolder();
    if (!folder.empty())
        WritePostingLog(folder + MakeLogName(), toolpath, solver, options, steps);
}
catch (...) // whoever posts has got what he wanted
{
}

} // namespace post
