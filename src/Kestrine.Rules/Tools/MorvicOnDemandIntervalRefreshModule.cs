/*
 * Decides on request, without a timer of its own, whether a refresh is due. The caller asks, does
 * the refresh itself and then calls OnRefreshed, which stores the time from which the next period
 * counts.
 */
namespace Kestrine.Rules.Tools;

public interface IOnDemandIntervalRefreshDataProvider
{
    TimeSpan RefreshPeriod { get; }
    DateTime GetLastRefreshedTime();
    void SetLastRefreshedTime(DateTime value);
}

/// <summary>Checks whether something must be refreshed, because the refresh period has passed.</summary>
public sealed class MorvicOnDemandIntervalRefreshModule(IOnDemandIntervalRefreshDataProvider provider)
{
    [Inject] readonly IMorvicTime time = null!;

    /// <summary>
    /// Exactly at the end of the period, the answer is still false.
    /// </summary>
    public bool ShouldRefreshAt(DateTime serverTime) => serverTime > provider.GetLastRefreshedTime() + provider.RefreshPeriod;
    public bool ShouldRefreshNow() => ShouldRefreshAt(time.ExecutionTimestamp);
    public void OnRefreshed() => provider.SetLastRefreshedTime(time.ExecutionTimestamp);
}
