#pragma once

#include <misc/core/vxstring.h>
#include <misc/files/vxBinOutputStream.h>
#include <misc/files/vxOFStream.h>

#include <ostream>
#include <variant>

namespace misc
{

/// Writes bytes into a file or into a stream of the caller's. Whatever has failed raises vxmiscException CantWrite;
/// buffered bytes fail later. To replace a file that a user would miss, take vxReplacingOutputStream.
class ROVAN_API vxStdOutputStream final : public vxBinOutputStream
{
public:
    /// Creates or empties the file. That it can't be opened shows at the first Write.
    explicit vxStdOutputStream(const vxstring& fileName);

    /// The stream stays the caller's, who opens it in binary mode and closes it.
    explicit vxStdOutputStream(vxOFStream* target) : m_target(target) {}
    explicit vxStdOutputStream(std::ostream* target) : m_target(target) {}

    using vxBinOutputStream::Write;
    void Write(const char* buffer, std::size_t& count) override;
    void Flush() override;
    [[nodiscard]] void* GetStreamBuffer() override;
    [[nodiscard]] std::uint64_t GetLength() override;

    /// Flushes, and closes the file that was opened by its name. Only then it is sure that all of it arrived.
    void Close();

private:
    template <class Step>
    void Do(Step step);

    vxOFStream m_file; ///< open when the constructor got a name
    std::variant<vxOFStream*, std::ostream*> m_target;
};

} // namespace misc
