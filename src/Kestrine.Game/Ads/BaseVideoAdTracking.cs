/*
 * Loads and shows ads of one format and passes the outcome to callbacks. Setup connects the ad
 * library's events and has to run before anything else. LoadAdIfNecessary starts a load, and its
 * events or a timeout lead to the next attempt. ShowAd registers the callbacks and shows the ad;
 * later events report success or failure through Answer, which waits for the resume event if the
 * game is paused. The subclasses choose the format, the unit and what closing the ad means.
 */
using System.Collections;
using System.Text;

namespace Kestrine.Game.Ads;

/// <summary>
/// Keeps one ad of a type ready, and shows it. Its result is reported once, and only while the game isn't in the background.
/// </summary>
public abstract class BaseVideoAdTracking
{
    protected const string Channel = "VideoAds";
    /// <summary>In seconds. A load that takes longer than LongestLoad is treated as failed, and retried.</summary>
    const float RetryDelay = 3, LongestLoad = 60;

    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly DeviceSettings deviceSettings = null!;
    [Inject] readonly Signal<PauseResumeOrRestartEvent> pauseResumeOrRestartEvent = null!;
    [Inject] readonly QuillAudio quillAudio = null!;
    [Inject] readonly Signal<VideoAdShownEvent> videoAdShownEvent = null!;
    [Inject] readonly Signal<VideoAdPaidRevenueEvent> videoAdPaidRevenueEvent = null!;
    [Inject] readonly Signal<VideoAdDepletedEvent> videoAdDepletedEvent = null!;
    [Inject] protected readonly IAdSdk sdk = null!;

    /// <summary>
    /// Callbacks of the current ad. Success and failure are emptied together when either is
    /// reported; click callbacks stay, since an ad can be clicked before its result.
    /// </summary>
    readonly List<Action> onAdSuccessActions = [], onAdFailActions = [], onAdClickedActions = [];
    iVideoAdController videoAdController = null!;
    /// <summary>
    /// Number of the latest load, by which a waiting timeout recognises whether it still belongs to
    /// the running one.
    /// </summary>
    int loads;
    /// <summary>
    /// The two OnResume flags remember a result that arrived during a pause, until the resume event
    /// reports it.
    /// </summary>
    bool allowAdLoad, isLoadingAd, invokeAdSuccessActionsOnResume, invokeAdFailActionsOnResume, isApplicationPaused;

    public abstract VideoAdType VideoAdTypeForTracking { get; }
    /// <summary>The ad type's name in the log.</summary>
    public abstract string AdType { get; }
    protected abstract IAdFormat Format { get; }
    protected abstract string UnitOfAccount { get; }
    /// <summary>Whether closing the ad counts as a failure. For a rewarded ad it does, unless the reward was received before.</summary>
    protected virtual bool AdDismissedCountsAsFail => true;

    /// <summary>
    /// The developer setting replaces the unit for loading, readiness and showing alike, so that
    /// failures can be provoked.
    /// </summary>
    public string AdUnitId => deviceSettings.Developer.DebugSettings_ReturnInvalidAdUnitId.Value ? "TEST_INVALID_ID" : UnitOfAccount;
    public bool IsAdReady => videoAdController.IsInitialised && Format.IsReady(AdUnitId);
    public bool IsLoadingAd => isLoadingAd;
    /// <summary>
    /// Loading needs an initialised controller, permission, no running load and no ad that is
    /// already waiting.
    /// </summary>
    public bool NeedsVideoAdLoad => videoAdController.IsInitialised && !isLoadingAd && !IsAdReady && allowAdLoad;
    /// <summary>Whether the ad that was requested last has appeared.</summary>
    public bool HasAppeared { get; private set; }
    /// <summary>Whether the player sees the game, and no ad.</summary>
    public bool IsGameInFront => !isApplicationPaused && !sdk.IsInFront;

