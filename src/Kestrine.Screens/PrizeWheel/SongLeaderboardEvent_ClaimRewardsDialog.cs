using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.Sound;
using Kestrine.Game.Widgets.Countdowns;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Screens.Payments;
using Kestrine.Screens.PrizeStage;
using Kestrine.Screens.Rewards;
using Kestrine.Screens.Season;
using Vantor.Animation;

namespace Kestrine.Screens.PrizeWheel;

/// <summary>
/// Lets the player spin the wheel for tickets. The rules choose the prize when a spin begins, and the animation only shows it. The wheel is
/// drawn behind the UI, whose other layers fade out while this dialog is open.
/// </summary>
public sealed class SongLeaderboardEvent_ClaimRewardsDialog : UIDialog, IBackButtonHandler
{
    const string InteractionLockId = "ClaimSongLeaderboardReward";
    const float LayerFadeSecs = 0.25f, TicketCountSecs = 0.75f, TicketCountDelaySecs = 0.25f, SecondsUntilOffer = 2;

    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly BuyingHelper buyingHelper = null!;
    [Inject] readonly GenericRewardProcess genericRewardProcess = null!;
    [Inject] readonly UserTransactions userTransactions = null!;
    [Inject] readonly CurrencyCollector currencyCollector = null!;
    [Inject] readonly TransactionStepRewarderHelper rewardHelper = null!;
    [Inject] readonly KestrineAudioState kestrineAudioState = null!;
    [Inject] readonly DeviceSettings deviceSettings = null!;
    [Inject] readonly UserSeasons seasons = null!;

    /// <summary>Has the state "hasSpinsLeft".</summary>
    [Authored] FlowMultiToggle? state = null;
    [Authored] UIButtonText[] claimBtns = [];
    [Authored] UIButton[] closeBtns = [];
    [Authored] UIButton rewardsBtn = null!;
    [Authored] SongLeaderboardEvent_RewardsCycleUi? rewardsCycleUi = null;
    [Authored] CurrencyTotalizerElement? ticketCurrencyTotalizer = null;
    [Authored] Template? wheelPrefab = null;
    [Authored] Graphic? wheelTouchCaptureLayer = null;
    /// <summary>Replaces the wheel while a box opens.</summary>
    [Authored] SceneObject? wheelHiddenOverlay = null;
    /// <summary>
    /// Hides the elements around the wheel during a spin. They return with <see cref="spinEndedAni"/> or, if that is null, with this
    /// animation played backwards.
    /// </summary>
    [Authored] FlowMotion? spinStartedAni = null;
    [Authored] FlowMotion? spinEndedAni = null;
    /// <summary>Played as long as the player has spins left, to draw attention to them.</summary>
    [Authored] FlowMotion? claimAni = null;
    [Authored] TamberText? uniquesCollectedTxt = null, uniqueGuaranteeTxt = null, uniqueGuranteeProgressTxt = null;
    /// <summary>Shows the time until the wheel closes and the remaining tickets are lost.</summary>
    [Authored] TimeLeftElement? timeLeft = null;

    /// <summary>
    /// The progress bar to which the season points fly after a win. If null, season points are shown like any other prize.
    /// </summary>
    [Authored] SeasonLevelProgressBar? seasonPassHomescreenTotalizer = null;
    [Authored] FlowMotion? seasonPassHomescreenAniIn = null, seasonPassHomescreenAniOut = null;

    /// <summary>The trigger for tutorials that begin after a spin. Such a tutorial may take the player to another screen.</summary>
    [Authored] string claimedFtueTrigger = "";

    LiveOpsLeaderboardEvent leaderboardEvent = null!;
    bool forceClaimAll, isWheelShown;
    Action? onClosed;
    RewardWheel3D? wheel3D;
    /// <summary>
    /// The event for which the wheel was created. Another event needs a new wheel even if it has the same prizes, since the player hasn't
    /// won any of these yet.
    /// </summary>
    LiveOpsLeaderboardEvent? drawnFor;

