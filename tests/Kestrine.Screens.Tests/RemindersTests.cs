using Kestrine.Game.Commands;
using Kestrine.Game.Reminders;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.Seasons;
using Kestrine.Screens.Reminders;
using Kestrine.Screens.Settings;
using Quillon.UI.Animation.Controls;
using Vantor.Platforms;

namespace Kestrine.Screens.Tests;

/// <summary>Simulates the desktop's notifications, and records which of them are showing.</summary>
public sealed class Notices : INotices
{
    public readonly Dictionary<uint, string> Showing = [];
    public bool Allows = true;
    uint last;

    public bool AskPermission() => Allows;

    public uint Show(string title, string text)
    {
        Showing[++last] = title;
        return last;
    }

    public void Remove(uint notice) => Showing.Remove(notice);
    public uint LastClicked { get; set; }
}

/// <summary>The game on a machine that can show notifications.</summary>
public abstract class ReminderTest : MenusTest
{
    protected readonly Notices notices;

    /// <summary>Starts on a Wednesday morning, when no event begins or ends.</summary>
    protected ReminderTest(Notices notices) : base(new(2026, 12, 23, 8, 0, 0, DateTimeKind.Utc), Task.FromResult<INotices?>(notices))
    {
        this.notices = notices;
        // The tests below wait until this box is ready.
        Box("song").CampaignBoxCountdownDuration = TimeSpan.FromMinutes(30);
        Frames(60);
    }

    protected LumoraNotificationsService Reminders => Session<LumoraNotificationsService>();

    protected void CountDown(string box, int slot = 0)
    {
        ForceBox(box, slot);
        Session<IMorvicClient>().Execute(new StartCountdownOnCampaignGachaBox_MorvicAudit(Config.GameConfig.Root)
        {
            slotTemplate = Session<CampaignGachaBoxesSystem>().GetActiveSlots()[slot].template,
        });
    }

    protected void Wait(TimeSpan time)
    {
        Time.UtcNow += time;
        Frames(5);
    }
}

public sealed class RemindersTests() : ReminderTest(new())
{
    void Allow()
    {
        Routine.Start(Reminders.Switch(true)!);
        Until(() => Reminders.IsEnabled);
    }

    int SeenOf(string template) => Reminders.PlatformNotifications!.Storage.GetOrCreateStats(
        Config.NotificationConfig.GetNotificationById(template)!).seen;

    [Fact]
    public void A_notification_announces_a_ready_box_while_the_window_is_minimised()
    {
        Allow();
        CountDown("song");
        Minimise();
        Wait(TimeSpan.FromMinutes(29));
        Assert.Empty(notices.Showing);

        Wait(TimeSpan.FromMinutes(2));
        Assert.Equal("Song Box: ready to open!", Assert.Single(notices.Showing).Value);

        // Clicks the notification, which restores the window.
        notices.LastClicked = 1;
        Restore();
        Until(() => notices.Showing.Count == 0);
        var launch = Assert.Single(Reminders.PlatformNotifications!.LaunchedActions);
        Assert.Equal("box-ready", launch.notification!.id);
        Assert.Equal(1, SeenOf("box-ready"));

        // The box can already be opened, so no further notification is due.
        Minimise();
        Wait(TimeSpan.FromHours(2));
        Assert.Empty(notices.Showing);
    }

    void Focus(bool on, bool tellsMinimised = false)
    {
        var platform = (HeadlessPlatform)Engine.Platform;
        platform.MayBeMinimised = !on && !tellsMinimised;
        platform.Send(new(on ? PlatformEventKind.FocusGained : PlatformEventKind.FocusLost, 0));
        Frames(2);
    }

    [Theory, InlineData(true), InlineData(false)]
    public void A_window_without_focus_counts_as_minimised_if_the_system_does_not_report_minimising(bool tellsMinimised)
    {
        Allow();
        CountDown("song");
        Focus(false, tellsMinimised);
        Wait(TimeSpan.FromMinutes(31));
        Minimise();
        Frames(2);
        Assert.Equal(tellsMinimised ? 0 : 1, notices.Showing.Count);

        Restore();
        Focus(true);
        Until(() => notices.Showing.Count == 0);
    }

