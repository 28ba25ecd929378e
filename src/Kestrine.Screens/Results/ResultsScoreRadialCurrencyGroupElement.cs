using Kestrine.Game.Sound;

namespace Kestrine.Screens.Results;

/// <summary>What a grade brings to the season: it springs from the ring as the fill reaches that grade.</summary>
public sealed class ResultsScoreRadialCurrencyGroupElement : UIElement, iResultsScoreRadialProgressElement
{
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly VantorFactory vantorFactory = null!;

    [Authored] TamberText? amountLabel = null;
    /// <summary>The same as a heap: a copy for each point.</summary>
    [Authored] ResultsScoreRadialCurrencyElement? currencyElementPrefab = null;
    /// <summary>With it, the points of a grade that was won before are seen from the start.</summary>
    [Authored] CanvasGroup? group = null;
    /// <summary>For those that weren't.</summary>
    [Authored] FlowMotion? fadeInWhenCollected = null;
    /// <summary>Comes and goes.</summary>
    [Authored] FlowMotion? onAchievedAnim = null;
    /// <summary>Counts along.</summary>
    [Authored] CurrencyGainedResultElement? currencyGainedElement = null;

    readonly List<ResultsScoreRadialCurrencyElement> icons = [];
    CurrencyDefinition? currency;
    int amount;
    bool hideUntilCollected;

    public void Setup(CurrencyDefinition? currency, int amount, bool hideUntilCollected)
    {
        (this.currency, this.amount, this.hideUntilCollected) = (currency, amount, hideUntilCollected);
        if (amountLabel) amountLabel.SetLoc(TamberLang.GetTranslator("reward-gained").Bind("amount", amount));
        CreateIcons();
        if (group) group.Alpha = hideUntilCollected ? 0 : 1;
        else Object.Active = false;
    }

    void CreateIcons()
    {
        foreach (var icon in icons) icon.Object.Destroy();
        icons.Clear();
        if (!currencyElementPrefab) return;
        currencyElementPrefab.Object.Active = true;
        while (icons.Count < amount)
        {
            icons.Add(vantorFactory.InstantiateFromPrefab(currencyElementPrefab, currencyElementPrefab.Object.Parent)!);
            icons[^1].Setup(currency);
        }
        currencyElementPrefab.Object.Active = false;
    }

    public void ProgressHit()
    {
        Object.Active = true;
        if (group) group.Alpha = 1;
        if (hideUntilCollected && fadeInWhenCollected) fadeInWhenCollected.PlayFromStart();
        foreach (var icon in icons) icon.Collect();
        if (currency?.AudioOnResultsRadialCollect is { } sound) eventBus.Fire(new PostAudioTrigger(sound));
        if (currencyGainedElement) currencyGainedElement.AddCurrency(amount);
        if (!onAchievedAnim) return;
        onAchievedAnim.PlayFromStart();
        // It begins a frame later, and until then would be seen where it springs to.
        onAchievedAnim.Prepare();
    }

    void iResultsScoreRadialProgressElement.Destroy() => Object.Destroy();
}

/// <summary>One of those points.</summary>
public sealed class ResultsScoreRadialCurrencyElement : UIElement
{
    [Authored] CurrencyElement? currencyElement = null;
    [Authored] FlowMotion? onAchievedAnim = null;

    public void Setup(CurrencyDefinition? currency)
    {
        if (currencyElement) currencyElement.Setup(currency);
    }

    public void Collect()
    {
        if (onAchievedAnim) onAchievedAnim.PlayFromStart();
    }
}
