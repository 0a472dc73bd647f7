#pragma once

#include <misc/core/vxAutoPointer.h>
#include <misc/messages/vxTxtOutputStream.h>

namespace misc
{

/// Passes texts on to a sink: `logger << u"Loaded " << name << vxLogger::GetLineEnd();`
///
/// It has no lock: the sink decides which threads may write.
class ROVAN_API vxLogger
{
public:
    /// Writing without a sink raises "Accessing VX_NULL pointer".
    explicit vxLogger(const vxAutoPointer<vxTxtOutputStream>& sink) : m_sink(sink) {}

    vxLogger& operator<<(const vxstring& text);
    vxLogger& operator<<(const char16_t* text) { return *this << vxstring(text); }

    [[nodiscard]] static const vxstring& GetLineEnd();

private:
    vxAutoPointer<vxTxtOutputStream> m_sink;
};

} // namespace misc
