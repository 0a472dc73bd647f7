#pragma once

#include <misc/messages/vxTxtOutputStream.h>

#include <functional>
#include <utility>

/// Takes the lines of the log to everybody who wants to be notified: each is a warning of kind 0.
class vxRovanNotifierTxtOutputStream final : public misc::vxTxtOutputStream
{
public:
    using Notify = std::function<void(const misc::vxWarningMessage&)>;

    explicit vxRovanNotifierTxtOutputStream(Notify notify) : m_notify(std::move(notify)) {}

    void Write(const misc::vxWarningMessage& warning) override { m_notify(warning); }
    void Write(const misc::vxstring& text) override { m_notify({0, text}); }

private:
    Notify m_notify;
};
