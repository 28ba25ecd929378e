/*
 * Plays a music streaming service over HTTP for tests. The constructor fills the catalogue from
 * the game's song configuration, puts one playlist into the library, and registers both the web
 * handler and the fault commands. Each request then goes through the handler, which checks the two
 * tokens, uses up a planned failure if one matches, and otherwise lets Find choose the answer by
 * path and method. Find returns a status with an anonymous object, which the handler writes as
 * JSON. The library is shared with the commands, so both sides take its lock.
 */
using System.Net;
using System.Text.Json;

namespace Kestrine.Peer;

/// <summary>
/// Simulates a music streaming service with one customer, whose playlists are kept in memory. It offers the game's recordings and some
/// other songs.
/// </summary>
public sealed class MusicService : IPeerService
{
    public const string DeveloperToken = "developer", UserToken = "user", Country = "gb";
    /// <summary>
    /// The id of the playlist that exists from the start. The command music-delete spares it and
    /// removes the playlists that were created by requests.
    /// </summary>
    const string Elsewhere = "p.favourites";
    const int PageLength = 3;

    sealed record Song(string Id, string Isrc, string Name);

    /// <summary>
    /// The list of songs is changed in place when a request adds tracks, so the record itself is
    /// never replaced.
    /// </summary>
    sealed record Playlist(string Id, string Name, List<Song> Songs);

    readonly List<Song> catalogue = [];
    readonly List<Playlist> library = [];

    public MusicService(PeerHost host)
    {
        // Songs without a storefront offer are left out, so a search for their ISRC finds nothing.
        // The first offer's id is used whatever storefront a request names.
        foreach (var song in Config.SongConfig.Songs)
            if (song.MusicKitData is { storefrontData: { Length: > 0 } offers })
                catalogue.Add(new(offers[0].musicKitSongId, song.ISRC, song.idLabel));
        // The first two songs stand only in this playlist, not in the catalogue. The second has
        // neither id nor ISRC, which gives the client a track without a catalogue entry.
        library.Add(new(Elsewhere, "Old favourites",
            [new("9", "GBXXX0000001", "Somebody else's song"), new("", "", "Taped from the radio"), .. catalogue.TakeLast(5)]));
        host.Web.Add("v1/", Answer);
        // Lets the next request fail whose address contains the given word.
        host.FaultInjection.More["music-fail"] = words => failures.Add(words[1]);
        host.FaultInjection.More["music-delete"] = _ => { lock (library) library.RemoveAll(static one => one.Id != Elsewhere); };
        host.FaultInjection.More["music"] = _ =>
        {
            lock (library)
                foreach (var playlist in library)
                    Console.Error.WriteLine(
                        $"{playlist.Id} {playlist.Name}: {string.Join(", ", playlist.Songs.Select(static song => song.Name))}");
        };
    }

    /// <summary>
    /// Each word is used up by one request. To let two requests fail, the word must be given twice.
    /// </summary>
    readonly List<string> failures = [];

    public string Name => "music";
    /// <summary>Unused, since this service gets its requests by HTTP.</summary>
    public byte[] Answer(Call call) => [];

    void Answer(HttpListenerContext context, string path)
    {
        var request = context.Request;
        // The tokens are checked first, so a request that gets 401 doesn't use up a planned
        // failure. A planned failure gives 500 before Find runs, so the library stays unchanged.
        // For example, the word "tracks" hits the next authorised request with "tracks" in its
        // path or query.
        var (status, answer) = request.Headers["Authorization"] != "Bearer " + DeveloperToken
            || request.Headers["Music-User-Token"] != UserToken
            ? (401, null)
            : failures.Find(request.Url!.PathAndQuery.Contains) is { } failure && failures.Remove(failure) ? (500, null)
            : Find(request, path);
        Console.Error.WriteLine($"music {request.HttpMethod} {path}{request.Url!.Query}: {status}");
        var bytes = answer == null ? [] : JsonSerializer.SerializeToUtf8Bytes(answer);
        (context.Response.StatusCode, context.Response.ContentType) = (status, "application/json");
        context.Response.OutputStream.Write(bytes);
        context.Response.Close();
    }

