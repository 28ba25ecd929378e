using System.Diagnostics;

namespace Kestrine.Game.Commands;

/// <summary>Settings for how thoroughly a client checks its own rules.</summary>
public sealed class MorvicShadowingSettings
{
    public bool Enabled = true;
    /// <summary>Whether each command is run again on a copy of the profile, in one context for all commands.</summary>
    public bool LiveMirrorShadowing = true;
    public bool LiveMirroring_BinaryDiff = true;
    /// <summary>Whether each command is run again on a copy of the profile, in a new context for each command, as on a server.</summary>
    public bool PerCommandShadowing;
    public bool TestIfConfigsAreModified;
    public float TestIfConfigsAreModified_CooldownSeconds = 1;
    public string CustomFailureFormat = "<color=red><b>{0}</b></color>";
    /// <summary>Called for each problem, with the checked copy of the profile. If null, problems are logged.</summary>
    public Action<string, Optional<TesselItem>>? CustomFailureHandler;
    public int JsonMaxDiffLength = 64;
    public int JsonPrintPreLength = 64;
    public int JsonPrintPostLength = 32;
    /// <summary>The bindings for the contexts in which commands run again. Only needed if the client's own can't be bound twice.</summary>
    public IMorvicDiBindingsRegistra? ExternalDiBindingsRegistra;
}

/// <summary>Checks the rules as a server would: runs each command again on copies, and reports where the results differ.</summary>
public sealed class MorvicShadower
{
    const string LiveMirroringContext = "live mirroring context", PerCommandContext = "per command context";

    readonly MorvicShadowingSettings settings;
    readonly Func<TesselItem, IMorvicContext> createShadowContext;
    readonly TesselRoot configRoot;
    readonly TesselObjectDiffer differ;
    readonly Dictionary<Type, (TesselDatabase Copy, byte[] Bytes)> databases = [];

    IMorvicContext? realContext;
    ShadowContext? mirroringContext, tempPerCommandContext;
    long lastDatabaseCheck;
    bool hadConfigDiffProblem;

    public MorvicShadower(MorvicClientSettings clientSettings, Func<TesselItem, IMorvicContext> createShadowContext)
    {
        settings = clientSettings.Shadowing ?? throw new ArgumentException("Shadowing isn't set up", nameof(clientSettings));
        this.createShadowContext = createShadowContext;
        configRoot = clientSettings.TesselRoot;
        differ = new()
        {
            CustomFailureFormat = settings.CustomFailureFormat, JsonMaxDiffLength = settings.JsonMaxDiffLength,
            JsonPrintPreLength = settings.JsonPrintPreLength, JsonPrintPostLength = settings.JsonPrintPostLength,
        };
    }

    /// <summary>A copy of the player's profile. Each command is run on it in a new context, as on a server.</summary>
    public TesselItem? ServerSimulatedProfileTo { get; private set; }

    /// <summary>The profile that is compared with the player's after each command.</summary>
    public TesselItem? MirroredProfile => mirroringContext?.Context.BaseProfileTO;

    public void StartWithRealContext(IMorvicContext context)
    {
        if (realContext != null) throw new InvalidOperationException("Already started!?");
        realContext = context;
        if (settings.PerCommandShadowing) ServerSimulatedProfileTo = CopyProfile();
        StartLiveMirror();
        // The databases are copied only now, since the session's start replaces some of them.
        if (!settings.TestIfConfigsAreModified) return;
        foreach (var database in configRoot.GetDbs())
        {
            var bytes = database.ToBytes();
            databases[database.GetType()] =
                ((TesselDatabase)ProtoItem.FromBytes(bytes, database.GetType(), new()), bytes);
        }
    }

    /// <summary>Copies the profile again. Called after it was changed outside of a command.</summary>
    public void OnForceSaved() => StartLiveMirror();

    public void ExecuteAudit(MorvicCmdAudit cmdAudit) => Follow(shadow => shadow.ExecuteAudit(cmdAudit));

    /// <summary>Runs the request on the copies of the profile. Called before the real request runs.</summary>
    public void ExecuteRpcRequest(MorvicRpcRequest rpcRequest)
    {
        if (mirroringContext != null) Request(mirroringContext);
        if (!settings.PerCommandShadowing) return;
        tempPerCommandContext = Create(PerCommandContext, CopyProfile());
        Request(tempPerCommandContext);

        void Request(ShadowContext shadow)
        {
            var result = shadow.ExecuteRpcRequest(rpcRequest);
            if (!result.IsSuccessful)
                Report($"Got rpc error in shadow mode for '{shadow.Name}': {result.Error} - {result.ErrorMessage}", shadow);
        }
    }

    /// <summary>Compares the mirrored profile with the player's profile. Called after the real request has run.</summary>
    public void PostExecuteRpcRequest(MorvicRpcRequest rpcRequest)
    {
        if (mirroringContext != null && !ValidateResult(mirroringContext, MorvicResult.SuccessfulResult)) return;
        if (tempPerCommandContext == null) return;
        ServerSimulatedProfileTo = tempPerCommandContext.Context.BaseProfileTO;
        tempPerCommandContext = null;
    }

