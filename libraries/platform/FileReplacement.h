#pragma once

#include <platform/file.h>

#include <string>

namespace platform
{

/// Writes a user's file anew so that at every moment either the old or the new one is there, whole.
///
/// The bytes go into a file beside the target (beside the file that it leads to, where it is a link); Commit checks
/// the last of them and renames it over the target, whose permissions stay. Where nothing can be created beside the
/// target, it is overwritten in place, after all bytes have been gathered elsewhere.
/// Every failure throws std::system_error. Without Commit the target is never touched.
class FileReplacement
{
public:
    enum class Durability
    {
        Process, ///< survives the end of this process at any moment
        Power    ///< also the end of the power, at the price of waiting for the disk
    };

    explicit FileReplacement(std::u16string_view target);
    FileReplacement(const FileReplacement&) = delete;
    FileReplacement& operator=(const FileReplacement&) = delete;
    ~FileReplacement();

    void Write(const void* bytes, std::size_t count);

    /// For writers that go back to fill in a length.
    [[nodiscard]] File& GetFile() noexcept { return m_file; }

    void Commit(Durability durability = Durability::Power);

private:
    /// False when the folder allows no further file.
    bool CreateBeside(bool replaces);
    void CommitInPlace(Durability durability);

    std::string m_target;    ///< system path of the file to replace, links followed
    std::string m_temporary; ///< system path of the file beside it; empty where the target is written in place
    File m_file{-1};
};

} // namespace platform
