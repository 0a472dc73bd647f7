#pragma once

#include <cadcam/values/BoxTree.h>

#include <misc/core/vxAutoPointer.h>

#include <concepts>
#include <utility>
#include <vector>

namespace cadcam
{

/// Holds the elements of a vxBoundingBoxesTree.
template <class Pointer>
using vxBBoxTreeContainer = std::vector<Pointer>;

/// Finds, among many elements, those whose boxes meet another box.
///
/// The class of the elements tells its vx2dBoundingBox<double> with GetBoundingBox(). The tree asks for it once, when
/// it is built. It may be searched by several threads at a time.
/// @tparam Pointer misc::vxAutoPointer, boost::shared_ptr or the like
template <class Element, template <class> class Pointer, template <class> class Container = vxBBoxTreeContainer>
class vxBoundingBoxesTree
{
public:
    using Box = BoxTree::Box;
    using Elements = Container<Pointer<Element>>;

    /// A search with a state and a name of its own.
    class vxBoundingBoxTreeTraverserFunctor
    {
    public:
        virtual ~vxBoundingBoxTreeTraverserFunctor() = default;

        virtual void Visit(Element& element) = 0;
        [[nodiscard]] virtual Box GetQueryBox() const = 0;

        /// Asked before each visit; true ends the search.
        [[nodiscard]] virtual bool IsDone() const { return false; }
    };

    vxBoundingBoxesTree() = default;

    /// @throws misc::vxException "Accessing VX_NULL pointer" when a pointer is empty
    explicit vxBoundingBoxesTree(Elements elements) : m_elements(std::move(elements)) { Build(); }

    /// Asks the elements for their boxes again, after they have changed.
    void Build()
    {
        std::vector<Box> boxes;
        boxes.reserve(m_elements.size());
        for (const Pointer<Element>& element : m_elements)
        {
            if (!element)
                misc::ThrowNullAccess();
            boxes.push_back(element->GetBoundingBox());
        }
        m_tree = BoxTree(boxes);
    }

    /// Visits all elements whose boxes touch or overlap this one, in the order in which they were given, as long as
    /// the visit returns true.
    template <std::predicate<Element&> Visit>
    void Traverse(const Box& query, Visit&& visit) const
    {
        for (const std::size_t index : m_tree.Find(query))
            if (!visit(*m_elements[index]))
                return;
    }

    void Traverse(vxBoundingBoxTreeTraverserFunctor& functor) const
    {
        if (functor.IsDone())
            return;
        Traverse(functor.GetQueryBox(),
                 [&functor](Element& element)
                 {
                     functor.Visit(element);
                     return !functor.IsDone();
                 });
    }

private:
    Elements m_elements;
    BoxTree m_tree;
};

} // namespace cadcam
