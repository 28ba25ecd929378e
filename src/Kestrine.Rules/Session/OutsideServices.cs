/*
 * Pairs each outside service with a local class that answers at once, without a server. Some
 * answers are return values, others go to callbacks. The stubs invoke these callbacks before they
 * return, so a caller's continuation runs inside its own call.
 */
namespace Kestrine.Rules.Session;

// What only a server can know or do. Each interface stands with what the device answers in its place, so that every command runs there too.

public interface IClaimableRewardsProvider
{
    void GetClaimableRewards(Action<ClaimableReward[]>? callback);
}

public sealed class StubClaimableRewardsProvider : IClaimableRewardsProvider
{
    /// <summary>
    /// Without a callback nothing happens; otherwise it gets an empty array, not null.
    /// </summary>
    public void GetClaimableRewards(Action<ClaimableReward[]>? callback) => callback?.Invoke([]);
}

public interface IEnvironmentProvider
{
    string EnvironmentName { get; }
}

public sealed class ClientEnvironmentProvider(string environmentName) : IEnvironmentProvider
{
    /// <summary>
    /// The check runs in the constructor, so an existing provider has a name that is neither null
    /// nor empty.
    /// </summary>
    public string EnvironmentName { get; } = string.IsNullOrEmpty(environmentName)
        ? throw new ArgumentException("ClientEnvironmentProvider environment param is not set.", nameof(environmentName)) : environmentName;
}

public interface IFacebookIdProvider
{
    void GetFacebookAppScopedId(string fbAuthToken, FacebookAccessTokenType tokenType, Action<string> callback);
}

public sealed class StubFacebookIdProvider : IFacebookIdProvider
{
    /// <summary>
    /// Ignores the token and its type, so different accounts get the same id here.
    /// </summary>
    public void GetFacebookAppScopedId(string fbAuthToken, FacebookAccessTokenType tokenType, Action<string> callback) =>
        callback("mockedFacebookAppScopedId");
}

public interface IGeoIpCountryCodeProvider
{
    /// <summary>
    /// Both codes may be null by contract, although the stub returns strings, so callers must
    /// handle null.
    /// </summary>
    string? CountryCode();
    string? CountryCodeForLocalisedCampaign();
}

public sealed class StubGeoIpCountryCodeProvider : IGeoIpCountryCodeProvider
{
    public string CountryCode() => "offline";
    public string CountryCodeForLocalisedCampaign() => "";
}

public interface IGetPlayerProfileProvider
{
    void GetProfile(string clide, Action<MyProfileTO> callback, Action<Exception> onError);
    void GetLeaderboardPosition(string clide, string leaderboardName, Action<PlayerLeaderboardInfoTO> callback, Action<Exception> onError);
}

/// <summary>Knows only its own player.</summary>
public sealed class StubGetPlayerProfileProvider(MyProfileTO profileTO) : IGetPlayerProfileProvider
{
    /// <summary>
    /// Read on each call, so it can be switched between calls. While it is true, both methods
    /// report an exception through onError instead of throwing it.
    /// </summary>
    public bool SimulateFailure { get; set; }

    /// <summary>
    /// Ignores clide: a request for another player also gets this profile, and as the same object,
    /// so changes made by the callback reach it.
    /// </summary>
    public void GetProfile(string clide, Action<MyProfileTO> callback, Action<Exception> onError)
    {
        if (SimulateFailure)
            onError(new("StubProfileDataProvider.GetProfile.SimulateFailure"));
        else
            callback(profileTO);
    }

    /// <summary>
    /// Gives position 1234 for whichever player and leaderboard, in a new record that isn't
    /// attached to the profile here.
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

public interface INameChangeValidator
{
    bool IsNameAllowed(string newName);
}

public sealed class StubNameChangeValidator : INameChangeValidator
{
    public bool IsNameAllowed(string newName) => true;
}

public interface IPlayerHubStatus
{
    bool IsValid();
}

public sealed class StubPlayerHubStatus : IPlayerHubStatus
{
    public bool IsValid() => true;
}
