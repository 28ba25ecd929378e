using System.Collections;
using Vantor.Animation;

namespace Kestrine.Screens.Results;

/// <summary>Raised when coins are added to the next record box while the results are shown.</summary>
/// <param name="Tween">Whether the number counts up to the new amount.</param>
public readonly record struct AddCashResultAmount(int AmountToAdd, bool Tween);

/// <summary>Shows how many coins the player has earned for the next record box. Hidden if there are none.</summary>
public sealed class ResultsCashRewardElement : ResultsBaseAddonElement
{
    [Inject(Optional = true)] readonly Signal<AddCashResultAmount>? addCashAmountListener = null;

    [Authored] SceneObject? activeRoot = null;
    [Authored] TamberText? cashRewardText = null;
    [Authored] float tweenDuration = 0.3f;
    [Authored] FlowMotion? showAnimation = null;

    int amount, shownAmount;
    bool isEarned;

    [Inject]
    void Listen() => addCashAmountListener?.Add(OnAddCashAmount, this);

    public override void Setup(SongResultsScreen screen, GameResultPlayerData result)
    {
        var steps = result.Transaction?.FindUnseenStepsOfType<CampaignGachaBoxSlotTransactionStep>();
        SetAmount(steps?.Sum(static step => step.AmountGained) ?? 0);
        isEarned = amount > 0;
        GameObjectUtils.SetActiveIfExists(activeRoot, isEarned);
    }

    public override IEnumerator Show()
    {
        if (isEarned && showAnimation) yield return showAnimation.PlayCoroutine(SequenceEventActions.PlayFromStart);
    }

    public void OnAddCashAmount(AddCashResultAmount added)
    {
        var from = shownAmount;
        SetAmount(amount + added.AmountToAdd);
        if (!added.Tween || tweenDuration <= 0) return;
        ShowAmount(from);
        Tweens.To(() => (float)from, value => ShowAmount((int)MathF.Round(value)), amount, tweenDuration).SetOwner(this);
    }

    /// <summary>Shows an amount at once, without counting up.</summary>
    public void SetAmount(int total)
    {
        Tweens.KillAll(this);
        amount = total;
        ShowAmount(total);
    }

    void ShowAmount(int value)
    {
        shownAmount = value;
        UIUtils.TrySetLoc(cashRewardText, value);
    }
}
