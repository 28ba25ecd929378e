using System.Globalization;
using static Quillon.Hosting.MathVantorUtils;

namespace Kestrine.Screens.Calibration;

// The calibration's progress and its result.
public sealed partial class ManualCalibrationLogic
{
    /// <summary>The final value if the settings don't say which taps to use. It isn't a valid calibration.</summary>
    public const float NoValue = -999;

    float calibrationProgress;
    int? calibrationProgressDoingPoorHistoryCount;
    int calibrationProgressStepsFinishStage;
    float? firstStepCalibrationValue;

    public float GetCalibrationProgress() => calibrationProgress;
    public bool CanFinishFromNow() => calibrationProgressStepsFinishStage >= settings?.SecondPassGoodTapsToFinish;

    public void AddCalibrationProgress(float amount)
    {
        var before = calibrationProgress;
        calibrationProgress = Math.Clamp(before + amount, 0, 1);
        Log($"Adjusted calibration progress. {amount}. Before: {before}. Now: {calibrationProgress}");
    }

    /// <summary>Changes the progress by the current step's amount, which is already negative for a decrease.</summary>
    public void AddCalibrationProgress(bool increase)
    {
        if (currentStep == null) return;
        Log($"{(increase ? "Increasing" : "Decreasing")} calibration progress");
        AddCalibrationProgress(increase ? currentStep.ProgressIncreaseAmount : currentStep.ProgressDecreaseAmount);
    }

    public void IncreaseCalibrationProgress() => AddCalibrationProgress(true);
    public void DecreaseCalibrationProgress() => AddCalibrationProgress(false);

    public void GiveSmallAmountOfProgress()
    {
        if (currentStep != null) AddCalibrationProgress(currentStep.ProgressDoingPoorEachAmount);
    }

    public ConsideredGoodOutput? AssessTapsConsideredGood(IReadOnlyList<float> tapHistoryForStep)
    {
        if (currentStep == null) return null;
        if (currentStep.StepHistoryTakeLastValues <= 0)
        {
            Logger.WarnCh(Channel, "FirstPassTakeLastValues was less than or equal 0. Needs to be positive. Aborting.");
            return null;
        }

        var count = Math.Min(tapHistoryForStep.Count, currentStep.StepHistoryTakeLastValues);
        float min = float.MaxValue, max = float.MinValue, total = 0;
        for (var i = tapHistoryForStep.Count - count; i < tapHistoryForStep.Count; i++)
        {
            min = Math.Min(min, tapHistoryForStep[i]);
            max = Math.Max(max, tapHistoryForStep[i]);
            total += tapHistoryForStep[i];
        }

        return new(
            currentStep.StepHistoryTakeLastValues, count, min, max, max - min, total, currentStep.OffsetsRangeConsideredGood,
            max - min <= currentStep.OffsetsRangeConsideredGood);
    }

    /// <summary>Updates the calibration's progress. To be called after each accepted tap.</summary>
    public AssessmentOutput? AssesLatestCalibration()
    {
        if (settings == null || currentStep == null || AssessTapsConsideredGood(tapOffsetHistoryForStep) is not { } agreement) return null;

        var taps = tapOffsetHistoryForStep.Count;
        var result = AssessmentResult.Continue;
        if (taps > currentStep.StepHistoryTakeLastValues)
        {
            var range = agreement.mostRecentRange;
            var limit = agreement.rangeConsideredGood;
            Log($"Is within 'good' range? range: {range} range considered good: {limit} good: {agreement.isRangeConsideredGood}");
        }

        if (taps <= currentStep.StepHistoryTakeLastValues)
        {
            if (taps >= 1 && currentStep.IncreaseAllFirstValuesBy > 0)
            {
                Log($"In the first steps where we automatically increase values by: {currentStep.IncreaseAllFirstValuesBy}");
                AddCalibrationProgress(currentStep.IncreaseAllFirstValuesBy);
            }
        }
        else if (agreement.isRangeConsideredGood) result = TapsAgree();
        else if (calibrationProgressDoingPoorHistoryCount == null)
        {
            calibrationProgressDoingPoorHistoryCount = taps;
            calibrationProgressStepsFinishStage = 0;
        }

        if (calibrationProgressDoingPoorHistoryCount is { } poorSince)
        {
            GiveSmallAmountOfProgress();
            Log($"Considered doing poorly. counter: {poorSince}, taps after: {taps - poorSince}");
            if (taps - poorSince > currentStep.ProgressNumberOfBadTapsToStartDecrease)
            {
                DecreaseCalibrationProgress();
                calibrationProgressDoingPoorHistoryCount = null;
            }
        }

        return new(result, Average(tapOffsetHistorySorted), Median(tapOffsetHistorySorted), agreement);
    }

