using Kestrine.Model.Rpc;
using Kestrine.Online.Analytics;
using Kestrine.Online.Rpc;

namespace Kestrine.Game.App;

/// <summary>One session's connection with the server. If the connection fails, a popup appears and a new session starts.</summary>
public sealed class CommsBootstrap : IMaintenanceListener
{
    const string LOG_CH = "comms";
    const int MaxHistory = 8;

    /// <summary>Null after the session has ended.</summary>
    IErrorHandling? errors;
    readonly Analytics<AnalyticContext>? analytics;
    bool optionalUpgradeToDisplay;

    public CommsBootstrap(RpcServicesConfig config, IErrorHandling errors, Analytics<AnalyticContext>? analytics = null)
    {
        this.analytics = analytics;
        this.errors = errors;
        Services = RpcServices.Create(AppConfig.AppVersion, config, this, Config.Root, LogLevel.Warn);
        Services.OnError += HandleOnError;
        Services.OnOffline += RestartForDisconnection;
    }

    /// <summary>Creates a connection with the settings in the game's configuration.</summary>
    public static CommsBootstrap Create(DiContainer app)
    {
        CommsBootstrap comms = new(
            Config.GameConfig.Config.RpcServicesConfig
                ?? throw new InvalidOperationException("The configuration doesn't say how to talk to a server"),
            app.Resolve<IErrorHandling>()!, app.Resolve<Analytics<AnalyticContext>>());
        // During a play, the client tries to reconnect without a time limit. That way the result isn't lost, even if the server was
        // unreachable for the whole song.
        if (app.Resolve<IPlayStatus>() is { } play) comms.Services.MustGoOn = () => play.IsUnderWay;
        return comms;
    }

    public RpcServices Services { get; }

    public void RegisterService(IRpcService service)
    {
        if (Services.GetService(service.GetType()) is null) Services.Register(service);
    }

    public int GetNumberOfRequestsInQueue() => Services.NumberOfRequestsInQueue;

    /// <summary>Sends all waiting commands, before a restart for example. The caller then has to wait until the queue is empty.</summary>
    public void FlushServicesAndComms()
    {
        analytics?.Flush();
        Services.GetService<WriteAccessGameService>()?.Flush();
    }

    public static string GetGenericDisconnectedMessage() => Lang.Tran("dialog-disconnected");

    /// <summary>Returns true if the server has announced a newer version, but only once for each announcement.</summary>
    public bool GetOptionalUpgradeToDisplayAndClear()
    {
        var display = optionalUpgradeToDisplay;
        optionalUpgradeToDisplay = false;
        return display;
    }

    /// <summary>Whether requests are still to be sent or answered.</summary>
    public bool IsBusy => Services && GetNumberOfRequestsInQueue() > 0;

    /// <summary>Called when the session is over. Sends the waiting requests, and ignores errors from now on.</summary>
    public void Leave()
    {
        errors = null;
        // When the game ends, the services may have been destroyed already.
        if (!Services) return;
        Services.MustGoOn = null;
        FlushServicesAndComms();
    }

    public void Close()
    {
        errors = null;
        if (!Services) return;
        Services.Disconnect(Services.Config.TimeGivenToPause);
        Services.Object.Destroy();
    }

    void HandleOnError(CommsException exception)
    {
        LogCommsHistory();
        errors?.Throw(new LumoraErrorIncident(exception.ErrorCode, DebugMessage: exception.Message));
    }

    void RestartForDisconnection() => errors?.Throw(new LumoraErrorIncident(
        ErrorCodes.CommsDisconnected, GetGenericDisconnectedMessage(),
        LocalizedButtonText: Lang.Tran("dialog-disconnected-button-text")));

    bool IMaintenanceListener.IgnoreMaintenance => false;
    void IMaintenanceListener.OnSystemInMaintenance() => errors?.Throw(new LumoraErrorIncident(ErrorCodes.Maintenance));
    void IMaintenanceListener.OnSystemOutOfMaintenance() { }
    void IMaintenanceListener.OnForceUpgrade(VersionInfoTO? info) => errors?.Throw(new LumoraErrorIncident(ErrorCodes.UpgradeRequired));

    void IMaintenanceListener.OnOptionalUpgrade(VersionInfoTO? info)
    {
        Logger.InfoCh(LOG_CH, "OnOptionalUpgrade.");
        if (info is not null)
            Logger.InfoCh(LOG_CH, "Latest version:", info.latestVersion, ", android upgrade:", info.androidUpgradeUrl,
                ", ios upgrade:", info.appleUpgradeUrl);
        optionalUpgradeToDisplay = true;
    }

    void LogCommsHistory()
    {
        var commands = Services.Log.Commands;
        Logger.InfoCh(LOG_CH, $"Rpc commands history count: {commands.Count} (will print max {MaxHistory}) >>>>");
        foreach (var log in commands.TakeLast(MaxHistory))
            if (log.requestBody is { } request)
                Logger.InfoCh(LOG_CH, $"Cmd {log.rpcType}  @ {log.timestamp:HH:mm:ss.fff}: {NetworkLog.Format(request)}");
        Logger.InfoCh(LOG_CH, "Rpc commands history end <<<<");
    }
}
