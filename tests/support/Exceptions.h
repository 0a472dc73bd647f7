#pragma once

#include <misc/core/vxException.h>

#include <gmock/gmock.h>

/// For EXPECT_THAT([] { ... }, tests::Raises(3601)).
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

} // namespace tests
