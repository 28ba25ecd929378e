using System.Collections.Concurrent;
using System.Diagnostics.CodeAnalysis;

namespace Kestrine.Screens.DeepLinks;

/// <summary>
/// Stores links to rewards until there is a session: those that the player has opened in the game, and those with which the game was
/// started. A link only names a reward. The configuration defines what the reward contains, and who may receive it.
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

    /// <summary>Whether the link leads to a reward. True even if the reward's id is missing.</summary>
    public static bool IsDeeplinkUrl(string link) => link.StartsWith(RewardPrefix, StringComparison.Ordinal);

    /// <summary>Returns the id of the reward. Null if the link doesn't lead to one.</summary>
    public static string? GetRewardId(string link) =>
        IsDeeplinkUrl(link) && link.Length > RewardPrefix.Length ? link[RewardPrefix.Length..] : null;

    public static bool TryTakeRewardId([NotNullWhen(true)] out string? id) => rewardIds.TryDequeue(out id);
}
