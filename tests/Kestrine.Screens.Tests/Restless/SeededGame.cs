using System.Collections;
using System.Reflection;
using Kestrine.Game.Commands;
using Kestrine.Game.UI.Loading;
using Kestrine.Screens.Shell;
using Quillon.Base.Logging;
using Vantor.Platforms;

namespace Kestrine.Screens.Tests.Restless;

/// <summary>
/// The whole shipped game without a window, used by a simulated player. What happens depends only on the player's actions, not on the date
/// or on this machine's speed.
/// </summary>
sealed partial class SeededGame : IDisposable, ILogHandler
{
    static readonly IDictionary assets =
        (IDictionary)typeof(Assets).GetField("Known", BindingFlags.Static | BindingFlags.NonPublic)!.GetValue(null)!;

    readonly HeadlessPlatform platform = new(1080, 1920);
    readonly HashSet<Asset> pictures = [];
    SessionContext? session;

    /// <param name="seed">Seeds the game's random choices.</param>
    /// <param name="save">The player's save. Null for a new player.</param>
    public SeededGame(int seed, DateTime now, byte[]? save = null)
    {
        HangTimeoutAttribute.Begin();
        Config.ResetConfigs();
        Engine.Start(platform);
        // This makes the back key at home minimise the game. Otherwise the key would ask whether to end the game.
        Config.GameConfig.FeatureFlags.AndroidBackButtonMinimises = Config.GameConfig.FeatureFlags.SeasonsEnabled;
        SeedSharedChance(seed);
        GameLogging.Initialise();
        Logger.Init([this]);
        EngineLog.Written += entry =>
        {
            if (entry.Kind is LogKind.Error or LogKind.Exception or LogKind.Assert) Complain(entry.Message + "\n" + entry.StackTrace);
        };
        Drawing.IsOn = false;
        Time.Step = 1 / 30.0;
        Time.UtcNow = now;
        Assets.MillisecondsPerFrame = 10_000;
        Prefs.SetString("clide", "mock-clide-restless");
        if (save == null) return;
        Prefs.SetInt("privacyNoticeAccepted", 1);
        File.WriteAllBytes(
            Path.Combine(platform.DataFolder, LocalSaves.GetSavePath(AppConfig.AppStartupType.Default, AppConfig.EndPointName)), save);
    }

    public void Open()
    {
        GameStart.Open();
        while (!AppContext.Exists) Frame();
    }

    public void Dispose()
    {
        Engine.Shutdown();
        Logger.Destroy();
        platform.Dispose();
        Config.ResetConfigs();
    }

    /// <summary>Errors in the log, each of which would restart the game, and other faults that were found.</summary>
    public List<string> Complaints { get; } = [];

    public void AssertNothingWrong() => Assert.True(Complaints.Count == 0, string.Join('\n', Complaints));

    /// <summary>Raised at the start of the game, and after each restart.</summary>
    public event Action<DiContainer>? SessionBegan;
    public event Action? FramePassed;

    public static T App<T>() => AppContext.Instance.Container.Resolve<T>()!;
    public static bool HasSession => SessionContext.Current is { } current && current;
    public static T Session<T>() => SessionContext.Current!.Container.Resolve<T>()!;
    /// <summary>Resolves a service of the menus, or of the song that is being played.</summary>
    public static T? Scene<T>() where T : class => DiSceneContext.Current is { } scene && scene ? scene.Container.Resolve<T>() : null;
    public static GameController? Play => Scene<GameController>() is { } play && play ? play : null;

    public static IEnumerable<UIScreen> Screens =>
        App<GameCanvas>().Screens.Where(static screen => screen && screen.State != ScreenState.Inactive);

    /// <summary>Whether the player can't press anything. A loading screen only lets through presses on screens above it.</summary>
    public static bool IsLocked =>
        App<InteractionLocker>().Locked || App<LoadingScreenController>().Showing && !Screens.Any(Finger.IsInTheWay);

    /// <summary>
    /// Whether the player is on a server. Frames then also pass while the server works, so their number depends on the machine's speed.
    /// </summary>
    public bool IsAtServer { get; init; }

    /// <summary>
    /// Runs frames until the game's time has advanced. The time stands still while something loads, however long that takes on this
    /// machine.
    /// </summary>
    public void Frame()
    {
        var now = Time.Unscaled;
        do
        {
            if (!IsAtServer) SpinWait.SpinUntil(static () => !Background.IsBusy);
            Engine.Frame();
        }
        while (!IsAtServer && Time.Unscaled == now);
        KeepPictures();
        if (SessionContext.Current is { } current && current && current != session) SessionBegan?.Invoke((session = current).Container);
        FramePassed?.Invoke();
        // A queued incident would end the session, so it counts as a fault.
        if (Complaints.Count == 0 && AppContext.Exists && App<ErrorHandling>().QueuedIncident is { } incident)
            Complain(incident.ToString());
    }

    /// <summary>
    /// Keeps all loaded assets in memory. Otherwise, the garbage collector would decide which unused assets have to be loaded again.
    /// </summary>
    void KeepPictures()
    {
        foreach (var known in assets.Values)
            if (known is WeakReference<Asset> picture && picture.TryGetTarget(out var there)) pictures.Add(there);
    }

    public void Frames(int count)
    {
        while (count-- > 0) Frame();
    }

    /// <returns>Whether the condition became true within so many seconds of game time.</returns>
    public bool Comes(Func<bool> condition, double seconds)
    {
        for (var end = Time.Unscaled + seconds; !condition(); Frame())
            if (Time.Unscaled > end) return false;
        return true;
    }

    void Complain(string text)
    {
        if (!GameLogging.IsIgnoredError(text)) Complaints.Add(text);
    }

    /// <summary>Seeds <see cref="Random.Shared"/>, which offers no way to do so. It decides how coins fly, for example.</summary>
    static void SeedSharedChance(int seed)
    {
        _ = Random.Shared.Next();
        var own = Random.Shared.GetType().GetField("t_random", BindingFlags.Static | BindingFlags.NonPublic)!.GetValue(null)!;
        Random from = new(seed);
        foreach (var part in own.GetType().GetFields(BindingFlags.Instance | BindingFlags.NonPublic))
            part.SetValue(own, (ulong)from.NextInt64());
    }

    void ILogHandler.Init() { }
    void ILogHandler.Destroy() { }

    void ILogHandler.HandleLog(int entryIndex, LogEntry entry)
    {
        if (entry is { level: LogLevel.Error, source: LogSource.Direct }) Complain(entry.message?.ToString() ?? "an error without a text");
    }
}
