using System.Collections;
using Kestrine.Game.UI.Animation.Chains;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Screens.Boxes;
using Kestrine.Screens.Events;
using Kestrine.Screens.Rewards;
using Kestrine.Screens.Season;

namespace Kestrine.Screens.Totaliser;

/// <summary>
/// Shows what the player has earned with a play for the event: first the event's points, and then season points and coins for the record
/// boxes.
/// </summary>
public sealed class TotaliserEvent_MainDialog_RewardSeq : UIElement
{
    [Inject] readonly TransactionStepRewarderHelper transactionStepHelper = null!;
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly LiveOpsEventsFrontEnd liveOpsEventsFrontEnd = null!;
    [Inject] readonly LiveOpsTotaliserEventsFrontEnd totaliserFrontEnd = null!;
    [Inject] readonly UserTransactions userTransactions = null!;
    [Inject] readonly CampaignGachaBoxesSystem campaignGachaBoxesSystem = null!;
    [Inject] readonly GameConfig gameConfig = null!;

    [Authored] TotaliserEvent_SongListElement? songListElement = null;
    /// <summary>Shows the season's progress bar and the record boxes. It is played backwards to hide them.</summary>
    [Authored] FlowMotion? showGains = null;
    [Authored] SceneObject? campaignBoxesHolder = null, seasonPointsHolder = null;
    [Authored] CampaignGachaBoxesElement? campaignBoxes = null;
    [Authored] SeasonLevelProgressBar? seasonPassTotalizer = null;
    /// <summary>Objects that are hidden until the animations after a play show them.</summary>
    [Authored] SceneObject[] startUpHideTargets = [];
    /// <summary>The animation after a play in which the player has earned nothing.</summary>
    [Authored] BaseChainStep? postResultsChainNoRewards = null;
    /// <summary>
    /// Shows all kinds of earnings at the same time. If null, they are shown one after another. It contains <see cref="allSteps"/>.
    /// </summary>
    [Authored] BaseChainStep? postResultsChainWithRewards = null;
    /// <summary>Contains the groups of steps that are needed after the current play.</summary>
    [Authored] ParallelChainStep? allSteps = null;
    [Authored] BaseChainStep? seasonPtRewardsGroup = null, beatCoinsGroup = null, totaliserPtsGroup = null;
    /// <summary>The steps in which season points, coins for the record boxes, and the event's points fly to their counters.</summary>
    [Authored] CoroutineChainStep? seasonPtRewardsStep = null, beatCoinsStep = null, totaliserPtsStep = null;

    UIRect Source => songListElement && songListElement.LastPlayedSongElement ? songListElement.LastPlayedSongElement.Rect : Rect;
    IEnumerable<CampaignGachaBoxSlotTransactionStep> IntoBoxes =>
        userTransactions.GetUnseenSteps<CampaignGachaBoxSlotTransactionStep>(RewardSource.SongEnd);

    bool HasGains(CurrencyDefinition? currency) => currency != null
        && userTransactions.GetUnseenSteps<CurrencyTransactionStep>(RewardSource.SongEnd).Any(step => step.Currency == currency);

    protected override void OnCreated()
    {
        foreach (var target in startUpHideTargets) target.Active = false;
    }

    public IEnumerator PlayPostSongFlowNoRewards()
    {
        if (postResultsChainNoRewards) yield return postResultsChainNoRewards.Play(null, 1);
    }

    public IEnumerator PlayPostSongRewardFlow(LiveOpsTotaliserEvent evt)
    {
        var currencies = gameConfig.CommonCurrencies;
        // Stars are shown here only if there is an animation for all earnings together. Otherwise, the home screen shows them.
        var toSeason = seasonPassTotalizer && (HasGains(currencies.SeasonPassCurrency) || liveOpsEventsFrontEnd.HasXpGainsInLastPlay(evt)
            || postResultsChainWithRewards && HasGains(currencies.StarsCurrency));
        var toBoxes = campaignBoxes && IntoBoxes.Any();
        GameObjectUtils.SetActiveIfExists(seasonPointsHolder, toSeason);
        GameObjectUtils.SetActiveIfExists(campaignBoxesHolder, toBoxes);
        return postResultsChainWithRewards ? PlayChain(evt, toSeason, toBoxes) : PlayInTurn(evt, toSeason, toBoxes);
    }

