/*
 * Defines the exchange that opens a session. SyncReq wraps a StartMorvicSessionRequest, which
 * describes the player, device and analytics, and adds the versions of the configs. SyncResp
 * returns the profile along with several live configs, which are nullable, so a reader must cope
 * with any of them being absent.
 */
namespace Kestrine.Model.Commands;

[Kind(2)]
public partial class StartMorvicSessionRequest : StartSessionRequest
{
    [F(1)] public PlayerSessionTO? session;
    [F(2)] public AnalyticsDeviceTO? analytics_device;
    [F(3)] public AnalyticsAttributionTO? analytics_attribution;
    [F(4)] public List<AnalyticsTestGroupTO> analytics_testing;
    [F(5)] public string cheatClientCountryCode;
    /// <summary>
    /// One of three country codes in this request, beside the cheat code and the current location;
    /// they are separate fields and can differ.
    /// </summary>
    [F(6)] public string updatedCountryCode;
    [F(7)] public PlayerNameTO? forceNameChange;
    [F(8)] public string currentPlayerLocationCountryCode;
}

[Record]
public partial class SyncReq : TesselItem
{
    [F(3)] public StartMorvicSessionRequest? startRequest;
    /// <summary>
    /// Each config has its own version string, so one config can change without touching the
    /// versions of the others.
    /// </summary>
    [F(4)] public string langConfigVersion;
    [F(5)] public string gameConfigVersion;
    [F(6)] public string songConfigVersion;
    [F(7)] public string callingCardConfigVersion;
    [F(8)] public string liveOpsProfileIconConfigVersion;
    [F(9)] public string liveOpsTrackSkinConfigVersion;
    [F(10)] public string liveOpsEmojiConfigVersion;
}

/// <summary>The server's response at the start of a session.</summary>
[Record]
public partial class SyncResp : TesselItem
{
    [F(7)] public MyProfileTO? profile;
    /// <summary>
    /// Just a flag; the rewards themselves come in ClaimClaimableReward_MorvicRpcResp.
    /// </summary>
    [F(8)] public bool hasClaimableRewards;
    [F(9)] public int playerHubStatus;
    [F(10)] public NewsFeed? newsFeedConfig;
    [F(11)] public LiveOpsBundleConfig? liveOpsBundleConfig;
    [F(12)] public LiveOpsDeeplinkRewardConfig? liveOpsDeeplinkRewardConfig;
    [F(13)] public LiveOpsEventConfig? liveOpsEventConfig;
    [F(14)] public LiveOpsSeasonConfig? liveOpsSeasonConfig;
    [F(15)] public LiveOpsLoadingScreenConfig? liveOpsLoadingScreenConfig;
    /// <summary>Whether this is a developers' server, which allows cheats. Players' servers never set it.</summary>
    [F(16)] public bool allowsCheats;
}
