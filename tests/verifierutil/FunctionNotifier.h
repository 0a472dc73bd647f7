/*
 * Lets a test run a function of its own wherever the code under test asks its notifier for a
 * redraw.
 */
#pragma once

#include <verifierutil/RedrawNotifier.h>

#include <functional>

namespace tests
{

class FunctionNotifier final : public VerifierUtil::RedrawNotifier
{
public:
    explicit FunctionNotifier(std::function<void()> redraw) : m_redraw(std::move(redraw)) {}
    void RequestRedraw() override { m_redraw(); }

private:
    std::function<void()> m_redraw;
};

} // namespace tests
