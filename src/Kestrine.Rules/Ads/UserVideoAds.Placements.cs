/*
 * Decides for each placement from the active profile's settings, a requirement and, for four of
 * them, a counter state saved in Data. The CanShow properties only ask, and are false without an
 * active profile. After an ad, the matching AdWatched method counts it against the interval and
 * gives out what belongs to it. Event ads have no counter state here: the running event or the
 * caller supplies what was used so far.
 */
namespace Kestrine.Rules.Ads;

// Where an ad may be shown now. Most placements have a cooldown after each ad, and a limit per day or session.
public sealed partial class UserVideoAds
{
    public bool CanShowPostResultsAd =>
        ActiveVideoAdsProfile?.resultsSettings is { } settings
        && CanShow(Data.ResultsAdIntervalState!, settings.cooldownSettings, settings.canShowRequirement);
    public bool CanShowStartSongAd =>
        ActiveVideoAdsProfile?.startSongSettings is { } settings
        && CanShow(Data.StartSongAdIntervalState!, settings.cooldownSettings, settings.canShowRequirement);
    public bool CanShowContinueGameplayAd =>
        ActiveVideoAdsProfile?.continueGameplaySettings is { } settings
        && CanShow(Data.ContinueGameplayAdIntervalState!, settings.cooldownSettings, settings.canShowRequirement);
    public bool CanShowCampaignBoxSpeedupAd =>
        ActiveVideoAdsProfile?.boxSpeedupSettings is { } settings
        && CanShow(Data.CampaignBoxSpeedupAdIntervalState!, settings.cooldownSettings, settings.canShowRequirement);

    public bool Cmd_PostResultsAdWatched() =>
        Cmd_UpdatedBasedOnInterval(Data.ResultsAdIntervalState!, ActiveVideoAdsProfile?.resultsSettings?.cooldownSettings);
    public bool Cmd_StartSongAdWatched() =>
        Cmd_UpdatedBasedOnInterval(Data.StartSongAdIntervalState!, ActiveVideoAdsProfile?.startSongSettings?.cooldownSettings);

    /// <summary>
    /// A placement without a cooldown template can't be shown, as null counts as not available and
    /// not as unlimited.
    /// </summary>
    public bool CanShowBasedOnInterval(CounterIntervalStateTO state, CounterIntervalTemplate? template) =>
        template != null && counters.CalculateAvailableAtTime(state, template, time.Timestamp);

    /// <summary>
    /// Checks before it counts, so an ad beyond the limit leaves the state unchanged and gives
    /// false. The check also rules out a null template for the second call.
    /// </summary>
    public bool Cmd_UpdatedBasedOnInterval(CounterIntervalStateTO state, CounterIntervalTemplate? template) =>
        CanShowBasedOnInterval(state, template) && counters.Cmd_IncreaseCount(state, template!, time.Timestamp);

    // Continuing after a fail

    public bool ContinueGameplayForFreeAvailable => Data.continueGameplayForFreeAvailable;

    /// <summary>Lets the player continue after watching the ad, even if a limit was reached in the meantime.</summary>
    public bool Cmd_ContinueGameplayAdWatched()
    {
        if (ActiveVideoAdsProfile?.continueGameplaySettings is not { } settings) return false;
        // The result is dropped on purpose: it only tells whether the ad was counted, and the
        // player gets the free attempt either way.
        Cmd_UpdatedBasedOnInterval(Data.ContinueGameplayAdIntervalState!, settings.cooldownSettings);
        return Data.continueGameplayForFreeAvailable = true;
    }

    /// <summary>
    /// Must be called when the free attempt is used, or it stays available until the next session
    /// starts.
    /// </summary>
    public void Cmd_UseContinueGameplayForFree() => Data.continueGameplayForFreeAvailable = false;

    /// <summary>
    /// A beatmap type without its own set is allowed here, while GetContinueGameplayOverride gives
    /// false for it. DoesVariantSetHaveContinueGameplayOverride tells the two cases apart.
    /// </summary>
    public bool IsContinueGameplayAvailableForBeatmapType(BeatmapVariantType type) => FindVariantSet(type)?.enabled ?? true;
    public bool DoesVariantSetHaveContinueGameplayOverride(BeatmapVariantType type) => FindVariantSet(type) != null;
    public bool GetContinueGameplayOverride(BeatmapVariantType type) => FindVariantSet(type)?.enabled ?? false;

