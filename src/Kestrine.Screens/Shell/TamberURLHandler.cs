/*
 * Tries a link as a reward deeplink first and opens it as an ordinary URL only if it isn't one.
 */
using Kestrine.Screens.DeepLinks;

namespace Kestrine.Screens.Shell;

/// <summary>Opens the links of texts: pages of the web, and presents.</summary>
public sealed class TamberURLHandler : ITamberURLHandler
{
    public void HandleURL(string url)
    {
        if (string.IsNullOrEmpty(url)) return;
        // A reward link that can't be received ends in the next branch's warning, not in
        // URLUtils.Open.
        if (RewardLinks.TryReceive(url))
            Logger.LogCh("DeeplinkRewards", "Got deeplink reward id:", RewardLinks.GetRewardId(url), "from URL:", url);
        else if (RewardLinks.IsDeeplinkUrl(url)) Logger.WarnCh("DeeplinkRewards", "Deeplink reward from URL can't be retrieved:", url);
        else if (!URLUtils.Open(url)) Logger.WarnCh("DeepLinks", "This link leads nowhere:", url);
    }
}
