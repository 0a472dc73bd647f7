/*
 * Builds small operation lists from a text, so that a test can write "ms|m" instead of filling
 * moves by hand. The constructor appends the operations and then builds the list; Append can be
 * called again later, but building is then left to the caller.
 */
#pragma once

#include <rovan/operations/moves/MoveTimes.h>
#include <rovan/operations/store/vxRovanOperationList.h>
#include <rovan/operations/store/vxRovanOperationListImpl.h>

#include <string_view>

namespace tests
{

/// Loads operations from letters: each "m" is a move, "s" a sub-move, and "|" begins the next operation. The only axis,
/// X, goes to 1, 2, 3 and so on.
class LoadedOperations
{
public:
    explicit LoadedOperations(std::string_view letters, const opCollection::MoveTimes* times = nullptr)
        : list(misc::MakeAutoPointer<opCollection::vxRovanOperationListImpl>(times)), handle(list)
    {
        Append(letters);
        list->Build();
    }

    void Append(std::string_view letters)
    {
        // An operation begins before any letter is read, so an empty text still gives one without
        // moves.
        opCollection::vxRovanCoreOperation* operation = &AppendOperation();
        // Runs on across "|" but starts over with each call: "ms|m" gives X 1 and 2, then 3 in the
        // second operation.
        float value = 0;
        for (const char letter : letters)
            if (letter == '|')
                operation = &AppendOperation();
            else
            {
                opCollection::vxRovanCoreMove move(vxEnrichedPostedMove(1));
                move.SetAxisValue(0, ++value);
                move.SetTime(1);
                move.SetSubMove(letter == 's');
                operation->moves.push_back(move);
            }
    }

    [[nodiscard]] opCollection::vxRovanCoreMove& GetMove(std::uint32_t nciNumber) const
    {
        return *list->GetMoveByNciNumber(nciNumber).move;
    }

    // Declared before handle, which is made from it.
    misc::vxAutoPointer<opCollection::vxRovanOperationListImpl> list;
    opCollection::vxRovanOperationList handle;

private:
    opCollection::vxRovanCoreOperation& AppendOperation()
    {
        opCollection::vxRovanCoreOperation& operation = list->AppendOperation();
        operation.axisNames = opCollection::AxisNames({misc::MakeAutoPointer<misc::vxstring>(u"X")});
        return operation;
    }
};

} // namespace tests
