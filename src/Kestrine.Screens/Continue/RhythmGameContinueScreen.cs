using System.Collections;
using Kestrine.Game.Ads;
using Kestrine.Game.Sound;
using Kestrine.Game.Widgets;
using Kestrine.Screens.Payments;

namespace Kestrine.Screens.Continue;

public readonly record struct RhythmGameContinueScreenResult(
    RhythmGameContinueScreenResult.ResultType Result, int AmountSpent, int StarIndex, int RetryCount)
{
    public enum ResultType { Continue, End }
}

/// <summary>After a fail, lets the player continue from there or end the play. The countdown's end also ends the play.</summary>
public sealed class RhythmGameContinueScreen : UIScreen, IBackButtonHandler, IUnsolicitedOffer
{
    const string GameChannel = "Game", AdsChannel = "VideoAds";
    /// <summary>
    /// For this many seconds, quick presses on the price are ignored, since the player may still be tapping the song's notes. Later they
    /// count, so that the player can pay before the countdown ends.
    /// </summary>
    const double TimeToSeePrice = 3;

    [Inject] readonly GameSetup gameSetup = null!;
    [Inject] readonly GameScoringUtils gameScoringUtils = null!;
    [Inject] readonly UserActiveRhythmGame userActiveRhythmGame = null!;
    [Inject] readonly UserCurrencies userCurrencies = null!;
    [Inject] readonly UserVideoAds userVideoAds = null!;
    [Inject(Optional = true)] readonly RhythmGameHUD? rhythmGameHUD = null;
    [Inject(Optional = true)] readonly VideoAdShowHelper? videoAdShowHelper = null;
    [Inject(Optional = true)] readonly BuyingHelper? buyingHelper = null;
    [Inject(Optional = true)] readonly BuyingStatusChecker? buyingStatus = null;
    [Inject] readonly FeatureFlags featureFlags = null!;

    [Authored] UIButtonText[] continueButtons = [];
    [Authored] UIButton videoAdContinueButton = null!;
    /// <summary>The currency's icon beside the price on the button.</summary>
    [Authored] CurrencyElement continueButtonCurrency = null!;
    [Authored] TamberText balanceText = null!;
    /// <summary>Says how many gems it costs to continue.</summary>
    [Authored] TamberText? gemsRequiredLabel = null;
    /// <summary>Each tap takes a second off the countdown.</summary>
    [Authored] UIButton[] skipTimeButtons = [];
    [Authored] UIButton exitButton = null!;
    [Authored] TamberText titleLabel = null!;
    [Authored] TamberText subtextLabel = null!;
    [Authored] TamberText countdownText = null!;
    [Authored] TamberText[] stageReachedTexts = [];
    [Authored] Image countdownRing = null!;
    [Authored] SceneObject? countdownRoot = null;
    /// <summary>Asks for confirmation before the player gives up a tour's song.</summary>
    [Authored] SceneObject? totaliserEventConfirmationPopup = null;
    /// <summary>States: "FailingKeepsStreak", "HasCountdown", "ShowExitBtn", "CanUseVideoAdRetry", "BuyMoreGems".</summary>
    [Authored] FlowMultiToggle state = null!;
    /// <summary>Elements that are refreshed for each fail.</summary>
    [Authored] BasicRefreshAddon[] addons = [];
    [Authored] uint[] popupTextByStars = [];
    [Authored] FlowMotion? animateIn = null;
    [Authored] FlowMotion? animateOut = null;

    Action<RhythmGameContinueScreenResult>? onCompleteDelegate;
    double cameAt;
    float countdownTime, countdownTimeLeft;
    int lastCountdownValueShown, starIndex, retryCount, continueCost;
    bool hasCountdown, isWatchingAd, isBuyingGems, exitConfirmSeen;

    public override string AnalayticsTrackingName => "RhythmGameContinueScreen";
    public bool HearsEveryPress => State == ScreenState.Active && Time.Now >= cameAt + TimeToSeePrice;

