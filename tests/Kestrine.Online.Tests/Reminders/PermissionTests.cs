using Kestrine.Online.Bridge;
using Kestrine.Online.Reminders;
using Quillon.Hosting.Storage;

namespace Kestrine.Online.Tests.Reminders;

/// <summary>Tests how the game asks for the permission to show reminders, with a test double of the phone's library.</summary>
public sealed class PermissionTests : EngineTest
{
    static readonly PlatformNotificationChannel general = new() { id = "General" };

    readonly List<string> calls = [];
    readonly Dictionary<string, object?> answers = new() { ["areNotificationsEnabled"] = true };
    readonly IDisposable library;
    readonly PlatformNotifications reminders;
    readonly NotificationConfig config = new() { Channels = [general], disablePush = true };

    public PermissionTests()
    {
        LangConfig texts = new();
        Lang.Init(texts, EnvironmentPrefs.GlobalStorage, static () => "en");
        library = PlatformBridge.Add(AndroidNotificationPlugin.fullClassName, new PlatformListener((method, _) =>
        {
            calls.Add(method);
            if (method == "RequestDeviceToken")
                Background.Run(static () => PlatformBridge.Send("NotificationPlatform", "OnReceivedToken", "token"));
            return answers.GetValueOrDefault(method);
        }));
        reminders = PlatformNotifications.CreateOffline<AndroidNotificationPlatform>(
            new() { initFirebase = false, firebaseInitialisedExternally = true }, null, config,
            new SceneObject("routines").Add<Quillon.Hosting.Routines.VantorCoroutineRunner>(), false);
    }

    public override void Dispose()
    {
        library.Dispose();
        base.Dispose();
    }

    void Run(System.Collections.IEnumerator routine)
    {
        var running = Routine.Start(routine);
        FramesUntil(() => running!.IsDone);
    }

    [Theory]
    [InlineData(true, "RequestNotificationPermission")] // The system asks the player itself.
    [InlineData(false, "ShowSystemSettings")] // Only the system's settings can allow notifications again.
    public void The_game_opens_a_system_prompt_or_the_system_settings_if_notifications_are_blocked(bool asksPlayers, string expected)
    {
        answers["areNotificationsEnabled"] = false;
        answers["AndroidVersionRequiresExplicitNotificationPermission"] = asksPlayers;
        Run(reminders.Initialise());
        Run(reminders.Enable(general, showTip: true));
        Assert.Contains(expected, calls);
        Assert.False(reminders.IsEnabled(general));
    }

    [Fact]
    public void The_device_token_is_read_from_the_notification_library()
    {
        config.disablePush = false;
        Run(reminders.Initialise());
        FramesUntil(() => reminders.DeviceToken == "token");
    }

    [Fact]
    public void A_reminder_counts_as_shown_if_the_library_cannot_report_its_state()
    {
        Assert.True(AndroidNotificationPlugin.WasShown(1));
        answers["wasShown"] = false;
        Assert.False(AndroidNotificationPlugin.WasShown(1));
        library.Dispose();
        using var strict = PlatformBridge.Add(
            AndroidNotificationPlugin.fullClassName, new PlatformListener(static (_, _) => throw new MissingMethodException()));
        Assert.True(AndroidNotificationPlugin.WasShown(1));
    }

    [Fact]
    public void Reminders_switched_off_by_the_player_stay_off_after_a_restart()
    {
        List<bool> told = [];
        reminders.OnEnabled += (_, on) => told.Add(on);
        Run(reminders.Initialise());
        reminders.ManuallyDisable(general);
        Engine.Frame();
        Run(reminders.Initialise()); // The game starts again.
        Assert.False(reminders.IsEnabled(general));
        Run(reminders.Enable(general, showTip: true));
        Assert.Equal([true, false, true], told);
        Assert.DoesNotContain("RequestNotificationPermission", calls);
    }
}
