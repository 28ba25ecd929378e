/*
 * Shows one tier as a heading with its chance and a pooled slot for each reward. Setup can run
 * again with another tier, so a slot's Setup must overwrite whatever the slot showed before. Slots
 * don't decide themselves what is playing: a click goes to the dialog, which then has the sections
 * update their visible slots.
 */
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Rewards;

namespace Kestrine.Screens.PrizeWheel;

/// <summary>Lists the rewards of one of a wheel's tiers.</summary>
public sealed class SongLeaderboardEvent_RewardsSection : UIElement
{
    [Inject] readonly VantorFactory vantorFactory = null!;

    [Authored] TamberText? subTitleTxt = null, dropPercentTxt = null;
    /// <summary>Has the state "uniqueTier".</summary>
    [Authored] FlowMultiToggle? state = null;
    [Authored] SongLeaderboardEvent_RewardSlot slotPrefab = null!;

    LocalPrefabPool<SongLeaderboardEvent_RewardSlot>? localPrefabPool;

    /// <param name="tierIndex">The number of the tier. 0 stands for the rewards that can be won only once.</param>
    public void Setup(
        LiveOpsLeaderboardEvent leaderboardEvent, TieredGachaRewardTier rewardTier, int tierIndex,
        SongLeaderboardEvent_RewardsDialog songListProvider)
    {
        // Rounds to a whole number, and halves to the even one: a chance of 0.125 gives 12, and
        // 0.004 gives 0.
        var percent = (int)MathF.Round(leaderboardEvent.GetChance(rewardTier) * 100);
        if (dropPercentTxt) dropPercentTxt.SetLoc(percent);
        if (state) state["uniqueTier"] = tierIndex == 0;
        // Only tier 0 can be used up, which is the case once none of its rewards is claimable.
        var isOver = tierIndex == 0 && !rewardTier.rewards.Any(leaderboardEvent.UniqueRewardClaimable);
        // The keys count from 1, so tier 0 uses "songleaderboard-rewardtier-1-subtitle".
        UIUtils.TrySetLoc(subTitleTxt, TamberLang.GetTranslator(
            isOver ? "all-unique-prizes-claimed" : $"songleaderboard-rewardtier-{tierIndex + 1}-subtitle")
            .Bind("percent", percent));
        localPrefabPool ??= new(vantorFactory, slotPrefab);
        // Hands out the slots from the start again. If 5 were in use and this tier has 3 rewards,
        // HideRemaining deals with the other 2.
        localPrefabPool.ResetIndex();
        foreach (var reward in rewardTier.rewards) localPrefabPool.GetNext()!.Setup(leaderboardEvent, reward, songListProvider);
        localPrefabPool.HideRemaining();
    }

    public void UpdatePlayingState()
    {
        // The pool is null until the first Setup, and the dialog also calls sections it hasn't
        // filled.
        foreach (var slot in localPrefabPool?.GetVisibleItems ?? []) slot.UpdatePlayingState();
    }
}

/// <summary>Shows a reward that can be won on a wheel. If it is a song, the player can listen to it.</summary>
public sealed class SongLeaderboardEvent_RewardSlot : UIElement
{
    [Inject] readonly RewardElementTexts rewardElementTexts = null!;

    [Authored] RewardElement rewardElement = null!;
    /// <summary>The reward's name.</summary>
    [Authored] TamberText? typeTxt = null;
    /// <summary>Has the state "claimed".</summary>
    [Authored] FlowMultiToggle? state = null;
    /// <summary>The first state is on while the song is playing.</summary>
    [Authored] FlowMultiToggle? playingState = null;
    [Authored] UIButton? previewButton = null;
    [Authored] SongDownloadProgressElement? downloadProgress = null;

    LiveOpsLeaderboardEvent leaderboardEvent = null!;
    BaseRewardTemplate reward = null!;
    SongLeaderboardEvent_RewardsDialog? songListProvider;

    public BeatmapTemplate? BeatmapFromReward { get; private set; }

    [Inject]
    void Listen() => previewButton.TryAddListener(() =>
    {
        // Reads the fields at the click, so one listener serves whichever reward the slot holds by
        // then.
        if (BeatmapFromReward != null && songListProvider) songListProvider.SongPreviewClicked(BeatmapFromReward);
    });

    public void Setup(
        LiveOpsLeaderboardEvent leaderboardEvent, BaseRewardTemplate reward, SongLeaderboardEvent_RewardsDialog? songListProvider)
    {
        this.leaderboardEvent = leaderboardEvent;
        this.reward = reward;
        this.songListProvider = songListProvider;
        // The beatmap and the claimed state follow the reward itself, while the picture and the
        // name follow the result of FindRewardToShow.
        BeatmapFromReward = (reward as BeatmapRewardTemplate)?.Beatmap;
        var shown = leaderboardEvent.FindRewardToShow(reward);
        rewardElement.Setup(shown);
        if (typeTxt) typeTxt.SetLoc(rewardElementTexts.GetShortTranslator(shown));
        GameObjectUtils.SetActiveIfExists(previewButton, BeatmapFromReward != null);
        UpdateClaimability();
        UpdatePlayingState();
        if (!downloadProgress) return;
        // Without Clear, a reused slot could keep the progress of its former song.
        if (BeatmapFromReward?.Song is { } song) downloadProgress.Setup(song);
        else downloadProgress.Clear();
    }

    public void UpdateClaimability()
    {
        if (state) state["claimed"] = !leaderboardEvent.UniqueRewardClaimable(reward);
    }

    public void UpdatePlayingState()
    {
        // The null check matters because GetCurrentBeatmapPlaying returns null when no preview is
        // playing: a slot without a beatmap would then match it and appear as playing.
        if (playingState && songListProvider)
            playingState[0] = BeatmapFromReward != null && BeatmapFromReward == songListProvider.GetCurrentBeatmapPlaying();
    }
}
