namespace Kestrine.Game.App;

public enum NetworkReachability { NotReachable, ReachableViaCarrierDataNetwork, ReachableViaLocalAreaNetwork }

/// <summary>Checks whether this device is on a network, at most every two seconds, and only on request.</summary>
public sealed class NetworkMonitor
{
    const double UPDATE_FREQUENCY = 2;

    double nextUpdateTime;
    NetworkReachability? reachability;

    /// <summary>Whether the network may be checked again. False while a song is played: then the last result is returned.</summary>
    public bool AllowUpdate { get; set; } = true;

    /// <summary>For developers: the network state to simulate. Null for the real state.</summary>
    public NetworkReachability? DebugOverride { get; set; }

    public NetworkReachability Reachability
    {
        get
        {
            if (DebugOverride is { } pretended) return pretended;
            // The first call always checks the network, even during a song.
            if (reachability is { } seen && (!AllowUpdate || Time.Unscaled < nextUpdateTime)) return seen;
            nextUpdateTime = Time.Unscaled + UPDATE_FREQUENCY;
            reachability = Engine.Platform.Facts.HasNetwork
                ? NetworkReachability.ReachableViaLocalAreaNetwork : NetworkReachability.NotReachable;
            return reachability.Value;
        }
    }
}
