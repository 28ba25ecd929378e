using Kestrine.Game.Commands;

namespace Kestrine.Game.Social;

public static class SocialServices
{
    /// <summary>Everybody whom the player meets in a session, through all of its plays.</summary>
    public static void BindSocial(this DiVantorContainer container)
    {
        container.BindSignal<SocialConnectionListChanged>();
        container.BindSignal<RequestSocialPlayerLoadEvent>();
        container.BindSignal<InvalidProfileFoundEvent>();
        container.BindSignal<LeaderboardListChangedEvent>();
        container.BindSignal<FriendNudgeSent>();
        container.Bind<SocialPlayers>();
        container.Bind<SocialPlayerLoader>();
        container.Bind<SocialLeaderboards>();
        container.Bind<FriendLeaderboards>();
        container.Bind<LastPlayedBeatmapScoreTracking>();
        container.Bind<ProfileImageProvider>();
        container.Bind<ProfileStatsDataProvider>();
        container.Bind<NameGen>().FromInstance(new NameGen(Lang.Config));
        container.BindCommand<Signal<GetLeaderboardWithViewsEvent>, GetLeaderboardWithViews_Command, GetLeaderboardWithViewsEvent>();
        container.BindCommand<Signal<GetLeaderboardEvent>, GetLeaderboard_Command, GetLeaderboardEvent>();
        container.BindCommand<Signal<LoadSocialFriendsDataEvent>, LoadSocialFriendsData_Command, LoadSocialFriendsDataEvent>();
    }
}
