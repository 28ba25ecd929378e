namespace Kestrine.Game.App;

public enum NetworkReachability { NotReachable, ReachableViaCarrierDataNetwork, ReachableViaLocalAreaNetwork }

/// <summary>Whether this device is on a network. It looks again at most every two seconds, and only when somebody asks.</summary>
public sealed class NetworkMonitor
{
    const double UPDATE_FREQUENCY = 2;

    double nextUpdateTime;
    NetworkReachability? reachability;

    /// <summary>Switched off while a song is played: what was seen last still holds.</summary>
    public bool AllowUpdate { get; set; } = true;

    /// <summary>For developers: the state to simulate. Null for the real one.</summary>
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
