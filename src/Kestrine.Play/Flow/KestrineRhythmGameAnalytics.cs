/*
 * Queues moments of a play and turns them into analytics events later. Score results and tutorial
 * calls add to queuedMoments, and FlushQueuedEvents empties it after a delay, on a failure, before
 * the next play or on teardown. Stage reports are differences between running totals, so moments
 * must be described once each and in the order they were queued. If analytics is disabled, Listen
 * subscribes to nothing and the queue stays empty.
 */
using System.Collections;
using Kestrine.Game.Server;
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Play.Flow;

/// <summary>
/// Reports the course of a play: each stage, each long streak that was broken, and the note at which the song was failed. While the song
/// runs, it only collects numbers, and writes the reports when the song stops.
/// </summary>
public sealed class KestrineRhythmGameAnalytics : IDiDestroyedHandler
{
    /// <summary>
    /// A broken streak of 11 is reported, one of 10 is not. ExpectedMoments is only the list's
    /// initial capacity. FirstCountedPhase is added in TrackTutorialHit and subtracted again in
    /// DescribeStep.
    /// </summary>
    const int ShortestStreak = 11, ExpectedMoments = 256, FirstCountedPhase = 3;
    const float SecondsAfterStage = 0.2f, SecondsAfterResults = 1;

    /// <summary>The number of judgements of each kind up to the end of a stage.</summary>
    readonly record struct Totals(int Perfect, int Great, int Ok, int PerfectPlus, int Late, int TooEarly, int MissTaps)
    {
        /// <summary>
        /// Leaves out PerfectPlus; DescribeStage derives the early hits from this sum.
        /// </summary>
        public int Exact => Perfect + Great + Ok;
    }

    /// <summary>A step of a tutorial. Steps that count notes have no name, but they have the judgement of the last note.</summary>
    readonly record struct TutorialStep(int Phase, string? Name, ScoreType Hit);

    /// <summary>Something to report: a stage if Totals is set, a tutorial's step if Step is set, otherwise a broken streak.</summary>
    readonly record struct Moment(int Stage, int Streak, Interaction? Note, Totals? Totals = null, TutorialStep? Step = null);

    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly GameInteractionController notes = null!;
    [Inject] readonly GameScoring gameScoring = null!;
    [Inject] readonly GameSetup gameSetup = null!;
    [Inject] readonly KestrineAppAnalytics analytics = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly DiContainer container = null!;
    /// <summary>Null if there is no server.</summary>
    [Inject(Optional = true)] readonly KestrineSessionAnalytics? sessionAnalytics = null;

    readonly List<Moment> queuedMoments = new(ExpectedMoments);
    /// <summary>
    /// Totals of the last stage described, not the last one queued: it moves on during a flush,
    /// while lastStage moves on when a checkpoint is queued.
    /// </summary>
    Totals last;
    int lastStage;
    /// <summary>The id of the current play. A retry counts as a play of its own.</summary>
    string playId = "";

    /// <summary>
    /// Uses analytics, eventBus and gameSetup, so these fields must be set before it runs.
    /// </summary>
    [Inject]
    void Listen(Signal<ScoreInteractionResult> results)
    {
        if (!analytics.Enabled) return;
        results.Add(OnScoreInteractionResult);
        eventBus.AddListener<GameControllerStateChangedEvent>(OnStateChanged);
        BeginPlay();
    }

    public void OnDiDestroyed()
    {
        eventBus.RemoveListener<GameControllerStateChangedEvent>(OnStateChanged);
        // Reports are still queued if the player has left in the middle of the song.
        FlushQueuedEvents();
        // No state change arrives after the listener is removed, so a pause set during the song
        // would otherwise stay on.
        if (sessionAnalytics != null) sessionAnalytics.IsUploadPaused = false;
    }

    void BeginPlay()
    {
        // Must come first: moments carry no play id, so older ones have to be described while
        // playId and last still belong to their play.
        FlushQueuedEvents();
        last = default;
        // Differs from stage 0, so a checkpoint hit at that count is still queued.
        lastStage = -1;
        playId = gameSetup.PlayId;
    }

