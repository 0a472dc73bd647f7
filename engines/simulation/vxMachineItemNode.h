#pragma once

#include <engines/simulation/Node.h>

#include <initializer_list>

namespace demsa
{

/// A handle of a part of the machine that the simulation engine has. Copies mean the same part.
///
/// It is invalid when there is no such part, or none any more. Nothing is raised then: what is asked for has its
/// default value, and what is set has no effect.
class vxMachineItemNode
{
public:
    static constexpr std::int32_t NoId = -1;

    vxMachineItemNode() = default;
    explicit vxMachineItemNode(std::shared_ptr<Node> node) { AttachHandle(std::move(node)); }

    [[nodiscard]] bool IsValidHandle() const noexcept { return m_node != nullptr && !m_node->isRemoved; }
    [[nodiscard]] std::int32_t GetId() const noexcept { return m_id; }
    [[nodiscard]] NodeType GetNodeType() const { return Read().type; }
    [[nodiscard]] misc::vxstring GetTypeName() const;
    [[nodiscard]] const misc::vxstring& GetName() const { return Read().name; }
    void SetName(const misc::vxstring& name) const;
    /// The text is for messages.
    [[nodiscard]] misc::vxstring ToString() const;

    [[nodiscard]] vxMachineItemNode GetParentNode() const;
    /// Has the parent carry it from now on. An invalid one changes nothing.
    void SetParentNode(const vxMachineItemNode& parent) const;
    [[nodiscard]] std::vector<vxMachineItemNode> GetChildren() const;
    /// All that it carries goes, too.
    void RemoveNode() const;
    /// Whether the engine has it in its tree.
    [[nodiscard]] bool IsAttachedToSimulator() const;

    /// From its own coordinates to the machine's, as long as the node exists, also after later moves.
    [[nodiscard]] const Matrix& GetGlobalMatrix() const { return Read().global; }
    [[nodiscard]] Matrix GetGlobalMatrixInverted() const { return GetGlobalMatrix().GetInverse(); }
    /// The same for pictures, see vxEngine::RefreshVisualization.
    [[nodiscard]] const Matrix& GetGlobalVisualMatrix() const { return Read().visual; }

    /// Puts it there, for who knows that better than its carrier says. It goes along with that.
    void StandAt(const Matrix& global) const;
    /// How it moves what it carries. An axis does so until it gets its next value.
    void SetLocalMatrix(const Matrix& matrix) const;

    [[nodiscard]] const std::shared_ptr<Node>& GetPImpl() const noexcept { return m_node; }
    void AttachHandle(std::shared_ptr<Node> node);

    /// Two handles of the same part.
    friend bool operator==(const vxMachineItemNode& left, const vxMachineItemNode& right) noexcept
    {
        return left.m_id == right.m_id && left.m_node == right.m_node;
    }

protected:
    /// The same handle, if it is one of these kinds or invalid.
    /// @throws misc::vxException "Cannot cast node ..."
    [[nodiscard]] static const vxMachineItemNode&
    Cast(const vxMachineItemNode& node, std::initializer_list<NodeType> types, const char16_t* className);

    /// The part, or a nameless one at the origin.
    [[nodiscard]] const Node& Read() const;

    template <class Edit>
    void Change(const Edit& edit) const
    {
        if (IsValidHandle())
            edit(*m_node);
    }

private:
    std::shared_ptr<Node> m_node;
    std::int32_t m_id = NoId;
};

} // namespace demsa
