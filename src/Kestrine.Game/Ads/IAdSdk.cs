namespace Kestrine.Game.Ads;

/// <summary>
/// The library that fetches ads and shows them above the game. It lives as long as the process does, is called on the main thread, and
/// answers there.
/// </summary>
public interface IAdSdk
{
    /// <summary>False where there is no such library: then nobody is asked their age, and nothing waits for an ad.</summary>
    bool IsHere { get; }
    /// <summary>Whether the library has started. It may report that only once, and later sessions have to know it, too.</summary>
    bool IsInitialised { get; }
    event Action? Initialised;
    /// <summary>Whether an ad covers the game. The game doesn't go into the background for that.</summary>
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

/// <summary>One kind of ad, with its own stock.</summary>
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

/// <summary>The ids by which the ad library knows this game.</summary>
/// <param name="SdkKey">86 letters, digits and underscores.</param>
/// <param name="RewardedAdUnitId">16 hexadecimal digits, as the other.</param>
public sealed record AdAccount(string SdkKey, string RewardedAdUnitId, string InterstitialAdUnitId);

public readonly record struct AdReward(string Label, int Amount)
{
    public bool IsValid => !string.IsNullOrEmpty(Label) && Amount > 0;
}
