using Kestrine.Screens.DeepLinks;

namespace Kestrine.Screens.Shell;

/// <summary>Opens the links of texts: pages of the web, and presents.</summary>
public sealed class TamberURLHandler : ITamberURLHandler
{
    public void HandleURL(string url)
    {
        if (RewardLinks.TryReceive(url)) Logger.LogCh("DeeplinkRewards", "Got deeplink reward from URL:", url);
        else if (!URLUtils.Open(url)) Logger.WarnCh("DeepLinks", "This link leads nowhere:", url);
    }
}