    int SpinsLeft => leaderboardEvent.PullsLeft;
    /// <summary>Whether the player has too few tickets for a spin. Always false if spins are free.</summary>
    bool LacksTickets => leaderboardEvent.GachaClaimTicketsLeft < leaderboardEvent.TicketsRequiredPerPull;

    [Inject]
    void Listen(Signal<GachaOpeningSequenceVisualChangedEvent> boxChanged)
    {
        boxChanged.Add(change =>
        {
            if (isWheelShown) ShowBehindBox(change.Visible);
        }, this);
        if (seasonPassHomescreenTotalizer) seasonPassHomescreenTotalizer.Object.Active = false;
        foreach (var button in claimBtns) button.AddListener(OnClaimClicked);
        AddExits(closeBtns);
        rewardsBtn.AddListener(OnRewardsClicked);
    }

    public void OnRewardsClicked() =>
        screenManager!.RequestDialog<SongLeaderboardEvent_RewardsDialog>(dialog => dialog.Setup(leaderboardEvent));

    /// <param name="forceClaimAll">Whether the player has to use all their spins before they can leave.</param>
    public void Setup(LiveOpsLeaderboardEvent leaderboardEvent, bool forceClaimAll, Action? onClosed)
    {
        this.leaderboardEvent = leaderboardEvent;
        this.forceClaimAll = forceClaimAll;
        this.onClosed = onClosed;
        UpdateClaimBtnAndProgressText();
        if (rewardsCycleUi) rewardsCycleUi.Setup(leaderboardEvent);
        if (timeLeft) timeLeft.Show(leaderboardEvent.CanEndFromTime, "wheel-ends-in");
        if (leaderboardEvent.Template.gachaRewards is { } rewards) DrawWheel(rewards);
    }

    /// <summary>Creates the event's wheel, or updates it if it exists already. All players of an event see the same wheel.</summary>
    void DrawWheel(TieredGachaRewardsSet rewards)
    {
        if (!wheelPrefab) return;
        if (wheel3D && drawnFor == leaderboardEvent && wheel3D.RewardsSet == rewards)
        {
            wheel3D.RefreshRewards();
            return;
        }
        DestroyWheel();
        drawnFor = leaderboardEvent;
        var seed = rewards.displayRandomSeed != 0 ? rewards.displayRandomSeed : unchecked((int)leaderboardEvent.EventStartTime.Ticks);
        wheel3D = vantorFactory.InstantiateFromPrefab<RewardWheel3D>(wheelPrefab.Original)!;
        wheel3D.RewardClicked = OnWheelRewardClicked;
        wheel3D.Setup(null, wheelTouchCaptureLayer, rewards, leaderboardEvent.GachaData, seed);
        wheel3D.Object.Active = isWheelShown;
    }

    void DestroyWheel()
    {
        if (wheel3D) wheel3D.Object.Destroy();
        wheel3D = null;
    }

    public void UpdateClaimBtnAndProgressText()
    {
        var spins = SpinsLeft;
        if (state) state["hasSpinsLeft"] = spins > 0;
        foreach (var button in claimBtns)
        {
            button.SetLoc(leaderboardEvent.TicketsRequiredPerPull);
            button.EnableAlertRooster(spins > 0, spins);
            button.SetShiney(spins > 0);
        }
        AnimateClaimHint(spins > 0);
        foreach (var button in closeBtns) button.Object.Active = CanLeave;
        ShowUniqueRewards();
    }

    void AnimateClaimHint(bool hasSpins)
    {
        if (!claimAni || claimAni.IsPlaying == hasSpins) return;
        if (hasSpins) claimAni.PlayFromStart();
        else claimAni.Rewind(true);
    }

    bool CanLeave => !forceClaimAll || SpinsLeft < 1;

