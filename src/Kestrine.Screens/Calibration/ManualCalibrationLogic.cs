namespace Kestrine.Screens.Calibration;

/// <summary>The beat that a tap belongs to, and the tap's offset from it. Offsets are negative for late taps.</summary>
public readonly record struct OffsetOutput(float preAdjustedOffset, float adjustedOffset, bool withinThreshold, int usingBeatIndex);

public readonly record struct TapOutput(OffsetOutput offsetOutput);

/// <summary>The result of checking whether the latest taps agree with each other.</summary>
public readonly record struct ConsideredGoodOutput(
    int historyTakeLastValues, int takeMostRecentValues, float mostRecentMin, float mostRecentMax,
    float mostRecentRange, float mostRecentTotal, float rangeConsideredGood, bool isRangeConsideredGood);

public enum AssessmentResult { Error, Continue, GoToNextStep }

public readonly record struct AssessmentOutput(
    AssessmentResult result, float mean, float median, ConsideredGoodOutput consideredGoodOutput);

/// <summary>
/// Calculates the calibration from taps along to a beat. The caller runs the steps: it reports each tap, asks for an assessment after each
/// accepted one, and stores the final value.
/// </summary>
public sealed partial class ManualCalibrationLogic
{
    const string Channel = ManualCalibrationNumericScreen.Channel;
    const int BeatMismatch = 18;

    readonly List<double> tapSongTimesHistory = new(32);
    readonly List<int> tapBeatIndexHistory = new(32), tapBeatIndexUsedHistory = new(32);
    readonly List<float> tapOffsetHistory = new(32), tapOffsetHistoryForStep = new(32), tapOffsetHistorySorted = new(32),
        tapOffsetHistoryForContributingSteps = new(32);

    ManualCalibrationCommonSettings? settings;
    ManualCalibrationStep? currentStep;
    ManualCalibrationTestingStepSetup? testingStepSetup;
    float? lastTappedVantorTime, firstStageBeatIndexToSeconds, lastStageBeatIndexToSeconds;
    int ignoreFirstTapsCounter, ignoreSameBeatCounter;
    int? ignoreSameBeatIndex;

    public ManualCalibrationCommonSettings? GetSettings() => settings;
    public ManualCalibrationStep? GetCurrentStep() => currentStep;
    public ManualCalibrationTestingStepSetup? GetTestingStepSetup() => testingStepSetup;
    public void SetSettings(ManualCalibrationCommonSettings? value) => settings = value;
    public void SetCurrentStep(ManualCalibrationStep? value) => currentStep = value;
    public void SetTestingStepSetup(ManualCalibrationTestingStepSetup? value) => testingStepSetup = value;

    public IReadOnlyList<double> GetTapSongTimesHistory() => tapSongTimesHistory;
    public IReadOnlyList<int> GetTapBeatIndexHistory() => tapBeatIndexHistory;
    public IReadOnlyList<int> GetTapBeatIndexUsedHistory() => tapBeatIndexUsedHistory;
    public IReadOnlyList<float> GetTapOffsetHistory() => tapOffsetHistory;
    public IReadOnlyList<float> GetTapOffsetHistoryForStep() => tapOffsetHistoryForStep;
    public IReadOnlyList<float> GetTapOffsetHistorySorted() => tapOffsetHistorySorted;

    /// <summary>The offset of the last tap that could be compared with a beat, even if the tap wasn't accepted.</summary>
    public float? LastTappedOffset { get; private set; }

    /// <summary>Resets everything for a new calibration.</summary>
    public void ResetStartingVariables()
    {
        tapSongTimesHistory.Clear();
        tapBeatIndexHistory.Clear();
        tapBeatIndexUsedHistory.Clear();
        foreach (var history in (List<float>[])[tapOffsetHistory, tapOffsetHistoryForStep, tapOffsetHistorySorted,
            tapOffsetHistoryForContributingSteps]) history.Clear();
        calibrationProgress = 0;
        calibrationProgressDoingPoorHistoryCount = null;
        ignoreSameBeatCounter = 0;
        firstStepCalibrationValue = null;
        firstStageBeatIndexToSeconds = null;
        lastStageBeatIndexToSeconds = null;
    }

    /// <summary>Discards the taps of the calibration's last step, before the next step begins. The progress is kept.</summary>
    public void ResetStepStateVariables()
    {
        LastTappedOffset = null;
        lastTappedVantorTime = null;
        calibrationProgressStepsFinishStage = 0;
        ignoreFirstTapsCounter = 0;
        tapOffsetHistoryForStep.Clear();
        ignoreSameBeatIndex = null;
    }

