using Vantor.Animation;

namespace Kestrine.Screens.Results;

/// <summary>Shows how much of a currency the player has earned with a play. Hidden if they haven't earned any.</summary>
public sealed class CurrencyGainedResultElement : UIElement
{
    [Inject(Optional = true)] readonly UserSeasons? userSeasons = null;

    /// <summary>The currency's id. 0 stands for season points.</summary>
    [Authored] uint currency = 0;
    /// <summary>The object to hide if nothing was earned. If null, the element's own object is hidden.</summary>
    [Authored] SceneObject? root = null;
    [Authored] CurrencyElement? currencyElement = null;
    [Authored] TamberText? amountLabel = null;
    /// <summary>Whether the amount starts at 0, and grows with each grade that the ring reaches.</summary>
    [Authored] bool countsUp = false;
    [Authored] float tweenDuration = 0.4f;
    [Authored] FlowMotion? onCurrencyGainedAnim = null;

    int accumulatedAmount;

    public void Setup(GameResultPlayerData result)
    {
        var counted = currency != 0 ? currency : userSeasons?.SeasonPointsCurrency?.id ?? 0;
        var amount = result.GetAmountGained(counted);
        (root ? root : Object).Active = amount > 0;
        if (currencyElement && amount > 0) currencyElement.Setup(Config.GameConfig.GetCurrencyById(counted));
        Tweens.KillAll(this);
        accumulatedAmount = countsUp ? 0 : amount;
        Show(accumulatedAmount);
    }

    public void AddCurrency(int amount)
    {
        var from = accumulatedAmount;
        accumulatedAmount += amount;
        if (onCurrencyGainedAnim) onCurrencyGainedAnim.PlayFromStart();
        TweenCurrency(from, accumulatedAmount, tweenDuration);
    }

    public void TweenCurrency(int amountFrom, int amountTo, float duration)
    {
        Tweens.KillAll(this);
        Tweens.To(() => (float)amountFrom, value => Show((int)MathF.Ceiling(value)), amountTo, duration)
            .SetEase(Ease.Linear).SetOwner(this);
    }

    void Show(int amount) => UIUtils.TrySetLoc(amountLabel, TamberLang.GetTranslator("reward-gained").Bind("amount", amount));
}
