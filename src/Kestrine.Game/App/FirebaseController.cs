namespace Kestrine.Game.App;

/// <summary>Initialises the push platform once, and calls back when it is ready.</summary>
public sealed class FirebaseController([Inject(Optional = true)] IPushPlatform? platform, FeatureFlags featureFlags)
{
    enum DependencyCheckState { NotYetRun, CheckingDependencies, CheckComplete, Error }

    const string Channel = "Firebase";

    readonly List<Action> onReadyCallbacks = [];
    DependencyCheckState dependencyCheckState;

    /// <summary>The push platform. Null unless it is ready.</summary>
    public IPushPlatform? ReadyPlatform => dependencyCheckState == DependencyCheckState.CheckComplete ? platform : null;
    public bool AnalyticsFeatureEnabled => featureFlags.FirebaseAnalyticsEnabled;

    public void EnsureInitialised()
    {
        if (platform == null || dependencyCheckState != DependencyCheckState.NotYetRun) return;
        dependencyCheckState = DependencyCheckState.CheckingDependencies;
        _ = CheckDependencies(platform);
    }

    async Task CheckDependencies(IPushPlatform here)
    {
        Logger.LogCh(Channel, "Checking Firebase Dependencies");

        object failure;
        try
        {
            var status = await here.CheckAndFixDependenciesAsync();
            if (status == 0)
            {
                Logger.LogCh(Channel, "Check Firebase Dependencies Complete");
                dependencyCheckState = DependencyCheckState.CheckComplete;
                RunReadyCallbacks();
                return;
            }
            failure = status;
        }
        catch (Exception e) { failure = e; }

        Logger.ErrorCh(Channel, 0, "Could not resolve all Firebase dependencies:", failure);
        dependencyCheckState = DependencyCheckState.Error;
    }

    /// <summary>Runs the waiting callbacks, including those that are added meanwhile.</summary>
    void RunReadyCallbacks()
    {
        while (onReadyCallbacks is [var next, ..])
        {
            onReadyCallbacks.RemoveAt(0);
            next();
        }
    }

    /// <summary>Adds a callback for when the push platform is ready. If it is already ready, the callback runs at once.</summary>
    public void AddIsReadyCallback(Action callback)
    {
        if (ReadyPlatform != null) callback();
        else if (!onReadyCallbacks.Contains(callback)) onReadyCallbacks.Add(callback);
    }

    public void RemoveIsReadyCallback(Action callback) => onReadyCallbacks.Remove(callback);

    public string Status() =>
        $"FirebaseAnalytics\n dependencyCheckState:{dependencyCheckState}\n appInstance:{(platform == null ? "NULL" : "NOT NULL")}";
}
