/*
 * Answers questions about paths, and creates, copies, deletes and names files, through calls of
 * the platform layer. That layer reports failure by std::system_error or by an empty status.
 * Succeeds and the queries turn this into false or a fallback value; the functions that do throw
 * raise a vxException in its place. MakeUniqueFileName and CreateUniqueFile share FindUniqueName
 * and differ in the test that accepts a candidate: one looks whether the path is free, the other
 * takes it by creating the file.
 */
#include <misc/files/filesystem.h>

#include <misc/core/vxException.h>
#include <misc/files/vxFileName.h>
#include <misc/files/vxIFStream.h>
#include <misc/files/vxOFStream.h>

#include <platform/file.h>
#include <platform/path.h>
#include <platform/process.h>
#include <platform/text.h>

#include <boost/date_time/posix_time/posix_time_types.hpp>

#include <algorithm>
#include <string>
#include <system_error>
#include <vector>

namespace misc
{
namespace
{

using FileStatus = platform::FileStatus;

// Only std::system_error means false; other exceptions, such as std::bad_alloc, pass on to the
// caller.
template <class Action>
bool Succeeds(Action action)
{
    try
    {
        action();
        return true;
    }
    catch (const std::system_error&)
    {
        return false;
    }
}

/// Milliseconds from 1400 to now by the local clock, which is what the names of older files hold.
std::int64_t GetTimeForNames()
{
    using namespace boost::posix_time;
    const ptime start(boost::gregorian::date(1400, 1, 1));
    return (microsec_clock::local_time() - start).total_milliseconds();
}

vxstring NormalizeFolder(const vxstring& folder, bool lowerCase)
{
    vxFileName name({}, lowerCase);
    name.SetFolder(folder);
    return name.GetFolder();
}

/// The folder in lower case, unless that is another folder here.
vxstring GetFolderForNames(const vxstring& folder)
{
    const vxstring lower = NormalizeFolder(folder, true);
    // Where case matters, the path in lower case may be another folder or none, and the given case
    // is kept. If neither path has an identity, the two compare equal and lower case wins.
    const bool isSame = platform::GetFileIdentity(lower) == platform::GetFileIdentity(folder);
    return isSame ? lower : NormalizeFolder(folder, false);
}

/// Offers one candidate after the other until one is accepted.
template <class Accept>
vxstring FindUniqueName(const vxstring& folder, const vxstring& extension, const vxstring& prefix, Accept accept)
{
    std::string numbers = std::to_string(GetTimeForNames());
    numbers += '_' + std::to_string(platform::GetProcessIdentifier());
    numbers += '_' + std::to_string(platform::GetThreadIdentifier());
    numbers += '_' + std::to_string(platform::GetParallelThreadNumber());
    // "txt" and ".txt" both give the ending ".txt"; an empty extension adds no dot.
    const bool needsDot = !extension.empty() && !extension.View().starts_with(u'.');
    const vxstring ending = needsDot ? u"." + extension : extension;

    const vxstring start = GetFolderForNames(folder) + prefix + vxstring(numbers);
    vxstring candidate = start + ending;
    // The first candidate has no counter. Later ones put it right behind the thread numbers, so
    // "..._3.txt" is followed by "..._30.txt" and "..._31.txt". Nothing else ends the loop, so
    // accept must return true at some point.
    for (unsigned number = 0; !accept(candidate); ++number)
        candidate = start + vxstring(std::to_string(number)) + ending;
    return candidate;
}

} // namespace

std::int64_t GetFileSize(const vxstring& path)
{
    const std::optional<FileStatus> status = platform::GetFileStatus(path);
    const bool isFile = status && status->kind == FileStatus::Kind::File;
    return isFile ? static_cast<std::int64_t>(status->size) : -1;
}

std::uint64_t GetFileLength(const vxstring& path)
{
    return platform::GetFileStatus(path).value_or(FileStatus()).size;
}

bool FileExists(const vxstring& path)
{
    const std::optional<FileStatus> status = platform::GetFileStatus(path);
    return status && status->kind != FileStatus::Kind::Folder;
}

bool IsDirectory(const vxstring& path)
{
    const std::optional<FileStatus> status = platform::GetFileStatus(path);
    return status && status->kind == FileStatus::Kind::Folder;
}

bool IsSameFile(const vxstring& first, const vxstring& second)
{
    const auto identity = platform::GetFileIdentity(first);
    // Without the first test, two paths that lead nowhere would both lack an identity and count as
    // the same file.
    return identity && identity == platform::GetFileIdentity(second);
}

bool HaveSameBytes(const vxstring& first, const vxstring& second)
{
    // Different sizes settle the matter before either file is opened.
    if (!FileExists(first) || GetFileSize(first) != GetFileSize(second))
        return false;
    bool isSame = true;
    const auto compare = [&]
    {
        platform::File left(first, platform::File::Access::Read);
        platform::File right(second, platform::File::Access::Read);
        std::string leftBytes(1 << 16, '\0');
        std::string rightBytes = leftBytes;
        // A block that doesn't fill the buffer is the last: 70000 bytes take a round of 65536 and
        // one of 4464.
        for (std::size_t count = leftBytes.size(); isSame && count == leftBytes.size();)
        {
            count = left.Read(leftBytes.data(), leftBytes.size());
            // The buffers are compared whole. Behind a short last block lies what the round before
            // left there, or the zeros from the start, and that was equal on both sides. This
            // relies on Read not touching the bytes behind its count.
            isSame = right.Read(rightBytes.data(), rightBytes.size()) == count && leftBytes == rightBytes;
        }
    };
    // An exception can leave isSame true, so the result of Succeeds has to count as well.
    return Succeeds(compare) && isSame;
}

bool IsFileReadable(const vxstring& path)
{
    try
    {
        return !vxIFStream(path, std::ios_base::in).fail();
    }
    catch (const vxException&)
    {
        return false;
    }
}

bool IsFileWritable(const vxstring& path)
{
    // Opening to append keeps the content but would create a missing file, hence the test before
    // it.
    return FileExists(path) && !vxOFStream(path, std::ios_base::out | std::ios_base::app).fail();
}

std::int64_t GetFileCreationTime(const vxstring& path)
{
    return platform::GetFileStatus(path).value_or(FileStatus()).creationTime;
}

std::int64_t GetFileModificationTime(const vxstring& path)
{
    try
    {
        return platform::GetModificationTime(path);
    }
    catch (const std::system_error& error)
    {
        throw vxException(0, error.code().message());
    }
}

bool DeleteFile(const vxstring& path)
{
    return Succeeds([&] { platform::DeleteFile(path); });
}

bool CopyFile(const vxstring& source, const vxstring& target, bool failIfExists)
{
    return Succeeds([&] { platform::CopyFile(source, target, failIfExists); });
}

bool CreateFolders(const vxstring& path, bool lowerCase)
{
    // A file can't serve as the last folder. A folder that is already there passes this test, goes
    // through the loop and gives true.
    if (FileExists(path))
        return false;
    const vxstring whole = NormalizeFolder(path, false);
    vxstring folder;
    // Each round moves one name from whole to folder and adds a backslash. The next start is the
    // size of folder, so folder must stay exactly as long as the part of whole it stands for, also
    // when a name is put in lower case.
    for (std::size_t start = 0; start < whole.size(); start = folder.size())
    {
        // For a last name without a backslash behind it, find gives npos; the count then exceeds
        // the rest, and Mid stops at the end.
        const vxstring name = whole.Mid(start, whole.find(u"\\", start) - start);
        const bool isDrive = start == 0 && name.View().ends_with(u':');
        // Empty names come from leading or doubled backslashes. They and a drive such as "C:" are
        // copied to folder without an attempt to create them.
        const bool isThere = name.empty() || isDrive || IsDirectory(folder + name);
        // Folders that exist keep their case; lower case is for new ones.
        folder += isThere || !lowerCase ? name : ToLowerCopy(name);
        // Somebody else may have created it meanwhile.
        if (!isThere && !Succeeds([&] { platform::CreateFolder(folder); }) && !IsDirectory(folder))
            return false;
        folder += u'\\';
    }
    return true;
}

bool DeleteFolderTree(const vxstring& path)
{
    // A path that is no folder, such as that of a file, is refused before anything is deleted.
    return IsDirectory(path) && Succeeds([&] { platform::DeleteFolderTree(path); });
}

bool IsAbsolutePath(const vxstring& path)
{
    return path.View().starts_with(u'\\') || path.View().starts_with(u'/') || path.find(u":") != vxstring::npos;
}

vxstring GetParentFolder(const vxstring& path)
{
    // "C:\a\b" gives "C:\a". Without a slash the search gives npos, with which Mid takes
    // everything.
    return path.Mid(0, path.View().find_last_of(u"\\/"));
}

vxstring GetShownPath(const vxstring& path)
{
    return vxstring(platform::ToExactSystemPath(path));
}

vxstring GetTempFolder(bool lowerCase)
{
    try
    {
        const vxstring folder = platform::GetTemporaryFolder();
        return lowerCase ? GetFolderForNames(folder) : folder;
    }
    catch (const std::system_error&)
    {
        throw vxException(0, u"Cannot get temp folder");
    }
}

vxstring MakeUniqueFileName(const vxstring& folder, const vxstring& extension, const vxstring& prefix)
{
    const auto isFree = [](const vxstring& path) { return !platform::GetFileStatus(path); };
    return FindUniqueName(folder, extension, prefix, isFree);
}

vxstring CreateUniqueFile(const vxstring& folder, const vxstring& extension, const vxstring& prefix)
{
    const auto createOrGiveUp = [](const vxstring& path)
    {
        try
        {
            platform::File(path, platform::File::Access::CreateNew).Close();
        }
        catch (const std::system_error& error)
        {
            // Only a taken name asks for the next candidate. Another error, such as a folder that
            // may not be written to, would come back with each new name, so the candidate is
            // accepted to end the search.
            return error.code() != std::errc::file_exists;
        }
        return true;
    };
    return FindUniqueName(folder, extension, prefix, createOrGiveUp);
}

vxstring MakeUniqueTempFileName(const vxstring& extension)
{
    // The folder is passed on as the system spells it, because FindUniqueName chooses the case
    // itself.
    return MakeUniqueFileName(GetTempFolder(false), extension, {});
}

vxstring CreateUniqueTempFile(const vxstring& extension)
{
    return CreateUniqueFile(GetTempFolder(false), extension, {});
}

vxstring CreateSecretTempFile()
{
    try
    {
        return platform::CreateSecretFile(platform::GetTemporaryFolder());
    }
    catch (const std::system_error&)
    {
        throw vxException(0, u"Cannot get temp folder");
    }
}

vxstring ToLowerCopy(const vxstring& text)
{
    return platform::ToLower(text);
}

} // namespace misc
