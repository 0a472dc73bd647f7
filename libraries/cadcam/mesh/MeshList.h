#pragma once

#include <misc/core/vxAutoPointer.h>

#include <atomic>
#include <cstdint>
#include <utility>
#include <vector>

namespace cadcam
{

/// The points, triangles or normals of a mesh.
///
/// A copy is a list of its own, but its elements are copied only when one side changes them: machines hold hundreds of
/// megabytes of meshes, and most copies are only read. With Share two meshes work on one and the same list.
///
/// Several threads may read and copy one list, and each may change its copy.
template <class Element>
class ROVAN_API MeshList
{
public:
    using Elements = std::vector<Element>;

    MeshList() : MeshList(Elements()) {}
    explicit MeshList(Elements elements)
        : m_list(misc::MakeAutoPointer<List>(misc::MakeAutoPointer<Elements>(std::move(elements))))
    {
    }

    /// Works on elements that others have, too, and may write to at any time: see HandOut.
    MeshList(const misc::vxAutoPointer<Elements>& elements) : m_list(misc::MakeAutoPointer<List>(elements))
    {
        elements.operator->(); // an empty one must not spread
        m_list->isHandedOut = true;
    }

    MeshList(const MeshList& other) : m_list(other.m_list->Copy()) {}
    MeshList(MeshList&&) noexcept = default; ///< any further use of the old one raises "Accessing VX_NULL pointer"
    MeshList& operator=(MeshList other) noexcept
    {
        m_list = std::move(other.m_list);
        return *this;
    }
    ~MeshList() = default;

    /// The same list once more: what is written through one is seen through the other.
    [[nodiscard]] MeshList Share() const
    {
        m_list.operator->(); // an empty one must not spread
        return MeshList(m_list);
    }

    /// Good until the next change.
    [[nodiscard]] const Elements& Read() const { return *m_list->elements; }

    /// The change has to be over before anybody else comes to the list.
    [[nodiscard]] Elements& Write()
    {
        List& list = *m_list;
        if (list.HasCopies())
            list.elements = misc::MakeAutoPointer<Elements>(*list.elements);
        list.ForgetStamp();
        return *list.elements;
    }

    /// For a caller who may keep the reference and write at any time: from now on copies of the list copy its elements
    /// at once, and nothing that was worked out from them is believed. The copies themselves are free of this.
    [[nodiscard]] Elements& HandOut()
    {
        Elements& elements = Write();
        m_list->isHandedOut = true;
        return elements;
    }

    /// Puts the elements of a list that nobody else has in the place of the old ones, for all who work on this list.
    void Replace(MeshList&& fresh)
    {
        List& list = *m_list;
        if (list.HasCopies())
            list.elements = std::move(fresh.m_list->elements);
        else
            *list.elements = std::move(*fresh.m_list->elements); // a reference that was handed out stays good
        list.ForgetStamp();
    }

    /// Removes the elements and keeps their memory, unless a copy needs them.
    void Clear()
    {
        List& list = *m_list;
        if (list.HasCopies())
            list.elements = misc::MakeAutoPointer<Elements>();
        else
            list.elements->clear();
        list.ForgetStamp();
    }

    /// A number that no other content of such a list has had: what was worked out from the elements holds as long as it
    /// stays. It is 0 once the elements were handed out, since they may then change without notice.
    [[nodiscard]] std::uint64_t GetStamp() const { return m_list->GetStamp(); }

private:
    struct List
    {
        explicit List(misc::vxAutoPointer<Elements> some, std::uint64_t itsStamp = 0)
            : elements(std::move(some)), stamp(itsStamp)
        {
        }

        [[nodiscard]] misc::vxAutoPointer<List> Copy() const
        {
            return misc::MakeAutoPointer<List>(isHandedOut ? misc::MakeAutoPointer<Elements>(*elements) : elements,
                                               GetStamp());
        }

        [[nodiscard]] std::uint64_t GetStamp() const noexcept
        {
            if (isHandedOut)
                return 0;
            std::uint64_t known = stamp.load(std::memory_order_relaxed);
            if (known != 0)
                return known;
            const std::uint64_t fresh = MakeStamp();
            return stamp.compare_exchange_strong(known, fresh, std::memory_order_relaxed) ? fresh : known;
        }
        [[nodiscard]] bool HasCopies() const noexcept { return !isHandedOut && elements.IsShared(); }
        void ForgetStamp() noexcept { stamp.store(0, std::memory_order_relaxed); }

        misc::vxAutoPointer<Elements> elements;
        bool isHandedOut = false;
        mutable std::atomic<std::uint64_t> stamp; ///< 0 until somebody asks, so that a loop of changes costs nothing
    };

    explicit MeshList(misc::vxAutoPointer<List> list) noexcept : m_list(std::move(list)) {}

    [[nodiscard]] static std::uint64_t MakeStamp() noexcept
    {
        static std::atomic<std::uint64_t> last = 0;
        return last.fetch_add(1, std::memory_order_relaxed) + 1;
    }

    misc::vxAutoPointer<List> m_list;
};

} // namespace cadcam
