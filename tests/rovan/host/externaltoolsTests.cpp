/*
 * Runs external tools through the facade and checks what reaches them. Tool writes a shell script
 * and its configuration into the tools folder beside the running program; the facade fills in the
 * placeholders of the command line and starts the script, which writes its arguments to a file
 * that GetHeard reads back. The configurations that run it set wait=1, so that this file is
 * complete when ExecuteExternalTool returns. Pictures and reports made for a tool stay on disk
 * afterwards, and the tests remove them.
 */
#include <rovan/tools/vxRovanToolsHandler.h>

#include <cadcam/tools/turning/vxRoundTurningTool.h>

#include <platform/path.h>
#include <platform/process.h>

#include <samples/handover/HandOver.h>

#include <tests/rovan/host/Host.h>
#include <tests/support/HostGlContext.h>
#include <tests/support/Meshes.h>

#include <gmock/gmock.h>

#include <set>
#include <sstream>
#include <sys/stat.h>

namespace
{

using namespace tests;
using testing::ElementsAre;
using testing::StartsWith;

// Quotes, a semicolon and a hash would break a command line pasted together for a shell, and the
// group is part of the script's path. The process number keeps test programs that run at the same
// time out of each other's folders.
const std::string Group = "it's \"mine\"; exit 1 #" + std::to_string(platform::GetProcessIdentifier());

/// A program beside the host's, which writes down what it is told: each argument in a line.
class Tool
{
public:
    /// @param name of its folder
    Tool(const std::string& name, const std::string& configuration) : m_folder(GetTools() / Group / name)
    {
        std::filesystem::create_directories(m_folder);
        // The shell's printf repeats its format for each argument, which gives one line apiece.
        // The output goes beside the script whatever the working folder is, and replaces that of
        // an earlier run.
        WriteBytes(m_folder / "write down.sh", "#!/bin/sh\nprintf '%s\\n' \"$@\" > \"$(dirname \"$0\")/heard\"\n");
        // Without the execute permission the script could not be started as a program.
        std::filesystem::permissions(m_folder / "write down.sh", std::filesystem::perms::owner_all);
        WriteBytes(m_folder / "config.ini", "[config]\n" + configuration);
    }
    Tool(const Tool&) = delete;
    Tool& operator=(const Tool&) = delete;
    // Removes the group's folder and not just this tool's, so two tools must not exist at the same
    // time. Copying is ruled out for the same reason.
    ~Tool() { std::filesystem::remove_all(m_folder.parent_path()); }

    // Gives the arguments of the latest run. One that held a line break would come back as two.
    [[nodiscard]] std::vector<std::string> GetHeard() const
    {
        std::istringstream text(ReadBytes(m_folder / "heard"));
        std::vector<std::string> lines;
        for (std::string line; std::getline(text, line);)
            lines.push_back(line);
        return lines;
    }

    [[nodiscard]] const std::filesystem::path& GetFolder() const noexcept { return m_folder; }

private:
    static std::filesystem::path GetTools()
    {
        return std::filesystem::path(platform::ToSystemPath(platform::GetProgramFolder())) / "tools";
    }

