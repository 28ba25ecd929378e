namespace Kestrine.Game.Social;

/// <summary>Asks for players' data in batches, those wanted last first.</summary>
public sealed class SocialPlayerLoader(GameConfig gameConfig, Signal<LoadSocialFriendsDataEvent> load) : IUpdatableBehaviour
{
    readonly List<string> waiting = [];
    DateTime nextBatch;

    [Inject]
    void Listen(IDiUpdater updater, Signal<RequestSocialPlayerLoadEvent> requested)
    {
        updater.AddUpdatable(this);
        requested.Add(Queue);
    }

    void Queue(RequestSocialPlayerLoadEvent request)
    {
        var player = request.Player;
        if (player.HasLoaded || player.IsInvalid || player.IsLoading) return;
        player.IsLoading = true;
        waiting.Add(player.Clide);
    }

    public void Update()
    {
        if (ServerTime.Now < nextBatch) return;
        var config = gameConfig.leaderboardsConfig;
        nextBatch = ServerTime.Now.AddSeconds(config.delayBetweenLoadingSocialPlayerRequests);
        var first = waiting.Count - Math.Min(config.countPerFetch, waiting.Count);
        string[] batch = [.. waiting.Skip(first)];
        waiting.RemoveRange(first, batch.Length);
        if (batch.Length > 0) load.Dispatch(new(batch, LoadAllUnloaded: false));
    }
}
