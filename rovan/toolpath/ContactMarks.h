#pragma once

#include <rovan/operations/store/vxRovanOperationListImpl.h>
#include <rovan/toolpath/data/vxToolPathGraphic.h>
#include <rovan/toolpath/drawing/DrawnSituation.h>

#include <map>
#include <span>

namespace tpgraphic
{

/// What the simulation has found in the moves of one toolpath: contacts, near misses, or nothing.
///
/// It is kept whether or not the toolpath has been worked out. Once it has, both have the same marks.
class ContactMarks
{
public:
    using Graphic = rovan::vxToolPathGraphic<float>;
    using Mark = Graphic::OpKeeper::ObjectInterferenceType;

    /// There is nothing to mark.
    ContactMarks() = default;
    /// @param operations in which the tool works, by their indices
    ContactMarks(const opCollection::vxRovanOperationListImpl& programme, std::span<const std::size_t> operations);

    /// To be called for each graphic of this toolpath that is worked out: it shows the marks from now on.
    void ShowIn(Graphic& graphic);

    /// Whether the tool works in the operation.
    [[nodiscard]] bool Contains(std::size_t operation) const { return m_operations.contains(operation); }

    /// Unchecked for the first move of an operation: no line leads to it.
    [[nodiscard]] Mark Get(const ToolpathPlace& move) const;
    /// A contact stays, and so does a near miss unless it becomes a contact.
    /// @returns whether anything has changed
    bool Set(const ToolpathPlace& move, Mark mark);
    /// Clears them as if the simulation had never run.
    void Clear();

private:
    using Runs = Graphic::OpKeeper::ObjectInterferenceMap;

    struct Operation
    {
        std::size_t moveCount = 0;
        Runs runs; ///< shared with the graphic. The mark of a move stands where it begins
        bool isShown = false;
    };

    /// Moves without contacts that follow each other, whose marks nobody has to see yet. There may be millions.
    struct Passed
    {
        std::size_t operation = 0;
        std::size_t begin = 0; ///< as they are counted in the runs
        std::size_t end = 0;
        std::size_t last = 0; ///< up to where the moves that follow are unchecked
    };

    static void Clear(const Operation& operation);
    [[nodiscard]] bool Pass(const ToolpathPlace& move) noexcept;
    void MarkPassed();

    std::map<std::size_t, Operation> m_operations; ///< by their indices
    Passed m_passed;
};

} // namespace tpgraphic
