/*
 * Wraps the music service's web API in coroutines that answer through callbacks. The request
 * methods build an address and end up in Call, which signs in if necessary, sends a GET or POST
 * and has Read turn the response into a result. Signing in takes two steps: a delegate from the
 * setup supplies the developer token, and with it the native interface requests the user token.
 * Failures of signing in, of the network and of parsing come back as results, so callers must
 * check Success. Initialise has to run first, since it supplies the delegate and the coroutine
 * runner.
 */
using System.Collections;
using System.Text;
using System.Text.Json;
using Kestrine.Online;
using static Kestrine.Screens.MusicKit.MusicKitNativeInterface;

namespace Kestrine.Screens.MusicKit;

/// <summary>The player's account at a music service. Each routine calls back once, when it ends, even after an error.</summary>
public interface IMusicKitAPI
{
    void Initialise(MusicKitSetup musicKitSetup);
    void SignIn(Action<MusicKitResult>? callback);
    IEnumerator SignInCoroutine(Action<MusicKitResult>? callback);
    IEnumerator GetStorefronts(Action<MusicKitRequestResult<Storefront>>? callback);
    /// <summary>Gets the storefront of the player's account.</summary>
    IEnumerator GetStorefront(Action<MusicKitRequestResult<Storefront>>? callback);
    /// <summary>
    /// T is the type of the items in the response. The description only labels log entries and
    /// isn't sent.
    /// </summary>
    IEnumerator CallMusicKitAPI<T>(string url, string description, Action<MusicKitRequestResult<T>>? callback, bool addJsonResult = true);
    IEnumerator GetPlaylists(Action<MusicKitRequestResult<Playlist>>? callback);
    /// <summary>Gets a playlist with all its songs.</summary>
    IEnumerator GetPlaylist(string playlistId, Action<MusicKitRequestResult<Playlist>>? callback);
    IEnumerator GetSongByISRC(string storefrontId, string isrc, Action<MusicKitRequestResult<Song>>? callback);
    IEnumerator CreatePlaylist(string name, string description, Action<MusicKitRequestResult<Playlist>>? callback);
    IEnumerator AddTrackToPlaylist(string trackId, string playlistId, Action<MusicKitResult>? callback);
    bool IsSignedIn { get; }
    MusicKitTokenData? DeveloperToken { get; }
    MusicKitTokenData? UserToken { get; }
}

/// <summary>Calls the service's web API. Tokens are kept in memory only, and each request signs in first if necessary.</summary>
public sealed class MusicKitAPI(IMorvicTime morvicTime, MusicKitNativeInterface musicKitNativeInterface, MusicKitLog log) : IMusicKitAPI
{
    /// <summary>
    /// LongestShown counts characters of a logged response, and Tries counts the requests for one
    /// page of a playlist.
    /// </summary>
    const int ErrorParsingResponse = 3303, LongestShown = 1000, Tries = 3;
    const string Json = "application/json", WithSongs = "include=tracks,catalog";
    /// <summary>
    /// The timeout limits both the wait for the developer token and each web request. The native
    /// interface hands over a user token without an expiry, so the lifetime is counted from its
    /// arrival: one received at 12:00 is used until 12:30.
    /// </summary>
    static readonly TimeSpan Timeout = TimeSpan.FromSeconds(30), UserTokenLifetime = TimeSpan.FromMinutes(30);
    /// <summary>
    /// System.Text.Json ignores public fields by default. Without this option, data held in fields
    /// would be missing from requests and responses.
    /// </summary>
    static readonly JsonSerializerOptions Fields = new() { IncludeFields = true };

    MusicKitSetup musicKitSetup;

    public MusicKitTokenData? DeveloperToken { get; private set; }
    public MusicKitTokenData? UserToken { get; private set; }
    /// <summary>
    /// Both tokens must be valid at this moment. No timer is needed for expiry: once either has run
    /// out, the next request finds this false and signs in again.
    /// </summary>
    public bool IsSignedIn => MusicKitUtils.IsTokenValid(DeveloperToken, Now) && MusicKitUtils.IsTokenValid(UserToken, Now);

    /// <summary>
    /// The expiry of the user token is set and checked with this same clock. Mixing in another one
    /// would shift the token's lifetime.
    /// </summary>
    DateTime Now => morvicTime.ExecutionTimestamp;

    /// <summary>
    /// Returns null for the JSON text "null" and throws a JsonException for malformed text. Read
    /// handles both.
    /// </summary>
    public static Response<T>? Decode<T>(string json) => JsonSerializer.Deserialize<Response<T>>(json, Fields);

    public void Initialise(MusicKitSetup musicKitSetup) => this.musicKitSetup = musicKitSetup;

    /// <summary>
    /// Returns at once, and the result arrives through the callback. Use SignInCoroutine to wait
    /// for it inside another coroutine.
    /// </summary>
    public void SignIn(Action<MusicKitResult>? callback) => musicKitSetup.CoroutineRunner.StartCoroutine(SignInCoroutine(callback));

