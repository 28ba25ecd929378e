using System.Collections.Concurrent;
using System.Diagnostics.CodeAnalysis;

namespace Kestrine.Screens.DeepLinks;

/// <summary>
/// Links to rewards that the game shows, or is started with, wait here until there is a player. A link names a reward and says nothing
/// else about it: what it gives, and to whom, stands in the configuration.
/// </summary>
public static class RewardLinks
{
    const string RewardPrefix = "deeplinkreward:";

    static readonly ConcurrentQueue<string> rewardIds = [];

    /// <summary>Queues the link if it names a reward. Can be called on any thread.</summary>
    public static bool TryReceive(string link)
    {
        if (GetRewardId(link) is not { } id) return false;
        rewardIds.Enqueue(id);
        return true;
    }

    /// <summary>Whether the link is one to a reward, even if the reward's id is missing.</summary>
    public static bool IsDeeplinkUrl(string link) => link.StartsWith(RewardPrefix, StringComparison.Ordinal);

    /// <summary>Null for any other link.</summary>
    public static string? GetRewardId(string link) =>
        IsDeeplinkUrl(link) && link.Length > RewardPrefix.Length ? link[RewardPrefix.Length..] : null;

    public static bool TryTakeRewardId([NotNullWhen(true)] out string? id) => rewardIds.TryDequeue(out id);
}