    protected override void OnCreated()
    {
        continueButtons.TryAddListener(Pay);
        videoAdContinueButton.AddListener(WatchAd);
        exitButton.AddListener(HandleExit);
        skipTimeButtons.TryAddListener(SkipSecond);
    }

    /// <param name="onComplete">Called after the screen has closed.</param>
    /// <param name="stars">The number of stars that the player has reached.</param>
    /// <param name="finishCount">The number of this fail, from 1.</param>
    /// <param name="blockExit">Whether the exit is hidden from players who are able to continue.</param>
    public void Setup(Action<RhythmGameContinueScreenResult>? onComplete, int stars, int finishCount, bool blockExit = false)
    {
        onCompleteDelegate = onComplete;
        starIndex = stars;
        retryCount = finishCount;
        countdownTime = gameSetup.ContinueScreenCountDownOverrideSec != 0
            ? gameSetup.ContinueScreenCountDownOverrideSec : gameConfig!.TopOfFunnelConfig.RetryCountdown;
        countdownTimeLeft = countdownTime;
        hasCountdown = countdownTime > 0;
        isWatchingAd = false;
        isBuyingGems = false;
        exitConfirmSeen = false;
        lastCountdownValueShown = -1;
        var canAfford = ShowCost();
        // With a countdown, there is no exit button, since the countdown's end also ends the play. Without a countdown, the exit button is
        // only hidden from players who are able to continue.
        var canWatchAd = CanWatchAd();
        videoAdContinueButton.Object.Active = canWatchAd;
        if (canWatchAd)
            videoAdShowHelper!.TrackOffer(
                VideoAdInProgressType.ContinueGameplay, userVideoAds.ActiveVideoAdsProfile!.continueGameplaySettings!.videoAdType);
        exitButton.Object.Active = !hasCountdown && (!blockExit || !canAfford && !canWatchAd);
        GameObjectUtils.SetActiveIfExists(countdownRoot, hasCountdown);
        state.Setup();
        RefreshState();
        if (totaliserEventConfirmationPopup) totaliserEventConfirmationPopup.Active = false;

        if (popupTextByStars.Length > 0)
        {
            var id = popupTextByStars[Math.Clamp(stars, 0, popupTextByStars.Length - 1)];
            var text = gameConfig!.PopupText.FirstOrDefault(row => row.id == id);
            titleLabel.SetLoc(text?.TitleLoc);
            subtextLabel.SetLoc(text?.DescriptionLoc);
        }
        var total = gameScoringUtils.GetStarMilestonesForCurrentBeatmapDifficulty()?.Length ?? 0;
        foreach (var label in stageReachedTexts)
            label.SetLoc(
                TamberLang.GetTranslator("song-fail-stage-reached").Bind("current", Math.Min(stars + 1, total)).Bind("total", total));
        if (hasCountdown) ShowCountdown();
        BasicRefreshAddon.RefreshAll(addons);
    }

    public void RefreshState()
    {
        state["FailingKeepsStreak"] = featureFlags.FailingKeepsStreak;
        state["HasCountdown"] = hasCountdown;
        state["ShowExitBtn"] = exitButton.Object.Active;
        state["CanUseVideoAdRetry"] = videoAdContinueButton.Object.Active;
        state["BuyMoreGems"] = isBuyingGems;
    }

