using System.Collections;
using Kestrine.Game.Notifications;
using Kestrine.Online.Analytics;
using Kestrine.Online.Reminders;

namespace Kestrine.Game.Reminders;

/// <summary>Manages the session's reminders, which the system shows while the game is in the background.</summary>
public sealed class LumoraNotificationsService : IDiDestroyedHandler
{
    public const string DefaultPlatformNotificationChannel = "General";

    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject(Optional = true)] readonly GameNotificationService? notificationService = null;
    [Inject(Optional = true)] readonly IAnalytics? analytics = null;
    [Inject(Optional = true)] readonly FirebaseController? firebaseController = null;
    [Inject] readonly DesktopReminders desktopReminders = null!;

    /// <summary>Null until <see cref="Initialise"/> has found out whether the system shows reminders.</summary>
    public IPlatformNotifications? PlatformNotifications { get; private set; }

    /// <summary>Whether this machine can show reminders.</summary>
    public bool IsAvailable => PushPlatformKey != "";

    /// <summary>Whether the player and the system allow reminders.</summary>
    public bool IsEnabled => GeneralChannel is { } channel && PlatformNotifications?.IsEnabled(channel) == true;

    public PlatformNotificationChannel? GeneralChannel => Config.NotificationConfig.GetChannelById(DefaultPlatformNotificationChannel);

    /// <summary>A made-up key, since the game uses no push service. Empty if reminders can't be shown.</summary>
    static string PushPlatformKey => AndroidNotificationPlugin.IsHere ? "local" : "";

    /// <summary>Switches reminders on or off. The system may refuse to switch them on.</summary>
    public IEnumerator? Switch(bool on)
    {
        if (PlatformNotifications is not { } reminders || GeneralChannel is not { } channel) return null;
        if (on) return reminders.Enable(channel, showTip: false);
        reminders.ManuallyDisable(channel);
        return null;
    }

    public void Initialise(Action? onComplete) => coroutineRunner.StartCoroutine(InitialiseRoutine(onComplete));

    IEnumerator InitialiseRoutine(Action? onComplete)
    {
        yield return desktopReminders.Offer();
        PlatformNotifications = IsAvailable ? Create<AndroidNotificationPlatform>() : Create<NoOpNotificationPlatform>();
        firebaseController?.EnsureInitialised();
        yield return PlatformNotifications.Initialise();
        onComplete?.Invoke();
    }

    PlatformNotifications Create<T>() where T : Component, INotificationPlatform, new()
    {
        var config = Config.NotificationConfig;
        PlatformNotificationConfig settings = new()
        {
            initFirebase = false, firebaseInitialisedExternally = true,
            fireBaseApiKey = PushPlatformKey, fireBaseAppId = PushPlatformKey, fireBaseGcmSenderId = PushPlatformKey,
        };

        var created = Online.Reminders.PlatformNotifications.Create<T>(
            settings, notificationService, analytics, config, coroutineRunner, analyticsV3: false);
        created.AddScheduler(vantorFactory.Instantiate<ChallengeNotificationsScheduler>(created.Selector, config));
        created.AddScheduler(vantorFactory.Instantiate<SeasonNotificationsScheduler>(created.Selector, config));
        created.AddScheduler(vantorFactory.Instantiate<LiveOpsEventNotificationsScheduler>(created.Selector, config));
        created.AddScheduler(vantorFactory.Instantiate<PeriodicRequirementScheduler>(created.Selector, config));
        created.AddScheduler(vantorFactory.Instantiate<ShopItemNotificationsScheduler>(created.Selector, config));
        created.AddScheduler(vantorFactory.Instantiate<ReactivationBundleNotificationScheduler>(created.Selector, config));

        return created;
    }

    public void OnDiDestroyed() => PlatformNotifications?.Dispose();
}