    IEnumerator PlayInTurn(LiveOpsTotaliserEvent evt, bool toSeason, bool toBoxes)
    {
        yield return ShowPoints();
        var gains = toSeason || toBoxes ? showGains : null;
        if (gains) yield return gains.PlayCoroutine(SequenceEventActions.PlayFromStart);
        if (toSeason) yield return FlyToSeason(evt);
        if (toBoxes) yield return FlyToBoxes();
        MarkCoinsSeen();
        if (!gains) yield break;
        yield return new WaitSeconds(0.5);
        gains.PlayBackwards();
    }

    IEnumerator PlayChain(LiveOpsTotaliserEvent evt, bool toSeason, bool toBoxes)
    {
        if (!allSteps) yield break;
        allSteps.Reset();
        allSteps.Steps.Clear();
        // The holders are transparent until their groups of steps fade them in.
        foreach (var holder in new[] { campaignBoxesHolder, seasonPointsHolder })
            if (holder && holder.Get<CanvasGroup>() is { } fade) fade.Alpha = 0;
        if (toSeason) Add(seasonPtRewardsGroup, seasonPtRewardsStep, () => FlyToSeason(evt));
        if (toBoxes) Add(beatCoinsGroup, beatCoinsStep, FlyToBoxes);
        if (totaliserFrontEnd.FindUnseenPoints().Count > 0) Add(totaliserPtsGroup, totaliserPtsStep, ShowPoints);
        yield return postResultsChainWithRewards!.Play(null, 1);
        MarkCoinsSeen();

        void Add(BaseChainStep? group, CoroutineChainStep? step, Func<IEnumerator> routine)
        {
            if (!group || !step) return;
            step.ActionCall = routine;
            allSteps.Steps.Add(group);
        }
    }

    /// <summary>
    /// Removes the played song from the list with an animation. Another animation can call this at a certain moment, before all earnings
    /// have been shown.
    /// </summary>
    public void FlowMotion_AnimateOutLatsPlayedSong(AnimSequencer.EventData moment)
    {
        if (songListElement) songListElement.TryAnimateOutLastPlaySong();
    }

    // A routine for each kind of earnings

    IEnumerator ShowPoints()
    {
        var steps = totaliserFrontEnd.FindUnseenPoints();
        CurrencyHUD? hud = null;
        yield return screenManager.GetScreen<CurrencyHUD>(loaded => hud = loaded);
        foreach (var step in steps)
        {
            if (!hud) break;
            var isFlying = true;
            hud.UpdateCurrency(step, Source, onComplete: () => isFlying = false, lockInteractions: true);
            while (isFlying && hud) yield return null;
        }
        transactionStepHelper.SendTransactionStepsSeenAudit(steps);
    }

    IEnumerator FlyToSeason(LiveOpsTotaliserEvent evt)
    {
        seasonPassTotalizer!.Register();
        yield return liveOpsEventsFrontEnd.AnimateSeasonPassXp(evt, Source);
        seasonPassTotalizer.Unregister();
    }

    IEnumerator FlyToBoxes() => campaignBoxes!.ShowCampaignBoxSlotRewards(Source);

    /// <summary>Marks coins for the record boxes as seen, even if all boxes are full.</summary>
    void MarkCoinsSeen()
    {
        transactionStepHelper.SendTransactionStepsSeenAudit([.. IntoBoxes]);
        List<CurrencyTransactionStep> coins = [.. userTransactions.GetUnseenSteps<CurrencyTransactionStep>()
            .Where(step => campaignGachaBoxesSystem.IsCurrencyForCampaignGachaBoxes(step.Currency))];
        transactionStepHelper.SendTransactionStepsSeenAudit(coins);
        var seen = coins.Select(static step => step.Currency).OfType<CurrencyDefinition>().Distinct();
        screenManager.UseScreen<CurrencyHUD>(this, hud => hud.UpdateCurrenciesToLastSeenValue(seen));
    }
}
