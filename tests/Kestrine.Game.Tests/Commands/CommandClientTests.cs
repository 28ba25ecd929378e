using Kestrine.Game.Commands;
using Kestrine.Game.UI.Popups;
using Kestrine.Rules.Player;
using Kestrine.Rules.Execution;
using Quillon.Base.Signals;
using Kestrine.Game.UI.Texts;
using Quillon.Base;
using Quillon.Base.Storage;
using Quillon.Serialisation;
using Vantor.Platforms;
using Vantor;
using Config = Kestrine.Game.Configuration.Config;

namespace Kestrine.Game.Tests.Commands;

/// <summary>A client with real saves, and one made-up command that does what its name asks for.</summary>
public sealed class CommandClientTests : IMorvicServerHook<MyProfileTO>, IDisposable
{
    readonly HeadlessPlatform platform = new();
    DateTime deviceTime = new(2026, 12, 23, 20, 0, 0, DateTimeKind.Utc);
    readonly Signal<ShowPopupWithButtonsEvent> popup = new();
    readonly List<MorvicResult> failures = [];
    int popups;

    public CommandClientTests()
    {
        Engine.Start(platform);
        TamberLang.Init(Config.LangConfig, new MemoryPrefsStorage());
        popup.Add(_ => popups++);
    }

    string SavePath => Path.Combine(platform.DataFolder, "save_prod");

    [Fact]
    public void What_a_command_changed_is_there_at_the_next_start()
    {
        Start().Execute(Rename("Kim"));
        Assert.Equal("Kim", Profile(Start()).name);
        Assert.Equal((0, 0), (popups, failures.Count));
    }

    [Fact]
    public void A_clock_that_was_set_back_locks_nobody_out()
    {
        Start().Execute(Rename("Kim"));
        deviceTime -= TimeSpan.FromDays(400);
        var client = Start();
        deviceTime -= TimeSpan.FromDays(1);
        client.Execute(Rename("Lou"));
        Assert.Equal("Lou", Profile(Start()).name);
    }

    [Theory]
    [InlineData(false, "Kim")]
    [InlineData(true, "")]
    public void A_damaged_save_is_set_aside_and_the_player_told(bool previousToo, string expected)
    {
        var client = Start();
        client.Execute(Rename("Kim"));
        client.Execute(Rename("Lou"));
        File.WriteAllBytes(SavePath, [0xFF, 1, 2]);
        if (previousToo) File.WriteAllBytes(SavePath + ".previous", []);
        Assert.Equal((expected, 1), (Profile(Start()).name, popups));
        Assert.True(File.Exists(SavePath + ".damaged"));
    }

    [Fact]
    public void A_command_that_fails_halfway_is_never_saved()
    {
        var client = Start();
        client.Execute(Rename("Kim"));
        client.Execute(Rename("fail late"));
        client.Execute(Rename("Lou"));
        Assert.Equal(("Kim", 1), (Profile(Start()).name, failures.Count));
    }

    [Fact]
    public void A_refusal_that_changed_nothing_is_an_empty_answer_and_harms_nothing()
    {
        var client = Start();
        client.Execute(Rename("Kim"));
        Assert.False(client.ExecuteAndCaptureEvent<NameChangedEvent>(Rename("refuse")).HasValue);
        Assert.Equal("Lou", client.ExecuteAndCaptureEvent<NameChangedEvent>(Rename("Lou")).Value.NewName);
        Assert.Equal(("Lou", 0), (Profile(Start()).name, failures.Count));
    }

    [Fact]
    public void After_a_command_that_throws_the_next_one_runs()
    {
        var client = Start();
        Assert.Throws<DivideByZeroException>(() => client.Execute(Rename("throw")));
        Assert.Equal("Lou", client.ExecuteAndCaptureEvent<NameChangedEvent>(Rename("Lou")).Value.NewName);
    }

