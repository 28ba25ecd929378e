using System.Collections;
using System.Text;
using Kestrine.Game.Commands;
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Game.Ads;

public interface iVideoAdController
{
    bool IsInitialised { get; }
}

/// <summary>Starts the ad library, after asking for the player's age if necessary, and shows its ads. Created for each session.</summary>
public sealed class VideoAdController : iVideoAdController, IDiDestroyedHandler
{
    const string Channel = "VideoAds";

    public enum InitialisationStateType { UNINITIALISED, WAITING_FOR_CONSENT, INITIALISING, INITIALISED }

    [Inject] readonly Signal<ShowPopupWithButtonsEvent> popupSignal = null!;
    [Inject] readonly KestrineAppAnalytics analytics = null!;
    [Inject] readonly UserVideoAds userVideoAds = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly IAdSdk sdk = null!;

    readonly List<Action> onSdkInitialiseActions = [];
    readonly SortedDictionary<VideoAdType, BaseVideoAdTracking> adTrackingForAdType = [];
    VantorAsset? gameVideoAdConsentPopup;

    [Inject]
    void Listen(IDiDestroyer destroyer, DiInjector injector)
    {
        destroyer.AddDestroyable(this);
        sdk.Initialised += OnOnSdkInitializedEvent;
        // An earlier session may have started the library, which reports that only once.
        if (sdk.IsInitialised) InitialisationState = InitialisationStateType.INITIALISED;
        foreach (var tracking in (BaseVideoAdTracking[])
            [injector.CreateInstance<RewardedAdVideoAdTracking>(), injector.CreateInstance<InterstitialVideoAdTracking>()])
        {
            tracking.Setup(this);
            adTrackingForAdType.Add(tracking.VideoAdTypeForTracking, tracking);
        }
    }

    public void OnDiDestroyed()
    {
        sdk.Initialised -= OnOnSdkInitializedEvent;
        foreach (var tracking in adTrackingForAdType.Values) tracking.Dispose();
        adTrackingForAdType.Clear();
    }

    // Ads

    /// <summary>The trackers by ad type, rewarded ads first.</summary>
    public IReadOnlyDictionary<VideoAdType, BaseVideoAdTracking> AdTrackingForAdType => adTrackingForAdType;

    public BaseVideoAdTracking? GetAdTracking(VideoAdType type) => adTrackingForAdType.GetValueOrDefault(type);
    public bool IsAdReady(VideoAdType type) => GetAdTracking(type) is { IsAdReady: true };
    public bool IsAdLoading(VideoAdType type) => GetAdTracking(type) is { IsLoadingAd: true };

    /// <summary>Shows an ad. Either onSuccess or onFail is called.</summary>
    public void ShowAd(VideoAdType type, Action? onSuccess, Action? onFail, Action? onRewardedAdClickedCallback, string placementId)
    {
        if (GetAdTracking(type) is { } tracking) tracking.ShowAd(onSuccess, onFail, onRewardedAdClickedCallback, placementId);
        else onFail?.Invoke();
    }

    public void SetAllowVideoAdLoad(bool allow)
    {
        foreach (var tracking in adTrackingForAdType.Values) tracking.SetAllowVideoAdLoad(allow);
    }

    // Initialisation

    public InitialisationStateType InitialisationState { get; private set; }
    public bool NeedsInitialising => sdk.IsHere && InitialisationState == InitialisationStateType.UNINITIALISED;
    public bool IsInitialised => InitialisationState == InitialisationStateType.INITIALISED;
    public bool WillSDKInitialisationRequireAgePopup => userVideoAds.AgeProvidedStateType == AgeProvidedStateType.NotDetermined;
    public bool WillSDKInitialisationRequireConsent => WillSDKInitialisationRequireAgePopup;
    /// <summary>Always false here, since only some phones ask whether an app may track its users.</summary>
    public static bool WillSDKInitialisationRequireATTPopup => false;
    public static bool HasUserConsent => true;
    public bool InitialisationWillBeSilent => !WillSDKInitialisationRequireAgePopup;
    /// <summary>Players who haven't stated their age count as children.</summary>
    public bool IsAgeRestrictedUser => userVideoAds.AgeProvidedStateType != AgeProvidedStateType.ThirteenOrOver;

    public void SetupForSession(string accountId, VantorAsset? consentPopup)
    {
        SetUserID(accountId);
        gameVideoAdConsentPopup = consentPopup;
    }

    public void SetUserID(string accountId) => sdk.SetUserId(accountId);

    /// <summary>Adds a callback for when the ad library has started. It is called once, even if it is added several times.</summary>
    public void AddInitialisedAction(Action? action)
    {
        if (action != null && !onSdkInitialiseActions.Contains(action)) onSdkInitialiseActions.Add(action);
    }

