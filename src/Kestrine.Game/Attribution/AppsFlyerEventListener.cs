/*
 * Receives the attribution library's callbacks and passes each usable one on as an
 * AppAttributionEvent through the injected signal. Install data and app-open data go through
 * unchanged, and their failures are dropped. Deep links are checked and unwrapped first, then
 * dispatched with the same source as app-open data, so listeners can't tell the two apart.
 */
using System.Text.Json.Nodes;
using static Kestrine.Game.Attribution.AppAttribututionEventSource;

namespace Kestrine.Game.Attribution;

/// <summary>Turns the attribution library's callbacks into events of the game.</summary>
public sealed class AppsFlyerEventListener(Signal<AppAttributionEvent> appAttributionEventSignal) : IAttributionListener
{
    const string Channel = "DeepLinks", ClickEvent = "click_event";

    public void OnConversionDataSuccess(string conversionData) => appAttributionEventSignal.Dispatch(new(ConversionData, conversionData));
    public void OnAppOpenAttribution(string attributionData) => appAttributionEventSignal.Dispatch(new(AttributionData, attributionData));
    public void OnConversionDataFail(string error) { }
    public void OnAppOpenAttributionFailure(string error) { }

    public void OnDeepLinking(DeepLinkStatus status, string? deepLink)
    {
        Logger.LogCh(Channel, "onDeepLinking - response = ", LinkSecrets.Hide(deepLink), ", status = ", status);
        if (status != DeepLinkStatus.Found)
        {
            Logger.LogCh(Channel, "onDeepLinking, status was 'not found'.");
            return;
        }
        if (string.IsNullOrEmpty(deepLink) || AppAttributionData.TryParse(deepLink) is not { } whole)
        {
            Logger.LogCh(Channel, "onDeepLinking, no deeplink dictionary.");
            return;
        }

        // The indexer gives null both for a missing entry and for an explicit JSON null. Both
        // cases fall back to the whole link, while a text, number or array ends the method.
        var click = whole[ClickEvent];
        if (click is not (null or JsonObject))
        {
            Logger.LogCh(Channel, "onDeepLinking, deeplink dictionary has click_event entry but it's not a dictionary.");
            return;
        }

        if (!whole.ContainsKey(ClickEvent))
            Logger.LogCh(Channel, "onDeepLinking, deeplink dictionary doesn't contain 'click_event' entry, trying just 'deeplink'");
        Logger.LogCh(Channel, click == null ? "onDeepLinking, using 'deeplink'." : "onDeepLinking, using 'click_event'.");

        // Readers look keys up at the top level only, so the inner object is sent alone:
        // {"x":1,"click_event":{"campaign":"a"}} becomes {"campaign":"a"}, and x is lost.
        var taken = (click ?? whole).ToJsonString();
        Logger.LogCh(Channel, "onDeepLinking, status was found, creating AppDeepLinkEvent with:", LinkSecrets.Hide(taken));
        appAttributionEventSignal.Dispatch(new(AttributionData, taken));
    }
}