    (int Status, object? Answer) Find(HttpListenerRequest request, string path)
    {
        lock (library)
            switch (path.Split('/'), request.HttpMethod)
            {
                case (["storefronts"], _): return List(new[] { "gb", "us" }.Select(Describe));
                case (["me", "storefront"], _): return List([Describe(Country)]);
                // Any storefront is accepted. The whole parameter is compared with one ISRC, so an
                // unknown ISRC, or several joined by commas, gives 200 with an empty list.
                case (["catalog", _, "songs"], _):
                    return List(catalogue.Where(song => song.Isrc == request.QueryString["filter[isrc]"]).Select(Describe));
                case (["me", "library", "playlists"], "GET"): return List(library.Select(playlist => Describe(playlist, withSongs: false)));
                case (["me", "library", "playlists"], "POST"):
                    var wanted = JsonDocument.Parse(request.InputStream).RootElement.GetProperty("attributes");
                    library.Add(new("p." + Guid.NewGuid().ToString("N")[..8], wanted.GetProperty("name").GetString()!, []));
                    return (201, new { data = new[] { Describe(library[^1], withSongs: false) } });
                // Matches the playlist's own address and everything below it, so any POST here
                // adds songs. Reading an address that ends in /tracks needs an offset in the
                // query, as the "next" links have.
                case (["me", "library", "playlists", var id, ..], _):
                    if (library.Find(one => one.Id == id) is not { } playlist)
                        return (404, new { errors = new[] { new { title = "Not found" } } });
                    if (request.HttpMethod == "POST") return Add(playlist, request);
                    return path.EndsWith("/tracks", StringComparison.Ordinal)
                        ? (200, DescribeSongs(playlist, int.Parse(request.QueryString["offset"]!)))
                        : List([Describe(playlist, withSongs: true)]);
                default: return (404, null);
            }
    }

    /// <summary>Adds songs to a playlist. The answer has no content.</summary>
    (int, object?) Add(Playlist playlist, HttpListenerRequest request)
    {
        // Ids that aren't in the catalogue are skipped, and the answer is still 204. A song that
        // is sent twice is added twice.
        foreach (var track in JsonDocument.Parse(request.InputStream).RootElement.GetProperty("data").EnumerateArray())
            if (catalogue.Find(song => song.Id == track.GetProperty("id").GetString()) is { } song) playlist.Songs.Add(song);
        return (204, null);
    }

    static (int, object?) List(IEnumerable<object> data) => (200, new { data });

    static object Describe(string country) => new
    {
        id = country, type = "storefronts", href = "/v1/storefronts/" + country,
        attributes = new
        {
            name = country == "gb" ? "United Kingdom" : "United States",
            defaultLanguageTag = "en-GB",
            explicitContentPolicy = "allowed",
        },
    };

    static object Describe(Song song) => new
    {
        id = song.Id,
        type = "songs",
        attributes = new { name = song.Name, isrc = song.Isrc, artistName = "Somebody", url = "https://example.com/" + song.Id },
    };

    static object Describe(Playlist playlist, bool withSongs) => new
    {
        id = playlist.Id, type = "library-playlists", href = "/v1/me/library/playlists/" + playlist.Id,
        attributes = new { name = playlist.Name, canEdit = true, dateAdded = "2026-01-01T00:00:00Z" },
        relationships = withSongs ? new { tracks = DescribeSongs(playlist, 0) } : null,
    };

    /// <summary>
    /// Describes one page of tracks. With seven songs, offset 0 links to 3 and offset 3 links to 6,
    /// since 7 &gt; 6. Offset 6 gives the last song and no link, since 7 &gt; 9 is false. A track's
    /// id has the prefix "i.", so the client must take the catalogue's id from catalogId.
    /// </summary>
    static object DescribeSongs(Playlist playlist, int offset) => new
    {
        data = playlist.Songs.Skip(offset).Take(PageLength).Select(static song => new
        {
            id = "i." + song.Id, type = "library-songs",
            attributes = new { name = song.Name, artistName = "Somebody", playParams = new { catalogId = song.Id } },
            relationships = new { catalog = new { data = song.Isrc == "" ? [] : new[] { Describe(song) } } },
        }),
        next = playlist.Songs.Count > offset + PageLength
            ? $"/v1/me/library/playlists/{playlist.Id}/tracks?offset={offset + PageLength}" : null,
    };
}
