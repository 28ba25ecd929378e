namespace Kestrine.Game.Attribution;

/// <summary>Reports players' actions to the attribution library.</summary>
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
