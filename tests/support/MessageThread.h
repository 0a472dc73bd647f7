#pragma once

#include <platform/MessageWindow.h>
#include <platform/messages.h>

#include <functional>
#include <future>
#include <thread>

namespace tests
{
/// A thread that handles its messages until the end of this object.
class MessageThread
{
public:
    MessageThread()
        : thread(
              [this]
              {
                  const platform::MessageWindow window(
                      [](const platform::Message& message)
                      {
                          const auto* work = reinterpret_cast<const std::function<void()>*>(message.first);
                          (*work)();
                          return 0;
                      });
                  started.set_value(window.GetHandle());
                  while (!ended)
                  {
                      platform::WaitForMessages();
                      platform::HandleMessages();
                  }
              }),
          window(started.get_future().get())
    {
    }

    ~MessageThread()
    {
        Run([this] { ended = true; });
        thread.join();
    }

    /// Has the thread do the work, and waits for it. What it throws comes through.
    void Run(const std::function<void()>& work) const
    {
        window.Send({.first = reinterpret_cast<std::uint64_t>(&work)});
    }

private:
    std::promise<platform::WindowHandle> started;
    bool ended = false;
    std::thread thread;
    platform::WindowHandle window;
};
}
