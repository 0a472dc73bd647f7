#pragma once

#include <misc/core/vxstring.h>
#include <misc/files/vxBinOutputStream.h>
#include <misc/files/vxCodecvt.h>

#include <platform/FileReplacement.h>

#include <string>

namespace misc
{

/// Writes a file that a user would miss anew. Until Commit has succeeded the old one stays as it was, whole. All
/// failures raise vxmiscException CantWrite, whose history has the system's reason.
class ROVAN_API vxReplacingOutputStream final : public vxBinOutputStream
{
public:
    explicit vxReplacingOutputStream(const vxstring& fileName);

    void Write(const void* bytes, std::size_t count) override;
    void Flush() override;

    /// Waits until all that was written is on the disk, so that Commit takes hardly any time: for files that belong
    /// together.
    void Prepare();

    using Durability = platform::FileReplacement::Durability;

    /// Puts the new file in the old one's place; nothing can be written afterwards. Of several files in one folder,
    /// only the last must wait for the disk.
    void Commit(Durability durability = Durability::Power);

private:
    platform::FileReplacement m_replacement;
    std::string m_bytes;               ///< not yet in the file
    std::size_t m_blockSize = 1 << 16; ///< so many of them go into the file; 0 after Commit, so that each Write fails
};

/// Replaces a text file, or leaves the old one whole and raises vxmiscException CantWrite, also when the text has a
/// character that the encoding can't store.
void ReplaceTextFile(const vxstring& fileName, const vxstring& text, TextEncoding encoding);

} // namespace misc
