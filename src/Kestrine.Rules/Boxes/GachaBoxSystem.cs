namespace Kestrine.Rules.Boxes;

/// <summary>
/// Makes boxes: decides which comes next, and draws what is in it. Every draw takes its seed from the profile, so that server and device
/// open the same box; mere checks use a fixed seed and don't advance the profile's counters.
/// </summary>
public sealed partial class GachaBoxSystem
{
    [Inject] readonly IMorvicDiContainer container = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly UserGachaBoxes userGachaBoxes = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly UserRandoms userRandoms = null!;
    [Inject] readonly UserCampaignGachaBoxSlots slots = null!;
    [Inject] readonly IPromisedSongs promisedSongs = null!;
    [Inject] readonly CampaignGachaBoxesSystem campaignGachaBoxes = null!;
    [Inject] readonly CampaignSongsSystem campaignSongs = null!;
    [Inject] readonly CardGachaBoxSystem cardGachaBoxes = null!;
    [Inject] readonly BeatmapPickerSystem beatmapPicker = null!;
    [Inject] readonly DeluxeBeatmaps deluxeBeatmaps = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly IRewardSystem rewardSystem = null!;

    public void Cmd_RefreshNextGachaBox() => userGachaBoxes.Data.nextGachaBox = CalculateNextCampaignGachaBox();

    public void Cmd_RefreshAfterSongAllocation() => Cmd_RefreshNextGachaBox();

    /// <summary>Uses the current seed without advancing it, so that a second call gives the same songs.</summary>
    public GachaBoxTO? CalculateNextCampaignGachaBox() =>
        CalculateNextCampaignGachaBox(GenerateCampaignGachaBoxSetupProfileInfo(new MorvicRandom(userRandoms.GetCurrentRandomGachaSeed())));

    /// <summary>
    /// Returns the box with the highest priority that is due. If none is due, returns the one with the lowest priority that may come early.
    /// </summary>
    public GachaBoxTO? CalculateNextCampaignGachaBox(CampaignGachaBoxSetupProfileInfo profileInfo)
    {
        var priority = gameConfig.GachaBoxSettings.GachaBoxPriority;
        return FirstOf(priority, forceValid: false) ?? FirstOf(priority.Where(box => !box.DisableForcePick).Reverse(), forceValid: true);

        GachaBoxTO? FirstOf(IEnumerable<GachaBoxTemplate> boxes, bool forceValid)
        {
            foreach (var box in boxes)
                if (GenerateGachaBox(box, forceValid, profileInfo) is { } generated
                    && (!IsFilledLater(box) || HasSongToGiveFromGachaBox(box)))
                    return generated;
            return null;
        }
    }

    /// <summary>
    /// Returns a box to replace one that the player already waits for. While songs are left to win, the new box holds its songs from the
    /// start, and can be opened even if the player has liked no songs.
    /// </summary>
    public GachaBoxTO? CalculateGachaBoxInPlaceOf(GachaBoxTemplate box)
    {
        var profileInfo = GenerateCampaignGachaBoxSetupProfileInfo(new MorvicRandom(userRandoms.GetCurrentRandomGachaSeed()));
        foreach (var other in gameConfig.GachaBoxSettings.GachaBoxPriority.Where(other => !other.DisableForcePick).Prepend(box))
            if (other.BeatmapPicker != null && !IsFilledLater(other)
                && GenerateGachaBox(other, forceValid: true, profileInfo) is { } generated)
                return generated;
        return CalculateNextCampaignGachaBox();
    }

    /// <summary>Creates the box that a reward names, whether it is due or not.</summary>
    public GachaBoxTO? GenerateGachaBox(GachaBoxTemplate box) =>
        GenerateGachaBox(box, new MorvicRandom(userRandoms.GetNextRandomGachaSeed()));

    public GachaBoxTO? GenerateGachaBox(GachaBoxTemplate box, MorvicRandom gachaRandom) =>
        GenerateGachaBox(box, forceValid: true, GenerateCampaignGachaBoxSetupProfileInfo(gachaRandom));

    /// <param name="forceValid">Whether the box may come before it is due. Even then, it must have something to give.</param>
    public GachaBoxTO? GenerateGachaBox(GachaBoxTemplate box, bool forceValid, CampaignGachaBoxSetupProfileInfo profileInfo)
    {
        if (!IsDue(box, profileInfo) && !forceValid) return null;
        GachaBoxTO gachaBox = new(box.Root) { box = box, beatmapSelection = box.BeatmapPicker == null ? null : new(box.Root) };
        if (IsFilledLater(box)) return gachaBox;
        EvaluateGachaBoxBeatmaps(gachaBox, profileInfo, CreateEvaluatorForGachaBox(box));
        return slots.GachaBoxValid(gachaBox, checkForBeatmapsInActiveSlots: false) ? gachaBox : null;
    }

    public CampaignGachaBoxSetupProfileInfo GenerateCampaignGachaBoxSetupProfileInfo() =>
        GenerateCampaignGachaBoxSetupProfileInfo(new MorvicRandom(userRandoms.GetNextRandomGachaSeed()));

    public CampaignGachaBoxSetupProfileInfo GenerateCampaignGachaBoxSetupProfileInfo(MorvicRandom gachaRandom)
    {
        CalculateCampaignSongsAndAllocatedSongs(out var campaignBeatmaps, out var allocatedBeatmaps);
        return new()
        {
            campaignBeatmaps = campaignBeatmaps,
            currentlyAllocatedBeatmaps = allocatedBeatmaps,
            previouslyAllocatedGachaBoxes = userGachaBoxes.Data.previouslyOpenedGachaBoxes,
            gachaRandom = gachaRandom,
        };
    }

