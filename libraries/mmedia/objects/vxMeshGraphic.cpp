/*
 * Sets the texture coordinates of a mesh, either sharing the caller's array or keeping a copy of
 * it.
 */
#include <mmedia/objects/vxMeshGraphic.h>

using namespace mmedia;

void vxMeshGraphic::SetTextureCoordinates(const misc::vxAutoPointer<TextureCoordinates>& coordinates)
{
    m_textureCoordinates = coordinates;
}

void vxMeshGraphic::SetTextureCoordinates(const TextureCoordinates& coordinates)
{
    m_textureCoordinates = misc::MakeAutoPointer<TextureCoordinates>(coordinates);
}