    void ShowUniqueRewards()
    {
        SongLeaderboardEvent_RewardsDialog.WriteCollectedCount(uniquesCollectedTxt, leaderboardEvent);
        if (leaderboardEvent.Template.gachaRewards is not { } rewards) return;
        var every = rewards.uniqueRewardEveryN;
        var isAnyLeft = rewards.uniqueTier?.rewards.Any(leaderboardEvent.UniqueRewardClaimable) == true;
        GameObjectUtils.SetActiveIfExists(uniqueGuranteeProgressTxt, every >= 1);
        GameObjectUtils.SetActiveIfExists(uniqueGuaranteeTxt, every >= 1 && isAnyLeft);
        UIUtils.TrySetLoc(uniqueGuaranteeTxt, TamberLang.GetTranslator("label-diamond-prize-guarantee-n-spins").Bind("spins", every));
        UIUtils.TrySetLoc(uniqueGuranteeProgressTxt, !isAnyLeft ? TamberLang.GetTranslator("all-unique-prizes-claimed")
            : TamberLang.GetTranslator("wheelspincount").Bind("target", every)
                .Bind("current", leaderboardEvent.GetClaimsSinceLastUniqueReward() + 1));
    }

    void OnWheelRewardClicked(BaseRewardTemplate reward) =>
        screenManager!.RequestDialog<SongLeaderboardEvent_RewardInfoDialog>(dialog => dialog.Setup(leaderboardEvent, reward));

    // Opening and closing

    public override void Enter(Action? onTransitionComplete = null)
    {
        base.Enter(onTransitionComplete);
        kestrineAudioState.LiveOpsEventWheelEnter();
    }

    public override void Close(Action? onComplete = null)
    {
        base.Close(onComplete);
        var closed = onClosed;
        onClosed = null;
        closed?.Invoke();
    }

    public bool OnBackButton()
    {
        if (!CanClose() || !CanLeave) return true;
        Close();
        return false;
    }

    protected override IEnumerator TransitionIn()
    {
        SetWheelShown(true);
        UpdateClaimBtnAndProgressText();
        if (ticketCurrencyTotalizer && leaderboardEvent.TicketCurrency is { } tickets)
        {
            ticketCurrencyTotalizer.InitialiseCurrency(tickets);
            WithCurrencyHUD(hud => hud.RegisterTotalizer(tickets, ticketCurrencyTotalizer));
        }
        yield return base.TransitionIn();
    }

    protected override void OnTransitionInComplete()
    {
        base.OnTransitionInComplete();
        StartRoutine(ShowTicketsWon());
    }

    /// <summary>
    /// Shows the player's new tickets flying to their counter. The results screen usually does this, but the player may have left it too
    /// early.
    /// </summary>
    IEnumerator ShowTicketsWon()
    {
        List<CurrencyTransactionStep> won =
            [.. userTransactions.GetUnseenSteps<CurrencyTransactionStep>()
                .Where(step => step.Currency != null && step.Currency == leaderboardEvent.TicketCurrency)];
        yield return currencyCollector.CollectCurrencies(null, won);
        rewardHelper.SendTransactionStepsSeenAudit(won);
    }

    protected override IEnumerator TransitionOut()
    {
        SetWheelShown(false);
        if (ticketCurrencyTotalizer) WithCurrencyHUD(hud => hud.UnregisterTotalizer(ticketCurrencyTotalizer));
        yield return base.TransitionOut();
    }

    protected override void OnDestroyed()
    {
        if (isWheelShown) SetWheelShown(false);
        DestroyWheel();
    }

    void WithCurrencyHUD(Action<CurrencyHUD> use) => screenManager!.UseScreen(this, use);

    /// <summary>Shows or hides the wheel. The layers of the menus are in front of it, so they fade out while it is shown.</summary>
    void SetWheelShown(bool shown)
    {
        isWheelShown = shown;
        if (shown) ShowBehindBox(false);
        foreach (var layer in (UIRect[])[gameCanvas.BottomLayer, gameCanvas.TopLayer, gameCanvas.HudLayer])
        {
            if (!layer) continue;
            if (layer.Get<CanvasGroup>() is not { } group || !group)
            {
                layer.Object.Active = !shown;
                HideWheel();
                continue;
            }
            Tweens.KillAll(group);
            Tweens.To(() => group.Alpha, alpha => group.Alpha = alpha, shown ? 0 : 1, LayerFadeSecs).SetOwner(group).OnComplete(HideWheel);
        }

        // Called when the menus cover the wheel again.
        void HideWheel()
        {
            if (!shown && wheel3D) wheel3D.Object.Active = false;
        }
    }

