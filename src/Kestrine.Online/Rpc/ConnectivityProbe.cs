using System.Diagnostics;

namespace Kestrine.Online.Rpc;

public enum ProbeStatus { Unknown, Online, Offline }

/// <param name="RTT">In milliseconds.</param>
public readonly record struct ProbeResult(ProbeStatus Status, int RTT = 0);

/// <summary>Checks whether the internet can be reached at all when the game's server can't.</summary>
static class ConnectivityProbe
{
    static readonly TimeSpan Longest = TimeSpan.FromSeconds(1);

    /// <param name="timeout">At most a second. Zero means a second, too.</param>
    public static async Task<ProbeResult> Run(string connectivityProbeUrl, TimeSpan timeout)
    {
        var start = Stopwatch.GetTimestamp();
        var answer = await Web.Get(connectivityProbeUrl, timeout > TimeSpan.Zero && timeout < Longest ? timeout : Longest, fresh: true);
        return answer is { Status: 200 or 204, Error: "" }
            ? new(ProbeStatus.Online, (int)Stopwatch.GetElapsedTime(start).TotalMilliseconds) : new(ProbeStatus.Offline);
    }
}
