using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Rules.Boxes;

/// <summary>
/// Songs of the campaign may have a second, deluxe chart. The player can collect it after a good grade on the regular chart. Which deluxe
/// charts can be collected is determined when this is first needed, and kept up to date from then on.
/// </summary>
public sealed class DeluxeBeatmaps
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly CampaignSongsSystem campaignSongs = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly UserCases userCases = null!;
    [Inject] readonly GachaBoxSystem gachaBoxSystem = null!;
    [Inject] readonly CasesSystem casesSystem = null!;
    [Inject] readonly LiveOpsBundlesSystem liveOpsBundlesSystem = null!;
    [Inject] readonly CampaignGachaBoxesSystem campaignGachaBoxesSystem = null!;

    readonly List<BeatmapTemplate> unlockable = [], unlockableInFuture = [], owned = [];
    DeluxeBeatmapDataUsage? usage;
    bool? featureUnlocked;

    DeluxeBeatmapDataUsage Usage
    {
        get
        {
            EnsureInitialised();
            return usage!;
        }
    }

    public IReadOnlyList<BeatmapTemplate> DeluxeBeatmapsList => Usage.DeluxeBeatmaps;
    public IReadOnlyList<BeatmapTemplate> CampaignBeatmapsList => Usage.CampaignBeatmaps;
    /// <summary>Maps the id of a campaign chart to its deluxe chart, and the id of a deluxe chart to its campaign chart.</summary>
    public IReadOnlyDictionary<uint, BeatmapTemplate> DeluxeBeatmapsByCampaignVersion => Usage.DeluxeBeatmapsByCampaignVersion;
    /// <summary>The deluxe charts that the player may collect now.</summary>
    public IReadOnlyList<BeatmapTemplate> UnlockableDeluxeBeatmaps => Ensured(unlockable);
    /// <summary>The deluxe charts that a better grade would unlock.</summary>
    public IReadOnlyList<BeatmapTemplate> DeluxeBeatmapsUnlockableInFuture => Ensured(unlockableInFuture);
    public int NumOwnedDeluxeBeatmaps => Ensured(owned).Count;
    public Grade? GradeToAddSongToBox => gameConfig.DeluxeModeSettings.RequiredGradeToUnlockDeluxeBeatmap;

    public bool IsValidDeluxeBeatmap(BeatmapTemplate? beatmap) => GetCampaignVersion(beatmap) != null;
    public bool IsDeluxeBeatmapUnlockable(BeatmapTemplate? deluxeBeatmap) =>
        deluxeBeatmap != null && UnlockableDeluxeBeatmaps.Contains(deluxeBeatmap);
    public bool IsUnlockableInFuture(BeatmapTemplate? beatmap) => beatmap != null && DeluxeBeatmapsUnlockableInFuture.Contains(beatmap);

    /// <summary>Whether the player owns the song, but hasn't played it well enough yet to get its deluxe chart.</summary>
    public bool CanEarnDeluxeVersionOf(BeatmapTemplate? beatmap) =>
        userBeatmaps.IsOwned(beatmap) && IsUnlockableInFuture(GetDeluxeVersion(beatmap));

    public BeatmapTemplate? GetCompanionVersion(BeatmapTemplate? beatmap) => Usage.GetCompanion(beatmap);
    public BeatmapTemplate? GetDeluxeVersion(BeatmapTemplate? campaignBeatmap) =>
        campaignBeatmap.GetBeatmapType() == BeatmapVariantType.Regular ? GetCompanionVersion(campaignBeatmap) : null;
    public BeatmapTemplate? GetCampaignVersion(BeatmapTemplate? deluxeBeatmap) =>
        deluxeBeatmap.GetBeatmapType() == BeatmapVariantType.Promode ? GetCompanionVersion(deluxeBeatmap) : null;
    public BeatmapTemplate? GetDeluxeVersion(BeatmapVariant? variant) =>
        variant is { BeatmapType: BeatmapVariantType.Regular }
        ? GetDeluxeVersion(Usage.CampaignBeatmaps.Find(beatmap => beatmap.GetBeatmapVariant()?.id == variant.id))
        : null;

    /// <summary>
    /// Whether deluxe charts are available to the player. They never are without a configured grade. This is checked separately, since a
    /// missing condition counts as met.
    /// </summary>
    public bool IsDeluxeFeatureUnlocked() =>
        featureUnlocked ??= GradeToAddSongToBox != null && requirements.IsRequirementsMet(gameConfig.DeluxeModeSettings.FeatureUnlocksAt);

    public bool CalculateCanDeluxeVersionBeUnlocked(BeatmapTO? campaignBeatmapTO) =>
        campaignBeatmapTO?.HighestGrade is { } grade && grade.rank >= (GradeToAddSongToBox?.rank ?? 0);

    public int GetNumDeluxeSongsLeftToUnlock() =>
        IsDeluxeFeatureUnlocked() ? UnlockableDeluxeBeatmaps.Count + DeluxeBeatmapsUnlockableInFuture.Count : 0;

    public int CalcualteNumDeluxeCards() => userCases.GetCardCountForCase(gameConfig.DeluxeModeSettings.deluxeCase);

    public void EnsureInitialised()
    {
        if (usage == null) Initialise();
    }

    public void Initialise()
    {
        unlockable.Clear();
        unlockableInFuture.Clear();
        owned.Clear();
        usage = DeluxeBeatmapDataUsage.Create(campaignSongs.AllUserPlayableBeatmaps.Beatmaps);
        usage.LogIssues();
        if (!featureFlags.DeluxeModeEnabled) return;
        foreach (var beatmap in usage.CampaignBeatmaps) TestAndAddIfCampaignBeatmapDeluxeVersionCanBeCollected(beatmap);
    }

    public void Cmd_SongUnlocked(BeatmapTemplate beatmap)
    {
        EnsureInitialised();
        unlockable.Remove(beatmap);
        unlockableInFuture.Remove(beatmap);
        TestAndAddIfCampaignBeatmapDeluxeVersionCanBeCollected(beatmap);
    }

    /// <summary>
    /// Refreshes boxes, cases and bundles if the play has made a deluxe chart collectable, since they may hold it from now on.
    /// </summary>
    public void Cmd_HandleRhythmGameEnded(RhythmGameEndedEvent evt)
    {
        EnsureInitialised();
        var canCollect = TestAndAddIfCampaignBeatmapDeluxeVersionCanBeCollected(evt.BeatmapTemplate);
        RefreshIfLocked();
        if (!canCollect) return;
        casesSystem.ClearCaches();
        liveOpsBundlesSystem.Cmd_NewDeluxeSongsAdded();
        gachaBoxSystem.Cmd_RefreshNextGachaBox();
        campaignGachaBoxesSystem.Cmd_EnsureGachaBoxesAreValid();
    }

    public void Cmd_NewVenueUnlocked()
    {
        EnsureInitialised();
        RefreshIfLocked();
    }

    public void RefreshFeatureUnlockStatus()
    {
        var wasUnlocked = featureUnlocked == true;
        featureUnlocked = null;
        if (!wasUnlocked && IsDeluxeFeatureUnlocked()) Initialise();
    }

    public void PopulateCollectAnalytics(MorvicAnalyticEvent evt) =>
        evt.Add(OwnedDeluxeBeatmapsInUserCampaign, NumOwnedDeluxeBeatmaps).Add(DeluxeCardsBalance, CalcualteNumDeluxeCards());

    public void PopulateFullBalanceAnalytics(MorvicAnalyticEvent evt) => evt
        .Add(AllDeluxeBeatmapsInUserCampaign, DeluxeBeatmapsList.Count)
        .Add(UnlockedDeluxeBeatmapsInUserCampaign, UnlockableDeluxeBeatmaps.Count)
        .Add(OwnedDeluxeBeatmapsInUserCampaign, NumOwnedDeluxeBeatmaps)
        .Add(DeluxeModeUnlocked, IsDeluxeFeatureUnlocked())
        .Add(DeluxeCardsBalance, CalcualteNumDeluxeCards());

    public void PopulateRhythmGameEndedAnalytics(MorvicAnalyticEvent evt) =>
        evt.Add(UnlockedDeluxeBeatmapsInUserCampaign, UnlockableDeluxeBeatmaps.Count);

    void RefreshIfLocked()
    {
        if (!IsDeluxeFeatureUnlocked()) RefreshFeatureUnlockStatus();
    }

    /// <summary>Adds the song's deluxe chart to the list for its state: owned, collectable, or collectable later.</summary>
    /// <returns>Whether the chart can be collected now.</returns>
    bool TestAndAddIfCampaignBeatmapDeluxeVersionCanBeCollected(BeatmapTemplate? beatmap)
    {
        if (!IsDeluxeFeatureUnlocked()) return false;
        var deluxe = beatmap.GetBeatmapType() == BeatmapVariantType.Promode ? beatmap : GetDeluxeVersion(beatmap);
        if (deluxe == null) return false;
        var isOwned = userBeatmaps.IsOwned(deluxe);
        var canCollect = !isOwned && CalculateCanDeluxeVersionBeUnlocked(userBeatmaps.GetOwnedBeatmap(beatmap));
        if (canCollect) unlockableInFuture.Remove(deluxe);
        var beatmaps =
            isOwned ? owned
            : canCollect ? unlockable
            : unlockableInFuture;
        if (!beatmaps.Contains(deluxe)) beatmaps.Add(deluxe);
        return canCollect;
    }

    List<BeatmapTemplate> Ensured(List<BeatmapTemplate> beatmaps)
    {
        EnsureInitialised();
        return beatmaps;
    }
}
