using Kestrine.Game.App;
using Kestrine.Online.Analytics;
using Kestrine.Online.Bridge;
using Vantor;
using Vantor.Platforms;

namespace Kestrine.Game.Tests.App;

/// <summary>Values that the game reads from an Android phone, by calling Java classes by their names.</summary>
public sealed class AndroidFactsTests : IDisposable
{
    const string Player = "com.vantor.player.VantorPlayer", Advertising = "com.google.android.gms.ads.identifier.AdvertisingIdClient";

    readonly List<IDisposable> offers = [];

    public void Dispose() => offers.ForEach(static offer => offer.Dispose());

    /// <param name="answers">What each method returns, by its name. An exception is thrown instead of returned.</param>
    static PlatformListener Make(params (string Method, object? Answer)[] answers) => new((method, _) =>
    {
        var found = Array.Find(answers, one => one.Method == method);
        if (found.Method == null) throw new MissingMethodException(method);
        return found.Answer is Exception e ? throw e : found.Answer;
    });

    void Offer(string name, params (string, object?)[] answers) => offers.Add(PlatformBridge.Add(name, Make(answers)));

    [Theory]
    [InlineData(45, 50, 312, 90f, 31.2f)]
    [InlineData(-1, 100, 300, 0f, 30f)]
    [InlineData(50, 0, -1, 0f, 0f)]
    public void The_battery_is_reported_in_percent_and_degrees(int level, int scale, int temperature, float percent, float degrees)
    {
        PlatformListener news = new((_, asked) => asked[0] switch { "level" => level, "scale" => scale, _ => temperature });
        Offer(Player, ("currentActivity", Make(("registerReceiver", news))));
        Offer("android.content.IntentFilter", (PlatformBridge.New, Make()));
        PerformanceAnalytics.GetDeviceSensorReadings(out var battery, out var heat);
        Assert.Equal((percent, degrees), (battery, heat));
    }

    [Fact]
    public void The_battery_charge_of_a_laptop_is_not_reported()
    {
        using HeadlessPlatform laptop = new() { BatteryLevel = 0.8f };
        Engine.Start(laptop);
        try
        {
            PerformanceAnalytics.GetDeviceSensorReadings(out var battery, out _);
            Assert.Equal(0, battery);
        }
        finally { Engine.Shutdown(); }
    }

    [Theory]
    [InlineData(true, LimitedTrackingStatus.LimitedTracking)]
    [InlineData(false, LimitedTrackingStatus.NotLimited)]
    [InlineData(null, LimitedTrackingStatus.NA)]
    public void The_advertising_id_is_reported_with_the_tracking_choice_of_the_player(bool? isLimited, LimitedTrackingStatus expected)
    {
        Offer(Player, ("currentActivity", Make()));
        Offer(Advertising, ("getAdvertisingIdInfo", Make(
            ("getId", "an id"), ("isLimitAdTrackingEnabled", isLimited ?? (object)new InvalidOperationException("Busy")))));
        Assert.Equal(new AndroidAdvertisingInfo("an id", expected), AttributionProvider.GetAndroidAdvertiserId());
    }

    /// <summary>The phone may choose another refresh rate than the requested one, or throw an exception.</summary>
    [Theory]
    [InlineData(119.5f, true, 120)]
    [InlineData(1f, true, 90)]
    [InlineData(60f, false, 90)]
    [InlineData(null, true, 90)]
    public void The_frame_rate_is_set_to_the_refresh_rate_that_the_screen_reports(float? told, bool asks, int expected)
    {
        Offer(DeviceScreenRefreshRate.ClassName, ("SetToPreferredRefreshRate", told ?? (object)new InvalidOperationException("Busy")));
        var before = Time.TargetFrameRate;
        DeviceScreenRefreshRate.SetTargetRefreshRate(90, asks);
        Assert.Equal(expected, Time.TargetFrameRate);
        Time.TargetFrameRate = before;
    }

    [Fact]
    public void Window_flags_that_affect_the_lock_screen_are_cleared_once()
    {
        List<object?> cleared = [];
        PlatformListener window = new((_, given) => { cleared.Add(given[0]); return null; });
        PlatformListener activity = new((method, given) => method == "getWindow" ? window : ((IPlatformObject)given[0]!).Call("run"));
        Offer(Player, ("currentActivity", activity));
        Offer("android.view.WindowManager$LayoutParams", ("FLAG_SHOW_WHEN_LOCKED", 0x80000), ("FLAG_ALLOW_LOCK_WHILE_SCREEN_ON", 1));
        AndroidPasswordLockFixer.FixIssue(0);
        AndroidPasswordLockFixer.FixIssue(0);
        Assert.Equal([0x80000, 1], cleared);
    }

    /// <summary>If some detail of the last run's end can't be read, it is left empty.</summary>
    [Fact]
    public void The_reason_for_the_end_of_the_last_run_is_reported_once()
    {
        Offer("vav.odozizedozez.utils.CheckApplicationExitReason", ("GetExitReason", Make(
            ("GetReasonCode", 6), ("GetImportance", 100), ("GetDetails", "Input"), ("GetProcess", "game"),
            ("GetReasonReadable", new InvalidOperationException("Gone")))));
        var reason = AndroidVitals.GetAppExitReason()!;
        Assert.True(AndroidVitals.IsErrorReason(reason));
        Assert.Equal((AndroidAppExitReasonType.REASON_ANR, AndroidAppExitImportance.IMPORTANCE_FOREGROUND, "Input", "game", ""),
            (reason.ReasonCode, reason.Importance, reason.Details, reason.Process, reason.ReasonReadable));
        Assert.Null(AndroidVitals.GetAppExitReason());
    }
}
