namespace Kestrine.Play.Flow;

/// <summary>Where a play stands: what it is doing, and the time in its song. The controller moves it on, all other parts read it.</summary>
public sealed class PlayProgress(BeatmapPlayer beatmapPlayer, GameSetup gameSetup)
{
    double mockedSongTime;

    public GameControllerState State { get; set; }
    public bool InStateForIntroInteractions => State is GameControllerState.TutorialPopups or GameControllerState.SongIntro;
    /// <summary>Notes on the track wait until fingers rest on them.</summary>
    public bool IsWaitingForFingers => State is GameControllerState.SongIntro or GameControllerState.WaitingForInputOnInteractions;

    /// <summary>A tool runs through the song, faster than its music.</summary>
    public bool IsAutoCompleting => gameSetup.Behaviour == GameSetup.GameBehaviour.StartAndAutoComplete;
    public double SongTime => IsAutoCompleting ? mockedSongTime : beatmapPlayer.SongTime;

    public void Tick() => mockedSongTime = State == GameControllerState.Playing ? mockedSongTime + 0.2f : 0;
}
