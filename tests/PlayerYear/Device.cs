using System.Diagnostics;
using System.Security.Cryptography;
using System.Text;
using Kestrine.Game.Alone;
using Kestrine.Game.Commands;
using Quillon.Base;
using Quillon.Base.Logging;
using Quillon.Serialisation;
using Vantor;
using Vantor.Platforms;
using LogEntry = Quillon.Base.Logging.LogEntry;

namespace PlayerYear;

/// <summary>
/// The game without its screens: the real command client and the shipped content, a clock that others move, and saves in memory. A command
/// that refuses is a fault, since the player only does what screens would offer.
/// </summary>
/// <param name="server">Where the player lives; without one, it's this machine.</param>
public sealed class Device(Server? server = null) : IMorvicServerHook<MyProfileTO>, ICustomProfileSaveLoadable, IMorvicEventDispatcher
{
    static readonly ErrorLog log = new();

    readonly IncrementalHash everything = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);

    byte[] save = [];
    MorvicGameClient? client;

    /// <summary>The time of the device's clock, which may be wrong.</summary>
    public DateTime Now { get; set; } = new(2027, 2, 1, 18, 0, 0, DateTimeKind.Utc);
    public DateTime GameTime => client?.Context?.Time.Now() ?? Now;
    /// <summary>How long each command took, with its save.</summary>
    public List<(TimeSpan Time, string Name)> Commands { get; } = [];
    /// <summary>If set, each command runs again on a copy of the profile, from the next start on.</summary>
    public MorvicShadowingSettings? Shadowing { get; set; }
    public int SaveSize => server == null ? save.Length : Profile.ToBytes().Length;
    /// <summary>A hash of every save and every event so far. The same player with the same seed always comes to the same one.</summary>
    public string Fingerprint => Convert.ToHexString(everything.GetCurrentHash())[..16];
    public MyProfileTO Profile => (MyProfileTO)client!.Context!.BaseProfileTO;
    /// <summary>The copy of the profile on which <see cref="Shadowing"/> runs each command in a context of its own.</summary>
    public MyProfileTO? SimulatedProfile => client!.Shadowing_ServerSimulatedProfileTo.Value;

    /// <summary>Returns one of the rules' services, to read the player's state.</summary>
    public T Get<T>() where T : class => client!.DiContainer!.Resolve<T>()!;

    /// <summary>Starts the game from what was saved last.</summary>
    public void StartGame()
    {
        // Saves contain ids only: a list that was changed without them would have lost the change by now.
        if (client != null && TesselListReferencesValidator.Validate(Profile) is { } fault) throw new InvalidOperationException(fault);
        MorvicClientTime time = new(new BasicServerTime(() => Now));
        var mode = server == null ? StorageMode.Local : StorageMode.Server;
        MorvicClientSettings settings = new(new MorvicGameSetup(new(), time), Config.Root, mode, this)
        {
            // A server sends the events for the player's time.
            ExternalDiBindingsRegistra = server == null ? new LocalServices() : new StubExternalLogicInstaller("peer"),
            EventDispatcher = this, Shadowing = Shadowing,
        };
        client = new(settings, this);
        client.StartSession(new StartMorvicSessionRequest(Config.Root)
        {
            clide = "mock-clide-year", morvicData = new(Config.Root)
            {
                clide = "mock-clide-year", sessionGuid = "evening",
            }, session = new(Config.Root),
        }, null);
        CheckLog();
    }

    /// <summary>Once for the process, or again after others have used its engine.</summary>
    public static void Prepare()
    {
        Engine.Start(new HeadlessPlatform());
        Logger.Init([log]);
        // Databases that other tests have unloaded must be loaded now. Later, references in the running game would still point into the old
        // ones.
        foreach (var handle in Config.AllConfigHandles) handle.GetData();
    }

    public void Do(MorvicCmdAudit audit) => Measure(audit, () => client!.Execute(audit));

    public void Request(MorvicRpcRequest request) => Measure(request, () => client!.Request(request, null));

    void Measure(object command, Action run)
    {
        Now += TimeSpan.FromSeconds(1);
        // As the game's updater does each frame.
        client!.Context!.Time.ExecutionTimestamp = GameTime;
        var start = Stopwatch.GetTimestamp();
        run();
        Commands.Add((Stopwatch.GetElapsedTime(start), command.GetType().Name));
        if (server != null) Compare(server, command);
        CheckLog();
    }

    /// <summary>Checks that the command has changed the profile on the server in the same way.</summary>
    void Compare(Server server, object command)
    {
        var here = new GetCurrentUserProfile_Resp(Config.Root) { profile = Profile };
        var theirs = server.Ask("readonlygameservice", RpcType.GetCurrentUserProfile, new GetCurrentUserProfile_Req());
        if (theirs.AsSpan().SequenceEqual(here.ToBytes())) return;
        var there = ProtoItem.FromBytes<GetCurrentUserProfile_Resp>(theirs, Config.Root);
        var texts = new[] { here, there }.Select(TesselJson.Serialize).ToArray();
        var at = texts[0].Zip(texts[1]).TakeWhile(pair => pair.First == pair.Second).Count();
        var parts = texts.Select(text => text.Substring(Math.Max(0, at - 200), Math.Min(400, text.Length - Math.Max(0, at - 200))));
        throw new InvalidOperationException(
            $"{command.GetType().Name} had another effect on the server, {GameTime:yyyy-MM-dd HH:mm:ss}:\n{string.Join("\n\n", parts)}");
    }

    void CheckLog()
    {
        if (log.TakeFirst() is { } error)
            throw new InvalidOperationException($"The game would have restarted on {GameTime:yyyy-MM-dd HH:mm:ss}: {error}");
    }

    void ICustomProfileSaveLoadable.Load(Action<TesselItem?> loadedCallback) =>
        loadedCallback(save.Length == 0 ? null : ProtoItem.FromBytes<MyProfileTO>(save, Config.Root));
    void ICustomProfileSaveLoadable.Save(TesselItem saveItem) => everything.AppendData(save = saveItem.ToBytes());
    bool ICustomProfileSaveLoadable.HasSaved(TesselItem item) => item.ToBytes().AsSpan().SequenceEqual(save);

    void IMorvicServerHook<MyProfileTO>.OnLocalExecutionFailure(MorvicResult result) =>
        throw new InvalidOperationException($"Refused on {GameTime:yyyy-MM-dd HH:mm:ss}: {result.Error} {result.ErrorMessage}");
    void IMorvicServerHook<MyProfileTO>.ExecuteStartSessionCommand(StartSessionRequest loginRequest, Action<MyProfileTO?> callback)
    {
        SyncReq request = new(Config.Root) { startRequest = (StartMorvicSessionRequest)loginRequest };
        var answer = ProtoItem.FromBytes<SyncResp>(server!.Ask("gameservice", RpcType.Sync, request), Config.Root);
        Config.SetFromSyncResp(answer);
        callback(answer.profile);
    }

    void IMorvicServerHook<MyProfileTO>.ExecuteAuditCommand(ExecuteMorvicAuditReq audit) =>
        server!.Ask("gameservice", RpcType.ExecuteAudit, audit);
    void IMorvicServerHook<MyProfileTO>.ExecuteRpcCommand(ExecuteMorvicRpcReq request, Action<ExecuteMorvicRpcResp?> resultCallback) =>
        resultCallback(ProtoItem.FromBytes<ExecuteMorvicRpcResp>(server!.Ask("gameservice", RpcType.ExecuteRpc, request), Config.Root));

    bool IMorvicEventDispatcher.HasListener<T>() => true;
    void IMorvicEventDispatcher.Dispatch<T>(T logicEvent) => Note(logicEvent);
    void IMorvicEventDispatcher.DispatchAllocated<T>(T logicEvent) => Note(logicEvent);

    void Note(object logicEvent) => everything.AppendData(Encoding.UTF8.GetBytes(logicEvent.ToString()!));

    sealed class ErrorLog : ILogHandler
    {
        string? first;

        public string? TakeFirst()
        {
            var error = first;
            first = null;
            return error;
        }

        public void Init() { }
        public void Destroy() { }

        public void HandleLog(int entryIndex, LogEntry entry)
        {
            if (entry.level == LogLevel.Error) first ??= entry.message?.ToString() ?? "an error without a text";
        }
    }
}
