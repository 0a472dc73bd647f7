#pragma once

#include <misc/core/vxAutoPointer.h>
#include <misc/core/vxstring.h>
#include <misc/files/vxBinOutputStream.h>
#include <misc/files/vxOFStream.h>

#include <ostream>
#include <variant>

namespace misc
{

/// Writes bytes into a file or into a stream of the caller's. It has no close, so whoever writes a file calls Flush.
/// To replace a file that a user would miss, take vxReplacingOutputStream.
class ROVAN_API vxStdOutputStream final : public vxBinOutputStream
{
public:
    /// Creates or empties the file. That it can't be opened shows at the first Write.
    explicit vxStdOutputStream(const vxstring& fileName);

    /// The stream stays the caller's, who opens it in binary mode and closes it.
    explicit vxStdOutputStream(vxOFStream* target);
    explicit vxStdOutputStream(std::ostream* target);

    /// @throws vxmiscException 2149 when the target has failed, as does Flush. Buffered bytes fail later.
    void Write(const void* bytes, std::size_t count) override;
    void Flush() override;

private:
    template <class Step>
    void Do(Step step);

    std::variant<vxAutoPointer<vxOFStream>, vxAutoPointer<std::ostream>> m_target;
};

} // namespace misc
