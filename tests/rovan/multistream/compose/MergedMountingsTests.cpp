/*
 * Adds the mountings of several streams to MergedMountings, one stream after the other, and
 * compares what is mounted in the end. Mountings are written as texts, which ReadMountings parses
 * and Describe writes again. The order of the streams matters, since an earlier one can settle
 * what a later one may still change.
 */
#include <rovan/multistream/compose/MergedMountings.h>

#include <tests/rovan/multistream/compose/Mountings.h>

#include <gtest/gtest.h>

namespace
{

struct Added
{
    const char* mountings;
    bool mounts = true;
};

// What is mounted at first, what the streams ask for in the order of their adding, and the merged
// result.
struct MountingCase
{
    const char* name;
    const char* before;
    std::vector<Added> streams;
    const char* after;
};

// In an exchange, "main<A sub<B" with the request "sub<A" becomes "main<B sub<!A": B moves to the
// place that A leaves, and A brings its stock although the request has no "!". A source such as
// "@main" is dropped when the stream doesn't mount, so the stock isn't fetched twice.
const MountingCase mountingCases[] = {
    {"nobody asks for anything", "main<A sub<B", {{""}, {""}}, "main<A sub<B"},
    {"another part", "main<A", {{"main<!B"}}, "main<!B"},
    {"a part brings its stock whatever later streams say", "main<A sub<B", {{"main<!C"}, {"main<C"}}, "main<!C sub<B"},
    {"a part elsewhere", "main<A", {{"sub<B pallet<C"}}, "main<A sub<B pallet<C"},
    {"a part that is mounted elsewhere", "main<A sub<B", {{"pallet<A"}}, "main<A sub<B"},
    {"a stream whose parts have come before, or have yet to come", "main<A", {{"main<B", false}}, "main<A"},
    {"later streams when one has said all", "main<A sub<B", {{"main<A sub<B"}, {"sub<C"}}, "main<A sub<B"},
    {"not when it has only said as much as was there", "sub<A", {{"main<B"}, {"sub<C"}}, "sub<C main<B"},
    {"but for what they mount elsewhere", "main<A", {{"main<A"}, {"sub<B"}}, "main<A sub<B"},

    {"two spindles exchange their parts", "main<A sub<B", {{"sub<A"}}, "main<B sub<!A"},
    {"which leaves a third part alone", "pallet<C main<A sub<B", {{"sub<A"}}, "pallet<C main<B sub<!A"},
    {"also when the operation names that, too",
     "pallet<C main<A sub<B",
     {{"sub<A pallet<C"}},
     "pallet<C main<B sub<!A"},

    {"a part goes to an empty spindle", "main<A", {{"main<A"}, {"sub<!A@main"}}, "sub<!A@main"},
    {"also when the host doesn't say from where", "main<A", {{"main<A"}, {"sub<!A"}}, "sub<!A"},
    {"and a new one comes into its place", "main<A", {{"main<B"}, {"sub<!A@main"}}, "main<B sub<!A@main"},
    {"a stock is taken over once", "sub<!A@main", {{"sub<!A@main", false}}, "sub<!A"},
    {"which other streams don't make undone", "main<A sub<B", {{"sub<!C@main"}, {"main<D"}}, "main<D sub<!C@main"},
};

TEST(MergedMountings, FollowTheStreams)
{
    for (const auto& [name, before, streams, after] : mountingCases)
    {
        MergedMountings merged(tests::ReadMountings(before));
        for (const Added& added : streams)
        {
            // Lives for this pass only, while the result is read after the loop, so the result
            // must not refer to it.
            vxRovanCADCAMInputOperation operation;
            operation.SetMountings(tests::ReadMountings(added.mountings));
            merged.Add({.operation = &operation, .mounts = added.mounts});
        }
        EXPECT_EQ(tests::Describe(merged.Get()), after) << name;
    }
}

} // namespace
