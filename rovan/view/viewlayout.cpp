/*
 * Builds the tree of separators for each layout and carries their ratios in and out as a flat
 * list. Leaves come from the caller's makeView, inner nodes are separators with two children.
 * Ratios have no names: reading and writing visit the separators in the same order, so a list that
 * was read from a layout fits only a tree of the same shape.
 */
#include <rovan/view/viewlayout.h>

namespace rovan
{
namespace
{

using Container = mmedia::vxOpenGLViewGraphContainer;
using Node = Container::Root;
using Separator = mmedia::vxOpenGLViewGraphSeparatorNode;

constexpr std::int32_t BarWidth = 10; ///< pixels

template <class Kind>
Node Divide(const Node& first, const Node& second)
{
    const auto separator = misc::MakeAutoPointer<Kind>(BarWidth);
    separator->SetFirstChild(first);
    separator->SetSecondChild(second);
    return separator;
}

// The lower part is the first child, so calls name the views from the bottom up.
Node Stack(const Node& lower, const Node& upper)
{
    return Divide<mmedia::vxOpenGLViewGraphHorizontalSeparatorNode>(lower, upper);
}

Node PutSideBySide(const Node& left, const Node& right)
{
    return Divide<mmedia::vxOpenGLViewGraphVerticalSeparatorNode>(left, right);
}

// Wraps a function in a visitor, since the tree can only be walked by one. The visitor refers to
// the function, which lives until the walk is over.
template <class Function>
void ForEachSeparator(const Container& views, Function function)
{
    class Visitor final : public mmedia::vxOpenGLViewGraphNodeVisitor
    {
    public:
        explicit Visitor(Function& toCall) : m_function(toCall) {}
        void VisitSeparator(Separator& separator) override { m_function(separator); }

    private:
        Function& m_function;
    };
    Visitor visitor(function);
    views.Accept(visitor);
}

} // namespace

std::vector<std::uint32_t> GetViewsOfLayout(std::uint32_t layout)
{
    switch (layout)
    {
    case 1:
        return {0, 2};
    case 2:
        return {0, 1};
    case 3:
        return {0, 1, 2};
    case 4:
        return {0, 1, 2, 3};
    default:
        return {};
    }
}

// Asks for just the views that GetViewsOfLayout lists for the same number, so the two must be
// changed together. The order of the calls to makeView isn't fixed, as they are arguments of one
// call. Other numbers give an empty root.
Node MakeDividedViews(std::uint32_t layout, const std::function<Node(std::uint32_t)>& makeView)
{
    switch (layout)
    {
    case 1:
        return Stack(makeView(2), makeView(0));
    case 2:
        return PutSideBySide(makeView(0), makeView(1));
    case 3:
        // View 0 fills the left side; on the right, 1 is above 2.
        return PutSideBySide(makeView(0), Stack(makeView(2), makeView(1)));
    case 4:
        // Views 0 and 1 form the upper row, 2 and 3 the lower one.
        return Stack(PutSideBySide(makeView(2), makeView(3)), PutSideBySide(makeView(0), makeView(1)));
    default:
        return {};
    }
}

std::vector<float> GetDefaultRatios(std::uint32_t layout)
{
    // One less than there are views: layout 3 has three views and so gets {0.5, 0.5}. Numbers
    // other than 1 to 3 get three ratios.
    const std::size_t separators = layout == 1 || layout == 2 ? 1 : layout == 3 ? 2 : 3;
    return std::vector<float>(separators, 0.5F);
}

std::vector<float> GetRatios(const Container& views)
{
    std::vector<float> ratios;
    ForEachSeparator(views, [&](const Separator& separator) { ratios.push_back(separator.GetRatio()); });
    return ratios;
}

void SetRatios(const Container& views, const std::vector<float>& ratios)
{
    // Moves on with each separator visited. Ratios beyond the last separator are ignored.
    auto ratio = ratios.begin();
    ForEachSeparator(views,
                     [&](Separator& separator)
                     {
                         if (ratio != ratios.end())
                             separator.SetRatio(*ratio++);
                     });
}

} // namespace rovan
