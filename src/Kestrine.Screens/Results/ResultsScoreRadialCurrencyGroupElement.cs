namespace Kestrine.Screens.Results;

/// <summary>What a grade brings to the season: it springs from the ring as the fill reaches that grade.</summary>
public sealed class ResultsScoreRadialCurrencyGroupElement : UIElement, iResultsScoreRadialProgressElement
{
    [Authored] TamberText amountLabel = null!;
    /// <summary>Comes and goes.</summary>
    [Authored] FlowMotion onAchievedAnim = null!;

    public void Setup(int amount)
    {
        amountLabel.SetLoc(TamberLang.GetTranslator("reward-gained").Bind("amount", amount));
        Object.Active = false;
    }

    public void ProgressHit()
    {
        Object.Active = true;
        onAchievedAnim.PlayFromStart();
    }

    void iResultsScoreRadialProgressElement.Destroy() => Object.Destroy();
}
