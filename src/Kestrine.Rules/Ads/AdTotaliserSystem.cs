/*
 * Decides when a player's ladder begins, is replaced or is cleared, while UserAdTotaliser holds
 * its state. The session's start, a song's end and a skipped introduction can lead to
 * Cmd_MoveToNextTotaliser, which stores a new ladder and then has Cmd_GenerateRewardsIfInvalid
 * fill in its rewards. Rewards are therefore fixed in advance, and are only made again when they
 * have nothing left to give. Cmd_ClaimValidRewards pays out the steps that the number of watched
 * ads has reached.
 */
namespace Kestrine.Rules.Ads;

/// <summary>
/// Runs the ladders of rewards for watched ads. Each ladder is active for a limited time, and has a song as its top reward.
/// </summary>
public sealed class AdTotaliserSystem
{
    const string Channel = "AdTotaliser";

    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly KestrineTime time = null!;
    [Inject] readonly UserVideoAds userVideoAds = null!;
    [Inject] readonly UserAdTotaliser userAdTotaliser = null!;
    [Inject] readonly IRewardSystem rewardSystem = null!;
    [Inject] readonly BeatmapPickerSystem beatmapPickerSystem = null!;
    [Inject] readonly IMorvicDiContainer container = null!;
    [Inject] readonly IMorvicEventDispatcher events = null!;

    /// <summary>
    /// While ladders are enabled, a missing or expired one is replaced. While they are disabled, a
    /// running one may stay until its time is over.
    /// </summary>
    public void Cmd_OnSessionStarted()
    {
        // Clears a saved ladder whose ad profile was removed from the configuration, since it would keep every other ladder from beginning.
        if (userAdTotaliser.CurrentTotaliser == null && !userAdTotaliser.AdTotaliserEnabled()) userAdTotaliser.Cmd_ClearTotaliser();
        var hasExpired = userAdTotaliser.HasTotaliserExpired();
        if (!userAdTotaliser.AdTotaliserEnabled())
        {
            if (hasExpired) userAdTotaliser.Cmd_ClearTotaliser();
        }
        else if (hasExpired || userAdTotaliser.CurrentTotaliser == null) Cmd_MoveToNextTotaliser();
    }

    public void Cmd_SongEnded()
    {
        // Only fills a gap. A ladder that is still set, even an expired one, isn't replaced here.
        if (userAdTotaliser.CurrentTotaliser == null && userAdTotaliser.AdTotaliserEnabled()) Cmd_MoveToNextTotaliser();
    }

    /// <summary>Replaces the ladder's rewards that can't be given any more, such as the song that was just unlocked.</summary>
    public void Cmd_OnSongUnlocked()
    {
        if (userAdTotaliser.CurrentTotaliser == null) return;
        Cmd_GenerateRewardsIfInvalid();
        events.Dispatch(new AdTotaliserUpdatedEvent());
    }

    public void Cmd_OnFtueSkipped()
    {
        // Cleared first, so that the next ladder doesn't count as a successor and needn't wait for
        // the cooldown.
        userAdTotaliser.Cmd_ClearTotaliser();
        if (userAdTotaliser.AdTotaliserEnabled()) Cmd_MoveToNextTotaliser();
        events.Dispatch(new AdTotaliserUpdatedEvent());
    }

    /// <summary>Begins the next ladder of the player's ad profile. The last ladder is repeated.</summary>
    public void Cmd_MoveToNextTotaliser()
    {
        if (!userAdTotaliser.AdTotaliserEnabled())
        {
            Logger.ErrorCh(Channel, ErrorCodes.AdTotaliserInvalidStateToStart, "Invalid state to start totaliser");
            return;
        }
        // A profile without ladders also removes the current one, so that no old ladder remains.
        if (userVideoAds.ActiveVideoAdsProfile is not { AdTotaliserSettings.totalisers: { Length: > 0 } totalisers } profile)
        {
            userAdTotaliser.Cmd_ClearTotaliser();
            return;
        }

        // Read before Cmd_SetTotaliser replaces it, because the next index depends on it.
        var previous = userAdTotaliser.Data;
        var settings = gameConfig.AdvertTotaliserSettings;
        // The cooldown only applies after another ladder. At hour 100, with a cooldown of 2 and a
        // placement of 24, the new one runs from hour 102 to 126; without a predecessor, from 100
        // to 124.
        var start = time.Timestamp + (userAdTotaliser.CurrentTotaliser == null ? default : settings.cooldownDuration);
        // The index only advances within the same profile. With three ladders it goes 0, 1, 2 and
        // then stays at 2; another profile begins at 0.
        userAdTotaliser.Cmd_SetTotaliser(new(gameConfig.Root)
        {
            activeVideoAdsProfileId = profile.id,
            profileTotaliserIndex = previous?.activeVideoAdsProfileId == profile.id
                ? Math.Min(previous.profileTotaliserIndex + 1, totalisers.Length - 1)
                : 0,
            totaliserStartTime = start,
            totaliserEndTime = start + settings.placementDuration,
        });
        // Needs the ladder stored above, since it reads the current one from the user's state.
        Cmd_GenerateRewardsIfInvalid();
    }

