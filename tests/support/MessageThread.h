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
        : m_thread(
              [this]
              {
                  const platform::MessageWindow window(
                      [](const platform::Message& message)
                      {
                          const auto* work = reinterpret_cast<const std::function<void()>*>(message.first);
                          (*work)();
                          return 0;
                      });
                  m_started.set_value(window.GetHandle());
                  while (!m_ended)
                  {
                      platform::WaitForMessages();
                      platform::HandleMessages();
                  }
              }),
          m_window(m_started.get_future().get())
    {
    }

    ~MessageThread()
    {
        Run([this] { m_ended = true; });
        m_thread.join();
    }

    /// Has the thread do the work, and waits for it. What it throws comes through.
    void Run(const std::function<void()>& work) const
    {
        m_window.Send({.first = reinterpret_cast<std::uint64_t>(&work)});
    }

private:
    std::promise<platform::WindowHandle> m_started;
    bool m_ended = false;
    std::thread m_thread;
    platform::WindowHandle m_window;
};

} // namespace tests