    /// <summary>Starts the ad library. Asks for the player's age first, if it isn't known yet.</summary>
    /// <param name="onInitialised">Called when the ad library has started, or at once if it is already running or missing.</param>
    public void InitialiseSDK(Action? onInitialised)
    {
        if (IsInitialised || !sdk.IsHere)
        {
            onInitialised?.Invoke();
            return;
        }
        AddInitialisedAction(onInitialised);
        if (InitialisationState != InitialisationStateType.UNINITIALISED) return;
        if (WillSDKInitialisationRequireAgePopup) DoConsentFlow();
        else ContinueWithSDKInitialisationAfterConsent();
    }

    public void DoConsentFlow()
    {
        InitialisationState = InitialisationStateType.WAITING_FOR_CONSENT;
        ShowAgeConsentPopup();
    }

    public void ShowAgeConsentPopup()
    {
        if (!WillSDKInitialisationRequireAgePopup || gameVideoAdConsentPopup == null)
        {
            ShowNativeConsentPopup();
            return;
        }
        popupSignal.Dispatch(new()
        {
            PrefabAsset = gameVideoAdConsentPopup,
            TitleLoc = TamberLang.GetTranslator("video-ads-att-not-determined-title"),
            DescriptionLoc = TamberLang.GetTranslator("video-ads-att-not-determined-16-consent-text"),
            ButtonALoc = TamberLang.GetTranslator("button-yes"), ActionA = () => SetIs13YearsOrOlder(true), ActionAAfterClose = true,
            ButtonBLoc = TamberLang.GetTranslator("button-no"), ActionB = () => SetIs13YearsOrOlder(false), ActionBAfterClose = true,
            DisableBackButton = true,
        });
    }

    public void SetIs13YearsOrOlder(bool isOlder)
    {
        var age = isOlder ? AgeProvidedStateType.ThirteenOrOver : AgeProvidedStateType.UnderThirteen;
        if (userVideoAds.AgeProvidedStateType != age)
            morvicClient.Execute(new SetVideoAdsConsentGiven_MorvicAudit(Config.Root) { videoAdsConsentGiven = age });
        analytics.TrackEvent(analytics.GetEvent<AnalyticsEventDynamicTO>(AppViewEvent)
            .Add(app_funnel_page, isOlder ? "video_ads_over_age_13" : "video_ads_under_age_13"));
        ShowNativeConsentPopup();
    }

    /// <summary>Starts the ad library at once, since a desktop has no consent dialog of its own.</summary>
    public void ShowNativeConsentPopup() => ContinueWithSDKInitialisationAfterConsent();

    public void ContinueWithSDKInitialisationAfterConsent()
    {
        InitialisationState = InitialisationStateType.INITIALISING;
        sdk.SetKey(sdk.Account.SdkKey);
        sdk.SetHasUserConsent(HasUserConsent);
        sdk.Initialise();
        sdk.SetIsAgeRestrictedUser(IsAgeRestrictedUser);
    }

    void OnOnSdkInitializedEvent()
    {
        InitialisationState = InitialisationStateType.INITIALISED;
        Logger.LogCh(Channel, "Video SDK Initialized");
        InvokeSdkInitialisedActions();
        CleanInitialisationActions();
    }

    public void InvokeSdkInitialisedActions()
    {
        foreach (var action in onSdkInitialiseActions.ToArray()) action();
    }

    public void CleanInitialisationActions() => onSdkInitialiseActions.Clear();

    /// <summary>Removes all callbacks, and no longer waits for the player's consent to ads. The ad library itself keeps running.</summary>
    public void ResetForRestart()
    {
        if (InitialisationState == InitialisationStateType.WAITING_FOR_CONSENT)
            InitialisationState = InitialisationStateType.UNINITIALISED;
        foreach (var tracking in adTrackingForAdType.Values) tracking.ResetForRestart();
        CleanInitialisationActions();
    }

    /// <summary>Only calls back, since desktops don't ask players whether an app may track them.</summary>
    public static IEnumerator TryRequestLoginTracking(Action? onComplete)
    {
        yield return null;
        onComplete?.Invoke();
    }

    // For developers

    public bool VerboseLogging
    {
        get => sdk.VerboseLogging;
        set => sdk.VerboseLogging = value;
    }

    public void ShowDebugger() => sdk.ShowMediationDebugger();

    public void DebugAdLoading()
    {
        StringBuilder text = new();
        foreach (var tracking in adTrackingForAdType.Values) tracking.DebugAdTracking(text);
        Logger.LogCh(Channel, text.ToString());
    }
}
