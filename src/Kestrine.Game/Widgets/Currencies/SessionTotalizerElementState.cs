namespace Kestrine.Game.Widgets.Currencies;

/// <summary>The visual states of a counter that fills up until a reward is reached.</summary>
public sealed class SessionTotalizerElementState : TypedFlowMultiToggle<SessionTotalizerElementState.State>
{
    public enum State { Filling, Complete, ReadyToOpen, Opening, ReadyToCollect }
}
