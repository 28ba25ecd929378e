namespace Kestrine.Rules.Boxes;

/// <summary>
/// Finds out which songs each case can still give, and so whether cards for the case may be drawn. Results are cached until something
/// changes.
/// </summary>
public sealed class CasesSystem
{
    public enum CaseStateUI { CanAdd = 0, AllSongsOwned = 1, SongsNotAvailableYet = 2, ErrorInvalid = 3 }

    /// <summary>A song, and the venue on the star road that unlocks it.</summary>
    public readonly record struct BeatmapAndUnlockData(BeatmapTemplate Beatmap, VenueUnlockInfo? UnlockInfo);

    public sealed class CaseUnlockData
    {
        public CaseStateUI CaseStateForUI { get; internal set; } = CaseStateUI.ErrorInvalid;
        /// <summary>Whether the lists are in the order in which they are shown.</summary>
        public bool DataSortedForUI { get; internal set; }
        public List<BeatmapAndUnlockData> AvailableSongs { get; } = [];
        public List<BeatmapAndUnlockData> LockedSongsForUI { get; } = [];
        public List<BeatmapAndUnlockData> InCurrentRecordBoxAndOwned { get; } = [];
        /// <summary>The available songs without those that another box or a purchase promises.</summary>
        public List<BeatmapAndUnlockData> AvailableSongsWithAllocatedRemoved { get; internal set; } = [];
        /// <summary>Where on the star road the next songs for this case are unlocked.</summary>
        public VenueUnlockInfo? FirstLockedSongAvailableForUI { get; internal set; }
        public bool CanAddMoreCards { get; internal set; }
    }

    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly UserRandoms userRandoms = null!;
    [Inject] readonly UserCases userCases = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly UserLikedBeatmaps likedBeatmaps = null!;
    [Inject] readonly UserFtueFlags ftueFlags = null!;
    [Inject] readonly IPromisedSongs promisedSongs = null!;
    [Inject] readonly CampaignSongsSystem campaignSongs = null!;
    [Inject] readonly CampaignGachaBoxesSystem campaignGachaBoxes = null!;
    [Inject] readonly StarMilestoneGachaBoxSystem starMilestoneGachaBoxes = null!;
    [Inject] readonly DeluxeBeatmaps deluxeBeatmaps = null!;
    [Inject] readonly BeatmapPickerSystem beatmapPicker = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly IMorvicEventDispatcher events = null!;

    readonly Dictionary<CaseTemplate, CaseUnlockData> cache = [];

    public void OnSessionStarted()
    {
        // The session start may have replaced boxes, and with them the songs that they promise.
        cache.Clear();
        foreach (var caseTemplate in gameConfig.CaseSettings.allCardBoxes) GetAllUnlockData(caseTemplate);
    }

    /// <summary>Null for a case without a card.</summary>
    public CaseUnlockData? GetAllUnlockData(CaseTemplate? caseTemplate)
    {
        if (caseTemplate?.card is not { } card) return null;
        if (cache.TryGetValue(caseTemplate, out var data)) return data;
        // The data is cached before it is filled, since filling it may request the same data again.
        data = new();
        cache[caseTemplate] = data;
        Fill(data, caseTemplate, card);
        return data;
    }

    public CaseStateUI GetCaseStateForUI(CaseTemplate? caseTemplate) =>
        GetAllUnlockData(caseTemplate)?.CaseStateForUI ?? CaseStateUI.ErrorInvalid;
    public bool CanGetMoreCasesOfType(CaseTemplate? caseTemplate) => GetAllUnlockData(caseTemplate)?.CanAddMoreCards == true;

    /// <summary>Whether more of these cards may be given. For a wild card, at least one of its cases must be able to use more.</summary>
    public bool CanGetMoreCardsOfType(CardTemplate? cardTemplate) =>
        cardTemplate?.CaseChoices is { Length: > 0 } choices
            ? choices.Any(CanGetMoreCasesOfType) : CanGetMoreCasesOfType(GetCaseForCard(cardTemplate));

    public CaseTemplate? GetCaseForCard(CardTemplate? card) =>
        card == null ? null : Array.Find(gameConfig.CardBoxes, box => box.card == card);

    public bool WillUnlockCaseAfterAddingCardCount(CardTemplate? cardTemplate, int amountToAdd) =>
        GetCaseForCard(cardTemplate) is { } box
            && userCases.GetCardCountForCase(box) + amountToAdd >= userCases.GetCardCountRequiredToOpenCase(box);

    public void Cmd_SongUnlocked() => ClearCaches();
    public void Cmd_NewStarMilestoneUnlocked() => ClearCaches();
    public void Cmd_CampaignGachaBoxFilled() => ClearCaches();
    public void Cmd_RefreshAfterSongAllocation() => ClearCaches();
    public void Cmd_NewDeluxeSongsAdded() => ClearCaches();

    public void ClearCaches()
    {
        cache.Clear();
        events.Dispatch(new CaseSystemCacheClearedEvent());
    }

    /// <summary>Drops the cached data of a wishlist case, since liking a song doesn't clear the cache.</summary>
    public void ClearCacheIfRequiredToView(CaseTemplate? caseTemplate)
    {
        if (caseTemplate?.card is { GiveLikedSong: true }) cache.Remove(caseTemplate);
    }

