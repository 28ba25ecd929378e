using Kestrine.Game.Alone;

namespace Kestrine.Game.Start;

/// <summary>Adds the session's player to the remote log.</summary>
public sealed class GameSessionLoggingUpdater : IDiDestroyedHandler
{
    [Inject]
    void Init(UserBasicInfo player, GameConfig gameConfig, LocalServices services, UserLocalisedCampaigns campaigns)
    {
        if (GameLogging.Remote is not { } log) return;
        log.PlayerName = player.Name;
        log.PlayerClide = player.Clide;
        log.GameConfigVersion = gameConfig.version;
        log.EndPointName = services.EndPointName;
        log.PlayerHubStatus = services.SyncResp?.playerHubStatus ?? -1;
        // Asking for the campaign would be an error while none is set.
        log.GetCampaign = () => campaigns.HasCurrentCampaign() ? campaigns.GetCurrentCampaign() : null;
    }

    public void OnDiDestroyed()
    {
        if (GameLogging.Remote is { } log) log.GetCampaign = null;
    }
}