    public void ExecuteRpcResponse(MorvicRpcRequest rpcRequest, MorvicRpcResponse rpcResponse) =>
        Follow(shadow => shadow.ExecuteRpcResponse(rpcRequest, rpcResponse));

    void Follow(Func<ShadowContext, MorvicResult> run)
    {
        if (mirroringContext != null && !ValidateResult(mirroringContext, run(mirroringContext))) return;
        if (settings.PerCommandShadowing && ServerSimulatedProfileTo != null)
        {
            var shadow = Create(PerCommandContext, ServerSimulatedProfileTo);
            if (!ValidateSuccessOnly(shadow, run(shadow)))
            {
                ServerSimulatedProfileTo = null;
                return;
            }
        }
        TestConfigs();
    }

    void StartLiveMirror()
    {
        if (settings.LiveMirrorShadowing) mirroringContext = Create(LiveMirroringContext, CopyProfile());
    }

    TesselItem CopyProfile() => (TesselItem)realContext!.BaseProfileTO.DeepCopy();

    ShadowContext Create(string name, TesselItem profile)
    {
        var context = createShadowContext(profile) ?? throw new InvalidOperationException(
            "Null shadow context. If you don't want this feature turn it off in Morvic client settings.");
        if (context.BaseProfileTO != profile) throw new InvalidOperationException("Shadow context's profile is not the copy we created.");
        if (context.Events is not MorvicEventDispatcher { Dispatcher: null })
            throw new InvalidOperationException("Shadow context's event handler must be null");
        if (context.DiContainer != null && context.DiContainer == realContext!.DiContainer)
            throw new InvalidOperationException("Shadow context's di is the same as the real context's di. It shouldn't be!");
        return new(context, name);
    }

    bool ValidateResult(ShadowContext shadow, MorvicResult result)
    {
        if (!ValidateSuccessOnly(shadow, result)) return false;
        return !settings.LiveMirroring_BinaryDiff || Test(realContext!.BaseProfileTO, shadow.Context.BaseProfileTO, shadow.Name, null);
    }

    bool ValidateSuccessOnly(ShadowContext shadow, MorvicResult result)
    {
        if (result.IsSuccessful) return true;
        Report($"Got audit error in shadow mode for '{shadow.Name}': {result.Error} - {result.ErrorMessage}", shadow);
        return false;
    }

    bool Test(TesselItem real, TesselItem shadow, string name, byte[]? shadowBytes) =>
        differ.TestBinaries(real, shadow, null, shadowBytes, (realPart, shadowPart) => Report(
            realPart.Length + shadowPart.Length == 0
                ? $"Shadow validation failed for '{name}' with binary diff but couldn't find difference in json comparison"
                : $"Shadow validation failed for '{name}' with binary diff:\nReal json part: {realPart}\nShadow j path: {shadowPart}",
            shadow));

    void Report(string message, ShadowContext shadow) => Report(message, shadow.Context.BaseProfileTO);

    void Report(string message, TesselItem shadow)
    {
        if (settings.CustomFailureHandler is { } handler) handler(message, new(shadow, true));
        else Logger.Error(MorvicErrorCodes.ShadowValidationFailed, message);
    }

    /// <summary>Reports an error if the rules have changed the configuration. It is large, so it is only compared now and then.</summary>
    void TestConfigs()
    {
        if (databases.Count == 0 || hadConfigDiffProblem) return;
        if (lastDatabaseCheck != 0
            && Stopwatch.GetElapsedTime(lastDatabaseCheck).TotalSeconds < settings.TestIfConfigsAreModified_CooldownSeconds) return;
        lastDatabaseCheck = Stopwatch.GetTimestamp();
        foreach (var (type, (copy, bytes)) in databases)
            if (configRoot.GetDb(type) is { } live && !Test(live, copy, type.FullName!, bytes)) hadConfigDiffProblem = true;
    }

    /// <summary>A context that gets copies of all commands and requests, since the rules may change the originals.</summary>
    sealed record ShadowContext(IMorvicContext Context, string Name)
    {
        public MorvicResult ExecuteStartSession(StartSessionRequest request) =>
            Context.CmdsExecuter.ExecuteStartSession(Context, Copy(request));

        public MorvicResult ExecuteAudit(MorvicCmdAudit audit) => Context.CmdsExecuter.Execute(Context, Copy(audit));

        public MorvicResult ExecuteRpcRequest(MorvicRpcRequest request) => Context.CmdsExecuter.ExecuteRpcRequest(Context, Copy(request));

        public MorvicResult ExecuteRpcResponse(MorvicRpcRequest request, MorvicRpcResponse response) =>
            Context.CmdsExecuter.ExecuteRpcResponse(Context, Copy(request), Copy(response));

        static T Copy<T>(T message) where T : TesselItem => (T)message.DeepCopy();
    }
}
