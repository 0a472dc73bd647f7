#include <rovan/clif/programme/vxCLIFOperation.h>

#include <rovan/clif/vxCLIFCommandComparator.h>

#include <misc/core/vxTokenizer.h>

#include <algorithm>
#include <tuple>

namespace
{

std::vector<misc::vxstring> SplitHeader(const misc::vxstring& axisNames)
{
    misc::vxTokenizer tokenizer(u" ", u"\"", true);
    tokenizer.Tokenize(axisNames);
    return tokenizer.GetTokens();
}

bool AreCommandsEqual(const vxCLIFCommands& left, const vxCLIFCommands& right)
{
    const auto isEqual = [](const auto& one, const auto& other)
    { return vxCLIFCommandComparator::Compare(one, other); };
    return std::ranges::equal(left, right, isEqual);
}

} // namespace

auto vxCLIFOperation::GetCompared() const
{
    return std::tie(m_number,
                    m_comment,
                    m_uniqueId,
                    m_parent,
                    m_tools,
                    m_toolLengths,
                    m_mountings,
                    m_toolJobs,
                    m_spindles,
                    m_postConfig,
                    m_transforms,
                    m_relativeTransforms,
                    m_thresholdAngle,
                    m_usesPreviousAxes,
                    m_movePresentationFormat);
}

bool vxCLIFOperation::operator==(const vxCLIFOperation& other) const
{
    return this == &other || (m_commands.size() == other.m_commands.size() && GetCompared() == other.GetCompared() &&
                              SplitHeader(m_headerAxisNames) == SplitHeader(other.m_headerAxisNames) &&
                              AreCommandsEqual(m_commands, other.m_commands));
}
