namespace Kestrine.Rules.LiveOps;

// The songs on offer, and how they change.
public sealed partial class LiveOpsTotaliserEvent
{
    public float ShufflePlayPickChance => settings.shufflePlayPickChance;
    public int TotalPlayedBeatmapsCount => Data.totalPlayedBeatmapsCount;
    public int NumPlayableBeatmaps => Data.playableBeatmaps.Count;
    public IReadOnlyList<BeatmapTemplate> GetPlayableBeatmaps() => Data.playableBeatmaps;
    public BeatmapTemplate? GetPlayableBeatmapAtIndex(int index) => Data.playableBeatmaps.GetArraySafe(index);
    public bool IsBeatmapActive(BeatmapTemplate? beatmap) => beatmap != null && Data.playableBeatmaps.Contains(beatmap);

    /// <summary>One of the songs that were played since the last refresh, with its points.</summary>
    public BeatmapAndInt? GetPlayedBeatmapAtIndex(int index) => Data.playedBeatmaps.GetArraySafe(index);
    /// <summary>The index first counts the songs on offer, and then those that were played.</summary>
    public BeatmapAndInt? GetPlayedBeatmapAtPlayableIndex(int index) => GetPlayedBeatmapAtIndex(index - NumPlayableBeatmaps);
    public bool IsLastPlayedBeatmap(BeatmapTemplate? beatmap) => Data.playedBeatmaps is [.., var last] && last.beatmap == beatmap;

    public DateTime NextRefreshTime => Data.nextRefreshTime;
    /// <summary>Whether the songs on offer will still be refreshed before the event ends.</summary>
    public bool WillSongsChangeByThemselves => Template.refreshDuration > TimeSpan.Zero && NextRefreshTime < EventEndTime;
    /// <summary>Whether a refresh is free, as the player's first one is.</summary>
    public bool FreeToRefreshSongs =>
        !ftueFlags.IsFlagSet(settings.ftueFirstSongRefreshFreeFlagUsed) || Template.refreshAllSongsGemCost == 0;
    public bool CanPayToRefreshSongs => PayToRefreshSongsCurrency != null && PayToRefreshAllSongsCost > 0;
    public bool CanRefreshSongs => FreeToRefreshSongs || CanPayToRefreshSongs;
    public CurrencyDefinition? PayToRefreshSongsCurrency => currencies.HardCurrencyDefinition;
    public CurrencyDefinition? PayToSwapSongCurrency => currencies.HardCurrencyDefinition;
    public int PayToRefreshAllSongsCost => FreeToRefreshSongs ? 0 : Template.refreshAllSongsGemCost;
    public int PayToSingleSongSwapCost => Template.singleSongSwapGemCost;

    public int NumSongSwapAdsShownSinceSongRefresh => Data.songSwapAdsViewedSinceSongRefresh;
    public bool CanShowSongSwapAd => userVideoAds.ActiveVideoAdsProfile?.liveOpsTotaliserEventSettings is { enabled: true } ad
        && NumSongSwapAdsShownSinceSongRefresh < ad.numSongSwapAdsPerSongRefresh && requirements.IsRequirementsMet(ad.requirement);
    public void IncrementNumSongSwapVideoAdsSeen() => Data.songSwapAdsViewedSinceSongRefresh++;

    IReadOnlyCollection<BeatmapTemplate> OfferedAndPlayed =>
        [.. Data.playableBeatmaps, .. Data.playedBeatmaps.Select(played => played.beatmap).OfType<BeatmapTemplate>()];

    /// <summary>Whether a refresh would bring any song that isn't already on offer.</summary>
    public bool CanRefreshBringNewSongs() =>
        curator.PreviewBeatmaps(Template.songSelectionCriteria, OfferedAndPlayed, -1).Exists(beatmap => !IsBeatmapActive(beatmap));

    /// <param name="isEarly">Whether the player refreshes the songs before the next refresh is due.</param>
    public void Cmd_Refresh(bool isEarly)
    {
        Data.playableBeatmaps = curator.Cmd_SelectBeatmaps(Template.songSelectionCriteria, OfferedAndPlayed, -1);
        Data.playedBeatmaps.Clear();
        Data.bonusPointAdsViewedSinceSongRefresh = 0;
        Data.songSwapAdsViewedSinceSongRefresh = 0;
        if (isEarly && !settings.keepSongRefreshTimeWhenSkipping) Data.nextRefreshTime = time.Timestamp + Template.refreshDuration;
        SkipMissedRefreshes();
    }

    public void Cmd_SetFirstRefreshTime()
    {
        Data.nextRefreshTime = Data.startTime + Template.refreshDuration;
        SkipMissedRefreshes();
    }

    /// <summary>Returns the song that would replace <paramref name="beatmap"/> among the offered songs.</summary>
    public BeatmapTemplate? FindReplacement(BeatmapTemplate? beatmap) =>
        !IsBeatmapActive(beatmap) ? null
            : curator.PreviewBeatmaps(Template.songSelectionCriteria, OfferedAndPlayed, 1, Data.playableBeatmaps).FirstOrDefault();

    /// <summary>Replaces a song on offer by another one. Does nothing if there is no other song.</summary>
    public BeatmapTemplate? RefreshBeatmap(BeatmapTemplate? beatmap, bool fromVideoAd)
    {
        if (beatmap == null) return null;
        if (fromVideoAd)
        {
            IncrementNumSongSwapVideoAdsSeen();
            TrackSwapForAd();
        }
        if (!IsBeatmapActive(beatmap)) return null;
        if (curator.Cmd_SelectBeatmaps(Template.songSelectionCriteria, OfferedAndPlayed, 1, Data.playableBeatmaps) is not [var other, ..])
            return null;
        Data.playableBeatmaps = [.. Data.playableBeatmaps.Select(offered => offered == beatmap ? other : offered)];
        return other;
    }

    public void Cmd_RemoveFromOffer(BeatmapTemplate beatmap) =>
        Data.playableBeatmaps = [.. Data.playableBeatmaps.Where(offered => offered != beatmap)];

    public void Debug_ClearAllPlayableBeatmaps() => Data.playableBeatmaps = [];

    /// <summary>Skips the refreshes that the player has missed, so that the next ones stay at the same hours.</summary>
    void SkipMissedRefreshes()
    {
        var period = Template.refreshDuration.Ticks;
        var late = (time.Timestamp - Data.nextRefreshTime).Ticks;
        if (late > 0 && period > 0) Data.nextRefreshTime = Data.nextRefreshTime.AddTicks((late + period - 1) / period * period);
    }

    void TrackSwapForAd()
    {
        var evt = new MorvicAnalyticEvent(KestrineAnalyticsConstants.CollectEvent)
            .Add(KestrineAnalyticsConstants.RewardSource, nameof(RewardSource.TotaliserEventVideoAdSongSwap))
            .Add(KestrineAnalyticsConstants.Item, KestrineAnalyticsConstants.TotaliserSongSwap)
            .Add(KestrineAnalyticsConstants.ItemQuantity, 1);
        currencies.AddCommonCurrenciesToAnalyticEvent(evt);
        AddAnalytics(evt);
        analytics.Track(evt);
    }
}
