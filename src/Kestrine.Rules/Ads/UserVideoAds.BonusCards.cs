/*
 * Runs the offer as a state machine whose state, song count and box are saved in Data.
 * Cmd_SongEnded refreshes the state and counts songs while it is Active, until
 * CanChangeToCollectable is true. Cmd_GenerateCollectable then makes the box, and
 * Cmd_SetHasSeenBonusCardsReward makes the offer Collectable. A skipped or expired offer waits in
 * Skipped or Cooldown until a later song end leads back to Active.
 * Cmd_RefreshBonusCardsRewardState handles Disabled and NoReward, for when the offer is turned off
 * or no card could drop.
 */
namespace Kestrine.Rules.Ads;

// The offer to watch an ad for a card. It appears after a number of songs, and has a cooldown afterwards.
public sealed partial class UserVideoAds
{
    const int NoLimit = -1;

    [Inject] readonly GachaBoxSystem gachaBoxSystem = null!;
    [Inject] readonly CardGachaBoxSystem cardGachaBoxSystem = null!;

    VideoAdsBonusCardSettings? BonusCards => ActiveVideoAdsProfile?.bonusCardSettings;
    BonusCardsRewardState State => Data.BonusCardsState;

    public int BonusCardsSongProgressCount => Data.BonusCardsSongEndCount;
    /// <summary>
    /// Only an Active offer can pass. Songs beyond the needed number do no harm, as the count may
    /// be higher.
    /// </summary>
    public bool CanChangeToCollectable =>
        State == BonusCardsRewardState.Active && Data.BonusCardsSongEndCount >= (BonusCards?.numSongPlaysForBonusCards ?? 0);
    public bool CanCollectBonusRewards => State == BonusCardsRewardState.Collectable;
    public bool HasBonusCardsCollectableBoxInProgress => Data.BonusCardsGachaBoxInProgress != null;
    public bool CanRewardGiveBonusCardsRewards() => BonusCards?.gachaBox is { } box && cardGachaBoxSystem.CalculateCanDropAnyCard(box);
    public bool ShouldBonusCardsWidgetBeShownOnResultsScreen =>
        BonusCards is { resultsScreenWidgetEnabled: true } && State is BonusCardsRewardState.Active or BonusCardsRewardState.Collectable;
    public bool ShouldBonusCardsWidgetBeShownOnHomeScreen => BonusCards is { homeScreenWidgetEnabled: true } && CanCollectBonusRewards;

    // The daily limit of bonus cards

    public bool ShouldIncreaseUseCount => BonusCards?.allowedPerDay != NoLimit;
    /// <summary>
    /// With a limit of 3, use counts 0 to 2 pass. Without bonus card settings the limit counts as
    /// 0, so this is false.
    /// </summary>
    public bool UseCountOKForLeavingCooldown => !ShouldIncreaseUseCount || Data.BonusCardsUseCount < (BonusCards?.allowedPerDay ?? 0);
    public DateTime NextBonusCardUserCountResetTime => GetResetTimeFromTime(Data.TimeOfLastBonusCardsStateUseCountReset);
    public bool ShouldResetBonusCardsUseCount =>
        featureFlags.VideoAdsBonusCardsTimingV2 && time.Timestamp >= NextBonusCardUserCountResetTime;

    /// <summary>
    /// Finds the first reset strictly after the start. With a reset at 04:00, a start at 03:00
    /// gives 04:00 on the same day, but a start at exactly 04:00 gives 04:00 on the next day.
    /// </summary>
    public DateTime GetResetTimeFromTime(DateTime start)
    {
        var reset = start.Date + (BonusCards?.resetTimeOfDay ?? default);
        return reset > start ? reset : reset.AddDays(1);
    }

    public void Cmd_ResetBonusCardsUseCount()
    {
        Data.TimeOfLastBonusCardsStateUseCountReset = time.Timestamp;
        Data.BonusCardsUseCount = 0;
    }

    // The states of the bonus cards

    public bool HasEnoughTimePassedInBonusCardsState(TimeSpan span) => time.Timestamp - Data.TimeOfBonusCardsStateChange >= span;

    /// <summary>
    /// Restarts the clock for cooldowns and expiry, even if the state stays the same. A full reset
    /// also drops the box and the counted songs, but not the daily use count.
    /// </summary>
    public void Cmd_SetBonusCardState(BonusCardsRewardState state, bool resetEverything)
    {
        Data.BonusCardsState = state;
        Data.TimeOfBonusCardsStateChange = time.Timestamp;
        if (!resetEverything) return;
        Data.BonusCardsGachaBoxInProgress = null;
        Data.BonusCardsSongEndCount = 0;
    }

