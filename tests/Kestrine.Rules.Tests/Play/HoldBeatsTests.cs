namespace Kestrine.Rules.Tests.Play;

public sealed class HoldBeatsTests
{
    [Theory]
    [InlineData(4, 8, BeatTimeFrequencyType.EveryFullBeat, false, new[] { 4.0, 5, 6, 7, 8 })]
    [InlineData(4, 8, BeatTimeFrequencyType.EveryFullBeat, true, new[] { 5.0, 6, 7, 8 })]
    [InlineData(4.5, 6, BeatTimeFrequencyType.EveryFullBeat, true, new[] { 5.0, 6 })]
    // Rounding put the start beside its beat. That moves the grid, and its last beat out of the hold, but the start stays out all the same.
    [InlineData(400.00003f, 402, BeatTimeFrequencyType.EveryFullBeat, true, new[] { 401.0 })]
    [InlineData(8, 4, BeatTimeFrequencyType.EveryHalfBeat, false, new double[0])]
    public void Haptic_beats_of_a_hold_lie_on_a_grid_and_can_skip_its_start(
        double start, double end, BeatTimeFrequencyType type, bool ignoreFirst, double[] expected)
    {
        var beats = HoldBeats.GenerateHapticBeatTimes(start, end, 1, type, ignoreFirst);
        Assert.Equal(expected, beats.Select(static beat => Math.Round(beat, 3)));
    }
}
