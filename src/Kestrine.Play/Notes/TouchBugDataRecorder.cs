/*
 * Gathers statistics about touches during a play and writes them to the log as a report. Waiting
 * for the start clears the values, and reaching the results or quitting early logs them. In
 * between, the input methods add to the shared counters, each only if its own feature flag is on.
 * Logging doesn't clear anything, so the values remain readable until the next StartRecording.
 */
namespace Kestrine.Play.Notes;

/// <summary>
/// Measures how late and how accurately a device reports touches, separately for each play. Only created if a feature flag is on.
/// </summary>
public sealed class TouchBugDataRecorder(FeatureFlags featureFlags) :
    EventBusCommand<GameControllerStateChangedEvent, GameControllerAboutToQuitBeforeEnd>
{
    const string Channel = "TouchBugs";

    /// <summary>
    /// Keeps a running total instead of the single values. Add changes the struct in place, so the
    /// fields of this type must not be readonly, or Add would only change a copy. Its default value
    /// is the empty state.
    /// </summary>
    struct Ages
    {
        double total;
        int count;

        public double Max { get; private set; }
        /// <summary>
        /// The check avoids 0 / 0, which would give NaN. A reported 0 can therefore also mean that
        /// nothing was recorded.
        /// </summary>
        public readonly double Average => count == 0 ? 0 : total / count;

        public void Add(double value)
        {
            // The first value is taken as it is, since comparing it with the initial 0 would hide
            // a maximum below zero. After -0.02 and -0.01, Max is -0.01 and not 0.
            Max = count == 0 ? value : Math.Max(Max, value);
            count++;
            total += value;
        }
    }

    /// <summary>
    /// Holds note IDs, so a note that is reported repeatedly counts once.
    /// </summary>
    readonly HashSet<int> touchWouldHaveConsumedAdjacentInteraction = [];
    Ages touchStartSystemTimeOffsets, touchSystemTimeOffsets, touchOffsetDeltaFromPerfect;
    int tapMisses, tapMissesThatCausedFailure;

    protected override void Execute(GameControllerStateChangedEvent evt)
    {
        if (evt.NewState == GameControllerState.WaitingForStart) StartRecording();
        if (evt.NewState == GameControllerState.Results) LogData();
    }

    protected override void Execute(GameControllerAboutToQuitBeforeEnd evt) => LogData();

    public void StartRecording()
    {
        touchWouldHaveConsumedAdjacentInteraction.Clear();
        touchStartSystemTimeOffsets = default;
        touchSystemTimeOffsets = default;
        touchOffsetDeltaFromPerfect = default;
        tapMisses = 0;
        tapMissesThatCausedFailure = 0;
    }

    public void OnTouchStart(TouchInput touch)
    {
        if (!featureFlags.LogTouchTimestampOffsets) return;
        // A start counts in both statistics. With a start of 0.03 and two moves of 0.01 and 0.02,
        // the start average is 0.03, but the overall average is 0.06 / 3 = 0.02.
        touchStartSystemTimeOffsets.Add(touch.LastSystemTimeDelta);
        touchSystemTimeOffsets.Add(touch.LastSystemTimeDelta);
    }

    /// <summary>Called when a finger has moved or was lifted.</summary>
    public void OnTouchGoesOn(TouchInput touch)
    {
        if (featureFlags.LogTouchTimestampOffsets) touchSystemTimeOffsets.Add(touch.LastSystemTimeDelta);
    }

    /// <summary>Records the number of seconds by which a tap's timestamp brought the tap closer to its perfect time.</summary>
    public void TapComplete(double offsetDeltaFromPerfect)
    {
        // The sign is kept, so gains and losses cancel out: 0.02 and -0.02 average to 0.
        if (featureFlags.LogTouchTimestampOffsets) touchOffsetDeltaFromPerfect.Add(offsetDeltaFromPerfect);
    }

    /// <summary>
    /// Misses that caused a failure are counted in both numbers, so the second can't exceed the
    /// first.
    /// </summary>
    public void TapMiss(bool causedFailure)
    {
        if (!featureFlags.LogTapBelowBug) return;
        tapMisses++;
        if (causedFailure) tapMissesThatCausedFailure++;
    }

    public void SingleTouchCouldClaimAdjacentInteraction(Interaction interaction)
    {
        if (featureFlags.LogWhenSingleTouchCanClaimAdjacentInteraction) touchWouldHaveConsumedAdjacentInteraction.Add(interaction.Info.Id);
    }

    public void LogData()
    {
        // This flag only controls the report. Values are still collected under their own flags
        // while it is off.
        if (!featureFlags.EnableTouchBugDataLogging) return;
        var data = GenerateAnalyticsData();
        // The seconds are formatted invariantly, so that the decimal separator doesn't depend on
        // the device's language.
        foreach (var line in (string[])
        [
            "-----Touch Bug Rhythm Game Report-----",
            $"Single Touch Multi Claim Count: {data.single_tap_would_have_consumed_adjacent_tile_count}",
            $"Tap Below Misses: {data.tap_below_misses_count}",
            $"Tap Below Miss Fails: {data.tap_below_misses_that_caused_fail_count}",
            "Touch Timestamp Offsets",
            FormattableString.Invariant($"    Start Avg: {data.average_touch_start_timestamp_offset:F4}s"),
            FormattableString.Invariant($"    Start Max: {data.max_touch_start_timestamp_offset:F4}s"),
            FormattableString.Invariant($"    Avg: {data.average_touch_timestamp_offset:F4}s"),
            FormattableString.Invariant($"    Max: {data.max_touch_timestamp_offset:F4}s"),
            FormattableString.Invariant($"Avg Offset Delta From Perfect: {data.touch_offset_delta_from_perfect:F4}"),
        ]) Logger.LogCh(Channel, line);
    }

    /// <summary>
    /// Only reads the counters, so it can be called in the middle of a play without disturbing the
    /// recording.
    /// </summary>
    public TouchBugsAnalyticsData GenerateAnalyticsData() => new()
    {
        tap_below_misses_count = tapMisses,
        tap_below_misses_that_caused_fail_count = tapMissesThatCausedFailure,
        single_tap_would_have_consumed_adjacent_tile_count = touchWouldHaveConsumedAdjacentInteraction.Count,
        average_touch_start_timestamp_offset = touchStartSystemTimeOffsets.Average,
        max_touch_start_timestamp_offset = touchStartSystemTimeOffsets.Max,
        average_touch_timestamp_offset = touchSystemTimeOffsets.Average,
        max_touch_timestamp_offset = touchSystemTimeOffsets.Max,
        touch_offset_delta_from_perfect = touchOffsetDeltaFromPerfect.Average,
    };
}
