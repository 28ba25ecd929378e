using Kestrine.Game.Sound;

namespace Kestrine.Screens.Results;

/// <summary>What a grade brings to the season: it springs from the ring as the fill reaches that grade.</summary>
public sealed class ResultsScoreRadialCurrencyGroupElement : UIElement, iResultsScoreRadialProgressElement
{
    [Inject] readonly EventBus eventBus = null!;

    [Authored] TamberText? amountLabel = null;
    /// <summary>Comes and goes.</summary>
    [Authored] FlowMotion? onAchievedAnim = null;
    /// <summary>Counts along.</summary>
    [Authored] CurrencyGainedResultElement? currencyGainedElement = null;

    CurrencyDefinition? currency;
    int amount;

    public void Setup(CurrencyDefinition? currency, int amount)
    {
        (this.currency, this.amount) = (currency, amount);
        if (amountLabel) amountLabel.SetLoc(TamberLang.GetTranslator("reward-gained").Bind("amount", amount));
        Object.Active = false;
    }

    public void ProgressHit()
    {
        Object.Active = true;
        if (currency?.AudioOnResultsRadialCollect is { } sound) eventBus.Fire(new PostAudioTrigger(sound));
        if (currencyGainedElement) currencyGainedElement.AddCurrency(amount);
        if (onAchievedAnim) onAchievedAnim.PlayFromStart();
    }

    void iResultsScoreRadialProgressElement.Destroy() => Object.Destroy();
}
