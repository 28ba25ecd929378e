/*
 * Tests how records refer to rows of a database by id, and how a TesselRoot ties them together.
 * Library builds a small Music database inside a given root, and creating it registers it there. A
 * reference such as song.artist stores an id and looks the row up through the root when it is
 * read. The later tests cover JSON with subtypes, lookups from several threads and times outside
 * the calendar.
 */
namespace Quillon.Serialisation.Tests;

public class ReferencesTests
{
    /// <summary>
    /// The data contains ids without a row on purpose: cover 9 and the guest with an empty id. Song
    /// 2's prize points back to song 1, which works because references are stored as ids and not as
    /// nested records.
    /// </summary>
    static Music Library(TesselRoot root) => new(root)
    {
        version = "1",
        artists = [new(root) { id = "ann", name = "Ann" }],
        songs =
        [
            new(root) { id = 1, title = "One", artist_id = "ann", covers_id = [2, 9], remixes_id = [2], guests_id = ["ann", ""] },
            new(root) { id = 2, title = "Two", prize = new CoinPrize(root) { song_id = 1, coins = 3 } },
        ],
    };

    [Fact]
    public void References_are_resolved_when_a_record_is_decoded_and_can_be_encoded_again()
    {
        var bytes = Library(new()).ToBytes();
        var root = new TesselRoot();
        var music = ProtoItem.FromBytes<Music>(bytes, root);
        Assert.Same(music, root.GetDb<Music>());
        var song = music.GetSongById(1)!;
        Assert.Equal("Ann", song.artist!.name);
        // The ids are 2 and 9. Nothing has the id 9, so its place in the array holds null and the
        // other covers keep their positions.
        Assert.Equal([music.songs[1], null!], song.covers);
        Assert.Same(music.songs[1], song.remixes.Single());
        Assert.Equal([music.artists[0], null!], song.guests);
        Assert.Same(song, ((CoinPrize)music.songs[1].prize!).song);
        Assert.Null(music.GetSongById(3));
        Assert.Null(music.GetArtistById(null));
        // The id 9 has to survive although it has no row, or these bytes would differ.
        Assert.Equal(bytes, music.ToBytes());
    }

    [Fact]
    public void Setting_a_reference_stores_its_id()
    {
        var root = new TesselRoot();
        var music = Library(root);
        var song = new Song(root)
        {
            artist = music.artists[0], covers = [music.songs[0], null!], remixes = [music.songs[0], null!],
            guests = [null!, music.artists[0]],
        };
        Assert.Equal("ann", song.artist_id);
        // The three lists treat a null differently: covers drops it, remixes keeps its place as 0
        // and guests as an empty text.
        Assert.Equal([1u], song.covers_id);
        Assert.Equal([1u, 0u], song.remixes_id);
        Assert.Equal(["", "ann"], song.guests_id);
        song.artist = null;
        Assert.Equal("", song.artist_id);
    }

    [Fact]
    public void A_reference_to_a_missing_row_is_resolved_as_soon_as_the_row_exists()
    {
        var root = new TesselRoot();
        var music = Library(root);
        var prize = new CoinPrize(root) { song_id = 3 };
        Assert.Null(prize.song);
        // The reference was already read once as null, so this also checks that a failed lookup
        // isn't remembered.
        music.songs = [.. music.songs, new Song(root) { id = 3 }];
        Assert.Same(music.songs[2], prize.song);
    }

    [Fact]
    public void A_reference_into_a_missing_database_is_an_error_unless_the_root_can_load_it()
    {
        var root = new TesselRoot();
        var prize = new CoinPrize(root) { song_id = 1 };
        Assert.Throws<NoTableException>(() => prize.song);
        // The callback's database is created in the same root, which is where the getter then
        // finds song 1.
        root.LazyLoadCallback = type => Library(root);
        Assert.Equal("One", prize.song!.title);
    }

