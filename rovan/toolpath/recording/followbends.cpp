#include <rovan/toolpath/recording/followbends.h>

#include <algorithm>

namespace tpgraphic
{
namespace
{

using Place = cadcam::vxTPoint3d<float>;

/// Halves the way until its pieces are about straight.
class Follower
{
public:
    explicit Follower(const std::function<Place(double)>& getPlace) : m_getPlace(getPlace) {}

    struct Stop
    {
        double share;
        Place place;
    };

    void Follow(const Stop& from, const Stop& to, double turn)
    {
        constexpr double LargestTurn = 90; // more may lead back to where it began
        constexpr double SmallestTurn = 3; // what seems to bend here is rounded
        if (turn < SmallestTurn)
            return;
        const double middle = (from.share + to.share) / 2;
        const Stop halfway{middle, m_getPlace(middle)};
        if (turn <= LargestTurn && IsStraight(from.place, halfway.place, to.place))
            return;
        Follow(from, halfway, turn / 2);
        passed.push_back(halfway.place);
        Follow(halfway, to, turn / 2);
    }

    std::vector<Place> passed;

private:
    /// An arc of six degrees rises so much over its chord.
    static bool IsStraight(const Place& from, const Place& middle, const Place& to)
    {
        constexpr float Rise = 0.0131F;
        constexpr float Rounding = 1e-4F;
        return GetLength(middle - 0.5F * (from + to)) <= Rise * GetLength(to - from) + Rounding;
    }

    const std::function<Place(double)>& m_getPlace;
};

} // namespace

std::vector<Place> FollowBends(const std::function<Place(double)>& getPlace, double turn)
{
    constexpr double MostTurns = 100; // no part is machined so, but a typing mistake may say it
    Follower follower(getPlace);
    follower.Follow({0, getPlace(0)}, {1, getPlace(1)}, std::min(turn, 360 * MostTurns));
    return std::move(follower.passed);
}

} // namespace tpgraphic
