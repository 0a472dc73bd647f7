#pragma once

#include <rovan/clif/vxCLIFRTCPCommand.h>
#include <rovan/operations/input/vxRovanOperationDefines.h>
#include <rovan/operations/input/vxRovanToolParams.h>

#include <cadcam/posted/vxEnrichedPostedTP.h>
#include <cadcam/posted/vxEnrichedTool.h>

#include <misc/core/Given.h>
#include <misc/core/Kept.h>

#include <cstddef>
#include <cstdint>
#include <map>
#include <utility>
#include <vector>

/// One operation as the host hands it in: where the machine's axes go, with which tools, on what.
///
/// Copies share the toolpath, the meshes and the commands; all else is their own. An operation that was moved from
/// keeps its texts, its numbers and its toolpath, and has empty lists.
class ROVAN_API vxRovanCADCAMInputOperation
{
public:
    using Defines = vxRovanOperationDefines;
    using Texts = std::vector<misc::vxstring>;
    using Toolpath = misc::vxAutoPointer<cadcam::vxEnrichedPostedTP>;
    using Tools = std::vector<cadcam::vxEnrichedTool>;
    using ToolParams = std::vector<vxRovanToolParams>;
    using Transforms = std::vector<std::pair<misc::vxstring, cadcam::vxMatrix<double, 4, 4>>>;
    using Mountings = std::vector<Defines::Mounting>;
    using MoveNumbers = std::vector<std::uint32_t>;
    using RTCPCommands = std::map<std::size_t, vxCLIFRTCPCommand>;
    using ToolJobs = std::vector<Defines::ToolJob>;
    using SpindleModes = std::map<misc::vxstring, Defines::TurningSpindleMode>;
    using Spindles = std::vector<Defines::SpindleInformation>;
    using ToolPoints = std::map<misc::vxstring, const cadcam::vxTPoint3d<float>>;
    using MeshReplacements = std::vector<std::pair<misc::vxstring, misc::vxAutoPointer<cadcam::vxTMesh<float>>>>;

    /// Whether a column of the list of moves is shown.
    enum class MovePresentationFormatSwitch : std::int32_t
    {
        Hide = 1,
        Show = 2
    };
    using MovePresentationFormat = std::vector<std::pair<misc::vxstring, MovePresentationFormatSwitch>>;

    vxRovanCADCAMInputOperation() = default;

    /// @param headerAxisNames the titles of the axis columns in one text, separated by "<EOC>" or by blanks
    /// @param axisNames the first names the first value of every move, and so on
    /// @param toolpath may be empty
    /// @throws vxcadcamException 2156 when the moves have more or fewer values than there are different names
    vxRovanCADCAMInputOperation(const misc::vxstring& headerAxisNames, const Texts& axisNames, const Tools& tools,
                                const Transforms& transforms, const Toolpath& toolpath, const misc::vxstring& comment,
                                const std::int32_t& number);
    vxRovanCADCAMInputOperation(const misc::vxstring& headerAxisNames, const Texts& axisNames, const Tools& tools,
                                const ToolParams& toolParams, const Transforms& transforms, const Toolpath& toolpath,
                                const misc::vxstring& comment, const std::int32_t& number,
                                const Mountings& mountings = {});

    [[nodiscard]] const misc::vxstring& GetHeaderAxisNames() const noexcept { return m_headerAxisNames; }
    void SetHeaderAxisNames(const misc::vxstring& names) { m_headerAxisNames = names; }

    /// The titles of the columns into which "<EOC>" splits the comments of the moves, separated in the same way.
    [[nodiscard]] const misc::vxstring& GetCommentColumns() const noexcept { return m_commentColumns; }
    void SetCommentColumns(const misc::vxstring& columns) { m_commentColumns = columns; }

    [[nodiscard]] const Texts& GetAxisNames() const noexcept { return m_axisNames; }
    /// Nothing happens for the names that are there.
    /// @throws vxcadcamException 2156 when they don't fit the toolpath; they are set all the same, so that the toolpath
    /// can follow
    void SetAxisNames(const Texts& names);

