/*
 * Collects what the application logs in a string: the constructor installs a logger that writes to
 * the sink and a resource with silent message boxes, TakeLines empties the string line by line,
 * and the destructor removes both again.
 */
#pragma once

#include <rovan/messages/applicationlog.h>
#include <rovan/messages/vxRovanResource.h>

#include <misc/messages/vxLocaleDefault.h>
#include <misc/messages/vxLocaleSilentMsgBox.h>

#include <string>
#include <vector>

namespace tests
{

/// While this object lives, the application writes its log here, message boxes included, and shows nothing.
class ApplicationLog
{
public:
    ApplicationLog()
    {
        rovan::SetApplicationLogger(misc::MakeAutoPointer<misc::vxLogger>(m_sink));
        const auto texts = misc::MakeAutoPointer<interact::vxLocaleDefault>();
        rovan::vxRovanResource::SetInstance(misc::MakeAutoPointer<interact::vxLocaleSilentMsgBox>(texts, nullptr));
    }
    ~ApplicationLog()
    {
        rovan::Messages::SetInstance(nullptr);
        rovan::SetApplicationLogger(nullptr);
    }
    // Logger and resource are global, so the first of two copies to be destroyed would take them
    // away from the other.
    ApplicationLog(const ApplicationLog&) = delete;
    ApplicationLog& operator=(const ApplicationLog&) = delete;

    /// All lines since the last call.
    [[nodiscard]] std::vector<std::string> TakeLines()
    {
        std::vector<std::string> lines;
        // The sink is emptied at once, so the next call starts afresh. Only text that ends in a
        // newline is returned.
        std::string text = std::exchange(m_sink->text, {}).ToAscii();
        for (std::size_t end = text.find('\n'); end != std::string::npos; end = text.find('\n'))
        {
            lines.push_back(text.substr(0, end));
            text.erase(0, end + 1);
        }
        return lines;
    }

private:
    struct Sink final : misc::vxTxtOutputStream
    {
        void Write(const misc::vxWarningMessage&) override {}
        void Write(const misc::vxstring& added) override { text += added; }

        misc::vxstring text;
    };

    misc::vxAutoPointer<Sink> m_sink = misc::MakeAutoPointer<Sink>();
};

} // namespace tests
