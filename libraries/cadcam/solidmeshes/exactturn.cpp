#include <cadcam/solidmeshes/exactturn.h>

#include <array>
#include <cmath>
#include <cstddef>
#include <utility>

namespace cadcam
{
namespace
{

int GetSign(double value) noexcept
{
    return (value > 0) - (value < 0);
}

/// A sum that loses nothing: it is kept as several numbers whose digits don't overlap, the largest last.
class ExactSum
{
public:
    void AddProduct(double a, double b) noexcept
    {
        const double product = a * b;
        Add(product);
        Add(std::fma(a, b, -product));
    }

    [[nodiscard]] int GetSign() const noexcept { return m_count == 0 ? 0 : cadcam::GetSign(m_parts[m_count - 1]); }

private:
    void Add(double value) noexcept
    {
        std::size_t kept = 0;
        for (std::size_t i = 0; i < m_count; ++i)
        {
            double part = m_parts[i];
            if (std::abs(value) < std::abs(part))
                std::swap(value, part);
            const double sum = value + part;
            const double lost = part - (sum - value);
            if (lost != 0)
                m_parts[kept++] = lost;
            value = sum;
        }
        if (value != 0)
            m_parts[kept++] = value;
        m_count = kept;
    }

    std::array<double, 12> m_parts; ///< for six products
    std::size_t m_count = 0;
};

} // namespace

int GetTurn(const vxTPoint2d<double>& a, const vxTPoint2d<double>& b, const vxTPoint2d<double>& c) noexcept
{
    constexpr double LargestError = 0x1p-51; // as a fraction of the products
    const double left = (b.x - a.x) * (c.y - a.y);
    const double right = (b.y - a.y) * (c.x - a.x);
    const double turn = left - right;
    if (std::abs(turn) > LargestError * (std::abs(left) + std::abs(right)))
        return GetSign(turn);

    ExactSum exact; // Cross(a, b) + Cross(b, c) + Cross(c, a)
    for (const auto& [from, to] : {std::pair(a, b), std::pair(b, c), std::pair(c, a)})
    {
        exact.AddProduct(from.x, to.y);
        exact.AddProduct(-from.y, to.x);
    }
    return exact.GetSign();
}

} // namespace cadcam
