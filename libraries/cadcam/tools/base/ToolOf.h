#pragma once

#include <cadcam/tools/base/toolfields.h>
#include <cadcam/tools/base/toolkinds.h>
#include <cadcam/tools/base/vxTool.h>

namespace cadcam
{

/// What every kind of tool does alike. The kind names its own values in GetFields:
///
///     class vxBullMill final : public ToolOf<vxBullMill, vxTypedRevolvedTool>
///     {
///         ...
///         static constexpr auto GetFields() { return std::tuple(toolfields::Length(&vxBullMill::m_cornerRadius)); }
template <class Kind, class Base>
class ROVAN_API ToolOf : public Base
{
public:
    [[nodiscard]] misc::vxAutoPointer<vxTool> Copy() const final { return misc::MakeAutoPointer<Kind>(GetKind()); }
    [[nodiscard]] std::size_t GetKindIndex() const noexcept final { return ToolKinds::IndexOf<Kind>; }

protected:
    using Base::Base;

    void Scale(measures::vxMeasurable::Units newUnits, const double& factor) override
    {
        Base::Scale(newUnits, factor);
        const auto scale = [&](const auto&... fields)
        { (toolfields::Scale(static_cast<Kind&>(*this), fields, newUnits, factor), ...); };
        std::apply(scale, Kind::GetFields());
    }

    [[nodiscard]] bool HasEqualValues(const vxTool& other) const override
    {
        const auto areEqual = [&](const auto&... fields)
        { return (toolfields::IsEqual(GetKind(), static_cast<const Kind&>(other), fields) && ...); };
        return Base::HasEqualValues(other) && std::apply(areEqual, Kind::GetFields());
    }

private:
    [[nodiscard]] const Kind& GetKind() const noexcept { return static_cast<const Kind&>(*this); }
};

} // namespace cadcam
