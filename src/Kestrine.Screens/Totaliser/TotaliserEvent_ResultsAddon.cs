using System.Collections;
using Kestrine.Game.Ads;
using Kestrine.Game.Commands;
using Kestrine.Game.UI.Animation.Chains;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Elements;
using Kestrine.Screens.Payments;
using Kestrine.Screens.Results;
using Vantor.Animation;

namespace Kestrine.Screens.Totaliser;

/// <summary>
/// Shows the points that the player has earned for an event with a play, and adds them to the progress towards the next reward. Players
/// without a booster can then get more points by watching an ad or paying gems.
/// </summary>
public sealed class TotaliserEvent_ResultsAddon : ResultsBaseAddonElement
{
    const string Channel = "TotaliserEvent";

    [Inject] readonly UserLiveOpsEvents userLiveOpsEvents = null!;
    [Inject] readonly LiveOpsEventHandlers liveOpsEventHandlers = null!;
    [Inject] readonly LiveOpsTotaliserEventSettings totaliserEventSettings = null!;
    [Inject] readonly BuyingHelper buyingHelper = null!;
    [Inject] readonly InteractionLocker interactionLocker = null!;
    /// <summary>Null if the play doesn't count.</summary>
    [Inject(Optional = true)] readonly IMorvicClient? morvicClient = null;
    [Inject(Optional = true)] readonly VideoAdShowHelper? videoAdShowHelper = null;

    /// <summary>Has the states "hasBooster", "canAd" and "canGem".</summary>
    [Authored] FlowMultiToggle? state = null;
    [Authored] TotaliserEvent_InfoElement infoElement = null!;
    [Authored] TotaliserRewardElement? totaliserElement = null;
    [Authored] TamberText tilePtsTxt = null!, difficultyPtsTxt = null!, boosterPtsTxt = null!;
    /// <summary>Explains the points for finishing the song. Visible if the configuration has a text for this.</summary>
    [Authored] TamberText? difficultyBonusTxt = null;
    [Authored] SongDifficultyElement? difficultyElement = null;
    [Authored] SceneObject? difficulty = null, booster = null;
    [Authored] float countDuration = 0.6f;
    [Authored] FlowMotion? enterAni = null, nextLvlReachedAni = null;
    /// <summary>Played when the player has got additional points by watching an ad or by paying gems.</summary>
    [Authored] FlowMotion? boostedByAdAni = null, boostedByGemAni = null;
    [Authored] CostElement? boostByGemCostElm = null;
    [Authored] TamberText boostByGemTxt = null!, boostByAdTxt = null!;
    /// <summary>
    /// The id of the text for the points that an ad gives, with the placeholder "Amount". If empty, only the number is shown.
    /// </summary>
    [Authored] string boostByAdLoc = "";
    [Authored] UIButton boostByGemBtn = null!, boostByAdBtn = null!;
    /// <summary>
    /// Steps of the results screen's animation, which shows the kinds of points one after another. A step is on if it has something to
    /// show.
    /// </summary>
    [Authored] ToggleProxyChainStep? mainToggle = null, difficultyToggle = null, boosterToggle = null, getExtraPointsToggle = null;
    /// <summary>Pauses the results screen's animation until the player accepts the offer or continues.</summary>
    [Authored] CoroutineChainStep? waitProxy = null;
    [Authored] UIButton? continueBtn = null;

    LiveOpsTotaliserEvent? totaliserEvent;
    LiveOpsTotaliserEventHandler handler = null!;
    BeatmapTemplate beatmap = null!;
    int drawnTotalPoints;
    /// <summary>Points that haven't been added to the displayed total yet.</summary>
    int tilePts, difficultyPts, boostedPts;
    bool hasBooster, waitingForContinue;
    /// <summary>The factor by which the player can multiply their points. 0 if nothing is offered.</summary>
    float offeredMultiplier;
    Tween? count;

