using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.UI.Loading;
using Kestrine.Screens.Calibration;
using Kestrine.Screens.Collection;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Popups;
using Kestrine.Screens.Settings;

namespace Kestrine.Screens.DeepLinks;

/// <summary>
/// Gives the rewards of links on the home screen. If the player can't receive a reward, or has to wait for it, tells them why.
/// </summary>
public sealed class DeeplinkRewardClientSystem : IHomePopup, IUpdatableBehaviour
{
    [Inject] readonly DeeplinkClaims claims = null!;
    [Inject] readonly DeeplinkRewardSystem deeplinkRewardSystem = null!;
    [Inject] readonly CampaignSongsSystem campaignSongs = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly RequirementLangSystem requirementLangSystem = null!;
    [Inject] readonly ToasterManager toasterManager = null!;
    [Inject] readonly LoadingScreenController loadingScreenController = null!;
    [Inject] readonly AppStateMonitor appStateMonitor = null!;
    [Inject] readonly MainMenuModel mainMenuModel = null!;
    [Inject] readonly PlaySongScreenController playSongScreenController = null!;
    [Inject] readonly GameCanvas gameCanvas = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject(Optional = true)] readonly CommsBootstrap? comms = null;

    const string Channel = "DeeplinkRewards";
    /// <summary>Seconds after which the reward's web page opens even if the server hasn't received the claim yet.</summary>
    const double Patience = 10;

    readonly HashSet<string> toldThatTheyWait = [];
    bool isOpeningPage;

    public HomePopupOrder Order => HomePopupOrder.DeeplinkRewards;

    [Inject]
    void Listen(IDiUpdater updater) => updater.AddUpdatable(this);

    public void Update()
    {
        // Messages wait while a song is played, or a loading screen covers the menus.
        if (appStateMonitor.appState != AppStateType.Frontend || loadingScreenController.Showing) return;
        while (!isOpeningPage && claims.ToBeTold.TryDequeue(out var result)) Tell(result);
    }

    void Tell(ClaimDeeplinkResult result)
    {
        if (result.ClaimPopupLink is { } page && (result.CanClaimLink() || featureFlags.DeeplinksWithClaimPopupLinkAlwaysOpen))
            coroutineRunner.StartCoroutine(OpenPage(page, result));
        else TellWhatFollows(result);
    }

    IEnumerator OpenPage(string page, ClaimDeeplinkResult result)
    {
        isOpeningPage = true;
        try
        {
            if (comms is { } server)
            {
                server.FlushServicesAndComms();
                yield return loadingScreenController.ShowCoroutine(LoadingScreenType.Default);
                yield return Routine.WaitUntil(() => !server.IsBusy, Patience);
            }
            URLUtils.Open(page);
            if (comms is not null) yield return loadingScreenController.HideCoroutine();
            TellWhatFollows(result);
        }
        finally { isOpeningPage = false; }
    }

    void TellWhatFollows(ClaimDeeplinkResult result)
    {
        if (result.canCollectRequirementPasses && (result.CanClaimLink() || result.IsWaitingToBeCollected())
            && CanImmediatelyCollectReward())
            playSongScreenController.ShowPostTransitionPopupsIfNotAlready();
        else ShowToaster(result.GetToasterDisplay(deeplinkRewardSystem.GetSettings()), result.associatedRequirement);
    }

    /// <summary>Whether the home screen is open, with nothing above it. If so, it can give a link's reward at once.</summary>
    bool CanImmediatelyCollectReward()
    {
        var isInMenus = appStateMonitor.appState == AppStateType.Frontend;
        var onMainTab = mainMenuModel.ActiveTab == MainMenuModel.Tab.Main;
        var noDialogsActive = !gameCanvas.ShowingDialogs;
        var isAtHome = playSongScreenController.Active;
        var showsNoPopup = !playSongScreenController.IsShowingPostTransitionPopup;
        var showsNoSettings = !IsShowing<SettingsDialog>() && !IsShowing<SupportDialog>() && !IsShowing<ManualCalibrationNumericScreen>();
        var showsNoCollection = !IsShowing<SongCollectionScreen>();
        var result = isInMenus && onMainTab && isAtHome && showsNoPopup && noDialogsActive && showsNoSettings && showsNoCollection;
        Logger.LogCh(Channel,
            $"CanImmediatelyCollectReward? isFrontEndState: {isInMenus}, onMainTab: {onMainTab}, playSongScreenActiveState: {isAtHome}, "
            + $"playSongScreenNotShowingPopup: {showsNoPopup}, noDialogsActive: {noDialogsActive}, uiScreensNotShowing: {showsNoSettings}, "
            + $"notShowingSongCollection: {showsNoCollection}, result:{result}");
        return result;
    }

    bool IsShowing<T>() where T : UIScreen => gameCanvas.Screens.Any(static screen => screen is T { State: not ScreenState.Inactive });

    void ShowToaster(ToasterDisplayTemplate? toaster, RequirementTemplate? missing)
    {
        if (toaster != null && missing != null)
            toasterManager.AddToQueue(
                requirementLangSystem.GetString(toaster.Title, missing) ?? "",
                requirementLangSystem.GetString(toaster.Message, missing) ?? "", toaster.AnalyticsUIViewId);
        else toasterManager.AddToQueue(toaster);
    }

    /// <summary>
    /// Returns the presents that links have promised and the player hasn't received yet, each with whether it can be given now.
    /// </summary>
    IEnumerable<(LiveOpsDeeplinkRewardTemplate Present, CollectRewardsState State)> GetPending() =>
        !featureFlags.DeeplinkRewardsEnabled || deeplinkRewardSystem.GetAllRewardsToBeCollected() is not { } pending ? []
            : pending.Select(static waiting => waiting.rewardTemplate).OfType<LiveOpsDeeplinkRewardTemplate>()
                .Select(present => (present, deeplinkRewardSystem.GetCollectRewardsResult(present)));

    public IEnumerator? TryShow() =>
        GetPending().FirstOrDefault(static one => one.State == CollectRewardsState.Success).Present is { } due ? Collect(due) : null;

    /// <summary>Says why rewards have to wait, once per reward and session.</summary>
    public void GenerateToastersForUnCollectedRewards()
    {
        foreach (var (present, state) in GetPending())
        {
            if (state == CollectRewardsState.Success || !toldThatTheyWait.Add(present.id)) continue;
            Logger.LogCh(Channel, "Deeplink collect rewards result:", state);
            if (state == CollectRewardsState.BeatmapNotAvailableToPlayer) TellWhyItWaits(present.rewards!.Rewards);
        }
    }

    /// <summary>
    /// Tells the player one reason why a present has to wait. If the settings have no text for that reason, the general one is shown.
    /// </summary>
    void TellWhyItWaits(BaseRewardTemplate[] present)
    {
        var settings = deeplinkRewardSystem.GetSettings();
        var beatmap = present.OfType<BeatmapRewardTemplate>().Select(static reward => reward.Beatmap).FirstOrDefault(
            beatmap => beatmap.CheckCuratedBeatmapValidity(campaignSongs.AllUserPlayableBeatmaps).IsError);
        var hasBox = present.Any(static reward => reward is GachaBoxRewardTemplate);
        var reason = beatmap != null && !beatmap.IsApproved() ? settings.toasterCannotCollectRewardBeatmapRemoved
            : beatmap == null && hasBox ? settings.toasterCannotCollectRewardGachaBox
            : null;
        reason ??= settings.toasterCannotCollectReward;
        if (reason == null || beatmap == null) toasterManager.AddToQueue(reason);
        else toasterManager.AddToQueue(Lang.Tran(reason.Title) ?? "",
            TamberLang.GetTranslator(reason.Message).Bind("item", beatmap.Song?.SongTitleLoc).ToString() ?? "");
    }

    /// <summary>Gives the reward to the player. The home screen then shows it with all other rewards that they haven't seen yet.</summary>
    IEnumerator Collect(LiveOpsDeeplinkRewardTemplate reward)
    {
        Logger.LogCh(Channel, "Deeplink collect rewards result:", CollectRewardsState.Success);
        morvicClient.Execute(new LiveOpsDeeplinkCollectRewards_MorvicAudit(reward.Root) { liveOpsDeeplinkReward = reward });
        yield break;
    }
}
