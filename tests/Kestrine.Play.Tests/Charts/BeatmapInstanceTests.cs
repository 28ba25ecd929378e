/*
 * Checks what SetupWithBeatmap makes of a chart: which notes remain, when swipes are removed and
 * which time windows apply. Each test builds a small chart, sets up Instance with it and reads the
 * result. The chart must come out unchanged, since the instance works on copies.
 */
namespace Kestrine.Play.Tests.Charts;

public sealed class BeatmapInstanceTests : PlayTest
{
    [Fact]
    public void A_play_uses_copies_of_the_notes_that_lie_within_the_song()
    {
        // The note at -0.2 is dropped, while the one at -0.1 is still kept.
        var chart = Chart(Tap(-0.2f), Tap(-0.1f), Hold(4, 12), Tap(8));
        Instance.SetupWithBeatmap(chart);
        // The hold ends after the last note has begun, but it isn't removed.
        Assert.Equal([-0.1f, 4f, 8f], Instance.InteractionData.Select(note => (float)note.GetStartBeatIndex()));
        // The end comes from the hold, which lasts until beat 12, and not from the tap at beat 8.
        Assert.Equal(12, Instance.BeatmapEndIndex);
        Assert.DoesNotContain(Instance.InteractionData[0], chart.GetInteractionData());
    }

    [Theory]
    [InlineData(true, false, FlickDirection.None, FlickDirection.Left)]
    [InlineData(false, true, FlickDirection.Up, FlickDirection.None)]
    public void Taps_and_holds_lose_their_swipes_while_swipes_are_not_unlocked(
        bool taps, bool holds, FlickDirection tap, FlickDirection hold)
    {
        Instance.SetupWithBeatmap(
            Chart(Tap(4, flick: FlickDirection.Up), Hold(5, 7, flick: FlickDirection.Left), SwitchHold(FlickDirection.Up, (8, 1), (9, 2))),
            null, new() { ConvertSwipesToTaps = taps, ConvertHoldSwipesToHolds = holds });
        // The hold that switches lanes keeps its swipe under both settings.
        Assert.Equal([tap, hold, FlickDirection.Up], Instance.InteractionData.Select(note => note.GetFlickDirection()));
    }

    [Theory]
    [InlineData(new[] { 1.5f, 2 }, 1.5f, 2)]
    [InlineData(new[] { 1.5f, 2, 3 }, 1, 1)]
    [InlineData(new float[0], 1, 1)]
    public void Overridden_time_windows_are_ignored_if_their_number_does_not_match_the_chart(float[] values, float first, float second)
    {
        var chart = Chart(Tap(4));
        // With two windows here, only a list of two values fits. Three values or none leave both
        // multipliers at 1.
        chart.GetInteractionsReference()!.MaxHitTimeOffsetMultipliers = [new() { BeatIndex = 2, Multiplier = 1 },
            new() { BeatIndex = 6, Multiplier = 1 }];
        BeatmapOverrideTemplate overrides = new(Root)
        {
            MaxHitTimeOffsetMultiplierOverridesStandard = [new(
                Root) { Difficulty = chart.GetDifficulty(), MaxHitTimeOffsetMultipliers = values }],
        };
        Instance.SetupWithBeatmap(chart, overrides);
        // At this tempo, beat 2 is at 1 second.
        Assert.Equal(
            (1, first, second), (Instance.GetTapAreaModifier(0.99), Instance.GetTapAreaModifier(1), Instance.GetTapAreaModifier(3)));
        // The override may only change the instance. The chart keeps its own multiplier.
        Assert.Equal(1, chart.GetMaxHitTimeOffsetMultipliers()[0].Multiplier);
    }
}