    [Inject]
    void Listen()
    {
        boostByGemBtn.AddListener(BoostByGem);
        boostByAdBtn.AddListener(BoostByAd);
        continueBtn.TryAddListener(() => waitingForContinue = false);
    }

    public override void Setup(SongResultsScreen screen, GameResultPlayerData result)
    {
        foreach (var toggle in new[] { mainToggle, difficultyToggle, getExtraPointsToggle, boosterToggle }) Switch(toggle, false);
        totaliserEvent = userLiveOpsEvents.FindTyped<LiveOpsTotaliserEvent>(result.Setup.AssociatedLiveOpsEvent);
        List<CurrencyTransactionStep> steps = [.. result.Transaction?.FindAllStepsOfType<CurrencyTransactionStep>() ?? []];
        var points = steps.FindAll(step => step.Currency != null && step.Currency == totaliserEvent?.PointsCurrency);
        var gained = points.Sum(static step => step.AmountGained);
        Object.Active = gained > 0 && result.GameResult.Beatmap != null;
        if (!Object.Active) return;

        beatmap = result.GameResult.Beatmap!;
        handler = liveOpsEventHandlers.GetHandlerTyped<LiveOpsTotaliserEventHandler>(totaliserEvent!)!;
        infoElement.Setup(totaliserEvent!);
        drawnTotalPoints = points.Min(static step => step.AmountBefore);
        if (totaliserElement) totaliserElement.Setup(totaliserEvent!, drawnTotalPoints);
        // The transaction has a separate step for each kind of points.
        boostedPts = GetGained(RewardSource.TotaliserBoostBonus);
        difficultyPts = GetGained(RewardSource.TotaliserDifficultyBonus);
        tilePts = gained - boostedPts - difficultyPts;
        ShowPart(tilePtsTxt, tilePts);
        ShowPart(difficultyPtsTxt, difficultyPts);
        ShowPart(boosterPtsTxt, boostedPts);
        GameObjectUtils.SetActiveIfExists(difficulty, difficultyPts > 0);
        if (difficultyElement) difficultyElement.Setup(beatmap.GetDifficulty());
        ShowBooster(boostedPts > 0);
        var bonus = totaliserEvent!.GetBonusPointsForFinishingSong(beatmap, result.SongCompletedData?.GradeAchieved)?.Loc;
        if (difficultyBonusTxt) difficultyBonusTxt.Object.Active = bonus != null;
        if (difficultyBonusTxt && bonus != null) difficultyBonusTxt.SetLoc(bonus);
        ShowOffer();
        SetupChain();

        int GetGained(RewardSource source) => points.Where(step => step.Source == source).Sum(static step => step.AmountGained);
    }

    void SetupChain()
    {
        Switch(mainToggle, true);
        Switch(difficultyToggle, difficultyPts > 0);
        Switch(boosterToggle, hasBooster);
        if (!getExtraPointsToggle) return;
        OfferMore();
        Switch(getExtraPointsToggle, boostByAdBtn.Object.Active || boostByGemBtn.Object.Active);
        if (waitProxy) waitProxy.ActionCall = WaitForContinue;
    }

    /// <summary>
    /// Switches a step of the results screen's animation on or off. If the step is off, its elements look as they do at the step's
    /// beginning.
    /// </summary>
    static void Switch(ToggleProxyChainStep? toggle, bool on)
    {
        if (!toggle) return;
        toggle.IsOn = on;
        if (!on) toggle.PrepToStartCondition();
    }

    static void ShowPart(TamberText label, int points) => label.SetLoc(TamberLang.GetTranslator("reward-gained").Bind("amount", points));

    void ShowBooster(bool isBoosted)
    {
        hasBooster = isBoosted;
        GameObjectUtils.SetActiveIfExists(booster, isBoosted);
        if (state) state["hasBooster"] = isBoosted;
    }