    // Ads that shorten a box's countdown

    public VideoAdsCampaignBoxSpeedupGlobalSettings? CampaignBoxSpeedupGlobalSettings =>
        gameConfig.VideoAdsSettings.campaignBoxSpeedupGlobalSettings;

    /// <summary>
    /// Checks whether this box qualifies, with the comparer from the settings deciding how its
    /// countdown is held against boxDurationToShowOn. Cooldown and limits are left to
    /// CanShowCampaignBoxSpeedupAd.
    /// </summary>
    public bool CampaignBoxSpeedupRequirementsPass(GachaBoxTemplate? box) =>
        box != null && CampaignBoxSpeedupGlobalSettings is { } global
        && ActiveVideoAdsProfile?.boxSpeedupSettings is { enabled: true } settings
        && requirements.IsRequirementsMet(settings.canShowRequirement)
        && ComparisonUtils.Compare(global.boxDurationToShowOnComparer, box.CampaignBoxCountdownDuration, global.boxDurationToShowOn);

    public bool Cmd_CampaignBoxSpeedupAdWatched()
    {
        if (ActiveVideoAdsProfile?.boxSpeedupSettings is not { } settings || CampaignBoxSpeedupGlobalSettings is not { } global)
            return false;
        // The slot comes from the ad in progress, so this must run before Cmd_SetAdNotProgress
        // replaces that record.
        if (Data.VideoAdInProgress!.CampaignBoxSpeedupSlot is { } slot)
            campaignGachaBoxesSystem.Cmd_SpeedUpSlotFromVideoAd(slot, global.amountOfTimeToSkip);
        // Tells only whether the ad was counted. The box has been sped up by now, even if this is
        // false.
        return Cmd_UpdatedBasedOnInterval(Data.CampaignBoxSpeedupAdIntervalState!, settings.cooldownSettings);
    }

    // Events

    public bool CanShowSongChoiceEventAd =>
        ActiveVideoAdsProfile?.songChoiceEventSettings is { maxExtraTriesPerEvent: > 0 } settings
        && requirements.IsRequirementsMet(settings.canShowRequirement);

    /// <summary>Whether the player can get another attempt in this event by watching an ad.</summary>
    public bool SongChoiceEventRequirementsPass(LiveOpsSongShuffleEvent running) =>
        ActiveVideoAdsProfile?.songChoiceEventSettings is { enabled: true } settings
        && requirements.IsRequirementsMet(settings.canShowRequirement) && running.CanWatchVideoAd(settings);

    /// <param name="numAdsShown">How many ads were shown for this event since its songs were refreshed.</param>
    public bool TotaliserEventCanBoostByVideoAd(int numAdsShown) =>
        ActiveVideoAdsProfile?.liveOpsTotaliserEventSettings is { enabled: true } settings
        && numAdsShown < settings.numBonusPointAdsPerSongRefresh && requirements.IsRequirementsMet(settings.requirement);

    public bool TotaliserEventBoosterVideoAdOffered() => Data.TotaliserEventBoosterVideoAdOffered;
    /// <summary>
    /// Saves the answer of this moment. Later changes to the requirements don't affect it until it
    /// is updated, or until it is reset by the audit command or a new session.
    /// </summary>
    public void Cmd_UpdateTotaliserEventBoosterOffered(int numAdsShown) =>
        Data.TotaliserEventBoosterVideoAdOffered = TotaliserEventCanBoostByVideoAd(numAdsShown);
    public void Cmd_ResetTotaliserEventBoosterOffered() => Data.TotaliserEventBoosterVideoAdOffered = false;

    bool CanShow(CounterIntervalStateTO state, CounterIntervalTemplate? template, RequirementTemplate? requirement) =>
        requirements.IsRequirementsMet(requirement) && CanShowBasedOnInterval(state, template);

    /// <summary>
    /// Null entries in the list are skipped, and if a type appears twice, the first set counts.
    /// </summary>
    VideoAdsContinueGameplayBeatmapVariantSet? FindVariantSet(BeatmapVariantType type) =>
        ActiveVideoAdsProfile?.continueGameplaySettings?.beatmapVariantSets.FirstOrDefault(set => set?.beatmapVariantType == type);
}
