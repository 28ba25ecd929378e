namespace Kestrine.Game.Commands;

/// <summary>
/// Holds the player's profile, and the context in which the rules change it. Each command runs at once. Then the profile is saved, the
/// command is sent to the server, or both. Nothing is rolled back: after a command that failed halfway, nothing is saved any more, and the
/// session has to start again from the last save.
/// </summary>
public class MorvicClient<TContext, TProfileTO> : IMorvicClient where TContext : MorvicContext where TProfileTO : TesselItem
{
    readonly IMorvicServerHook<TProfileTO> rpcExecuter;
    readonly IMorvicClock clock;
    readonly MorvicShadower? shadower;
    TContext? context;
    Action? sessionStartedCallback;
    bool started;
    bool profileIsTorn;
    bool isClosed;
    object? executingObj;
    /// <summary>Whether a request waits for its answer. Commands whose result isn't needed at once are queued until then.</summary>
    bool isAsking;
    readonly Queue<Action> waiting = new();
    /// <summary>The profile after the last successful command. Only set if the profile isn't saved on this device.</summary>
    byte[] lastGood = [];

    public MorvicClient(MorvicClientSettings settings, IMorvicServerHook<TProfileTO> rpcExecuter)
    {
        Settings = settings ?? throw new ArgumentNullException(nameof(settings));
        this.rpcExecuter = rpcExecuter ?? throw new ArgumentNullException(nameof(rpcExecuter));
        clock = settings.GameSetup.GetClock();
        if (settings.Shadowing is { Enabled: true }) shadower = new(settings, profile => CreateContextForShadowing((TProfileTO)profile));
    }

    public MorvicClientSettings Settings { get; }
    public DiContainer? DiContainer { get; private set; }
    public IMorvicContext? Context => context;
    public bool WaitingForResult => executingObj != null;
    public bool WaitingForRpcResult => executingObj is MorvicRpcRequest;
    public DateTime StartedTime { get; private set; }

    /// <summary>The profile that a server would have by now. Empty unless PerCommandShadowing is on.</summary>
    public Optional<TProfileTO> Shadowing_ServerSimulatedProfileTo =>
        shadower?.ServerSimulatedProfileTo is TProfileTO profile ? new(profile, true) : default;

    bool SavesLocally => Settings.Mode != StorageMode.Server;
    MorvicEventDispatcher Events => context!.Events;

    public void StartSession(StartSessionRequest loginRequest, Action? callback)
    {
        if (started) throw new InvalidOperationException("Session already started");
        ArgumentNullException.ThrowIfNull(loginRequest);
        started = true;
        sessionStartedCallback = callback;
        if (SavesLocally)
        {
            Settings.CustomLocalSave.Load(saved => OnProfileLoadedLocally(saved as TProfileTO, loginRequest));
            return;
        }
        Fill(loginRequest);
        rpcExecuter.ExecuteStartSessionCommand(loginRequest, OnProfileLoadedOnline);
    }

    /// <summary>Called when the session is over, or when it couldn't begin in time. Answers that arrive later are ignored.</summary>
    public void Close() => isClosed = true;

    void OnProfileLoadedLocally(TProfileTO? saved, StartSessionRequest loginRequest)
    {
        if (isClosed) return;

        // Without a save, an empty profile makes a new account.
        var profile = saved ?? ProtoItem.FromBytes<TProfileTO>([], Settings.TesselRoot);
        var result = BeginLocally(profile, loginRequest);
        if (result.IsSuccessful)
        {
            SaveLocal();
            OnSessionStarted();
            return;
        }

        context = null;
        Logger.Warn($"No session begins with this save: {result.Error} {result.ErrorMessage}");
        if (Settings.CustomLocalSave.LoadPrevious(before => OnProfileLoadedLocally(before as TProfileTO, loginRequest))) return;
        profileIsTorn = true;
        rpcExecuter.OnLocalExecutionFailure(result);
    }

    MorvicResult BeginLocally(TProfileTO profile, StartSessionRequest loginRequest)
    {
        try
        {
            // The request gets its time stamp only now, since the clock has to continue from the last save.
            (clock as MorvicClientTime)?.ContinueFrom(
                Settings.GameSetup.GetPlayerDataFromProfile(profile),
                DateTime.UnixEpoch.AddMilliseconds(Settings.GameSetup.Config.MinTimestampMs));
            Fill(loginRequest);
            StartContext(profile);
            return context!.CmdsExecuter.ExecuteStartSession(context, loginRequest);
        }
        // Rules may throw an exception, since a save can contain data that no rule expects.
        catch (Exception e) { return MorvicResult.CreateFail(MorvicErrorCodes.NoResult, e.ToString(), e); }
    }