    /// <summary>Hides the wheel while an opening box covers it, so that it isn't drawn unnecessarily.</summary>
    void ShowBehindBox(bool isBoxVisible)
    {
        if (wheel3D) wheel3D.Object.Active = !isBoxVisible;
        GameObjectUtils.SetActiveIfExists(wheelHiddenOverlay, isBoxVisible);
    }

    // A spin

    public void OnClaimClicked()
    {
        var tickets = leaderboardEvent.TicketsRequiredPerPull;
        if (LacksTickets)
        {
            OnBuyMoreClicked();
            return;
        }

        Transaction? transaction = null;
        TieredGachas_PullResult pull = default;
        morvicClient.ExecuteAndCaptureEvents<object>(
            new ClaimLeaderboardEventReward_MorvicAudit(leaderboardEvent.Template.Root) { game = leaderboardEvent.Template }, told =>
        {
            if (told is Transaction paid) transaction = paid;
            else if (told is TieredGachas_PullResult drawn) pull = drawn;
        });

        if (transaction != null && pull.Reward != null)
            StartRoutine(ClaimSequence(transaction, pull.Reward, pull.OriginalUnavailableReward, tickets));
    }

    /// <param name="original">
    /// The reward on which the wheel lands, if the player already has it and gets another one instead. Otherwise null.
    /// </param>
    IEnumerator ClaimSequence(Transaction transaction, BaseRewardTemplate reward, BaseRewardTemplate? original, int tickets)
    {
        using (eventBus.LockInteraction(InteractionLockId))
        {
            // The animation for the spin's end remembers the elements' original positions. So it has to be created before the other
            // animation moves the elements away.
            if (spinEndedAni && !spinEndedAni.IsCreated) spinEndedAni.Create(true);
            if (spinStartedAni) spinStartedAni.PlayFromStart();

            // The payment is marked as seen now, since the player may leave before the prize is shown.
            rewardHelper.SendTransactionStepsSeenAudit([.. transaction.FindUnseenStepsOfType<CurrencyTransactionStep>()
                .Where(step => step.Currency == leaderboardEvent.TicketCurrency && step.AmountGained < 0)]);
            AnimateTicketCount(leaderboardEvent.GachaClaimTicketsLeft + tickets, leaderboardEvent.GachaClaimTicketsLeft);

            // The first spin in each event can't be sped up.
            if (wheel3D && !deviceSettings.Developer.DebugSettings_SkipWheel.Value)
                yield return wheel3D.SpinToClaim(original ?? reward, tickets, skippable: leaderboardEvent.NumAnyRewardsClaimed > 1);
        }

        // The replacement is explained only if the wheel showed the original reward. If it showed the replacement from the start, there is
        // nothing to explain.
        if (original != null && leaderboardEvent.FindRewardToShow(original) == original)
            yield return screenManager!.ShowDialog<ReplacementRewardDialog>(dialog => dialog.Setup(original, reward));
        yield return FlyToSeason(transaction);
        yield return genericRewardProcess.ShowRewardsProcess(new()
        {
            // Currencies are shown in a popup, since the bar to which they would fly is hidden while the wheel is shown.
            Transaction = transaction, HandleCurrencyRewardAsPopup = true,
            LocationForRewarding = GenericRewardProcess.LocationForRewardingType.RewardWheel,
        });

        WithCurrencyHUD(
            hud => hud.UpdateCurrenciesToLastSeenValue(TransactionStepRewarderHelper.GetAllCurrenciesChanged(transaction)));
        if (wheel3D) wheel3D.RefreshRewards();
        ShowBehindBox(false);
        if (wheel3D) wheel3D.ZoomCamBackOut();
        if (spinEndedAni) spinEndedAni.PlayFromStart();
        else if (spinStartedAni) spinStartedAni.PlayBackwards();
        UpdateClaimBtnAndProgressText();

        if (claimedFtueTrigger != "")
        {
            FtueTriggerEvent claimed = new(FtueTriggerEventType.OnTriggerableEntered, claimedFtueTrigger, createResult: true);
            ftueTriggerDispatcher?.Dispatch(claimed);
            if (claimed.ResultOutput is { ShouldCancelNormalFlow: true }) yield break;
        }

        if (!ShouldOfferTickets) yield break;
        yield return new WaitSeconds(SecondsUntilOffer);
        if (ShouldOfferTickets) OnBuyMoreClicked();
    }

