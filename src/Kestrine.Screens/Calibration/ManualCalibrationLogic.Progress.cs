namespace Kestrine.Screens.Calibration;

// How far the player is, and what comes of it.
public sealed partial class ManualCalibrationLogic
{
    /// <summary>What the final value is when the settings name none. It is no calibration.</summary>
    public const float NoValue = -999;

    float calibrationProgress;
    int? calibrationProgressDoingPoorHistoryCount;
    int calibrationProgressStepsFinishStage;
    float? firstStepCalibrationValue;

    public float GetCalibrationProgress() => calibrationProgress;
    public bool CanFinishFromNow() => calibrationProgressStepsFinishStage >= settings?.SecondPassGoodTapsToFinish;

    public void AddCalibrationProgress(float amount) => calibrationProgress = Math.Clamp(calibrationProgress + amount, 0, 1);
    public void IncreaseCalibrationProgress() => AddCalibrationProgress(currentStep?.ProgressIncreaseAmount ?? 0);
    /// <summary>The step's amount is negative.</summary>
    public void DecreaseCalibrationProgress() => AddCalibrationProgress(currentStep?.ProgressDecreaseAmount ?? 0);
    public void GiveSmallAmountOfProgress() => AddCalibrationProgress(currentStep?.ProgressDoingPoorEachAmount ?? 0);

    public ConsideredGoodOutput? AssessTapsConsideredGood(IReadOnlyList<float> tapHistoryForStep)
    {
        if (currentStep == null) return null;
        if (currentStep.StepHistoryTakeLastValues <= 0)
        {
            Logger.WarnCh(Channel, "FirstPassTakeLastValues was less than or equal 0. Needs to be positive. Aborting.");
            return null;
        }
        int count = Math.Min(tapHistoryForStep.Count, currentStep.StepHistoryTakeLastValues);
        float min = float.MaxValue, max = float.MinValue, total = 0;
        for (int i = tapHistoryForStep.Count - count; i < tapHistoryForStep.Count; i++)
        {
            min = Math.Min(min, tapHistoryForStep[i]);
            max = Math.Max(max, tapHistoryForStep[i]);
            total += tapHistoryForStep[i];
        }
        return new(currentStep.StepHistoryTakeLastValues, count, min, max, max - min, total, currentStep.OffsetsRangeConsideredGood, max - min <= currentStep.OffsetsRangeConsideredGood);
    }

    /// <summary>To be called after each tap that was taken.</summary>
    public AssessmentOutput? AssesLatestCalibration()
    {
        if (settings == null || currentStep == null || AssessTapsConsideredGood(tapOffsetHistoryForStep) is not { } agreement) return null;
        int taps = tapOffsetHistoryForStep.Count;
        AssessmentResult result = AssessmentResult.Continue;
        if (taps <= currentStep.StepHistoryTakeLastValues)
        {
            if (taps >= 1 && currentStep.IncreaseAllFirstValuesBy > 0) AddCalibrationProgress(currentStep.IncreaseAllFirstValuesBy);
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
            if (taps - poorSince > currentStep.ProgressNumberOfBadTapsToStartDecrease)
            {
                DecreaseCalibrationProgress();
                calibrationProgressDoingPoorHistoryCount = null;
            }
        }
        return new(result, Mean(tapOffsetHistorySorted), Median(tapOffsetHistorySorted), agreement);
    }

    AssessmentResult TapsAgree()
    {
        IncreaseCalibrationProgress();
        calibrationProgressDoingPoorHistoryCount = null;
        // Steps of a tenth never add up to exactly 1.
        if (calibrationProgress < currentStep!.ProgressRequiredToFinish - 1e-6f) return AssessmentResult.Continue;
        firstStepCalibrationValue ??= GetCalibrationValueToUse();
        if (!currentStep.CanFinishFromThisStep) return AssessmentResult.GoToNextStep;
        calibrationProgressStepsFinishStage++;
        return AssessmentResult.Continue;
    }

    /// <summary>What all taps so far come to.</summary>
    public float? GetCalibrationValueToUse() => settings?.ValueToSetCalibrationWith switch
    {
        ManualCalibrationValueToUse.Mean => Mean(tapOffsetHistorySorted),
        ManualCalibrationValueToUse.Median => Median(tapOffsetHistorySorted),
        _ => null,
    };

    /// <summary>In seconds; null when there is nothing to store.</summary>
    public float? GetFinalCalibrationValue(float testingPredictedOffset)
    {
        if (GetCalibrationValueToUse() is not { } all) return null;
        if (testingStepSetup is { TestingStepEnabled: true }) return testingPredictedOffset;
        return settings!.ValueSetsToUse switch
        {
            ManualCalibrationValueSetsToUse.CombinationOfBothStages => all,
            ManualCalibrationValueSetsToUse.JustFirstStage => GetFirstStageCalibrationValue(),
            ManualCalibrationValueSetsToUse.JustLastStage => GetMedianForLastStep(),
            ManualCalibrationValueSetsToUse.StepContributionBools => GetMedianForContributingSteps(),
            _ => NoValue,
        };
    }

    public float GetMedianForLastStep() => Median([.. tapOffsetHistoryForStep.Order()]);
    public float GetMedianForContributingSteps() => Median([.. tapOffsetHistoryForContributingSteps.Order()]);
    public float GetFirstStageCalibrationValue() => firstStepCalibrationValue ?? 0;

    static float Mean(List<float> values) => values.Count == 0 ? 0 : values.Sum() / values.Count;

    static float Median(List<float> sorted) => sorted.Count == 0 ? 0 : (sorted[(sorted.Count - 1) / 2] + sorted[sorted.Count / 2]) * 0.5f;
}
