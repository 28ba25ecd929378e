namespace Kestrine.Screens.Rewards;

/// <summary>Draws any reward: what it is, and how much of it.</summary>
public sealed class RewardElement : UIElement
{
    public void Setup(BaseRewardTemplate? reward) => Setup(RewardTemplateWrapper.Create(reward));

    public void Setup(RewardTemplateWrapper? rewardWrapper)
    {
        // empty yet
    }

    public void Clear() => Setup((RewardTemplateWrapper?)null);
}
