#pragma once

#include <platform/SettingsSection.h>

#include <functional>
#include <memory>
#include <string>

/// The settings of the user that outlive a run, in one file of text that is closed to other users.
namespace platform
{

/// Everything as it is now, with each change that was complete before, by whichever process of this computer.
/// @throws std::system_error when the file can't be read; for a damaged one the text tells its name and the line
[[nodiscard]] std::shared_ptr<const SettingsSection> ReadSettings();

/// Lets the function change the settings, while nobody else does. Others see all of its change or nothing.
///
/// When the function throws, the settings stay as they were. It must not call ChangeSettings: it would wait for itself.
/// @throws std::system_error as ReadSettings does, and when the file can't be written; it then is as it was
void ChangeSettings(const std::function<void(SettingsSection& root)>& change);

/// The file, which need not exist yet.
[[nodiscard]] std::u16string GetSettingsPath();

} // namespace platform
