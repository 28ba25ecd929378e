using Kestrine.Game.Commands;

namespace Kestrine.Game.Attribution;

/// <summary>Stores in the player's profile which advertisement brought them to the game.</summary>
public sealed class GameAttributionManager(
    Signal<AppAttributionReceivedEvent> appAttributionReceived, AppAttributionManager appAttributionManager,
    UserAttributionProfile userAttributionProfile, GameConfig gameConfig, IMorvicClient morvicClient) : IDiDestroyedHandler
{
    const string Channel = "Attribution";

    [Inject]
    void Listen(Signal<ContinueWithSession_Event> sessionBegun)
    {
        appAttributionReceived.Add(OnAttributionReceived);
        // The data may have arrived before the session, so they are processed when it begins.
        sessionBegun.Add(_ => ProcessAll());
    }

    public void OnDiDestroyed() => appAttributionReceived.Remove(OnAttributionReceived);

    void OnAttributionReceived(AppAttributionReceivedEvent received)
    {
        Logger.InfoCh(Channel, "OnAttributionReceived:", received.AppAttributionData);
        ProcessAll();
    }

    void ProcessAll()
    {
        var entries = appAttributionManager.AppAttributionDataEntries;
        foreach (var unwanted in entries.Where(static data => !ShouldProcessAttribution(data)))
            Logger.InfoCh(Channel, "RemoveInvalidAttribution: Removing unwanted attribution:", unwanted);
        foreach (var data in entries.FindAll(ShouldProcessAttribution)) ProcessAppAttribution(data);
        entries.Clear();
    }

    /// <summary>Whether the data tells what led to the install, rather than which link has opened the game.</summary>
    public static bool ShouldProcessAttribution(AppAttributionData data) =>
        data.Source == AppAttribututionEventSource.ConversionData;

    void ProcessAppAttribution(AppAttributionData data)
    {
        bool IsNew(string? value, string known) => value != null && value != known;
        UpdateAttribution_MorvicAudit change = new(gameConfig.Root)
        {
            setCampaign = IsNew(data.Campaign, userAttributionProfile.Campaign),
            setCreative = IsNew(data.Creative, userAttributionProfile.Creative),
            setAdset = IsNew(data.AdSet, userAttributionProfile.AdSet),
        };
        if (!change.setCampaign && !change.setCreative && !change.setAdset) return;
        if (change.setCampaign) change.campaign = data.Campaign!;
        if (change.setCreative) change.creative = data.Creative!;
        if (change.setAdset) change.adset = data.AdSet!;
        morvicClient.Execute(change);
    }

    public override string ToString()
    {
        static string Text(string value) => value.Length > 0 ? value : "NULL";
        return $"[GameAttributionManager userAttributionProfile values Campaign:{Text(userAttributionProfile.Campaign)}, "
            + $"Creative:{Text(userAttributionProfile.Creative)}, AdSet:{Text(userAttributionProfile.AdSet)}]\n";
    }
}