    /// <summary>Shows the price for continuing. Returns whether the player can pay it.</summary>
    bool ShowCost()
    {
        var cost = userActiveRhythmGame.CalculateRetryCost(gameSetup.BeatMap.GetBeatmapType(), starIndex, retryCount);
        continueCost = AppConfig.AppStartup == AppConfig.AppStartupType.Default ? cost.amount : 0;
        var canAfford = continueCost == 0 || userCurrencies.CanAfford(cost);
        var canBuyGems = !canAfford && CanBuyGems(cost);

        foreach (var button in continueButtons)
        {
            button.ShowPrice(cost.currency, continueCost);
            if (continueCost == 0) button.SetLoc("rhythm-game-continue-screen-continue");
            button.Interactable = canAfford || canBuyGems;
        }

        continueButtonCurrency.Object.Active = continueCost > 0;
        // The icon is only set up if there is a price, since it becomes visible by itself as soon as its picture has loaded.
        if (continueCost > 0) continueButtonCurrency.Setup(cost.currency);
        if (gemsRequiredLabel) gemsRequiredLabel.SetLoc(TamberLang.GetTranslator("gems-required-to-continue").Bind("gems", continueCost));
        balanceText.Object.Active = continueCost > 0;
        if (continueCost > 0)
            balanceText.SetLoc(TamberLang.GetTranslator("continue-balance")
                .Bind("amount", userCurrencies.GetActualValue(cost.currency)).Bind("currency", cost.currency?.NameLoc));

        return canAfford;
    }

    bool CanBuyGems(CurrencyAmountTO cost)
    {
        var isEnabled = featureFlags.CanPurchaseMoreGemsFromContinue;
        var isOffered = buyingHelper?.CanOfferForContinue(cost) == true;
        var hasShop = buyingStatus?.IsShopEnabled() == true;
        var sellsForMoney = buyingStatus?.IsShopIAPsEnabled() == true;
        var isReady = buyingStatus?.IsPaymentsSystemReady() == true;
        if (isReady && hasShop && sellsForMoney && isEnabled && isOffered) return true;
        Logger.LogCh(GameChannel, $"Can't buy more gems: paymentsSystemReady:{isReady} isShopEnabled: {hasShop}"
            + $" isShopIAPsEnabled: {sellsForMoney} buyMoreGemsFeatureEnabled: {isEnabled} shopItemValid: {isOffered}");
        return false;
    }

    void Pay()
    {
        if (!CanClose() || isWatchingAd || isBuyingGems) return;
        var cost = userActiveRhythmGame.CalculateRetryCost(gameSetup.BeatMap.GetBeatmapType(), starIndex, retryCount);
        if (continueCost > 0 && !userCurrencies.CanAfford(cost))
        {
            Logger.LogCh(GameChannel, "Cannot afford continue so showing purchases");
            if (buyingHelper == null) return;
            isBuyingGems = true;
            RefreshState();
            buyingHelper.OfferGemsForContinue(cost, OnBackFromGems);
            return;
        }
        Logger.LogCh(GameChannel, "Can afford continue so continuing");
        CloseWithResults(RhythmGameContinueScreenResult.ResultType.Continue, continueCost);
    }

    /// <summary>
    /// Called when the player returns from buying gems. If they have enough now, pays for continuing at once: the countdown wouldn't wait
    /// for a second press.
    /// </summary>
    void OnBackFromGems(bool hasEnough)
    {
        if (!this) return;
        isBuyingGems = false;
        ShowCost();
        RefreshState();
        if (hasEnough) Pay();
    }

    protected override IEnumerator TransitionIn()
    {
        if (animateIn) yield return animateIn.PlayCoroutine(SequenceEventActions.PlayFromStart);
        cameAt = Time.Now;
    }

    protected override IEnumerator TransitionOut()
    {
        if (animateOut) yield return animateOut.PlayCoroutine(SequenceEventActions.PlayFromStart);
    }

    protected override void OnUpdate()
    {
        if (State != ScreenState.Active) return;
        // If the event ends before the song does, the play ends here: nobody should pay to continue it.
        if (rhythmGameHUD is { HasGonePastExpiryTime: true })
        {
            Logger.InfoCh(GameChannel, "Have ran out of time, force showing exit screen");
            CloseWithResults(RhythmGameContinueScreenResult.ResultType.End);
        }
        // The countdown is paused while the player pays: from the press until the gems have arrived.
        if (!hasCountdown || isBuyingGems || isWatchingAd || gameCanvas.ShowingDialogs) return;
        countdownTimeLeft = Math.Max(0, countdownTimeLeft - Time.Delta);
        ShowCountdown();
        if (countdownTimeLeft <= 0) CloseWithResults(RhythmGameContinueScreenResult.ResultType.End);
    }