    public IEnumerator SignInCoroutine(Action<MusicKitResult>? callback)
    {
        string? error = null;
        yield return SignInIfRequired(why => error = why);
        // The error stays null if signing in succeeded or wasn't necessary.
        callback?.Invoke(MusicKitResult.Create(error));
    }

    /// <param name="fail">Called with the reason if signing in fails.</param>
    IEnumerator SignInIfRequired(Action<string> fail)
    {
        if (IsSignedIn) yield break;
        if (musicKitSetup.RequestTokenDelegate is not { } request)
        {
            fail("MusicKitSetup.RequestTokenDelegate not set so no DeveloperToken");
            yield break;
        }

        log.Write("MusicKitAPI:SignInIfRequired - requesting token");
        MusicKitTokenData? developerToken = null;
        request(token => developerToken = token);
        // The delegate may answer at once or later. If nothing has come after 30 seconds, the
        // token is still null and signing in fails below.
        yield return Routine.WaitUntil(() => developerToken != null, Timeout.TotalSeconds);
        DeveloperToken = developerToken;
        if (!MusicKitUtils.IsTokenValid(developerToken, Now))
        {
            fail($"MusicKitSetup.RequestTokenDelegate returned {(developerToken == null ? "null" : "invalid")} DeveloperToken");
            yield break;
        }

        RequestUserTokenResultCode? result = null;
        musicKitNativeInterface.RequestMusicKitUserToken(developerToken!.Value.Token!, (token, code) =>
        {
            // The token is stored before the result is set, because the result ends the wait
            // below. A failure clears the old token, so IsSignedIn stays false and the next
            // request tries again.
            UserToken = code == RequestUserTokenResultCode.Success ? new(token, Now + UserTokenLifetime) : null;
            result = code;
        });
        while (result == null) yield return null;

        log.Write($"MusicKitAPI:SignInIfRequired - native signin: {result}");
        if (result != RequestUserTokenResultCode.Success) fail(result.ToString()!);
    }

    public IEnumerator CallMusicKitAPI<T>(
        string url, string description, Action<MusicKitRequestResult<T>>? callback, bool addJsonResult = true) =>
        Call(url, null, description, callback, addJsonResult);

    /// <summary>
    /// Not part of IMusicKitAPI, so it can be called only through this class.
    /// </summary>
    public IEnumerator CallMusicKitPostAPI<T>(
        string url, byte[] jsonData, string description, Action<MusicKitRequestResult<T>>? callback, bool addJsonResult = true) =>
        Call(url, jsonData, description, callback, addJsonResult);

    /// <summary>
    /// A null body makes this a GET, and any other body is posted as JSON, even an empty array.
    /// </summary>
    IEnumerator Call<T>(string url, byte[]? body, string description, Action<MusicKitRequestResult<T>>? callback, bool addJsonResult)
    {
        string? error = null;
        yield return SignInIfRequired(why => error = why);
        if (error != null)
        {
            log.Write($"MusicKitAPI:{description} - {error}");
            // The caller gets a general error, while the actual reason is only in the log.
            callback?.Invoke(MusicKitRequestResult<T>.CreateError("Error signing in"));
            yield break;
        }

        // Both tokens exist here, since SignInIfRequired either found them valid, obtained them or
        // reported an error.
        var authorization = "Bearer " + DeveloperToken!.Value.Token;
        var user = ("Music-User-Token", UserToken!.Value.Token!);
        var sent = body == null ? Web.Send(HttpMethod.Get, url, Timeout, authorization: authorization, headers: user)
            : Web.Send(HttpMethod.Post, url, Timeout, body, Json, authorization, user, ("Accept", Json));
        while (!sent.IsCompleted) yield return null;

        // The result is read only after the loop has seen the request completed, so this doesn't
        // block the frame.
        var answer = Read<T>(sent.Result, addJsonResult);
        if (!answer.Success) log.Write($"MusicKitAPI:{description} - error: {answer.Error}");
        callback?.Invoke(answer);
    }

    /// <summary>Reads the service's response. An empty response counts as a success, too: adding a song often returns nothing.</summary>
    static MusicKitRequestResult<T> Read<T>(WebAnswer answer, bool addJsonResult)
    {
        // The order matters: a refused request with an empty body has to be an error, so the
        // status is checked before the length.
        if (answer.Error.Length > 0) return MusicKitRequestResult<T>.CreateError("NetworkError:" + answer.Error, answer.Status);
        if (!answer.IsOk) return MusicKitRequestResult<T>.CreateError("Refused with status " + answer.Status, answer.Status);
        if (answer.Body.Length == 0) return MusicKitRequestResult<T>.CreateSuccess(null);

        var json = Encoding.UTF8.GetString(answer.Body);
        try
        {
            var response = Decode<T>(json);
            // The raw text is kept with the response for callers that want it. A response of
            // "null" has no object to hold it.
            if (response != null && addJsonResult) response.jsonResult = json;
            return MusicKitRequestResult<T>.CreateSuccess(response);
        }
        catch (JsonException)
        {
            // A response of 1500 characters is logged as its first 1000 and three dots.
            var shown = json.Length > LongestShown ? json[..LongestShown] + "..." : json;
            Logger.ErrorCh(MusicKitLog.Channel, ErrorParsingResponse, "Error Parsing musicKit response for json:", shown);
            return MusicKitRequestResult<T>.CreateError("Error parsing response");
        }
    }

