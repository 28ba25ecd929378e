using System.Collections;
using Kestrine.Game.Ads;
using Kestrine.Game.Commands;
using Kestrine.Screens.Boxes;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Ads;

/// <summary>
/// Offers cards in return for watching an ad, each time the player has played a number of songs. The home screen has a button for the
/// offer. The offer can also open by itself, at home or on the events' tab.
/// </summary>
public sealed class BonusCards(
    UserVideoAds userVideoAds, LumoraVideoAdController lumoraVideoAdController, VideoAdShowHelper videoAdShowHelper,
    FeatureFlags featureFlags, IMorvicClient morvicClient, ScreenManager screenManager, CampaignGachaBoxOpener boxOpener,
    HomePopups homePopups, UserLiveOpsEvents userLiveOpsEvents, MainMenuController mainMenuController) : IHomePopup
{
    public HomePopupOrder Order => HomePopupOrder.BonusCards;
    public bool IsWidgetShown =>
        userVideoAds.ShouldBonusCardsWidgetBeShownOnHomeScreen && lumoraVideoAdController.IsAdAvailableForBonusCards;

    /// <summary>Whether the cards can be offered now. If not, the reason is logged.</summary>
    public bool CanShow()
    {
        var canCollect = userVideoAds.CanCollectBonusRewards;
        var isAdReady = lumoraVideoAdController.IsAdAvailableForBonusCards;
        if (canCollect && isAdReady) return true;
        Logger.LogCh("VideoAds", "The BonusCardsWidget was clicked but not in a happy state CanCollectBonusRewards=", canCollect,
            " IsRewardedAdReady:", isAdReady);
        return false;
    }

    /// <summary>
    /// Offers the cards on the home screen. If the player was only led there, for example to see a new song, offers them only during a
    /// totaliser event.
    /// </summary>
    public IEnumerator? TryShow() => homePopups.IsHomeWanted
        || featureFlags.ShowBonusCardsVideoAdsAfterLiveOpsEvent
            && userLiveOpsEvents.ActiveEvents.Any(static one => one is LiveOpsTotaliserEvent)
            ? TryOffer() : null;

    /// <summary>Returns null if the offer mustn't open by itself now, or if the reward of the last ad might still arrive.</summary>
    IEnumerator? TryOffer(Action? onWon = null) =>
        videoAdShowHelper.CanAutoPopupBonusCardsVideoAd() && !videoAdShowHelper.MayStillPay ? Show(onWon) : null;

    public IEnumerator? TryShowAtEvents(Action? onWon = null)
    {
        if (!featureFlags.BonusCardAdsInEventsTabEnabled) return null;
        Refresh();
        return TryOffer(onWon);
    }

    /// <summary>Updates the offer, since the player may have played enough songs for it by now.</summary>
    public void Refresh()
    {
        if (!featureFlags.VideoAdsEnabled || morvicClient.WaitingForRpcResult) return;
        morvicClient.Execute(new RefreshBonusCardsSystem_MorvicAudit(Config.Root));
        if (userVideoAds.CanChangeToCollectable) morvicClient.Execute(new SetHasSeenBonusCardsReward_MorvicAudit(Config.Root));
    }

    /// <summary>Updates the offer of cards. If the server still has to answer a request, waits for the answer first.</summary>
    public IEnumerator RefreshCoroutine()
    {
        while (morvicClient.WaitingForRpcResult) yield return null;
        Refresh();
    }

    /// <summary>Shows the offer. Ends when the player has received the cards or declined them.</summary>
    /// <param name="onWon">Called before the won cards are shown.</param>
    public IEnumerator Show(Action? onWon = null)
    {
        if (!userVideoAds.HasBonusCardsCollectableBoxInProgress && userVideoAds.CanCollectBonusRewards)
            morvicClient.Execute(new GenerateBonusCardsRewardInProgress_MorvicAudit(Config.Root));
        if (userVideoAds.Data.BonusCardsGachaBoxInProgress is not { } box)
        {
            Refresh();
            yield break;
        }

        var isDecided = false;
        var option = -1;
        yield return screenManager.ShowDialog<AdChooseRewardDialog>(dialog => dialog.Setup(new(box, () => isDecided = true, (_, chosen) =>
        {
            option = chosen;
            isDecided = true;
        })));

        // The dialog couldn't be shown, or was closed without a decision.
        if (!isDecided)
        {
            morvicClient.Execute(new ExpireBonusCardsSystem_MorvicAudit(Config.Root) { skipped = true });
            yield break;
        }
        if (option < 0) yield break;

        Transaction? won = null;
        var isOver = false;
        // The box has to stay until the ad has ended, since its cards are the reward. If the reward arrives even later, home shows it.
        yield return videoAdShowHelper.ShowVideoAdForBonusCardsSelectionCoroutine(option, () =>
        {
            won = morvicClient.ExecuteAndCaptureEvent<Transaction>(
                new OpenBonusCardsRewardGachaBox_MorvicAudit(Config.Root) { ChoiceIndex = option }).Value;
            isOver = true;
        }, () => isOver = true, VideoAdInProgressType.BonusCards);
        while (!isOver) yield return null;
        if (won == null) yield break;
        onWon?.Invoke();

        // If a song was won, home opens: it selects the new song, and shows everything that the player hasn't seen yet.
        if (!mainMenuController.SongFlowActive && won.FindUnseenStepsOfType<SongAddedTransactionStep>().Any())
        {
            yield return mainMenuController.StartFlow(MainMenuModel.Tab.Main);
            yield break;
        }

        var isShown = false;
        boxOpener.ShowForUnseenTransaction(won, PostOpenRecordBoxDestinationType.Unknown, () => isShown = true);
        while (!isShown) yield return null;
        yield return RefreshCoroutine();
    }
}

/// <summary>The button at home that opens the offer of cards.</summary>
public sealed class BonusCardsWidget : AbstractPlaySongScreenAddon
{
    [Inject] readonly BonusCards bonusCards = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly HomePopups homePopups = null!;

    [Authored] UIButton button = null!;

    bool isShowing;

    [Inject]
    void Listen()
    {
        button.AddListener(Show);
        button.Object.Active = false;
    }

    public override void TransitionIn() => coroutineRunner.StartCoroutine(bonusCards.RefreshCoroutine());

    /// <summary>Shows or hides the button in every frame, since ads may become available or unavailable at any time.</summary>
    protected override void OnUpdate() => button.Object.Active = !isShowing && bonusCards.IsWidgetShown;

    void Show()
    {
        if (isShowing || homePopups.IsShowing || !bonusCards.CanShow()) return;
        isShowing = true;
        coroutineRunner.StartCoroutine(ShowThenGoOn());
    }

    IEnumerator ShowThenGoOn()
    {
        yield return bonusCards.Show();
        isShowing = false;
        homePopups.ShowIfNotAlready();
    }
}