    void OnProfileLoadedOnline(TProfileTO? profile)
    {
        if (isClosed) return;
        StartContext(profile ?? throw new InvalidOperationException("Server responded with null profile."));
        SaveLocal();
        OnSessionStarted();
    }

    void Fill(StartSessionRequest request)
    {
        StartedTime = Now();
        request.timestamp = StartedTime;
        var data = request.morvicData ??= new(request.Root);
        if (string.IsNullOrEmpty(data.sessionGuid)) data.sessionGuid = Guid.NewGuid().ToString();
        data.version = Settings.GameSetup.CurrentVersion;
        // The rules' times aren't marked as UTC, and would be taken for local times.
        data.offsetFromUTC = TimeZoneInfo.Local.GetUtcOffset(DateTime.SpecifyKind(StartedTime, DateTimeKind.Utc));
        data.platform = MorvicDeviceFilterInfoProvider.GetPlatformIntFromEnum(DeviceProfile.Platform);
    }

    void StartContext(TProfileTO profile)
    {
        if (context != null) throw new InvalidOperationException("Context already exists with profileTo, why are we calling Load again?");
        var config = Settings.GameSetup.Config;
        config.ProcessHeadersAsClient = true;
        config.ProcessHeadersAsServer = Settings.Mode == StorageMode.Local;
        var created = CreateGameSpecificContext(profile, Settings.EventDispatcher);
        created.Time.ExecutionTimestamp = StartedTime;
        DiContainer = MorvicBindoryBridge.AddDiToContext(created, Settings.ExternalDiBindingsRegistra).Container;
        DiContainer.Name = "MorvicMainContext";
        DiContainer.Initialize();
        context = created;
    }

    protected virtual TContext CreateGameSpecificContext(
        TProfileTO profileItem, IMorvicEventDispatcher? events, MorvicConfig? config = null) =>
        new MorvicContext(Settings.GameSetup, profileItem, events, config) as TContext ?? throw new NotImplementedException(
            "CreateGameSpecificContext needs implementing as you are using a custom context type " + typeof(TContext).FullName);

    /// <summary>
    /// Creates a context that also checks what a server would check. With its own configuration, it can't affect the real context.
    /// </summary>
    protected virtual TContext CreateContextForShadowing(TProfileTO profileItem)
    {
        var config = Settings.GameSetup.Config with { ProcessHeadersAsClient = true, ProcessHeadersAsServer = true };
        var created = CreateGameSpecificContext(profileItem, null, config);
        created.Time.ExecutionTimestamp = context!.Time.ExecutionTimestamp;
        var container = MorvicBindoryBridge.AddDiToContext(
            created, Settings.Shadowing!.ExternalDiBindingsRegistra ?? Settings.ExternalDiBindingsRegistra).Container;
        container.Name = "MorvicShadowContext";
        container.Initialize();
        return created;
    }

    protected virtual void OnSessionStarted()
    {
        shadower?.StartWithRealContext(context!);
        var callback = sessionStartedCallback;
        sessionStartedCallback = null;
        callback?.Invoke();
    }

    /// <summary>Called after a command, or the answer to a request, was executed successfully.</summary>
    protected virtual void OnExecuted(object call) { }

    /// <summary>Advances the rules' time between commands, as long as the parent object exists.</summary>
    public void StartUpdatingExecutionTime(SceneObject? parent)
    {
        if (!parent || context == null) return;
        context.Time.ExecutionTimestamp = Now();
        var updater = parent.Get<MorvicClientTimeVantorUpdater>();
        (updater ? updater : parent.Add<MorvicClientTimeVantorUpdater>()).ClientTime = context.Time;
    }

    public void Execute(MorvicCmdAudit cmdAudit)
    {
        if (isAsking)
        {
            waiting.Enqueue(() => Execute(cmdAudit));
            return;
        }
        var result = ExecuteInternal(cmdAudit, null, null, out _);
        if (!result.IsSuccessful) rpcExecuter.OnLocalExecutionFailure(result);
    }

    public Optional<T> ExecuteAndCaptureEvent<T>(MorvicCmdAudit cmdAudit)
    {
        Optional<T> captured = default;
        ExecuteAndCaptureEvents<T>(cmdAudit, raised => captured = new(raised, true));
        return captured;
    }

    public MorvicResult ExecuteAndCaptureEvents<T>(MorvicCmdAudit cmdAudit, Action<T> callback)
    {
        List<T> captured = [];
        var result = ExecuteInternal(cmdAudit, typeof(T), raised => captured.Add((T)raised), out var hasChanged);
        if (!result.IsSuccessful)
        {
            if (hasChanged) rpcExecuter.OnLocalExecutionFailure(result);
            Logger.WarnCh("Morvic", $"{cmdAudit.GetType().Name} was refused: {result.Error} {result.ErrorMessage}");
            return result;
        }
        captured.ForEach(callback);
        return result;
    }

