using Kestrine.Screens.Popups;

namespace Kestrine.Screens.DeepLinks;

/// <summary>Opens the links of texts: pages of the web, and presents.</summary>
public sealed class TamberURLHandler : ITamberURLHandler
{
    const string ActionPrefix = "action:";

    /// <summary>Whether the link names a place in the game. Only the news can open such links.</summary>
    public static bool IsActionUrl(string? url) => url?.StartsWith(ActionPrefix, StringComparison.Ordinal) == true;

    /// <summary>Empty for any other link.</summary>
    public static string GetActionId(string url) => IsActionUrl(url) ? url[ActionPrefix.Length..] : "";

    public void HandleURL(string url)
    {
        if (string.IsNullOrEmpty(url)) return;
        if (RewardLinks.TryReceive(url))
            Logger.LogCh("DeeplinkRewards", "Got deeplink reward id:", RewardLinks.GetRewardId(url), "from URL:", url);
        else if (RewardLinks.IsDeeplinkUrl(url)) Logger.WarnCh("DeeplinkRewards", "Deeplink reward from URL can't be retrieved:", url);
        else if (!URLUtils.Open(url)) Logger.WarnCh("DeepLinks", "This link leads nowhere:", url);
    }
}
