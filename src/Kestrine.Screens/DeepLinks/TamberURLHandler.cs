using Kestrine.Screens.Popups;

namespace Kestrine.Screens.DeepLinks;

/// <summary>Opens the links in texts, which lead to web pages or rewards.</summary>
public sealed class TamberURLHandler : ITamberURLHandler
{
    const string ActionPrefix = "action:";

    /// <summary>
    /// Whether the link names an action of the game, such as opening a tab. Only buttons in the news can follow such links.
    /// </summary>
    public static bool IsActionUrl(string? url) => url?.StartsWith(ActionPrefix, StringComparison.Ordinal) == true;

    /// <summary>Returns the action that the link names. Empty for links to web pages or rewards.</summary>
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
