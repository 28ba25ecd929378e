using Kestrine.Game.Ads;
using Kestrine.Game.UI.Looks;
using Kestrine.Screens.Collection;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Payments;
using Kestrine.Screens.PrizeStage;
using Kestrine.Screens.Rewards;

namespace Kestrine.Screens.Boxes;

/// <summary>
/// Shows the box in a slot, and what the player can do with it: start its countdown, wait, or open it at once for a price that falls with
/// the time left. The dialog is refreshed every frame, since the countdown may end at any time.
/// </summary>
public sealed class CampaignGachaBoxSlotDialog : UIDialog
{
    [Inject] readonly CampaignGachaBoxesSystem campaignGachaBoxesSystem = null!;
    [Inject] readonly CampaignGachaBoxesVisualController controller = null!;
    [Inject] readonly LikedBeatmapsSystem likedBeatmapsSystem = null!;
    [Inject] readonly BuyingHelper buyingHelper = null!;
    [Inject] readonly IMorvicTime morvicTime = null!;
    [Inject] readonly UserVideoAds userVideoAds = null!;
    [Inject(Optional = true)] readonly VideoAdShowHelper? videoAdShowHelper = null;
    [Inject] readonly HomePopups homePopups = null!;

    [Authored] GachaBox2DElement gachaBox = null!;
    [Authored] BoxLight? boxLight = null;
    [Authored] TamberText boxNameLabel = null!;
    [Authored] TamberText boxContentsLabel = null!;
    [Authored] TamberText timeLabel = null!;
    /// <summary>Explains why a box that waits behind others in the queue can't be opened early.</summary>
    [Authored] SceneObject? queueInfo = null;
    /// <summary>Shows how long the player can go on playing with full slots if they pay to open this box.</summary>
    [Authored] TamberText? hardGatePassTime = null;
    /// <summary>Show how long the box's whole countdown takes, even before it has begun.</summary>
    [Authored] TamberText[] durationLabels = [];
    [Authored] UIButtonText[] confirmationButtons = [], paymentButtons = [];
    /// <summary>Shows an ad that shortens the countdown.</summary>
    [Authored] UIButtonText? speedupButton = null;
    /// <summary>Shows by how much an ad shortens the countdown. Without this label, the button shows it.</summary>
    [Authored] TamberText? speedupDurationText = null;
    /// <summary>Shows the skipped time after the ad.</summary>
    [Authored] FlowMotion? timeReducedAnimation = null;
    [Authored] TamberText? timeReducedAmount = null;
    [Authored] UIButton? casesButton = null;
    [Authored] UIButton? dropRateInfoButton = null;
    [Authored] UIButton[] closeButtons = [];
    /// <summary>
    /// States: "WishlistBoxActive"; "SkipWithVideoAds" while an ad can shorten the countdown; "SkipCompletelyWithVideoAds" while one ad
    /// would end it.
    /// </summary>
    [Authored] FlowMultiToggle? state = null;

    CampaignGachaBoxSlotTemplate slotTemplate = null!;
    bool isWatchingAd, hasOfferedAd;

    [Inject]
    void Listen()
    {
        foreach (var button in confirmationButtons) button.AddListener(Confirm);
        foreach (var button in paymentButtons) button.AddListener(Pay);
        speedupButton.TryAddListener(WatchAd);
        casesButton.TryAddListener(() => TryClose(screenManager!.RequestDialog<CaseInventoryDialog>));
        if (dropRateInfoButton) dropRateInfoButton.Object.Active = buyingHelper.CanShowDropRateInfoDialog;
        dropRateInfoButton.TryAddListener(buyingHelper.ShowGachaBoxDropRateInfoDialog);
        AddExits(closeButtons);
    }

    /// <summary>Closes the dialog. If <paramref name="onComplete"/> is null, the home screen's tutorials continue afterwards.</summary>
    public override void Close(Action? onComplete = null) => base.Close(onComplete ?? homePopups.TeachNext);

