#pragma once

#include <rovan/messages/vxIProgressHandlerBase.h>

#include <misc/core/vxstring.h>

/// Progress that can be seen, with a text that tells what is being done.
class ROVAN_API vxIDisplayableProgressHandler : public vxIProgressHandlerBase
{
public:
    virtual void SetInfo(const misc::vxstring& text) = 0;
    virtual void Show() = 0;
    virtual void Close() = 0;
};
