#pragma once

#include <misc/core/vxException.h>
#include <misc/memory/vxMemoryPoolRegistry.h>

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <iterator>
#include <memory>
#include <type_traits>
#include <utility>

/// What a pooled list must know of its elements. Stands beside each element type:
///
///     template <>
///     struct vxMemoryPoolElement<vxMove>
///     {
///         static vxMemoryPoolRegistry& GetRegistry() { return vxMemoryPoolRegistry::ForOperations(); }
///
///         // Only where all elements of a list must have the same number of axes:
///         static std::uint16_t GetAxisCount(const vxMove& move) { return move.GetAxisCount(); }
///         [[noreturn]] static void ThrowInvalidAxisCount() { throw vxcadcamException(2156); }
///     };
template <class T>
struct vxMemoryPoolElement;

/// A list for very many small elements. It takes their memory from the pool of the thread that made the list, and gives
/// it back there, whichever thread uses it later. One thread at a time.
///
/// An element with a constructor (const T&, vxMemoryPoolRegistry&) is added through it: it can then keep its own arrays
/// in the registry's heap. A position stays valid until its element is erased, the end as long as the list isn't moved.
template <class T>
class vxMemoryPoolList
{
    struct Node;
    template <bool IsConst>
    class Position;

public:
    using value_type = T;
    using iterator = Position<false>;
    using const_iterator = Position<true>;

    vxMemoryPoolList() : m_pool(vxMemoryPoolElement<T>::GetRegistry().GetPoolForSize(sizeof(Node))) {}

    /// The copy lives in the memory of the thread that makes it.
    vxMemoryPoolList(const vxMemoryPoolList& other) : vxMemoryPoolList() { *this = other; }

    /// Leaves the other list empty.
    vxMemoryPoolList(vxMemoryPoolList&& other) noexcept : m_pool(other.m_pool) { SwapNodes(other); }

    ~vxMemoryPoolList() { clear(); }

    vxMemoryPoolList& operator=(const vxMemoryPoolList& other)
    {
        if (this == &other)
            return *this;
        clear();
        for (const T& element : other)
            LinkBefore(nullptr, MakeNode(element));
        return *this;
    }

    vxMemoryPoolList& operator=(vxMemoryPoolList&& other) noexcept
    {
        vxMemoryPoolList taken(std::move(other));
        std::swap(m_pool, taken.m_pool);
        SwapNodes(taken);
        return *this;
    }

    [[nodiscard]] std::size_t size() const noexcept { return m_count; }
    [[nodiscard]] bool empty() const noexcept { return m_count == 0; }

    /// The list mustn't be empty.
    [[nodiscard]] T& front() noexcept { return m_first->element; }
    [[nodiscard]] const T& front() const noexcept { return m_first->element; }
    [[nodiscard]] T& back() noexcept { return m_last->element; }
    [[nodiscard]] const T& back() const noexcept { return m_last->element; }

    [[nodiscard]] iterator begin() noexcept { return {m_first, this}; }
    [[nodiscard]] iterator end() noexcept { return {nullptr, this}; }
    [[nodiscard]] const_iterator begin() const noexcept { return {m_first, this}; }
    [[nodiscard]] const_iterator end() const noexcept { return {nullptr, this}; }

    /// Appends a copy and returns it. When the element can't be copied or doesn't fit, the list stays as it was.
    T& push_back(const T& element) { return *insert(end(), element); }

    /// Puts a copy before the position, which stays at its element, and returns where the copy is.
    /// @throws misc::vxException "Invalide iterator!" for an element's position when the list is empty
    iterator insert(const_iterator position, const T& element);

    /// Returns the position behind what was erased.
    /// @throws misc::vxException for the end, as its increment does
    iterator erase(const_iterator position);
    iterator erase(const_iterator first, const_iterator last);

    void clear() noexcept;

    /// A list equals itself, whatever its elements say.
    friend bool operator==(const vxMemoryPoolList& left, const vxMemoryPoolList& right)
    {
        return &left == &right ||
               (left.m_count == right.m_count && std::equal(left.begin(), left.end(), right.begin()));
    }

private:
    struct Node
    {
        template <class... Arguments>
        explicit Node(Arguments&&... arguments) : element(std::forward<Arguments>(arguments)...)
        {
        }

        Node* next = nullptr;
        Node* previous = nullptr;
        T element;
    };

    template <bool IsConst>
    class Position
    {
    public:
        using iterator_category = std::bidirectional_iterator_tag;
        using value_type = T;
        using difference_type = std::ptrdiff_t;
        using pointer = std::conditional_t<IsConst, const T*, T*>;
        using reference = std::conditional_t<IsConst, const T&, T&>;

