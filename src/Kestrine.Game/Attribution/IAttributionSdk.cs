namespace Kestrine.Game.Attribution;

/// <summary>
/// The library that finds out which advertisement, or which link, brought the player to the game. It isn't part of the game: if none is
/// bound, nothing is sent.
/// </summary>
public interface IAttributionSdk
{
    /// <summary>The id that the attribution library has given this install.</summary>
    string InstallId { get; }

    void SetCustomLinkDomains(string[] domains);
    void SetIsDebug(bool isDebug);
    void Initialise(string developmentKey, string appStoreId, IAttributionListener listener);
    void SetHost(string prefix, string name);
    void SetCustomerUserId(string clide);
    void Start();
    /// <summary>Passes deep links to the listener from now on.</summary>
    void SubscribeForDeepLinks();
    /// <summary>
    /// Sets the push platform's token. When the token becomes invalid, the library concludes that the game was uninstalled.
    /// </summary>
    void UpdateUninstallToken(string token);
    void SendEvent(string name, IReadOnlyDictionary<string, string> values);
}

public enum DeepLinkStatus { Found, NotFound, Error }

/// <summary>Receives the attribution library's answers, on the main thread. Data come as JSON objects.</summary>
public interface IAttributionListener
{
    void OnConversionDataSuccess(string conversionData);
    void OnConversionDataFail(string error);
    void OnAppOpenAttribution(string attributionData);
    void OnAppOpenAttributionFailure(string error);
    void OnDeepLinking(DeepLinkStatus status, string? deepLink);
}
