namespace Kestrine.Play.Flow;

// What tools and chart authors can do to a running song.
public sealed partial class GameController
{
    public bool CanSkipSong => CurrentState == GameControllerState.Playing;
    /// <summary>
    /// Whether the song can be failed. Not once it has a result, nor while it rewinds: it would then go on beneath its results.
    /// </summary>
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

    /// <summary>For chart authors who want to hear the song from here on.</summary>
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
