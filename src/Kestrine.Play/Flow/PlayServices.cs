namespace Kestrine.Play.Flow;

/// <summary>
/// Binds the services for a play's notes, score and track. The caller's context still has to bind the <see cref="GameSetup"/>, the notes'
/// listener, their visuals, and the class that finds the touched point of the track.
/// </summary>
public static class PlayServices
{
    public static void BindNotesAndScoring(this DiContainer container)
    {
        container.Bind<Signal<RhythmGameDataChange_Event>>().Lazy();
        container.Bind<Signal<VisualIntensityChange_Event>>().Lazy();
        // The notifiers aren't lazy: no other class resolves them, but they have to listen to events from the start.
        container.Bind<RhythmGameDataChangeNotifier>();
        container.Bind<VisualIntensityChangeNotifier>();
        container.Bind<TrackSplineData>().Lazy();
        container.Bind<TrackSplineBeatmapData>().Lazy();
        container.Bind<RhythmGameTrackSkinProvider>().Lazy();
        container.Bind<RhythmGameTweakables>().Lazy();
        container.Bind<RhythmGameSplineSectionPool>().Lazy();
        container.Bind<MutatorController>().Lazy();
        container.Bind<InteractionDataCache>().Lazy();
        container.Bind<InteractionSoundPlayer>().Lazy();
        container.Bind<GameInteractionData>().Lazy();
        container.Bind<RhythmGameTotaliserEventTilesSystem>().Lazy();
        container.Bind<GameInteractionController>().Lazy();
        container.Bind<ScoringData>().Lazy();
        container.Bind<GameScoringUtils>().Lazy();
        container.Bind<GameSongStreakColorData>().Lazy();
        container.Bind<GameStreakColorController>().Lazy();
        container.Bind<GameScoring>().Lazy();
        container.Bind<HapticFeedback>().Lazy();
        container.Bind<HapticFeedbackController>().Lazy();
    }
}
