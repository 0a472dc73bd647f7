#pragma once

#include <rovan/machine/model/vxCollisionGroup.h>
#include <rovan/machine/model/vxPreprocessorRecord.h>

#include <cadcam/values/vxMatrix.h>

#include <misc/core/vxMeasurable.h>

#include <map>
#include <vector>

class vxGenericPostDef;

namespace misc
{
class vxFileName;
}

namespace rovan
{

/// Objects of the main tree that must not touch each other: those of one side those of the other.
struct ROVAN_API CollisionGroup
{
    misc::vxstring name;
    vxCollisionGroup firstSide;
    vxCollisionGroup secondSide;

    bool operator==(const CollisionGroup&) const = default;
};

/// What a machine's file says beside its objects.
class ROVAN_API MachineSections : public measures::vxMeasurable
{
public:
    using Matrix = cadcam::vxMatrix<float, 4, 4>;
    using CollisionGroups = std::map<misc::vxstring, CollisionGroup>;

    [[nodiscard]] const misc::vxstring& GetName() const noexcept { return m_name; }
    void SetName(const misc::vxstring& name) { m_name = name; }
    [[nodiscard]] const misc::vxstring& GetControllerName() const noexcept { return m_controllerName; }
    void SetControllerName(const misc::vxstring& name) { m_controllerName = name; }

    /// How the machine is looked at first. Its translation keeps its numbers when the units change.
    [[nodiscard]] const Matrix& GetViewTransform() const noexcept { return m_viewTransform; }
    void SetViewTransform(const Matrix& transform) noexcept { m_viewTransform = transform; }

    /// The version of the file's format.
    [[nodiscard]] float GetVersion() const noexcept { return m_version; }
    void SetVersion(float version) noexcept { m_version = version; }
    [[nodiscard]] static float GetCurrentVersion() noexcept { return CurrentVersion; }

    [[nodiscard]] const CollisionGroups& GetCollisionGroups() const noexcept { return m_collisionGroups; }
    void SetCollisionGroups(CollisionGroups groups) { m_collisionGroups = std::move(groups); }
    /// @throws vxRovanMachDefSemanticException 10 when there is none of that name
    void RemoveCollisionGroup(const misc::vxstring& name);

    [[nodiscard]] const std::vector<vxPreprocessorRecord>& GetPreprocessorDefinitions() const noexcept
    {
        return m_preprocessors;
    }
    void SetPreprocessorDefinitions(std::vector<vxPreprocessorRecord> definitions);
    void AddPreprocessorDefinition(const vxPreprocessorRecord& definition);

    /// Copies the scripts beside the file of the machine. The user is warned of each that can't be copied.
    /// @param folder with its last backslash
    void CopyPreprocessorFiles(const misc::vxstring& folder) const;

    /// All files that the definition names, in the order in which they were found.
    [[nodiscard]] const std::vector<misc::vxFileName>& GetReferencedFiles() const noexcept { return m_referencedFiles; }
    void AddReferencedFile(const misc::vxFileName& file);

    [[nodiscard]] const std::vector<vxGenericPostDef>& GetPostDefinitions() const noexcept { return m_postDefinitions; }
    /// Converts them to the units of the machine.
    void SetPostDefinitions(std::vector<vxGenericPostDef> definitions);

    /// Objects of the main tree under which the loaded programme has mounted others.
    [[nodiscard]] const std::vector<misc::vxstring>& GetObjectsToClear() const noexcept { return m_objectsToClear; }
    void SetObjectsToClear(std::vector<misc::vxstring> names) { m_objectsToClear = std::move(names); }

protected:
    explicit MachineSections(Units units);
    MachineSections(const MachineSections&) = delete;
    MachineSections& operator=(const MachineSections&);
    ~MachineSections() override;

    /// Converts the post definitions.
    void Scale(Units newUnits, const double& factor) override;

    /// Adds the group, or puts it in the place of the one with its name.
    void StoreCollisionGroup(const CollisionGroup& group);

private:
    static constexpr float CurrentVersion = 1.8f;

    misc::vxstring m_name;
    misc::vxstring m_controllerName;
    Matrix m_viewTransform;
    float m_version = CurrentVersion;
    CollisionGroups m_collisionGroups;
    std::vector<vxPreprocessorRecord> m_preprocessors;
    std::vector<misc::vxFileName> m_referencedFiles;
    std::vector<vxGenericPostDef> m_postDefinitions;
    std::vector<misc::vxstring> m_objectsToClear;
};

} // namespace rovan
