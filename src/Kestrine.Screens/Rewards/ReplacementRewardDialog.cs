namespace Kestrine.Screens.Rewards;

/// <summary>
/// Tells the player that they get another reward instead of the promised one, usually because they already have the promised one.
/// </summary>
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
        // A box is replaced because it has no songs left to give, and not because the player already has it.
        UIUtils.TrySetLoc(title, fromReward is GachaBoxRewardTemplate { GachaBox.BeatmapPicker: not null }
            ? "reward-replaced-songs-title" : "reward-replaced-title");
        if (originalReward) originalReward.Setup(fromReward);
        if (replacementReward) replacementReward.Setup(toReward);
    }
}
