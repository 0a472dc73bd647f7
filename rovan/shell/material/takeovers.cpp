/*
 * Works out the transforms that keep a part in place when an operation takes it over from the one
 * before. Two rehearsed machines are compared, one at the last move of the operation before and
 * one at the first move of the next. The result of one operation goes into the next, so they have
 * to be worked out in the order of the programme.
 */
#include <rovan/shell/material/takeovers.h>

#include <rovan/shell/material/RehearsedMachine.h>

#include <algorithm>

namespace shell
{
namespace
{

using Mounting = vxRovanOperationDefines::Mounting;
using Transforms = Programme::NamedMatrices;

bool TakesOver(const Mounting& mounting)
{
    return mounting.transfersStock || !mounting.stockSource.empty();
}

/// The mount point from which the part comes; empty when the operation before didn't have it.
misc::vxstring FindSource(const Mounting& mounting, const Core::Operation& before)
{
    // A named source wins. Otherwise the same object is looked for in the operation before.
    if (!mounting.stockSource.empty())
        return mounting.stockSource;
    const auto found = std::ranges::find(before.mountings, mounting.object, &Mounting::object);
    return found != before.mountings.end() ? found->mountPoint : misc::vxstring();
}

Transforms FindTransforms(const Core& core, const Core::Operation& operation, const Core::Operation& before,
                          const Transforms& transformsBefore)
{
    Transforms transforms;
    // Spares setting up two machines where nothing is taken over.
    if (std::ranges::none_of(operation.mountings, TakesOver))
        return transforms;
    const RehearsedMachine end(core, before, before.moves.back(), transformsBefore);
    const RehearsedMachine start(core, operation, operation.moves.front(), {});
    for (const Mounting& mounting : operation.mountings)
    {
        const misc::vxstring source = TakesOver(mounting) ? FindSource(mounting, before) : misc::vxstring();
        if (source.empty())
            continue;
        // On another mount point, the place at the end before is expressed from the new point at
        // the start: with the source's top at 700 and the new point at 900 along one line, the
        // transform is -200. On the same point, the transform it had before is carried on, if
        // there was one.
        if (source != mounting.mountPoint)
        {
            if (std::ranges::find(before.mountings, source, &Mounting::mountPoint) != before.mountings.end())
                transforms.insert_or_assign(
                    mounting.mountPoint,
                    Transforms::mapped_type::Multiply(start.GetPlace(mounting.mountPoint).GetInverse(),
                                                      end.GetPlaceOnTop(source)));
        }
        else if (const auto found = transformsBefore.find(source); found != transformsBefore.end())
            transforms.insert(*found);
    }
    return transforms;
}

} // namespace

std::vector<Transforms> FindTakeOverTransforms(const Core& core)
{
    const auto& operations = core.programme->operations->GetOperations();
    // The first operation keeps an empty list, since it has nothing to take over.
    std::vector<Transforms> transforms(operations.size());
    for (std::size_t index = 1; index < operations.size(); ++index)
        transforms[index] = FindTransforms(core, *operations[index], *operations[index - 1], transforms[index - 1]);
    return transforms;
}

} // namespace shell
