using Kestrine.Game.Commands;
using Kestrine.Game.UI.Popups;
using Quillon.Base.Signals;
using Kestrine.Game.UI.Texts;
using Quillon.Base;
using Quillon.Base.Logging;
using Quillon.Base.Storage;
using Quillon.Serialisation;
using Vantor.Platforms;
using Vantor;
using Config = Kestrine.Game.Configuration.Config;

namespace Kestrine.Game.Tests.Commands;

/// <summary>
/// A client with real saves and a single command, which renames the player. Some names make the command fail, such as "refuse" and "throw".
/// </summary>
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
    public void Changes_by_a_command_are_saved_for_the_next_start()
    {
        Start().Execute(Rename("Kim"));
        Assert.Equal("Kim", Profile(Start()).name);
        Assert.Equal((0, 0), (popups, failures.Count));
    }

    /// <summary>If a player asks support about missing coins, the log shows which command took them.</summary>
    [Fact]
    public void The_log_names_each_command_with_its_changes_to_the_balances()
    {
        var client = Start();
        CurrencyAmountTO coins = new(Config.Root) { currency = Config.GameConfig.CommonCurrencies.SoftCurrency, amount = 7000 };
        Profile(client).currencies.Add(coins);
        Assert.Equal("SetPlayerName_MorvicAudit coins 0 -> 7000", Tell());
        coins.amount = 20;
        Assert.Equal("SetPlayerName_MorvicAudit coins 7000 -> 20", Tell());
        Assert.Equal("SetPlayerName_MorvicAudit", Tell());
        Start();
        Assert.Equal("A session begins: coins 20", Read());

        string Tell()
        {
            client.Execute(Rename("Kim"));
            return Read();
        }

        static string Read() => Logger.Ring.GetLogLineReverse(0).message!.ToString();
    }

    [Fact]
    public void A_player_can_continue_after_the_device_clock_was_set_back()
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
    public void A_damaged_save_is_set_aside_and_the_player_is_told(bool previousToo, string expected)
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
    public void A_changed_byte_in_a_save_never_leads_to_a_damaged_profile()
    {
        var client = Start();
        client.Execute(Rename("Kim"));
        client.Execute(Rename("Lou"));
        var (last, before) = (File.ReadAllBytes(SavePath), File.ReadAllBytes(SavePath + ".previous"));
        for (var i = 0; i < last.Length; i++)
        {
            var damaged = last.ToArray();
            damaged[i] ^= 1;
            File.WriteAllBytes(SavePath, damaged);
            File.WriteAllBytes(SavePath + ".previous", before);
            // If the changed byte belongs to the marker in front of the checksum, the profile itself is undamaged.
            Assert.Equal(i < 2 ? "Lou" : "Kim", Profile(Start()).name);
        }
        // Older saves have no checksum.
        File.WriteAllBytes(SavePath, last[6..]);
        Assert.Equal("Lou", Profile(Start()).name);
    }

    [Fact]
    public void A_save_that_another_program_locks_is_not_treated_as_missing()
    {
        Start().Execute(Rename("Kim"));
        var before = File.ReadAllBytes(SavePath);
        using (new FileStream(SavePath, FileMode.Open, FileAccess.ReadWrite, FileShare.None)) Assert.Null(Begin().Context);
        Assert.Equal(1, popups);
        Assert.Equal(before, File.ReadAllBytes(SavePath));
        Assert.Equal("Kim", Profile(Start()).name);
    }

    [Fact]
    public void The_previous_save_is_used_if_the_last_one_breaks_the_session_start()
    {
        var client = Start();
        client.Execute(Rename("Kim"));
        client.Execute(Rename("begins no session"));
        Assert.Equal(("Kim", 1, 0), (Profile(Start()).name, popups, failures.Count));
        Assert.True(File.Exists(SavePath + ".damaged"));
    }

    [Fact]
    public void The_previous_save_is_used_if_the_last_one_has_a_time_in_the_far_future()
    {
        var client = Start();
        client.Execute(Rename("Kim"));
        client.Execute(Rename("Lou"));
        var profile = Profile(client);
        profile.morvicData!.lastSavedTime = DateTime.MaxValue;
        File.WriteAllBytes(SavePath, profile.ToBytes());
        Assert.Equal(("Kim", 1, 0), (Profile(Start()).name, popups, failures.Count));
    }

    [Fact]
    public void The_save_files_are_unchanged_if_no_session_can_start_from_any_of_them()
    {
        var client = Start();
        client.Execute(Rename("begins no session"));
        client.Execute(Rename("begins no session"));
        var files = Directory.GetFiles(platform.DataFolder, "save*").ToDictionary(path => path, File.ReadAllBytes);
        Assert.Null(Begin().Context);
        Assert.Equal((1, 0), (popups, failures.Count));
        Assert.Equal(files, Directory.GetFiles(platform.DataFolder, "save*").ToDictionary(path => path, File.ReadAllBytes));
    }

    [Fact]
    public void A_save_from_a_later_version_is_backed_up_only_once()
    {
        var later = SaveAsLaterVersion("Kim");
        // Simulates an unfinished copy that was left behind by a power failure.
        File.WriteAllBytes(SavePath + ".later.new", later);
        Assert.Equal("Kim", Profile(Start()).name);
        Start();
        Assert.Equal([SavePath + ".later"], Directory.GetFiles(platform.DataFolder, "*.later*"));
        Assert.Equal(later, File.ReadAllBytes(SavePath + ".later"));
    }

    [Fact]
    public void A_save_from_a_later_version_is_not_overwritten_until_it_has_been_copied()
    {
        var later = SaveAsLaterVersion("Kim");
        MorvicGameClient client;
        using (new FileStream(SavePath + ".later", FileMode.Create, FileAccess.ReadWrite, FileShare.None))
        {
            client = Start();
            client.Execute(Rename("Lou"));
            Assert.Equal(("Lou", 1), (Profile(client).name, popups));
            Assert.Equal(later, File.ReadAllBytes(SavePath));
        }
        client.Execute(Rename("Mo"));
        Assert.Equal("Mo", Profile(Start()).name);
        Assert.Contains(Directory.GetFiles(platform.DataFolder, "*.later*"), copy => later.AsSpan().SequenceEqual(File.ReadAllBytes(copy)));
    }

    byte[] SaveAsLaterVersion(string name)
    {
        Start().Execute(Rename(name));
        // Adds a field that this version doesn't know: number 1000, an integer.
        byte[] later = [.. File.ReadAllBytes(SavePath)[6..], 0xC0, 0x3E, 7];
        File.WriteAllBytes(SavePath, later);
        return later;
    }

    [Fact]
    public void Game_time_never_goes_back_when_the_device_clock_is_corrected()
    {
        deviceTime = new(2015, 1, 1, 0, 0, 0, DateTimeKind.Utc);
        Start();
        deviceTime = new(2026, 12, 23, 20, 0, 0, DateTimeKind.Utc);
        Assert.Equal(deviceTime, Start().StartedTime);
        deviceTime += TimeSpan.FromDays(60);
        var ahead = Start().StartedTime;
        deviceTime -= TimeSpan.FromDays(60);
        Start();
        deviceTime += TimeSpan.FromDays(2);
        Assert.Equal(2, (Start().StartedTime - ahead).TotalDays, 3);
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
    public void The_session_continues_after_a_command_is_refused()
    {
        var client = Start();
        client.Execute(Rename("Kim"));
        Assert.False(client.ExecuteAndCaptureEvent<NameChangedEvent>(Rename("refuse")).HasValue);
        Assert.Equal("Lou", client.ExecuteAndCaptureEvent<NameChangedEvent>(Rename("Lou")).Value.NewName);
        Assert.Equal(("Lou", 0), (Profile(Start()).name, failures.Count));
    }

    [Fact]
    public void The_session_continues_after_a_refused_command_even_if_saves_are_disabled()
    {
        Start().Execute(Rename("Kim"));
        var client = Start(savesEnabled: false);
        client.Execute(Rename("Lou"));
        Assert.False(client.ExecuteAndCaptureEvent<NameChangedEvent>(Rename("refuse")).HasValue);
        Assert.Equal(("Lou", 0), (Profile(client).name, failures.Count));
        Assert.Equal("Kim", Profile(Start()).name);
    }

    [Fact]
    public void A_command_runs_even_if_the_previous_one_threw_an_exception()
    {
        var client = Start();
        Assert.Throws<DivideByZeroException>(() => client.Execute(Rename("throw")));
        Assert.Equal("Lou", client.ExecuteAndCaptureEvent<NameChangedEvent>(Rename("Lou")).Value.NewName);
    }

    [Fact]
    public void The_file_of_a_record_can_be_saved_loaded_and_deleted()
    {
        const string name = "folder/answers";
        ProtoItemFilePersistence<Kestrine.Model.Rpc.RpcError>.Save(name, new() { code = 7 });
        Assert.Equal(7, ProtoItemFilePersistence<Kestrine.Model.Rpc.RpcError>.Load(name)!.code);
        ProtoItemFilePersistence<Kestrine.Model.Rpc.RpcError>.Delete(name);
        Assert.Null(ProtoItemFilePersistence<Kestrine.Model.Rpc.RpcError>.Load(name));
        // If a file has the folder's name, saving fails. The error is logged, but no exception is thrown.
        File.WriteAllText(Path.Combine(platform.DataFolder, "taken"), "");
        ProtoItemFilePersistence<Kestrine.Model.Rpc.RpcError>.Save("taken/answers", new());
        Assert.False(ProtoItemFilePersistence<Kestrine.Model.Rpc.RpcError>.DoesSaveExist("taken/answers"));
    }

    [Fact]
    public void The_player_gets_only_one_warning_and_can_continue_if_no_change_can_be_saved()
    {
        var client = Start();
        WithoutDisk(() =>
        {
            client.Execute(Rename("Kim"));
            client.Execute(Rename("Lou"));
            Assert.Equal(("Lou", 1), (Profile(client).name, popups));
        });
        client.Execute(Rename("Mo"));
        Assert.Equal("Mo", Profile(Start()).name);
    }

    /// <summary>The game restarts its session when the player changes the language, for example.</summary>
    [Fact]
    public void Changes_that_could_not_be_saved_are_kept_for_the_next_session()
    {
        LocalSaves saves = new(Config.GameConfigHandle, new(), popup);
        Start(saves: saves);
        WithoutDisk(() =>
        {
            Start(saves: saves).Execute(Rename("Kim"));
            var next = Start(saves: saves);
            Assert.Equal("Kim", Profile(next).name);
            next.Execute(Rename("Lou"));
        });
        Assert.Equal("Lou", Profile(Start(saves: saves)).name);
        // The new session has saved the changes at once, in case the player quits now.
        Assert.Equal(("Lou", 1), (Profile(Start()).name, popups));
    }

    [Fact]
    public void The_last_save_is_used_if_unsaved_changes_break_the_session_start()
    {
        LocalSaves saves = new(Config.GameConfigHandle, new(), popup);
        var client = Start(saves: saves);
        client.Execute(Rename("Kim"));
        client.Execute(Rename("Lou"));
        WithoutDisk(() => client.Execute(Rename("begins no session")));
        Assert.Equal(("Lou", 0), (Profile(Start(saves: saves)).name, failures.Count));
    }

    void WithoutDisk(Action run)
    {
        // Replaces the folder by a file, so that nothing can be saved.
        var away = platform.DataFolder + ".away";
        Directory.Move(platform.DataFolder, away);
        File.WriteAllBytes(platform.DataFolder, []);
        run();
        File.Delete(platform.DataFolder);
        Directory.Move(away, platform.DataFolder);
    }

    MorvicGameClient Start(bool savesEnabled = true, LocalSaves? saves = null)
    {
        var client = Begin(savesEnabled, saves);
        Assert.NotNull(client.Context);
        return client;
    }

    MorvicGameClient Begin(bool savesEnabled = true, LocalSaves? saves = null)
    {
        saves ??= new(Config.GameConfigHandle, new(), popup) { SavesEnabled = savesEnabled };
        MorvicGameClient client = new(
            new(new Setup(new MorvicClientTime(new BasicServerTime(() => deviceTime))), Config.Root, StorageMode.Local, saves), this);
        var hasStarted = false;
        client.StartSession(new(Config.Root), () => hasStarted = true);
        Assert.Equal(client.Context != null, hasStarted);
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

/// <summary>Sets up the commands' runtime with a single command, and without the game's rules.</summary>
sealed class Setup : IMorvicGameSetup
{
    readonly IMorvicClock clock;
    readonly CommandsRegistry commands = new();
    MyProfileTO? profile;

    public Setup(IMorvicClock clock)
    {
        this.clock = clock;
        commands.Register<SetPlayerName_MorvicAudit, Renaming>();
    }

    public int CurrentVersion => 1;
    public int MinimumRequiredVersion => 1;
    public MorvicConfig Config { get; } = new();
    public IStartSessionCommand CreateNewSessionCommand(IClassFactoryConstraint<IStartSessionCommand> classFactory) =>
        new Starting(profile!);
    public CommandsRegistry GetCommandsRegistry() => commands;
    public IMorvicDiBindingsRegistra? GetDiBindingsRegistrar() => new Binding();
    public IHeaderProcessor? CreateHeaderProcessor(IClassFactoryConstraint<IHeaderProcessor> classFactory) => null;
    public IMorvicClock GetClock() => clock;

    public PlayerMorvicDataTO GetPlayerDataFromProfile(TesselItem profileTO)
    {
        profile = (MyProfileTO)profileTO;
        return profile.morvicData ??= new(profile.Root);
    }

    sealed class Starting(MyProfileTO profile) : StartSessionCommand<StartSessionRequest>
    {
        public override MorvicResult ExecuteStartSession(StartSessionRequest request) =>
            profile.name == "begins no session" ? MorvicResult.CreateFail(3, "No") : MorvicResult.SuccessfulResult;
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
