using Kestrine.Game.Widgets.Countdowns;

namespace Kestrine.Screens.HardGates;

/// <summary>At home: how long the player may play on with all boxes full, or that one has to be opened first.</summary>
public sealed class HardGateStatusElement : UIElement
{
    const double SecondsBetweenLooks = 0.2;

    [Inject] readonly Kestrine.Rules.Boxes.HardGates hardGates = null!;
    [Inject] readonly IMorvicTime morvicTime = null!;
    [Inject] readonly GameCanvas gameCanvas = null!;
    [Inject] readonly GameConfig gameConfig = null!;

    [Authored] SceneObject? passActive = null;
    [Authored] SceneObject? hardGated = null;
    [Authored] TimeLeftElement? timeLeftElement = null;
    /// <summary>For a new pass, and for time on top of one that runs.</summary>
    [Authored] FlowMotion? boughtAnimation = null, boughtStackedAnimation = null;
    /// <summary>How much time it is. Either animation can show it.</summary>
    [Authored] TamberText? boughtDeltaAmount = null;
    /// <summary>"passActive", "passInactive", "hardGated", "noPassNoGates" while boxes could still fill up, and "notHardGatable".</summary>
    [Authored] FlowMultiToggle? state = null;

    /// <summary>Null until the first look: what the player has had before is no news.</summary>
    DateTime? shownExpiry;
    DateTime countedTo;
    double nextLookTime;

    [Inject]
    void Hide()
    {
        GameObjectUtils.SetActiveIfExists(passActive, false);
        GameObjectUtils.SetActiveIfExists(hardGated, false);
    }

    protected override void OnUpdate()
    {
        if (Time.Now < nextLookTime) return;
        nextLookTime = Time.Now + SecondsBetweenLooks;
        var (isActive, expiry) = (hardGates.HasActiveHardGatePassNow(), hardGates.HardGatePassExpiryTime);
        // It is celebrated when the player can see it.
        if (isActive && shownExpiry != null && expiry != shownExpiry && gameCanvas.ShowingDialogs) return;
        var before = shownExpiry;
        shownExpiry = expiry;
        var isStacked = boughtStackedAnimation && isActive && expiry != before && before > morvicTime.ExecutionTimestamp;
        // What comes on top is added once the player has seen how much it is.
        if (!isStacked && !(boughtStackedAnimation && boughtStackedAnimation.IsPlaying)) FlowMotion_UpdateToLatestState();
        if (expiry == before || before is not { } last) return;
        // It has run out before it could be seen.
        if (!isActive && gameConfig.FeatureFlags.v15_unlimitedPlayButtonFix) return;
        var gained = expiry - (last > morvicTime.ExecutionTimestamp ? last : morvicTime.ExecutionTimestamp);
        UIUtils.TrySetLoc(boughtDeltaAmount, TamberLang.GetTranslator("hard-gate-pass-gained").Bind("time", gained));
        var celebration = isStacked ? boughtStackedAnimation : boughtAnimation;
        if (celebration) celebration.PlayFromStart();
    }

    public void FlowMotion_UpdateToLatestState()
    {
        var isActive = hardGates.HasActiveHardGatePassNow();
        var isGated = !isActive && hardGates.IsUserHardGated();
        GameObjectUtils.SetActiveIfExists(passActive, isActive);
        GameObjectUtils.SetActiveIfExists(hardGated, isGated);
        if (state) ShowState(isActive, isGated);
        if (!isActive || !timeLeftElement || countedTo == hardGates.HardGatePassExpiryTime) return;
        countedTo = hardGates.HardGatePassExpiryTime;
        timeLeftElement.Show(countedTo, "hard-gate-pass-left");
    }

    void ShowState(bool isActive, bool isGated)
    {
        var canGate = hardGates.UserCampaignCanGetIntoHardGateSituation();
        state!["passActive"] = isActive;
        state["passInactive"] = !isActive;
        state["hardGated"] = isGated;
        state["noPassNoGates"] = !isActive && !isGated && canGate;
        state["notHardGatable"] = !isActive && !isGated && !canGate;
    }
}
