using Vantor.Animation;

namespace Kestrine.Play.Tests.Stage;

public sealed class PlayExtrasTests : PlayTest, ITimeBasedTweenerChangeListener, IRhythmGameTweakablesChangeListener
{
    readonly List<float> values = [];
    int completed, tweaked;

    void ITimeBasedTweenerChangeListener.TimeBasedTweenerChanged(TimeBasedTweener tweener, float progress, float value) =>
        values.Add(value);
    void ITimeBasedTweenerChangeListener.TimeBasedTweenerComplete(TimeBasedTweener tweener) => completed++;
    void IRhythmGameTweakablesChangeListener.RhythmGameTweakablesChanged(RhythmGameTweakables tweakables) => tweaked++;

    [Fact]
    public void A_tween_uses_the_songs_time_until_it_is_switched_to_system_time()
    {
        TimeBasedTweener tweener = new(this);
        tweener.Tween(2, 1, Ease.Linear, TimeBasedTweener.eTimeType.SuppliedTime);
        foreach (var time in new[] { 1, 2.5, 2.25 }) tweener.Tick(time);
        Assert.Equal([0, 0.5f, 0.25f], values);
        // The song's time has stopped, but the frames' time goes on.
        tweener.TimeType = TimeBasedTweener.eTimeType.SystemTime;
        for (var i = 0; i < 50; i++)
        {
            Engine.Frame();
            tweener.Tick(2.25);
        }
        Assert.Equal((1, 1f, false), (completed, tweener.Value, tweener.Active));
        tweener.Tween(2, 0, Ease.Linear, TimeBasedTweener.eTimeType.SuppliedTime);
        tweener.Tick(2);
        Assert.Equal((2, 1f), (completed, tweener.Value));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Strict_timing_has_its_own_colours_for_judgements(bool trains)
    {
        // If a judgement has no colour, it is shown in white.
        Config.TopOfFunnelConfig.FeedbackColoursByScoreTypePerfectAlternative = [];
        RhythmGameColours shown = new(Config, new(new() { playerCustomisations = new() { AccuracyModeEnabled = trains } }));
        Assert.Equal(trains, shown.GetLaneColourForScore(Model.Play.ScoreType.APLUS) == Color.White);
    }

    [Fact]
    public void Only_the_first_of_two_colours_configured_for_a_judgement_is_used()
    {
        var rows = Config.TopOfFunnelConfig.FeedbackColoursByScoreType;
        Model.Play.FeedbackColourByScoreType second = new() { ScoreType = rows[0].ScoreType, Colours = rows[^1].Colours };
        var before = new RhythmGameColours(Config, null).GetLaneColourForScore(second.ScoreType);
        Config.TopOfFunnelConfig.FeedbackColoursByScoreType = [.. rows, second];
        Assert.Equal(before, new RhythmGameColours(Config, null).GetLaneColourForScore(second.ScoreType));
    }

    [Fact]
    public void A_preset_changes_many_tweakables_and_notifies_listeners_once()
    {
        var tweakables = Get<RhythmGameTweakables>();
        tweakables.AddListener(this, notifyImmediately: false);
        tweakables.SelectPreset(RhythmGameTweakables.TweakablesPreset.Beatmapping);
        Assert.Equal(1, tweaked);
        Assert.False(tweakables.IsTweakableVisualsEnabled(RhythmGameTweakables.Tweakable.HUD)
            || tweakables.IsTweakableProcessingEnabled(RhythmGameTweakables.Tweakable.VFX));
        Assert.True(tweakables.IsTweakableFullyActive(RhythmGameTweakables.Tweakable.InteractionVisuals));
        tweakables.SelectPreset(RhythmGameTweakables.TweakablesPreset.AllActive);
        Assert.True(tweakables.IsTweakableFullyActive(RhythmGameTweakables.Tweakable.VFX));
        tweakables.DisableTweakableVisuals(RhythmGameTweakables.Tweakable.VFX);
        Assert.Equal(2, tweaked);
    }

    [Theory]
    [InlineData(2, new[] { 0, 0, 0, 1, 0, 0, 0, 1 })]
    [InlineData(10, new[] { 2, 2, 2, 4 })]
    public void A_hold_with_an_event_tile_gives_the_tiles_points_in_steps(int points, int[] gains) =>
        Assert.Equal(gains, gains.Select((_, i) => RhythmGameTotaliserEventTilesSystem.GetGain(points, i + 1, gains.Length)));

    [Fact]
    public void The_tiles_of_an_event_are_distributed_between_the_checkpoints()
    {
        Setup.AssociatedLiveOpsEvent = new LiveOpsTotaliserEventTemplate();
        var settings = Config.LiveOpsTotaliserEventSettings;
        settings.tileCountsByStage = [new() { min = 2, max = 2 }, new() { min = 3, max = 3 }];
        settings.tileGroupingChance = 0;
        settings.tapScores = [new() { ScoreType = ScoreType.APLUS, Value = 4 }];
        Load(Chart([.. Enumerable.Range(4, 90).Select(beat => Tap(beat))], [new() { BeatIndex = 33 }, new() { BeatIndex = 63 }]));
        int[] tiles = [.. Notes.Interactions.Where(note => note.IsTotaliserEventTile).Select(note => note.Info.Id)];
        Assert.Equal((2, 3), (tiles.Count(id => id < 29), tiles.Count(id => id is > 29 and < 59)));
        Assert.Equal(5, tiles.Length);
        // Event tiles keep a minimum distance, unless there is a checkpoint between them.
        Assert.True(tiles.Zip(tiles.Skip(1)).All(pair => pair.Second - pair.First > 3 || pair is { First: < 29, Second: > 29 }));

        var system = Get<RhythmGameTotaliserEventTilesSystem>();
        new PerfectPlayer(Notes, OnLane).PlayAll();
        foreach (var data in Recorder.Collected) system.Collected(data);
        Assert.Equal(20, system.Points);
    }
}
