#include <misc/files/vxStdOutputStream.h>

#include <misc/core/vxAutoPointer.h>
#include <misc/core/vxmiscException.h>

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
        if (target == nullptr)
            ThrowNullAccess();
        try
        {
            step(*target);
        }
        catch (const std::exception&) // the caller's stream may raise
        {
            throw vxmiscException(codes::CantWrite);
        }
        if (!target->good())
            throw vxmiscException(codes::CantWrite);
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

void vxStdOutputStream::Close()
{
    Flush();
    if (!m_file.is_open())
        return;
    m_file.close();
    if (m_file.fail())
        throw vxmiscException(codes::CantWrite);
}

} // namespace misc
