#pragma once

#include <misc/core/vxstring.h>
#include <misc/files/vxBinOutputStream.h>
#include <misc/files/vxCodecvt.h>

#include <platform/FileReplacement.h>

#include <algorithm>
#include <vector>

namespace misc
{

/// Writes a file that a user would miss anew. Until Commit has succeeded the old one stays as it was, whole. All
/// failures raise vxmiscException CantWrite, whose history has the file's name and the system's reason.
class ROVAN_API vxReplacingOutputStream final : public vxBinOutputStream
{
public:
    explicit vxReplacingOutputStream(const vxstring& fileName);

    using vxBinOutputStream::Write;
    void Write(const char* buffer, std::size_t& count) override
    {
        if (count > m_block.size() - m_used)
        {
            WriteAcrossBlocks(buffer, count);
            return;
        }
        std::copy_n(buffer, count, m_block.data() + m_used);
        m_used += count;
    }
    void Flush() override;

    /// Waits until all that was written is on the disk, so that Commit takes hardly any time: for files that belong
    /// together.
    void Prepare();

    using Durability = platform::FileReplacement::Durability;

    /// Puts the new file in the old one's place; nothing can be written afterwards. Of several files in one folder,
    /// only the last must wait for the disk.
    void Commit(Durability durability = Durability::Power);

private:
    void WriteAcrossBlocks(const void* bytes, std::size_t count);

    vxstring m_fileName;
    platform::FileReplacement m_replacement;
    std::vector<char> m_block; ///< has no room after Commit, so that each Write fails
    std::size_t m_used = 0;    ///< of the block: what is not yet in the file
};

/// Replaces a text file, or leaves the old one whole and raises vxmiscException CantWrite, also when the text has a
/// character that the encoding can't store.
ROVAN_API void ReplaceTextFile(const vxstring& fileName, const vxstring& text, TextEncoding encoding);

} // namespace misc
