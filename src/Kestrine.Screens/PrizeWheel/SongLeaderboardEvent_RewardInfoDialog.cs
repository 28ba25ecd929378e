using Kestrine.Game.Sound;
using Kestrine.Screens.Rewards;

namespace Kestrine.Screens.PrizeWheel;

/// <summary>Shows a large picture of a reward that the player has tapped on the wheel. If it is a song, its music is played.</summary>
public sealed class SongLeaderboardEvent_RewardInfoDialog : UIDialog
{
    [Inject] readonly AppMusicSelector appMusicSelector = null!;
    [Inject] readonly RewardElementTexts rewardElementTexts = null!;

    [Authored] RewardElement rewardElement = null!;
    [Authored] TamberText detailsTxt = null!;
    [Authored] UIButton[] closeBtns = [];
    /// <summary>One object per tier: the first for rewards that can be won only once, the others for the tiers that repeat.</summary>
    [Authored] SceneObject[] tierGos = [];

    public BaseRewardTemplate Reward { get; private set; } = null!;

    [Inject]
    void Listen() => AddExits(closeBtns);

    public void Setup(LiveOpsLeaderboardEvent leaderboardEvent, BaseRewardTemplate reward)
    {
        Reward = leaderboardEvent.FindRewardToShow(reward);
        var tier = Math.Min(FindRewardTierIndex(leaderboardEvent.Template.gachaRewards, reward), tierGos.Length - 1);
        for (var i = 0; i < tierGos.Length; i++) tierGos[i].Active = i == tier;
        rewardElement.Setup(Reward);
        detailsTxt.SetLoc(rewardElementTexts.GetLongTranslator(Reward));
        if (Reward is BeatmapRewardTemplate { Beatmap.Song: { } song }) appMusicSelector.SelectMusic(song);
    }

    public override void Close(Action? onComplete = null)
    {
        if (Reward is BeatmapRewardTemplate) appMusicSelector.StopMusic();
        base.Close(onComplete);
    }

    /// <summary>
    /// Returns 0 for a reward that can be won only once, or else the number of its repeating tier, starting at 1. A reward that isn't on
    /// the wheel counts as one of the last tier.
    /// </summary>
    public static int FindRewardTierIndex(TieredGachaRewardsSet? rewardsSet, BaseRewardTemplate reward)
    {
        if (rewardsSet == null || rewardsSet.uniqueTier?.rewards.Contains(reward) == true) return 0;
        var tier = Array.FindIndex(rewardsSet.repeatableTiers, tier => tier.rewards.Contains(reward));
        return tier < 0 ? rewardsSet.repeatableTiers.Length : tier + 1;
    }
}
