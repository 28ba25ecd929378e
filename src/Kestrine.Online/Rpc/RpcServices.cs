using System.Collections;
using System.Text;
using Kestrine.Online.Gateway;
using Quillon.Base.Logging.Remote;

namespace Kestrine.Online.Rpc;

/// <summary>
/// The connection to the game's server. It connects and signs in, sends the requests of its services, and reports when the game is online
/// or offline, and when an error has occurred. It belongs to a scene object of its own, which outlives scenes. For the main thread only.
/// </summary>
public sealed class RpcServices : VantorCoroutineRunner
{
    const string LOG_CH = "comms";
    const int BadLogin = 70104, OnlineElsewhere = 70105;
    /// <summary>Seconds between two calls of <see cref="MustGoOn"/>.</summary>
    const double LookInterval = 1;
    /// <summary>The minimum time between two attempts to renew the ticket.</summary>
    static readonly TimeSpan RenewalPause = TimeSpan.FromSeconds(30);

    readonly List<IRpcService> services = [];
    readonly Dictionary<string, IRpcClient> clients = [];
    INetwork? network;
    IDuplicateConnectionListener? connectionListener;
    Routine? reconnectRoutine;
    DateTime lastRenewal;
    double nextLook;
    bool isOnline, sentConnectResult;

    public RpcServicesConfig Config { get; private set; } = null!;
    public string AppVersion { get; private set; } = "";
    public HeaderHandler HeaderHandler { get; private set; } = null!;
    public NetworkLog Log { get; private set; } = null!;
    /// <summary>The root that received records belong to.</summary>
    public TesselRoot? Root { get; private set; }
    public RpcNetworkListener NetworkListener { get; } = new();
    public IAuthentication? Authentication { get; set; }
    /// <summary>The login of the last connection.</summary>
    public Login? Login { get; private set; }
    public bool IsConnecting { get; private set; }
    /// <summary>Whether an answer has set the clock to the server's time.</summary>
    internal bool KnowsServerTime { get; set; }
    /// <summary>Whether there is no server. Commands then create their own answers.</summary>
    public bool IsMocked { get; private set; }
    public EndPointConfig? EndPoint => network?.EndPoint;
    public int NumberOfRequestsInQueue => network?.NumberOfRequestsInQueue ?? 0;

    public event Action? OnOnline;
    public event Action? OnOffline;
    /// <summary>Raised on a fatal error, after which all calls are cancelled.</summary>
    public event Action<CommsException>? OnError;
    /// <summary>Called after a lost connection. The result tells whether the internet can be reached at all.</summary>
    public Action<ProbeResult>? OnConnectionFailedProbeResult { get; set; }

    /// <summary>
    /// Whether the player is doing something that a lost connection mustn't end. Until that is over, the client keeps trying to reconnect,
    /// and requests wait.
    /// </summary>
    public Func<bool>? MustGoOn { get; set; }

    public IAuthenticator Authenticator { set => Authentication = new Authentication(value, Config.RefreshTicketTime); }

    /// <summary>Whether the game is online. The first state after a connect always raises an event, even if it hasn't changed.</summary>
    public bool IsOnline
    {
        get => isOnline;
        private set
        {
            if (isOnline == value && sentConnectResult) return;
            isOnline = value;
            sentConnectResult = true;
            (value ? OnOnline : OnOffline)?.Invoke();
        }
    }

    public static RpcServices Create(
        string appVersion, RpcServicesConfig config, IMaintenanceListener maintenanceListener, TesselRoot? root, LogLevel level,
        IDuplicateConnectionListener? connectionListener = null)
    {
        ArgumentNullException.ThrowIfNull(config);
        return new SceneObject(nameof(RpcServices)) { Persistent = true }.Add<RpcServices>(services =>
        {
            services.AppVersion = appVersion;
            services.Config = config;
            services.Root = root;
            services.HeaderHandler = new(services, maintenanceListener);
            services.Log = new(level);
            services.connectionListener = connectionListener;
            services.NetworkListener.OnNetworkDisconnected += services.OnNetworkDisconnected;
            services.NetworkListener.OnNetworkFailed += services.OnNetworkFailed;
        });
    }

    public void Register(IRpcService service)
    {
        ArgumentNullException.ThrowIfNull(service);
        if (GetService(service.GetType()) is not null)
            throw new InvalidOperationException("Service already registered. " + service.GetType().FullName);
        services.Add(service);
        service.Parent = this;
    }