    /// <summary>Finds the campaign's songs that neither slots nor purchases have reserved, and the songs in slots.</summary>
    public bool CalculateCampaignSongsAndAllocatedSongs(
        out List<BeatmapTemplate> campaignBeatmaps, out List<BeatmapTemplate> allocatedBeatmaps)
    {
        allocatedBeatmaps = campaignGachaBoxes.GetBeatmapsFromActiveSlots();
        HashSet<BeatmapTemplate> taken = [.. allocatedBeatmaps, .. GetBeatmapsReservedByPurchases()];
        campaignBeatmaps = [.. campaignSongs.AllBeatmapsInUserCampaign.Where(beatmap => !taken.Contains(beatmap))];
        return true;
    }

    internal IReadOnlyList<BeatmapTemplate> GetBeatmapsReservedByPurchases() =>
        promisedSongs.HasAnyPendingPurchasingRewards() ? promisedSongs.GetAllTrackedBeatmaps() : [];

    public void EvaluateGachaBoxBeatmaps(GachaBoxTO gachaBox) =>
        EvaluateGachaBoxBeatmaps(gachaBox, new MorvicRandom(userRandoms.GetNextRandomGachaSeed()));

    public void EvaluateGachaBoxBeatmaps(GachaBoxTO gachaBox, MorvicRandom morvicRandom) =>
        EvaluateGachaBoxBeatmaps(
            gachaBox, GenerateCampaignGachaBoxSetupProfileInfo(morvicRandom), CreateEvaluatorForGachaBox(gachaBox.box));

    /// <summary>Draws the box's songs or cards. If no song can be drawn, the box keeps its previous ones.</summary>
    public void EvaluateGachaBoxBeatmaps(
        GachaBoxTO gachaBox, CampaignGachaBoxSetupProfileInfo profileInfo, IBeatmapRatingEvaluator? evaluator)
    {
        if (gachaBox.box?.BeatmapPicker is not { } picker)
        {
            cardGachaBoxes.Cmd_PopulateCards(gachaBox, null, allowAutoClaim: false);
            return;
        }
        var selection = beatmapPicker.Evaluate(picker, evaluator, profileInfo);
        if (selection.IsValid()) gachaBox.beatmapSelection = selection;
    }

    /// <summary>Draws songs for the box without storing them.</summary>
    public BeatmapSelectionTO? CreateBeatmapSelectionFromBoxTemplate(
        GachaBoxTemplate gachaBox, CampaignGachaBoxSetupProfileInfo profileInfo) =>
        gachaBox.BeatmapPicker is { } picker ? beatmapPicker.Evaluate(picker, CreateEvaluatorForGachaBox(gachaBox), profileInfo) : null;

    /// <summary>Every song that could have been in the box.</summary>
    public List<BeatmapTemplate> CalculateFullBeatmapPool(GachaBoxTO box)
    {
        if (box.box?.BeatmapPicker is not { } picker) return [];
        var profileInfo = GenerateCampaignGachaBoxSetupProfileInfo(new MorvicRandom(box.beatmapSelection?.seed ?? 0));
        var pool = picker.pool switch
        {
            BeatmapPoolType.AllCampaign => [.. campaignSongs.GetAllUserPlayableCampaignBeatmapsEnumerable()],
            BeatmapPoolType.Everything => [.. campaignSongs.AllUserPlayableBeatmaps.Beatmaps],
            _ => profileInfo.campaignBeatmaps,
        };
        var beatmaps = picker.SelectionGroups.SelectMany(group =>
            beatmapPicker.CalculateFullBeatmapPool(group, pool, profileInfo.currentlyAllocatedBeatmaps)).Distinct();
        // Songs of later venues are only drawn if earlier venues have too few, so only the candidates of this box are returned. Songs that
        // can't be won any more may have been removed from the candidates, and are returned as well.
        return picker.SelectionGroups.Exists(static group => group.LockedSongs) && box.beatmapSelection is { } drawn
            ? [.. beatmaps.Where(beatmap => drawn.beatmapPool.Contains(beatmap) || beatmapPicker.IsOwnedOrDisabledOrPendingIAP(beatmap))]
            : [.. beatmaps];
    }

    static bool IsFilledLater(GachaBoxTemplate box) => box.PopulationSetting == GachaBoxPopulationSettingType.WhenOpened;

    /// <summary>Returns the rating by which wishlist boxes prefer some songs to others. Null for other boxes.</summary>
    IBeatmapRatingEvaluator? CreateEvaluatorForGachaBox(GachaBoxTemplate? box) =>
        box.TestIsWishlistBox() ? container.CreateInstance<CampaignBeatmapRatingEvaluator>() : null;

    bool IsDue(GachaBoxTemplate box, CampaignGachaBoxSetupProfileInfo profileInfo)
    {
        if (box.Cadence.FirstOrDefault(definition => requirements.IsRequirementsMet(definition.Requirements)) is not { } definition)
            return false;
        var cadence = definition.Cadence;
        // The seed stays the same until the next slot gets its box, so that repeated checks give the same result.
        if (definition.CadenceRandomOffset != 0)
            cadence += new MorvicRandom(slots.Data.numBoxesAllocated).Range(
                -definition.CadenceRandomOffset, definition.CadenceRandomOffset + 1);
        return UserGachaBoxes.CalculateGachaBoxesSinceLast(
            profileInfo.previouslyAllocatedGachaBoxes, box, definition.CadenceCounterBoxes) >= cadence;
    }
}