    void ShowOffer(bool canAd = false, bool canGem = false)
    {
        boostByAdBtn.Object.Active = canAd;
        boostByGemBtn.Object.Active = canGem;
        offeredMultiplier = canAd ? totaliserEventSettings.adsPointsBoostMultiplier
            : canGem ? totaliserEventSettings.gemPointsBoostMultiplier : 0;
        if (state)
        {
            state["canAd"] = canAd;
            state["canGem"] = canGem;
        }
    }

    /// <summary>Shows everything that isn't shown by a step of the results screen's animation.</summary>
    public override IEnumerator Show()
    {
        if (!Object.Active) yield break;
        if (!mainToggle) yield return PlayAndCount(enterAni);
        if (!getExtraPointsToggle) OfferMore();
    }

    /// <summary>
    /// Waits until the player accepts the offer or continues. The input is unlocked meanwhile, so that the offer's buttons work.
    /// </summary>
    public IEnumerator WaitForContinue()
    {
        waitingForContinue = true;
        yield return new WaitSeconds(1);
        interactionLocker.ForceUnlock();
        try
        {
            while (waitingForContinue) yield return null;
        }
        finally { interactionLocker.ResumeLock(); }
    }

    // An animation calls these methods. Each adds one kind of points to the total, which counts up for as long as the animation's current
    // step lasts.

    public void FlowMotion_AddTilePoints(AnimSequencer.EventData moment) => CountPart(ref tilePts, moment);
    public void FlowMotion_AddDifficultyPoints(AnimSequencer.EventData moment) => CountPart(ref difficultyPts, moment);
    public void FlowMotion_AddBoostedPoints(AnimSequencer.EventData moment) => CountPart(ref boostedPts, moment);

    void CountPart(ref int points, AnimSequencer.EventData moment)
    {
        AnimateTotalPointsAdd(points, moment.Step?.Duration ?? countDuration);
        points = 0;
    }

    /// <summary>Plays an animation, whose events add points to the total. Then adds all remaining points.</summary>
    IEnumerator PlayAndCount(FlowMotion? motion)
    {
        if (motion) yield return motion.PlayCoroutine(SequenceEventActions.PlayFromStart);
        AnimateTotalPointsAdd(tilePts + difficultyPts + boostedPts, countDuration);
        tilePts = 0;
        difficultyPts = 0;
        boostedPts = 0;
        while (count is { IsDone: false }) yield return null;
    }

    /// <summary>Counts up to the new total. If a reward is reached, the next reward is shown instead.</summary>
    void AnimateTotalPointsAdd(int points, float duration)
    {
        if (points == 0) return;
        count?.Kill();
        var from = drawnTotalPoints;
        drawnTotalPoints += points;
        count = Tweens.To(() => (float)from, value =>
        {
            if (!totaliserElement) return;
            var before = totaliserElement.RewardIndex;
            totaliserElement.Setup(totaliserEvent!, (int)MathF.Round(value));
            if (totaliserElement.RewardIndex != before && nextLvlReachedAni) nextLvlReachedAni.PlayFromStart();
        }, drawnTotalPoints, duration).SetOwner(this);
    }

    /// <summary>
    /// Offers to multiply the points if the player watches an ad or pays gems. This is possible once per play, and not if a booster was
    /// used.
    /// </summary>
    void OfferMore()
    {
        if (hasBooster) return;

        var extraForAd = CountExtra(totaliserEventSettings.adsPointsBoostMultiplier);
        if (extraForAd > 0 && videoAdShowHelper?.CanBoostPoints(totaliserEvent!) == true)
        {
            ShowOffer(canAd: true);
            if (boostByAdLoc == "") boostByAdTxt.SetLoc(extraForAd);
            else boostByAdTxt.SetLoc(TamberLang.GetTranslator(boostByAdLoc).Bind("Amount", extraForAd));
            return;
        }

        var extra = CountExtra(totaliserEventSettings.gemPointsBoostMultiplier);
        var currency = totaliserEvent!.PayToSwapSongCurrency;
        if (extra < 1 || totaliserEventSettings.gemPointsBoostCost < 1 || currency == null || morvicClient == null) return;
        ShowOffer(canGem: true);
        boostByGemTxt.SetLoc(TamberLang.GetTranslator("resultsflow-gemboost-title").Bind("Amount", extra));
        PriceDisplay.Show(boostByGemBtn, boostByGemCostElm, currency, totaliserEventSettings.gemPointsBoostCost);
    }

