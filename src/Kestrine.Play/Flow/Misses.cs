using Kestrine.Play.Flow.Tutorials;

namespace Kestrine.Play.Flow;

/// <summary>
/// Collects the player's mistakes since the last frame, and shows them on the track. The game controller then decides whether the song
/// goes on, is rewound or ends.
/// </summary>
public sealed class Misses(
    GameScoring gameScoring, GameBehaviourController gameBehaviourController, GameBehaviourOptions options, StreakAnnouncer streak,
    RhythmGameHUD hud, RhythmGameAccuracyFeedback accuracyFeedback, TrackViewBendyRhythmGame trackView, RhythmGameAsset rhythmGameAsset,
    BeatmapInstance beatmapInstance, GameInputLogger inputLogger, VantorFactory vantorFactory, GameConfig gameConfig)
{
    /// <summary>The number of markers created in advance. If more are needed at the same time, they are created then.</summary>
    const int maxNumMissInteractions = 5;

    readonly List<MissInteractionVisual> markers = new(maxNumMissInteractions);

    /// <summary>The notes that were due when a touch hit no note.</summary>
    public List<Interaction> ForTouch { get; } = new(10);
    public List<Interaction> LeftScreen { get; } = new(10);
    /// <summary>Swipes that were begun but not finished.</summary>
    public List<Interaction> ForIncompleteMovement { get; } = new(10);
    /// <summary>The song time to which the track is rewound to show the player's mistake.</summary>
    public double FailTime { get; private set; } = double.MaxValue;

    public Interaction? LastFailedInteraction =>
        ForTouch.FirstOrDefault() ?? LeftScreen.FirstOrDefault() ?? ForIncompleteMovement.FirstOrDefault();
    /// <summary>Whether a touch has hit no note.</summary>
    public bool MissedAllInteractions { get; private set; }
    public bool ShouldEnterRewindForMissState => options.RewindOnMiss && LeftScreen.Count > 0;
    public bool ShouldEnterFailState =>
        options.FailOnWrongTap && MissedAllInteractions || options.FailOnMiss && LeftScreen.Count + ForIncompleteMovement.Count > 0;
    /// <summary>
    /// Whether to tell the player that a swipe wasn't finished, and to let them try it again. False if an unfinished swipe counts as a miss
    /// or ends the song.
    /// </summary>
    public bool ShouldCommunicateInteractionIncomplete =>
        !gameBehaviourController.SoftFailEnabled && !options.FailOnMiss && ForIncompleteMovement.Count > 0;

    public void CreateMarkers()
    {
        while (markers.Count < maxNumMissInteractions) CreateMarker();
    }

    MissInteractionVisual CreateMarker()
    {
        var marker = vantorFactory.InstantiateFromPrefab<MissInteractionVisual>(
            RhythmGameInstaller.Original(gameConfig.GameplayAssets.MissInteractionVisual))!;
        marker.DoAllocations();
        markers.Add(marker);
        return marker;
    }

    public void FailedToHitInteraction(Interaction note)
    {
        var time = note.TimeToRewindToWhenMissed();
        FailTime = Math.Min(FailTime, time);
        LeftScreen.Add(note);
        inputLogger.InteractionLeftScreenAndFailed(note);
        // If the miss neither ends nor rewinds the song, it counts now, since the note won't be judged again.
        if (gameBehaviourController.SoftFailEnabled || !options.FailOnMiss && !options.RewindOnMiss) Count(note, time);
    }

    void Count(Interaction note, double time)
    {
        streak.Announce(gameScoring.InteractionMissed(note, time));
        hud.MarkScoreDirtyForNextFrame();
        accuracyFeedback.ShowMissedFeedback();
        trackView.LanesFeedback!.HighlightMissLane(note.Info.FirstLaneIndex, time, rhythmGameAsset.InteractionMissedLaneFeedbackColor);
    }

    /// <summary>Called for a swipe that was begun but not finished. If songs continue after misses, this counts as a miss.</summary>
    public void FailedToCompleteInteractionMovement(Interaction note)
    {
        FailTime = Math.Min(FailTime, note.Info.StartExecuteTime);
        ForIncompleteMovement.Add(note);
        inputLogger.InteractionFailedForIncompleteMovement(note);
        if (gameBehaviourController.SoftFailEnabled) Count(note, note.Info.StartExecuteTime);
    }

    /// <summary>Called when a touch hits no note. Shows a marker there, which moves on with the track.</summary>
    public void FailedToHitAnyInteraction(double songTime, double touchedTime, float offsetFromSpline, int lane)
    {
        ShowMarker(songTime, touchedTime, offsetFromSpline);
        gameScoring.NumOfMissTaps++;
        FailTime = songTime;
        MissedAllInteractions = true;
        trackView.LanesFeedback!.HighlightLaneTemporarily(lane, songTime, rhythmGameAsset.LaneFeedbackMissedInteractionColor);
        if (!gameBehaviourController.SoftFailEnabled) return;
        streak.Announce(gameScoring.IncorrectLaneHit(songTime));
        hud.MarkScoreDirtyForNextFrame();
    }

    void ShowMarker(double songTime, double touchedTime, float offsetFromSpline)
    {
        GetFreeMarker().Show(
            songTime, touchedTime, offsetFromSpline, beatmapInstance.GetTimeToTravelBetweenVisibleAndPerfectModifier(songTime));
        accuracyFeedback.ShowMissedFeedback();
    }

    /// <summary>
    /// Returns a marker that isn't in use, or creates one. The loop replaces a lambda, which would allocate memory in the middle of a song.
    /// </summary>
    MissInteractionVisual GetFreeMarker()
    {
        foreach (var marker in markers)
            if (marker.IsComplete) return marker;
        return CreateMarker();
    }

    public void TickMissedInteractions(double songTime)
    {
        foreach (var marker in markers) marker.Tick(songTime);
    }

    public void ResetMissedInteractions()
    {
        foreach (var marker in markers) marker.Hide();
    }

    public void LetSwipeAgain(double songTime)
    {
        accuracyFeedback.ShowMissedFeedback();
        foreach (var note in ForIncompleteMovement) note.BringBack(songTime);
        ResetFailState();
    }

    /// <summary>Lets the song go on after misses. The missed notes fade, and the stars and tiles that they carry are lost.</summary>
    public void LetPass(double songTime)
    {
        foreach (var note in LeftScreen) note.InteractionHasSoftFailed(songTime);
        foreach (var note in ForIncompleteMovement) note.InteractionHasSoftFailed(songTime);
        ResetFailState();
    }

    public void ResetFailState()
    {
        ForTouch.Clear();
        LeftScreen.Clear();
        ForIncompleteMovement.Clear();
        MissedAllInteractions = false;
        FailTime = double.MaxValue;
    }
}
