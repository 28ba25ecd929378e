namespace Kestrine.Play.Flow;

// Functions for tools and chart authors, which control a running song.
public sealed partial class GameController
{
    public bool CanSkipSong => CurrentState == GameControllerState.Playing;
    /// <summary>
    /// Whether a tool can make the song fail. This isn't possible if the song already has a result. It isn't possible during a rewind
    /// either: the song would continue behind the results screen.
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

    /// <summary>Moves the song to this time, so that chart authors can listen from there.</summary>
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