    /// <summary>
    /// Call it once before other use: readiness checks read the controller, and a second call would
    /// subscribe the handlers twice, so each event would be handled twice.
    /// </summary>
    public void Setup(iVideoAdController controller)
    {
        videoAdController = controller;
        pauseResumeOrRestartEvent.Add(OnPauseResumeOrRestartEvent);
        Format.Loaded += OnAdLoadedEvent;
        Format.LoadFailed += OnAdLoadFailedEvent;
        Format.DisplayFailed += OnAdFailedToDisplayEvent;
        Format.Displayed += OnAdDisplayedEvent;
        Format.Clicked += OnAdClickedEvent;
        Format.Hidden += OnAdDismissedEvent;
        Format.ReceivedReward += OnAdReceivedRewardEvent;
        Format.RevenuePaid += OnAdRevenuePaidEvent;
    }

    /// <summary>
    /// Removes exactly the handlers that Setup added. A handler added there must be removed here
    /// too, or the format would keep calling this object.
    /// </summary>
    public void Dispose()
    {
        pauseResumeOrRestartEvent.Remove(OnPauseResumeOrRestartEvent);
        Format.Loaded -= OnAdLoadedEvent;
        Format.LoadFailed -= OnAdLoadFailedEvent;
        Format.DisplayFailed -= OnAdFailedToDisplayEvent;
        Format.Displayed -= OnAdDisplayedEvent;
        Format.Clicked -= OnAdClickedEvent;
        Format.Hidden -= OnAdDismissedEvent;
        Format.ReceivedReward -= OnAdReceivedRewardEvent;
        Format.RevenuePaid -= OnAdRevenuePaidEvent;
    }

    /// <summary>Allows or forbids loading ads. A load that is already running continues.</summary>
    public void SetAllowVideoAdLoad(bool allow) => allowAdLoad = allow;

    /// <summary>
    /// Drops the callbacks without calling them, so the old requester gets no result.
    /// </summary>
    public void ResetForRestart()
    {
        CleanAdClickActions();
        CleanAdActions();
    }

    // Loading

    public void LoadAdIfNecessary()
    {
        if (!NeedsVideoAdLoad) return;
        Logger.LogCh(Channel, AdType, " Load for unit: " + AdUnitId);
        // Set before Load, because the library may answer during the call; setting it afterwards
        // would overwrite that answer and block further loads.
        isLoadingAd = true;
        loads++;
        Format.Load(AdUnitId);
        // If Load was already answered, no timeout is needed.
        if (isLoadingAd) coroutineRunner.StartCoroutine(LoadAgainAfterSilence(loads));
    }

    /// <summary>
    /// Treats a load without an answer as failed. If load 3 fails after 5 seconds and load 4 starts
    /// at 8, the timeout of load 3 wakes at 60, sees that loads is 4 and leaves load 4 alone.
    /// </summary>
    IEnumerator LoadAgainAfterSilence(int load)
    {
        yield return new WaitSeconds(LongestLoad);
        if (!isLoadingAd || load != loads) yield break;
        Logger.WarnCh(Channel, AdType, " Load isn't answered");
        // Must be cleared first, since LoadAdIfNecessary does nothing while a load counts as
        // running.
        isLoadingAd = false;
        LoadAdIfNecessary();
    }

    void OnAdLoadedEvent(string unit)
    {
        Logger.LogCh(Channel, AdType, " loaded: ", unit);
        isLoadingAd = false;
    }

    void OnAdLoadFailedEvent(string unit, int errorCode)
    {
        Logger.LogCh(Channel, AdType, " not loaded for unit:", unit, " withErrorCode:", errorCode);
        isLoadingAd = false;
        // Waits before the retry, so that a failure that comes at once doesn't lead to a tight
        // loop of loads.
        coroutineRunner.StartCoroutine(DelayLoadAdAfterFail(RetryDelay));
    }

    IEnumerator DelayLoadAdAfterFail(float seconds)
    {
        yield return new WaitSeconds(seconds);
        // The conditions are checked again after the wait: loading may be forbidden by now, or
        // another load may have begun.
        LoadAdIfNecessary();
    }

    // Showing

