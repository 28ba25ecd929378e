using Kestrine.Online.Bridge;
using Kestrine.Screens.MusicKit;
using Vantor;
using static Kestrine.Screens.MusicKit.MusicKitNativeInterface;
using static Kestrine.Screens.MusicKit.MusicKitNativeInterface.SKCloudServiceAuthorizationStatus;
using static Kestrine.Screens.MusicKit.MusicKitNativeInterface.SKCloudServiceCapability;

namespace Kestrine.Tests;

/// <summary>Simulates a phone's music service, until it is disposed. The test server provides the service's web API.</summary>
public sealed class MusicKitDouble : IPlatformObject, IDisposable
{
    readonly string apiAddress;
    readonly IDisposable offer;

    public MusicKitDouble(int webPort)
    {
        apiAddress = $"http://127.0.0.1:{webPort}";
        offer = PlatformBridge.Add(ClassName, this);
    }

    public SKCloudServiceAuthorizationStatus Authorization { get; set; } = SKCloudServiceAuthorizationStatusNotDetermined;
    /// <summary>Whether the player allows access to their music library when asked.</summary>
    public bool Allows { get; set; } = true;
    public SKCloudServiceCapability Capabilities { get; set; } = SKCloudServiceCapabilityMusicCatalogSubscriptionEligible;

    public void Dispose() => offer.Dispose();

    public object? Call(string method, params object?[] arguments)
    {
        switch (method)
        {
            case "getApiAddress": return apiAddress;
            case "getAuthorizationStatus": return (int)Authorization;
            case "requestMusicLibraryAuthorization":
                Authorization = Allows ? SKCloudServiceAuthorizationStatusAuthorized : SKCloudServiceAuthorizationStatusDenied;
                return Answer((int)Authorization);
            case "requestUserToken": return Answer("user", 0, 0);
            case "requestCapabilities": return Answer((int)Capabilities, 0, 0);
            case "presentSignup":
                Capabilities = SKCloudServiceCapabilityMusicCatalogPlayback | SKCloudServiceCapabilityAddToCloudMusicLibrary;
                return Answer(0, 0);
            default: return null;
        }

        // Answers on another thread, as the real service does. If a test steps the time, it stands still until the game has the answer.
        object? Answer(params object?[] answer)
        {
            Background.Run(() => ((IPlatformObject)arguments[^1]!).Call("onComplete", answer));
            return null;
        }
    }
}
