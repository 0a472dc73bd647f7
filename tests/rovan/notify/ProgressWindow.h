#pragma once

#include <rovan/messages/vxIProgressDialogHandler.h>

#include <functional>
#include <utility>

namespace tests
{

/// The host's progress window: remembers its step, and whether it is shown and the work is to end. May do something
/// else meanwhile.
struct ProgressWindow final : vxIProgressDialogHandler
{
    bool IsAborted() override
    {
        if (const auto once = std::exchange(onQuestion, nullptr))
            once();
        return isAborted;
    }
    void SetAborted(bool aborted) override { isAborted = aborted; }
    void SetStepCount(std::uint32_t) override {}
    std::uint32_t SetPos(std::uint32_t newStep) override { return std::exchange(step, newStep); }
    std::uint32_t StepIt(std::uint32_t count) override { return step += count; }
    void Reset() override { step = 0; }
    void SetInfo(const misc::vxstring& text) override
    {
        if (text == awaitedInfo)
            if (const auto once = std::exchange(onInfo, nullptr))
                once();
    }
    void Show() override { isShown = true; }
    void Close() override { isShown = false; }
    void SetCaption(const misc::vxstring&) override {}
    void SetStyles(std::uint32_t) override {}
    void AddStyles(std::uint32_t) override {}

    bool isShown = false;
    std::uint32_t step = 0;
    bool isAborted = false;
    misc::vxstring awaitedInfo;
    std::function<void()> onInfo;     ///< once, with that text
    std::function<void()> onQuestion; ///< when it is first asked whether the work is to end
};

} // namespace tests
