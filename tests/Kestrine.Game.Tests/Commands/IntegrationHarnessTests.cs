using Kestrine.Peer.IntegrationTests;
using PlayerYear;
using Quillon.Base.Logging;
using Vantor;

namespace Kestrine.Game.Tests.Commands;

/// <summary>The tools with which tests run the rules twice, as a device and its server would.</summary>
public sealed class IntegrationHarnessTests : IDisposable
{
    readonly KestrineIntegrationTestState state = KestrineIntegrationTest.CreateState();

    public IntegrationHarnessTests() => Device.Prepare();

    public void Dispose()
    {
        Engine.Shutdown();
        Logger.Destroy();
    }

    static MorvicRemoteIntegrationTestSettings InAnotherProcess(int port)
    {
        // The server's program is built by the project Peer, into a folder with the same names as this project's.
        var output = new DirectoryInfo(System.AppContext.BaseDirectory);
        return new()
        {
            RemoteUrl = $"http://localhost:{port}/",
            RemoteExePath =
                Path.Combine(output.Parent!.Parent!.Parent!.Parent!.FullName, "Peer", "bin", output.Parent.Name, output.Name, "Peer")
                + (OperatingSystem.IsWindows() ? ".exe" : ""),
        };
    }

    [Theory]
    [InlineData(false, false)]
    [InlineData(true, false)]
    [InlineData(false, true)]
    public void Commands_have_the_same_effect_on_the_device_and_on_the_server(bool fake, bool remote)
    {
        var port = FreePort.Find();
        // Reserves the port until the other process listens there, which takes a while.
        using var kept = FreePort.Keep(port);
        var settings = remote ? InAnotherProcess(port) : new() { FakeServer = fake };
        MorvicRemoteIntegrationTestClient<KestrineIntegrationTestState> client = new(new KestrineIntegrationTest(state), settings);
        Check(client.ExecuteStartSessionLocalOnly(new StartMorvicSessionRequest(state.Root)
        {
            clide = "Kim", morvicData = new(state.Root) { clide = "Kim", version = state.metaVersion }, session = new(state.Root),
        }));
        // This command chooses the player's first songs at random.
        Check(client.Execute(new AnswerQuestionnaire_MorvicAudit(state.Root)
        {
            questionnaire = Kestrine.Game.Configuration.Config.GameConfig.Questionnaires[0],
        }));
        Assert.NotEmpty(state.profile!.beatmaps!.beatmaps);
        Assert.Equal(state.profile.ToBytes(), client.LastExecutedResultState.profile!.ToBytes());
        Check(client.Execute(new RenamePlayerName_MorvicRpcReq(state.Root) { name = "Lou" }));
        // The device's own profile has received the answer, too.
        Assert.Equal(("Lou", "Lou"), (client.LastExecutedResultState.profile!.name, state.profile!.name));
        Assert.Equal(state.profile.ToBytes(), client.LastExecutedResultState.profile.ToBytes());

        static void Check(MorvicResult result) => Assert.True(result.IsSuccessful, result.ToString());
    }

    [Fact]
    public void A_different_profile_on_the_server_is_detected()
    {
        MorvicRemoteIntegrationTestClient<KestrineIntegrationTestState> client = new(new Forgetful(state), new() { FakeServer = true });
        client.ExecuteStartSessionLocalOnly(new StartMorvicSessionRequest(state.Root)
        {
            clide = "Kim", morvicData = new(state.Root) { clide = "Kim", version = state.metaVersion }, session = new(state.Root),
        });
        var difference = Assert.Throws<InvalidOperationException>(
            () => client.Execute(new SetPlayerName_MorvicAudit(state.Root) { name = "Kim" }));
        Assert.StartsWith("Local and fake server result error codes are not the same, local error code: 0", difference.Message);
    }

    [Fact]
    public void Client_and_server_can_run_in_the_same_process_and_an_empty_request_fails()
    {
        KestrineIntegrationTest game = new(state);
        MorvicLocalIntegrationTest both = new(game);
        StartMorvicSessionRequest start = new(state.Root) { session = new(state.Root) };
        Assert.True(both.ExecuteStartSession(start).IsSuccessful);
        Assert.Equal("TestClide", start.clide);
        Assert.True(both.Execute(new RenamePlayerName_MorvicRpcReq(state.Root) { name = "Lou" }).IsSuccessful);
        Assert.Equal("Lou", state.profile!.name);

        var empty = new MorvicRemoteIntegrationTestServer<KestrineIntegrationTestState>(game).ProcessRequest(new());
        Assert.Equal(MorvicErrorCodes.ShadowValidationFailed, empty.GetMorvicResult().Error);
    }

    /// <summary>Gives each context after the first an empty profile.</summary>
    sealed class Forgetful(KestrineIntegrationTestState state) : IMorvicRemoteIntegrationTest<KestrineIntegrationTestState>
    {
        readonly KestrineIntegrationTest game = new(state);

        public MorvicContext CreateContext(KestrineIntegrationTestState package, DateTime time)
        {
            if (package != state) package.profile = new(package.Root);
            return game.CreateContext(package, time);
        }

        public KestrineIntegrationTestState GetClientGameState() => game.GetClientGameState();
        public void SetGameState(KestrineIntegrationTestState package) => game.SetGameState(package);
        public KestrineIntegrationTestState CreateServerResponseGameState(MorvicContext context) =>
            game.CreateServerResponseGameState(context);
    }
}
