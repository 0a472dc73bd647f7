/*
 * Builds the tool record and compares two of them. The constructor passes the tool through a
 * conversion before storing it, so GetTool may return another object than the one given, and
 * equality works on the converted tools.
 */
#include <cadcam/posted/vxEnrichedTool.h>

#include <cadcam/tools/turning/converttogeneric.h>

#include <misc/core/holdequal.h>

#include <algorithm>

namespace cadcam
{
namespace
{

misc::vxAutoPointer<vxTool> DrawFreely(const misc::vxAutoPointer<vxTool>& tool, double tolerance)
{
    // The cast gives null for other kinds of tool and for a null pointer; the given pointer is
    // then passed on as it is.
    const auto* const insert = dynamic_cast<const vxTypedExtrudedTool*>(tool.Get());
    return insert == nullptr
               ? tool
               : misc::MakeAutoPointer<vxGenericExtrudedTool>(ConvertToGenericExtrudedTool(*insert, tolerance));
}

bool AreMeshesEqual(const vxEnrichedTool::Meshes& left, const vxEnrichedTool::Meshes& right)
{
    const auto isEqual = [](const auto& one, const auto& other)
    { return one.first == other.first && misc::HoldEqual(one.second, other.second); };
    // Maps run in ascending order of their keys, so walking both in step pairs the same part
    // numbers. Maps of different size are unequal.
    return std::ranges::equal(left, right, isEqual);
}

} // namespace

vxEnrichedTool::vxEnrichedTool(const misc::vxAutoPointer<vxTool>& tool, const misc::vxstring& name,
                               std::uint32_t number, double tolerance, const misc::vxstring& comment,
                               const Meshes& meshes, bool isAdditive)
    : m_tool(DrawFreely(tool, tolerance)),
      m_name(name),
      m_comment(comment),
      m_number(number),
      m_tolerance(tolerance),
      m_meshes(meshes),
      m_isAdditive(isAdditive)
{
}

bool vxEnrichedTool::operator==(const vxEnrichedTool& other) const
{
    // Tolerances must match exactly: 0.005 and 0.0051 make two tools different.
    return this == &other || (misc::HoldEqual(GetTool(), other.GetTool()) && AreMeshesEqual(m_meshes, other.m_meshes) &&
                              m_name == other.m_name && m_comment == other.m_comment && m_number == other.m_number &&
                              m_tolerance == other.m_tolerance && m_isAdditive == other.m_isAdditive);
}

} // namespace cadcam
