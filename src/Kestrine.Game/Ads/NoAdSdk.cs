namespace Kestrine.Game.Ads;

/// <summary>The ad library of machines without ads: it never starts, and never loads an ad.</summary>
sealed class NoAdSdk : IAdSdk, IAdFormat
{
    public bool IsHere => false;
    public bool IsInitialised => false;
    public bool IsInFront => false;
    public AdAccount Account { get; } = new("", "", "");
    public IAdFormat Rewarded => this;
    public IAdFormat Interstitial => this;
    public bool VerboseLogging { get; set; }

    public event Action? Initialised { add { } remove { } }
    public event Action<string>? Loaded { add { } remove { } }
    public event Action<string, int>? LoadFailed { add { } remove { } }
    public event Action<string>? Displayed { add { } remove { } }
    public event Action<string, int>? DisplayFailed { add { } remove { } }
    public event Action<string>? Clicked { add { } remove { } }
    public event Action<string>? Hidden { add { } remove { } }
    public event Action<string, AdImpression>? RevenuePaid { add { } remove { } }
    public event Action<string, AdReward>? ReceivedReward { add { } remove { } }

    public void SetKey(string key) { }
    public void SetHasUserConsent(bool hasConsent) { }
    public void Initialise() { }
    public void SetIsAgeRestrictedUser(bool isRestricted) { }
    public void SetUserId(string userId) { }
    public void ShowMediationDebugger() { }

    public void Load(string adUnitId) { }
    public bool IsReady(string adUnitId) => false;
    public void Show(string adUnitId, string placement) { }
}