    /// <summary>Stores a tap, and returns its offset from the beat. Returns null if the tap is ignored.</summary>
    /// <param name="timeNow">The time of the tap. If it follows the last tap too closely, it is ignored as a bounce.</param>
    public TapOutput? TouchAreaClicked(float timeNow, int beatIndex, double songTime, float beatIndexToSeconds)
    {
        if (settings == null || currentStep == null) return null;
        if (timeNow <= lastTappedVantorTime + settings.DoubleTapProtectionThreshold)
            return Ignore($"Within DoubleTapProtectionThreshold. Ignoring tap.");

        var tapsToIgnore = currentStep.IgnoreFirstTaps;
        if (tapsToIgnore >= 1)
        {
            ignoreFirstTapsCounter++;
            if (ignoreFirstTapsCounter <= tapsToIgnore)
                return Ignore(
                    $"Ignoring tap because we are still in the ignore tap phase. Counter = {ignoreFirstTapsCounter} / {tapsToIgnore}");
        }

        var inputLag = settings.InputLagCompenstation;
        var compensated = songTime + inputLag;
        Log($"Original song time: {songTime}, adding InputLagCompenstation: {inputLag}, new song time: {compensated}");
        var calculatedBeatIndex = (int)Math.Floor(songTime / beatIndexToSeconds);
        if (calculatedBeatIndex != beatIndex)
        {
            Logger.ErrorCh(
                Channel, BeatMismatch, "The beatIndex passed in: ", beatIndex, " doesn't match the calculated beat index: ",
                calculatedBeatIndex);
            return null;
        }

        Log($"Tapped on beat index: {beatIndex}");
        var offset = currentStep.ConsiderPercentToNextBeat
            ? CalculateOffset(compensated, beatIndex, beatIndexToSeconds, settings.PercentOfBeatConsideredToNext)
            : CalculateOffsetNearestToCurrent(GetCalibrationValueToUse(), compensated, beatIndex, beatIndexToSeconds);
        LastTappedOffset = offset.adjustedOffset;
        if (settings.SameBeatIgnore && ignoreSameBeatIndex == offset.usingBeatIndex)
        {
            ignoreSameBeatCounter++;
            return Ignore($"Ignoring tap because we have already calculated a value for this beat index: {offset.usingBeatIndex}");
        }

        Log($"setting ignoreSameBeatIndex to: {offset.usingBeatIndex} *** new calibration *** = {GetCalibrationValueToUse()}");
        ignoreSameBeatIndex = offset.usingBeatIndex;
        lastTappedVantorTime = timeNow;
        if (firstStageBeatIndexToSeconds == null) firstStageBeatIndexToSeconds = beatIndexToSeconds;
        else lastStageBeatIndexToSeconds = beatIndexToSeconds;
        Record(offset, beatIndex, songTime);
        return new(offset);
    }

    static TapOutput? Ignore(FormattableString reason)
    {
        Log(reason);
        return null;
    }

    static void Log(FormattableString line) => Logger.InfoCh(Channel, FormattableString.Invariant(line));

    void Record(in OffsetOutput offset, int beatIndex, double songTime)
    {
        tapSongTimesHistory.Add(songTime);
        tapBeatIndexHistory.Add(beatIndex);
        tapBeatIndexUsedHistory.Add(offset.usingBeatIndex);
        tapOffsetHistory.Add(offset.adjustedOffset);
        tapOffsetHistoryForStep.Add(offset.adjustedOffset);
        tapOffsetHistorySorted.Add(offset.adjustedOffset);
        tapOffsetHistorySorted.Sort();
        if (currentStep!.ContributesToFinalCalibrationValue) tapOffsetHistoryForContributingSteps.Add(offset.adjustedOffset);
    }

    /// <summary>Assigns a tap to the beat before it, or to the next one if at least the given part of the beat has passed.</summary>
    public static OffsetOutput CalculateOffset(
        double songTime, int beatIndex, float beatIndexToSeconds, float percentOfBeatConsideredToNext)
    {
        var intoBeat = (float)(songTime - beatIndex * (double)beatIndexToSeconds);
        var isCurrent = intoBeat < beatIndexToSeconds * percentOfBeatConsideredToNext;
        OffsetOutput offset = isCurrent
            ? new(intoBeat, -intoBeat, true, beatIndex) : new(intoBeat, beatIndexToSeconds - intoBeat, false, beatIndex + 1);
        Log($"CalculateOffset To {(isCurrent ? "current" : "next")} beat: {offset.usingBeatIndex} adjustedOffset: {offset.adjustedOffset}");
        return offset;
    }

    /// <summary>Assigns a tap to one of the three beats around it: the one whose offset is nearest to the calibration so far.</summary>
    public static OffsetOutput CalculateOffsetNearestToCurrent(
        float? currentCalibrationValue, double songTime, int beatIndex, float beatIndexToSeconds)
    {
        if (currentCalibrationValue is not { } expected) return default;
        var current = CalculateOffset(songTime, beatIndex, beatIndexToSeconds, 1) with { withinThreshold = false };
        var previous = current with { adjustedOffset = current.adjustedOffset - beatIndexToSeconds, usingBeatIndex = beatIndex - 1 };
        var next = current with { adjustedOffset = beatIndexToSeconds - current.preAdjustedOffset, usingBeatIndex = beatIndex + 1 };
        float Distance(in OffsetOutput offset) => Math.Abs(offset.adjustedOffset - expected);
        var later = Distance(current) <= Distance(next) ? current : next;
        var nearest = Distance(previous) <= Distance(later) ? previous : later;
        var name = nearest == previous ? "previous" : nearest == current ? "current" : "next";
        Log($"CalculateOffsetNearestToCurrent To {name} beat: {nearest.usingBeatIndex} adjustedOffset: {nearest.adjustedOffset}");
        return nearest;
    }
}