    /// <summary>
    /// Returns how many points the factor would add. Returns 0 if the event has ended and the points wouldn't be enough for another reward.
    /// </summary>
    int CountExtra(float multiplier)
    {
        var progress = totaliserEvent!.TotaliserProgress;
        var extra = Math.Min(progress.PointsLeft, handler.GetPointsToAddToPlayedBeatmap(beatmap, multiplier));
        return totaliserEvent.CanEndEventNow() && progress.GetStateAtIndexForPoints(
            progress.GetRewardIndexWorkingTowards(), progress.TotalPointsCollected + extra) == TotaliserProgress.CollectionState.NotReached
            ? 0 : extra;
    }

    /// <summary>Changes or removes the offer if it has become useless because the event has ended.</summary>
    protected override void OnUpdate()
    {
        if (offeredMultiplier == 0 || CountExtra(offeredMultiplier) > 0) return;
        ShowOffer();
        OfferMore();
    }

    void BoostByAd()
    {
        Logger.LogCh(Channel, "Clicked to boost by video ad");
        ShowOffer();
        if (waitingForContinue) interactionLocker.ResumeLock();

        videoAdShowHelper!.ShowVideoAdGeneric(ad =>
        {
            ad.WatchType = VideoAdInProgressType.TotaliserEventSongPtsBoost;
            ad.LiveOpEvent = totaliserEvent!.Template;
            ad.Beatmap = beatmap;
            Logger.LogCh(Channel, "Populated video ad to");
        }, result =>
        {
            Logger.LogCh(Channel, "Video Ad Result has value: ", result.HasValue);
            if (this) StartRoutine(ShowBoost(result.Value.Transaction, boostedByAdAni));
        }, () =>
        {
            Logger.LogCh(Channel, "Video ad failed");
            if (!this) return;
            OfferMore();
            if (waitingForContinue) interactionLocker.ForceUnlock();
        });
    }

    void BoostByGem()
    {
        if (!boostByGemBtn.Object.Active || !buyingHelper.CanAffordOrShowDialog(
            totaliserEvent!.PayToSwapSongCurrency!, totaliserEventSettings.gemPointsBoostCost,
            IAPTrafficSource.TotaliserEvent_BuyBonusPoints)) return;
        // This works even if the event has ended, since it isn't removed until the player has returned to the menus.
        var boosted = morvicClient!.ExecuteAndCaptureEvent<Transaction>(
            new LiveOpsTotaliserEvent_BoostSongPoints_MorvicAudit(totaliserEvent!.Template.Root)
            {
                game = totaliserEvent.Template, beatmap = beatmap,
            });
        ShowOffer();
        if (waitingForContinue) interactionLocker.ResumeLock();
        StartRoutine(ShowBoost(boosted.Value, boostedByGemAni));
    }

    IEnumerator ShowBoost(Transaction? boosted, FlowMotion? welcome)
    {
        Logger.LogCh(Channel, "Starting boost gained sequence");
        if (boosted?.FindAllStepsOfType<CurrencyTransactionStep>()
            .LastOrDefault(step => step.Currency == totaliserEvent!.PointsCurrency) is { } extra)
        {
            boostedPts = extra.AmountGained;
            ShowPart(boosterPtsTxt, boostedPts);
            ShowBooster(true);
            yield return PlayAndCount(welcome);
        }
        waitingForContinue = false;
    }
}
