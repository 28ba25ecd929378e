namespace Kestrine.Screens.Rewards;

/// <summary>A reward that can be tapped, for lists of them.</summary>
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
