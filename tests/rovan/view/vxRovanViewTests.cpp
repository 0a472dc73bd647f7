/*
 * Checks that the views made from one vxRovanView keep its scene centre, eye distance and far
 * limit while the direction changes.
 */
#include <rovan/view/vxRovanView.h>

#include <gtest/gtest.h>

TEST(vxRovanView, LooksFromAnotherSideAndAsFarAway)
{
    using Point = vxRovanView::Point;
    vxRovanView view;
    view.SetSceneCenter({1, 2, 3});
    // The eye stands 10 from the centre along z, so the eyes expected below are the centre moved
    // by 10 along one axis. For the front, y is 2 - 10 = -8.
    view.SetViewPoint({1, 2, 13});
    view.SetOrthoFar(500);
    const struct
    {
        vxRovanView view;
        Point eye, up;
    } cases[] = {
        {view.CreateFront(), {1, -8, 3}, {0, 0, 1}},
        {view.CreateBack(), {1, 12, 3}, {0, 0, 1}},
        {view.CreateTop(), {1, 2, 13}, {0, 1, 0}},
        {view.CreateBottom(), {1, 2, -7}, {0, -1, 0}},
        {view.CreateLeft(), {-9, 2, 3}, {0, 0, 1}},
        {view.CreateRight(), {11, 2, 3}, {0, 0, 1}},
    };
    for (const auto& [side, eye, up] : cases)
    {
        EXPECT_EQ(side.GetViewPoint(), eye);
        EXPECT_EQ(side.GetUpDirection(), up);
        EXPECT_EQ(side.GetSceneCenter(), view.GetSceneCenter());
        EXPECT_EQ(side.GetOrthoFar(), 500);
    }
    EXPECT_NEAR(GetLength(view.CreateIso().GetViewPoint() - view.GetSceneCenter()), 10, 1e-5);
    EXPECT_EQ(vxRovanView().CreateIso().GetViewPoint(), Point()); // the eye lies in the centre
}
