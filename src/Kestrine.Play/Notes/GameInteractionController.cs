/*
 * Owns the notes of a play, from their creation out of the chart to their disposal.
 * CreateInteractions must run first: it fills the note list and a sorted list of scoring times,
 * and resets the position in that list. TickLogic then walks through the scoring times that have
 * passed since the last call and updates all notes at each of them, while TickVisuals only moves
 * the notes to the current time. The scores stay in the notes, from which the analytics are
 * summed.
 */
namespace Kestrine.Play.Notes;

/// <summary>
/// Creates a chart's notes and updates them. If a frame takes long, the notes are updated several times, once for each moment at which a
/// note can score.
/// </summary>
public sealed class GameInteractionController(
    DiInjector injector, TrackSplineData trackSplineData, TrackSplineBeatmapData trackSplineBeatmapData, BeatmapInstance beatmapInstance,
    DeviceSettings deviceSettings, GameConfig gameConfig, FeatureFlags featureFlags, ScoringData scoringData,
    GameInteractionData gameInteractionData, RhythmGameTotaliserEventTilesSystem totaliserEventTilesSystem,
    [Inject(Optional = true)] MusicPlayerPlaybackTime? musicPlayerPlaybackTime)
{
    /// <summary>If two scoring times are less than this many seconds apart, the notes are only updated at the earlier one.</summary>
    const double ShortestStep = 0.01f;

    readonly List<double> interactionScoringTimes = [];
    /// <summary>
    /// The last time is kept to notice when the song goes back. The minimum value of skippedTo
    /// means that nothing has been skipped.
    /// </summary>
    double lastSongTime, skippedTo = double.MinValue;
    /// <summary>
    /// Index of the first scoring time that hasn't been processed yet.
    /// </summary>
    int nextSongTimeIndex;

    public List<Interaction> Interactions { get; } = [];
    /// <summary>The notes on which the player's thumbs rest before the song.</summary>
    public List<Interaction> IntroInteractions { get; } = [];
    public int InteractionCount => Interactions.Count;
    /// <summary>The song time after which touches can't change the result any more.</summary>
    public double LatestTimeReleventToInteractions { get; private set; }
    /// <summary>The number of the chart's checkpoint stars that could be placed on a note.</summary>
    public int NumStages { get; private set; }

    /// <summary>Called when the song jumps ahead. All notes before the new time count as played perfectly.</summary>
    public void SkipTo(double songTime) => skippedTo = songTime;

    /// <summary>
    /// A note that starts exactly at the skipped time counts as skipped, whereas LeaveOutUntil
    /// keeps a note that starts exactly at its time.
    /// </summary>
    public bool IsSkipped(Interaction note) => note.Info.StartExecuteTime <= skippedTo;

    /// <summary>Removes all notes before this time from the play, as if the song began here.</summary>
    public void LeaveOutUntil(double songTime)
    {
        foreach (var note in Interactions)
            if (note.Info.StartExecuteTime < songTime) note.LeaveOut();
    }

    public void CreateInteractions()
    {
        // Disposes of the previous notes, to which the new ones would otherwise be added.
        CleanupInteractions();
        InteractionInfoBuilder builder = new(
            gameConfig, deviceSettings, featureFlags, trackSplineData, trackSplineBeatmapData, beatmapInstance);
        var infos = builder.Build();
        Interactions.AddRange(infos.Select(Create));
        // A chart without notes gives 0 here, because Max would throw on an empty sequence.
        LatestTimeReleventToInteractions = Interactions.Select(note => note.HitZoneEndTime).DefaultIfEmpty().Max();
        SetScoringTimes(infos);

        // Starts the walk through the scoring times afresh. A value left from an earlier play
        // would skip the first notes or treat them as already played.
        lastSongTime = 0;
        skippedTo = double.MinValue;
        nextSongTimeIndex = 0;

        PlaceStars();
        totaliserEventTilesSystem.PopulateInteractions(Interactions);
        // The intro notes stay out of Interactions, so the tick methods here don't update them and
        // they aren't in InteractionCount.
        IntroInteractions.Add(Create(builder.CreateIntroTap(id: -1, lane: 0)));
        IntroInteractions.Add(Create(builder.CreateIntroTap(id: -2, lane: 2)));
        if (GameInteractionSummaryGenerator.GenerateSummary) Summarise(infos);
    }

    void Summarise(List<InteractionInfo> infos)
    {
        GameInteractionSummaryGenerator.RefreshGenerator();
        GameInteractionSummaryGenerator.Setup(beatmapInstance.BeatmapTemplate, beatmapInstance.ActiveOverrideTemplate);
        foreach (var info in infos)
        {
            void Record(string key, double value) => GameInteractionSummaryGenerator.RecordInteractionData(info, key, value);
            // Gives one side of the window in seconds: a half time of 0.2 and a fraction of 0.5
            // give 0.1. Only a plain flick uses the flick fractions; holds that end in a swipe use
            // the default ones.
            double GetWindow(ScoreType type) => info.HalfTimeForScoring * (info.InteractionType == GameInteractionType.Flick
                ? scoringData.GetMaximumFractionOfTargetAreaForFlickScoreType(type)
                : scoringData.GetMaximumFractionOfTargetAreaForDefaultScoreType(type));

            Record("Interaction ID", info.Id);
            Record("Time Between Appear And Perfect", info.VisualSizeInformation.TimeToTravelFromVisibleToPerfect);
            Record("Time For Scoring Area After MaxHitTimeOffsetMultiplier", info.HalfTimeForScoring * 2);
            Record("Perfect+ Tap Time", GetWindow(ScoreType.APLUS));
            Record("Perfect Tap Time", GetWindow(ScoreType.A));
            Record("Great Tap Time", GetWindow(ScoreType.B));
            Record("Good Tap Time", GetWindow(ScoreType.C));
        }
        GameInteractionSummaryGenerator.OutputData();
    }

    public void CleanupInteractions()
    {
        foreach (var interaction in Interactions) interaction.Dispose();
        foreach (var interaction in IntroInteractions) interaction.Dispose();
        Interactions.Clear();
        IntroInteractions.Clear();
    }

    public void TickLogic(double songTime)
    {
        // While the music jumps to another position, its time isn't reliable.
        if (musicPlayerPlaybackTime is { IsSeeking: true }) return;

        // The song went back, so the scoring times after the new position must be processed again.
        // If the time isn't in the list, BinarySearch returns the complement of the next larger
        // entry's index: with 1, 2 and 3, a time of 1.5 gives index 1, and 2 comes next.
        if (songTime < lastSongTime)
        {
            var first = interactionScoringTimes.BinarySearch(songTime);
            nextSongTimeIndex = first < 0 ? ~first : first;
            skippedTo = double.MinValue;
        }

        lastSongTime = songTime;
        // Catches up in order, so that a long frame doesn't judge a note too late. From 1.0 to 1.5
        // with scoring times 1.2 and 1.4, the notes are updated at 1.2, 1.4 and 1.5.
        while (nextSongTimeIndex < interactionScoringTimes.Count && interactionScoringTimes[nextSongTimeIndex] <= songTime)
        {
            var moment = interactionScoringTimes[nextSongTimeIndex++];
            // A scoring time equal to the current time is left to the call after the loop, which
            // would otherwise repeat it.
            if (moment != songTime) DoLogicTick(moment);
        }
        DoLogicTick(songTime);
    }

    /// <summary>
    /// Needs no catching up, since only the latest position is shown.
    /// </summary>
    public void TickVisuals(double songTime)
    {
        for (var i = 0; i < Interactions.Count; i++) Interactions[i].TickVisual(songTime);
    }

    /// <summary>Sums up the scores of the kinds of notes that only deluxe charts have.</summary>
    public DeluxeInteractionScoringAnalytics GetDeluxeScoringAnalytics()
    {
        DeluxeInteractionScoringAnalytics result = new();
        int best = scoringData.GetScoreForScoreType(ScoreType.APLUS), beat = gameConfig.TopOfFunnelConfig.ScoreForHoldIntermediateBeat;
        foreach (var interaction in Interactions)
        {
            // A note counts towards the possible score only once it is decided, so an unfinished
            // play isn't measured against notes still to come.
            var possible = interaction.LogicComplete ? best : 0;
            if (interaction is FlickInteraction flick && !InteractionUtils.FlickDirectionIsVerticalOrHorizontal(flick.FlickDirection))
            {
                result.diagonalSwipesScore += flick.RawStartScore;
                result.diagonalSwipesPossibleScore += possible;
            }

            if (interaction is not SwitchInteraction switchHold) continue;
            result.switchHoldsStartScore += switchHold.RawStartScore;
            result.switchHoldsPossibleStartScore += possible;
            result.switchHoldsIntermediateBeatsScore += switchHold.RawIntermediateBeatsScore;
            if (interaction.LogicComplete)
                result.switchHoldsPossibleIntermediateBeatsScore += switchHold.CalculateMaxPossibleIntermediateBeatsScore(beat);

            if (!switchHold.HasFlick) continue;
            result.switchHoldSwipesFlickScore += switchHold.RawSwipeScore;
            result.switchHoldSwipesPossibleFlickScore += possible;
        }
        return result;
    }

    /// <summary>
    /// Setup must run before the note is used. A new kind of note needs a case here, or creating
    /// the chart throws.
    /// </summary>
    Interaction Create(InteractionInfo info)
    {
        Interaction interaction = info.InteractionType switch
        {
            GameInteractionType.Tap => injector.CreateInstance<TapInteraction>(),
            GameInteractionType.Hold => injector.CreateInstance<HoldInteraction>(),
            GameInteractionType.Flick => injector.CreateInstance<FlickInteraction>(),
            GameInteractionType.HoldFlick => injector.CreateInstance<HoldFlickInteraction>(),
            GameInteractionType.SwitchHold => injector.CreateInstance<SwitchHoldInteraction>(),
            GameInteractionType.SwitchHoldFlick => injector.CreateInstance<SwitchHoldFlickInteraction>(),
            _ => throw new ArgumentOutOfRangeException(nameof(info), $"There is no note of kind {info.InteractionType}."),
        };
        interaction.Setup(info);
        return interaction;
    }

    void SetScoringTimes(List<InteractionInfo> infos)
    {
        interactionScoringTimes.Clear();
        infos.ForEach(info => info.AddScoringTimes(interactionScoringTimes));
        interactionScoringTimes.Sort();
        // Runs backwards so that a removal doesn't shift entries still to be checked. Each time is
        // compared with its direct predecessor, so 1.000, 1.006 and 1.012 shrink to 1.000.
        for (var i = interactionScoringTimes.Count - 1; i > 0; i--)
            if (interactionScoringTimes[i] - interactionScoringTimes[i - 1] < ShortestStep) interactionScoringTimes.RemoveAt(i);
    }

    /// <summary>Places each star on the last suitable note that begins before the star's beat or on it.</summary>
    void PlaceStars()
    {
        var stars = beatmapInstance.BeatmapTemplate.GetStars();
        NumStages = 0;
        for (var i = stars.Length - 1; i >= 0; i--)
        {
            // Searches from the end of the list: for a star on beat 8 and suitable notes on 4, 7.5
            // and 9, it finds 7.5. This relies on notes listed in order of their start.
            var carrier = Interactions.FindLast(note =>
                note.Info.StartBeatIndex <= stars[i].BeatIndex && InteractionUtils.IsInteractionSuitableForStageMarker(note, featureFlags));
            // Without a suitable note the star is dropped and not counted in NumStages.
            if (carrier == null) continue;
            carrier.SetIsStar(i);
            NumStages++;
        }
    }

    void DoLogicTick(double songTime)
    {
        for (var i = 0; i < Interactions.Count; i++)
        {
            var note = Interactions[i];
            note.TickLogic(songTime);
            // Automatic play follows the normal update at the same moment, and is called in each
            // tick for every note that qualifies.
            if (gameInteractionData.GradingType == InteractionGradingType.AllFlawless || note.IsCheating || IsSkipped(note))
                note.PlayAutomatically(songTime);
        }
    }
}
