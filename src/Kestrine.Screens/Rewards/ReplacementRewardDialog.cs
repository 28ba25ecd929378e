namespace Kestrine.Screens.Rewards;

/// <summary>The player had the reward already, and gets another one.</summary>
public sealed class ReplacementRewardDialog : UIDialog
{
    [Authored] RewardElement? originalReward = null, replacementReward = null;
    [Authored] UIButton continueBtn = null!;

    [Inject]
    void Listen() => AddExits(continueBtn);

    public void Setup(BaseRewardTemplate fromReward, BaseRewardTemplate toReward)
    {
        if (originalReward) originalReward.Setup(fromReward);
        if (replacementReward) replacementReward.Setup(toReward);
    }
}
