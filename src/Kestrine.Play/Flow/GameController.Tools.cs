namespace Kestrine.Play.Flow;

// What tools do to a running song, and those who write its chart.
public sealed partial class GameController
{
    public bool CanSkipSong => CurrentState == GameControllerState.Playing;
    /// <summary>Not once it has a result. One that goes back to play on from there would do so beneath its results.</summary>
    public bool CanFailSong =>
        CurrentState is not (GameControllerState.Failed or GameControllerState.RewindForMiss or >= GameControllerState.Results)
        && !(CurrentState == GameControllerState.Paused && isResuming);

    public void SkipToEndOfSong() => Skip(0);
    public void SkipToNearlyEndOfSong() => Skip(-2);

    void Skip(double offsetFromEnd)
    {
        if (!CanSkipSong) return;
        waitingSong.NeverStop();
        notes.SkipTo(beatmapPlayer.InteractionsEndTime + offsetFromEnd);
        beatmapPlayer.SkipToEnd(offsetFromEnd);
    }

    public void SkipAhead(float amount)
    {
        waitingSong.NeverStop();
        notes.SkipTo(SongTime + amount);
        beatmapPlayer.SkipAhead(amount);
    }

    public void PauseMusic()
    {
        Post(Audio.PauseBeatmapEditorMusic);
        beatmapPlayer.SetPlaying(false);
    }

    public void ResumeMusic()
    {
        Post(Audio.ResumeBeatmapEditorMusic);
        beatmapPlayer.SetPlaying(true);
    }

    /// <summary>For somebody who writes a chart and wants to hear how it goes from here.</summary>
    public void SkipToTimeForBeatmapEditor(float time)
    {
        beatmapPlayer.SkipToTime(time);
        reset.RebuildInteractions();
        notes.LeaveOutUntil(time);
        beatmapPlayer.SetPlaying(true);
        beatmapPlayer.Update();
    }

    public void OverrideInteractionGradingType(InteractionGradingType type) => gameInteractionData.OverrideInteractionGradingType(type);
}
