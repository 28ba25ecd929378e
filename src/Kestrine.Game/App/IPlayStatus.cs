namespace Kestrine.Game.App;

/// <summary>Says whether a song is being played, or its result is still on show. Nothing ends the session meanwhile.</summary>
public interface IPlayStatus
{
    bool IsUnderWay { get; }
}
