namespace Kestrine.Game.Analytics;

/// <summary>Measures how long loads take, including loads that run at the same time.</summary>
public sealed class KestrineLoadTimeTracker(KestrinePerformanceTesting performanceTesting)
{
    string lastLoadTimerId = "";

    /// <summary>Ends the previous load, and starts measuring the next.</summary>
    public void StartNewLoad(string id)
    {
        EndLoadingTimers(flush: false);
        StartLoad(id);
        lastLoadTimerId = id;
    }

    public void EndLoadingTimers(bool flush)
    {
        EndLoad(lastLoadTimerId, flush);
        lastLoadTimerId = "";
    }

    public void StartLoad(string id) => performanceTesting.StartLoad(id);

    public void EndLoad(string id, bool flush)
    {
        if (id.Length > 0) performanceTesting.EndLoad(id);
        if (flush) performanceTesting.FlushTimers();
    }

    public void AppLoadComplete() => performanceTesting.AppLoadComplete();
}
