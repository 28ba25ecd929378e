namespace Quillon.UI.Animation.Custom;

/// <summary>Invokes a callback once, when its step begins.</summary>
public sealed class TriggerActionCustomAction : UIAnimCustomActionComponent
{
    bool actionCalled;

    public Action? Action { get; set; }

    public override void ResetToCache() => actionCalled = false;
    public override void PrepareState() { }

    public override void PerformAction(float easedValue)
    {
        // Without a callback the flag stays unset, so one assigned later still runs.
        if (actionCalled || Action is null) return;
        // Set before the call, so that a callback re-entering this method isn't invoked twice.
        actionCalled = true;
        Action();
    }
}
