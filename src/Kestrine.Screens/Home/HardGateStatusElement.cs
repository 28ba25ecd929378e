using System.Collections;
using Kestrine.Game.Widgets.Countdowns;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Home;

/// <summary>Shows on the home screen how long the player can go on playing with full boxes, or that a box has to be opened first.</summary>
public sealed class HardGateStatusElement : UIElement
{
    [Inject] readonly Kestrine.Rules.Boxes.HardGates hardGates = null!;
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;

    [Authored] SceneObject? passActive = null;
    [Authored] SceneObject? hardGated = null;
    [Authored] TimeLeftElement? timeLeftElement = null;
    /// <summary>Played for a new pass, and for time that is added to a running pass.</summary>
    [Authored] FlowMotion? boughtAnimation = null, boughtStackedAnimation = null;
    /// <summary>
    /// The time that was added to the pass. Both <see cref="boughtAnimation"/> and <see cref="boughtStackedAnimation"/> can show it.
    /// </summary>
    [Authored] TamberText? boughtDeltaAmount = null;
    /// <summary>
    /// Either "passActive" or "passInactive" is on. Without an active pass, one more state is on: "hardGated" while full boxes keep the
    /// player from playing, "noPassNoGates" if this can still happen, or "notHardGatable" if it can't.
    /// </summary>
    [Authored] FlowMultiToggle? state = null;

    bool hardGateStateInvalidated = true, wasActive, shouldShowStackedAnimation;

    [Inject]
    void Listen(
        Signal<HardGatePassTimeAddedEvent> timeAdded, Signal<RefreshCampaignGachaBoxVisuals> boxesChanged,
        Signal<PlaySongScreenAnimationEnd> homeIsThere)
    {
        GameObjectUtils.SetActiveIfExists(passActive, false);
        GameObjectUtils.SetActiveIfExists(hardGated, false);
        timeAdded.Add(_ =>
        {
            LookAgain();
            FlowMotion_UpdateToLatestState();
        }, this);
        boxesChanged.Add(_ => LookAgain(), this);
        homeIsThere.Add(_ => LookAgain(), this);
    }

    void LookAgain()
    {
        Enabled = true;
        hardGateStateInvalidated = true;
    }

    protected override void OnStarted() => ShowTimeLeft(hardGates.HardGatePassExpiryTime);

    /// <summary>Stops updating while there is no pass, since nothing changes by itself then.</summary>
    protected override void OnUpdate()
    {
        UpdateState();
        Enabled = wasActive;
    }

    public void FlowMotion_UpdateToLatestState()
    {
        ShowTimeLeft(hardGates.HardGatePassExpiryTime);
        UpdateState();
    }

    void UpdateState()
    {
        var isActive = hardGates.HasActiveHardGatePassNow();
        if (isActive == wasActive && !hardGateStateInvalidated) return;
        wasActive = isActive;
        hardGateStateInvalidated = false;
        var isGated = !isActive && hardGates.IsUserHardGated();
        GameObjectUtils.SetActiveIfExists(passActive, isActive);
        GameObjectUtils.SetActiveIfExists(hardGated, isGated);
        if (!state) return;
        var canGate = hardGates.UserCampaignCanGetIntoHardGateSituation();
        state["passActive"] = isActive;
        state["passInactive"] = !isActive;
        state["hardGated"] = isGated;
        state["noPassNoGates"] = !isActive && !isGated && canGate;
        state["notHardGatable"] = !isActive && !isGated && !canGate;
    }

    void ShowTimeLeft(DateTime end)
    {
        if (timeLeftElement) timeLeftElement.Show(end, "hard-gate-pass-left");
    }

    /// <summary>Shows the time that was left before <paramref name="duration"/> was added. The animation then adds it.</summary>
    public void PrepareToShowBoughtAnimation(TimeSpan duration)
    {
        if (!CanShowBought) return;
        shouldShowStackedAnimation = duration < hardGates.HardGatePassTimeLeft;
        if (shouldShowStackedAnimation)
        {
            ShowTimeLeft(hardGates.HardGatePassExpiryTime - duration);
            return;
        }
        if (!boughtAnimation) return;
        ShowTimeLeft(hardGates.HardGatePassExpiryTime);
        if (!boughtAnimation.IsCreated && featureFlags.v26_unlimitedPlayCreateAnimation) boughtAnimation.Create(invokeReset: false);
        boughtAnimation.Skip();
        boughtAnimation.SetPosition(0);
    }

    /// <summary>Returns null if there is no animation to wait for, since the pass has already expired.</summary>
    public Routine? PlayBoughtAnimation(TimeSpan duration) => CanShowBought ? StartRoutine(PlayBought(duration)) : null;

    bool CanShowBought => !gameConfig.FeatureFlags.v15_unlimitedPlayButtonFix || hardGates.HasActiveHardGatePassNow();

    IEnumerator PlayBought(TimeSpan duration)
    {
        UIUtils.TrySetLoc(boughtDeltaAmount, TamberLang.GetTranslator("hard-gate-pass-gained").Bind("time", duration));
        var motion = shouldShowStackedAnimation && boughtStackedAnimation ? boughtStackedAnimation : boughtAnimation;
        if (motion)
            using (eventBus.LockInteraction("ShowHardGatePassBought"))
                yield return motion.PlayCoroutine(SequenceEventActions.PlayFromStart);
        FlowMotion_UpdateToLatestState();
    }
}
