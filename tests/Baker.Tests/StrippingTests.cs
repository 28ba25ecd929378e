/*
 * Builds a small set of songs, beatmaps, variants, artists and texts, strips it once, and checks
 * what remains. The configs reach KestrineContentStripper only through the root they were
 * constructed with, so each has to be created on that root before Strip runs. The results are then
 * read back through the songs and texts variables kept here.
 */
using Kestrine.Baker.Stripping;
using Quillon.Serialisation;

namespace Baker.Tests;

public class StrippingTests
{
    readonly TesselRoot root = new();

    [Fact]
    public void Stripped_content_keeps_only_approved_songs_and_the_texts_that_the_game_needs()
    {
        SongTemplate Song(uint id, LegalState state, string title) =>
            new(root)
            {
                id = id, LegalState = state, SongTitleLoc_id = title, SongArtistLoc_id = "artist", artist_id = "ann",
                LegalAttribution = "secret",
            };
        // The variant shares the song's number while the beatmap gets ten times it, so song 3 has
        // beatmap 30 and variant 3.
        BeatmapTemplate Beatmap(uint song, BeatmapAvailability availability) =>
            new(root) { id = song * 10, Song_id = song, BeatmapVariantReference_id = song, availability = availability };
        Translation Text(string id) => new(root) { id = id };

        new GameConfig(root) { LoadingTips = new(root) { TipsLoc_id = ["LoadingTip-1"] } }.AddMissing();
        var songs = new SongConfig(root)
        {
            Songs = [Song(1, LegalState.Approved, "one"), Song(2, LegalState.Internal, "two"), Song(3, LegalState.Approved, "three")],
            Beatmaps = [Beatmap(1, BeatmapAvailability.InCampaign), Beatmap(2, BeatmapAvailability.InCampaign),
                Beatmap(3, BeatmapAvailability.Calibration)],
            BeatmapVariants = [new(root) { id = 1 }, new(root) { id = 2 }, new(root) { id = 3 }],
            SongArtists = [new(root) { id = "ann" }, new(root) { id = "bob" }],
        };
        var texts = new LangConfig(root)
        {
            translations = [Text("one"), Text("two"), Text("three"), Text("artist"), Text("LoadingTip-1"),
                Text("LoadingTip-2"), Text("ok")],
        };

        KestrineContentStripper.Strip(root);

        Assert.Equal([1u, 3u], songs.Songs.Select(song => song.id));
        // Approval of the song decides here, not availability: variant 3 stays with only a
        // Calibration beatmap, and variant 2 goes although its beatmap is InCampaign.
        Assert.Equal([1u, 3u], songs.BeatmapVariants.Select(variant => variant.id));
        Assert.Equal(["ann"], songs.SongArtists.Select(artist => artist.id));
        // "artist" stays because songs 1 and 3 still use it. "LoadingTip-2" goes as TipsLoc_id
        // doesn't list it, whereas "ok" must survive although nothing in this data refers to it.
        Assert.Equal(["one", "three", "artist", "LoadingTip-1", "ok"], texts.translations.Select(text => text.id));
        Assert.All(songs.Songs, song => Assert.Empty(song.LegalAttribution));
    }
}
