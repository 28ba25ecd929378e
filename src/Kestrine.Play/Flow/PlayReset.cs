namespace Kestrine.Play.Flow;

/// <summary>Puts back to the song's beginning whatever follows its notes.</summary>
public sealed class PlayReset(
    BeatmapInstance beatmapInstance, BeatmapInstanceSetupCreator beatmapInstanceSetupCreator, BeatmapPlayer beatmapPlayer, GameSetup gameSetup,
    MutatorController mutators, RhythmGameTotaliserEventTilesSystem totaliserEventTilesSystem, GameInteractionController notes,
    VisibleInteractions visibleInteractions, IInteractionVisualFactory visualFactory, NoteTouches touches, NoteOutcomes outcomes, Misses misses,
    GameScoring gameScoring, StreakAnnouncer streak, TrackBeatLineView beatLines, RhythmGameHUD hud)
{
    /// <summary>For another try at the same song.</summary>
    public void ReloadNotes()
    {
        beatmapInstance.SetupWithBeatmap(gameSetup.BeatMap, gameSetup.BeatmapOverrideTemplate,
            beatmapInstanceSetupCreator.CreateBeatmapInstanceSetup(gameSetup.BeatMap));
        beatmapPlayer.Reset();
        misses.HideMarkers();
        misses.Clear();
        RebuildInteractions();
    }

    /// <summary>After the chart has changed, or for another try.</summary>
    public void RebuildInteractions()
    {
        beatmapInstance.Refresh();
        mutators.RebuildMutators();
        visibleInteractions.Notes.Clear();
        notes.CreateInteractions();
        gameScoring.InteractionsChanged(notes.Interactions);
        touches.Reset();
        gameScoring.ResetScore();
        hud.MarkScoreDirtyForNextFrame();
        outcomes.Reset();
        beatLines.Reset();
        visualFactory.UpdateVisualChangesForInteractions(notes.Interactions);
    }

    /// <summary>It counts as a play of its own.</summary>
    public void BeginNewPlay()
    {
        gameSetup.GenerateNewPlayId();
        totaliserEventTilesSystem.Reset();
        ResetScore();
    }

    /// <summary>For a play that begins: the score, the streak and everything that follows it.</summary>
    public void ResetScore()
    {
        gameScoring.ResetScore();
        hud.MarkScoreDirtyForNextFrame();
        streak.Reset();
    }
}
