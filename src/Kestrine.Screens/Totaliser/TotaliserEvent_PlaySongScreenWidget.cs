using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Screens.Elements;
using Kestrine.Screens.Events;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Rewards;

namespace Kestrine.Screens.Totaliser;

/// <summary>
/// Shows a totaliser event on the home screen: the progress towards the next reward, and the number of rewards that can be claimed.
/// </summary>
public sealed class TotaliserEvent_PlaySongScreenWidget : BasePlaySongScreenEventWidget
{
    [Inject] readonly LiveOpsTotaliserEventsFrontEnd totaliserFrontEnd = null!;
    [Inject] readonly UserRoostersClient userRoosters = null!;
    [Inject] readonly Signal<TotaliserEventRewardClaimedEvent> rewardClaimed = null!;
    [Inject] readonly PlaySongScreenModel playSongScreenModel = null!;
    [Inject] readonly Signal<PlaySongScreenSetSongEvent> songChanged = null!;
    [Inject] readonly CurrencyCollector currencyCollector = null!;
    [Inject] readonly TransactionStepRewarderHelper rewardHelper = null!;

    [Authored] TotaliserEvent_CurrencyTotaliser? totaliserElement = null;
    [Authored] TotaliserEvent_InfoElement infoElement = null!;
    /// <summary>Visible if the player hasn't opened the event yet.</summary>
    [Authored] SceneObject isNewEvtGO = null!;

    LiveOpsTotaliserEvent? totaliserEvent;

    [Inject]
    void Listen() => rewardClaimed.Add(_ => ShowState(), this);

    public override void Setup(IBaseLiveOpsEvent evt)
    {
        totaliserEvent = (LiveOpsTotaliserEvent)evt;
        infoElement.Setup(totaliserEvent);
    }

    public override void TransitionIn()
    {
        if (totaliserEvent == null) return;
        var beatmap = playSongScreenModel.CurrentBeatmapTemplate;
        var wasOnOffer = totaliserEvent.IsBeatmapActive(beatmap);
        if (totaliserFrontEnd.TryRefreshSongsIfRequired(totaliserEvent, ignoreUILocks: true, ignoreDialogs: false)
            && totaliserEvent.IsBeatmapActive(beatmap) != wasOnOffer)
            songChanged.Dispatch(new(beatmap));
        if (totaliserElement)
        {
            totaliserElement.Setup(totaliserEvent);
            totaliserElement.RegisterCurrency();
        }
        ShowState();
    }

    public override void TransitionOut()
    {
        if (totaliserElement) totaliserElement.UnregisterCurrency();
    }

    protected override void OnEnabled() => ShowState();

    void ShowState()
    {
        if (totaliserEvent == null) return;
        if (totaliserElement) totaliserElement.UpdateState();
        isNewEvtGO.Active = totaliserEvent.TotaliserProgress.FindNumClaimableRewards() < 1
            && userRoosters.Contains(LiveOpsEventUtils.GetEventStartedRoosterQueryFor(totaliserEvent));
    }

    protected override void OnBtnClicked()
    {
        totaliserFrontEnd.ShowMainDialog(totaliserEvent!, MainMenuState.PlaySong);
        isNewEvtGO.Active = false;
    }

    public override IEnumerator ShowRewards(PlaySongScreen playSongScreen)
    {
        // Points from a song are excluded, since they are shown together with the song's coins.
        var points = totaliserFrontEnd.FindUnseenPoints().FindAll(static step => step.ParentTransaction.Source != RewardSource.SongEnd);
        yield return currencyCollector.SpendCurrencies(playSongScreen.CurrencyRewardSourceRect, points, waitUntilComplete: true);
        rewardHelper.SendTransactionStepsSeenAudit(points);
    }
}
