using System.Collections.Concurrent;
using System.Diagnostics.CodeAnalysis;

namespace Kestrine.Screens.DeepLinks;

/// <summary>
/// Links that promise something wait here until the player is in the menus. A link names a reward and says nothing else about it: what it
/// gives, and to whom, stands in the configuration.
/// </summary>
public static class DeepLinkManager
{
    const string RewardPrefix = "deeplinkreward:";

    static readonly ConcurrentQueue<string> rewardIds = [];

    /// <summary>False for any other link. Every thread may ask.</summary>
    public static bool TryReceive(string link)
    {
        if (!link.StartsWith(RewardPrefix, StringComparison.Ordinal) || link.Length == RewardPrefix.Length) return false;
        rewardIds.Enqueue(link[RewardPrefix.Length..]);
        return true;
    }

    public static bool TryTakeRewardId([NotNullWhen(true)] out string? id) => rewardIds.TryDequeue(out id);
}
