namespace Kestrine.Rules.Outside;

// The services for which this game needs a server. Without a server, the device answers: see Kestrine.Game.Alone.

/// <summary>Runs commands on the profile that the server keeps. All callbacks come on the main thread.</summary>
public interface IWriteAccessGameService
{
    /// <summary>Starts a session. The callback gets the profile later, or is never called.</summary>
    void StartSession(StartSessionRequest request, Action<MyProfileTO?> callback);
    void Queue(ExecuteMorvicAuditReq audit);
    /// <summary>Calls back exactly once, with null if the answer was lost. Until then, no other command can run.</summary>
    void Execute(ExecuteMorvicRpcReq request, Action<ExecuteMorvicRpcResp?> callback);
}

/// <summary>Sends requests that don't run commands on the player's profile.</summary>
public interface IReadOnlyGameService
{
    /// <summary>Whether answers are made up, because there is no server.</summary>
    bool MakesUpAnswers => false;

    /// <summary>Sends a request. The callback is called in a later frame, or never.</summary>
    void Execute<TResp>(RpcType type, TesselItem request, Action<TResp> callback) where TResp : TesselItem;
}

/// <summary>The rooms in which players meet. Each request calls either its callback or its error callback, exactly once.</summary>
public interface IShowdownMultiplayerProvider
{
    void JoinShowdown(LeaderboardGameRoomSetup roomSetup, ShowdownPlayerEntry playerEntry, Action<ShowdownTO> callback,
        Action<Exception> errorCallback);
    void GetShowdownTO(string id, Action<ShowdownTO?> callback, Action<Exception> errorCallback);
    void SetStatus(string leaderboardId, ShowdownPlayerStatus status);
}

public interface IGetPlayerProfileProvider
{
    void GetProfile(string clide, Action<MyProfileTO> callback, Action<Exception> onError);
    void GetLeaderboardPosition(string clide, string leaderboardName, Action<PlayerLeaderboardInfoTO> callback, Action<Exception> onError);
}

public interface IClaimableRewardsProvider
{
    void GetClaimableRewards(Action<ClaimableReward[]>? callback);
}

public interface INameChangeValidator
{
    bool IsNameAllowed(string newName);
}

public interface IFacebookIdProvider
{
    void GetFacebookAppScopedId(string fbAuthToken, FacebookAccessTokenType tokenType, Action<string> callback);
}

public interface IGeoIpCountryCodeProvider
{
    string? CountryCode();
    string? CountryCodeForLocalisedCampaign();
}

public interface IEnvironmentProvider
{
    string EnvironmentName { get; }
}

public interface IPlayerHubStatus
{
    bool IsValid();
}