    /// <summary>
    /// Can be called repeatedly: collected rewards, and those that still have content, stay as they
    /// are.
    /// </summary>
    public void Cmd_GenerateRewardsIfInvalid()
    {
        if (userAdTotaliser.CurrentTotaliser is not { } totaliser)
        {
            Logger.ErrorCh(Channel, ErrorCodes.AdTotaliserNoTotaliserSetCantGenerateRewards,
                "Can't generate rewards as no totaliser is currently active");
            return;
        }

        // Saved rewards and the template's rewards are matched by index, so their order has to
        // stay the same while a ladder runs.
        var rewards = userAdTotaliser.CurrentTotaliserRewards!;
        for (var i = 0; i < totaliser.rewards.Length; i++)
        {
            var template = totaliser.rewards[i];
            // Since i rises from 0, a list that is too short grows by one entry per step, and
            // rewards[i] exists below.
            if (rewards.Count == i) rewards.Add(new(gameConfig.Root) { countRequired = template.countRequired });
            if (rewards[i].collected || rewards[i].reward is { } reward && rewardSystem.HasContentToBeRewarded(reward)) continue;
            // The first entry is the ladder's song. If no song can be drawn, the entry keeps what
            // it had, which may be null.
            rewards[i].reward = i == 0
                ? GenerateTopReward(totaliser, template.reward) ?? rewards[i].reward
                : rewardSystem.CalculateRewardTOFromTemplate(template.reward);
        }
    }

    /// <summary>
    /// Pays each uncollected step that has been reached. With 5 ads watched and steps at 10, 5 and
    /// 3, the last two are given.
    /// </summary>
    public void Cmd_ClaimValidRewards()
    {
        var transaction = rewardSystem.CreateTransaction(RewardSource.AdTotaliserReward);
        var reached = userAdTotaliser.CurrentTotaliserRewards?.FindAll(
            entry => !entry.collected && userAdTotaliser.NumberOfAdsWatchedInCurrentTotaliser >= entry.countRequired) ?? [];
        foreach (var entry in reached)
        {
            // Marks the step in the saved state, so that a later call doesn't pay it again.
            entry.collected = true;
            if (entry.reward != null) rewardSystem.AddRewardFromTO(entry.reward, transaction, null);
        }
        // If no step added anything, the transaction is dropped without being completed.
        if (transaction.HasTransactionSteps()) transaction.Complete();
    }

    /// <summary>Creates a box with a song. The hardest songs are only drawn if there are no others.</summary>
    GachaBoxRewardTO? GenerateTopReward(TotaliserTemplate totaliser, BaseRewardTemplate? template)
    {
        // The template must be a gacha box reward with its box set; anything else is logged as an
        // error. A box without a picker returns null without a log entry.
        if (template is not GachaBoxRewardTemplate { GachaBox: { } box })
        {
            Logger.ErrorCh(Channel, ErrorCodes.AdTotaliserTopRewardIsntSong, totaliser.idLabel,
                " totaliser's top reward is not a gachabox template");
            return null;
        }
        if (box.BeatmapPicker is not { } picker) return null;
        var selection = beatmapPickerSystem.Evaluate(picker, container.CreateInstance<AdTotaliserBeatmapRatingEvaluator>());
        // An invalid selection gives null, which makes the caller keep the entry's present reward.
        return selection.IsValid()
            ? new(gameConfig.Root) { GachaBox = new(gameConfig.Root) { box = box, beatmapSelection = selection } }
            : null;
    }
}