    /// The place of the axis in the moves. When a name stands there twice, its first place.
    /// @throws vxcadcamException 3416 for an unknown name
    [[nodiscard]] const std::size_t& GetIndexForAxis(const misc::vxstring& axisName) const;
    [[nodiscard]] bool IsAxisAvailable(const misc::vxstring& axisName) const;

    [[nodiscard]] const Toolpath& GetEnrichedPostedTP() const noexcept { return m_toolpath; }
    /// @throws vxcadcamException 2156 when it doesn't fit the axis names; the operation then keeps the old one
    void SetEnrichedPostedTP(const Toolpath& toolpath);

    [[nodiscard]] const Tools& GetTools() const noexcept { return m_tools; }
    void SetTools(const Tools& tools) { m_tools = tools; }
    /// The parameters have the order of the tools.
    [[nodiscard]] const ToolParams& GetToolParams() const noexcept { return m_toolParams; }
    void SetToolParams(const ToolParams& params) { m_toolParams = params; }
    [[nodiscard]] const ToolJobs& GetToolJobs() const noexcept { return m_toolJobs; }
    void SetToolJobs(const ToolJobs& jobs) { m_toolJobs = jobs; }

    /// Where named objects of the machine stand.
    [[nodiscard]] const Transforms& GetTransforms() const noexcept { return m_transforms; }
    void SetTransforms(const Transforms& transforms) { m_transforms = transforms; }
    [[nodiscard]] const Mountings& GetMountings() const noexcept { return m_mountings; }
    void SetMountings(const Mountings& mountings) { m_mountings = mountings; }

    [[nodiscard]] const misc::vxstring& GetComment() const noexcept { return m_comment; }
    void SetComment(const misc::vxstring& comment) { m_comment = comment; }
    [[nodiscard]] const std::int32_t& GetNumber() const noexcept { return m_number; }
    void SetNumber(const std::int32_t& number) noexcept { m_number = number; }
    /// Tells apart operations of the same number; 0 and -1 don't.
    [[nodiscard]] std::int32_t GetUniqueNumber() const noexcept { return m_uniqueNumber; }
    void SetUniqueNumber(std::int32_t number) noexcept { m_uniqueNumber = number; }
    [[nodiscard]] std::int32_t GetParentNumber() const noexcept { return m_parentNumber; }
    void SetParentNumber(std::int32_t number) noexcept { m_parentNumber = number; }

    /// At which moves the simulation stops, counted from 1 over all operations.
    [[nodiscard]] const MoveNumbers& GetStopPositions() const noexcept { return m_stopPositions; }
    void SetStopPositions(const MoveNumbers& positions) { m_stopPositions = positions; }
    /// The same, counted from 1 in this operation.
    [[nodiscard]] const MoveNumbers& GetIndexedStopCommands() const noexcept { return m_indexedStopCommands; }
    void SetIndexedStopCommands(const MoveNumbers& indexes) { m_indexedStopCommands = indexes; }
    [[nodiscard]] const RTCPCommands& GetIndexedRTCPCommands() const noexcept { return m_indexedRTCPCommands; }
    void SetIndexedRTCPCommands(const RTCPCommands& commands) { m_indexedRTCPCommands = commands; }

    [[nodiscard]] const Texts& GetWarningMessages() const noexcept { return m_warningMessages; }
    void SetWarningMessages(const Texts& messages) { m_warningMessages = messages; }

    [[nodiscard]] const Spindles& GetSpindleInformation() const noexcept { return m_spindles; }
    void SetSpindleInformation(const Spindles& spindles);
    /// The modes of all spindles, also those of tools, by their names. Of several with one name the last one counts.
    [[nodiscard]] const SpindleModes& GetStockTurningSpindleMode() const noexcept { return m_spindleModes; }
    /// These take the place of all spindles but those of tools.
    void SetStockTurningSpindleMode(const SpindleModes& modes);
    void SetStockTurningSpindleMode(const misc::vxstring& spindleName, Defines::TurningSpindleMode mode);