    public void Setup(CampaignGachaBoxSlotTemplate slotTemplate)
    {
        this.slotTemplate = slotTemplate;
        isWatchingAd = false;
        hasOfferedAd = false;
        if (timeReducedAnimation) timeReducedAnimation.RestoreToOriginalState();
        if (timeReducedAmount) timeReducedAmount.Object.Active = false;

        if (campaignGachaBoxesSystem.GetGachaBox(slotTemplate) is not { } box) return;
        gachaBox.Setup(box.box);
        if (boxLight) boxLight.Setup(box.box);
        boxNameLabel.SetLoc(box.GetBoxName(gameConfig!));

        // The box's song has already been chosen at random, but the player may win it elsewhere before the box opens. So the text describes
        // this kind of box, not the song.
        boxContentsLabel.SetLoc(box.GetSongsToGive().Count > 0 && box.box?.descLoc is { } promise
            ? TamberLang.GetTranslator(promise) : box.GetGachaBoxContentInfo(gameConfig!));
        foreach (var label in durationLabels) label.SetLoc(box.box?.CampaignBoxCountdownDuration ?? default);
        GameObjectUtils.SetActiveIfExists(casesButton, box.box.TestMayHoldCardsToCollect());
        if (state) state["WishlistBoxActive"] = box.TestIsWishlistBox();
        Refresh();
    }

    protected override void OnUpdate()
    {
        if (State != ScreenState.TransitioningOut) Refresh();
    }

    bool LacksLikes => campaignGachaBoxesSystem.HasWishlistBoxWithoutEnoughLikes(slotTemplate);
    bool CanClaim => campaignGachaBoxesSystem.CanBeClaimed(slotTemplate) && !LacksLikes;
    bool CanStart => campaignGachaBoxesSystem.CanCountdownBegin(slotTemplate);

    bool IsCountingDown => campaignGachaBoxesSystem.IsFirstInCountingDownQueue(slotTemplate);

    /// <summary>The price for opening the box now. There is no price while the box waits behind others in the queue.</summary>
    CampaignGachaBoxesSystem.AmountToSkipResult Price => IsCountingDown
        ? campaignGachaBoxesSystem.GetAmountToSkip(slotTemplate, morvicTime.ExecutionTimestamp)
        : campaignGachaBoxesSystem.GetAmountToForceOpen(slotTemplate);

    void Refresh()
    {
        if (LacksLikes) timeLabel.SetLoc(NotEnoughLikesForWishlistBoxDialog.GetMissingText(likedBeatmapsSystem));
        else if (CanClaim) timeLabel.SetLoc(TamberLang.GetTranslator("record-box-ready"));
        else if (campaignGachaBoxesSystem.IsCountingDown(slotTemplate))
            timeLabel.SetLoc(TamberLang.GetTranslator("record-box-opens-in")
                .Bind("time", campaignGachaBoxesSystem.GetCountdownEndTime(slotTemplate) - morvicTime.ExecutionTimestamp));
        else timeLabel.SetLoc(TamberLang.GetTranslator("record-box-takes")
            .Bind("time", campaignGachaBoxesSystem.GetGachaBox(slotTemplate)?.box?.CampaignBoxCountdownDuration ?? default));

        GameObjectUtils.SetActiveIfExists(
            queueInfo, !LacksLikes && !IsCountingDown && campaignGachaBoxesSystem.IsCountingDown(slotTemplate));

        foreach (var button in confirmationButtons)
        {
            button.Object.Active = LacksLikes || CanClaim || CanStart;
            button.SetLoc(LacksLikes ? "record-box-choose-songs"
                : CanClaim ? "record-box-open"
                : "record-box-start");
        }
        var price = Price;
        ShowPrice(price);
        ShowAdOffer(price.DurationToSkip);
    }

    void ShowPrice(CampaignGachaBoxesSystem.AmountToSkipResult price)
    {
        // Without a confirmation button, the payment button must also open a box whose countdown has ended, and start the countdown when it
        // is this box's turn.
        var isAlone = confirmationButtons.Length == 0;
        var canPay = !CanClaim && !LacksLikes && (!CanStart || isAlone)
            && price.IsSuccess() && campaignGachaBoxesSystem.GetGachaBox(slotTemplate) != null;
        var isFree = CanClaim && isAlone;

        foreach (var button in paymentButtons)
        {
            button.Object.Active = canPay || isFree;
            if (button.Object.Active) button.ShowPrice(price.Currency, isFree ? 0 : price.Amount);
        }

        if (!hardGatePassTime) return;
        var pass = canPay ? campaignGachaBoxesSystem.GetHardGatePassTimeForUnlockingTime(price.DurationToSkip) : default;
        hardGatePassTime.Object.Active = pass > TimeSpan.Zero;
        hardGatePassTime.SetLoc(TamberLang.GetTranslator("season-pass-reward-hardgatepass").Bind("duration", pass));
    }