    [Fact]
    public void A_root_contains_one_database_of_each_type()
    {
        var root = new TesselRoot();
        var first = Library(root);
        // Registering the instance that is already there is allowed without the replace flag; only
        // a different instance is refused.
        root.Register(first, false);
        Assert.StartsWith("Another instance of database ", Assert.Throws<InvalidOperationException>(() => Library(root)).Message);
        var second = Library(new());
        second.RegisterToRoot(root, true);
        Assert.Same(second, root.GetDb<Music>());
        // Nested records belong to the new root, too.
        Assert.Same(root, second.songs[1].prize!.Root);
    }

    [Fact]
    public void Records_of_a_subtype_can_be_written_to_json_and_read_back()
    {
        var root = new TesselRoot();
        var song = new Song(root) { id = 4, artist_id = "ann", prize = new CoinPrize(root) { coins = 2 } };
        var text = TesselJson.Serialize(song);
        // A subtype that only a newer build knows is written under the name of its base type.
        Assert.StartsWith(
            "{\"_type\":\"Quillon.Serialisation.Tests.Prize,", TesselJson.Serialize(new Prize.UnknownSubType(root)));
        Assert.Contains("\"_type\":\"Quillon.Serialisation.Tests.CoinPrize, Quillon.Serialisation.Tests\"", text);
        Assert.StartsWith("{\"_type\":", TesselJson.Serialize(song.prize));
        var copy = TesselJson.Copy(song);
        Assert.Equal(song.ToBytes(), copy.ToBytes());
        Assert.Same(root, copy.prize!.Root);
        // With false, the outermost object is created as the requested type, so a CoinPrize comes
        // back as a plain Prize. Nested records still follow their own type name, as the next
        // checks show.
        Assert.IsType<Prize>(TesselJson.Deserialize<Prize>(TesselJson.Serialize(song.prize), false));
        Assert.Equal(song.ToBytes(), TesselJson.Deserialize<Song>(text, false)!.ToBytes());
        CoinPrize outer = new(root) { consolation = new CoinPrize(root) { coins = 1 } };
        Assert.IsType<CoinPrize>(TesselJson.Deserialize<CoinPrize>(TesselJson.Serialize(outer), false)!.consolation);
        Assert.ThrowsAny<Exception>(() => TesselJson.Deserialize<Prize>("{\"_type\":\"System.IO.FileInfo, System.Runtime\"}", true));
    }

    [Fact]
    public void Other_threads_can_look_up_rows_while_a_table_is_indexed()
    {
        for (var round = 0; round < 300; round++)
        {
            // Each round needs a new root, because a table that has been looked up in before may
            // already have its index.
            TesselRoot root = new();
            var artists = Enumerable.Range(0, 200).Select(i => new Artist(root) { id = $"a{i}" }).ToArray();
            _ = new Music(root) { artists = artists };
            using Barrier start = new(4);
            var threads = Enumerable.Range(0, 4).Select(_ => new Thread(() =>
            {
                start.SignalAndWait();
                // Starting with the last row makes a half-built index visible: if rows are added
                // in order, row 199 is the last to arrive.
                for (var i = 199; i >= 0; i--)
                    if (new Song(root) { artist_id = $"a{i}" }.artist != artists[i]) missing++;
            })).ToList();
            threads.ForEach(thread => thread.Start());
            threads.ForEach(thread => thread.Join());
        }
        Assert.Equal(0, missing);
    }

    /// <summary>
    /// Two threads may overwrite each other's increment, but after one miss the count can't return
    /// to 0, and that is all the test compares.
    /// </summary>
    int missing;

    [Theory]
    [InlineData(long.MaxValue, 9999)]
    [InlineData(long.MinValue, 1)]
    public void A_time_outside_the_calendar_becomes_the_nearest_valid_one(long milliseconds, int year) =>
        Assert.Equal(year, new Numbers { timeMsecs = milliseconds }.time.Year);
}
