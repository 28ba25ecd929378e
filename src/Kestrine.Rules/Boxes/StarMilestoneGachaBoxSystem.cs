namespace Kestrine.Rules.Boxes;

/// <summary>
/// Creates the box of a star milestone when the player reaches the milestone, replaces the box if it has nothing left to give, and gives
/// its contents.
/// </summary>
public sealed class StarMilestoneGachaBoxSystem
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly UserStarMilestoneGachaBoxes boxes = null!;
    [Inject] readonly UserStarMilestones userStarMilestones = null!;
    [Inject] readonly UserRandoms userRandoms = null!;
    [Inject] readonly GachaBoxSystem gachaBoxSystem = null!;
    [Inject] readonly CardGachaBoxSystem cardGachaBoxes = null!;
    [Inject] readonly CampaignGachaBoxesSystem campaignGachaBoxes = null!;
    [Inject] readonly CampaignSongsSystem campaignSongs = null!;
    [Inject] readonly BeatmapPickerSystem beatmapPicker = null!;
    [Inject] readonly IUnlockSongProcess unlockSongProcess = null!;
    [Inject] readonly IRewardSystem rewardSystem = null!;

    public void Cmd_ReachedStarMilestone(StarMilestoneTemplate? milestone) => Cmd_GenerateAndStoreGachaBox(milestone);

    /// <returns>Whether the box was missing, and has been generated.</returns>
    public bool Cmd_EnsureRewardsGeneratedForMilestone(StarMilestoneTemplate? milestone)
    {
        if (HasGachaBoxReward(milestone)) return false;
        Cmd_GenerateAndStoreGachaBox(milestone);
        return true;
    }

    public void Cmd_OnSessionStarted() => Cmd_CheckExistingBoxesAreValid();
    public void Cmd_RefreshOnSongUnlocked() => Cmd_CheckExistingBoxesAreValid();
    public void Cmd_StartedCampaignBoxUnlocking() => Cmd_CheckExistingBoxesAreValid();
    public void Cmd_VenueUnlocked() => Cmd_CheckExistingBoxesAreValid();
    public void Cmd_RefreshAfterSongAllocation() => Cmd_CheckExistingBoxesAreValid();

    /// <summary>
    /// Redraws the songs of stored boxes if the player has won them elsewhere. Replaces a box that still has nothing to give.
    /// </summary>
    public void Cmd_CheckExistingBoxesAreValid()
    {
        foreach (var entry in boxes.GetBoxData())
        {
            if (GachaBoxValid(entry.gachaBox)) continue;
            if (entry.gachaBox is { beatmapSelection: { } selection, box.BeatmapPicker: { } picker })
                beatmapPicker.ReEvaluate(selection, picker, null, reEvaluateIfEmptyBeatmapList: false);
            if (!GachaBoxValid(entry.gachaBox)) Cmd_GenerateAndStoreGachaBox(entry.starMilestone);
        }
    }

    /// <summary>Whether the box has something to give, and the player can play all songs that it holds.</summary>
    public bool GachaBoxValid(GachaBoxTO? box) => gachaBoxSystem.HasSongToGiveFromGachaBoxTO(box)
        && box?.beatmapSelection?.beatmaps.TrueForAll(campaignSongs.AllUserPlayableBeatmaps.HasBeatmap) != false;

    public bool HasGachaBoxReward(StarMilestoneTemplate? milestone) => boxes.FindDataFromMilestone(milestone) != null;

    /// <summary>Whether the milestone's box, or a replacement for it, can be claimed.</summary>
    public bool GachaBoxCanBeClaimed(StarMilestoneTemplate? milestone) =>
        GachaBoxValid(boxes.GetGachaBoxFromMilestone(milestone)) || milestone?.reward is GachaBoxRewardTemplate reward
            && FindRewardToGive(reward) != null;

    /// <summary>
    /// The reward that a claim gives in place of a box that has nothing left to give. Null while the box has something, or may still get
    /// songs before the player reaches its milestone.
    /// </summary>
    public BaseRewardTemplate? FindReplacement(StarMilestoneTemplate milestone) =>
        milestone.reward is GachaBoxRewardTemplate reward && !GachaBoxValid(boxes.GetGachaBoxFromMilestone(milestone))
            && !MayHaveSongsByThen(milestone, reward.GachaBox)
            && FindRewardToGive(reward) is { } other && other != reward ? other : null;

    /// <summary>
    /// Whether there may be songs for the box by the time its milestone is reached: deluxe songs are earned on the way, new venues bring
    /// others, and songs in a slot may still move to the box.
    /// </summary>
    bool MayHaveSongsByThen(StarMilestoneTemplate milestone, GachaBoxTemplate? box) =>
        box != null && userStarMilestones.GetMilestoneStatus(milestone) == UserStarMilestones.MilestoneState.Locked
            && (box.TestIsDeluxeBox()
                || userStarMilestones.SortedVenueUnlockData.Any(venue => venue.StarsRequired <= milestone.starsRequired
                    && !userStarMilestones.WasGiven(venue.Milestone) && campaignSongs.CountSongsToWinInVenue(venue.Venue) > 0)
                || gachaBoxSystem.CreateBeatmapSelectionFromBoxTemplate(box, GenerateProfileInfoForStarMilestones(new MorvicRandom(0)))
                    ?.IsValid() == true);

    /// <summary>
    /// Gives the stored box, or its replacement. An empty box is only logged as a warning, since an error would restart the game.
    /// </summary>
    public void Cmd_GachaBoxClaimed(
        StarMilestoneTemplate? milestone, Transaction transaction, TransactionStep? parentStep, RewardSource rewardSource,
        RewardSystemOptions options)
    {
        var box = boxes.GetGachaBoxFromMilestone(milestone);
        if (box == null && HasGachaBoxReward(milestone))
            Logger.WarnWithCode("StarMilestoneGachaBoxSystem", ErrorCodes.StarMilestoneGachaBoxSystem_NoGachaBoxTOWhenOpening,
                "Claimed a gacha box reward and there was no TO inside.");
        var isValid = GachaBoxValid(box);

        // The box is removed before anything is given, since winning a song redraws the songs of all stored boxes.
        boxes.Cmd_GachaBoxClaimed(milestone);

        if (isValid && box!.box!.PopulationSetting != GachaBoxPopulationSettingType.WhenOpened)
        {
            GachaBoxRewardTO reward = new(box.Root) { Source = rewardSource, GachaBox = box };
            rewardSystem.AddRewardFromTO(reward, transaction, parentStep, options, rewardSource);
            return;
        }
        if (isValid && OpenNow(box!, transaction)) return;
        if (milestone?.reward is GachaBoxRewardTemplate boxReward && FindRewardToGive(boxReward) is { } other)
            rewardSystem.AddRewardFromTemplate(other, transaction, parentStep, options, rewardSource);
    }

    public void Cmd_ForgetGachaBoxesAboveMyStar(int starCurrency) => boxes.Cmd_ForgetAbove(starCurrency);

    public List<BeatmapTemplate> GetStarRoadBeatmaps() =>
        [.. boxes.GetBoxData().SelectMany(entry => entry.gachaBox?.beatmapSelection?.beatmaps ?? [])];

    void Cmd_GenerateAndStoreGachaBox(StarMilestoneTemplate? milestone)
    {
        if (milestone?.reward is not GachaBoxRewardTemplate { GachaBox: { } template } || userStarMilestones.WasGiven(milestone)) return;
        var box = Generate(template);
        if (box == null && template.TestIsVenueBox() && gameConfig.StarMilestoneConfig.VenueGachaBoxFallbackBox is { } fallback)
            box = Generate(fallback);
        if (box != null) boxes.Cmd_StoreGachaBox(milestone, box);
    }

    GachaBoxTO? Generate(GachaBoxTemplate template) =>
        gachaBoxSystem.GenerateGachaBox(
            template, forceValid: true, GenerateProfileInfoForStarMilestones(new MorvicRandom(userRandoms.GetNextRandomGachaSeed())));

    /// <summary>
    /// Determines which songs may be drawn for a milestone. Songs of a slot whose countdown hasn't begun are included: the slot loses them
    /// if they are drawn.
    /// </summary>
    CampaignGachaBoxSetupProfileInfo GenerateProfileInfoForStarMilestones(MorvicRandom gachaRandom)
    {
        List<BeatmapTemplate> allocated =
            [.. GetStarRoadBeatmaps(), .. campaignGachaBoxes.GetBeatmapsFromCountingDownSlots(),
                .. gachaBoxSystem.GetBeatmapsReservedByPurchases()];
        HashSet<BeatmapTemplate> taken = [.. allocated];
        return new()
        {
            campaignBeatmaps = [.. campaignSongs.AllBeatmapsInUserCampaign.Where(beatmap => !taken.Contains(beatmap))],
            currentlyAllocatedBeatmaps = allocated,
            previouslyAllocatedGachaBoxes = [],
            gachaRandom = gachaRandom,
        };
    }

    bool OpenNow(GachaBoxTO box, Transaction transaction)
    {
        GachaBoxTransactionStep step = new(box);
        transaction.AddStep(step, null, transaction.Source);
        gachaBoxSystem.EvaluateGachaBoxBeatmaps(box);
        cardGachaBoxes.Cmd_PopulateCards(box, step, allowAutoClaim: true);
        cardGachaBoxes.SendChoiceAnalyticIfRequired(box, null, null);
        foreach (var beatmap in box.GetSongsToGive())
            unlockSongProcess.Cmd_UnlockSong(beatmap, BeatmapRewardSource.StarMilestone, transaction, step);
        if (box.IsRewardsPopulated()) return true;
        Logger.WarnWithCode("CampaignGachaBoxes", ErrorCodes.CampaignGachaBoxesNotReadyToOpen,
            "Box is set as Populate WhenOpened, however after populating it has no valid beatmaps/cards -", box.box?.idLabel);
        return false;
    }

    /// <summary>
    /// Returns the reward, or a replacement if its box has nothing left to give. Milestones have their own replacement for boxes of songs.
    /// </summary>
    public BaseRewardTemplate? FindRewardToGive(GachaBoxRewardTemplate reward)
    {
        if (rewardSystem.HasContentToBeRewarded(reward)) return reward;
        var fallback = CreateRewardInPlaceOfSongs(reward);
        return reward.GachaBox?.BeatmapPicker != null && rewardSystem.HasContentToBeRewarded(fallback)
            ? fallback : rewardSystem.TryCreateReplacementRewardTemplate(reward);
    }

    public GachaBoxRewardTemplate CreateRewardInPlaceOfSongs(GachaBoxRewardTemplate reward) =>
        new(reward.Root) { GachaBox = gameConfig.StarMilestoneConfig.VenueGachaBoxFallbackBox };
}
