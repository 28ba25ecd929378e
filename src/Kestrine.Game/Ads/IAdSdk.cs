namespace Kestrine.Game.Ads;

/// <summary>
/// The library that loads ads and shows them above the game. It exists as long as the process, is called on the main thread, and raises its
/// events on that thread.
/// </summary>
public interface IAdSdk
{
    /// <summary>Whether there is an ad library. If not, players aren't asked for their age, and the game never waits for an ad.</summary>
    bool IsHere { get; }
    /// <summary>Whether the ad library has started. Later sessions read this, since the library may report its start only once.</summary>
    bool IsInitialised { get; }
    event Action? Initialised;
    /// <summary>Whether an ad covers the game. An ad doesn't put the game into the background.</summary>
    bool IsInFront { get; }

    AdAccount Account { get; }
    IAdFormat Rewarded { get; }
    IAdFormat Interstitial { get; }
    bool VerboseLogging { get; set; }

    void SetKey(string key);
    void SetHasUserConsent(bool hasConsent);
    void Initialise();
    void SetIsAgeRestrictedUser(bool isRestricted);
    void SetUserId(string userId);
    void ShowMediationDebugger();
}

/// <summary>Loads and shows ads of one type.</summary>
public interface IAdFormat
{
    event Action<string>? Loaded;
    event Action<string, int>? LoadFailed;
    event Action<string>? Displayed;
    event Action<string, int>? DisplayFailed;
    event Action<string>? Clicked;
    event Action<string>? Hidden;
    event Action<string, AdImpression>? RevenuePaid;
    /// <summary>Raised only by rewarded ads, before they are closed.</summary>
    event Action<string, AdReward>? ReceivedReward;

    void Load(string adUnitId);
    bool IsReady(string adUnitId);
    /// <param name="placement">The place in the game that shows the ad, for the library's statistics.</param>
    void Show(string adUnitId, string placement);
}

/// <summary>The ids that identify this game for the ad library.</summary>
/// <param name="SdkKey">86 letters, digits and underscores.</param>
/// <param name="RewardedAdUnitId">16 hexadecimal digits, like InterstitialAdUnitId.</param>
public sealed record AdAccount(string SdkKey, string RewardedAdUnitId, string InterstitialAdUnitId);

public readonly record struct AdReward(string Label, int Amount)
{
    public bool IsValid => !string.IsNullOrEmpty(Label) && Amount > 0;
}
