#pragma once

#include <rovan/clif/vxCLIFCommand.h>
#include <rovan/clif/vxCLIFCommandVisitor.h>

namespace rovan
{

/// What every kind of command does alike. The kind brings its operator==.
template <class Command, vxCLIFCommandKind Kind, class Base = vxCLIFCommand>
class ROVAN_API CLIFCommandOf : public Base
{
public:
    using Base::Base;

    void AcceptVisitor(vxCLIFCommandVisitor& visitor) const final { visitor.Visit(GetSelf()); }
    [[nodiscard]] vxCLIFCommandKind GetKind() const noexcept final { return Kind; }

private:
    [[nodiscard]] bool IsEqualTo(const vxCLIFCommand& other) const final
    {
        return GetSelf() == static_cast<const Command&>(other);
    }
    [[nodiscard]] const Command& GetSelf() const noexcept { return static_cast<const Command&>(*this); }
};

} // namespace rovan