    /// <summary>Shows an ad. The callbacks of an earlier ad are dropped.</summary>
    public void ShowAd(Action? onSuccess, Action? onFail, Action? onClicked, string placementId)
    {
        // Callbacks and deferred results of the earlier ad must go before the new callbacks are
        // added, or a resume could report the old result to the new requester.
        ResetForRestart();
        HasAppeared = false;
        invokeAdSuccessActionsOnResume = false;
        invokeAdFailActionsOnResume = false;
        AddAdSuccessAction(onSuccess);
        AddAdFailAction(onFail);
        AddAdClickedAction(onClicked);
        if (!IsAdReady)
        {
            Logger.LogCh(Channel, AdType, " ShowAd but Ad not ready");
            // The requester still gets an answer. Nothing was shown, so the audio isn't muted and
            // no event is sent.
            InvokeAdFailActions();
            return;
        }
        MuteAudio();
        Format.Show(AdUnitId, placementId);
        videoAdShownEvent.Dispatch(default);
    }

    public void MuteAudio() => quillAudio.SetMuted(true);
    public void RestoreAudio() => quillAudio.SetMuted(false);

    // Callbacks for the ad that is being shown.

    public void AddAdSuccessAction(Action? action) => AddOnce(onAdSuccessActions, action);
    public void AddAdFailAction(Action? action) => AddOnce(onAdFailActions, action);
    public void AddAdClickedAction(Action? action) => AddOnce(onAdClickedActions, action);
    public void CleanAdClickActions() => onAdClickedActions.Clear();

    /// <summary>
    /// Delegates are equal if they have the same target and method, so adding the same method twice
    /// calls it once. Null is ignored.
    /// </summary>
    static void AddOnce(List<Action> actions, Action? action)
    {
        if (action != null && !actions.Contains(action)) actions.Add(action);
    }

    void OnAdDisplayedEvent(string unit)
    {
        Logger.LogCh(Channel, AdType, " displayed:", unit);
        // Set by the library's event and not by ShowAd, since a requested ad may still fail to
        // display.
        HasAppeared = true;
    }

    void OnAdFailedToDisplayEvent(string unit, int errorCode)
    {
        InvokeAdFailActions();
        Logger.LogCh(Channel, AdType, " failed to display for unit:", unit, " withErrorCode:", errorCode);
        SendVideoAdDepletedEvent();
    }

    void OnAdClickedEvent(string unit)
    {
        Logger.LogCh(Channel, AdType, " clicked:", unit);
        // Iterates over a copy, since a callback may add or clear click callbacks, and changing
        // the list during the loop would throw.
        foreach (var action in onAdClickedActions.ToArray()) action();
    }

    void OnAdDismissedEvent(string unit)
    {
        Logger.LogCh(Channel, AdType, " dismissed:", unit);
        // For a rewarded ad, the reward normally comes first and empties both lists, so this
        // failure reaches nobody. Without a reward the lists are still filled and the failure is
        // reported.
        if (AdDismissedCountsAsFail) InvokeAdFailActions();
        else InvokeAdSuccessActions();
        SendVideoAdDepletedEvent();
        RestoreAudio();
    }

    void OnAdReceivedRewardEvent(string unit, AdReward reward)
    {
        // The simulated failure leaves the callbacks in place, so closing the ad then reports it
        // as failed.
        if (deviceSettings.Developer.DebugSettings_ForceAdRewardFail.Value)
        {
            Logger.LogCh(Channel, "IGNORING BECAUSE CHEAT - Rewarded ad displayed and receive reward:", unit,
                " reward IsValid:", reward.IsValid);
            return;
        }
        Logger.LogCh(Channel, "Rewarded ad displayed and receive reward:", unit, " reward IsValid:", reward.IsValid);
        InvokeAdSuccessActions();
        RestoreAudio();
    }

    void OnAdRevenuePaidEvent(string unit, AdImpression impression) => videoAdPaidRevenueEvent.Dispatch(new(unit, impression));

    void SendVideoAdDepletedEvent() => videoAdDepletedEvent.Dispatch(new(this));

    // Results: each ad ends either with success or with failure, whichever is reported first

    void InvokeAdSuccessActions() =>
        Answer(onAdSuccessActions, ref invokeAdSuccessActionsOnResume, " InvokeAdSuccessActions being deferred because paused",
            " InvokeAdSuccessActions Invoking");

