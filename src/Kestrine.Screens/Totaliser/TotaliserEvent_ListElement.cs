/*
 * Binds a totaliser event's progress to its list entry and leads from there to the event's
 * dialogs. Setup and SetupForAnimateIn both call Refresh, which reads the progress again, so the
 * entry is up to date each time. SetupForAnimateIn then also decides whether the main dialog opens
 * with its reward flow. The button listeners are added once on injection but read Event only when
 * clicked, so they act on the event held at that moment.
 */
using Kestrine.Screens.Elements;
using Kestrine.Screens.Events;
using Kestrine.Screens.Rewards;

namespace Kestrine.Screens.Totaliser;

/// <summary>
/// Shows a totaliser event on the Events tab, with its next and its last reward. After a play for this event, the event's dialog opens
/// automatically.
/// </summary>
public sealed class TotaliserEvent_ListElement : EventElement
{
    [Inject] readonly LiveOpsTotaliserEventsFrontEnd totaliserFrontEnd = null!;
    [Inject] readonly LiveOpsEventsFrontEnd liveOpsEventsFrontEnd = null!;
    [Inject] readonly ScreenManager screenManager = null!;

    [Authored] TotaliserEvent_InfoElement infoElement = null!;
    [Authored] TotaliserRewardElement nextReward = null!;
    [Authored] RewardElement finalReward = null!;
    [Authored] UIButton dialogBtn = null!, finalRewardBtn = null!;
    [Authored] RewardDetailsPopup? rewardDetailsPopup = null;
    /// <summary>Has the state "totaliserInProgress".</summary>
    [Authored] FlowMultiToggle state = null!;

    /// <summary>
    /// The cast throws if BaseEvent holds another kind of event, so this element only suits
    /// totaliser events.
    /// </summary>
    LiveOpsTotaliserEvent Event => (LiveOpsTotaliserEvent)BaseEvent;

    [Inject]
    void Listen()
    {
        dialogBtn.AddListener(() => totaliserFrontEnd.ShowMainDialog(Event, MainMenuState.Events));
        finalRewardBtn.AddListener(() =>
        {
            // The final reward is the last array entry: with 5 rewards, index 4. Refresh uses the
            // same index, so the popup describes the reward that is on display.
            var progress = Event.TotaliserProgress;
            TotaliserRewardsListElement.ShowDetails(
                screenManager, rewardDetailsPopup, progress, progress.Rewards.Length - 1, finalReward.Rect);
        });
    }

    public override void Setup(UIScreen eventScreen)
    {
        base.Setup(eventScreen);
        Refresh();
    }

    public override void SetupForAnimateIn(
        ParallelChainStep parentAnimationChain, MotionChainStep animateXpElementIn, MotionChainStep animateXpElementOut)
    {
        Refresh();
        ShowsRewards = liveOpsEventsFrontEnd.IsLastPlayedEvent(Event);
        if (!ShowsRewards) return;
        var played = liveOpsEventsFrontEnd.LastStartedBeatmapForEvent;
        // The last started beatmap is passed on only if this event confirms it as its own last
        // play; otherwise the flow gets null and still opens.
        totaliserFrontEnd.ShowMainDialogRewardFlow(Event, Event.IsLastPlayedBeatmap(played) ? played : null);
    }

    public override void HandleAudioFocusStart()
    {
        base.HandleAudioFocusStart();
        totaliserFrontEnd.PlaySongIfSilent(Event);
    }

    void Refresh()
    {
        var progress = Event.TotaliserProgress;
        infoElement.Setup(Event);
        nextReward.Setup(Event, progress.GetRewardIndexWorkingTowards(), progress.TotalPointsCollected, null);
        finalReward.Setup(progress.FindRewardToShow(progress.Rewards.Length - 1));
        state["totaliserInProgress"] = !Event.IsTotaliserComplete;
    }
}
