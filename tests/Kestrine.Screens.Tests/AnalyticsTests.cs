using Kestrine.Online.Analytics;
using Kestrine.Online.Analytics.Upload;
using Kestrine.Screens.Shell;

namespace Kestrine.Screens.Tests;

/// <summary>Analytics events on their way to a server that is sometimes silent, refuses them or is gone.</summary>
public sealed class AnalyticsTests : PeerTest
{
    protected override void Prepare()
    {
        // The settings below only survive the start of a session if the game's configuration is exactly the server's.
        Config.ResetConfigs();
        Config.GameConfig.Config.RpcServicesConfig!.NetConfig = new() { responseTimeoutMsecs = 1000 };
        Config.GameConfig.Analytics = new()
        {
            sendInterval = TimeSpan.FromMilliseconds(20), sendMaxInterval = TimeSpan.FromMilliseconds(100), maxBatchSize = 2,
        };
    }

    RpcProxyAnalyticsLogger Upload => Session.Resolve<AnalyticsLoggerManager>()!.FindLogger<RpcProxyAnalyticsLogger>()!;

    void View(params string[] screens)
    {
        foreach (var screen in screens) Dispatch(new TrackAppViewSessionEvent(screen));
    }

    /// <summary>The ids and screens of the received events, in the order of their arrival.</summary>
    (string Id, string Screen)[] Arrived()
    {
        var file = Path.Combine(Folder, "analytics.txt");
        return !File.Exists(file) ? []
            : [.. FileInUse.Read(file).Split('\n').Where(static line => line.Contains(" app.view "))
                .Select(static line => (line.Split(' ')[0], line.Split('"')[^2]))];
    }

    /// <summary>The received screens. An event that was sent twice counts once, since it has the same id.</summary>
    string[] Screens => [.. Arrived().Distinct().Select(static one => one.Screen)];

    void UntilArrived(string last) => Until(() => Screens.Contains(last));

    void UntilFailed(int more)
    {
        var before = Upload.SendFailure;
        Until(() => Upload.SendFailure >= before + more);
    }

    [Fact]
    public void Analytics_events_are_lost_only_if_the_server_refuses_them_permanently()
    {
        View("a", "b", "c");
        UntilArrived("c");

        Peer.Tell("analytics busy");
        View("d");
        UntilFailed(8);
        Peer.Tell("analytics well");
        UntilArrived("d");

        Peer.Tell("analytics refuses");
        View("refused", "too");
        UntilFailed(10);
        Peer.Tell("analytics well");
        View("e");
        UntilArrived("e");

        // On a busy machine, the server's process may need long to restart.
        Config.GameConfig.Config.RpcServicesConfig!.NetConfig!.retryTimeoutMsecs = 600_000;
        Peer.Kill();
        View("f", "g", "h");
        Peer.Restart();
        UntilArrived("h");
        Assert.Equal(["a", "b", "c", "d", "e", "f", "g", "h"], Screens);
    }

    [Fact]
    public void Analytics_events_are_sent_again_if_the_server_does_not_answer()
    {
        Peer.Tell("analytics silent");
        View("a", "b");
        UntilFailed(2);
        Peer.Tell("analytics well");
        View("c");
        UntilArrived("c");
        Assert.Equal(["a", "b", "c"], Screens);
        Assert.True(Arrived().Length > 3);
        Assert.Null(Session.Resolve<ErrorHandling>()!.QueuedIncident);
    }

    [Fact]
    public void No_analytics_events_are_lost_when_an_outage_ends_the_session()
    {
        Peer.Tell("analytics silent");
        View("a", "b");
        Until(() => Arrived().Length >= 2);
        Peer.Kill();
        View("c", "d", "e");

        var (before, app) = (Session, Quillon.Hosting.Contexts.AppContext.Instance.Container);
        app.Resolve<Signal<RestartEvent>>()!.Dispatch(default);
        Until(() => !SessionContext.Current);
        var analytics = app.Resolve<KestrineAppAnalytics>()!;
        analytics.TrackEvent(analytics.GetEvent("app.view").Add("app_funnel_page", "between"));
        Peer.Restart();
        Until(() => SessionContext.Current is { } current && current && current.Container != before);
        Session = SessionContext.Current!.Container;
        View("f");
        UntilArrived("f");
        Assert.Equal(["a", "b", "c", "d", "e", "between"], Screens.Take(6));
    }
}
