/*
 * Passes many small steps on to a progress handler in batches, and fits the batch size to what the
 * handler answers.
 */
#include <rovan/shell/loading/ProgressStepper.h>

namespace shell
{

void ProgressStepper::Step()
{
    if (m_handler == nullptr || ++m_untold % m_interval != 0)
        return;
    const std::uint32_t answer = m_handler->StepIt(m_untold); // see vxIProgressHandlerBase::StepIt
    m_untold = 0;
    // From an interval of 8, the answer 400 gives 16, 700 gives 9, 1200 gives 7 and 1500 gives 4.
    // An interval of 1 isn't lowered.
    if (answer < 500)
        m_interval *= 2;
    else if (answer < 1000)
        ++m_interval;
    else if (m_interval > 1)
        m_interval = answer < 1500 ? m_interval - 1 : m_interval / 2;
}

} // namespace shell
