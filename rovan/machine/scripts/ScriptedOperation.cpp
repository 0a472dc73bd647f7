/*
 * Turns an operation into Python objects and lays them into the dictionary that scripts read.
 * ScriptedOperation converts numbers, texts and matrices once, and OperationDictionary::Fill then
 * only enters these finished objects under keys that were also made beforehand, which keeps a
 * repeated Fill cheap. Both hold References, so they have to be made, filled and destroyed within
 * a lock.
 */
#include <rovan/machine/scripts/ScriptedOperation.h>

#include <span>

namespace rovan
{

using namespace vxRovanPythonHost;
using python::GetFunctions;

namespace
{

Reference NewInt(std::uint64_t number)
{
    return Take(GetFunctions().Int_FromLong(static_cast<long>(number)));
}

Reference NewNone()
{
    // The interpreter has a single None, and the Reference will give back a share of it, so it has
    // to take one first.
    return Reference::Share(GetFunctions().None);
}

Reference NewDictionary()
{
    return Take(GetFunctions().Dict_New());
}

} // namespace

ScriptedOperation::Tool::Tool(const vxRovanToolData& tool)
    : number(NewInt(tool.number)), name(NewText(tool.name)), comment(NewTuple(tool.comments, NewText))
{
}

// Tool and transforms stay empty here, so Fill asks for inner dictionaries with no entries.
ScriptedOperation::ScriptedOperation() : m_size(NewNone()), m_number(NewNone()), m_comment(NewNone()) {}

ScriptedOperation::ScriptedOperation(const opCollection::vxRovanCoreOperation& operation, std::size_t moveCount)
    : m_size(NewInt(moveCount)), m_number(NewInt(operation.number)), m_comment(NewText(operation.comment))
{
    if (!operation.tools.empty())
        m_tool.emplace_back(operation.tools.front());
    for (const auto& [name, matrix] : operation.transforms)
    {
        // A script gets the matrix as one flat tuple of 16 numbers, in the order in which they lie
        // in memory.
        const std::span<const float> rows(matrix.GetData(), 16);
        m_transforms.emplace_back(
            NewText(name), NewTuple(rows, [](float value) { return Take(GetFunctions().Float_FromDouble(value)); }));
    }
}

OperationDictionary::OperationDictionary()
    : m_operation(NewDictionary()),
      m_tool(NewDictionary()),
      m_transform(NewDictionary()),
      m_sizeKey(InternText("size")),
      m_numberKey(InternText("number")),
      m_nameKey(InternText("name")),
      m_commentKey(InternText("comment"))
{
    // The inner dictionaries are hung in once, and Fill works on their contents.
    SetItem(Get(), InternText("tool").Get(), m_tool.Get());
    SetItem(Get(), InternText("transform").Get(), m_transform.Get());
}

void OperationDictionary::Fill(const ScriptedOperation& operation)
{
    SetItem(Get(), m_sizeKey.Get(), operation.m_size.Get());
    SetItem(Get(), m_numberKey.Get(), operation.m_number.Get());
    SetItem(Get(), m_commentKey.Get(), operation.m_comment.Get());

    Refill(m_transform.Get(),
           operation.m_transforms.size(),
           [&]
           {
               for (const auto& [name, matrix] : operation.m_transforms)
                   SetItem(m_transform.Get(), name.Get(), matrix.Get());
           });
    // The count given to Refill has to match the keys that are set below: 3 with a tool and 0
    // without one. A key added there needs a higher number here.
    constexpr std::size_t ValuesOfTool = 3;
    Refill(m_tool.Get(),
           ValuesOfTool * operation.m_tool.size(),
           [&]
           {
               for (const ScriptedOperation::Tool& tool : operation.m_tool)
               {
                   SetItem(m_tool.Get(), m_numberKey.Get(), tool.number.Get());
                   SetItem(m_tool.Get(), m_nameKey.Get(), tool.name.Get());
                   SetItem(m_tool.Get(), m_commentKey.Get(), tool.comment.Get());
               }
           });
}

} // namespace rovan
