using Kestrine.Rules.Authoring;
using Kestrine.Screens.Tests.Play;
using Kestrine.Workshop.ChartLink;
using Kestrine.Workshop.SongList;

namespace Kestrine.Workshop.Tests;

public sealed class SongListTests : IDisposable
{
    readonly PlayScreensStage stage = new(static container =>
    {
        container.Bind<FindBeatmapFromTrackName>().Lazy();
        container.Bind<BeatmapSongListSearch>().Lazy();
    });

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Songs_found_by_artist_come_before_those_found_by_title_or_label()
    {
        var search = stage.Get<BeatmapSongListSearch>();
        Assert.DoesNotContain(search.SongsToPlay, variant => variant.idLabel.StartsWith("calibration"));
        Assert.Same(search.SongsToPlay, search.FindSongsContainingText("  ", true));
        Assert.Equal(["glass_tides-easy", "glass_tides-medium", "glass_tides-hard", "glass_tides-deluxe"], Find("TIDES"));
        Assert.Equal(["glass_tides-hard"], Find("tides-hard"));
        Assert.Empty(search.FindSongsContainingText("tides-hard", checkIdLabel: false));
        // Finds a song by the artist Velvet Antenna first, and then the song Velvet Elevator.
        Assert.Equal(["paper_satellites", "velvet_elevator"], Find("VELVET").Select(label => label.Split('-')[0]).Distinct());

        string[] Find(string text) => [.. search.FindSongsContainingText(text, checkIdLabel: true).Select(variant => variant.idLabel)];
    }

    [Fact]
    public void A_configured_list_replaces_the_list_of_unfinished_songs()
    {
        stage.Config.BeatmapConfig.BeatmapDebugList = [stage.Songs.BeatmapVariants[0]];
        Assert.Same(
            stage.Songs.BeatmapVariants[0], Assert.Single(BeatmappingContentUtils.GetAllWIPBeatmapVariants(stage.Songs, stage.Config)));
    }

    [Fact]
    public void The_songs_of_finished_and_unfinished_charts_can_be_listed()
    {
        var charts = BeatmappingContentUtils.GetAllBeatmapperCompletedBeatmaps(stage.Songs);
        Assert.Equal(BeatmappingContentUtils.GetAllBeatmapperCompletedVariants(stage.Songs).Count, charts.Count);
        Assert.Equal(charts.Select(static chart => chart.Song), BeatmappingContentUtils.GetAllBeatmapperCompletedBeatmapSongs(stage.Songs));
        Assert.All(BeatmappingContentUtils.GetAllWIPBeatmaps(stage.Songs),
            chart => Assert.Contains(chart.Song, BeatmappingContentUtils.GetAllWIPSongs(stage.Songs)));
    }

    [Theory]
    [InlineData("tst 12", true)]
    [InlineData("Mst", true)]
    [InlineData("my TST", false)]
    [InlineData("", false)]
    public void Unfinished_songs_are_recognised_by_their_names(string name, bool expected) =>
        Assert.Equal(expected, BeatmappingContentUtils.IsSongNameForBeatmapping(name));

    [Fact]
    public void The_chart_for_a_workstations_track_is_found_by_name_or_created()
    {
        var find = stage.Get<FindBeatmapFromTrackName>();
        var popups = 0;
        stage.Get<Signal<ShowPopupWithButtonsEvent>>().Add(_ => popups++);
        Assert.Same(stage.Beatmap, find.GetBeatmap(stage.Beatmap.idLabel.ToUpperInvariant()));

        var song = stage.Beatmap.Song!;
        var made = find.GetBeatmap($"{song.id}-Test")!;
        Assert.Equal(($"{song.id}-Test", song), (made.BeatmapVariantReference!.idLabel, made.Song));
        Assert.Same(made, find.GetBeatmap($"{song.id}-test"));

        Assert.Null(find.GetBeatmap("99999"));
        Assert.Null(find.GetBeatmap("nothing-easy"));
        Assert.Null(find.GetBeatmap(""));
        Assert.Equal(3, popups);
    }
}