    std::filesystem::path m_folder;
};

TEST(ExternalTools, GetTheirArgumentsWhateverTheyHold)
{
    // Holds a quote, command substitutions, a placeholder and a backslash. It must arrive
    // unchanged, so neither a shell nor a second round of replacement may touch it.
    const std::string saveAs = "-a b\"; touch bad; $(touch worse) 'c' %mode% \\.txt";
    const Tool tool("say $HOME",
                    "exepath=write down.sh\nstartupdir=new/folder\nwait=1\n"
                    "commandline=-out=%saveas% %mode% \"two words\" %saveas% %other% -no=%other% -quiet -n=1;2\n");
    Host host;
    EXPECT_TRUE(host.facade.IsExternalToolAvailable(Group, u"say $HOME"));
    // Tool made just its own folder, so the nested start-up folder must have been created by the
    // component.
    EXPECT_TRUE(std::filesystem::is_directory(tool.GetFolder() / "new" / "folder"));
    host.facade.ExecuteExternalTool(Group, u"say $HOME", saveAs, nullptr);
    // Plain arguments come first and options after them, each split at its equals sign: -n=1;2
    // arrives as -n and 1;2. The unknown %other% is dropped, and so is the option -no that has
    // nothing else for a value.
    EXPECT_THAT(tool.GetHeard(), ElementsAre("MILL", "two words", "-out", saveAs, "-quiet", "-n", "1;2"));
}

TEST(ExternalTools, AreOnlyThoseThatCanBeUsed)
{
    // Declared before the host, which merely borrows it, so it is still there while the host is
    // destroyed.
    struct Listener : vxRovanPluginNotificationHandler
    {
        void OnLog(const misc::vxstring& text) override { log += text.ToAscii(); }
        std::string log;
    } listener;
    const Tool tool("missing program", "exepath=other\n");
    Host host;
    host.facade.RegisterNotificationHandler(misc::Borrow<vxRovanPluginNotificationHandler>(&listener));
    EXPECT_FALSE(host.facade.IsExternalToolAvailable(Group, u"missing program"));
    EXPECT_TRUE(host.facade.GetExternalToolConfiguration(Group, u"missing program").executable.empty());
    EXPECT_FALSE(host.facade.GetExternalTools().contains({Group, u"missing program"}));
    for (const auto& [name, reason] : {std::pair("missing program", "Specified executable does not exist"),
                                       std::pair("misspelt", "There is no such folder")})
    {
        // Otherwise the reason logged for the first tool would still be in the text checked for
        // the second.
        listener.log.clear();
        host.facade.ExecuteExternalTool(Group, misc::vxstring(name), {}, nullptr);
        EXPECT_THAT(listener.log, testing::AllOf(testing::HasSubstr(name), testing::HasSubstr(reason)));
    }
}

TEST(ExternalTools, HearWhetherTheWorkIsTurned)
{
    const Tool tool("mode", "exepath=write down.sh\nwait=1\ncommandline=%mode%\n");
    Host host("millturn");
    handover::Operation operation = handover::MillFlats(10, u"first");
    const auto insert = misc::MakeAutoPointer<cadcam::vxRoundTurningTool>(measures::vxUnitsFactory::Metric);
    for (const bool isTurned : {false, true})
    {
        // The same operation is loaded twice, and the turning insert alone makes the difference
        // between MILL and TURN.
        if (isTurned)
            operation.SetTools({cadcam::vxEnrichedTool(insert, u"tool")});
        host.facade.LoadOperations({operation}, measures::vxUnitsFactory::Metric, nullptr, nullptr);
        host.facade.ExecuteExternalTool(Group, u"mode", {}, nullptr);
        EXPECT_THAT(tool.GetHeard(), ElementsAre(isTurned ? "TURN" : "MILL"));
    }
}

/// A part that has been milled.
void CutPart(Host& host)
{
    host.facade.EnableVerification(true);
    host.facade.LoadOperations({handover::MillFlats(10, u"first")}, measures::vxUnitsFactory::Metric, nullptr, nullptr);
    // Progression 1 is the end of the job, so the pictures show the finished cuts.
    host.facade.SetCurrentMoveBySimulationProgression(1);
}

TEST(ExternalTools, GetPicturesAndReportsThatNobodyElseCanRead)
{
    const Tool tool("pictures",
                    "exepath=write down.sh\nwait=1\ncommandline=%isoviewpic% %topviewpic% %frontviewpic% %sideviewpic% "
                    "%isoturnviewpic% %cutturnviewpic% -report=%xmlreport%\n");
    Host host("millturn");
    CutPart(host);
    host.facade.ExecuteExternalTool(Group, u"pictures", {}, nullptr);

    const std::vector<std::string> files = tool.GetHeard();
    // Six pictures, the option name and the report's path make eight. Options follow plain
    // arguments, so the report is the last one.
    ASSERT_EQ(files.size(), 8U);
    std::set<std::string> contents;
    for (const std::string& file : files)
        if (file != "-report")
        {
            struct stat status{};
            ASSERT_EQ(stat(file.c_str(), &status), 0) << file;
            // Read and write for the owner, nothing for the group or others.
            EXPECT_EQ(status.st_mode & 0777U, 0600U) << file;
            const std::string content = ReadBytes(file);
            EXPECT_THAT(content, StartsWith(file == files.back() ? "<?xml" : "\xFF\xD8\xFF"));
            // The set refuses content it already holds, so two views that came out alike would be
            // noticed.
            EXPECT_TRUE(contents.insert(content).second) << "the same as another one";
            std::filesystem::remove(file);
        }
}

/// Whoever draws the machine, or nobody.
TEST(ExternalTools, GetPicturesBesideThoseOfTheHost)
{
    const Tool tool("picture", "exepath=write down.sh\nwait=1\ncommandline=%topviewpic%\n");
    const HostGlContext context;
    const EGLContext current = eglGetCurrentContext();
    // Created without Host, because the facade gets the caller's graphics context here in place of
    // a window. It must therefore be destroyed by hand below.
    vxRovanFacade& facade = *vxRovanFacade::Create(WithoutChecks(), current, 0);
    facade.LoadMachineDefinition(Host::GetMachineFile("mill3"), nullptr);
    facade.ExecuteExternalTool(Group, u"picture", {}, nullptr);
    // Drawing the picture may need another context, but the caller's must be current again
    // afterwards.
    EXPECT_EQ(eglGetCurrentContext(), current);
    vxRovanFacade::Destroy();

    const std::string file = tool.GetHeard().at(0);
    EXPECT_THAT(ReadBytes(file), StartsWith("\xFF\xD8\xFF"));
    std::filesystem::remove(file);
}

TEST(ExternalTools, GetPicturesBeforeThereIsAMachine)
{
    const Tool tool("picture", "exepath=write down.sh\nwait=1\ncommandline=%isoturnviewpic%\n");
    // Without a machine name Host loads no machine, yet the tool must still be given a picture.
    Host host;
    host.facade.ExecuteExternalTool(Group, u"picture", {}, nullptr);
    const std::string file = tool.GetHeard().at(0);
    EXPECT_THAT(ReadBytes(file), StartsWith("\xFF\xD8\xFF"));
    std::filesystem::remove(file);
}

/// The part itself while it turns, and not the body that it sweeps; on the background that the user has chosen.
TEST(ExternalTools, GetPicturesOfWhatTheUserMakes)
{
    const Tool tool("picture", "exepath=write down.sh\nwait=1\ncommandline=%sideviewpic%\n");
    Host host("millturn");
    vxIRovanViewService& view = host.facade.GetViewService();
    view.SetSceneSize(400, 300);
    const auto takePicture = [&](vxRovanOperationDefines::TurningSpindleMode mode)
    {
        handover::Operation operation = handover::MillFlats(10, u"first");
        // A square block sweeps a round body when it turns, so a picture of the swept body could
        // not match that of the standing part.
        operation.SetMeshReplacements({{u"first_workpiece", Block({40, 40, 90})}});
        operation.SetStockTurningSpindleMode({}, mode);
        host.facade.LoadOperations({operation}, measures::vxUnitsFactory::Metric, nullptr, nullptr);
        host.facade.ExecuteExternalTool(Group, u"picture", {}, nullptr);
        const std::string file = tool.GetHeard().at(0);
        const std::string picture = ReadBytes(file);
        std::filesystem::remove(file);
        return picture;
    };
    using Mode = vxRovanOperationDefines::TurningSpindleMode;
    const std::string standing = takePicture(Mode::NotTurning);
    // Compares the files byte for byte. A plain truth check keeps a failure from printing the
    // binary content.
    EXPECT_TRUE(takePicture(Mode::Turning) == standing);
    view.SetBgType(mmedia::vxOpenGLBackgroundImage::Color);
    view.SetBgColor({1, 0, 0});
    EXPECT_FALSE(takePicture(Mode::NotTurning) == standing);
}

TEST(ExternalTools, LeaveTheViewIsometric)
{
    const Tool tool("picture", "exepath=write down.sh\nwait=1\ncommandline=%topviewpic%\n");
    Host host("mill3");
    vxIRovanViewService& view = host.facade.GetViewService();
    view.SetSceneSize(400, 300);
    // Starts from the front, so that an isometric view afterwards can't be just what was there
    // before.
    view.SetCurrentView(view.GetCurrentView().CreateFront());
    host.facade.ExecuteExternalTool(Group, u"picture", {}, nullptr);
    const vxRovanView after = view.GetCurrentView();
    const auto direction = after.GetViewPoint() - after.GetSceneCenter();
    // Equal x and z with an opposite y is a direction such as (1, -1, 1). The tolerance grows with
    // the distance: at a length of 1000 it is 1.
    EXPECT_NEAR(direction.x, direction.z, 1e-3F * GetLength(direction));
    EXPECT_NEAR(direction.x, -direction.y, 1e-3F * GetLength(direction));
    std::filesystem::remove(tool.GetHeard().at(0));
}

} // namespace
