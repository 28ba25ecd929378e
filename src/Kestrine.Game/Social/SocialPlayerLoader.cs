namespace Kestrine.Game.Social;

/// <summary>Requests players' data in batches, starting with the players that were requested last.</summary>
public sealed class SocialPlayerLoader(GameConfig gameConfig, Signal<LoadSocialFriendsDataEvent> load) : IUpdatableBehaviour
{
    /// <summary>Time after which a player's data can be requested again if no answer has come.</summary>
    static readonly TimeSpan Patience = TimeSpan.FromSeconds(30);

    readonly List<SocialPlayer> waiting = [];
    readonly Queue<(DateTime GivenUp, SocialPlayer[] Players)> asked = [];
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
        waiting.Add(player);
    }

    public void Update()
    {
        var now = ServerTime.Now;
        while (asked.TryPeek(out var late) && late.GivenUp < now)
            foreach (var player in asked.Dequeue().Players) player.IsLoading = false;
        if (now < nextBatch) return;
        // The time of the next batch is set even if no player is waiting. Players that are requested until then are loaded together.
        var settings = gameConfig.leaderboardsConfig;
        nextBatch = now.AddSeconds(settings.delayBetweenLoadingSocialPlayerRequests);
        if (waiting.Count == 0) return;
        var first = Math.Max(0, waiting.Count - settings.countPerFetch);
        SocialPlayer[] batch = [.. waiting.Skip(first)];
        waiting.RemoveRange(first, batch.Length);
        asked.Enqueue((now + Patience, batch));
        load.Dispatch(new([.. batch.Select(static player => player.Clide)], LoadAllUnloaded: false));
    }
}