    void InvokeAdFailActions() =>
        Answer(onAdFailActions, ref invokeAdFailActionsOnResume, " InvokeAdFailActions being deferred because paused",
            " InvokeAdFailActions Invoking");

    /// <summary>
    /// Reports one result, or only sets its flag during a pause. The lists stay filled in that
    /// case, so that the resume handler can call this again.
    /// </summary>
    void Answer(List<Action> actions, ref bool deferred, string deferring, string invoking)
    {
        Logger.LogCh(Channel, AdType, isApplicationPaused ? deferring : invoking);
        // Also resets the flag when the result is delivered, so the next resume doesn't repeat it.
        deferred = isApplicationPaused;
        if (deferred) return;
        // The list is copied first, since a callback may request the next ad at once.
        var answered = actions.ToArray();
        // Empties both lists, so a later opposite result finds no callbacks. It has to happen
        // before the calls, or it would remove the callbacks of an ad that one of them requests.
        CleanAdActions();
        foreach (var action in answered) action();
    }

    void CleanAdActions()
    {
        onAdSuccessActions.Clear();
        onAdFailActions.Clear();
    }

    void OnPauseResumeOrRestartEvent(PauseResumeOrRestartEvent change)
    {
        Logger.LogCh(Channel, "VideoAds OnPauseResumeOrRestartEvent ", change.Action.ToString());
        // Must be updated before the deferred results are reported, or Answer would defer them
        // again.
        isApplicationPaused = change.Action == PauseResumeOrRestart.Paused;
        if (change.Action != PauseResumeOrRestart.Resumed) return;
        // Success goes first. If a reward and the closing both arrived during the pause, both
        // flags are set; success empties the lists, and the failure then calls nothing.
        if (invokeAdSuccessActionsOnResume) InvokeAdSuccessActions();
        if (invokeAdFailActionsOnResume) InvokeAdFailActions();
    }

    /// <summary>
    /// Appends to the given builder and returns it, so several ad types can write into one text.
    /// Without a builder it starts a new one.
    /// </summary>
    public StringBuilder DebugAdTracking(StringBuilder? text = null) => (text ?? new())
        .AppendLine($"AdTracking {AdType} State:")
        .AppendLine($"  isLoadingAd:{isLoadingAd}")
        .AppendLine($"  IsAdReady:{IsAdReady}")
        .AppendLine($"  DebugSettings_StopVideoAdsLoading:{deviceSettings.Developer.DebugSettings_StopVideoAdsLoading.Value}")
        .AppendLine($"  NeedsVideoAdLoad:{NeedsVideoAdLoad}")
        .AppendLine($"  allowAdLoad:{allowAdLoad}");
}

/// <summary>An ad that players choose to watch for a reward.</summary>
public sealed class RewardedAdVideoAdTracking : BaseVideoAdTracking
{
    public override VideoAdType VideoAdTypeForTracking => VideoAdType.RewardedAd;
    public override string AdType => "RewardedAd";
    protected override IAdFormat Format => sdk.Rewarded;
    protected override string UnitOfAccount => sdk.Account.RewardedAdUnitId;
}

/// <summary>An ad that is shown without the player's choice. Closing it counts as success.</summary>
public sealed class InterstitialVideoAdTracking : BaseVideoAdTracking
{
    public override VideoAdType VideoAdTypeForTracking => VideoAdType.Interstitial;
    public override string AdType => KestrineAnalyticsConstants.Ad_Type_Interstitial;
    protected override IAdFormat Format => sdk.Interstitial;
    protected override string UnitOfAccount => sdk.Account.InterstitialAdUnitId;
    /// <summary>
    /// There is no reward to wait for, so closing the ad is the event that reports success.
    /// </summary>
    protected override bool AdDismissedCountsAsFail => false;
}

/// <summary>Sent when an ad was closed or couldn't be shown, and the next one of its type can be loaded.</summary>
public readonly record struct VideoAdDepletedEvent(BaseVideoAdTracking VideoAdTracking);
