#pragma once

#include <utility>

namespace misc
{

/// A container member that goes along when its object is moved from, and leaves an empty one behind; the counterpart of
/// Kept. An object that is moved onto itself keeps it, which the standard containers don't promise.
template <class Container>
class Given : public Container
{
public:
    using Container::Container;
    using Container::operator=;

    Given() = default;
    Given(const Container& container) : Container(container) {}
    Given(const Given&) = default;
    Given(Given&&) = default;
    Given& operator=(const Given&) = default;
    Given& operator=(Given&& other) noexcept
    {
        if (this != &other)
            Container::operator=(std::move(other));
        return *this;
    }
};

} // namespace misc
