/*
 * Wraps the platform's temporary folder, using one kind of folder for creation and clean-up, and
 * turns system errors into this library's exceptions.
 */
#include <rovan/presentation/TemporaryFolder.h>

#include <misc/core/vxException.h>

#include <platform/TemporaryFolder.h>

#include <system_error>

namespace
{

constexpr std::u16string_view KindOfFolder = u"simulation";

}

TemporaryFolder::TemporaryFolder()
try : m_folder(std::make_unique<platform::TemporaryFolder>(KindOfFolder)) {}
catch (const std::system_error& error)
{
    throw misc::vxException(0, misc::vxstring(error.what()));
}

// Defined here because unique_ptr needs the complete platform class to delete it.
TemporaryFolder::~TemporaryFolder() = default;

misc::vxstring TemporaryFolder::GetPath() const
{
    return misc::vxstring(m_folder->GetPath());
}

void TemporaryFolder::DeleteAbandoned() noexcept
{
    platform::TemporaryFolder::DeleteAbandoned(KindOfFolder);
}
