using System.Text.Json;
using System.Text.Json.Nodes;
using Kestrine.Online.Bridge;

namespace Kestrine.Online.SignIn;

public enum FacebookLoginTracking { Enabled = 0, Limited = 1 }

public sealed record FacebookAccessToken(string UserId, string TokenString, string GraphDomain, DateTime Expiry, string[] Permissions);

/// <summary>The player who is logged in. With a limited login, this is known without a request.</summary>
public sealed record FacebookProfile(string UserId, string? Name, string? PictureAddress);

/// <summary>The outcome of a request. If it was cancelled, all other values are empty.</summary>
public readonly record struct FacebookAnswer(bool Cancelled, string? Error, JsonObject? Data);

/// <summary>Facebook's library. Without it, players can't log in with Facebook. All callbacks are called on the main thread.</summary>
static class FacebookSdk
{
    const string ClassName = "FacebookSdk";

    static IPlatformObject? Library => PlatformBridge.FindClass(ClassName);

    public static bool IsInitialised => Library.Call<bool>("isInitialised");
    public static bool IsLoggedIn => Library.Call<bool>("isLoggedIn");
    /// <summary>A signed token, which tells who the player is.</summary>
    public static string? AuthenticationToken => Library.Call<string>("getAuthenticationToken");

    public static FacebookAccessToken? AccessToken => Library.Call<IPlatformObject>("getAccessToken") is not { } token ? null
        : new(token.Call<string>("getUserId") ?? "", token.Call<string>("getToken") ?? "", token.Call<string>("getGraphDomain") ?? "",
            DateTimeOffset.FromUnixTimeMilliseconds(token.Call<long>("getExpires")).UtcDateTime,
            token.Call<string[]>("getPermissions") ?? []);

    public static FacebookProfile? Profile => Library.Call<IPlatformObject>("getProfile") is not { } profile ? null
        : new(profile.Call<string>("getUserId") ?? "", profile.Call<string>("getName"), profile.Call<string>("getPictureAddress"));

    /// <summary>Whether the player refuses to be tracked. If so, a login only tells who the player is.</summary>
    public static bool IsTrackingRefused => Library.Call<bool>("isTrackingRefused");

    public static void Initialise(Action onComplete)
    {
        if (Library is { } library) library.Call("initialise", "en_US", Listen(_ => onComplete()));
        else onComplete();
    }

    public static void LogIn(FacebookLoginTracking tracking, IReadOnlyList<string> permissions, Action<FacebookAnswer> callback)
    {
        if (Library is { } library)
            library.Call("logIn", tracking == FacebookLoginTracking.Limited, permissions.ToArray(), Listen(callback));
        else callback(new(Cancelled: false, "Facebook isn't here", null));
    }

    public static void LogOut() => Library?.Call("logOut");

    /// <param name="query">The requested resource, or the address of a next page.</param>
    public static void Get(string query, Action<FacebookAnswer> callback)
    {
        if (Library is { } library) library.Call("get", query, Listen(callback));
        else callback(new(Cancelled: false, "Facebook isn't here", null));
    }

    /// <summary>Creates a listener for the library's answer: whether the request was cancelled, an error, and the data as JSON.</summary>
    static PlatformListener Listen(Action<FacebookAnswer> callback) => new((_, given) =>
    {
        FacebookAnswer answer = new(given is [true, ..], given is [_, string { Length: > 0 } error, ..] ? error : null, null);
        if (answer is { Cancelled: false, Error: null } && given is [_, _, string { Length: > 0 } data])
            try { answer = answer with { Data = JsonNode.Parse(data) as JsonObject }; }
            catch (JsonException) { answer = answer with { Error = "The answer can't be read" }; }
        MainThread.Post(() => callback(answer));
        return null;
    });
}
