/*
 * Sends bytes to one target, held as a pointer: the object's own file or a stream of the caller's.
 * Write and Flush go through Do, which picks the target's type, runs the step and raises CantWrite
 * unless the target is still good. Close flushes the same way first, then closes its own file.
 */
#include <misc/files/vxStdOutputStream.h>

#include <misc/core/vxAutoPointer.h>
#include <misc/core/vxmiscException.h>
#include <misc/files/filestreams.h>

namespace misc
{

vxStdOutputStream::vxStdOutputStream(const vxstring& fileName)
    : m_file(fileName, std::ios_base::trunc | std::ios_base::binary), m_target(&m_file)
{
}

template <class Step>
void vxStdOutputStream::Do(Step step)
{
    const auto checked = [step](auto* target)
    {
        // A null pointer from the caller shows here, at the first step, and not in the
        // constructor.
        if (target == nullptr)
            ThrowNullAccess();
        const auto isDone = [&]
        {
            try
            {
                step(*target);
                return target->good();
            }
            catch (const std::exception&) // the caller's stream may raise
            {
                return false;
            }
        };
        RequireOfStream(isDone, vxmiscException(codes::CantWrite));
    };
    std::visit(checked, m_target);
}

void vxStdOutputStream::Write(const char* buffer, std::size_t& count)
{
    Do([&](auto& target) { target.write(buffer, static_cast<std::streamsize>(count)); });
}

void vxStdOutputStream::Flush()
{
    Do([](auto& target) { target.flush(); });
}

void* vxStdOutputStream::GetStreamBuffer()
{
    std::ostream* const* const target = std::get_if<std::ostream*>(&m_target);
    return target != nullptr && *target != nullptr ? (*target)->rdbuf() : nullptr;
}

namespace
{

std::uint64_t GetLengthOf(vxOFStream& file)
{
    return file.GetLength();
}

std::uint64_t GetLengthOf(std::ostream& target)
{
    // The length is found by moving to the end; going back lets the next write continue where the
    // last one stopped.
    std::streambuf& buffer = *target.rdbuf();
    const auto position = buffer.pubseekoff(0, std::ios_base::cur, std::ios_base::out);
    const std::streamoff length = buffer.pubseekoff(0, std::ios_base::end, std::ios_base::out);
    buffer.pubseekpos(position, std::ios_base::out);
    // A buffer that can't seek answers -1, which counts as length 0.
    return length < 0 ? 0 : static_cast<std::uint64_t>(length);
}

} // namespace

std::uint64_t vxStdOutputStream::GetLength()
{
    return std::visit([](auto* target) { return target == nullptr ? 0 : GetLengthOf(*target); }, m_target);
}

void vxStdOutputStream::Close()
{
    Flush();
    if (!m_file.is_open())
        return;
    const auto close = [this]
    {
        // Closing can fail too, so the state is asked only afterwards.
        m_file.close();
        return !m_file.fail();
    };
    RequireOfStream(close, vxmiscException(codes::CantWrite));
}

} // namespace misc