    /// <summary>Returns a client that sends single requests to a service.</summary>
    /// <param name="around">Wraps the client in another one, which sees every request before it is logged.</param>
    public IRpcClient Register(string serviceName, Func<IRpcClient, IRpcClient>? around = null)
    {
        ArgumentException.ThrowIfNullOrEmpty(serviceName);
        IRpcClient client = new RpcClient(serviceName, this);
        client = around?.Invoke(client) ?? client;
        if (!clients.TryAdd(serviceName, client)) throw new ArgumentException("Client already registered. " + serviceName);
        return client;
    }

    /// <summary>Returns the service of exactly that type.</summary>
    public IRpcService? GetService(Type type) => services.Find(service => service.GetType() == type);
    public T? GetService<T>() where T : class, IRpcService => GetService(typeof(T)) as T;

    // Connecting

    public IEnumerator Connect(Login login) => TaskUtils.Run(() => ConnectAsync(login, default));

    /// <summary>
    /// Connects and signs in. Ends when the game is online or offline; communication errors are raised as <see cref="OnError"/>.
    /// </summary>
    public async Task ConnectAsync(Login login, CancellationToken cancellationToken)
    {
        Login = login;
        sentConnectResult = false;

        try
        {
            if (login.EndPoint is not { } endPoint)
                throw new CommsException(
                    BadLogin, "Login specified no end point for connection. Should be either mock or an actual endpoint");
            if (Authentication is not { } authentication) throw new CommsException(BadLogin, "Authentication is not set on rpc services");

            IsConnecting = true;
            Connect(endPoint);
            switch ((await authentication.AuthenticateAsync(login.AuthConfig, cancellationToken)).code)
            {
                case AuthResult.Code.Ok when IsMocked || network?.ConnectionInfo.State == NetworkState.Connected:
                    IsOnline = true;
                    break;
                case AuthResult.Code.Ok:
                    throw new AuthenticationException("Authenticated but network isn't connected. Unexpected.");
                case AuthResult.Code.Offline:
                    // The client is also stopped if it is waiting for its next attempt, otherwise the next connect would fail.
                    if (network is { Active: true })
                    {
                        network.Disconnect();
                        Reconnect();
                    }
                    IsOnline = false;
                    break;
                default:
                    throw new AuthenticationException();
            }
        }
        catch (Exception e) when ((e as CommsException ?? e.InnerException as CommsException) is { } error)
        {
            ReportError(error);
        }
        finally
        {
            IsConnecting = false;
        }
    }

    void Connect(EndPointConfig endPoint)
    {
        IsMocked = endPoint.IsMock;
        Logger.InfoCh(LOG_CH, IsMocked ? "Mocked" : $"Connect {endPoint}");
        if (IsMocked) return;
        if (network is null)
        {
            network = new QLNetwork(Config.NetConfig ?? new()) { NetworkListener = NetworkListener };
            network.OnPushMessageReceived += OnPushMessage;
        }
        network.Connect(endPoint);
    }

    void Reconnect()
    {
        if (!Config.AutoReconnect) return;
        StopCoroutine(reconnectRoutine);
        reconnectRoutine = StartCoroutine(ReconnectInTime());
    }

    IEnumerator ReconnectInTime()
    {
        yield return null;
        yield return new WaitSeconds((float)Config.AutoReconnectWaitTime.TotalSeconds);
        yield return Connect(Login!);
    }

    public void Pause() => Pause(Config.TimeGivenToPause);

    public void Pause(TimeSpan timeToFlush)
    {
        Logger.InfoCh(LOG_CH, "Pause");
        if (network is null) return;
        services.ForEach(static service => service.OnPause());
        if (Config.NetConfig is not { skipFlushOnPause: true }) network.FlushCallsBlocking(timeToFlush);
        network.Pause();
    }

    public void Resume()
    {
        Logger.InfoCh(LOG_CH, "Resume");
        if (network is null) return;
        network.Resume();
        services.ForEach(static service => service.OnResume());
    }

    public void Disconnect() => Disconnect(TimeSpan.Zero);

    public void Disconnect(TimeSpan timeToFlush)
    {
        try
        {
            if (network is not null)
            {
                services.ForEach(static service => service.OnPause());
                network.FlushCallsBlocking(timeToFlush);
                network.Disconnect();
                // The hash code tells two sessions apart: the last one may stop while the new one is running.
                Logger.InfoCh(LOG_CH, GetHashCode(), "Network stopped");
            }
        }
        catch (Exception e) { Logger.WarnCh(LOG_CH, GetHashCode(), "Network not cleanly stopped", e); }
        IsOnline = false;
    }