    AssessmentResult TapsAgree()
    {
        IncreaseCalibrationProgress();
        calibrationProgressDoingPoorHistoryCount = null;
        // Allows for rounding errors: steps of 0.1 never add up to exactly 1.
        if (calibrationProgress < currentStep!.ProgressRequiredToFinish - 1e-6f) return AssessmentResult.Continue;
        firstStepCalibrationValue ??= GetCalibrationValueToUse();
        if (!currentStep.CanFinishFromThisStep)
        {
            Log($"At stage limit. Moving to next step.");
            return AssessmentResult.GoToNextStep;
        }
        Log($"At stage limit. Increasing steps at 1 counter: {calibrationProgressStepsFinishStage}");
        calibrationProgressStepsFinishStage++;
        return AssessmentResult.Continue;
    }

    /// <summary>Returns the mean or median of all taps so far, as the settings choose. Null if they choose neither.</summary>
    public float? GetCalibrationValueToUse()
    {
        switch (settings?.ValueToSetCalibrationWith)
        {
            case ManualCalibrationValueToUse.Mean: return Average(tapOffsetHistorySorted);
            case ManualCalibrationValueToUse.Median: return Median(tapOffsetHistorySorted);
        }
        Logger.WarnCh(Channel, settings == null
            ? "No settings - cannot decide which value to set. Aborting." : "No 'value to use set' in CMS. Not doing anything.");
        return null;
    }

    /// <summary>Returns the calibration in seconds. Null if there is nothing to store.</summary>
    public float? GetFinalCalibrationValue(float testingPredictedOffset, bool logValues = false)
    {
        if (GetCalibrationValueToUse() is not { } all) return null;
        (var source, var value) = testingStepSetup is { TestingStepEnabled: true }
            ? ($"Our original calibration from stage 1 & 2 was: {all}, after the testing step it will be:", testingPredictedOffset)
            : settings!.ValueSetsToUse switch
            {
                ManualCalibrationValueSetsToUse.CombinationOfBothStages => ("Using combination of both stages:", all),
                ManualCalibrationValueSetsToUse.JustFirstStage => ("Using values from just first stage:", GetFirstStageCalibrationValue()),
                ManualCalibrationValueSetsToUse.JustLastStage => ("Using values from just last stage:", GetMedianForLastStep()),
                ManualCalibrationValueSetsToUse.StepContributionBools =>
                    ("Using values from stages that are marked to contribute:", GetMedianForContributingSteps()),
                _ => ((string?)null, NoValue),
            };

        if (logValues)
        {
            var first = GetFirstStageCalibrationValue();
            var last = GetMedianForLastStep();
            Log($"Our first stage calibration value was: {first}, our 2nd stage calibration was: {last}");
            if (source != null) Log($"{source} {value}");
        }

        return value;
    }

    /// <summary>Returns all data that the calibration was calculated from.</summary>
    public Dictionary<string, object> GetFullDebugOutput()
    {
        static object TextOf(float? value) => value is { } set ? FormattableString.Invariant($"{set}") : "-none-";
        static object Join<T>(List<T> values) where T : IFormattable =>
            values.Count == 0
                ? "-no entries-" : string.Join(", ", values.Select(value => value.ToString(null, CultureInfo.InvariantCulture)));

        return new()
        {
            ["calibrationProgress"] = calibrationProgress,
            ["calibrationProgressDoingPoorHistoryCount"] = calibrationProgressDoingPoorHistoryCount ?? -1,
            ["calibrationProgressStepsAt1"] = calibrationProgressStepsFinishStage,
            ["mean"] = Average(tapOffsetHistorySorted),
            ["median"] = Median(tapOffsetHistorySorted),
            ["medianOfLastStage"] = GetMedianForLastStep(),
            ["PercentOfBeatConsideredToNext"] = settings?.PercentOfBeatConsideredToNext ?? 0,
            ["ValueToSetCalibrationWith"] = (settings?.ValueToSetCalibrationWith ?? ManualCalibrationValueToUse.None).ToString(),
            ["calibrationValueToUse"] = TextOf(GetFinalCalibrationValue(0)),
            ["firstStepCalibrationValue"] = TextOf(firstStepCalibrationValue),
            ["InputLagCompenstation"] = settings?.InputLagCompenstation ?? 0,
            ["ignoreSameBeatCounter"] = FormattableString.Invariant($"{ignoreSameBeatCounter}"),
            ["tapSongTimesHistory"] = Join(tapSongTimesHistory),
            ["tapBeatIndexHistory"] = Join(tapBeatIndexHistory),
            ["tapBeatIndexUsedHistory"] = Join(tapBeatIndexUsedHistory),
            ["tapOffsetHistory"] = Join(tapOffsetHistory),
            ["tapOffsetHistorySorted"] = Join(tapOffsetHistorySorted),
            ["firstStageBeatIndexToSeconds"] = TextOf(firstStageBeatIndexToSeconds),
            ["lastStageBeatIndexToSeconds"] = TextOf(lastStageBeatIndexToSeconds),
        };
    }

    public float GetMedianForLastStep() => MedianUnsorted(tapOffsetHistoryForStep);
    public float GetMedianForContributingSteps() => MedianUnsorted(tapOffsetHistoryForContributingSteps);
    public float GetFirstStageCalibrationValue() => firstStepCalibrationValue ?? 0;
}
