using System.Collections;
using Kestrine.Screens.Elements;
using Kestrine.Screens.Events;
using Kestrine.Screens.Rewards;

namespace Kestrine.Screens.Totaliser;

/// <summary>Tells the player that a totaliser event has ended, and gives them all rewards that they haven't claimed yet.</summary>
public sealed class TotaliserEvent_EndedDialog : UIDialog, IBackButtonHandler
{
    [Inject] readonly LiveOpsEventsFrontEnd eventsFrontEnd = null!;

    [Authored] TotaliserEvent_InfoElement infoElement = null!;
    [Authored] TotaliserEvent_IconElement? iconElement = null;
    [Authored] RewardElement? rewardPrefab = null;
    /// <summary>Buttons that close the dialog after claiming the rewards.</summary>
    [Authored] UIButton[] closeButtons = [];
    /// <summary>
    /// Has the states "hasRewards", "hasNoRewards" and "claiming". The last one is on while the player is getting the rewards.
    /// </summary>
    [Authored] FlowMultiToggle? state = null;

    LiveOpsTotaliserEvent totaliserEvent = null!;
    LocalPrefabPool<RewardElement>? rewards;
    Action? onCompleteCallback;
    bool isClaiming;

    [Inject]
    void Listen() => AddExits(() => OnBackButton(), closeButtons);

    /// <param name="onCompleteCallback">Called after the dialog has closed.</param>
    public void Setup(LiveOpsTotaliserEvent evt, Action? onCompleteCallback)
    {
        totaliserEvent = evt;
        this.onCompleteCallback = onCompleteCallback;
        infoElement.Setup(evt);
        if (iconElement) iconElement.Setup(evt);
        SetClaiming(false);
        if (!rewardPrefab) return;
        rewards ??= new(vantorFactory, rewardPrefab);
        rewards.ResetIndex();
        foreach (var index in evt.GetClaimableRewards()) rewards.GetNext()!.Setup(evt.TotaliserProgress.FindRewardToShow(index));
        rewards.HideRemaining();
    }

    void SetClaiming(bool isClaiming)
    {
        this.isClaiming = isClaiming;
        foreach (var button in closeButtons) button.Interactable = !isClaiming;
        if (!state) return;
        state["hasRewards"] = !isClaiming;
        state["hasNoRewards"] = false;
        state["claiming"] = isClaiming;
    }

    /// <summary>Claims the rewards and closes the dialog. All other ways to close it do the same.</summary>
    public bool OnBackButton()
    {
        if (!CanClose() || isClaiming) return true;
        SetClaiming(true);
        StartRoutine(ClaimAndClose());
        return true;
    }

    IEnumerator ClaimAndClose()
    {
        yield return eventsFrontEnd.ClaimAllRewardsTask(totaliserEvent);
        Close();
    }

    protected override void OnTransitionOutComplete()
    {
        base.OnTransitionOutComplete();
        var complete = onCompleteCallback;
        onCompleteCallback = null;
        complete?.Invoke();
    }
}
