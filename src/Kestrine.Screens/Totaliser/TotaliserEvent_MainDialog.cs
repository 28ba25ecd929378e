using System.Collections;
using Kestrine.Game.Sound;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Screens.Elements;
using Kestrine.Screens.Events;

namespace Kestrine.Screens.Totaliser;

/// <summary>
/// The dialog of a totaliser event. It shows the event's rewards and songs, and offers boosters. It closes when the event ends.
/// </summary>
public sealed class TotaliserEvent_MainDialog : UIDialog
{
    [Inject] readonly LiveOpsTotaliserEventsFrontEnd totaliserFrontEnd = null!;
    [Inject] readonly LiveOpsEventsFrontEnd liveOpsEventsFrontEnd = null!;
    [Inject] readonly Kestrine.Rules.Boxes.HardGates hardGates = null!;
    [Inject] readonly KestrineAudioState kestrineAudioState = null!;

    [Authored] TotaliserEvent_InfoElement infoElement = null!;
    /// <summary>Counters for all currencies that the player can win here, except the event's points.</summary>
    [Authored] CurrencyTotalizerElement[] currencyTotalizers = [];
    [Authored] TotaliserEvent_CurrencyTotaliser rewardsListElement = null!;
    [Authored] TotaliserRewardsListElement? rewardListToUpdate = null;
    [Authored] TotaliserEvent_SongListElement? songListElement = null;
    [Authored] TotaliserEvent_MainDialog_RewardSeq? rewardSeq = null;
    [Authored] UIButton infoBtn = null!, buyBoostButton = null!;
    [Authored] UIButton[] closeBtns = [];
    /// <summary>Has the states "eventBoostsOwned" and "shouldShowBottomBoostBuyButton".</summary>
    [Authored] FlowMultiToggle? state = null;
    [Authored] TamberText? boostersLeft = null;
    /// <summary>Shows the booster's icon and how many boosters the player has.</summary>
    [Authored] CostElement? boostBannerCostElement = null;
    [Authored] FlowMotion? boostPurchasedAnim = null, boostUsedAnim = null;
    [Authored] uint boostPurchasedAudioEvent = 0;

    /// <summary>
    /// The trigger for a tutorial that starts after a claimed reward was shown. Nothing happens if there is no such tutorial.
    /// </summary>
    [Authored] string ftueRewardingCompleteId = "";

    LiveOpsTotaliserEvent? totaliserEvent;
    bool postResults, hasRewardsToShow, isDoingPreSongAnimation;
    Action? closeCallback;

    [Inject]
    void Listen(Signal<HardGatePassTimeAddedEvent> passTimeAdded)
    {
        passTimeAdded.Add(_ =>
        {
            if (State is ScreenState.Active or ScreenState.TransitioningIn) RefreshSongs();
        }, this);
        AddExits(closeBtns);
        infoBtn.AddListener(() => totaliserFrontEnd.ShowInfoDialog(totaliserEvent!));
        buyBoostButton.AddListener(() =>
        {
            var hadBoosters = totaliserEvent!.NumberBoostersLeft > 0;
            totaliserFrontEnd.ShowBoostBundle(totaliserEvent.Template, () => BoostPurchaseDialogFinished(hadBoosters));
        });
    }

    void BoostPurchaseDialogFinished(bool hadBoosters)
    {
        if (!this) return;
        Refresh();
        // If the player already had boosters, only the number changes.
        if (hadBoosters || totaliserEvent!.NumberBoostersLeft < 1) return;
        if (boostPurchasedAnim) boostPurchasedAnim.PlayFromStart();
        if (boostPurchasedAudioEvent != 0)
            eventBus.Fire(new PostAudioTrigger(Config.AudioConfig.GetAudioTriggerById(boostPurchasedAudioEvent)));
    }

    /// <param name="closeCallback">Called when the dialog closes, no matter why.</param>
    public void Setup(LiveOpsTotaliserEvent evt, bool postResults, bool hasRewardsToShow, Action? closeCallback)
    {
        totaliserEvent = evt;
        this.postResults = postResults;
        this.hasRewardsToShow = hasRewardsToShow;
        this.closeCallback = closeCallback;
        infoElement.Setup(evt);
        rewardsListElement.Setup(evt, ClaimClicked);
        if (songListElement) songListElement.Setup(evt);
        Refresh();
    }

    public void Refresh()
    {
        UIUtils.TrySetLoc(boostersLeft, totaliserEvent!.NumberBoostersLeft);
        if (boostBannerCostElement)
            boostBannerCostElement.Initialise(
                gameConfig!.LiveOpsTotaliserEventSettings.boostersCurrency, totaliserEvent.NumberBoostersLeft);
        buyBoostButton.Object.Active = !totaliserEvent.IsTotaliserComplete;
        UpdateState();
    }

    public void UpdateState()
    {
        if (!state) return;
        state["eventBoostsOwned"] = totaliserEvent!.NumberBoostersLeft > 0;
        state["shouldShowBottomBoostBuyButton"] = totaliserEvent.NumberBoostersLeft < 1;
    }

