using Kestrine.Online.SignIn;

namespace Kestrine.Game.Social;

/// <summary>Loads the account service's window in advance, once in each session.</summary>
public sealed class HYIDPreloader
{
    [Inject(Optional = true)] readonly QuillSocialHYID? hyid = null;

    bool hasPreloaded;

    public void PreloadNow()
    {
        if (hyid is null || hasPreloaded) return;
        hasPreloaded = true;
        hyid.PreLoad();
    }
}

/// <summary>Updates the account service's window when the player's friends in the game change.</summary>
public sealed class HYIDFriendRefresher
{
    public HYIDFriendRefresher(
        [Inject(Optional = true)] QuillSocialHYID? hyid, ICoroutineRunner coroutineRunner, Signal<SocialConnectionListChanged> listChanged)
    {
        if (hyid is not null) listChanged.Add(_ => coroutineRunner.StartCoroutine(hyid.RefreshIngameFriends()));
    }
}

/// <summary>
/// Checks a requirement about the account service: whether it is enabled, whether the player is signed in, and how long ago they were asked
/// to sign in.
/// </summary>
sealed class RequireHyidLoginHandle(
    [Inject(Optional = true)] QuillSocialHYID? hyid, FeatureFlags featureFlags, UserRoosters roosters, KestrineTime time)
    : PredicateHandle<RequireHyidLogin>
{
    protected override bool IsMet(RequireHyidLogin item)
    {
        var isLoggedIn = hyid is { LocalUser: not null };
        return (hyid is not null && featureFlags.HYIDEnabled) == item.requireFeatureEnabled
            && !(item.requiresNotLoggedIn && isLoggedIn) && (isLoggedIn || !item.requiresLoggedIn)
            && (item.minTimeSinceLastLoginPrompt <= TimeSpan.Zero
                || time.Timestamp - roosters.GetSeenDate(DatedRoosterType.HyidLoginPrompt) >= item.minTimeSinceLastLoginPrompt);
    }
}

/// <summary>A friend's data for the account service's window.</summary>
public sealed record KestrineIngameFriends(string clide, string? username) : QLIngameFriend;

/// <summary>
/// Passes the player's name and friends to the account service, and updates the game when the player's friends there change.
/// </summary>
public sealed class HYIDFriendExporter(
    GameConfig gameConfig, SocialPlayers players, UserBasicInfo basicInfo, Signal<ContinueWithSession_Event> sessionStarted,
    Signal<LoadAllSocialFriendsEvent> loadAllFriends, Signal<SocialConnectionListChanged> friendListChanged,
    Signal<RequestSocialPlayerLoadEvent> loadSocialPlayer)
{
    [Inject]
    void Init([Inject(Optional = true)] QuillSocialHYID? hyid)
    {
        if (hyid is not null) sessionStarted.Add(_ => BindExportFriends(hyid));
    }

    void BindExportFriends(QuillSocialHYID hyid)
    {
        hyid.FriendClideGetterBatchSize = gameConfig.Config.hyidFriendBatchSize;
        hyid.PlayerNameProvider = () => basicInfo.Name;
        hyid.LoadIngameFriends = LoadIngameFriends;
        hyid.OnFriendsChanged = OnFriendsChanged;
    }

    void LoadIngameFriends(Action<QLIngameFriend[]> loaded) =>
        loadAllFriends.Dispatch(new(OnlyIfRequired: true, JustRetrieveClides: false, () =>
        {
            List<SocialPlayer> connected = [];
            players.GetAllAnyConnectionPlayers(connected);
            loaded([.. connected.Select(static player => new KestrineIngameFriends(player.Clide, player.Name))]);
        }));

    void OnFriendsChanged(List<QuillSocialUser> added, List<QuillSocialUser> removed)
    {
        foreach (var friend in added)
        {
            if (friend.clide is not { Length: > 0 } clide) continue;
            var player = players.GetOrCreatePlayer(clide);
            player.AreHarrowbyFriends = true;
            player.ConnectionType = SocialPlayerConnection.Linked;
            player.DispatchChanged();
            if (!player.HasLoaded) loadSocialPlayer.Dispatch(new(player));
        }

        foreach (var friend in removed)
        {
            if (friend.clide is not { Length: > 0 } clide || players.GetPlayer(clide) is not { } player) continue;
            player.AreHarrowbyFriends = false;
            if (!player.AreInAnyWayConnected) player.ConnectionType = SocialPlayerConnection.NoConnection;
            player.DispatchChanged();
        }

        friendListChanged.Dispatch(default);
    }
}
