#pragma once

#include <mmedia/objects/vx3dGraphicObjectBase.h>

#include <cadcam/mesh/vxTMesh.h>

#include <vector>

namespace mmedia
{

/// A triangle mesh, with or without the lines of its edges.
class ROVAN_API vxMeshGraphic : public vx3dGraphicObjectBase
{
public:
    using Mesh = cadcam::vxTMesh<float>;
    using TextureCoordinates = std::vector<cadcam::vxTPoint2d<float>>;

    /// The mesh may be empty, and shared.
    explicit vxMeshGraphic(const misc::vxAutoPointer<Mesh>& mesh) : vx3dGraphicObjectBase(mesh), m_mesh(mesh) {}

    void AcceptVisitor(vx3dGraphicObjectVisitor& visitor) override { visitor.Visit(*this); }

    [[nodiscard]] virtual misc::vxAutoPointer<Mesh> GetMesh() const { return m_mesh; }

    /// One pair for each point of the mesh.
    virtual void SetTextureCoordinates(const misc::vxAutoPointer<TextureCoordinates>& coordinates);
    virtual void SetTextureCoordinates(const TextureCoordinates& coordinates);
    /// @throws misc::vxException "Accessing VX_NULL pointer" when there are none
    [[nodiscard]] virtual const TextureCoordinates& GetTextureCoordinates() const { return *m_textureCoordinates; }

    virtual void SetShowEdges(bool showsEdges) { m_showsEdges = showsEdges; }
    [[nodiscard]] virtual bool GetShowEdges() const { return m_showsEdges; }

    /// The size is in pixels.
    virtual void SetEdgesSize(float size) { m_edgesSize = size; }
    [[nodiscard]] virtual float GetEdgesSize() const { return m_edgesSize; }

    /// Of surfaces that lie in the same place, that of the lowest layer is seen. Counted from 0.
    void SetLayer(int layer) noexcept { m_layer = layer; }
    [[nodiscard]] int GetLayer() const noexcept { return m_layer; }

private:
    misc::vxAutoPointer<Mesh> m_mesh;
    misc::vxAutoPointer<TextureCoordinates> m_textureCoordinates;
    bool m_showsEdges = true;
    float m_edgesSize = 1;
    int m_layer = 0;
};

} // namespace mmedia