    bool CanWatchAd => !CanClaim && videoAdShowHelper != null && IsCountingDown
        && videoAdShowHelper.CanSpeedUp(campaignGachaBoxesSystem.GetGachaBox(slotTemplate)?.box);

    void ShowAdOffer(TimeSpan timeLeft)
    {
        var canWatch = CanWatchAd;
        var timeToSkip = userVideoAds.CampaignBoxSpeedupGlobalSettings?.amountOfTimeToSkip ?? default;
        if (state)
        {
            state["SkipWithVideoAds"] = canWatch;
            state["SkipCompletelyWithVideoAds"] = IsCountingDown && timeLeft < timeToSkip;
        }

        if (!speedupButton) return;
        speedupButton.Object.Active = !isWatchingAd && canWatch;
        if (!speedupButton.Object.Active) return;

        var promise = timeLeft < timeToSkip ? TamberLang.GetTranslator("video-ads-open-gacha-box-text")
            : TamberLang.GetTranslator("video-ads-skip-gacha-box-text").Bind("time", timeToSkip);
        if (speedupDurationText) speedupDurationText.SetLoc(promise);
        else speedupButton.SetLoc(promise);

        if (hasOfferedAd) return;
        hasOfferedAd = true;
        videoAdShowHelper!.TrackOffer(
            VideoAdInProgressType.SpeedupBoxUnlock, userVideoAds.ActiveVideoAdsProfile!.boxSpeedupSettings!.adType,
            campaignGachaBoxesSystem.GetGachaBox(slotTemplate)?.box?.idLabel);
    }

    void WatchAd()
    {
        if (!CanClose() || isWatchingAd || !CanWatchAd) return;
        isWatchingAd = true;
        videoAdShowHelper!.ShowVideoAdForCampaignBoxSpeedup(
            slotTemplate, ShowTimeReduced, () => isWatchingAd = false, VideoAdInProgressType.SpeedupBoxUnlock);
    }

    /// <summary>Shows the skipped time after an ad. A box that is ready now is opened at once.</summary>
    void ShowTimeReduced()
    {
        isWatchingAd = false;
        if (!this || State != ScreenState.Active) return;
        if (CanClaim)
        {
            Confirm();
            return;
        }
        // If the dialog offers another ad, that offer is reported, too.
        hasOfferedAd = false;
        if (timeReducedAmount) timeReducedAmount.Object.Active = true;
        UIUtils.TrySetLoc(timeReducedAmount, TamberLang.GetTranslator("record-box-time-less")
            .Bind("time", userVideoAds.CampaignBoxSpeedupGlobalSettings!.amountOfTimeToSkip));
        if (timeReducedAnimation) timeReducedAnimation.PlayFromStart();
    }

    void Confirm()
    {
        if (LacksLikes) TryClose(ChooseSongs);
        else if (CanClaim) TryClose(() => controller.ClaimSlot(slotTemplate));
        else TryClose(() => controller.Unlock(slotTemplate));
    }

    void ChooseSongs() => eventBus.Fire(new SongCollectionController.JumpToSongCollectionEvent
    {
        FilterTypeToSet = SongCollectionFilterType.UnownedSongs, OpeningWishlistBox = true, OnlyShowWishlistRelated = true,
        OnCloseCustomCallback = () =>
        {
            if (CanClaim) controller.ClaimSlot(slotTemplate);
        },
    });

    /// <summary>Pays for the box if the player can afford it. Ignored while the dialog is closing.</summary>
    void Pay()
    {
        if (!CanClose()) return;
        if (!CanClaim && Price is { Currency: { } currency } price)
        {
            var source = IsCountingDown ? IAPTrafficSource.SkipBoxUnlock : IAPTrafficSource.ForceBoxUnlock;
            if (!buyingHelper.CanAffordOrShowDialog(currency, price.Amount, source)) return;
        }
        Logger.InfoCh("CampaignGachaBoxes", CanClaim ? "The countdown was already finished. Asking to close now."
            : IsCountingDown ? "Could afford skip. Asking to close now."
            : "Could afford force open. Asking to close now.");
        Close(() => controller.ForceOpenSlot(slotTemplate));
    }
}
