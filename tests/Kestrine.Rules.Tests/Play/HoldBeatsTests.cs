namespace Kestrine.Rules.Tests.Play;

public sealed class HoldBeatsTests
{
    [Theory]
    [InlineData(4, 8, BeatTimeFrequencyType.EveryFullBeat, false, new[] { 4.0, 5, 6, 7, 8 })]
    [InlineData(4, 8, BeatTimeFrequencyType.EveryFullBeat, true, new[] { 5.0, 6, 7, 8 })]
    [InlineData(4.5, 6, BeatTimeFrequencyType.EveryFullBeat, true, new[] { 5.0, 6 })]
    // Due to rounding, the hold starts just after a beat. All of its beats are late by the same time, so the last one lies after the hold's
    // end. The first one must still be left out.
    [InlineData(400.00003f, 402, BeatTimeFrequencyType.EveryFullBeat, true, new[] { 401.0 })]
    [InlineData(8, 4, BeatTimeFrequencyType.EveryHalfBeat, false, new double[0])]
    public void A_hold_vibrates_on_every_beat_and_can_skip_the_first_one(
        double start, double end, BeatTimeFrequencyType type, bool ignoreFirst, double[] expected)
    {
        var beats = HoldBeats.GenerateHapticBeatTimes(start, end, 1, type, ignoreFirst);
        Assert.Equal(expected, beats.Select(static beat => Math.Round(beat, 3)));
    }
}
