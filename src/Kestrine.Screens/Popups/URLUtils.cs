namespace Kestrine.Screens.Popups;

/// <summary>
/// Returns the addresses of web pages that the game opens. They are stored as translations, since they differ by language. If an address is
/// missing, the result is empty.
/// </summary>
public static class URLUtils
{
    public static string GetURL(Translation? translation) => Lang.Tran(translation) ?? "";

    public static string GetPrivacyPolicyURL(GameConfig? gameConfig) => GetURL(gameConfig?.Config.privacyPolicyUrlLoc);
    public static string GetTermsOfServiceURL(GameConfig? gameConfig) => GetURL(gameConfig?.Config.termsOfServiceUrlLoc);
    public static string GetHelpPortalURL(GameConfig? gameConfig) => GetURL(gameConfig?.Config.helpPortalUrlLoc);
    public static string GetDropRatesInfoURL(GameConfig? gameConfig) => GetURL(gameConfig?.Config.dropRatesInfoUrlLoc);

    /// <summary>Returns the link's address for Android, which is also used on desktops.</summary>
    public static string GetURLForLinkInterstitial(LinkInterstitialActionTemplate link) => GetURL(link.androidUrlLoc);

    /// <summary>Opens a web page. Addresses that aren't web pages are refused, since the address may have come from a server.</summary>
    public static bool Open(string url) =>
        Uri.TryCreate(url, UriKind.Absolute, out var address) && address.Scheme is "https" or "http" && Engine.Platform.OpenAddress(url);
}
