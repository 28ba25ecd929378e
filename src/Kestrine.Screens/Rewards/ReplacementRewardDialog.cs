namespace Kestrine.Screens.Rewards;

/// <summary>The player had the reward already, and gets another one.</summary>
public sealed class ReplacementRewardDialog : UIDialog
{
    [Authored] RewardElement? originalReward = null, replacementReward = null;
    [Authored] UIButton continueBtn = null!;

    Action? closeCB;

    [Inject]
    void Listen() => AddExits(Continue, continueBtn);

    void Continue()
    {
        var closed = closeCB;
        closeCB = null;
        closed?.Invoke();
        TryClose();
    }

    public void Setup(BaseRewardTemplate fromReward, BaseRewardTemplate toReward, Action? closeCallback = null)
    {
        closeCB = closeCallback;
        if (originalReward) originalReward.Setup(fromReward);
        if (replacementReward) replacementReward.Setup(toReward);
    }
}
