/*
 * Stands in for the music service with fixed data, so that its callers can run without a network.
 * SignInCoroutine sets the two tokens on which IsSignedIn depends, while the requests themselves
 * don't check them. Most requests go through Answer, which waits a frame, creates the response and
 * passes it to the callback. Nothing that a caller creates or adds is stored, so later answers
 * stay the same.
 */
using System.Collections;

namespace Kestrine.Workshop.MusicKit;

// Inside the namespace, since other libraries have a type called Response, too.
using Kestrine.Screens.MusicKit;

/// <summary>A mock of the music service: each request succeeds a frame later, always with the same answer.</summary>
public sealed class MockMusicKitAPI(IMorvicTime morvicTime) : IMusicKitAPI
{
    /// <summary>
    /// Used for both the reported total and the number of tracks, so that the two agree.
    /// </summary>
    const int Songs = 54;
    /// <summary>
    /// Kept as JSON so that GetStorefronts passes through the decoder of MusicKitAPI.
    /// </summary>
    const string Storefronts = """
        {"data":[
        {"id":"ai","type":"storefronts","href":"/v1/storefronts/ai","attributes":{"name":"Anguilla","defaultLanguageTag":"en-GB","supportedLanguageTags":["en-GB"]}},
        {"id":"ag","type":"storefronts","href":"/v1/storefronts/ag","attributes":{"name":"Antigua and Barbuda","defaultLanguageTag":"en-GB","supportedLanguageTags":["en-GB"]}}
        ]}
        """;

    /// <summary>
    /// Has to be set by Initialise before SignIn, which needs its coroutine runner.
    /// </summary>
    MusicKitSetup musicKitSetup;

    public MusicKitTokenData? DeveloperToken { get; private set; }
    public MusicKitTokenData? UserToken { get; private set; }
    /// <summary>
    /// Evaluated anew on each read against the game's clock, so it can turn false without any call
    /// here. Both tokens must be valid.
    /// </summary>
    public bool IsSignedIn => MusicKitUtils.IsTokenValid(DeveloperToken, morvicTime.ExecutionTimestamp)
        && MusicKitUtils.IsTokenValid(UserToken, morvicTime.ExecutionTimestamp);

    public void Initialise(MusicKitSetup musicKitSetup) => this.musicKitSetup = musicKitSetup;
    public void SignIn(Action<MusicKitResult>? callback) => musicKitSetup.CoroutineRunner.StartCoroutine(SignInCoroutine(callback));

    /// <summary>
    /// Can also be run directly by a caller's own coroutine, in which case Initialise isn't needed.
    /// </summary>
    public IEnumerator SignInCoroutine(Action<MusicKitResult>? callback)
    {
        yield return null;
        DeveloperToken = new("mock developer", morvicTime.ExecutionTimestamp.AddMinutes(2));
        // The user token gets one minute and the developer token two, so the user token runs out
        // first and a new sign-in is soon needed.
        UserToken = new("mock user", morvicTime.ExecutionTimestamp.AddMinutes(1));
        callback?.Invoke(MusicKitResult.CreateSuccess());
    }

    public IEnumerator GetStorefronts(Action<MusicKitRequestResult<Storefront>>? callback) => Answer(callback, static () =>
    {
        var response = MusicKitAPI.Decode<Storefront>(Storefronts)!;
        // Attached by hand, since Decode is given only the text and callers may read the raw
        // answer.
        response.jsonResult = Storefronts;
        return response;
    });

    public IEnumerator GetStorefront(Action<MusicKitRequestResult<Storefront>>? callback) =>
        Answer(callback, static () => Only(new Storefront
        {
            id = "gb", type = "storefronts", href = "/v1/storefronts/gb",
            attributes = new() { name = "United Kingdom", defaultLanguageTag = "en-GB", supportedLanguageTags = ["en-GB"] },
        }));

    /// <summary>
    /// These two have no relationships, and so no tracks. Only GetPlaylist and CreatePlaylist
    /// return a playlist with songs.
    /// </summary>
    public IEnumerator GetPlaylists(Action<MusicKitRequestResult<Playlist>>? callback) => Answer(callback, static () => new()
    {
        data = [CreatePlaylist("mockplaylist1", "TestPlaylist1"), CreatePlaylist("mockplaylist2", "TestPlaylist2")],
    });