    [Fact]
    public void When_nothing_can_be_saved_the_player_is_told_once_and_goes_on()
    {
        var client = Start();
        // A file where the folder was: nothing can be written below it.
        var away = platform.DataFolder + ".away";
        Directory.Move(platform.DataFolder, away);
        File.WriteAllBytes(platform.DataFolder, []);
        client.Execute(Rename("Kim"));
        client.Execute(Rename("Lou"));
        Assert.Equal(("Lou", 1), (Profile(client).name, popups));
        File.Delete(platform.DataFolder);
        Directory.Move(away, platform.DataFolder);
        client.Execute(Rename("Mo"));
        Assert.Equal("Mo", Profile(Start()).name);
    }

    MorvicGameClient Start()
    {
        LocalSaves saves = new(Config.GameConfigHandle, new(), popup);
        MorvicGameClient client = new(
            new(new Setup(new MorvicClientTime(new BasicServerTime(() => deviceTime))), Config.Root, StorageMode.Local, saves), this);
        var hasStarted = false;
        client.StartSession(new(Config.Root), () => hasStarted = true);
        Assert.True(hasStarted);
        return client;
    }

    static MyProfileTO Profile(MorvicGameClient client) => (MyProfileTO)client.Context!.BaseProfileTO;

    static SetPlayerName_MorvicAudit Rename(string name) => new(Config.Root) { name = name };

    void IMorvicServerHook<MyProfileTO>.OnLocalExecutionFailure(MorvicResult result) => failures.Add(result);
    void IMorvicServerHook<MyProfileTO>.ExecuteStartSessionCommand(StartSessionRequest loginRequest, Action<MyProfileTO?> callback) =>
        Assert.Fail();
    void IMorvicServerHook<MyProfileTO>.ExecuteAuditCommand(ExecuteMorvicAuditReq audit) => Assert.Fail();
    void IMorvicServerHook<MyProfileTO>.ExecuteRpcCommand(ExecuteMorvicRpcReq request, Action<ExecuteMorvicRpcResp?> resultCallback) =>
        Assert.Fail();

    public void Dispose()
    {
        Engine.Shutdown();
        platform.Dispose();
    }
}

/// <summary>The runtime with one command and nothing else of the game.</summary>
sealed class Setup : IMorvicGameSetup
{
    readonly IMorvicClock clock;
    readonly CommandsRegistry commands = new();

    public Setup(IMorvicClock clock)
    {
        this.clock = clock;
        commands.Register<SetPlayerName_MorvicAudit, Renaming>();
    }

    public int CurrentVersion => 1;
    public int MinimumRequiredVersion => 1;
    public MorvicConfig Config { get; } = new();
    public IStartSessionCommand CreateNewSessionCommand(IClassFactoryConstraint<IStartSessionCommand> classFactory) => new Starting();
    public CommandsRegistry GetCommandsRegistry() => commands;
    public IMorvicDiBindingsRegistra? GetDiBindingsRegistrar() => new Binding();
    public IHeaderProcessor? CreateHeaderProcessor(IClassFactoryConstraint<IHeaderProcessor> classFactory) => null;
    public IMorvicClock GetClock() => clock;

    public PlayerMorvicDataTO GetPlayerDataFromProfile(TesselItem profileTO)
    {
        var profile = (MyProfileTO)profileTO;
        return profile.morvicData ??= new(profile.Root);
    }

    sealed class Starting : StartSessionCommand<StartSessionRequest>
    {
        public override MorvicResult ExecuteStartSession(StartSessionRequest request) => MorvicResult.SuccessfulResult;
    }

    sealed class Binding : IMorvicDiBindingsRegistra
    {
        public void Register(IMorvicDiBindings container, MorvicContext context) =>
            container.BindInstance((MyProfileTO)context.BaseProfileTO);
    }

    sealed class Renaming(MyProfileTO profile, IMorvicEventDispatcher events) : AuditCommand<SetPlayerName_MorvicAudit>
    {
        public override MorvicResult Execute(SetPlayerName_MorvicAudit audit)
        {
            if (audit.name == "refuse") return MorvicResult.CreateFail(1, "Refused");
            if (audit.name == "throw") throw new DivideByZeroException();
            profile.name = audit.name;
            events.Dispatch(new NameChangedEvent(audit.name));
            return audit.name == "fail late" ? MorvicResult.CreateFail(2, "Too late") : MorvicResult.SuccessfulResult;
        }
    }
}
