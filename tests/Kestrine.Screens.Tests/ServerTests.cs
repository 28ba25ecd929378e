using Kestrine.Game.Commands;
using Kestrine.Model.Commands;
using Kestrine.Online.Rpc;
using Kestrine.Rules.Execution;
using Kestrine.Rules.Rewards;
using Kestrine.Screens.Shell;
using Kestrine.Tests;
using Vantor;
using Vantor.Platforms;

namespace Kestrine.Screens.Tests;

/// <summary>The whole game with its player on a server, which runs in a process of its own.</summary>
public sealed class ServerTests : IDisposable
{
    readonly HeadlessPlatform platform = new(1080, 1920);
    readonly string players = Directory.CreateTempSubdirectory("kestrine-peer-").FullName;
    readonly PeerProcess peer;
    readonly OnServer on;
    DiContainer session = null!;

    public ServerTests()
    {
        MorvicEnvironment.IsDebug = true;
        Engine.Start(platform);
        Time.Step = 1 / 30.0;
        peer = new(players, "--debug");
        on = new(peer);
        Routine.Start(GameStart.Begin(begun => session = begun));
        Until(() => session != null);
    }

    public void Dispose()
    {
        on.Dispose();
        Engine.Shutdown();
        platform.Dispose();
        peer.Dispose();
        Directory.Delete(players, true);
    }

    static void Until(Func<bool> condition) => Eventually.Await(condition, Engine.Frame);

    static DiContainer App => Quillon.Hosting.Contexts.AppContext.Instance.Container;
    static ErrorHandling Errors => App.Resolve<ErrorHandling>()!;

    IMorvicClient Client => session.Resolve<IMorvicClient>()!;

    int Gems => session.Resolve<UserCurrencies>()!.ActualHardCurrencyAmount;

    void GiveGems() => Client.Execute(new Cheat_MorvicAudit(Config.Root)
    {
        cheat = CheatType.Currency, value1 = 100, longvalue1 = Config.GameConfig.CommonCurrencies.HardCurrency!.id,
    });

    /// <summary>As after an error; the player comes from the server again.</summary>
    void Restart()
    {
        var before = session;
        App.Resolve<Signal<RestartEvent>>()!.Dispatch(default);
        Until(() => SessionContext.Current is { } current && current && current.Container != before);
        session = SessionContext.Current!.Container;
    }

    [Fact]
    public void What_was_done_is_there_after_the_server_was_pulled_out_and_came_back()
    {
        var had = Gems;
        GiveGems();
        peer.Kill();
        GiveGems();
        for (var i = 0; i < 300; i++) Engine.Frame();
        peer.Restart();
        Until(() => SceneObject.FindAll<RpcServices>()[0].NumberOfRequestsInQueue == 0);
        Restart();
        Assert.Equal(had + 200, Gems);
        Assert.Null(Errors.QueuedIncident);
    }

    [Fact]
    public void What_the_server_refuses_ends_the_session_and_its_own_state_counts()
    {
        var had = Gems;
        peer.Tell("refuse 30001");
        GiveGems();
        Until(() => Errors.QueuedIncident != null);
        Assert.Equal(30001, Errors.QueuedIncident!.ErrorCode);
        Until(() => Errors.QueuedIncident == null);
        Restart();
        Assert.Equal(had, Gems);
    }

    [Fact]
    public void What_the_device_refuses_changes_nothing()
    {
        Client.ExecuteAndCaptureEvent<Transaction>(new BuyShopItem_MorvicAudit(Config.Root));
        GiveGems();
        Restart();
        Assert.Null(Errors.QueuedIncident);
    }
}
