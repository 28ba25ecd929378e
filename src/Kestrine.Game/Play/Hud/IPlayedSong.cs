namespace Kestrine.Game.Play.Hud;

/// <summary>What the HUD asks of the play around it.</summary>
public interface IPlayedSong
{
    double SongTime { get; }
    double SongCompleteTime { get; }
    /// <summary>Time has run out before the song began.</summary>
    void DisableBeingAbleToStartGamePlay();
}