    /// <summary>For developers: makes all cases, or only the given ones, accept more cards.</summary>
    public void DebugTesting_SetAll_CanAddMoreCards(IReadOnlyCollection<CaseTemplate>? casesToMarkAddable = null)
    {
        foreach (var caseTemplate in gameConfig.CaseSettings.allCardBoxes)
            if (GetAllUnlockData(caseTemplate) is { } data) data.CanAddMoreCards = casesToMarkAddable?.Contains(caseTemplate) ?? true;
    }

    void Fill(CaseUnlockData data, CaseTemplate caseTemplate, CardTemplate card)
    {
        if (!requirements.IsRequirementsMet(caseTemplate.requirement) && !ftueFlags.IsSkipTutorialFlagSet())
        {
            data.CaseStateForUI = CaseStateUI.SongsNotAvailableYet;
            if (Requirements.GetRequirementOfType<RequireStarMilestone>(caseTemplate.requirement)?.starMilestone is { } milestone)
                data.FirstLockedSongAvailableForUI = new()
                {
                    Milestone = milestone,
                    Venue = milestone.GetVenue(),
                    StarsRequired = milestone.starsRequired,
                };
        }
        else if (card.currency != null) SetState(data, canAdd: true);
        else if (card.GiveLikedSong)
        {
            SetState(data, campaignSongs.FindIfAnyUnownedBeatmapsInUserCampaign());
            data.AvailableSongs.AddRange(
                likedBeatmaps.GetLikedBeatmaps().Where(beatmap => !userBeatmaps.IsOwned(beatmap)).Select(WithoutInfo));
        }
        else if (card.GiveDeluxeSong)
        {
            data.AvailableSongs.AddRange(deluxeBeatmaps.UnlockableDeluxeBeatmaps.Select(WithoutInfo));
            data.AvailableSongsWithAllocatedRemoved = data.AvailableSongs;
            SetState(data, data.AvailableSongs.Count > 0);
        }
        else if (caseTemplate.gachaBoxToGenerate?.BeatmapPicker is { } picker
            && picker.SelectionGroups.Exists(group => group.CuratedSongs.Length > 0))
            PopulateUnlockDataFromCuratedBox(data, picker);
        else
            PopulateUnlockDataFromCampaign(data, card);
    }

    void PopulateUnlockDataFromCuratedBox(CaseUnlockData data, BeatmapPickerTemplate picker)
    {
        // Doesn't advance the profile's seed: looking at a case mustn't change the next draw.
        var selection = beatmapPicker.Evaluate(picker, new MorvicRandom(unchecked(userRandoms.GetCurrentRandomGachaSeed() + 1)), null);
        data.AvailableSongs.AddRange(selection.beatmapPool.Select(beatmap =>
            new BeatmapAndUnlockData(beatmap, campaignSongs.FindUnlockInfoForBeatmap(beatmap))));
        data.AvailableSongsWithAllocatedRemoved = data.AvailableSongs.FindAll(song => !selection.beatmaps.Contains(song.Beatmap));
        data.DataSortedForUI = true;
        data.CaseStateForUI = CaseStateUI.CanAdd;
        data.CanAddMoreCards = data.AvailableSongsWithAllocatedRemoved.Count > 0;
    }

    void PopulateUnlockDataFromCampaign(CaseUnlockData data, CardTemplate card)
    {
        var beatmaps = campaignSongs.AllBeatmapsInUserCampaign;
        for (var i = 0; i < beatmaps.Length; i++)
        {
            if (!Matches(card, beatmaps[i])) continue;
            BeatmapAndUnlockData song = new(beatmaps[i], campaignSongs.FindUnlockInfoForCampaignBeatmapAtIndex(i));
            // Ownership is checked first: the player may own songs of a venue that isn't reached yet, and these don't count as locked.
            if (userBeatmaps.IsOwned(song.Beatmap)) data.InCurrentRecordBoxAndOwned.Add(song);
            else if (i >= campaignSongs.NumCampaignSongsInUserRank) data.LockedSongsForUI.Add(song);
            else data.AvailableSongs.Add(song);
        }
        data.FirstLockedSongAvailableForUI = data.LockedSongsForUI.FirstOrDefault().UnlockInfo;
        data.CaseStateForUI =
            data.AvailableSongs.Count > 0 ? CaseStateUI.CanAdd
            : data.InCurrentRecordBoxAndOwned.Count > 0 ? CaseStateUI.AllSongsOwned
            : CaseStateUI.SongsNotAvailableYet;

        HashSet<BeatmapTemplate> promised =
            [.. campaignGachaBoxes.GetBeatmapsFromActiveSlots(), .. starMilestoneGachaBoxes.GetStarRoadBeatmaps(),
                .. promisedSongs.GetAllTrackedBeatmaps()];
        data.AvailableSongsWithAllocatedRemoved = data.AvailableSongs.FindAll(song => !promised.Contains(song.Beatmap));
        data.CanAddMoreCards = data.AvailableSongsWithAllocatedRemoved.Count > 0;
    }

    static void SetState(CaseUnlockData data, bool canAdd)
    {
        data.CaseStateForUI = canAdd ? CaseStateUI.CanAdd : CaseStateUI.AllSongsOwned;
        data.CanAddMoreCards = canAdd;
    }

    static BeatmapAndUnlockData WithoutInfo(BeatmapTemplate beatmap) => new(beatmap, null);

    /// <summary>Whether the song has the genre or the difficulty that the card stands for.</summary>
    static bool Matches(CardTemplate card, BeatmapTemplate beatmap) =>
        card.songTag is { } tag && beatmap.Song?.GenreTags.Contains(tag) == true
        || card.difficulty is { } difficulty && beatmap.GetDifficulty() == difficulty;
}
