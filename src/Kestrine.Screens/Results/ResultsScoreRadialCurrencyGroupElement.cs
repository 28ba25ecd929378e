using Kestrine.Game.Sound;

namespace Kestrine.Screens.Results;

/// <summary>Shows the season points for a grade, when the ring's fill reaches that grade.</summary>
public sealed class ResultsScoreRadialCurrencyGroupElement : UIElement, iResultsScoreRadialProgressElement
{
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly VantorFactory vantorFactory = null!;

    [Authored] TamberText? amountLabel = null;
    /// <summary>Copied for each point, so that the amount is also shown by the number of icons.</summary>
    [Authored] ResultsScoreRadialCurrencyElement? currencyElementPrefab = null;
    /// <summary>
    /// If null, all points are hidden until the ring's fill reaches their grade. Otherwise, only the points for new grades are.
    /// </summary>
    [Authored] CanvasGroup? group = null;
    /// <summary>Fades in the points of a new grade.</summary>
    [Authored] FlowMotion? fadeInWhenCollected = null;
    /// <summary>Makes the points appear and then disappear.</summary>
    [Authored] FlowMotion? onAchievedAnim = null;
    /// <summary>Shows the total, to which the points are added.</summary>
    [Authored] CurrencyGainedResultElement? currencyGainedElement = null;

    readonly List<ResultsScoreRadialCurrencyElement> icons = [];
    CurrencyDefinition? currency;
    int amount;
    bool hideUntilCollected;

    public void Setup(CurrencyDefinition? currency, int amount, bool hideUntilCollected)
    {
        this.currency = currency;
        this.amount = amount;
        this.hideUntilCollected = hideUntilCollected;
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
        // The animation starts in the next frame. Without this, the points would be visible at the animation's end position until then.
        onAchievedAnim.Prepare();
    }

    void iResultsScoreRadialProgressElement.Destroy() => Object.Destroy();
}

/// <summary>The icon of a single season point.</summary>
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