    /// <summary>Executes a command without sending it to the server.</summary>
    /// <param name="capturedEventsCallback">Called with every event that the rules raise.</param>
    public MorvicResult ExecuteLocally(MorvicCmdAudit cmdAudit, Action<object>? capturedEventsCallback = null)
    {
        var result = ExecuteInternal(
            cmdAudit, capturedEventsCallback == null ? null : typeof(object), capturedEventsCallback, out _, localSaveOnly: true);
        if (!result.IsSuccessful) rpcExecuter.OnLocalExecutionFailure(result);
        return result;
    }

    MorvicResult ExecuteInternal(
        MorvicCmdAudit cmdAudit, Type? captureType, Action<object>? captureCallback, out bool hasChanged, bool localSaveOnly = false)
    {
        hasChanged = false;
        Begin(cmdAudit);
        cmdAudit.timestamp = Now();

        MorvicResult result = default;
        var hasEnded = false;
        try
        {
            if (captureType != null) Events.SetCapturing(captureType, captureCallback);
            result = context!.CmdsExecuter.Execute(context, cmdAudit);
            hasEnded = true;
        }
        finally
        {
            Events.ClearCapturing();
            executingObj = null;
            if (!hasEnded || !result.IsSuccessful) hasChanged = NoteWhetherTorn();
        }

        if (!result.IsSuccessful) return result;
        OnExecuted(cmdAudit);
        SaveLocal();
        if (Settings.Mode != StorageMode.Local && !localSaveOnly) rpcExecuter.ExecuteAuditCommand(new(cmdAudit.Root) { audit = cmdAudit });
        shadower?.ExecuteAudit(cmdAudit);
        return result;
    }

    public void Request(MorvicRpcRequest rpcRequest, Action<MorvicResponseResult>? callback) => Request(rpcRequest, callback, null, null);

    public void RequestAndCaptureEvents<T>(MorvicRpcRequest rpcRequest, Action<T> eventsCallback, Action<MorvicResponseResult>? callback) =>
        Request(rpcRequest, callback, typeof(T), raised => eventsCallback((T)raised));

    void Request(MorvicRpcRequest rpcRequest, Action<MorvicResponseResult>? callback, Type? captureType, Action<object>? captureCallback)
    {
        if (isAsking)
        {
            waiting.Enqueue(() => Request(rpcRequest, callback, captureType, captureCallback));
            return;
        }
        Begin(rpcRequest);
        rpcRequest.timestamp = Now();
        shadower?.ExecuteRpcRequest(rpcRequest);
        var result = RunCapturing(() => context!.CmdsExecuter.ExecuteRpcRequest(context, rpcRequest), captureType, captureCallback);
        if (!result.IsSuccessful)
        {
            Fail(MorvicResponseResult.CreateFail(result.Error, result.ErrorMessage));
            return;
        }
        shadower?.PostExecuteRpcRequest(rpcRequest);
        var hasAsked = false;
        isAsking = true;
        try
        {
            if (Settings.Mode == StorageMode.Local) context!.CmdsExecuter.GenerateResponse(context, rpcRequest, OnAnswer);
            else rpcExecuter.ExecuteRpcCommand(new(rpcRequest.Root) { request = rpcRequest }, answer => OnAnswer(
                answer?.result is { } received ? MorvicResponseResult.CreateFromTO(received) : Lost()));
            hasAsked = true;
        }
        finally
        {
            if (!hasAsked && executingObj == rpcRequest)
            {
                executingObj = null;
                isAsking = false;
            }
        }

        void OnAnswer(MorvicResponseResult answer)
        {
            // A second answer to the same request is ignored.
            if (isClosed || executingObj != rpcRequest) return;
            isAsking = false;

            if (!answer.IsSuccessful)
            {
                // The request itself may have changed the profile already.
                NoteWhetherTorn();
                Fail(answer.Error != 0 ? answer : Lost(), byServer: Settings.Mode != StorageMode.Local);
                return;
            }

            executingObj = null;
            var response = RunCapturing(
                () => context!.CmdsExecuter.ExecuteRpcResponse(context, rpcRequest, answer.Response!), captureType, captureCallback);
            if (!response.IsSuccessful)
            {
                Fail(MorvicResponseResult.CreateFail(response.Error, response.ErrorMessage));
                return;
            }

            OnExecuted(rpcRequest);
            SaveLocal();
            shadower?.ExecuteRpcResponse(rpcRequest, answer.Response!);
            try { callback?.Invoke(answer); }
            finally { GoOn(); }
        }

        // Runs the queued calls, until one of them sends a request itself. An exception doesn't stop the remaining calls. It is logged as
        // an error, which ends the session.
        void GoOn()
        {
            while (!isAsking && waiting.TryDequeue(out var next))
                try { next(); }
                catch (Exception e) { EngineLog.Exception(e); }
        }

        void Fail(MorvicResponseResult answer, bool byServer = false)
        {
            executingObj = null;
            // The session is over, so the queued calls are dropped.
            waiting.Clear();
            try { callback?.Invoke(answer); }
            finally { Report(answer, byServer); }
        }

        void Report(MorvicResponseResult answer, bool byServer)
        {
            if (byServer) throw new InvalidOperationException($"OnRpcResult had error: {answer.Error} - {answer.ErrorMessage}");
            rpcExecuter.OnLocalExecutionFailure(MorvicResult.CreateFail(answer.Error, answer.ErrorMessage));
        }

        static MorvicResponseResult Lost() => MorvicResponseResult.CreateFail(MorvicErrorCodes.NoResult, "The answer was lost");
    }