    public void Cmd_ExpireBonusCardsSystem() => Cmd_SetBonusCardState(BonusCardsRewardState.Cooldown, resetEverything: true);
    public void Cmd_SkippedBonusCardsSystem() => Cmd_SetBonusCardState(BonusCardsRewardState.Skipped, resetEverything: true);

    public void Cmd_RefreshBonusCardsRewardState()
    {
        if (BonusCards is not { enabled: true } settings || !requirements.IsRequirementsMet(settings.canShowRequirement))
        {
            Cmd_SetBonusCardState(BonusCardsRewardState.Disabled, resetEverything: true);
            return;
        }
        // The order matters: an offer that leaves Disabled here can fall to NoReward in the next
        // step, in the same call, if no card can drop.
        if (State == BonusCardsRewardState.Disabled) Cmd_SetBonusCardState(BonusCardsRewardState.Active, resetEverything: true);
        if (State is BonusCardsRewardState.Active or BonusCardsRewardState.Collectable && !CanRewardGiveBonusCardsRewards())
            Cmd_SetBonusCardState(BonusCardsRewardState.NoReward, resetEverything: true);
        else if (State == BonusCardsRewardState.NoReward && CanRewardGiveBonusCardsRewards())
            Cmd_SetBonusCardState(BonusCardsRewardState.Active, resetEverything: true);
        // Checked after the steps above, so only an offer that is still Collectable can expire. It
        // then goes to Cooldown and loses its box.
        if (CanCollectBonusRewards && HasEnoughTimePassedInBonusCardsState(settings.activationDuration)) Cmd_ExpireBonusCardsSystem();
        if (ShouldResetBonusCardsUseCount) Cmd_ResetBonusCardsUseCount();
    }

    public void Cmd_SongEnded(bool videoAdsSystemActive)
    {
        if (videoAdsSystemActive) Cmd_ProgressBonusCardsRewardForSongEnd();
    }

    /// <summary>
    /// Counts a finished song towards the next offer of bonus cards. During a cooldown, songs don't count, except the one that ends it.
    /// </summary>
    public void Cmd_ProgressBonusCardsRewardForSongEnd()
    {
        // Must come first, since it may change the state that decides below whether the song
        // counts. It also resets the daily use count when that is due, which may let a cooldown
        // end.
        Cmd_RefreshBonusCardsRewardState();
        if (State is BonusCardsRewardState.Skipped or BonusCardsRewardState.Cooldown)
        {
            // Skipped offers use skippedCooldown only while the feature flag is on, and otherwise
            // wait for the normal cooldown.
            var isShort = State == BonusCardsRewardState.Skipped && featureFlags.UseAdBonusCardSkipCooldown;
            if (HasEnoughTimePassedInBonusCardsState((isShort ? BonusCards?.skippedCooldown : BonusCards?.cooldown) ?? default)
                && (!featureFlags.VideoAdsBonusCardsTimingV2 || UseCountOKForLeavingCooldown))
                Cmd_SetBonusCardState(BonusCardsRewardState.Active, resetEverything: true);
        }
        if (State == BonusCardsRewardState.Active) Data.BonusCardsSongEndCount++;
    }

    /// <summary>
    /// Keeps the box and the song count, since the player has yet to collect. The daily use is
    /// counted when the offer is seen, not when it is collected, and only with the newer timing
    /// flag.
    /// </summary>
    public void Cmd_SetHasSeenBonusCardsReward()
    {
        Cmd_SetBonusCardState(BonusCardsRewardState.Collectable, resetEverything: false);
        if (featureFlags.VideoAdsBonusCardsTimingV2 && ShouldIncreaseUseCount) Data.BonusCardsUseCount++;
    }

    public void Cmd_GenerateCollectable()
    {
        // If no box can be made, the offer goes to Cooldown, so songs have to be counted from zero
        // again afterwards.
        if (CreateBonusCardsGachaBox() is { } box) Data.BonusCardsGachaBoxInProgress = box;
        else Cmd_ExpireBonusCardsSystem();
    }

    /// <summary>Creates a box with one card, or with two to choose from. Null if there aren't enough cards.</summary>
    public GachaBoxTO? CreateBonusCardsGachaBox()
    {
        if (BonusCards?.gachaBox is not { } template || gachaBoxSystem.GenerateGachaBox(template) is not { } box) return null;
        cardGachaBoxSystem.Cmd_PopulateCards(box, null, allowAutoClaim: false);
        if (box.cardSelection is not { } cards) return null;
        var wanted = cards.needsToChoose ? 2 : 1;
        // The number must match exactly: a box that needs a choice but has only one card is given
        // up, and null is returned.
        return cards.cardOptions.Count == wanted ? box : null;
    }
}
