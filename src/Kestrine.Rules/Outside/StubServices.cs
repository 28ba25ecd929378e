/*
 * Answers the service interfaces with fixed or locally built data. Callbacks run synchronously,
 * before the requesting method returns, so callers must be ready for them inside their own call;
 * only a hook set on the showdown provider can change that. Some classes hold settable state, such
 * as queued gifts, a failure switch or country codes, which is read at each request and so affects
 * the answers that follow.
 */
namespace Kestrine.Rules.Outside;

// Services that answer on the device in place of a server, so that every command can run without one.

public sealed class StubClaimableRewardsProvider : IClaimableRewardsProvider
{
    public void GetClaimableRewards(Action<ClaimableReward[]>? callback) => callback?.Invoke([]);
}

/// <summary>Provides gifts for tests and developers: the queued ones, or otherwise gems and a song that the player doesn't own.</summary>
public sealed class FakeClaimableRewardsProvider(GameConfig gameConfig, UserBeatmaps beatmaps, CampaignSongsSystem campaignSongs)
    : IClaimableRewardsProvider
{
    /// <summary>The gifts for the next request only.</summary>
    public ClaimableReward[]? QueuedResult { get; set; }

    public void GetClaimableRewards(Action<ClaimableReward[]>? callback)
    {
        // Leaves before QueuedResult is read, so a request without a callback doesn't use up the
        // queued gifts.
        if (callback == null) return;
        // Only null leads to Generate. An empty queued array is passed on as it is, which lets a
        // test ask for no gifts.
        var result = QueuedResult ?? [Generate()];
        // Cleared before the callback runs, so gifts that the callback itself queues are kept for
        // the next request.
        QueuedResult = null;
        callback(result);
    }

    ClaimableReward Generate()
    {
        var root = gameConfig.Root;
        List<BaseRewardTemplate> rewards =
            [new CurrencyRewardTemplate(root) { Currency = gameConfig.CommonCurrencies.HardCurrency, Amount = 100 }];
        // Takes the first unowned song in campaign order, so repeated requests offer the same song
        // until it is owned. If every song is owned, the gift holds just the 100 gems.
        if (campaignSongs.AllBeatmapsInUserCampaign.FirstOrDefault(beatmap => !beatmaps.IsOwned(beatmap)) is { } missing)
            rewards.Add(new BeatmapRewardTemplate(root) { Beatmap = missing });
        // The id is the same for each generated gift, so it can't be used to tell two of them
        // apart.
        return new(root) { id = "stubbedClaimableReward_id", message = "Hello from fake gifting test", rewards = [.. rewards] };
    }
}

public sealed class ClientEnvironmentProvider(string environmentName) : IEnvironmentProvider
{
    /// <summary>
    /// Checked once, at construction, so an existing object never has a null or empty name.
    /// </summary>
    public string EnvironmentName { get; } = string.IsNullOrEmpty(environmentName)
        ? throw new ArgumentException("ClientEnvironmentProvider environment param is not set.", nameof(environmentName)) : environmentName;
}

public sealed class StubFacebookIdProvider : IFacebookIdProvider
{
    public void GetFacebookAppScopedId(string fbAuthToken, FacebookAccessTokenType tokenType, Action<string> callback) =>
        callback("mockedFacebookAppScopedId");
}

public sealed class StubGeoIpCountryCodeProvider : IGeoIpCountryCodeProvider
{
    public string debugCountryCode = "offline";
    public string debugCountryCodeForLocalisedCampaign = "";

    public string CountryCode() => debugCountryCode;
    public string CountryCodeForLocalisedCampaign() => debugCountryCodeForLocalisedCampaign;
}

/// <summary>Provides only the profile of its own player.</summary>
public sealed class StubGetPlayerProfileProvider(MyProfileTO profileTO) : IGetPlayerProfileProvider
{
    /// <summary>
    /// Applies to both requests below: while it is true, they call onError and never callback.
    /// </summary>
    public bool SimulateFailure { get; set; }

    /// <summary>
    /// Ignores clide and passes the very profile object given to the constructor, not a copy, so
    /// whatever the receiver changes is changed for the player too.
    /// </summary>
    public void GetProfile(string clide, Action<MyProfileTO> callback, Action<Exception> onError)
    {
        if (SimulateFailure)
            onError(new("StubProfileDataProvider.GetProfile.SimulateFailure"));
        else
            callback(profileTO);
    }

    /// <summary>
    /// The position is 1234 for any clide and leaderboard name; no other field is set here.
    /// </summary>
    public void GetLeaderboardPosition(
        string clide, string leaderboardName, Action<PlayerLeaderboardInfoTO> callback, Action<Exception> onError)
    {
        if (SimulateFailure)
            onError(new("StubProfileDataProvider.GetLeaderboardPosition.SimulateFailure"));
        else
            callback(new(profileTO.Root) { position = 1234 });
    }
}

public sealed class StubNameChangeValidator : INameChangeValidator
{
    public bool IsNameAllowed(string newName) => true;
}

public sealed class StubPlayerHubStatus : IPlayerHubStatus
{
    public bool IsValid() => true;
}

/// <summary>Gives everybody a room of their own.</summary>
public sealed class StubShowdownMultiplayerProvider(IMorvicTime morvicTime) : IShowdownMultiplayerProvider
{
    /// <summary>If set, <see cref="GetShowdownTO"/> passes its callback to this action instead of answering with null.</summary>
    public Action<Action<ShowdownTO?>>? ExternalHook { get; set; }
    /// <summary>
    /// Holds just the latest room, as each join overwrites it. Null until the first join.
    /// </summary>
    public ShowdownTO? Debug_LastGeneratedShowdownTO { get; private set; }

    /// <summary>
    /// The room is stored before the callback runs, so the callback can already read it from the
    /// property. Its id depends on the shard alone: two joins with shard "a" both give "mocked_a".
    /// The songs, the open duration and the player limit of the setup are not used.
    /// </summary>
    public void JoinShowdown(LeaderboardGameRoomSetup roomSetup, ShowdownPlayerEntry playerEntry, Action<ShowdownTO> callback,
        Action<Exception> errorCallback) =>
        callback(Debug_LastGeneratedShowdownTO = new(playerEntry.Root)
        {
            id = "mocked_" + roomSetup.Shard, bucket = roomSetup.BucketInfo, endTime = morvicTime.Now() + roomSetup.RoomDuration,
            players = [playerEntry],
        });

    /// <summary>
    /// Doesn't look up the id, so even a room just made by JoinShowdown is answered with null. A
    /// hook takes over the duty to call back exactly once.
    /// </summary>
    public void GetShowdownTO(string id, Action<ShowdownTO?> callback, Action<Exception> errorCallback) =>
        (ExternalHook ?? (static answer => answer(null)))(callback);

    public void SetStatus(string leaderboardId, ShowdownPlayerStatus status) { }
}