    [[nodiscard]] const Defines::PostConfig& GetPostConfig() const noexcept { return m_postConfig; }
    void SetPostConfig(const Defines::PostConfig& config) { m_postConfig = config; }
    [[nodiscard]] const Defines::WorkCoordinatePoint& GetWorkCoordinatePoint() const noexcept
    {
        return m_workCoordinatePoint;
    }
    void SetWorkCoordinatePoint(const Defines::WorkCoordinatePoint& point) { m_workCoordinatePoint = point; }

    /// The point of each tool whose way is shown, where it isn't the tip.
    [[nodiscard]] ToolPoints GetToolsAndCustomToolPointsForToolpathRendering() const { return m_toolPoints; }
    void SetToolsAndCustomToolPointsForToolpathRendering(const ToolPoints& points);

    /// Carried out before the first move.
    [[nodiscard]] const vxCLIFCommands& GetInitializationBlock() const noexcept { return m_initializationBlock; }
    void SetInitializationBlock(const vxCLIFCommands& commands) { m_initializationBlock = commands; }
    void AddInitializationBlockCommand(const misc::vxAutoPointer<vxCLIFCommand>& command)
    {
        m_initializationBlock.push_back(command);
    }

    /// Other meshes for named objects of the machine.
    [[nodiscard]] const MeshReplacements& GetMeshReplacements() const noexcept { return m_meshReplacements; }
    void SetMeshReplacements(const MeshReplacements& replacements) { m_meshReplacements = replacements; }

    [[nodiscard]] const MovePresentationFormat& GetMovePresentationFormat() const noexcept
    {
        return m_movePresentationFormat;
    }
    void SetMovePresentationFormat(const MovePresentationFormat& format) { m_movePresentationFormat = format; }

    /// Always; setting it does nothing.
    [[nodiscard]] bool GetShowHeaderExtraInfo() const noexcept { return true; }
    void SetShowHeaderExtraInfo(bool /*show*/) noexcept {}

    /// Not compared: comment columns, indexed stop and RTCP commands, warnings, custom tool points, the initialisation
    /// block, mesh replacements and the work coordinate point.
    bool operator==(const vxRovanCADCAMInputOperation& other) const;

protected:
    void MapAxesIndexesByAxesNames();
    /// @throws vxcadcamException 2156
    void ValidateEnrichedToolpath(const Toolpath& toolpath) const;

private:
    [[nodiscard]] auto GetCompared() const;

    misc::Kept<misc::vxstring> m_headerAxisNames;
    misc::Kept<misc::vxstring> m_commentColumns;
    misc::Given<Texts> m_axisNames;
    misc::Given<Tools> m_tools;
    misc::Given<ToolParams> m_toolParams;
    misc::Kept<Toolpath> m_toolpath;
    misc::Given<Transforms> m_transforms;
    misc::Given<Mountings> m_mountings;
    misc::Kept<misc::vxstring> m_comment;
    std::int32_t m_number = 0;
    misc::Given<MoveNumbers> m_stopPositions;
    misc::Given<MoveNumbers> m_indexedStopCommands;
    misc::Given<RTCPCommands> m_indexedRTCPCommands;
    misc::Given<ToolJobs> m_toolJobs;
    std::int32_t m_uniqueNumber = 0;
    std::int32_t m_parentNumber = -1;
    misc::Given<Texts> m_warningMessages;
    misc::Given<Spindles> m_spindles;
    misc::Given<SpindleModes> m_spindleModes; ///< of m_spindles
    Defines::PostConfig m_postConfig;
    misc::Given<ToolPoints> m_toolPoints;
    misc::Given<vxCLIFCommands> m_initializationBlock;
    misc::Given<MeshReplacements> m_meshReplacements;
    misc::Given<std::map<misc::vxstring, std::size_t>> m_axisIndexes; ///< of the first place of each name
    misc::Given<MovePresentationFormat> m_movePresentationFormat;
    Defines::WorkCoordinatePoint m_workCoordinatePoint;
};
