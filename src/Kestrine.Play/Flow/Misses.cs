using Kestrine.Play.Flow.Tutorials;

namespace Kestrine.Play.Flow;

/// <summary>
/// What has gone wrong since the last frame, shown on the track at once. What comes of it, lost points, a rewind or the end of the song,
/// is for the controller to say.
/// </summary>
public sealed class Misses(
    GameScoring gameScoring, GameBehaviourController gameBehaviourController, GameBehaviourOptions options, StreakAnnouncer streak,
    RhythmGameHUD hud, RhythmGameAccuracyFeedback accuracyFeedback, TrackViewBendyRhythmGame trackView, RhythmGameAsset rhythmGameAsset,
    BeatmapInstance beatmapInstance, GameInputLogger inputLogger, VantorFactory vantorFactory, GameConfig gameConfig)
{
    /// <summary>The number of markers created in advance. More are created if the player misses more often at the same time.</summary>
    const int maxNumMissInteractions = 5;

    readonly List<MissInteractionVisual> markers = new(maxNumMissInteractions);

    /// <summary>Notes that were due when a touch hit none of them.</summary>
    public List<Interaction> ForTouch { get; } = new(10);
    public List<Interaction> LeftScreen { get; } = new(10);
    /// <summary>Swipes that were begun and not finished.</summary>
    public List<Interaction> ForIncompleteMovement { get; } = new(10);
    /// <summary>The song time of the first mistake.</summary>
    public double FailTime { get; private set; } = double.MaxValue;

    public Interaction? LastFailedInteraction =>
        ForTouch.FirstOrDefault() ?? LeftScreen.FirstOrDefault() ?? ForIncompleteMovement.FirstOrDefault();
    /// <summary>A touch hit nothing.</summary>
    public bool MissedAllInteractions { get; private set; }
    public bool ShouldEnterRewindForMissState => options.RewindOnMiss && LeftScreen.Count > 0;
    public bool ShouldEnterFailState =>
        options.FailOnWrongTap && MissedAllInteractions || options.FailOnMiss && LeftScreen.Count + ForIncompleteMovement.Count > 0;
    /// <summary>Where notes can't be missed, the player is told that a swipe wasn't finished, and may try it again.</summary>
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

    /// <summary>Where notes can be missed, a swipe that was only begun is a miss like any other.</summary>
    public void FailedToCompleteInteractionMovement(Interaction note)
    {
        FailTime = Math.Min(FailTime, note.Info.StartExecuteTime);
        ForIncompleteMovement.Add(note);
        inputLogger.InteractionFailedForIncompleteMovement(note);
        if (gameBehaviourController.SoftFailEnabled) Count(note, note.Info.StartExecuteTime);
    }

    /// <summary>A finger came down where no note could take it. A marker stays there, and moves on with the song.</summary>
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

    /// <summary>A loop, since a lambda would be allocated in the middle of a song.</summary>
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

    /// <summary>Gives up the missed notes: the song goes on without them.</summary>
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
