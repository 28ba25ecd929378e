namespace Kestrine.Game.UI.Controls;

/// <summary>The visual states of a button. Each has its own animation, and several can be active at the same time.</summary>
public sealed class UIButtonState : TypedFlowMultiToggle<UIButtonState.State>
{
    public enum State { Pressed, Disabled, Locked, DisabledPressed, LockedPressed, Roostered, Shiney, LoadingSpinner }
}
