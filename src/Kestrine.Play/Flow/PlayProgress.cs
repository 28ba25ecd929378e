namespace Kestrine.Play.Flow;

/// <summary>The state of a play and the time in its song. Only the game controller changes the state; all other classes read it.</summary>
public sealed class PlayProgress(BeatmapPlayer beatmapPlayer, GameSetup gameSetup)
{
    double mockedSongTime;

    public GameControllerState State { get; set; }
    public bool InStateForIntroInteractions => State is GameControllerState.TutorialPopups or GameControllerState.SongIntro;
    /// <summary>Whether notes on the track are waiting until fingers rest on them.</summary>
    public bool IsWaitingForFingers => State is GameControllerState.SongIntro or GameControllerState.WaitingForInputOnInteractions;

    /// <summary>Whether a tool runs through the song, faster than its music.</summary>
    public bool IsAutoCompleting => gameSetup.Behaviour == GameSetup.GameBehaviour.StartAndAutoComplete;
    public double SongTime => IsAutoCompleting ? mockedSongTime : beatmapPlayer.SongTime;

    public void Tick() => mockedSongTime = State == GameControllerState.Playing ? mockedSongTime + 0.2f : 0;
}
