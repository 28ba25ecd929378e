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
/// The game without its screens: the real command client and the shipped content, a clock that its users set, and saves in memory. A
/// refused command throws an exception, since the simulated player only does what screens would offer.
/// </summary>
/// <param name="server">The server that keeps the player's profile. Without one, this object keeps it.</param>
public sealed class Device(Server? server = null) : IMorvicServerHook<MyProfileTO>, ICustomProfileSaveLoadable, IMorvicEventDispatcher
{
    static readonly ErrorLog log = new();

    readonly IncrementalHash everything = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);

    byte[] save = [];
    MorvicGameClient? client;

    /// <summary>The time of the device's clock, which may be wrong.</summary>
    public DateTime Now { get; set; } = new(2027, 2, 1, 18, 0, 0, DateTimeKind.Utc);
    public DateTime GameTime => client?.Context?.Time.Now() ?? Now;
    /// <summary>The name of each command so far, and how long it took, including the save.</summary>
    public List<(TimeSpan Time, string Name)> Commands { get; } = [];
    /// <summary>If set, each command also runs on a copy of the profile. Applies from the next start of the game.</summary>
    public MorvicShadowingSettings? Shadowing { get; set; }
    public int SaveSize => server == null ? save.Length : Profile.ToBytes().Length;
    /// <summary>A hash of all saves and events so far. It is always the same for the same player and seed.</summary>
    public string Fingerprint => Convert.ToHexString(everything.GetCurrentHash())[..16];
    public MyProfileTO Profile => (MyProfileTO)client!.Context!.BaseProfileTO;
    /// <summary>The copy of the profile that is changed because of <see cref="Shadowing"/>.</summary>
    public MyProfileTO? SimulatedProfile => client!.Shadowing_ServerSimulatedProfileTo.Value;

    /// <summary>Returns one of the rules' services, to read the player's state.</summary>
    public T Get<T>() where T : class => client!.DiContainer!.Resolve<T>()!;

    /// <summary>Starts the game with the last save.</summary>
    public void StartGame()
    {
        // Saves contain the ids of a list's rows. If a list was changed without its ids, the last save lacks the change.
        if (client != null && TesselListReferencesValidator.Validate(Profile) is { } fault) throw new InvalidOperationException(fault);
        MorvicClientTime time = new(new BasicServerTime(() => Now));
        var mode = server == null ? StorageMode.Local : StorageMode.Server;
        MorvicClientSettings settings = new(new MorvicGameSetup(new(), time), Config.Root, mode, this)
        {
            // Without a server, LocalServices creates the player's events. With one, the server sends them.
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

    /// <summary>Starts the engine. Must be called before the first game starts, and again after the engine was shut down.</summary>
    public static void Prepare()
    {
        Engine.Start(new HeadlessPlatform());
        Logger.Init([log]);
        // Loads databases that other tests have unloaded. If they were loaded later, the running game would still refer to rows of the old
        // ones.
        foreach (var handle in Config.AllConfigHandles) handle.GetData();
    }

    public void Do(MorvicCmdAudit audit) => Measure(audit, () => client!.Execute(audit));

    public void Request(MorvicRpcRequest request) => Measure(request, () => client!.Request(request, null));

    void Measure(object command, Action run)
    {
        Now += TimeSpan.FromSeconds(1);
        // In the real game, an updater sets this time in every frame.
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
