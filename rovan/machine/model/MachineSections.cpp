/*
 * Stores and edits the collision groups, preprocessor scripts, referenced files and post
 * definitions of a machine. Groups are found by name, while the rest is kept in the order of its
 * arrival. Post definitions follow the machine's units: they are converted when they are set and
 * again through Scale when the units change.
 */
#include <rovan/machine/model/MachineSections.h>

#include <rovan/errors/vxRovanMachDefSemanticException.h>
#include <rovan/messages/vxRovanResource.h>

#include <post/vxGenericPostDef.h>

#include <misc/files/filesystem.h>
#include <misc/files/vxFileName.h>
#include <misc/messages/codes.h>

namespace rovan
{

MachineSections::MachineSections(Units units) : vxMeasurable(units) {}

// Defined here, like the destructor, because the header only declares vxGenericPostDef, and a
// vector of it needs the whole class.
MachineSections& MachineSections::operator=(const MachineSections&) = default;

MachineSections::~MachineSections() = default;

void MachineSections::Scale(Units newUnits, const double& factor)
{
    for (vxGenericPostDef& definition : m_postDefinitions)
        definition.SetUnits(newUnits, factor == 1.0);
}

void MachineSections::StoreCollisionGroup(const CollisionGroup& group)
{
    m_collisionGroups.insert_or_assign(group.name, group);
}

void MachineSections::RemoveCollisionGroup(const misc::vxstring& name)
{
    if (m_collisionGroups.erase(name) == 0)
        throw vxRovanMachDefSemanticException(codes::UnknownObject, name);
}

void MachineSections::SetPreprocessorDefinitions(std::vector<vxPreprocessorRecord> definitions)
{
    m_preprocessors = std::move(definitions);
}

void MachineSections::AddPreprocessorDefinition(const vxPreprocessorRecord& definition)
{
    m_preprocessors.push_back(definition);
}

void MachineSections::CopyPreprocessorFiles(const misc::vxstring& folder) const
{
    for (const vxPreprocessorRecord& preprocessor : m_preprocessors)
    {
        const misc::vxstring& source = preprocessor.fileName;
        const misc::vxstring target = folder + misc::vxFileName(source, false).GetFileName();
        // A script that already lies in the folder isn't copied onto itself. A failed copy doesn't
        // end the loop.
        if (!misc::IsSameFile(source, target) && !misc::CopyFile(source, target, false))
            Messages::DisplayWarning(Messages::GetMsg(u"ErrorMessages", codes::CantAccessFile) +
                                     misc::GetShownPath(source));
    }
}

void MachineSections::AddReferencedFile(const misc::vxFileName& file)
{
    m_referencedFiles.push_back(file);
}

void MachineSections::SetPostDefinitions(std::vector<vxGenericPostDef> definitions)
{
    // Converts the parameter before it replaces the member, so the old definitions stay if a
    // conversion throws.
    for (vxGenericPostDef& definition : definitions)
        definition.SetUnits(GetUnits());
    m_postDefinitions = std::move(definitions);
}

} // namespace rovan
