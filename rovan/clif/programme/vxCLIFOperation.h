#pragma once

#include <rovan/clif/programme/vxTransformationContainer.h>
#include <rovan/operations/input/vxRovanCADCAMInputOperation.h>

/// One operation as commands instead of posted moves. It is a record for hosts: the simulation doesn't run it.
///
/// Copies share commands and meshes; all else is their own. An operation that was moved from keeps its texts and its
/// numbers, and has empty lists.
class ROVAN_API vxCLIFOperation
{
public:
    using Defines = vxRovanOperationDefines;
    using Texts = std::vector<misc::vxstring>;
    using Tools = std::list<cadcam::vxEnrichedTool>;
    using ToolLengths = std::map<misc::vxstring, double>;
    using Mountings = std::vector<Defines::Mounting>;
    using ToolJobs = std::vector<Defines::ToolJob>;
    using Transforms = std::vector<vxTransformationContainer>;
    using MovePresentationFormat = vxRovanCADCAMInputOperation::MovePresentationFormat;

    class ROVAN_API SpindleInformation : public Defines::SpindleInformation
    {
    public:
        SpindleInformation() = default;
        explicit SpindleInformation(bool maintainAcrossOperations)
            : m_maintainAcrossOperations(maintainAcrossOperations)
        {
        }
        SpindleInformation(const Defines::SpindleInformation& information) : Defines::SpindleInformation(information) {}

        /// Whether it holds beyond the operation's end.
        [[nodiscard]] bool IsMaintainAcrossOperations() const noexcept { return m_maintainAcrossOperations; }
        void SetMaintainAcrossOperations(bool maintain) noexcept { m_maintainAcrossOperations = maintain; }

        bool operator==(const SpindleInformation& other) const noexcept
        {
            return Defines::SpindleInformation::operator==(other) &&
                   m_maintainAcrossOperations == other.m_maintainAcrossOperations;
        }

    private:
        bool m_maintainAcrossOperations = false;
    };
    using Spindles = std::vector<SpindleInformation>;

    /// Another mesh for a named object of the machine.
    struct ROVAN_API MeshReplacement
    {
        using Mesh = misc::vxAutoPointer<cadcam::vxTMesh<float>>;

        MeshReplacement(const std::pair<misc::vxstring, Mesh>& nameAndMesh, bool flag)
            : name(nameAndMesh.first), mesh(nameAndMesh.second), flag(flag)
        {
        }
        MeshReplacement(const MeshReplacement&) = default;
        MeshReplacement& operator=(const MeshReplacement&) = default;

        misc::vxstring name;
        Mesh mesh;
        bool flag; ///< of the host's own
    };
    using MeshReplacements = std::vector<MeshReplacement>;

    /// The titles of the axis columns in one text, separated by blanks; double quotes hold together what has some.
    [[nodiscard]] const misc::vxstring& GetHeaderAxisNames() const noexcept { return m_headerAxisNames; }
    void SetHeaderAxisNames(const misc::vxstring& names) { m_headerAxisNames = names; }
    [[nodiscard]] const misc::vxstring& GetCommentColumns() const noexcept { return m_commentColumns; }
    void SetCommentColumns(const misc::vxstring& columns) { m_commentColumns = columns; }

    [[nodiscard]] const std::int32_t& GetOperationNumber() const noexcept { return m_number; }
    void SetOperationNumber(const std::int32_t& number) noexcept { m_number = number; }
    [[nodiscard]] const misc::vxstring& GetOperationComment() const noexcept { return m_comment; }
    void SetOperationComment(const misc::vxstring& comment) { m_comment = comment; }
    [[nodiscard]] std::int32_t GetOperationUniqueId() const noexcept { return m_uniqueId; }
    void SetOperationUniqueId(std::int32_t id) noexcept { m_uniqueId = id; }
    [[nodiscard]] std::int32_t GetOperationParent() const noexcept { return m_parent; }
    void SetOperationParent(std::int32_t parent) noexcept { m_parent = parent; }

    [[nodiscard]] const Tools& GetTools() const noexcept { return m_tools; }
    void SetTools(const Tools& tools) { m_tools = tools; }
    [[nodiscard]] const ToolLengths& GetCustomToolLengthCompensationValues() const noexcept { return m_toolLengths; }
    void SetCustomToolLengthCompensationValues(const ToolLengths& lengths) { m_toolLengths = lengths; }
    [[nodiscard]] const Mountings& GetMountings() const noexcept { return m_mountings; }
    void SetMountings(const Mountings& mountings) { m_mountings = mountings; }
    [[nodiscard]] const ToolJobs& GetToolJobs() const noexcept { return m_toolJobs; }
    void SetToolJobs(const ToolJobs& jobs) { m_toolJobs = jobs; }
    [[nodiscard]] const Spindles& GetSpindleInformation() const noexcept { return m_spindles; }
    [[nodiscard]] Spindles& GetSpindleInformation() noexcept { return m_spindles; }
    void SetSpindleInformation(const Spindles& spindles) { m_spindles = spindles; }

