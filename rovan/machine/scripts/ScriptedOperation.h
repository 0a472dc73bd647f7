#pragma once

#include <rovan/machine/scripts/vxRovanPythonHost.h>
#include <rovan/operations/store/vxRovanCoreOperation.h>

#include <vector>

namespace rovan
{

/// What scripts are told of an operation, as the interpreter's own objects: made once for all its moves.
class ScriptedOperation
{
public:
    /// Stands for moves that belong to no operation.
    ScriptedOperation();
    ScriptedOperation(const opCollection::vxRovanCoreOperation& operation, std::size_t moveCount);

private:
    friend class OperationDictionary;

    struct Tool
    {
        explicit Tool(const vxRovanToolData& tool);

        python::Reference number;
        python::Reference name;
        python::Reference comment;
    };

    python::Reference m_size;
    python::Reference m_number;
    python::Reference m_comment;
    std::vector<Tool> m_tool; ///< the first one, if there is any
    std::vector<std::pair<python::Reference, python::Reference>> m_transforms;
};

/// The one in which a script finds the operation. It is the same for all calls, and the script may have added to it.
class OperationDictionary
{
public:
    OperationDictionary();

    /// Puts back whatever the script has done to the values.
    void Fill(const ScriptedOperation& operation);
    [[nodiscard]] python::Object* Get() const noexcept { return m_operation.Get(); }

private:
    python::Reference m_operation;
    python::Reference m_tool;
    python::Reference m_transform;
    python::Reference m_sizeKey;
    python::Reference m_numberKey;
    python::Reference m_nameKey;
    python::Reference m_commentKey;
};

} // namespace rovan
