/*
 * Opens a display list at construction; Finish closes it and hands it over, while the destructor
 * closes and deletes an unfinished one.
 */
#include <mmedia/drawing/ListRecording.h>

#include <mmedia/drawing/DrawingScope.h>
#include <mmedia/drawing/opengl.h>

#include <utility>

using namespace mmedia;

ListRecording::ListRecording() : m_list(glGenLists(1))
{
    glNewList(m_list, GL_COMPILE);
}

ListRecording::~ListRecording()
{
    if (m_list == 0)
        return;
    EndFailedPrimitive();
    glEndList();
    glDeleteLists(m_list, 1);
}

std::uint32_t ListRecording::Finish()
{
    glEndList();
    // The zero tells the destructor to leave the list alone.
    return std::exchange(m_list, 0);
}
