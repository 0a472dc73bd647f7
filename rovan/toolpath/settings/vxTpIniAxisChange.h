#pragma once

#include <platform/export.h>

#include <cstdint>

namespace tpgraphic
{

/// How the colours of a rotary axis are fitted to its values: 0 means as built in. Whoever chooses rows, values or a
/// range of his own thereby chooses a scheme of his own, too.
template <class Purpose>
class ROVAN_API AxisScale
{
public:
    enum Schema : std::int32_t
    {
    };
    enum ModifyRow : std::int32_t
    {
    };
    enum ModifyVal : std::int32_t
    {
    };
    enum Range : std::int32_t
    {
    };

    friend bool operator==(const AxisScale&, const AxisScale&) = default;

    [[nodiscard]] const Schema& GetSchema() const noexcept { return schema; }
    [[nodiscard]] const ModifyRow& GetModifyRow() const noexcept { return modifyRow; }
    [[nodiscard]] const ModifyVal& GetModifyVal() const noexcept { return modifyVal; }
    [[nodiscard]] const Range& GetRange() const noexcept { return range; }

    void SetSchema(Schema value) noexcept { schema = value; }
    void SetModifyRow(ModifyRow value) noexcept
    {
        modifyRow = value;
        ChooseOwnSchema(value == 1 || value == 2);
    }
    void SetModifyVal(ModifyVal value) noexcept
    {
        modifyVal = value;
        ChooseOwnSchema(value == 1);
    }
    void SetRange(Range value) noexcept
    {
        range = value;
        ChooseOwnSchema(value == 1);
    }

private:
    void ChooseOwnSchema(bool isOwn) noexcept
    {
        if (isOwn)
            schema = static_cast<Schema>(1);
    }

    Schema schema{};
    ModifyRow modifyRow{};
    ModifyVal modifyVal{};
    Range range{};
};

/// The scale for the values of an axis.
using vxTpIniAxisScale = AxisScale<struct AxisValues>;

/// The scale for how fast an axis turns along the way.
using vxTpIniAxisChange = AxisScale<struct AxisChanges>;

} // namespace tpgraphic
