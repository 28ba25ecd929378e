using Kestrine.Screens.DeepLinks;

namespace Kestrine.Screens.Shell;

/// <summary>Opens the links of texts: pages of the web, and presents.</summary>
public sealed class TamberURLHandler : ITamberURLHandler
{
    public void HandleURL(string url)
    {
        if (!RewardLinks.TryReceive(url)) URLUtils.Open(url);
    }
}
