namespace Kestrine.Game.App;

/// <summary>Tells whether a song is being played, or its results are still shown. The session mustn't be ended during that time.</summary>
public interface IPlayStatus
{
    bool IsUnderWay { get; }
}
