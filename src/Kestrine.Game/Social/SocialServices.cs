namespace Kestrine.Game.Social;

public static class SocialServices
{
    /// <summary>Binds the services for friends, rankings and other players, which last for a whole session.</summary>
    public static void BindSocial(this DiVantorContainer container)
    {
        container.BindSignal<SocialConnectionListChanged>();
        container.BindSignal<RequestSocialPlayerLoadEvent>();
        container.BindSignal<InvalidProfileFoundEvent>();
        container.BindSignal<LeaderboardListChangedEvent>();
        container.BindSignal<FriendNudgeSent>();
        container.BindSignal<FriendScoreShareSent>();
        container.BindSignal<SearchPlayersByNameResultsEvent>();
        container.BindSignal<PlayerSearchResultsClearEvent>();
        container.BindSignal<SocialFeedDisplayListChanged>();
        container.BindSignal<FacebookFriendsLoaded>();
        container.BindSignal<FacebookLoginChangedEvent>();
        container.BindSignal<HYIDLoginChangedEvent>();

        container.Bind<SocialResponseErrorHandling>();
        container.Bind<UserSocialFeedData>();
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
        container.BindCommand<Signal<LoadAllSocialFriendsEvent>, LoadAllSocialFriends_Command, LoadAllSocialFriendsEvent>();
        container.BindCommand<Signal<LoadAllSocialFriendsCommsEvent>, LoadAllSocialFriends_CommsCommand, LoadAllSocialFriendsCommsEvent>();

        container.Bind<ATTStatus>();
        container.Bind<AppTrackingPopups>();
        container.Bind<FacebookHandler>();
        container.Bind<HYIDPreloader>();
        container.Bind<HYIDFriendRefresher>();
        container.Bind<HYIDFriendExporter>();

        container.BindCommand<Signal<AttemptFacebookLoginEvent>, AttemptFacebookLogin_Command, AttemptFacebookLoginEvent>();
        container.BindCommand<Signal<DisconnectFacebookEvent>, DisconnectFacebook_Command, DisconnectFacebookEvent>();
        container.BindCommand<Signal<EnsureNoFacebookFriends_Event>, EnsureNoFacebookFriends_Command, EnsureNoFacebookFriends_Event>();
        container.BindCommand<Signal<AddFriendEvent>, AddFriend_Command, AddFriendEvent>();
        container.BindCommand<Signal<RemoveFriendEvent>, RemoveFriend_Command, RemoveFriendEvent>();
        container.BindCommand<Signal<NudgeFriendEvent>, NudgeFriend_Command, NudgeFriendEvent>();
        container.BindCommand<Signal<FriendShareEvent>, FriendShare_Command, FriendShareEvent>();
        container.BindCommand<Signal<SearchPlayersByNameEvent>, SearchPlayersByName_Command, SearchPlayersByNameEvent>();
        container.BindCommand<Signal<GetMusicKitExtensionCodeAuthenticationEvent>, GetMusicKitExtensionCodeAuthentication_Command,
            GetMusicKitExtensionCodeAuthenticationEvent>();
    }
}
