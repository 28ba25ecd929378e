namespace Kestrine.Game.Widgets.Songs;

/// <summary>The visual states that distinguish a song's deluxe version from its regular one.</summary>
public sealed class SongTypeElementState : TypedFlowMultiToggle<SongTypeElementState.State>
{
    public enum State { IsRegular, IsDeluxe }
}