    IEnumerator FlyToSeason(Transaction transaction)
    {
        if (!seasonPassHomescreenTotalizer || !seasons.HasActiveSeason) yield break;
        List<CurrencyTransactionStep> points =
            [.. transaction.FindUnseenStepsOfType<CurrencyTransactionStep>().Where(step => step.Currency == seasons.SeasonPointsCurrency)];
        if (points.Count == 0) yield break;
        using var held = eventBus.LockInteraction(InteractionLockId);
        seasonPassHomescreenTotalizer.Object.Active = true;
        seasonPassHomescreenTotalizer.Register();
        if (seasonPassHomescreenAniIn) yield return seasonPassHomescreenAniIn.PlayCoroutine(SequenceEventActions.PlayFromStart);
        yield return currencyCollector.SpendCurrencies(null, points, waitUntilComplete: true);
        rewardHelper.SendTransactionStepsSeenAudit(points);
        if (seasonPassHomescreenAniOut) yield return seasonPassHomescreenAniOut.PlayCoroutine(SequenceEventActions.PlayFromStart);
        seasonPassHomescreenTotalizer.Unregister();
        seasonPassHomescreenTotalizer.Object.Active = false;
    }

    bool ShouldOfferTickets => State == ScreenState.Active && !gameCanvas.HasOtherDialogsApartFrom(this) && LacksTickets && !IsOver;
    /// <summary>Whether the event ends when the player leaves the wheel. Then the remaining tickets are lost.</summary>
    bool IsOver => leaderboardEvent.CanEndEventNow();

    /// <summary>Offers more tickets. If the event is over, closes the dialog instead, since tickets are no longer sold.</summary>
    public void OnBuyMoreClicked()
    {
        if (IsOver) TryClose();
        else
            screenManager!.RequestDialog<SongLeaderboardEvent_BuyGachaTicketsDialog>(
                dialog => dialog.Setup(leaderboardEvent, choice => Buy(choice, dialog)));
    }

    /// <summary>Buys tickets. If the player has to buy gems first, this continues after that purchase.</summary>
    void Buy(CountAndPrice choice, UIDialog dialog)
    {
        leaderboardEvent.CalculateBuyTicketAmounts(choice, out _, out var cost);
        if (!dialog.CanClose() || IsOver || leaderboardEvent.CurrencyUsedToBuyTickets is not { } currency
            || !buyingHelper.CanAffordOrShowDialog(currency, cost, IAPTrafficSource.SongLeaderboardEvent_BuySong, hasEnough =>
            {
                if (hasEnough) Buy(choice, dialog);
            })) return;
        dialog.Close();
        var bought = morvicClient.ExecuteAndCaptureEvent<Transaction>(new BuyTicketForLeaderboardEvent_MorvicAudit(
            leaderboardEvent.Template.Root) { game = leaderboardEvent.Template, spinCount = choice.count });
        if (!bought.HasValue) return;
        StartRoutine(
            genericRewardProcess.ShowRewardsProcess(new() { Transaction = bought.Value, OnComplete = UpdateClaimBtnAndProgressText }));
    }

    void AnimateTicketCount(int from, int to)
    {
        if (!ticketCurrencyTotalizer) return;
        ticketCurrencyTotalizer.SetNewValue(from, CurrencyTotaliserSource.FromCode);
        Tweens.To(
            () => (float)from, count => ticketCurrencyTotalizer.SetNewValue((int)MathF.Round(count), CurrencyTotaliserSource.FromAnimation),
            to, TicketCountSecs)
            .SetDelay(TicketCountDelaySecs).SetOwner(this);
    }
}