    [[nodiscard]] const Transforms& GetTransforms() const noexcept { return m_transforms; }
    void SetTransforms(const Transforms& transforms) { m_transforms = transforms; }
    [[nodiscard]] const Transforms& GetRelativeTransforms() const noexcept { return m_relativeTransforms; }
    void SetRelativeTransforms(const Transforms& transforms) { m_relativeTransforms = transforms; }

    [[nodiscard]] float GetMachineAxisInterpolationThresholdAngle() const noexcept { return m_thresholdAngle; }
    void SetMachineAxisInterpolationThresholdAngle(float angle) noexcept { m_thresholdAngle = angle; }
    [[nodiscard]] bool ArePreviousOperationAxesUsedAsReference() const noexcept { return m_usesPreviousAxes; }
    /// Counts for good.
    void UsePreviousOperationAxesAsReference() noexcept { m_usesPreviousAxes = true; }

    [[nodiscard]] const vxCLIFCommands& GetCommands() const noexcept { return m_commands; }
    void SetCommands(const vxCLIFCommands& commands) { m_commands = commands; }
    /// Carried out before the commands.
    [[nodiscard]] const vxCLIFCommands& GetInitializationBlock() const noexcept { return m_initializationBlock; }
    void SetInitializationBlock(const vxCLIFCommands& commands) { m_initializationBlock = commands; }
    void AddToInitializationBlock(const misc::vxAutoPointer<vxCLIFCommand>& command)
    {
        m_initializationBlock.push_back(command);
    }

    [[nodiscard]] const Texts& GetWarningMessages() const noexcept { return m_warningMessages; }
    void SetWarningMessages(const Texts& messages) { m_warningMessages = messages; }
    [[nodiscard]] const Defines::PostConfig& GetPostConfig() const noexcept { return m_postConfig; }
    void SetPostConfig(const Defines::PostConfig& config) { m_postConfig = config; }
    [[nodiscard]] const MeshReplacements& GetMeshReplacements() const noexcept { return m_meshReplacements; }
    void SetMeshReplacements(const MeshReplacements& replacements) { m_meshReplacements = replacements; }
    [[nodiscard]] const MovePresentationFormat& GetMovePresentationFormat() const noexcept
    {
        return m_movePresentationFormat;
    }
    void SetMovePresentationFormat(const MovePresentationFormat& format) { m_movePresentationFormat = format; }
    [[nodiscard]] const Defines::WorkCoordinatePoint& GetWorkCoordinatePoint() const noexcept
    {
        return m_workCoordinatePoint;
    }
    void SetWorkCoordinatePoint(const Defines::WorkCoordinatePoint& point) { m_workCoordinatePoint = point; }

    // SetPostConfig has taken their place: these are always empty, and setting them does nothing.

    [[nodiscard]] misc::vxstring GetCustomPostingConfiguration() const { return {}; }
    void SetCustomPostingConfiguration(const misc::vxstring& /*configuration*/) noexcept {}
    [[nodiscard]] misc::vxstring GetCustomPostingConfigurationToolName() const { return {}; }
    void SetCustomPostingConfigurationToolName(const misc::vxstring& /*name*/) noexcept {}
    [[nodiscard]] misc::vxstring GetCustomPostingConfigurationWorkpieceName() const { return {}; }
    void SetCustomPostingConfigurationWorkpieceName(const misc::vxstring& /*name*/) noexcept {}

    /// Always; setting it does nothing.
    [[nodiscard]] bool GetShowHeaderExtraInfo() const noexcept { return true; }
    void SetShowHeaderExtraInfo(bool /*show*/) noexcept {}

    /// Not compared: comment columns, warnings, the initialisation block, mesh replacements and the work coordinate
    /// point. Further blanks between the header's names don't count.
    bool operator==(const vxCLIFOperation& other) const;

private:
    [[nodiscard]] auto GetCompared() const;

    misc::Kept<misc::vxstring> m_headerAxisNames;
    misc::Kept<misc::vxstring> m_commentColumns;
    std::int32_t m_number = 0;
    misc::Kept<misc::vxstring> m_comment;
    std::int32_t m_uniqueId = 0;
    std::int32_t m_parent = -1;
    misc::Given<Tools> m_tools;
    misc::Given<ToolLengths> m_toolLengths;
    misc::Given<Mountings> m_mountings;
    misc::Given<ToolJobs> m_toolJobs;
    misc::Given<Spindles> m_spindles;
    misc::Given<Transforms> m_transforms;
    misc::Given<Transforms> m_relativeTransforms;
    float m_thresholdAngle = 0;
    bool m_usesPreviousAxes = false;
    misc::Given<vxCLIFCommands> m_commands;
    misc::Given<Texts> m_warningMessages;
    Defines::PostConfig m_postConfig;
    misc::Given<vxCLIFCommands> m_initializationBlock;
    misc::Given<MeshReplacements> m_meshReplacements;
    misc::Given<MovePresentationFormat> m_movePresentationFormat;
    Defines::WorkCoordinatePoint m_workCoordinatePoint;
};