    void OnScoreInteractionResult(ScoreInteractionResult result)
    {
        var note = result.Interaction;
        var reduced = result.ReduceStreakResult;
        // Runs before the checkpoint test below, so a streak broken by an ordinary note is queued
        // too. The stage is stored now because it may have advanced by the time of the flush.
        if (reduced is { StreakMilestoneReduced: true, StreakMultiplierReduced: true, StreakBefore: >= ShortestStreak })
            queuedMoments.Add(new(gameScoring.StageCount, reduced.StreakBefore, note));
        // Several results at the same stage count queue only one stage report.
        if (note is not { IsCheckpoint: true } || gameScoring.StageCount == lastStage) return;
        lastStage = gameScoring.StageCount;
        // Count takes a snapshot, since the scoring's counts go on changing until the flush.
        queuedMoments.Add(new(lastStage, 0, null, Count()));
        if (gameConfig.Analytics.canFlushDuringGameplay) coroutineRunner.StartCoroutine(TrackQueuedEventsAfterDelay(SecondsAfterStage));
    }

    Totals Count()
    {
        var counts = gameScoring.ScoreTypeCounts;
        // The arguments are positional and all integers, so they must keep the order of Totals: A,
        // B, C, then APLUS. A swapped pair would still compile.
        return new(counts[ScoreType.A], counts[ScoreType.B], counts[ScoreType.C], counts[ScoreType.APLUS],
            gameScoring.NumOfLateScores, gameScoring.NumOfTooEarlyScores, gameScoring.NumOfMissTaps);
    }

    void OnStateChanged(GameControllerStateChangedEvent changed)
    {
        // Uploads pause only in the Playing state, and only if flushing during play is disallowed;
        // a change to another state lifts the pause.
        if (sessionAnalytics != null)
            sessionAnalytics.IsUploadPaused =
                changed.NewState == GameControllerState.Playing && !gameConfig.Analytics.canFlushDuringGameplay;

        switch (changed.NewState)
        {
            case GameControllerState.TutorialPopups:
                BeginPlay();
                break;
            case GameControllerState.Failed or GameControllerState.RewindForMiss:
                // Earlier stages and streaks are written before the failure, keeping the events in
                // order. Neither state begins a new play here, so playId and last carry on.
                FlushQueuedEvents();
                ReportFail();
                analytics.Flush();
                break;
            case GameControllerState.Results:
                // If a retry starts within this second, BeginPlay flushes the old play under its
                // own id, and this routine later writes whatever the new play has queued.
                coroutineRunner.StartCoroutine(TrackQueuedEventsAfterDelay(SecondsAfterResults));
                break;
        }
    }

    IEnumerator TrackQueuedEventsAfterDelay(float delaySecs)
    {
        yield return new WaitSeconds(delaySecs);
        FlushQueuedEvents();
    }

    void FlushQueuedEvents()
    {
        // Totals is tested first, then Step; a moment with neither is a streak. DescribeStage also
        // changes last, so each moment may be described only once.
        foreach (var moment in queuedMoments)
            analytics.TrackEvent(
                moment.Totals is { } totals ? DescribeStage(moment.Stage, totals)
                : moment.Step is { } step ? DescribeStep(step)
                : DescribeStreak(moment));
        queuedMoments.Clear();
    }

    AnalyticsEventDynamicTO DescribeStreak(in Moment moment) => AddInteractionInfo(
        analytics.GetEvent(BeatmapStreakLostEvent).Add(KestrineAnalyticsConstants.BeatmapId, BeatmapId).Add(PlayId, playId)
            .Add(StageIndex, moment.Stage).Add(StreakLevel, moment.Streak), moment.Note);

    /// <summary>Reports the number of judgements of each kind since the previous stage.</summary>
    AnalyticsEventDynamicTO DescribeStage(int stage, in Totals totals)
    {
        var late = totals.Late - last.Late;
        var tooEarly = totals.TooEarly - last.TooEarly;
        // Early hits are what remains of the new A, B and C judgements. With 20 of them, 6 late
        // and 3 too early, 11 are early; with 4, 3 and 2 the remainder of -1 becomes 0.
        var report = analytics.GetEvent(StageProgress).Add(PlayId, playId).Add(StageIndex, stage)
            .Add(NotesPerfect, totals.Perfect - last.Perfect).Add(NotesGreat, totals.Great - last.Great)
            .Add(NotesOK, totals.Ok - last.Ok).Add(NotesPerfectPlus, totals.PerfectPlus - last.PerfectPlus)
            .Add(NotesTooEarly, tooEarly).Add(NotesEarly, Math.Max(0, totals.Exact - last.Exact - late - tooEarly))
            .Add(NotesLate, late).Add(NotesMiss, totals.MissTaps - last.MissTaps);
        // Only after the differences are taken, so that the next stage is measured from here.
        last = totals;
        return report;
    }

