using System.Text.Json;
using Kestrine.Game.Server;
using Kestrine.Online.Accounts;
using Kestrine.Online.Bridge;
using Kestrine.Online.Gateway;
using Kestrine.Online.SignIn;
using Kestrine.Screens.Shell;

namespace Gallery;

/// <summary>
/// Lets players log in with Facebook, which the shipped game only uses to find friends. The device and Facebook can then lead to two
/// different accounts, so that the player has to choose one.
/// </summary>
sealed class FacebookLogins(EndPointConfig endPoint) : ServerServices(endPoint)
{
    /// <summary>This file exists while the player is signed out of Facebook. It is kept when the game ends.</summary>
    static string SignedOut => Path.Combine(Engine.Platform.DataFolder, "facebook-signed-out");

    /// <param name="address">The server's address, as HOST:PORT.</param>
    /// <param name="name">The name of the player who is signed in to Facebook on this device.</param>
    public static void Offer(string address, string name)
    {
        if (TryUse(address) is null) throw new ArgumentException(address + " is no HOST:PORT");
        PlatformBridge.Add("FacebookSdk", new PlatformListener((method, given) =>
        {
            switch (method)
            {
                case "isInitialised": return true;
                case "isLoggedIn": return !File.Exists(SignedOut);
                case "logOut":
                    File.WriteAllText(SignedOut, "");
                    return null;
                case "getAccessToken" when !File.Exists(SignedOut):
                    return new PlatformListener((what, _) => what switch
                    {
                        "getUserId" => "facebook-" + name, "getToken" => "token of " + name,
                        "getExpires" => DateTimeOffset.UtcNow.AddDays(1).ToUnixTimeMilliseconds(), _ => null,
                    });
                case "get":
                    return ((IPlatformObject)given[1]!).Call(
                        "answer", false, "", JsonSerializer.Serialize(new { name, short_name = name }));
                default: return null;
            }
        }));
        var parts = address.Split(':');
        GameStart.Services = new FacebookLogins(new(parts[0], int.Parse(parts[1])));
    }

    protected override IEnumerable<AuthProvider> CreateMoreLogins(ILoginManager logins)
    {
        var runner = new SceneObject("Facebook") { Persistent = true }.Add<VantorCoroutineRunner>();
        return [new QuillSocialFacebook(logins, runner, loginTimeoutSeconds: 5, nameRetries: 1).GetAuthTokenProvider()];
    }
}
