/*
 * Records a frame as a sequence of steps, display lists and functions in turn, that another thread
 * can replay. The notes being taken are found through a pointer of each thread, and nested ones
 * give it back to the former at their end. Pause closes the running list and opens another
 * afterwards, so DrawWithFrame can put a function between the two and the order of drawing is
 * kept.
 */
#include <mmedia/drawing/FrameNotes.h>

#include <mmedia/drawing/DrawingScope.h>
#include <mmedia/drawing/GlOwner.h>
#include <mmedia/drawing/framebuffer.h>
#include <mmedia/drawing/opengl.h>

#include <utility>
#include <vector>

namespace mmedia
{
namespace
{

thread_local FrameNotes* current = nullptr;

} // namespace

struct FrameNotes::Steps
{
    Steps() = default;
    Steps(const Steps&) = delete;
    Steps& operator=(const Steps&) = delete;
    ~Steps() { owner.Delete(GlOwner::Kind::Lists, lists); }

    GlOwner owner;
    std::vector<std::uint32_t> lists;
    std::vector<std::function<void()>> steps;
};

FrameNotes::FrameNotes(const platform::GlContext& context)
    : m_context(context), m_former(current), m_steps(std::make_shared<Steps>())
{
    PrepareList();
    BeginList();
    current = this;
}

FrameNotes::~FrameNotes()
{
    // Only notes that never came to Finish still have an open list, since EndList sets the name to
    // 0.
    if (m_list != 0)
    {
        EndFailedPrimitive();
        glEndList();
    }
    m_steps.reset();
    current = m_former;
}

void FrameNotes::PrepareList()
{
    m_list = glGenLists(1);
    m_steps->lists.push_back(m_list);
}

void FrameNotes::BeginList() const noexcept
{
    glNewList(m_list, GL_COMPILE_AND_EXECUTE);
}

void FrameNotes::EndList()
{
    glEndList();
    m_steps->steps.emplace_back([list = std::exchange(m_list, 0)] { glCallList(list); });
}

std::function<void()> FrameNotes::Finish()
{
    EndList();
    ForgetGLErrors(); // there was nothing to draw into
    glFlush();
    // The function shares the steps, so the lists live until its last copy is gone.
    return [steps = std::exchange(m_steps, nullptr)]
    {
        const DrawingScope scope;
        for (const std::function<void()>& draw : steps->steps)
            draw();
    };
}

FrameNotes::Pause::Pause() : m_notes(std::exchange(current, nullptr))
{
    if (m_notes == nullptr)
        return;
    m_notes->EndList();
    // Done here and not in the destructor, as growing the vector may throw.
    m_notes->PrepareList();
}

FrameNotes::Pause::~Pause()
{
    if (m_notes != nullptr)
        m_notes->BeginList();
    // Until now the pointer was null, so within the pause DrawWithFrame draws at once and a
    // further Pause does nothing.
    current = m_notes;
}

void DrawWithFrame(std::function<void()> draw)
{
    FrameNotes* const notes = current;
    if (notes == nullptr)
        return draw();
    const FrameNotes::Pause pause;
    notes->m_steps->steps.push_back(std::move(draw));
}

} // namespace mmedia
