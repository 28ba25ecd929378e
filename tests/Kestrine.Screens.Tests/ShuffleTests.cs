/*
 * Drives the shuffle controller in a session and checks which songs the shared model then holds as
 * previous, current and next. Each test first settles what the player owns, by granting the
 * campaign's songs or by cutting down the owned list. It then chooses a song or forces a refresh,
 * so that the model is filled from that ownership before any move is checked.
 */
using Kestrine.Rules.Songs;
using Kestrine.Screens.Shuffle;

namespace Kestrine.Screens.Tests;

/// <summary>Browsing the songs that a player owns.</summary>
public sealed class ShuffleTests : SessionTest
{
    readonly ShufflePlayModel model;
    readonly ShufflePlayController controller;
    readonly UserBeatmaps beatmaps;

    public ShuffleTests() =>
        (model, controller, beatmaps) = (Session<ShufflePlayModel>(), Session<ShufflePlayController>(), Session<UserBeatmaps>());

    /// <summary>
    /// The song that was current becomes the previous one, which a later assertion on
    /// PreviousBeatmap relies on.
    /// </summary>
    void Choose(BeatmapTO song) =>
        controller.SetNewCurrentSong(song.template, ShufflePlayController.MoveCurrentType.MoveCurrentToPrevious, refreshVisuals: false);

    void GiveAllSongs()
    {
        foreach (var song in Session<CampaignSongsSystem>().AllBeatmapsInUserCampaign)
            beatmaps.Cmd_CreateBeatmapTO(song, BeatmapRewardSource.Cheat);
    }

    [Fact]
    public void Every_song_is_suggested_and_none_is_repeated_soon()
    {
        GiveAllSongs();
        // Tutorial songs are left out because the last assertions compare exact counts: one
        // suggested tutorial song would make the distinct count too high.
        var owned = beatmaps.Songs.Where(song => !song.template.IsTutorial()).ToList();
        Assert.True(owned.Count > 8);
        Choose(owned[0]);
        List<BeatmapTO> seen = [];
        // Thirty moves per owned song give each one many chances to come up: 10 songs make 300
        // moves.
        for (var i = 0; i < owned.Count * 30; i++)
        {
            controller.MoveToNextBeatmap(isAutoShuffle: false);
            // The check comes before the song is added, so it compares with the four moves before
            // this one and not with itself.
            Assert.DoesNotContain(model.CurrentBeatmap, seen.TakeLast(4));
            seen.Add(model.CurrentBeatmap!);
        }
        Assert.Equal(owned.Count, seen.Distinct().Count());
        Assert.Equal(owned.Count * 30, model.AnalyticsShuffleForwardCount);
    }

    [Fact]
    public void Going_one_song_forward_and_back_restores_the_current_and_the_next_songs()
    {
        GiveAllSongs();
        Choose(beatmaps.Songs[0]);
        // The third song must not be another chart of the first one. Otherwise it would replace the first one, and the player couldn't go
        // back.
        while (ShufflePlayPickers.AreEditionsOfOneSong(model.CurrentBeatmap!.template, model.SecondNextBeatmap!.template))
            controller.ForceRefreshNextBeatmaps();
        var (first, second, third) = (model.CurrentBeatmap, model.NextBeatmap, model.SecondNextBeatmap);
        controller.MoveToNextBeatmap(isAutoShuffle: false);
        controller.MoveToPreviousBeatmap();
        // The third song is compared too, so going back must restore the queue as it was and not
        // draw new songs.
        Assert.Equal((first, second, third), (model.CurrentBeatmap, model.NextBeatmap, model.SecondNextBeatmap));
        Assert.Null(model.PreviousBeatmap);

        // The player chooses a song from a list. That song was already among the next ones.
        Choose(third!);
        Assert.Equal((first, third), (model.PreviousBeatmap, model.CurrentBeatmap));
        Assert.DoesNotContain(third, model.NextBeatmaps);

        beatmaps.SubCmd_LockSong(first!.template);
        controller.Sanitise();
        Assert.Null(model.PreviousBeatmap);
        Assert.Equal(2, model.NextBeatmaps.Count);
    }

    [Fact]
    public void A_song_picker_without_a_weight_is_used_if_no_other_picker_finds_a_song()
    {
        GiveAllSongs();
        var settings = Config.GameConfig.ShufflePlaySettings;
        var shipped = settings.BeatmapPickers;
        // The configuration outlives this refresh, so the shipped pickers are put back even if the
        // refresh throws.
        settings.BeatmapPickers = [new(settings.Root)];
        try { controller.ForceRefreshAll(); }
        finally { settings.BeatmapPickers = shipped; }
        Assert.NotEmpty(model.NextBeatmaps);
    }

    [Theory]
    [InlineData(1), InlineData(2), InlineData(3)]
    public void The_next_song_differs_from_the_current_song_if_the_player_owns_at_least_two_songs(int count)
    {
        // Keeps the first songs only: with 10 owned and a count of 3, seven are removed from index
        // 3 on.
        beatmaps.Songs.RemoveRange(count, beatmaps.Songs.Count - count);
        controller.ForceRefreshAll();
        Choose(beatmaps.Songs[0]);
        for (var i = 0; i < 10; i++)
        {
            var before = model.CurrentBeatmap;
            controller.MoveToNextBeatmap(isAutoShuffle: false);
            // One assertion covers both cases: a single owned song has to follow itself, while two
            // or three songs have to alternate with another.
            Assert.Equal(count == 1, before == model.CurrentBeatmap);
            Assert.DoesNotContain(model.CurrentBeatmap, model.NextBeatmaps);
        }
    }
}
