#pragma once

#include <misc/core/codes.h>
#include <misc/core/vxException.h>

#include <gmock/gmock.h>

/// For EXPECT_THAT([] { ... }, tests::Raises(misc::codes::CantLoadFile)).
namespace tests
{

template <class Exception = misc::vxException>
auto Raises(std::uint32_t code)
{
    return testing::Throws<Exception>(testing::Property(&misc::vxException::GetErrorCode, code));
}

inline auto Raises(std::uint32_t code, const misc::vxstring& message)
{
    return testing::Throws<misc::vxException>(
        testing::AllOf(testing::Property(&misc::vxException::GetErrorCode, code),
                       testing::Property(&misc::vxException::GetMessage, message)));
}

/// The code of what the action raises, and those of the errors that it wraps, newest first. Empty when all goes well.
template <class Action>
std::vector<std::uint32_t> GetErrorCodes(const Action& action)
{
    try
    {
        action();
    }
    catch (const misc::vxException& raised)
    {
        std::vector<std::uint32_t> codes = {raised.GetErrorCode()};
        for (const auto& [code, message] : raised.GetHistory())
            codes.push_back(code);
        return codes;
    }
    return {};
}

} // namespace tests
