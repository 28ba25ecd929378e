using Kestrine.Game.Sound;

namespace Kestrine.Screens.Results;

/// <summary>The season points for a grade. They spring from the ring as the fill reaches that grade.</summary>
public sealed class ResultsScoreRadialCurrencyGroupElement : UIElement, iResultsScoreRadialProgressElement
{
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly VantorFactory vantorFactory = null!;

    [Authored] TamberText? amountLabel = null;
    /// <summary>Copied for each point, to show the amount as a heap, too.</summary>
    [Authored] ResultsScoreRadialCurrencyElement? currencyElementPrefab = null;
    /// <summary>If set, the points of a grade that was won before are visible from the start.</summary>
    [Authored] CanvasGroup? group = null;
    /// <summary>Fades in the points of a new grade.</summary>
    [Authored] FlowMotion? fadeInWhenCollected = null;
    /// <summary>Lets the points appear, and disappear again.</summary>
    [Authored] FlowMotion? onAchievedAnim = null;
    /// <summary>The total, to which the points are added.</summary>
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
        // The animation begins a frame later. Without this, the points would be seen at its end position until then.
        onAchievedAnim.Prepare();
    }

    void iResultsScoreRadialProgressElement.Destroy() => Object.Destroy();
}

/// <summary>A single one of a grade's season points.</summary>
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
