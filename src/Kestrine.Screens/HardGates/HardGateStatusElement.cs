using Kestrine.Game.Widgets.Countdowns;

namespace Kestrine.Screens.HardGates;

/// <summary>At home: how long the player may play on with all boxes full, or that one has to be opened first.</summary>
public sealed class HardGateStatusElement : UIElement
{
    const double SecondsBetweenLooks = 0.2;

    [Inject] readonly Kestrine.Rules.Conditions.HardGates hardGates = null!;

    [Authored] SceneObject passActive = null!;
    [Authored] SceneObject hardGated = null!;
    [Authored] TimeLeftElement timeLeftElement = null!;
    [Authored] FlowMotion boughtAnimation = null!;

    DateTime shownExpiry;
    double nextLookTime;

    [Inject]
    void Hide() => passActive.Active = hardGated.Active = false;

    protected override void OnUpdate()
    {
        if (Time.Now < nextLookTime) return;
        nextLookTime = Time.Now + SecondsBetweenLooks;
        var isActive = hardGates.HasActiveHardGatePassNow();
        passActive.Active = isActive;
        hardGated.Active = !isActive && hardGates.IsUserHardGated();
        if (!isActive || hardGates.HardGatePassExpiryTime == shownExpiry) return;
        shownExpiry = hardGates.HardGatePassExpiryTime;
        timeLeftElement.Show(shownExpiry, "hard-gate-pass-left");
        boughtAnimation.PlayFromStart();
    }
}
