using Kestrine.Screens.Calibration;

namespace Kestrine.Screens.Tests;

public sealed class CalibrationMathsTests
{
    static readonly ManualCalibrationTestingStepSetup Setup = new()
    {
        NumericMinimumValueMS = -300, NumericMaximumValueMS = 50, NumericButtonAdjustmentAmountMS = 10,
        NumericButtonPositiveAdjustmentAmountMS = 10,
    };

    [Theory]
    [InlineData(-15, -20)]
    [InlineData(-25, -20)]
    [InlineData(5, 0)]
    [InlineData(15, 20)]
    [InlineData(900, 50)]
    [InlineData(-900, -300)]
    public void A_stored_calibration_value_is_rounded_to_a_value_that_the_buttons_can_reach(int stored, int shown) =>
        Assert.Equal(shown, ManualCalibrationNumericControls.OntoGrid(stored, Setup));

    [Fact]
    public void The_minus_button_of_the_calibration_sets_a_positive_value_to_zero()
    {
        ManualCalibrationTestingStepSetup setup = new()
        {
            NumericMinimumValueMS = -12, NumericMaximumValueMS = 20, NumericButtonAdjustmentAmountMS = 5,
            NumericButtonPositiveAdjustmentAmountMS = 10,
        };
        var value = 0;
        int[] ways = [1, 1, 1, -1, -1, -1, -1, 1];
        Assert.Equal(
            [10, 20, 20, 0, -5, -10, -12, -7], ways.Select(way => value = ManualCalibrationNumericControls.Adjust(value, way, setup)));
    }

    [Theory]
    [InlineData(-0.0105, -11)]
    [InlineData(0.0105, 10)]
    public void Seconds_are_converted_to_milliseconds_and_rounded_down(double seconds, int ms) =>
        Assert.Equal(ms, ManualCalibrationUtils.ConvertToMS(seconds));

    [Theory]
    [InlineData(-0.25, 0.75)]
    [InlineData(1.25, 0.25)]
    [InlineData(0.5, 0.5)]
    public void Progress_wraps_around_in_both_directions(double progress, double wrapped) =>
        Assert.Equal(wrapped, ManualCalibrationTestingStep.WrapPercent(progress));
}

public sealed class CalibrationTapsTests
{
    const float Beat = 0.5f;

    readonly ManualCalibrationStep step = new()
    {
        ConsiderPercentToNextBeat = true, StepHistoryTakeLastValues = 3, OffsetsRangeConsideredGood = 0.02f, ProgressIncreaseAmount = 0.5f,
        ProgressDecreaseAmount = -0.5f, ProgressRequiredToFinish = 1, ProgressNumberOfBadTapsToStartDecrease = 1,
    };
    readonly ManualCalibrationLogic logic = new();

    public CalibrationTapsTests()
    {
        logic.SetSettings(new()
        {
            PercentOfBeatConsideredToNext = 0.5f, DoubleTapProtectionThreshold = 0.1f, SameBeatIgnore = true,
            ValueToSetCalibrationWith = ManualCalibrationValueToUse.Median,
            ValueSetsToUse = ManualCalibrationValueSetsToUse.CombinationOfBothStages,
        });
        logic.SetCurrentStep(step);
        logic.ResetStartingVariables();
        logic.ResetStepStateVariables();
    }

    TapOutput? Tap(double songTime) => logic.TouchAreaClicked((float)songTime, (int)Math.Floor(songTime / Beat), songTime, Beat);

    [Fact]
    public void Five_consistent_taps_complete_the_step_and_the_median_of_their_offsets_is_used()
    {
        AssessmentOutput? assessment = null;
        foreach (var late in new[] { 0.06, 0.05, 0.07, 0.06, 0.06 })
        {
            Assert.NotNull(Tap(logic.GetTapOffsetHistory().Count * Beat + 1 + late));
            assessment = logic.AssesLatestCalibration();
        }
        Assert.Equal(AssessmentResult.GoToNextStep, assessment!.Value.result);
        Assert.Equal(-0.06f, logic.GetFinalCalibrationValue(0)!.Value, 1e-4f);
    }

    [Fact]
    public void Inconsistent_taps_reduce_the_progress_but_never_below_zero()
    {
        double[] scattered = [0, 0.2, 0.05, 0.2, 0.02, 0.18, 0, 0.2];
        for (var i = 0; i < scattered.Length; i++)
        {
            Tap(1 + i * Beat + scattered[i]);
            Assert.Equal(AssessmentResult.Continue, logic.AssesLatestCalibration()!.Value.result);
        }
        Assert.Equal(0, logic.GetCalibrationProgress());
    }

    [Fact]
    public void A_second_tap_on_the_same_beat_is_ignored()
    {
        Assert.NotNull(Tap(1.01));
        Assert.Null(Tap(1.05));
        Assert.Null(Tap(1.2));
        Assert.Equal((-0.2f, 1), (MathF.Round(logic.LastTappedOffset!.Value, 3), logic.GetTapOffsetHistory().Count));
        // A tap shortly before a beat counts for that beat.
        Assert.Equal(3, Tap(1.4)!.Value.offsetOutput.usingBeatIndex);
    }

    [Theory]
    [InlineData(0.0, 4.1, 8, -0.1)]
    [InlineData(0.4, 4.1, 9, 0.4)]
    [InlineData(-0.6, 4.1, 7, -0.6)]
    public void A_tap_counts_for_the_beat_that_fits_the_previous_taps(float expected, double songTime, int beat, float offset)
    {
        var found = ManualCalibrationLogic.CalculateOffsetNearestToCurrent(expected, songTime, 8, Beat);
        Assert.Equal((beat, offset), (found.usingBeatIndex, MathF.Round(found.adjustedOffset, 3)));
    }
}
