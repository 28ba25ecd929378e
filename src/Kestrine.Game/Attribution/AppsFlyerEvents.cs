namespace Kestrine.Game.Attribution;

/// <summary>Tells the attribution library what a player did.</summary>
public sealed class AppsFlyerEvents([Inject(Optional = true)] IAttributionSdk? sdk)
{
    /// <summary>Sends an event. Returns false if there is no attribution library.</summary>
    public bool SendEvent(string eventName, IReadOnlyDictionary<string, string> eventValues)
    {
        sdk?.SendEvent(eventName, eventValues);
        Logger.InfoCh("AppsFlyer", "AppsFlyer Event:" + eventName);
        return sdk != null;
    }
}