    MorvicResult RunCapturing(Func<MorvicResult> run, Type? captureType, Action<object>? captureCallback)
    {
        MorvicResult result = default;
        var hasEnded = false;
        try
        {
            if (captureType != null) Events.SetCapturing(captureType, captureCallback);
            result = run();
            hasEnded = true;
            return result;
        }
        finally
        {
            Events.ClearCapturing();
            if (!hasEnded) executingObj = null;
            if (!hasEnded || !result.IsSuccessful) NoteWhetherTorn();
        }
    }

    /// <summary>Saves the profile after a change that wasn't made by a command.</summary>
    public void ForceSave()
    {
        SaveLocal();
        shadower?.OnForceSaved();
    }

    void Begin(object newCall)
    {
        if (context == null)
            throw new InvalidOperationException("Context has not been created yet. Are you sure you have loaded the profile?");
        if (executingObj is { } running)
            throw new InvalidOperationException(
                $"Recursive execution detected. We were executing {running.GetType().FullName} but before the method " +
                $"has exited we are asked to execute {newCall.GetType().FullName}");
        executingObj = newCall;
    }

    /// <summary>
    /// Returns whether the call that has just failed has changed the profile. If so, nothing more is saved, so that the last good save is
    /// kept.
    /// </summary>
    bool NoteWhetherTorn()
    {
        var hasChanged = SavesLocally ? !Settings.CustomLocalSave.HasSaved(context!.BaseProfileTO)
            : !context!.BaseProfileTO.ToBytes().AsSpan().SequenceEqual(lastGood);
        profileIsTorn |= hasChanged;
        return hasChanged;
    }

    void SaveLocal()
    {
        if (!SavesLocally) lastGood = context!.BaseProfileTO.ToBytes();
        if (!SavesLocally || profileIsTorn) return;
        if (clock is MorvicClientTime time)
        {
            var player = Settings.GameSetup.GetPlayerDataFromProfile(context!.BaseProfileTO);
            player.deviceTime = time.DeviceTime;
            // The device's time is copied to the mirrored profile, too, since no command sets it there.
            if (shadower?.MirroredProfile is { } mirror) Settings.GameSetup.GetPlayerDataFromProfile(mirror).deviceTime = player.deviceTime;
        }
        Settings.CustomLocalSave.Save(context!.BaseProfileTO);
    }

    DateTime Now() => MorvicTime.GetTesselSafeTime(clock.Now());
}

public sealed class MorvicGameClient(MorvicClientSettings settings, IMorvicServerHook<MyProfileTO> rpcExecuter)
    : MorvicClient<MorvicContext, MyProfileTO>(settings, rpcExecuter)
{
    /// <summary>The balances that were logged last, by the currency's id.</summary>
    readonly Dictionary<uint, int> balances = [];

    /// <summary>Sends commands to the server, and raises its Executed signal after each.</summary>
    public MorvicToRpcExecuter? RpcExecuter { get; } = rpcExecuter as MorvicToRpcExecuter;

    protected override void OnSessionStarted()
    {
        Log("A session begins:", isStart: true);
        base.OnSessionStarted();
    }

    protected override void OnExecuted(object call) => Log(call.GetType().Name);

    /// <summary>
    /// Logs the balances that a command has changed, since players ask where their coins have gone. The rules don't log them: they also run
    /// on servers, for many players at the same time.
    /// </summary>
    void Log(string cause, bool isStart = false)
    {
        var line = Logger.Start.Write(cause);
        foreach (var balance in ((MyProfileTO)Context!.BaseProfileTO).currencies)
        {
            if (balance.currency is not { } currency) continue;
            var before = balances.GetValueOrDefault(currency.id);
            if (before == balance.amount) continue;
            balances[currency.id] = balance.amount;
            line.Write(' ').Write(currency.idLabel).Write(' ');
            if (!isStart) line.WriteRaw(before).Write(" -> ");
            line.WriteRaw(balance.amount);
        }
        Logger.Log(line, "Morvic");
    }
}