        Position() = default;
        template <bool IsOtherConst>
            requires(IsConst && !IsOtherConst)
        Position(const Position<IsOtherConst>& other) noexcept : m_node(other.m_node), m_list(other.m_list)
        {
        }

        reference operator*() const noexcept { return m_node->element; }
        pointer operator->() const noexcept { return &m_node->element; }

        /// @throws misc::vxException at the end
        Position& operator++()
        {
            if (m_node == nullptr)
                throw misc::vxException(0, u"vxMemoryPoolList::const_iterator will run out of scope (operator ++)");
            m_node = m_node->next;
            return *this;
        }
        Position operator++(int)
        {
            const Position before = *this;
            ++*this;
            return before;
        }

        /// From the end to the last element, from the first element to the end.
        Position& operator--() noexcept
        {
            m_node = m_node != nullptr ? m_node->previous : m_list->m_last;
            return *this;
        }
        Position operator--(int) noexcept
        {
            const Position before = *this;
            --*this;
            return before;
        }

        friend bool operator==(const Position& left, const Position& right) noexcept
        {
            return left.m_node == right.m_node;
        }

    private:
        friend vxMemoryPoolList;
        friend Position<true>;

        Position(Node* node, const vxMemoryPoolList* list) noexcept : m_node(node), m_list(list) {}

        Node* m_node = nullptr;
        const vxMemoryPoolList* m_list = nullptr;
    };

    /// An element that fails to be made leaves nothing behind.
    template <class... Arguments>
    Node* MakeNode(Arguments&&... arguments)
    {
        void* const memory = m_pool->Alloc(sizeof(Node));
        try
        {
            return std::construct_at(static_cast<Node*>(memory), std::forward<Arguments>(arguments)...);
        }
        catch (...)
        {
            m_pool->Free(memory);
            throw;
        }
    }

    void Destroy(Node* node) noexcept
    {
        std::destroy_at(node);
        m_pool->Free(node);
    }

    /// Null puts the node at the end.
    void LinkBefore(Node* next, Node* node) noexcept
    {
        node->next = next;
        node->previous = next != nullptr ? next->previous : m_last;
        (node->previous != nullptr ? node->previous->next : m_first) = node;
        (next != nullptr ? next->previous : m_last) = node;
        ++m_count;
    }

    void Unlink(Node* node) noexcept
    {
        (node->previous != nullptr ? node->previous->next : m_first) = node->next;
        (node->next != nullptr ? node->next->previous : m_last) = node->previous;
        --m_count;
    }

    void SwapNodes(vxMemoryPoolList& other) noexcept
    {
        std::swap(m_first, other.m_first);
        std::swap(m_last, other.m_last);
        std::swap(m_count, other.m_count);
    }

    misc::vxAutoPointer<vxMemoryPool> m_pool;
    Node* m_first = nullptr;
    Node* m_last = nullptr;
    std::size_t m_count = 0;
};

template <class T>
auto vxMemoryPoolList<T>::insert(const_iterator position, const T& element) -> iterator
{
    using Element = vxMemoryPoolElement<T>;
    if (position.m_node != nullptr && m_count == 0)
        throw misc::vxException(0, u"Invalide iterator!");
    if constexpr (requires { Element::GetAxisCount(element); })
        if (m_count != 0 && Element::GetAxisCount(element) != Element::GetAxisCount(front()))
            Element::ThrowInvalidAxisCount();

    Node* node;
    if constexpr (std::is_constructible_v<T, const T&, vxMemoryPoolRegistry&>)
        node = MakeNode(element, Element::GetRegistry());
    else
        node = MakeNode(element);
    LinkBefore(position.m_node, node);
    return {node, this};
}

template <class T>
auto vxMemoryPoolList<T>::erase(const_iterator position) -> iterator
{
    Node* const node = position.m_node;
    ++position;
    Unlink(node);
    Destroy(node);
    return {position.m_node, this};
}

template <class T>
auto vxMemoryPoolList<T>::erase(const_iterator first, const_iterator last) -> iterator
{
    while (first != last)
        first = erase(first);
    return {last.m_node, this};
}

template <class T>
void vxMemoryPoolList<T>::clear() noexcept
{
    Node* node = std::exchange(m_first, nullptr);
    m_last = nullptr;
    m_count = 0;
    while (node != nullptr)
        Destroy(std::exchange(node, node->next));
}
