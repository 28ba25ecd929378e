namespace Kestrine.Game.UI.Loading;

/// <summary>Downloads the loading-screen pictures of seasons and events, one at a time, and picks one that is valid now.</summary>
public sealed class LoadingScreenLiveOpsController
{
    [Inject] readonly IStreamableImageController streamableImageController = null!;
    [Inject] readonly KestrineAppTime kestrineAppTime = null!;
    [Inject(Optional = true)] readonly ConfigHandle<LiveOpsLoadingScreenConfig>? configHandle = null;

    readonly List<LiveOpsLoadingScreenData> allScreenData = [];
    uint lastLoadingScreenIdUsed;

    /// <summary>The player's clock. Null outside of a session, when the app's clock is used.</summary>
    public KestrineTime? KestrineTime { get; set; }

    public DateTime TimeNow => KestrineTime?.Timestamp ?? kestrineAppTime.UTCNow;

    /// <summary>Updates the pictures to the current configuration.</summary>
    public void RefreshScreens()
    {
        foreach (var data in allScreenData)
            data.Cleanup();
        allScreenData.Clear();
        foreach (var screen in configHandle?.Data.loadingScreens ?? [])
            if (screen is not null)
                allScreenData.Add(new(streamableImageController, screen));
        ActivateDownloadIfNecessary();
    }

    public void ActivateDownloadIfNecessary()
    {
        if (!allScreenData.Exists(static data => data.IsDownloading) && allScreenData.Find(static data => data.NeedsLoadStep) is { } next)
            next.LoadIfNecessary(_ => ActivateDownloadIfNecessary());
    }

    /// <summary>Returns a loading screen, if possible another than last time. Null if none is available.</summary>
    public LiveOpsLoadingScreenTemplate? GetAvailableLoadingScreen()
    {
        var now = TimeNow;
        var valid = allScreenData.Where(static data => data.IsAvailable).Select(static data => data.LiveOpsLoadingScreen)
            .Where(screen => !screen.timeLimited || now >= screen.startTime && now <= screen.endTime).ToList();
        if (valid.Count > 1)
            valid.RemoveAll(screen => screen.id == lastLoadingScreenIdUsed);
        if (valid.Count == 0) return null;
        var chosen = valid[Random.Shared.Next(valid.Count)];
        lastLoadingScreenIdUsed = chosen.id;
        return chosen;
    }

    public string DebugLoadingScreens() => allScreenData.Count == 0 ? "No LiveOpsLoadingScreens\n"
        : "LiveOpsLoadingScreens:\n" + string.Concat(
        allScreenData.Select(static data =>
            $"LiveOpsLoadingScreen {data.LiveOpsLoadingScreen.id}({data.LiveOpsLoadingScreen.idLabel}) State:{data.State}\n"));
}
