#pragma once

#include <algorithm>
#include <array>
#include <cstddef>
#include <functional>
#include <optional>
#include <type_traits>
#include <utility>

// What VisitGeometry, VisitSolid and VisitTool are made of: functions that each take some kinds of a family of classes,
// the choice of the one that fits, and the type of what it returns.

namespace cadcam::visiting
{

template <class... Kinds>
struct KindList
{
    /// The place of a kind in the list, by which its objects tell what they are.
    template <class Kind>
    static constexpr std::size_t IndexOf = []
    {
        constexpr std::array isKind = {std::is_same_v<Kind, Kinds>...};
        static_assert((std::is_same_v<Kind, Kinds> || ...), "the kind is missing in the list of its family");
        return static_cast<std::size_t>(std::ranges::find(isKind, true) - isKind.begin());
    }();
};

template <class... Left, class... Right>
KindList<Left..., Right...> operator+(KindList<Left...>, KindList<Right...>);

/// The same kinds for those who only read them.
template <class... Kinds>
KindList<const Kinds...> AddConst(KindList<Kinds...>);

/// Calls the function with the object as what it is, given the place of its kind in the list.
template <class Base, class Function, class... Kinds>
void CallWithKindAt(std::size_t index, const Base& object, Function& function, KindList<Kinds...>)
{
    using Caller = void (*)(const Base&, Function&);
    static constexpr Caller callers[] = {[](const Base& base, Function& called)
                                         { called(static_cast<const Kinds&>(base)); }...};
    callers[index](object, function);
}

/// One way to call a case: with curves of these kinds.
template <class... Kinds>
struct Call
{
    template <class Function>
    static constexpr bool Fits = std::is_invocable_v<Function&, Kinds&...>;
};
template <class... Calls>
struct CallList
{
};
template <class... Left, class... Right>
CallList<Left..., Right...> operator+(CallList<Left...>, CallList<Right...>);

template <class First, class... Seconds>
CallList<Call<First, Seconds>...> Combine(KindList<Seconds...>);

template <class... Kinds>
CallList<Call<Kinds>...> GetCalls(KindList<Kinds...>);
template <class... Firsts, class Seconds>
auto GetCalls(KindList<Firsts...>, Seconds seconds) -> decltype((Combine<Firsts>(seconds) + ...));

/// What a missing case returns. It leaves the choice of the common type to the others.
struct Nothing
{
};

template <class Function, class Call>
struct Result : std::type_identity<Nothing>
{
};
template <class Function, class... Kinds>
    requires std::is_invocable_v<Function&, Kinds&...>
struct Result<Function, Call<Kinds...>> : std::invoke_result<Function&, Kinds&...>
{
};

/// The type that can hold any of the results. References stay references when all are the same.
template <class First, class... Others>
struct Common : Common<First, typename Common<Others...>::type>
{
};
template <class First, class Second>
struct Common<First, Second> : std::common_type<First, Second>
{
};
template <class Type>
struct Common<Type> : std::type_identity<Type>
{
};
template <class Type>
struct Common<Type, Type> : std::type_identity<Type>
{
};
template <class Type>
struct Common<Type, Nothing> : std::type_identity<Type>
{
};
template <class Type>
struct Common<Nothing, Type> : std::type_identity<Type>
{
};
template <>
struct Common<Nothing, Nothing> : std::type_identity<Nothing>
{
};

/// Only a case that names the kinds it takes can be asked: any other would be compiled for kinds that it isn't for.
template <class Function, class... Calls>
constexpr bool IsOfUse = true;
template <class Function, class... Calls>
    requires requires { &Function::operator(); }
constexpr bool IsOfUse<Function, Calls...> = (Calls::template Fits<Function> || ...);

template <class... Functions>
struct Cases : Functions...
{
    using Functions::operator()...;

    template <class... Calls>
    static constexpr bool AreOfUse = (IsOfUse<Functions, Calls...> && ...);
    template <class Call>
    static constexpr bool AnyFits = (Call::template Fits<Functions> || ...);
};

/// Asks the cases and keeps their answer.
/// @tparam Refuse raises the error for a kind without a case
template <class Function, class List, void (*Refuse)()>
class Answer;
template <class Function, class... Calls, void (*Refuse)()>
class Answer<Function, CallList<Calls...>, Refuse>
{
    static_assert(Function::template AreOfUse<Calls...>,
                  "a case fits no kind of these objects: does it want to change one that is const?");

    using Result = typename Common<typename visiting::Result<Function, Calls>::type...>::type;
    using Kept =
        std::conditional_t<std::is_void_v<Result>, Nothing,
                           std::conditional_t<std::is_reference_v<Result>,
                                              std::reference_wrapper<std::remove_reference_t<Result>>, Result>>;

public:
    explicit Answer(Function& cases) : m_cases(cases) {}

    template <class... Kinds>
    void Ask(Kinds&... objects)
    {
        if constexpr (!std::is_invocable_v<Function&, Kinds&...>)
        {
            static_assert(!Function::template AnyFits<Call<Kinds...>>, "several cases fit these kinds equally well");
            Refuse();
        }
        else if constexpr (std::is_void_v<Result>)
            m_cases(objects...);
        else
            m_result.emplace(m_cases(objects...));
    }

    Result Get()
    {
        if constexpr (!std::is_void_v<Result>)
        {
            if (!m_result) // the object has not told the visitor what it is
                Refuse();
            return *std::move(m_result);
        }
    }

private:
    Function& m_cases;
    std::optional<Kept> m_result;
};

/// Calls the case for the object's kind, given its place in the list.
/// @tparam Refuse raises the error for a kind without a case
template <class Kinds, void (*Refuse)(), class Base, class... Functions>
decltype(auto) VisitKindAt(std::size_t index, const Base& object, Functions&&... functions)
{
    using ConstKinds = decltype(AddConst(Kinds()));
    Cases cases{std::forward<Functions>(functions)...};
    Answer<decltype(cases), decltype(GetCalls(ConstKinds())), Refuse> answer(cases);
    auto ask = [&](const auto& known) { answer.Ask(known); };
    CallWithKindAt(index, object, ask, ConstKinds());
    return answer.Get();
}

} // namespace cadcam::visiting