    void ShowCountdown()
    {
        countdownRing.FillAmount = countdownTimeLeft / countdownTime;
        var seconds = (int)MathF.Ceiling(countdownTimeLeft);
        if (seconds == lastCountdownValueShown) return;
        lastCountdownValueShown = seconds;
        countdownText.SetLoc(seconds);
        eventBus.Fire(new PostAudioTrigger(gameConfig!.Audio.CountdownTick));
    }

    /// <summary>Whether the player can watch an ad instead of paying. Never if continuing is free.</summary>
    bool CanWatchAd()
    {
        if (continueCost == 0) return false;
        if (userVideoAds.ActiveVideoAdsProfile?.continueGameplaySettings is not { enabled: true } settings
            || !userVideoAds.CanShowContinueGameplayAd)
        {
            Logger.LogCh(AdsChannel, "Continue gameplay, requirement didn't pass.");
            return false;
        }
        var type = gameSetup.BeatMap.GetBeatmapType();
        var canUse = userVideoAds.IsContinueGameplayAvailableForBeatmapType(type)
            && userActiveRhythmGame.CanUseVideoAdForRetry(type, starIndex, retryCount);
        Logger.LogCh(
            AdsChannel,
            $"Continue gameplay, requirements pass, canUseVideoAd for stars ({starIndex}) retryCount ({retryCount}) result: {canUse}");
        return canUse && videoAdShowHelper?.IsAdReady(settings.videoAdType) == true;
    }

    /// <summary>Shows the ad. Meanwhile the countdown is paused.</summary>
    void WatchAd()
    {
        if (State != ScreenState.Active) return;
        if (isWatchingAd || isBuyingGems)
        {
            var visualState = isWatchingAd ? "VideoAdToContinue" : "BuyMoreGems";
            Logger.LogCh(AdsChannel, $"Pressed video ad button, but in the wrong visual state: {visualState}. Aborting");
            return;
        }
        if (!CanWatchAd())
        {
            Logger.LogCh(AdsChannel, "Pressed the video ad button but it's not available to use. Aborting.");
            return;
        }

        isWatchingAd = true;
        Logger.LogCh(AdsChannel, "Showing video ad to continue gameplay now.");
        videoAdShowHelper!.ShowVideoAdForContinueGameplay(() =>
        {
            if (!this) return;
            Logger.LogCh(AdsChannel, "Continue Gameplay - video ad completed successfully");
            CloseWithResults(RhythmGameContinueScreenResult.ResultType.Continue);
        }, () =>
        {
            Logger.LogCh(AdsChannel, "Continue Gameplay - video ad failed");
            isWatchingAd = false;
        });
    }

    void HandleExit()
    {
        if (gameSetup.AssociatedLiveOpsEvent is LiveOpsTotaliserEventTemplate && totaliserEventConfirmationPopup && !exitConfirmSeen)
        {
            exitConfirmSeen = true;
            totaliserEventConfirmationPopup.Active = true;
        }
        else CloseWithResults(RhythmGameContinueScreenResult.ResultType.End, continueCost);
    }

    /// <param name="price">The price on the button when the player decided to continue or to give up.</param>
    public void CloseWithResults(RhythmGameContinueScreenResult.ResultType result, int price = 0)
    {
        if (!CanClose()) return;
        hasCountdown = false;
        if (totaliserEventConfirmationPopup) totaliserEventConfirmationPopup.Active = false;
        Close(() => onCompleteDelegate?.Invoke(new(result, price, starIndex, retryCount)));
    }

    void SkipSecond() => countdownTimeLeft--;

    /// <summary>Ignores the back button, so that nobody gives up by mistake: the countdown or the exit button ends the play.</summary>
    public bool OnBackButton() => true;
}
