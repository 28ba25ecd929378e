namespace Kestrine.Screens.Popups;

/// <summary>
/// Addresses of pages that the game leads to. They are texts, since they differ by language; one that is missing is empty.
/// </summary>
public static class URLUtils
{
    public static string GetURL(Translation? translation) => Lang.Tran(translation) ?? "";

    public static string GetPrivacyPolicyURL(GameConfig? gameConfig) => GetURL(gameConfig?.Config.privacyPolicyUrlLoc);
    public static string GetTermsOfServiceURL(GameConfig? gameConfig) => GetURL(gameConfig?.Config.termsOfServiceUrlLoc);
    public static string GetHelpPortalURL(GameConfig? gameConfig) => GetURL(gameConfig?.Config.helpPortalUrlLoc);
    public static string GetDropRatesInfoURL(GameConfig? gameConfig) => GetURL(gameConfig?.Config.dropRatesInfoUrlLoc);

    /// <summary>Returns the link's Android address, which the desktop uses, too.</summary>
    public static string GetURLForLinkInterstitial(LinkInterstitialActionTemplate link) => GetURL(link.androidUrlLoc);

    /// <summary>Opens a web page. Other addresses are refused, since the text may have come from a server.</summary>
    public static bool Open(string url) =>
        Uri.TryCreate(url, UriKind.Absolute, out var address) && address.Scheme is "https" or "http" && Engine.Platform.OpenAddress(url);
}
