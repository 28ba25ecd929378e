/*
 * Shows full-screen ads for the game's own songs through the IAdSdk interface, with short waits in
 * place of a real library's start and loading. Each Format handles one ad unit: Load makes it
 * ready after a delay, and Show uses that up and calls TryShow, which puts a HouseAdCard on the
 * canvas. The formats share the one card field, so only one ad can be open at a time. The card
 * reports back through callbacks, which the format turns into events: a reward for a fully watched
 * ad comes before Hidden.
 */
using System.Collections;

namespace Kestrine.Game.Ads;

/// <summary>
/// Replaces the ad library in games that have a server, but no real ad library. Its ads are for the game's own songs, and earn nothing.
/// </summary>
public sealed class HouseAdSdk : IAdSdk
{
    /// <summary>Simulated durations in seconds.</summary>
    const float StartTime = 0.5f, LoadTime = 1, RewardedAdTime = 12, InterstitialTime = 6;
    const int UnknownUnit = 204, NothingToShow = 205;

    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly GameCanvas gameCanvas = null!;
    [Inject] readonly InteractionLocker interactionLocker = null!;
    [Inject] readonly IBackButton backButton = null!;

    readonly Format rewarded, interstitial;
    HouseAdCard? card;
    int songsShown;

    public HouseAdSdk()
    {
        // Account has its value by now, since property initialisers run before the constructor
        // body.
        rewarded = new(this, Account.RewardedAdUnitId, RewardedAdTime, isRewarded: true);
        interstitial = new(this, Account.InterstitialAdUnitId, InterstitialTime, isRewarded: false);
    }

    public event Action? Initialised;

    public bool IsHere => true;
    public bool IsInitialised { get; private set; }
    public bool IsInFront => card;
    public AdAccount Account { get; } = new("", "00000000000000a1", "00000000000000a2");
    public IAdFormat Rewarded => rewarded;
    public IAdFormat Interstitial => interstitial;
    public bool VerboseLogging { get; set; }

    // House ads are the same for every player, so these methods do nothing.
    public void SetKey(string key) { }
    public void SetHasUserConsent(bool hasConsent) { }
    public void SetIsAgeRestrictedUser(bool isRestricted) { }
    public void SetUserId(string userId) { }
    public void ShowMediationDebugger() { }

    public void Initialise() => After(StartTime, () =>
    {
        // Set before the event, so that listeners already read true.
        IsInitialised = true;
        Initialised?.Invoke();
    });

    void After(float seconds, Action action)
    {
        coroutineRunner.StartCoroutine(Wait());

        IEnumerator Wait()
        {
            yield return new WaitSeconds(seconds);
            action();
        }
    }

    /// <returns>False when there is nothing to show.</returns>
    bool TryShow(float seconds, Action onClicked, Action onWatched, Action onClosed)
    {
        var songs = Config.SongConfig.Songs;
        // The open card and the empty list are tested first, so no card is created in vain, and
        // the remainder below never divides by zero.
        if (card || songs.Length == 0 || vantorFactory.InstantiateFromPrefab<HouseAdCard>(
            Assets.Load<Template>("ads/house_ad")!.Original, gameCanvas.TutorialLayer.Object) is not { } made) return false;

        card = made;
        // The caller has locked all input, but the ad has to receive touches.
        interactionLocker.ForceUnlock();
        backButton.Disable();

        // Destroyed is also raised when a restart clears the canvas.
        made.Object.Destroyed += _ =>
        {
            // Cleared before onClosed runs, so a listener to Hidden can show the next ad at once.
            card = null;
            backButton.Enable();
            interactionLocker.ResumeLock();
            onClosed();
        };

        // The counter runs on across both formats: with three songs, successive ads show songs 0,
        // 1, 2, 0.
        made.Setup(songs[songsShown++ % songs.Length], seconds, onClicked, onWatched);
        return true;
    }

    sealed class Format(HouseAdSdk sdk, string unit, float seconds, bool isRewarded) : IAdFormat
    {
        bool isReady;

        public event Action<string>? Loaded;
        public event Action<string, int>? LoadFailed;
        public event Action<string>? Displayed;
        public event Action<string, int>? DisplayFailed;
        public event Action<string>? Clicked;
        public event Action<string>? Hidden;
        public event Action<string, AdImpression>? RevenuePaid;
        public event Action<string, AdReward>? ReceivedReward;

        public bool IsReady(string adUnitId) => isReady && adUnitId == unit;

        public void Load(string adUnitId) => sdk.After(LoadTime, () =>
        {
            // A request for another unit reports a failure but leaves an ad that is already loaded
            // ready.
            isReady |= adUnitId == unit;
            if (adUnitId == unit) Loaded?.Invoke(unit);
            else LoadFailed?.Invoke(adUnitId, UnknownUnit);
        });

        public void Show(string adUnitId, string placement)
        {
            // Readiness is used up even if nothing can be shown, so another Load is needed before
            // IsReady is true again.
            isReady = false;
            if (!sdk.TryShow(seconds, () => Clicked?.Invoke(unit), OnWatched, () => Hidden?.Invoke(unit)))
            {
                DisplayFailed?.Invoke(adUnitId, NothingToShow);
                return;
            }
            Displayed?.Invoke(unit);
            RevenuePaid?.Invoke(unit, new(0, "house", unit, isRewarded ? "REWARDED" : "INTER"));
        }

        void OnWatched()
        {
            // The label isn't empty and the amount is above zero, so AdReward.IsValid holds. A
            // watched interstitial raises nothing here.
            if (isRewarded) ReceivedReward?.Invoke(unit, new("reward", 1));
        }
    }
}
