using Kestrine.Screens.Rewards;

namespace Kestrine.Screens.PrizeWheel;

/// <summary>Shows the prizes that can be won only once, one after another.</summary>
public sealed class SongLeaderboardEvent_RewardsCycleUi : UIElement
{
    [Authored] RewardElement rewardElement = null!;
    /// <summary>Played once for each prize.</summary>
    [Authored] FlowMotion? fadeInOutAni = null;
    [Authored] SceneObject? claimedGO = null;

    BaseRewardTemplate[] rewardTemplates = [];
    Predicate<BaseRewardTemplate> claimedPredicate = static _ => false;
    int index;

    protected override void OnCreated()
    {
        if (fadeInOutAni) fadeInOutAni.Settings.OnSequenceComplete.Add(ShowNext);
    }

    public void Setup(LiveOpsLeaderboardEvent game)
    {
        var rewards = game.Template.gachaRewards?.uniqueTier?.rewards ?? [];
        Object.Active = rewards.Length > 0;
        Setup(rewards, reward => !game.UniqueRewardClaimable(reward));
    }

    /// <summary>Shows the prizes, beginning with a random one, so that the player doesn't always see the same one first.</summary>
    public void Setup(BaseRewardTemplate[] rewards, Predicate<BaseRewardTemplate> claimedStateCallback)
    {
        rewardTemplates = rewards;
        claimedPredicate = claimedStateCallback;
        index = Random.Shared.Next(Math.Max(1, rewards.Length));
        ShowNext();
    }

    protected override void OnEnabled()
    {
        if (fadeInOutAni && rewardTemplates.Length > 0) fadeInOutAni.PlayFromStart();
    }

    public void ShowNext()
    {
        if (rewardTemplates.Length == 0) return;
        var reward = rewardTemplates[index++ % rewardTemplates.Length];
        rewardElement.Setup(reward);
        GameObjectUtils.SetActiveIfExists(claimedGO, claimedPredicate(reward));
        if (fadeInOutAni) fadeInOutAni.PlayFromStart();
    }
}