    // Requests

    static string Address(string path) => ApiAddress + path;
    /// <summary>
    /// Keeps characters of an id from changing the address: "a/b" becomes "a%2Fb" and stays one
    /// segment of the path.
    /// </summary>
    static string Escape(string text) => Uri.EscapeDataString(text);

    public IEnumerator GetStorefronts(Action<MusicKitRequestResult<Storefront>>? callback) =>
        CallMusicKitAPI(Address("/v1/storefronts"), "GetStoreFront", callback);

    public IEnumerator GetStorefront(Action<MusicKitRequestResult<Storefront>>? callback) =>
        CallMusicKitAPI(Address("/v1/me/storefront"), "GetStoreFront", callback);

    public IEnumerator GetPlaylists(Action<MusicKitRequestResult<Playlist>>? callback) =>
        CallMusicKitAPI(Address("/v1/me/library/playlists"), "GetPlaylists", callback);

    public IEnumerator GetSongByISRC(string storefrontId, string isrc, Action<MusicKitRequestResult<Song>>? callback) =>
        CallMusicKitAPI(Address($"/v1/catalog/{Escape(storefrontId)}/songs?filter[isrc]={Escape(isrc)}"), "GetSongByISRC", callback);

    public IEnumerator CreatePlaylist(string name, string description, Action<MusicKitRequestResult<Playlist>>? callback) =>
        CallMusicKitPostAPI(Address("/v1/me/library/playlists"), Encode(new LibraryPlaylistCreationRequest
        {
            attributes = new() { name = name, description = description },
        }), "CreatePlaylist", callback);

    public IEnumerator AddTrackToPlaylist(string trackId, string playlistId, Action<MusicKitResult>? callback)
    {
        LibraryPlaylistTracksRequest request = new() { data = [new() { id = trackId, type = "songs" }] };
        // The callback takes any MusicKitResult, so the compiler can't infer the item type and it
        // is named here. The request is already encoded when this method is called, not when the
        // coroutine first runs.
        return CallMusicKitPostAPI<Playlist>(
            Address($"/v1/me/library/playlists/{Escape(playlistId)}/tracks"), Encode(request), "AddTrackToPlaylist", callback);
    }

    static byte[] Encode<T>(T request) => JsonSerializer.SerializeToUtf8Bytes(request, Fields);

    public IEnumerator GetPlaylist(string playlistId, Action<MusicKitRequestResult<Playlist>>? callback)
    {
        // The first answer replaces this value. If that is an error or has no tracks, the block
        // below is skipped and the answer is passed on as it is.
        var result = MusicKitRequestResult<Playlist>.CreateError("incomplete");
        yield return CallMusicKitAPI<Playlist>(
            Address($"/v1/me/library/playlists/{Escape(playlistId)}?{WithSongs}"), "GetPlaylist", first => result = first);

        if (result.SingleResult?.relationships?.tracks is { } tracks)
        {
            tracks.data ??= [];
            // Pages that were already read are remembered, since a list that leads back to one of them would have no end.
            HashSet<string> pages = [];
            // The address of the next page is set at the end of the body. If page A leads to B and
            // B back to A, both are read once, then Add returns false and the loop ends with the
            // songs collected so far.
            for (var next = tracks.next; !string.IsNullOrEmpty(next) && pages.Add(next);)
            {
                MusicKitRequestResult<Track>? page = null;
                yield return GetPage(next, answer => page = answer);
                // An empty response counts as a success in Read but has no songs, so it is
                // rejected here along with failed requests.
                if (page is not { Success: true, Response: { data: { } more } response })
                {
                    // Returns an error. Otherwise, callers that compare songs would take an incomplete playlist for a complete one.
                    result = MusicKitRequestResult<Playlist>.CreateError(page?.Error ?? "No tracks", page?.Status ?? 0);
                    break;
                }

                log.Write($"Success getting next tracks. NumTracks: {more.Count}");
                // Later pages are added to the list of the first one, in the service's order.
                tracks.data.AddRange(more);
                next = response.next;
            }
        }

        callback?.Invoke(result);
    }

    IEnumerator GetPage(string path, Action<MusicKitRequestResult<Track>> callback)
    {
        // Both tokens are sent along, so the path must belong to the service's API.
        if (!path.StartsWith("/v1/", StringComparison.Ordinal))
        {
            callback(MusicKitRequestResult<Track>.CreateError("The next page lies elsewhere"));
            yield break;
        }
        var result = MusicKitRequestResult<Track>.CreateError("incomplete");
        // Asks up to three times and stops at the first answer with results, so after three
        // failures the last error is passed on. The parameters are joined to the path by what it
        // already has: "/v1/x?offset=100" continues with "&", and "/v1/x" with "?".
        for (var i = 0; i < Tries && !result.HasResults; i++)
            yield return CallMusicKitAPI<Track>(
                Address(path + (path.Contains('?') ? '&' : '?') + WithSongs), "GetPlaylistNextTracks", answer => result = answer);
        callback(result);
    }
}
