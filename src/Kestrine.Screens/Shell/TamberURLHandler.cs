namespace Kestrine.Screens.Shell;

/// <summary>Opens the links of texts: pages of the web, since nobody is here who could hand out gifts.</summary>
public sealed class TamberURLHandler : ITamberURLHandler
{
    const string DeeplinkRewardPrefix = "deeplinkreward:";

    public void HandleURL(string url)
    {
        if (url.StartsWith(DeeplinkRewardPrefix, StringComparison.Ordinal)) Logger.WarnCh("DeeplinkRewards", "Deeplink system not available. Ignoring request:", url);
        else URLUtils.Open(url);
    }
}