    /// <summary>Blocks until everything has been sent and answered, or the time is up.</summary>
    public bool FlushCallsBlocking(TimeSpan timeGiven) => network?.FlushCallsBlocking(timeGiven) ?? false;

    // Called by the gateway client

    void OnNetworkDisconnected()
    {
        IsOnline = false;
        Authentication?.SignOut();
    }

    void OnNetworkFailed(NetworkErrorType error)
    {
        if (error is NetworkErrorType.DISCONNECT or NetworkErrorType.TIMEOUT) _ = Probe();
        else
        {
            LogDiagnostics();
            OnError?.Invoke(new NetworkException(error));
        }
        Reconnect();
    }

    async Task Probe()
    {
        if (Config.connectionProbeUrl.Length == 0) return;
        var result = await ConnectivityProbe.Run(Config.connectionProbeUrl, Config.connectionProbeTimeout);
        if (!this) return;
        if (result.Status == ProbeStatus.Online)
        {
            LogDiagnostics();
            Logger.WarnWithCode(LOG_CH, OnlineElsewhere, "Comms disconnected but internet is available. RTT:", result.RTT);
        }
        OnConnectionFailedProbeResult?.Invoke(result);
    }

    void OnPushMessage(NetworkResponse response)
    {
        // A message from the gateway itself, for example that another device took this one's place.
        if (response.header is { status: not GatewayStatus.GW_OK, service: "" }) HeaderHandler.ReceiveServerClientHeader(response.header);
        else if (services.Find(service => service.ServiceName == response.header.service) is { } service) service.OnPushMessage(response);
        else Logger.WarnCh(LOG_CH, "Push Message received but no service to handle", response.header.service);
    }

    internal void OnDuplicateConnection()
    {
        connectionListener?.OnDuplicateConnection();
        Disconnect();
    }

    /// <summary>Reports a fatal error, cancels all calls and disconnects.</summary>
    internal void ReportError(CommsException error)
    {
        LogDiagnostics();
        LogstashLogger.Instance?.SendWithStandardFields(
            $"Unexpected error {error.Message}", new() { ["TokenId"] = error.TokenId }, error.ErrorCode);
        if (OnError is { } onError) onError(error);
        else Logger.ErrorCh(LOG_CH, error.ErrorCode, "Unexpected Error", error);
        services.ForEach(static service => service.CancelCalls());
        network?.Disconnect();
    }

    // Traffic

    /// <summary>Sends a message. Null if the client has never connected.</summary>
    public INetworkCall? Send(
        ClientServerMessageHeader header, byte[] bytes, INetworkResponseListener listener, DateTime? expiryTime = null) =>
        network?.Send(header, bytes, listener, expiryTime);

    public void ReceivedUnhandledServiceError(RpcError error) => ReportError(new ServiceException(error, error.tokenId));

    /// <summary>Renews the ticket in the background if that is due. Requests never wait for it.</summary>
    internal void RenewTicketInTime()
    {
        if (!IsOnline || Authentication is not { } authentication || DateTime.UtcNow - lastRenewal < RenewalPause) return;
        lastRenewal = DateTime.UtcNow;
        _ = authentication.RefreshingAuthAsync(default);
    }

    public void CollateLog(StringBuilder text)
    {
        if (network is null) text.Append("No Network Connection\n");
        else
        {
            text.Append($"Host:\t{network.ConnectionInfo.Host}\nState:\t{network.ConnectionInfo.State}\n");
            network.Stats.CollateTo(text);
        }
        Log.CollateTo(text);
    }

    public void LogDiagnostics()
    {
        var text = new StringBuilder();
        CollateLog(text);
        Logger.InfoCh(LOG_CH, text.ToString());
    }

    // Called by the engine

    protected override void OnUpdate()
    {
        if (network is null) return;
        foreach (var service in services) service.Update();
        if (Time.Unscaled < nextLook) return;
        nextLook = Time.Unscaled + LookInterval;
        if (MustGoOn?.Invoke() == true) network?.GoOnTrying();
    }

    protected override void OnPaused(bool paused)
    {
        if (!Config.AutoPauseResume) return;
        if (paused) Pause();
        else Resume();
    }

    protected override void OnDestroyed()
    {
        network?.Dispose();
        network = null;
    }
}
