using Kestrine.Game.Ads;
using Kestrine.Game.Alone;
using Kestrine.Screens.Shell;
using Kestrine.Tests;

namespace Kestrine.Screens.Tests;

/// <summary>
/// Replaces the advertisers' library in all games that are started until this object is disposed. Ads are loaded at once, but they appear,
/// give their rewards and close only when the test says so.
/// </summary>
sealed class AdsDouble : LocalServices, IAdSdk, IDisposable
{
    readonly IDisposable configuration = MoneyConfiguration.Apply();

    public AdsDouble() => GameStart.Services = this;

    public void Dispose()
    {
        GameStart.Services = new LocalServices();
        configuration.Dispose();
    }

    public override void BindApp(DiVantorContainer app) => app.Bind<IAdSdk>().FromInstance(this);

    public event Action? Initialised;

    public bool IsHere => true;
    public bool IsInitialised { get; private set; }
    /// <summary>Whether the advertisers' library reports that it has started.</summary>
    public bool Answers { get; set; } = true;
    public bool IsInFront { get; set; }
    public string Told { get; private set; } = "";
    public AdAccount Account { get; } = new("key", "rewarded", "interstitial");
    public Format Rewarded { get; } = new();
    public Format Interstitial { get; } = new();
    public bool VerboseLogging { get; set; }
    IAdFormat IAdSdk.Rewarded => Rewarded;
    IAdFormat IAdSdk.Interstitial => Interstitial;

    public void SetKey(string key) => Told += key + " ";
    public void SetHasUserConsent(bool hasConsent) => Told += $"consent:{hasConsent} ";
    public void SetIsAgeRestrictedUser(bool isRestricted) => Told += $"child:{isRestricted} ";
    public void SetUserId(string userId) { }
    public void ShowMediationDebugger() { }

    public void Initialise()
    {
        Told += "start ";
        if (Answers) Start();
    }

    public void Start()
    {
        IsInitialised = true;
        Initialised?.Invoke();
    }

    public sealed class Format : IAdFormat
    {
        bool isReady;

        /// <summary>The placement of the ad that was requested and hasn't been closed yet. Null if there is none.</summary>
        public string? Shown { get; private set; }
        public int Loads { get; private set; }
        public bool Fails { get; set; }
        /// <summary>Whether requests to load an ad are never answered.</summary>
        public bool IsSilent { get; set; }

        public event Action<string>? Loaded;
        public event Action<string, int>? LoadFailed;
        public event Action<string>? Displayed;
        public event Action<string, int>? DisplayFailed;
        public event Action<string>? Clicked;
        public event Action<string>? Hidden;
        public event Action<string, AdImpression>? RevenuePaid { add { } remove { } }
        public event Action<string, AdReward>? ReceivedReward;

        public bool IsReady(string adUnitId) => isReady;

        public void Load(string adUnitId)
        {
            Loads++;
            if (IsSilent) return;
            isReady = !Fails;
            if (Fails) LoadFailed?.Invoke(adUnitId, 1);
            else Loaded?.Invoke(adUnitId);
        }

        public void Show(string adUnitId, string placement) => (Shown, isReady) = (placement, false);

        public void Appear() => Displayed?.Invoke("ad");
        public void FailToAppear() => DisplayFailed?.Invoke("ad", 1);
        public void Click() => Clicked?.Invoke("ad");
        public void Pay() => ReceivedReward?.Invoke("ad", new("reward", 1));
        public void Close()
        {
            Shown = null;
            Hidden?.Invoke("ad");
        }
    }
}
