namespace Kestrine.Game.UI.Controls;

/// <summary>How a button looks. Each state has an animation of its own, and several can be on at once.</summary>
public sealed class UIButtonState : TypedFlowMultiToggle<UIButtonState.State>
{
    public enum State { Pressed, Disabled, Locked, DisabledPressed, LockedPressed, Roostered, Shiney, LoadingSpinner }
}
