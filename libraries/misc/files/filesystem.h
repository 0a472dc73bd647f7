#pragma once

#include <misc/core/vxstring.h>

#include <cstdint>

/// Files and folders by their paths, for callers who want an answer rather than an exception: unless its comment says
/// else, a function returns false for whatever fails.
namespace misc
{

/// In bytes; -1 for a folder, a pipe or a device, and for what doesn't exist or can't be queried.
[[nodiscard]] std::int64_t GetFileSize(const vxstring& path);

/// The length is in bytes; 0 for what can't be queried.
[[nodiscard]] std::uint64_t GetFileLength(const vxstring& path);

[[nodiscard]] bool FileExists(const vxstring& path); ///< also for a pipe or a device, but not for a folder
[[nodiscard]] bool IsDirectory(const vxstring& path);

/// Whether both paths lead to one file, which is there.
[[nodiscard]] bool IsSameFile(const vxstring& first, const vxstring& second);

/// Whether both files are there and hold the same.
[[nodiscard]] bool HaveSameBytes(const vxstring& first, const vxstring& second);

/// Whether it is a text file that vxIFStream takes.
[[nodiscard]] bool IsFileReadable(const vxstring& path);

/// Whether the file is there and may be changed.
[[nodiscard]] bool IsFileWritable(const vxstring& path);

/// Seconds since 1970 in UTC; 0 for what can't be queried.
[[nodiscard]] std::int64_t GetFileCreationTime(const vxstring& path);

/// Seconds since 1970 in UTC.
/// @throws vxException with the system's reason when it can't be queried
[[nodiscard]] std::int64_t GetFileModificationTime(const vxstring& path);

bool DeleteFile(const vxstring& path);
bool CopyFile(const vxstring& source, const vxstring& target, bool failIfExists);

/// Creates what is missing of the path, except a drive. What it created stays when a later folder fails.
bool CreateFolders(const vxstring& path, bool lowerCase);

/// Deletes a folder with all that is in it. Of a link only the link itself goes, never what it leads to.
/// What is deleted before something fails stays deleted: first go all files, then the folders.
bool DeleteFolderTree(const vxstring& path);

/// Begins with a slash or names a drive.
[[nodiscard]] bool IsAbsolutePath(const vxstring& path);

/// The path up to its last slash, without it; a path without one comes back whole.
[[nodiscard]] vxstring GetParentFolder(const vxstring& path);

/// With the slashes that the users of this system write, for texts.
[[nodiscard]] vxstring GetShownPath(const vxstring& path);

/// Ends in a backslash. Only the user can enter this folder.
/// @throws vxException "Cannot get temp folder"
[[nodiscard]] vxstring GetTempFolder(bool lowerCase);

/// A path at which nothing exists yet: the prefix, time, process and thread, and the extension with or without its dot.
/// Somebody else may take it before the caller does; CreateUniqueFile leaves no such gap.
[[nodiscard]] vxstring MakeUniqueFileName(const vxstring& folder, const vxstring& extension, const vxstring& prefix);

/// Creates an empty file of such a name. Where the folder takes no file, the name comes back all the same.
[[nodiscard]] vxstring CreateUniqueFile(const vxstring& folder, const vxstring& extension, const vxstring& prefix);

/// The same in the folder of GetTempFolder.
/// @throws vxException as GetTempFolder
[[nodiscard]] vxstring MakeUniqueTempFileName(const vxstring& extension = {});
[[nodiscard]] vxstring CreateUniqueTempFile(const vxstring& extension);

/// An empty one there, too, which only this user may read, and whose name nobody can guess: for what other programs are
/// told of.
/// @throws vxException "Cannot get temp folder" also when it can't be created
[[nodiscard]] vxstring CreateSecretTempFile();

[[nodiscard]] vxstring ToLowerCopy(const vxstring& text);

} // namespace misc
