#pragma once

#include <platform/file.h>

#include <string>

namespace platform
{

/// Writes a user's file anew so that at every moment either the old or the new one is there, whole.
///
/// The bytes go into a file beside the target (beside the file that it leads to, where it is a link); Commit checks
/// the last of them and renames it over the target, whose permissions stay. Until then the new file has no name, so
/// that nothing of it is left when the process ends early; only some file systems want one from the start. What a
/// killed process leaves in spite of that is cleared by the next one that replaces a file in the folder.
/// Where the target can't be replaced by another file, it is overwritten in place, after all bytes have been gathered
/// elsewhere; a failure then brings the old ones back, but not the end of the process.
/// Every failure throws std::system_error. Without Commit the target is never touched.
class FileReplacement
{
public:
    enum class Durability
    {
        Process, ///< survives the end of this process at any moment, and that of the power a moment later
        Power    ///< survives the end of the power at once, at the price of waiting for the disk
    };

    enum class Existing
    {
        Replace,
        Keep ///< fails with file_exists, also when somebody else has created the target in the meantime
    };

    explicit FileReplacement(std::u16string_view target);

    /// By its exact system path, for those who must not meet a file whose name differs only in case.
    explicit FileReplacement(std::string systemTarget);
    FileReplacement(const FileReplacement&) = delete;
    FileReplacement& operator=(const FileReplacement&) = delete;
    ~FileReplacement();

    void Write(const void* bytes, std::size_t count);

    /// Serves writers that go back to fill in a length.
    [[nodiscard]] File& GetFile() noexcept { return m_file; }

    /// Also fails when a write has failed before, whether or not somebody heard of it then.
    void Commit(Durability durability = Durability::Power, Existing existing = Existing::Replace);

private:
    /// False when the folder allows no further file.
    bool CreateBeside(bool replaces);
    /// These two are false when the system refuses; then the bytes are still to be read from the file.
    bool GiveName();
    bool TakePlace(Existing existing);
    void CommitInPlace(Existing existing);

    std::string m_target;    ///< system path of the file to replace, links followed
    std::string m_temporary; ///< system path of the file beside it, while it has a name
    bool m_isInPlace = false;
    File m_file{-1};
    File m_lock{-1}; ///< keeps the file locked until it has its place, also when m_file is closed before
};

/// Lets the target lead to the same file as the source, from then on and at once. So a large file gets another name
/// without room for a copy; the old one can go afterwards. The target's permissions stay, now for both. Where the
/// target is a link, it goes, and what it led to stays.
/// @returns false, and nothing has changed, where that can't be: the target must be there, and the file system know it
[[nodiscard]] bool ReplaceByLink(std::u16string_view source, std::u16string_view target);

} // namespace platform
