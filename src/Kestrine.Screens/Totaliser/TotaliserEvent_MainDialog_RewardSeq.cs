using System.Collections;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Screens.Boxes;
using Kestrine.Screens.Events;
using Kestrine.Screens.Rewards;
using Kestrine.Screens.Season;
using Quillon.UI.Animation.Chains;

namespace Kestrine.Screens.Totaliser;

/// <summary>
/// What a play for the event has brought: first its points, which move the ladder, then what counts for the season and the record boxes.
/// </summary>
public sealed class TotaliserEvent_MainDialog_RewardSeq : UIElement
{
    [Inject] readonly TransactionStepRewarderHelper transactionStepHelper = null!;
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly LiveOpsEventsFrontEnd liveOpsEventsFrontEnd = null!;
    [Inject] readonly LiveOpsTotaliserEventsFrontEnd totaliserFrontEnd = null!;
    [Inject] readonly UserTransactions userTransactions = null!;
    [Inject] readonly CampaignGachaBoxesSystem campaignGachaBoxesSystem = null!;

    [Authored] TotaliserEvent_SongListElement? songListElement = null;
    /// <summary>Brings the season's bar and the record boxes; backwards, they leave.</summary>
    [Authored] FlowMotion? showGains = null;
    [Authored] SceneObject? campaignBoxesHolder = null, seasonPointsHolder = null;
    [Authored] CampaignGachaBoxesElement? campaignBoxes = null;
    [Authored] SeasonLevelProgressBar? seasonPassTotalizer = null;
    /// <summary>Shown by what follows a play, and not before.</summary>
    [Authored] SceneObject[] startUpHideTargets = [];
    /// <summary>After a play that brought nothing.</summary>
    [Authored] FlowChain? postResultsChainNoRewards = null;

    UIRect Source => songListElement && songListElement.LastPlayedSongElement ? songListElement.LastPlayedSongElement.Rect : Rect;

    protected override void OnCreated()
    {
        foreach (var target in startUpHideTargets) target.Active = false;
    }

    public IEnumerator Play(LiveOpsTotaliserEvent evt, bool hasRewards)
    {
        if (hasRewards)
        {
            yield return ShowPoints(totaliserFrontEnd.FindUnseenPoints());
            yield return ShowOtherGains(evt);
        }
        else if (postResultsChainNoRewards) yield return postResultsChainNoRewards.PlayCoroutine();
    }

    /// <summary>For a motion's event, where the played song is to leave before all has been shown.</summary>
    public void FlowMotion_AnimateOutLatsPlayedSong(AnimSequencer.EventData moment)
    {
        if (songListElement) songListElement.TryAnimateOutLastPlaySong();
    }

    IEnumerator ShowPoints(List<CurrencyTransactionStep> steps)
    {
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

    IEnumerator ShowOtherGains(LiveOpsTotaliserEvent evt)
    {
        List<CampaignGachaBoxSlotTransactionStep> intoBoxes = [.. userTransactions.GetUnseenSteps<CampaignGachaBoxSlotTransactionStep>(
            RewardSource.SongEnd)];
        var toSeason = seasonPassTotalizer && liveOpsEventsFrontEnd.HasXpGainsInLastPlay(evt);
        var toBoxes = campaignBoxes && intoBoxes.Count > 0;
        GameObjectUtils.SetActiveIfExists(seasonPointsHolder, toSeason);
        GameObjectUtils.SetActiveIfExists(campaignBoxesHolder, toBoxes);
        if (toSeason || toBoxes) yield return FlyToSeasonAndBoxes(evt, toSeason);
        // Coins count as seen also where no box could take them.
        transactionStepHelper.SendTransactionStepsSeenAudit(intoBoxes);
        List<CurrencyTransactionStep> coins = [.. userTransactions.GetUnseenSteps<CurrencyTransactionStep>()
            .Where(step => campaignGachaBoxesSystem.IsCurrencyForCampaignGachaBoxes(step.Currency))];
        transactionStepHelper.SendTransactionStepsSeenAudit(coins);
        var seen = coins.Select(static step => step.Currency).OfType<CurrencyDefinition>().Distinct();
        screenManager.UseScreen<CurrencyHUD>(this, hud => hud.UpdateCurrenciesToLastSeenValue(seen));
        if (!toSeason && !toBoxes || !showGains) yield break;
        yield return new WaitSeconds(0.5);
        showGains.PlayBackwards();
    }

    IEnumerator FlyToSeasonAndBoxes(LiveOpsTotaliserEvent evt, bool toSeason)
    {
        if (showGains) yield return showGains.PlayCoroutine(SequenceEventActions.PlayFromStart);
        if (seasonPassTotalizer && toSeason)
        {
            seasonPassTotalizer.Register();
            yield return liveOpsEventsFrontEnd.AnimateSeasonPassXp(evt, Source);
            seasonPassTotalizer.Unregister();
        }
        if (campaignBoxes) yield return campaignBoxes.ShowCampaignBoxSlotRewards(Source);
    }
}
