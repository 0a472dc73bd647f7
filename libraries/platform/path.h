#pragma once

#include <optional>
#include <string>
#include <string_view>

/// The component writes paths with backslashes, and its files name others in whatever case their author used.
/// Only here do such paths meet the file system.
namespace platform
{

/// The system's path for a path of the component. The exact name wins; a part of the path that does not exist is
/// looked for again without regard to case. What exists in no writing stays as given, so that it can be created.
[[nodiscard]] std::string ToSystemPath(std::u16string_view path);

/// The same without a look at the file system, so it may name nothing where ToSystemPath finds another writing.
[[nodiscard]] std::string ToExactSystemPath(std::u16string_view path);

/// Slashes become backslashes. A name that is no UTF-8 is still found again by ToSystemPath.
[[nodiscard]] std::u16string FromSystemPath(std::string_view path);

/// The same path without "." and "..", by its text alone: no link is followed.
[[nodiscard]] std::u16string FoldPath(std::u16string_view path);

/// The way from a folder to what lies elsewhere, by the text of both. Nothing when they have no folder in common, as on
/// two drives.
[[nodiscard]] std::optional<std::u16string> GetRelativePath(std::u16string_view folder, std::u16string_view target);

/// The system path of what is reached when this one is written to: itself, unless it is a link. It need not exist.
[[nodiscard]] std::string FollowLinks(std::string systemPath);

/// Up to the last slash of a system path; the current folder for a bare name.
[[nodiscard]] std::string FolderOf(const std::string& systemPath);

} // namespace platform
