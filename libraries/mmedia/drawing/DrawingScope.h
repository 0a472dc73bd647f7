#pragma once

#include <mmedia/text/AttributeScope.h>
#include <mmedia/text/MatrixScope.h>

#include <cstdint>

namespace mmedia
{

/// Puts back all that a drawing may change of OpenGL, also when it fails halfway. Not for the recording of lists.
///
/// Attributes and matrices are at first as they were outside; vertex arrays, the ways in which pixels are read and
/// written, and programs of shaders are as in a new context.
class DrawingScope
{
public:
    DrawingScope();
    ~DrawingScope();
    DrawingScope(const DrawingScope&) = delete;
    DrawingScope& operator=(const DrawingScope&) = delete;

private:
    AttributeScope m_attributes;
    MatrixScope m_texture{MatrixScope::Stack::Texture}; ///< of the active texture unit
    MatrixScope m_projection{MatrixScope::Stack::Projection};
    MatrixScope m_modelView;
    std::int32_t m_clientDepth = 0;
    std::uint32_t m_vertexArrays = 0;
    std::int32_t m_program = 0;
    std::int32_t m_textureUnit = 0;
    std::int32_t m_provokingVertex = 0; ///< glPopAttrib leaves it as it is
    std::int32_t m_copiedBuffer = 0;
    std::int32_t m_copyBuffer = 0; ///< where copies go
    int m_exceptions;
};

/// Ends what a failed drawing may have begun, and forgets the errors that this makes.
void EndFailedPrimitive() noexcept;

} // namespace mmedia
