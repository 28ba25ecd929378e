namespace Kestrine.Game.Widgets.Currencies;

/// <summary>What a counter looks like that fills up to a reward.</summary>
public sealed class SessionTotalizerElementState : TypedFlowMultiToggle<SessionTotalizerElementState.State>
{
    public enum State { Filling, Complete, ReadyToOpen, Opening, ReadyToCollect }
}