    /// <summary>Reports that a step of a tutorial was reached during the song.</summary>
    public void TrackTutorial(int phase, string name) => Track(new(phase, name, ScoreType.None));

    /// <summary>Reports a note that was counted by a tutorial.</summary>
    public void TrackTutorialHit(int count, ScoreType hit) => Track(new(count + FirstCountedPhase, null, hit));

    void Track(TutorialStep step)
    {
        if (analytics.Enabled) queuedMoments.Add(new(0, 0, null, Step: step));
    }

    AnalyticsEventDynamicTO DescribeStep(TutorialStep step)
    {
        var flow = gameConfig.FtueConfig.GetInitialGameplayFlowName();
        // A count of 2 was stored as phase 5 and becomes "tap.countdown_2"; a count of 0 is phase
        // 3 and becomes "tap.paused". Named steps ignore this value.
        var count = step.Phase - FirstCountedPhase;
        var report = analytics.GetEvent(TutorialProgressEvent).Add(TutorialPhaseId, step.Phase)
            .Add(TutorialPhaseName, step.Name ?? (count == 0 ? "tap.paused" : $"tap.countdown_{count}"));
        if (step.Name != null) return report.Add(PlayId, playId).Add(TutorialFlow, flow);
        report.Add(TutorialFlow, flow);
        // A judgement without a key, such as None, adds no count to the report.
        return GetAnalyticKeyForScoreType(step.Hit) is { } hit ? report.Add(hit, 1) : report;
    }

    static string? GetAnalyticKeyForScoreType(ScoreType scoreType) => scoreType switch
    {
        ScoreType.A => NotesPerfect,
        ScoreType.B => NotesGreat,
        ScoreType.C => NotesOK,
        ScoreType.APLUS => NotesPerfectPlus,
        _ => null,
    };

    long BeatmapId => gameSetup.BeatMap?.id ?? 0;

    void ReportFail()
    {
        // Without a failed note, no failure is reported.
        if (container.Resolve<GameController>()!.LastFailedInteraction is not { } failed) return;
        // Built from the scoring's current counts, not from differences to last as in a stage
        // report.
        var counts = AnalyticsUtils.GetAnalyticsScoreCounts(
            GameScoring.ConvertToScoreTypeCounts(gameScoring.ScoreTypeCounts), gameScoring.NumOfLateScores,
            gameScoring.NumOfTooEarlyScores, notes.GetDeluxeScoringAnalytics());
        analytics.TrackEvent(AddInteractionInfo(
            analytics.GetEvent(BeatmapFailEvent).Add(KestrineAnalyticsConstants.BeatmapId, BeatmapId).Add(PlayId, playId)
                .Add(StageIndex, gameScoring.StageCount)
                .Add(NotesEarly, counts.NotesEarly).Add(NotesLate, counts.NotesLate).Add(NotesOK, counts.NotesOK)
                .Add(NotesGreat, counts.NotesGreat).Add(NotesPerfect, counts.NotesPerfect)
                .Add(NotesPerfectPlus, counts.NotesPerfectPlus), failed));
    }

    /// <summary>
    /// Broken streaks and failures share these fields; without a note the report is returned
    /// unchanged.
    /// </summary>
    AnalyticsEventDynamicTO AddInteractionInfo(AnalyticsEventDynamicTO report, Interaction? note) => note == null ? report
        : report.Add(BeatId, note.Info.Id).Add(LaneId, note.Info.FirstLaneIndex).Add(ActionId, Describe(note.Info));

    string Describe(InteractionInfo note)
    {
        var (name, swipe) = note.InteractionType switch
        {
            GameInteractionType.Tap or GameInteractionType.Flick => ("tap", "swipe-"),
            GameInteractionType.SwitchHold or GameInteractionType.SwitchHoldFlick => ("switch-hold", "switch-swipe-"),
            _ => ("hold", "hold-swipe-"),
        };
        var direction = note.Data.GetSanitisedFlickDirection(featureFlags);
        // Without a direction only the base name remains, such as "hold"; otherwise the direction
        // follows the prefix, as in "hold-swipe-" plus its name. Invariant lowercase keeps the ids
        // the same under every device language.
        return direction == FlickDirection.None ? name : swipe + direction.ToString().ToLowerInvariant();
    }
}
