namespace Kestrine.Screens.Rewards;

/// <summary>The player had the reward already, and gets another one.</summary>
public sealed class ReplacementRewardDialog : UIDialog
{
    [Authored] TamberText? title = null;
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
        // A box is replaced when it has no songs left, not because the player had it already.
        UIUtils.TrySetLoc(title, fromReward is GachaBoxRewardTemplate { GachaBox.BeatmapPicker: not null }
            ? "reward-replaced-songs-title" : "reward-replaced-title");
        if (originalReward) originalReward.Setup(fromReward);
        if (replacementReward) replacementReward.Setup(toReward);
    }
}
