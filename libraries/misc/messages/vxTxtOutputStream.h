#pragma once

#include <misc/messages/vxWarningMessage.h>

namespace misc
{

/// Where texts for people go: a log file, say, or everybody who wants to be notified.
class ROVAN_API vxTxtOutputStream
{
public:
    virtual void Write(const vxWarningMessage& warning) = 0;
    virtual void Write(const vxstring& text) = 0;
    virtual ~vxTxtOutputStream() = default;
};

} // namespace misc
