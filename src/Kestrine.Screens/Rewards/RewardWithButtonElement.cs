namespace Kestrine.Screens.Rewards;

/// <summary>A reward in a list, which can be tapped.</summary>
public sealed class RewardWithButtonElement : UIElement
{
    [Authored] RewardElement? rewardElement = null;
    [Authored] UIButton? button = null;

    public UIButton? Button => button;

    public void Setup(RewardTemplateWrapper? rewardWrapper)
    {
        if (rewardElement) rewardElement.Setup(rewardWrapper);
    }
}
