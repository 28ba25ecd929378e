using System.Text.Json.Nodes;
using Kestrine.Game.Attribution;

namespace Kestrine.Workshop.Cheats;

/// <summary>Pretends that an advertisement or a link has brought the player here.</summary>
public sealed class AppAttributionDebug(Signal<AppAttributionEvent> appAttributionEventSignal)
{
    /// <param name="campaign">Null if unknown. The same applies to the creative and the ad set.</param>
    public void SendAttribution(AppAttribututionEventSource source, string? campaign, string? creative, string? adset)
    {
        JsonObject data = [];
        if (campaign != null) data[AppAttributionData.CAMPAIGN_DATA_KEY] = campaign;
        if (creative != null) data[AppAttributionData.CREATIVE_NAME_DATA_KEY] = creative;
        if (adset != null) data[AppAttributionData.ADSET_NAME_DATA_KEY] = adset;
        SendAttribution(source, data.ToJsonString());
    }

    public void SendAttribution(AppAttribututionEventSource source, string data) => appAttributionEventSignal.Dispatch(new(source, data));
}