    void RefreshSongs()
    {
        if (songListElement) songListElement.RefreshElements(paidToRefresh: false);
    }

    /// <summary>Adds the last played song to the list until its points have been shown. The event itself has already replaced it.</summary>
    public void AddLastPlayedSongToAnimate(BeatmapTemplate? beatmap)
    {
        if (beatmap != null && songListElement) songListElement.AddLastPlayedSongAndAnimateOut(beatmap);
    }

    protected override IEnumerator TransitionIn()
    {
        kestrineAudioState.ChangeMenuAudioSubFlowState(eMenuAudioSubFlowState.LiveOpsTotaliserScreen);
        yield return base.TransitionIn();
        rewardsListElement.RegisterCurrency();
        WithCurrencyHUD(hud => hud.RegisterTotalizers(currencyTotalizers));
        if (!postResults) yield break;
        if (rewardSeq)
            yield return hasRewardsToShow ? rewardSeq.PlayPostSongRewardFlow(totaliserEvent!) : rewardSeq.PlayPostSongFlowNoRewards();
        // The last play was needed until now to find its season points. It is cleared at once, since the next play may begin soon.
        liveOpsEventsFrontEnd.ClearLastStartedRhythmGame();
        if (songListElement) songListElement.TryAnimateOutLastPlaySong();
    }

    protected override IEnumerator TransitionOut()
    {
        kestrineAudioState.ChangeMenuAudioSubFlowState(
            totaliserFrontEnd.OpenedFrom == MainMenuState.PlaySong ? eMenuAudioSubFlowState.PlayTab : eMenuAudioSubFlowState.EventsTab);
        // If the dialog closes because a song starts, it will open again after the play.
        if (!kestrineAudioState.IsMenuLoaded)
            kestrineAudioState.SetForceMenuAudioSubFlowStateOnceLoaded(eMenuAudioSubFlowState.LiveOpsTotaliserScreen);
        rewardsListElement.UnregisterCurrency();
        WithCurrencyHUD(hud => hud.UnregisterTotalizers(currencyTotalizers));
        yield return base.TransitionOut();
    }

    void WithCurrencyHUD(Action<CurrencyHUD> use) => screenManager!.UseScreen(this, use);

    public override void Close(Action? onComplete = null)
    {
        isDoingPreSongAnimation = false;
        if (boostUsedAnim && boostUsedAnim.IsPlaying)
        {
            boostUsedAnim.Rewind(false);
            boostUsedAnim.Pause();
        }
        base.Close(onComplete);
        var closed = closeCallback;
        closeCallback = null;
        closed?.Invoke();
    }

    protected override void OnUpdate()
    {
        if (State != ScreenState.Active || totaliserEvent == null) return;
        if (totaliserEvent.CanEndEventNow())
        {
            Close();
            return;
        }
        if (totaliserFrontEnd.TryRefreshSongsIfRequired(totaliserEvent, ignoreUILocks: false, ignoreDialogs: true)) RefreshSongs();
        if (rewardListToUpdate) rewardListToUpdate.UpdateMilestoneIfRequired();
    }

    public void ClaimClicked(TotaliserRewardElement element)
    {
        coroutineRunner.StartCoroutine(totaliserFrontEnd.ClaimTotaliserReward(
            totaliserEvent!, element, TriggerRewardingCompleteFtueTrigger));
        element.UpdateState(null, CurrencyTotaliserSource.FromCode);
        rewardsListElement.UpdateState();
    }

    public void TriggerRewardingCompleteFtueTrigger()
    {
        if (ftueRewardingCompleteId != "")
            ftueTriggerDispatcher?.Dispatch(new(FtueTriggerEventType.OnTriggerableEntered, ftueRewardingCompleteId, createResult: true));
    }

    /// <summary>Shows how a booster is used if the player has one, and then calls onComplete, which starts the song.</summary>
    public void DisplayAnimationsWhenEventSongSelected(Action onComplete)
    {
        if (isDoingPreSongAnimation) return;
        isDoingPreSongAnimation = true;
        StartRoutine(Display());

        IEnumerator Display()
        {
            using (eventBus.LockInteraction("totaliserBoostAnim"))
            {
                try
                {
                    // If all boxes are full, the song can't start, and no booster is used.
                    if (totaliserEvent!.NumberBoostersLeft > 0 && !hardGates.IsUserHardGated()
                        && boostUsedAnim && boostUsedAnim.IsActiveAndEnabled)
                    {
                        liveOpsEventsFrontEnd.SuspendEndingOfEventsWhileGoingIntoRhythmGame();
                        yield return boostUsedAnim.PlayCoroutine(SequenceEventActions.PlayFromStart);
                        // The dialog has closed during the animation because the event has ended.
                        if (!isDoingPreSongAnimation) yield break;
                    }
                }
                finally
                {
                    liveOpsEventsFrontEnd.ResetEndingOfEventsWhileGoingIntoRhythmGame();
                    isDoingPreSongAnimation = false;
                }
                onComplete();
            }
        }
    }
}
