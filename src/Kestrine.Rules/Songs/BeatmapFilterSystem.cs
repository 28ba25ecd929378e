namespace Kestrine.Rules.Songs;

/// <summary>Selects songs by configured filters. The returned sequences are evaluated lazily.</summary>
public sealed class BeatmapFilterSystem
{
    static readonly Dictionary<Type, Type> handlerTypes = new()
    {
        [typeof(AnyOfBeatmapFilter)] = typeof(AnyOfBeatmapFilterHandler),
        [typeof(GenreBeatmapFilter)] = typeof(GenreBeatmapFilterHandler),
        [typeof(BeatmapGroupFilter)] = typeof(BeatmapGroupFilterHandler),
        [typeof(DifficultyBeatmapFilter)] = typeof(DifficultyBeatmapFilterHandler),
        [typeof(CuratedBeatmapsFilter)] = typeof(CuratedBeatmapsFilterHandler),
    };

    [Inject] readonly IMorvicDiContainer container = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly CampaignSongsSystem campaignSongs = null!;
    [Inject] readonly IPromisedSongs userPurchasingV2 = null!;

    readonly Dictionary<Type, IBeatmapFilterHandler> handlers = [];

    public IEnumerable<BeatmapTemplate> GetPool(BeatmapPoolType poolType) => poolType switch
    {
        BeatmapPoolType.UserCampaign => campaignSongs.AllBeatmapsInUserCampaign,
        BeatmapPoolType.Everything => campaignSongs.AllUserPlayableBeatmaps.Beatmaps,
        BeatmapPoolType.AllCampaign => campaignSongs.GetAllUserPlayableCampaignBeatmapsEnumerable(),
        _ => [],
    };

    public IEnumerable<BeatmapTemplate> GetFilteredPool(BeatmapPoolType poolType, IEnumerable<BaseBeatmapFilter> filters) =>
        Where(GetPool(poolType), filters);

    /// <summary>Returns the songs that match all filters.</summary>
    public IEnumerable<BeatmapTemplate> Where(IEnumerable<BeatmapTemplate> beatmaps, IEnumerable<BaseBeatmapFilter> filters) =>
        filters.Aggregate(beatmaps, Narrow);

    /// <summary>Leaves out songs that the player owns, and songs that are reserved for a purchase.</summary>
    public IEnumerable<BeatmapTemplate> WhereNotOwnedNorReserved(IEnumerable<BeatmapTemplate> beatmaps) =>
        beatmaps.Where(beatmap => !userBeatmaps.IsOwned(beatmap)
            && !(userPurchasingV2.HasAnyPendingPurchasingRewards() && userPurchasingV2.IsTrackingBeatmap(beatmap)));

    /// <summary>Whether the song matches the filter. A kind of filter that this version doesn't know matches nothing.</summary>
    public bool Matches(BaseBeatmapFilter? filter, BeatmapTemplate? beatmap) =>
        filter != null && beatmap != null && GetHandler(filter.GetType())?.BaseMatches(filter, beatmap) == true;

    IEnumerable<BeatmapTemplate> Narrow(IEnumerable<BeatmapTemplate> beatmaps, BaseBeatmapFilter? filter)
    {
        // The handler is looked up once, not per song, since an unknown kind of filter logs an error.
        if (filter == null || GetHandler(filter.GetType()) is not { } handler) return [];
        return beatmaps.Where(beatmap => beatmap != null && handler.BaseMatches(filter, beatmap));
    }

    IBeatmapFilterHandler? GetHandler(Type filterType)
    {
        if (handlers.TryGetValue(filterType, out var handler)) return handler;
        if (handlerTypes.TryGetValue(filterType, out var handlerType))
            return handlers[filterType] = (IBeatmapFilterHandler)container.CreateInstance(handlerType);
        Logger.Error(ErrorCodes.BeatmapFilter_HandlerNotFound, "Filter handler not found for type: " + filterType.Name);
        return null;
    }
}
