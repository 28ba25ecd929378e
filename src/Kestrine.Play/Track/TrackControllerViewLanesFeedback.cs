namespace Kestrine.Play.Track;

/// <summary>
/// Lights up lanes, and stores which finger has turned on which light. Each lane has a light for hits and one for misses. Two more lights
/// can follow fingers across the track.
/// </summary>
public sealed class TrackControllerViewLanesFeedback : Component
{
    const double TIME_TO_FADE_OUT = 0.4;
    const double TIME_TO_FADE_OUT_QUICK = 0.1;

    [Inject] readonly VantorFactory vantorFactory = null!;

    [Authored] TrackControllerViewLaneFeedback laneFeedbackPrefab = null!;
    [Authored] TrackControllerViewLaneFeedback laneMissFeedbackPrefab = null!;

    /// <summary>The lights of the lanes, followed by the two lights that can move.</summary>
    readonly List<TrackControllerViewLaneFeedback> laneFeedbacks = [];
    readonly List<TrackControllerViewLaneFeedback> laneMissFeedbacks = [];
    readonly Dictionary<int, int> laneHighlightedByTouch = new(InputController.MAX_NUMBER_OF_TOUCHES + LaneKeys.FingerCount);
    readonly Stack<int> freeDynamicLaneFeedbackIndices = new(2);
    int dynamicLaneIndicesStart;

    public void Setup(TrackSplineData track, TrackSplineBeatmapData lanes)
    {
        Cleanup();
        dynamicLaneIndicesStart = lanes.NumLanes;
        for (var lane = 0; lane < lanes.NumLanes; lane++)
        {
            laneFeedbacks.Add(Create(laneFeedbackPrefab, lane));
            laneMissFeedbacks.Add(Create(laneMissFeedbackPrefab, lane));
        }
        laneFeedbacks.Add(Create(laneFeedbackPrefab, 0));
        laneFeedbacks.Add(Create(laneFeedbackPrefab, 0));
        ResetFreeDynamicIndices();

        TrackControllerViewLaneFeedback Create(TrackControllerViewLaneFeedback prefab, int lane)
        {
            var copy = vantorFactory.InstantiateFromPrefab(prefab, prefab.Object.Parent)!;
            copy.Object.Active = true;
            copy.SetupForLane(track, lanes, lane);
            return copy;
        }
    }

    public void Cleanup()
    {
        foreach (var feedback in laneFeedbacks) feedback.Object.Destroy();
        foreach (var feedback in laneMissFeedbacks) feedback.Object.Destroy();
        laneFeedbacks.Clear();
        laneMissFeedbacks.Clear();
        laneHighlightedByTouch.Clear();
    }

    public TrackControllerViewLaneFeedback? GetLaneFeedback(int laneIndex) => Get(laneFeedbacks, laneIndex);
    public TrackControllerViewLaneFeedback? GetLaneMissFeedback(int laneIndex) => Get(laneMissFeedbacks, laneIndex);

    static TrackControllerViewLaneFeedback? Get(List<TrackControllerViewLaneFeedback> feedbacks, int index) =>
        index >= 0 && index < feedbacks.Count ? feedbacks[index] : null;

    public void HighlightLaneTemporarily(int laneIndex, double songTime, Color color)
    {
        if (GetLaneFeedback(laneIndex) is { } feedback) feedback.HighlightWithColor(songTime, color, TIME_TO_FADE_OUT);
    }

    public void HighlightMissLane(int laneIndex, double songTime, Color color)
    {
        if (GetLaneMissFeedback(laneIndex) is { } feedback) feedback.HighlightWithColor(songTime, color, TIME_TO_FADE_OUT);
    }

    public void StartLaneHighlight(int touchId, int laneIndex, double songTime, Color color)
    {
        if (GetLaneFeedback(laneIndex) is not { } feedback) return;
        if (laneHighlightedByTouch.TryGetValue(touchId, out var owned) && owned != laneIndex)
            StopHighlight(touchId, songTime, TIME_TO_FADE_OUT_QUICK);
        feedback.HighlightWithColor(songTime, color);
        laneHighlightedByTouch[touchId] = laneIndex;
    }

    public void HighlightDynamicLane(int touchId, float laneX, double songTime, Color color)
    {
        if (!laneHighlightedByTouch.TryGetValue(touchId, out var index) && !TryTakeDynamic(touchId, songTime, out index)) return;
        Move(index, laneX, songTime, color);
    }

    public void HighlightDynamicLanes(int touchId, float laneX, float scaleX, double songTime, Color color)
    {
        if ((!laneHighlightedByTouch.TryGetValue(touchId, out var index) || index < dynamicLaneIndicesStart)
            && !TryTakeDynamic(touchId, songTime, out index)) return;
        Move(index, laneX, songTime, color);
        laneFeedbacks[index].Object.LocalScale = new(scaleX, 1, 1);
    }

    bool TryTakeDynamic(int touchId, double songTime, out int index)
    {
        if (!freeDynamicLaneFeedbackIndices.TryPop(out index)) return false;
        // The finger now has a moving light, so the light on the lane where the finger started is turned off.
        StopHighlight(touchId, songTime, TIME_TO_FADE_OUT_QUICK);
        laneHighlightedByTouch[touchId] = index;
        return true;
    }

    void Move(int index, float laneX, double songTime, Color color)
    {
        var feedback = laneFeedbacks[index];
        feedback.HighlightWithColor(songTime, color);
        feedback.Object.SetLocalX(laneX);
    }

    public void StopHighlight(int touchId, double songTime) => StopHighlight(touchId, songTime, TIME_TO_FADE_OUT);

    void StopHighlight(int touchId, double songTime, double timeToFadeOut)
    {
        if (!laneHighlightedByTouch.Remove(touchId, out var index)) return;
        // Another finger may have turned on the same light meanwhile.
        if (laneHighlightedByTouch.ContainsValue(index)) return;
        laneFeedbacks[index].StopHighlight(songTime, timeToFadeOut);
        if (index >= dynamicLaneIndicesStart && !freeDynamicLaneFeedbackIndices.Contains(index)) freeDynamicLaneFeedbackIndices.Push(index);
    }

    public void ResetHighlights()
    {
        foreach (var feedback in laneFeedbacks) feedback.ClearHighlight();
        foreach (var feedback in laneMissFeedbacks) feedback.ClearHighlight();
        // Without this, a finger that is still down would share its light with the next finger.
        laneHighlightedByTouch.Clear();
        ResetFreeDynamicIndices();
    }

    void ResetFreeDynamicIndices()
    {
        freeDynamicLaneFeedbackIndices.Clear();
        freeDynamicLaneFeedbackIndices.Push(dynamicLaneIndicesStart);
        freeDynamicLaneFeedbackIndices.Push(dynamicLaneIndicesStart + 1);
    }

    public void TickVisual(double songTime)
    {
        foreach (var feedback in laneFeedbacks) feedback.TickVisual(songTime);
        foreach (var feedback in laneMissFeedbacks) feedback.TickVisual(songTime);
    }
}
