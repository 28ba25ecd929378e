namespace Kestrine.Play.Tests.Charts;

public sealed class BeatmapInstanceTests : PlayTest
{
    [Fact]
    public void A_play_has_copies_of_the_charts_notes_within_the_song()
    {
        var chart = Chart(Tap(-0.2f), Tap(-0.1f), Hold(4, 12), Tap(8));
        Instance.SetupWithBeatmap(chart);
        // A hold that outlasts the last note stays.
        Assert.Equal([-0.1f, 4f, 8f], Instance.InteractionData.Select(note => (float)note.GetStartBeatIndex()));
        Assert.Equal(12, Instance.BeatmapEndIndex);
        Assert.DoesNotContain(Instance.InteractionData[0], chart.GetInteractionData());
    }

    [Theory]
    [InlineData(true, false, FlickDirection.None, FlickDirection.Left)]
    [InlineData(false, true, FlickDirection.Up, FlickDirection.None)]
    public void Swipes_that_are_not_unlocked_are_played_without(bool taps, bool holds, FlickDirection tap, FlickDirection hold)
    {
        Instance.SetupWithBeatmap(
            Chart(Tap(4, flick: FlickDirection.Up), Hold(5, 7, flick: FlickDirection.Left), SwitchHold(FlickDirection.Up, (8, 1), (9, 2))),
            null, new() { ConvertSwipesToTaps = taps, ConvertHoldSwipesToHolds = holds });
        Assert.Equal([tap, hold, FlickDirection.Up], Instance.InteractionData.Select(note => note.GetFlickDirection()));
    }

    [Theory]
    [InlineData(new[] { 1.5f, 2 }, 1.5f, 2)]
    [InlineData(new[] { 1.5f, 2, 3 }, 1, 1)]
    [InlineData(new float[0], 1, 1)]
    public void An_override_must_fit_the_chart(float[] values, float first, float second)
    {
        var chart = Chart(Tap(4));
        chart.GetInteractionsReference()!.MaxHitTimeOffsetMultipliers = [new() { BeatIndex = 2, Multiplier = 1 },
            new() { BeatIndex = 6, Multiplier = 1 }];
        BeatmapOverrideTemplate overrides = new(Root)
        {
            MaxHitTimeOffsetMultiplierOverridesStandard = [new(
                Root) { Difficulty = chart.GetDifficulty(), MaxHitTimeOffsetMultipliers = values }],
        };
        Instance.SetupWithBeatmap(chart, overrides);
        // Beat 2 is at one second.
        Assert.Equal(
            (1, first, second), (Instance.GetTapAreaModifier(0.99), Instance.GetTapAreaModifier(1), Instance.GetTapAreaModifier(3)));
        Assert.Equal(1, chart.GetMaxHitTimeOffsetMultipliers()[0].Multiplier);
    }
}