    /// <summary>
    /// The id is ignored: even "mockplaylist1" gets the playlist with the id "mockplaylist".
    /// </summary>
    public IEnumerator GetPlaylist(string playlistId, Action<MusicKitRequestResult<Playlist>>? callback) =>
        Answer(callback, CreateWholePlaylist);

    /// <summary>
    /// Name and description are ignored, and the new playlist doesn't appear in GetPlaylists.
    /// </summary>
    public IEnumerator CreatePlaylist(string name, string description, Action<MusicKitRequestResult<Playlist>>? callback) =>
        Answer(callback, CreateWholePlaylist);

    /// <summary>
    /// Returns the same song for any storefront and code, so a lookup can't fail to find one.
    /// </summary>
    public IEnumerator GetSongByISRC(string storefrontId, string isrc, Action<MusicKitRequestResult<Song>>? callback) =>
        Answer(callback, static () => Only(new Song
        {
            id = "1000000001", type = "songs", href = "/v1/catalog/gb/songs/1000000001",
            attributes = new()
            {
                name = "A song", artistName = "An artist", albumName = "An album", composerName = "A composer", isrc = "GBXXX0000001",
                discNumber = 1, trackNumber = 1, durationInMillis = 180_000, genreNames = ["Pop"], releaseDate = "2026-01-01",
                url = "https://example.com/song", playParams = new() { id = "1000000001", kind = "song" },
                previews = [new() { url = "https://example.com/preview" }],
            },
        }));

    /// <summary>
    /// Doesn't use Answer, because this callback takes a result without data. The track isn't added
    /// to anything.
    /// </summary>
    public IEnumerator AddTrackToPlaylist(string trackId, string playlistId, Action<MusicKitResult>? callback)
    {
        yield return null;
        callback?.Invoke(MusicKitResult.CreateSuccess());
    }

    /// <summary>
    /// The address isn't called. The list is empty because no item can be made up for an unknown T.
    /// </summary>
    public IEnumerator CallMusicKitAPI<T>(
        string url, string description, Action<MusicKitRequestResult<T>>? callback, bool addJsonResult = true) =>
        Answer(callback, static () => new() { data = [] });

    /// <summary>
    /// Takes a function rather than a response, so that the data is created after the wait, and not
    /// at all if there is no callback.
    /// </summary>
    static IEnumerator Answer<T>(Action<MusicKitRequestResult<T>>? callback, Func<Response<T>> create)
    {
        yield return null;
        callback?.Invoke(MusicKitRequestResult<T>.CreateSuccess(create()));
    }

    static Response<T> Only<T>(T item) => new() { data = [item] };

    /// <summary>
    /// The date is the local time of the call in round-trip format, so it differs between answers.
    /// </summary>
    static Playlist CreatePlaylist(string id, string name) => new()
    {
        id = id, type = "library-playlists", href = "/v1/me/library/playlists/" + id,
        attributes = new()
        {
            name = name, canEdit = true, dateAdded = $"{DateTime.Now:O}",
            playParams = new() { id = id, kind = "playlist", isLibrary = true },
        },
    };

    /// <summary>Creates a playlist whose songs have no catalogue id, so that none of them can be found in the catalogue.</summary>
    static Response<Playlist> CreateWholePlaylist()
    {
        var playlist = CreatePlaylist("mockplaylist", "TestPlaylist");
        // The tracks run from "i.mock1" to "i.mock54", and each track number equals the number in
        // its id. Their play parameters are left unset, which is why they lead to no catalogue
        // song.
        playlist.relationships = new()
        {
            tracks = new()
            {
                meta = new() { total = Songs },
                data =
                [
                    .. Enumerable.Range(1, Songs).Select(static i => new Track
                    {
                        id = "i.mock" + i, type = "library-songs",
                        attributes = new()
                        {
                            name = "Song " + i, artistName = "An artist", albumName = "An album", discNumber = 1, trackNumber = i,
                            durationInMillis = 180_000, genreNames = ["Pop"],
                        },
                    }),
                ],
            },
        };
        return Only(playlist);
    }
}
