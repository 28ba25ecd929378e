using System.Collections;
using Kestrine.Online.Bridge;

namespace Kestrine.Screens.MusicKit;

/// <summary>
/// The phone's native kit for its music service. Callers that ask for the same thing share one request. If there is no kit, or it doesn't
/// answer in time, they get a default answer.
/// </summary>
public sealed class MusicKitNativeInterface(ICoroutineRunner coroutineRunner, MusicKitLog log)
{
    public enum SKCloudServiceAuthorizationStatus
    {
        SKCloudServiceAuthorizationStatusNotDetermined,
        SKCloudServiceAuthorizationStatusDenied,
        SKCloudServiceAuthorizationStatusRestricted,
        SKCloudServiceAuthorizationStatusAuthorized,
    }

    [Flags]
    public enum SKCloudServiceCapability
    {
        SKCloudServiceCapabilityNone = 0,
        SKCloudServiceCapabilityMusicCatalogPlayback = 1,
        SKCloudServiceCapabilityMusicCatalogSubscriptionEligible = 2,
        SKCloudServiceCapabilityAddToCloudMusicLibrary = 256,
    }

    public enum RequestCapabilitiesResultCode { Success, ErrorUnknown, CloudServicePermissionDenied, CloudServiceNetworkConnectionFailed }

    public enum RequestUserTokenResultCode { Success, ErrorUnknown, ErrorUnsupported, ErrorPermissions, ErrorConnectionFailed }

    public enum PresentAppleMusicSignupResultCode
    {
        Success,
        ErrorUnknown,
        ErrorPermissions,
        ErrorUnsupported,
        ErrorConnectionFailed,
        ErrorOverlayCancelled,
        ErrorOverlayInvalidConfiguration,
        ErrorOverlayTimeout,
        ErrorOverlayInelegibleForOffer,
        ErrorOverlayPresentedInBackgroundScene,
    }

    /// <summary>
    /// Class of the native kit. It has a method for each request, with a listener as the last argument, and one that returns the address of
    /// the web API.
    /// </summary>
    public const string ClassName = "quillon.musickit.MusicKit";

    /// <summary>
    /// Seconds until the default answer is given: without a kit, with a kit, and for requests that wait for the player's decision.
    /// </summary>
    const double Moment = 1, Patience = 30, PatienceWithPeople = 600;

    readonly MergedRequest<SKCloudServiceAuthorizationStatus> authorization = new();
    readonly MergedRequest<(string, RequestUserTokenResultCode)> userToken = new();
    readonly MergedRequest<(SKCloudServiceCapability, RequestCapabilitiesResultCode)> capabilities = new();
    readonly MergedRequest<PresentAppleMusicSignupResultCode> signup = new();

    static IPlatformObject? Kit => PlatformBridge.FindClass(ClassName);
    public static bool IsHere => Kit != null;
    /// <summary>The web API's address, without a slash at its end.</summary>
    public static string ApiAddress => Kit.Call<string>("getApiAddress") ?? "";

    public SKCloudServiceAuthorizationStatus GetAuthorizationStatus() =>
        IsHere ? (SKCloudServiceAuthorizationStatus)Kit.Call<int>("getAuthorizationStatus")
            : SKCloudServiceAuthorizationStatus.SKCloudServiceAuthorizationStatusDenied;

    /// <summary>Opens the device's settings, where the player can still allow access to their music library.</summary>
    public static void OpenDeviceSettings() => Kit?.Call("openDeviceSettings");

    public void RequestMusicLibraryAuthorization(Action<SKCloudServiceAuthorizationStatus> onComplete) => Ask(authorization, onComplete,
        onComplete, "requestMusicLibraryAuthorization", [], PatienceWithPeople,
        static answer => (SKCloudServiceAuthorizationStatus)(int)answer[0]!,
        IsHere ? SKCloudServiceAuthorizationStatus.SKCloudServiceAuthorizationStatusNotDetermined
            : SKCloudServiceAuthorizationStatus.SKCloudServiceAuthorizationStatusAuthorized);

    public void RequestMusicKitUserToken(string developerToken, Action<string, RequestUserTokenResultCode> onComplete) => Ask(userToken,
        onComplete, answer => onComplete(answer.Item1, answer.Item2), "requestUserToken", [developerToken],
        PatienceWithPeople, static answer => (answer[0] as string ?? "", (RequestUserTokenResultCode)(int)answer[1]!),
        ("", RequestUserTokenResultCode.ErrorUnknown));

    public void RequestMusicKitCapabilities(Action<SKCloudServiceCapability, RequestCapabilitiesResultCode> onComplete) => Ask(capabilities,
        onComplete, answer => onComplete(answer.Item1, answer.Item2), "requestCapabilities", [], Patience,
        static answer => ((SKCloudServiceCapability)(int)answer[0]!, (RequestCapabilitiesResultCode)(int)answer[1]!),
        (SKCloudServiceCapability.SKCloudServiceCapabilityNone, RequestCapabilitiesResultCode.ErrorUnknown));

    public void PresentAppleMusicSignup(Action<PresentAppleMusicSignupResultCode> onComplete) => Ask(signup, onComplete, onComplete,
        "presentSignup", [], PatienceWithPeople, static answer => (PresentAppleMusicSignupResultCode)(int)answer[0]!,
        IsHere ? PresentAppleMusicSignupResultCode.ErrorOverlayTimeout : PresentAppleMusicSignupResultCode.Success);

    /// <param name="listener">The caller's callback. It is called once, even if it was passed several times.</param>
    /// <param name="silence">The answer that the caller gets if the kit doesn't answer in time.</param>
    void Ask<T>(MergedRequest<T> request, Delegate listener, Action<T> tell, string method, object?[] arguments, double patience,
        Func<object?[], T> read, T silence)
    {
        if (request.Join(listener, tell) is not { } asked) return;
        coroutineRunner.StartCoroutine(Wait());
        Kit?.Call(method, [.. arguments, new PlatformListener((_, answer) =>
        {
            // The answer may come on any thread. If it comes too late, it is ignored.
            MainThread.Post(() => Answer(read(answer)));
            return null;
        })]);

        IEnumerator Wait()
        {
            // Real time, since the kit doesn't follow the game's time.
            if (IsHere) yield return Routine.WaitUntil(() => !request.IsWaitingFor(asked), patience);
            else yield return new WaitSeconds(Moment);
            Answer(silence);
        }

        void Answer(T answer)
        {
            if (!request.IsWaitingFor(asked)) return;
            // The token itself is kept out of the log.
            object? shown = answer is ValueTuple<string, RequestUserTokenResultCode> token ? token.Item2 : answer;
            log.Write($"{method} answered {shown}");
            request.Answer(answer);
        }
    }

    /// <summary>A pending request, and the callbacks that wait for its answer.</summary>
    sealed class MergedRequest<T>
    {
        OrderedDictionary<Delegate, Action<T>> listeners = [];
        object? asked;

        /// <summary>Adds a callback. Returns null if the request is pending already, otherwise a key for the new request.</summary>
        public object? Join(Delegate listener, Action<T> tell)
        {
            listeners.TryAdd(listener, tell);
            if (asked != null) return null;
            asked = new();
            return asked;
        }

        public bool IsWaitingFor(object request) => asked == request;

        public void Answer(T answer)
        {
            // Reset first, since a callback may ask again.
            var hearing = listeners;
            asked = null;
            listeners = [];
            foreach (var tell in hearing.Values) tell(answer);
        }
    }
}