    [Theory, InlineData(true), InlineData(false)]
    public void A_reminder_appears_even_if_the_window_was_minimised_during_loading(bool tellsMinimised)
    {
        Allow();
        CountDown("song");
        var before = SessionContext.Current;
        Session<Signal<RestartEvent>>().Dispatch(default);
        if (tellsMinimised) Minimise();
        else Focus(false);
        Until(() => SessionContext.Current is { } next && next && next != before && IsHome());
        Wait(TimeSpan.FromMinutes(31));
        Assert.Equal("Song Box: ready to open!", Assert.Single(notices.Showing).Value);

        Restore();
        Focus(true);
        Until(() => notices.Showing.Count == 0);
    }

    /// <summary>After a restart, the game's time continues from the last save, even if the device's clock is hours behind.</summary>
    [Fact]
    public void Setting_the_clock_back_does_not_delay_a_reminder()
    {
        Time.UtcNow += TimeSpan.FromHours(3);
        Frames(2);
        SetFlag("record-boxes-open");
        Time.UtcNow -= TimeSpan.FromHours(3);
        var before = SessionContext.Current;
        Session<Signal<RestartEvent>>().Dispatch(default);
        Until(() => SessionContext.Current is { } next && next && next != before && IsHome());
        Allow();
        CountDown("song");
        Minimise();
        Frames(2);
        Wait(TimeSpan.FromMinutes(31));
        Assert.Equal("Song Box: ready to open!", Assert.Single(notices.Showing).Value);
    }

    [Fact]
    public void No_reminder_appears_if_the_player_comes_back_in_time()
    {
        Allow();
        CountDown("song");
        Minimise();
        Wait(TimeSpan.FromMinutes(10));
        Restore();
        Wait(TimeSpan.FromMinutes(30));
        Assert.Empty(notices.Showing);
    }

    [Fact]
    public void Reminders_of_events_and_seasons_appear_at_their_configured_hours()
    {
        ClimbTo("theatre");
        Session<UserSeasons>().Data.season = Session<UserSeasons>().FindSeasonNow();
        Allow();
        Minimise();
        Frames(2);
        var planned = Reminders.PlatformNotifications!.Storage.Scheduled.ToLookup(
            static reminder => reminder.template_id, static reminder => reminder.scheduleTime);
        Assert.Equal(At(21, day: 26), Assert.Single(planned["tour-begins"]));
        Assert.Equal(At(19, day: 27), Assert.Single(planned["tour-ends"]));
        Assert.Single(planned["season-ends"]);
        Assert.Single(planned["season-new"]);

        // The events' days begin at midnight UTC, but reminders come at local times. On Windows, tests can't choose the time zone.
        static DateTime At(int hour, int day) =>
            new DateTime(2026, 12, day, 0, 0, 0, DateTimeKind.Utc).ToLocalTime().Date.AddHours(hour).ToUniversalTime();
    }

    [Fact]
    public void Only_reminders_that_were_shown_count_as_seen()
    {
        Allow();
        CountDown("song");
        Minimise();
        Frames(2);
        // Pretends that the reminder was due while the game was closed.
        Reminders.PlatformNotifications!.Storage.Scheduled.ForEach(static planned => planned.scheduleTime = Time.UtcNow.AddSeconds(-1));
        Restore();
        Frames(10);
        Assert.Equal(0, SeenOf("box-ready"));
    }

