#include <misc/files/vxStdOutputStream.h>

#include <misc/core/vxmiscException.h>

namespace misc
{
namespace
{

template <class Stream>
vxAutoPointer<Stream> Borrow(Stream* stream)
{
    vxAutoPointer<Stream> pointer(stream);
    if (stream != nullptr)
        pointer.Detach();
    return pointer;
}

} // namespace

vxStdOutputStream::vxStdOutputStream(const vxstring& fileName)
    : m_target(MakeAutoPointer<vxOFStream>(fileName, std::ios_base::trunc | std::ios_base::binary))
{
}

vxStdOutputStream::vxStdOutputStream(vxOFStream* target) : m_target(Borrow(target)) {}
vxStdOutputStream::vxStdOutputStream(std::ostream* target) : m_target(Borrow(target)) {}

template <class Step>
void vxStdOutputStream::Do(Step step)
{
    const auto checked = [step](const auto& target)
    {
        try
        {
            step(*target);
        }
        catch (const std::exception&) // the caller's stream may raise
        {
            throw vxmiscException(2149);
        }
        if (!target->good())
            throw vxmiscException(2149);
    };
    std::visit(checked, m_target);
}

void vxStdOutputStream::Write(const void* bytes, std::size_t count)
{
    Do([=](auto& target) { target.write(static_cast<const char*>(bytes), static_cast<std::streamsize>(count)); });
}

void vxStdOutputStream::Flush()
{
    Do([](auto& target) { target.flush(); });
}

} // namespace misc
