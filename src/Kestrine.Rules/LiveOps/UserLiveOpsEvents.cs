namespace Kestrine.Rules.LiveOps;

/// <summary>The player's running events, created from their records in the profile.</summary>
public sealed class UserLiveOpsEvents(MyProfileTO profileTO) : BaseSubProfile<PlayerLiveOpsEventsTO>(profileTO)
{
    [Inject] readonly IMorvicDiContainer container = null!;
    [Inject] readonly LiveOpsEventTypesMapping liveOpsEventTypes = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;

    IReadOnlyList<IBaseLiveOpsEvent> liveOpsEvents = [];
    bool cacheInvalidated;

    protected override PlayerLiveOpsEventsTO CreateInitialData(TesselRoot root) => new(root);

    public IReadOnlyList<IBaseLiveOpsEvent> ActiveEvents
    {
        get
        {
            if (cacheInvalidated || liveOpsEvents.Count != Data.activeEvents.Count) Refresh();
            return liveOpsEvents;
        }
    }

    public IBaseLiveOpsEvent? Find(BaseLiveOpsEventTemplate? template) => FindTyped<IBaseLiveOpsEvent>(template);
    /// <summary>The latest event with this template.</summary>
    public T? FindTyped<T>(BaseLiveOpsEventTemplate? template) where T : class, IBaseLiveOpsEvent =>
        template == null ? null : ActiveEvents.OfType<T>().LastOrDefault(liveOpsEvent => liveOpsEvent.BaseTemplate == template);
    public T? FindAnyTyped<T>() where T : class, IBaseLiveOpsEvent => ActiveEvents.OfType<T>().LastOrDefault();

    /// <summary>Whether a play gives the usual rewards for its checkpoints. Most events give rewards of their own instead.</summary>
    /// <param name="template">The event that the play is for, or null.</param>
    public bool CanReceiveCheckpointRewards(BaseLiveOpsEventTemplate? template, BeatmapTemplate? beatmap) =>
        template == null || Find(template)?.CanReceiveCheckpointRewards(beatmap) == true;

    /// <summary>The event for which a play of the song counts automatically.</summary>
    public T? FindEventAutoAssociatedToBeatmap<T>(BeatmapTemplate? beatmap) where T : class, IBaseLiveOpsEvent =>
        ActiveEvents.OfType<T>().FirstOrDefault(liveOpsEvent => liveOpsEvent is LiveOpsTotaliserEvent totaliser
            && totaliser.IsBeatmapActive(beatmap));

    /// <summary>Returns event songs for the next shuffle. Chance decides which events add their songs. Null if there are none.</summary>
    public List<BeatmapTemplate>? FindNextBeatmapsToOfferInShuffle(MorvicRandom random)
    {
        List<BeatmapTemplate>? beatmaps = null;
        foreach (var totaliser in ActiveEvents.OfType<LiveOpsTotaliserEvent>())
            if (random.Chance(totaliser.ShufflePlayPickChance)) (beatmaps ??= []).AddRange(totaliser.GetPlayableBeatmaps());
        return beatmaps;
    }

    public void PopulateFullBalanceAnalytics(MorvicAnalyticEvent evt) => FindAnyTyped<LiveOpsTotaliserEvent>()?.AddBalances(evt);

    public void InvalidateCache() => cacheInvalidated = true;

    void Refresh()
    {
        cacheInvalidated = false;
        if (featureFlags.LiveOpsEventsEnabled) liveOpsEvents = [.. Data.activeEvents.Select(GetView).OfType<IBaseLiveOpsEvent>()];
    }

    /// <summary>Returns the object for an event's record. It stays the same object as long as the event runs.</summary>
    IBaseLiveOpsEvent? GetView(BaseLiveOpsEventTO record)
    {
        if (liveOpsEventTypes.GetFromTemplate(record.game) is not { } kind || !kind.IsDataTO(record)) return null;
        if (liveOpsEvents.FirstOrDefault(known => known.BaseData == record) is { } view) return view;
        var created = (IBaseLiveOpsEvent)container.CreateInstance(kind.GameType);
        created.SetBaseData(record);
        return created;
    }
}