    [Fact]
    public void Players_are_asked_only_once_to_allow_reminders_and_only_while_a_box_counts_down()
    {
        CountDown("welcome");
        ComeHome();
        Assert.Empty(Questions); // Players aren't asked while a box needs only seconds.

        Wait(TimeSpan.FromMinutes(1));
        Session<IMorvicClient>().Execute(new OpenCampaignGachaBox_MorvicAudit(Config.GameConfig.Root)
        {
            slotTemplate = Session<CampaignGachaBoxesSystem>().GetActiveSlots()[0].template,
        });
        ComeHome();
        Assert.Empty(Questions); // Players aren't asked while no box counts down.

        CountDown("song", 1);
        ComeHome();
        Until(() => Questions is [{ State: ScreenState.Active }]);
        Press(Questions[0].Object, "Allow");
        Until(() => Reminders.IsEnabled);
        Until(() => Questions is []);
        ComeHome();
        Assert.Empty(Questions); // Players aren't asked a second time.
    }

    static IReadOnlyList<PushNotificationPermissionDialog> Questions => [.. SceneObject.FindAll<PushNotificationPermissionDialog>()];

    void ComeHome()
    {
        Session<Signal<FtueTriggerEvent>>().Dispatch(new(FtueTriggerEventType.OnMainMenuActive));
        Frames(30);
    }

    [Fact]
    public void Reminders_can_be_switched_on_and_off_in_the_settings()
    {
        Menus<ScreenManager>().RequestDialog<SettingsDialog>();
        Until(IsOpen<SettingsDialog>);
        var toggle = Find<SettingsDialog>().Object.GetAllInChildren<SettingsDialogElement>()[^1].GetInChildren<FlowToggle>()!;
        Assert.False(toggle.IsOn);
        toggle.IsOn = true;
        Until(() => Reminders.IsEnabled);
        Frames(5);
        Assert.True(toggle.IsOn);
        toggle.IsOn = false;
        Until(() => !Reminders.IsEnabled);

        notices.Allows = false;
        Prefs.Delete("reminders.allowed");
        toggle.IsOn = true;
        Frames(20);
        Assert.False(toggle.IsOn, "The system has refused");
    }

    [Fact]
    public void Reopened_settings_show_that_reminders_were_allowed_meanwhile()
    {
        Menus<ScreenManager>().RequestDialog<SettingsDialog>();
        Until(IsOpen<SettingsDialog>);
        Find<SettingsDialog>().Close();
        Until(IsHome);
        Allow();
        Menus<ScreenManager>().RequestDialog<SettingsDialog>();
        Until(IsOpen<SettingsDialog>);
        Assert.True(Find<SettingsDialog>().Object.GetAllInChildren<SettingsDialogElement>()[^1].GetInChildren<FlowToggle>()!.IsOn);
    }
}

/// <summary>Some desktops take half a minute to report whether they can show notifications.</summary>
public sealed class LateNoticesTests : MenusTest
{
    readonly TaskCompletionSource<INotices?> answer;

    public LateNoticesTests() : this(new()) { }

    LateNoticesTests(TaskCompletionSource<INotices?> answer) : base(notices: answer.Task) => this.answer = answer;

    [Fact]
    public void Reminders_become_available_even_if_the_system_answers_late()
    {
        Assert.False(Session<LumoraNotificationsService>().IsAvailable);
        var switches = CountSwitches();
        answer.SetResult(new Notices());
        Until(() => Session<LumoraNotificationsService>() is { IsAvailable: true, PlatformNotifications: not null });
        Assert.Equal(switches + 1, CountSwitches());
    }

    int CountSwitches()
    {
        Menus<ScreenManager>().RequestDialog<SettingsDialog>();
        Until(IsOpen<SettingsDialog>);
        var switches = Find<SettingsDialog>().Object.GetAllInChildren<SettingsDialogElement>().Count();
        Find<SettingsDialog>().Close();
        Until(IsHome);
        return switches;
    }
}

/// <summary>A machine that can't show notifications, like most test machines.</summary>
public sealed class NoRemindersTests : MenusTest
{
    [Fact]
    public void Players_are_not_asked_for_reminders_that_the_system_cannot_show()
    {
        Assert.False(Session<LumoraNotificationsService>().IsAvailable);
        Assert.False(IsDue("ask-reminders"));
    }
}
