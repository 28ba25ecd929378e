using System.Collections;
using Kestrine.Online.Bridge;

namespace Kestrine.Screens.MusicKit;

/// <summary>
/// The phone's own kit for its music service. Several who ask for the same get one answer. Where there is no kit, it answers for it after
/// a moment; and for a kit that never answers, too.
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

    /// <summary>The kit's class. It has a method for each request, which gets a listener last, and tells where its web API is.</summary>
    public const string ClassName = "quillon.musickit.MusicKit";

    /// <summary>In seconds. Some requests wait for a person who reads.</summary>
    const double Moment = 1, Patience = 30, PatienceWithPeople = 600;

    readonly MergedRequest<SKCloudServiceAuthorizationStatus> authorization = new();
    readonly MergedRequest<(string, RequestUserTokenResultCode)> userToken = new();
    readonly MergedRequest<(SKCloudServiceCapability, RequestCapabilitiesResultCode)> capabilities = new();
    readonly MergedRequest<PresentAppleMusicSignupResultCode> signup = new();

    static IPlatformObject? Kit => PlatformBridge.FindClass(ClassName);
    public static bool IsHere => Kit != null;
    /// <summary>Without a slash at its end.</summary>
    public static string ApiAddress => Kit.Call<string>("getApiAddress") ?? "";

    public SKCloudServiceAuthorizationStatus GetAuthorizationStatus() =>
        IsHere ? (SKCloudServiceAuthorizationStatus)Kit.Call<int>("getAuthorizationStatus")
            : SKCloudServiceAuthorizationStatus.SKCloudServiceAuthorizationStatusDenied;

    /// <summary>Where the player can change their mind about the permission.</summary>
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

    /// <param name="listener">Who asks. However often they do, they hear one answer.</param>
    /// <param name="silence">What counts when nobody answers.</param>
    void Ask<T>(MergedRequest<T> request, Delegate listener, Action<T> tell, string method, object?[] arguments, double patience,
        Func<object?[], T> read, T silence)
    {
        if (request.Join(listener, tell) is not { } asked) return;
        coroutineRunner.StartCoroutine(Wait());
        Kit?.Call(method, [.. arguments, new PlatformListener((_, answer) =>
        {
            // It may come on any thread, and after the last one who wanted it has gone.
            MainThread.Post(() => Answer(read(answer)));
            return null;
        })]);

        IEnumerator Wait()
        {
            if (IsHere)
                // The kit knows nothing of the game's own time.
                for (var end = Time.Unscaled + patience; Time.Unscaled < end && request.IsWaitingFor(asked);) yield return null;
            else yield return new WaitSeconds(Moment);
            Answer(silence);
        }

        void Answer(T answer)
        {
            if (!request.IsWaitingFor(asked)) return;
            // A token is nobody's business.
            log.Write($"{method} answered{(answer is ValueTuple<string, RequestUserTokenResultCode> token ? " " + token.Item2 : " " + answer)}");
            request.Answer(answer);
        }
    }

    /// <summary>One request under way, and all who wait for its answer.</summary>
    sealed class MergedRequest<T>
    {
        OrderedDictionary<Delegate, Action<T>> listeners = [];
        object? asked;

        /// <summary>Null when somebody else has asked already.</summary>
        public object? Join(Delegate listener, Action<T> tell)
        {
            listeners.TryAdd(listener, tell);
            return asked == null ? asked = new() : null;
        }

        public bool IsWaitingFor(object request) => asked == request;

        public void Answer(T answer)
        {
            // Whoever hears it may ask again.
            var hearing = listeners;
            (asked, listeners) = (null, []);
            foreach (var tell in hearing.Values) tell(answer);
        }
    }
}
