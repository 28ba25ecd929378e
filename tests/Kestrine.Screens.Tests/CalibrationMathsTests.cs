using Kestrine.Screens.Calibration;

namespace Kestrine.Screens.Tests;

public sealed class CalibrationMathsTests
{
    static readonly ManualCalibrationTestingStepSetup Setup = new()
    {
        NumericMinimumValueMS = -300, NumericMaximumValueMS = 50, NumericButtonAdjustmentAmountMS = 10, NumericButtonPositiveAdjustmentAmountMS = 10,
    };

    [Theory]
    [InlineData(-15, -20)]
    [InlineData(-25, -20)]
    [InlineData(5, 0)]
    [InlineData(15, 20)]
    [InlineData(900, 50)]
    [InlineData(-900, -300)]
    public void A_stored_value_opens_within_the_limits_and_on_the_buttons_grid(int stored, int shown) =>
        Assert.Equal(shown, ManualCalibrationNumericControls.OntoGrid(stored, Setup));

    [Fact]
    public void Down_from_early_sound_leads_to_none_first()
    {
        ManualCalibrationTestingStepSetup setup = new()
        {
            NumericMinimumValueMS = -12, NumericMaximumValueMS = 20, NumericButtonAdjustmentAmountMS = 5, NumericButtonPositiveAdjustmentAmountMS = 10,
        };
        int value = 0;
        int[] ways = [1, 1, 1, -1, -1, -1, -1, 1];
        Assert.Equal([10, 20, 20, 0, -5, -10, -12, -7], ways.Select(way => value = ManualCalibrationNumericControls.Adjust(value, way, setup)));
    }

    [Theory]
    [InlineData(-0.0105, -11)]
    [InlineData(0.0105, 10)]
    public void Milliseconds_round_down(double seconds, int ms) => Assert.Equal(ms, ManualCalibrationUtils.ConvertToMS(seconds));

    [Theory]
    [InlineData(-0.25, 0.75)]
    [InlineData(1.25, 0.25)]
    [InlineData(0.5, 0.5)]
    public void Progress_wraps_both_ways(double progress, double wrapped) => Assert.Equal(wrapped, ManualCalibrationTestingStep.WrapPercent(progress));
}
