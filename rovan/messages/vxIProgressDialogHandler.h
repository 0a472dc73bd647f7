#pragma once

#include <rovan/messages/vxIDisplayableProgressHandler.h>

/// Progress in a window of its own. The host passes one to long operations, or none.
class ROVAN_API vxIProgressDialogHandler : public vxIDisplayableProgressHandler
{
public:
    virtual void SetCaption(const misc::vxstring& caption) = 0;
    virtual void SetStyles(std::uint32_t styles) = 0;
    virtual void AddStyles(std::uint32_t styles) = 0;
};
