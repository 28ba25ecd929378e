using System.Collections;

namespace Kestrine.Game.Widgets.Currencies;

/// <summary>
/// Shows the currency bar, and lets a reward fly into it. If the bar is visible already, the step does nothing: the screen that shows the
/// bar also animates the rewards.
/// </summary>
public sealed class FlyingElementsChainStep : GroupChainStep
{
    [Inject(Optional = true)] readonly ScreenManager? screenManager = null;

    /// <summary>The place where the reward was won.</summary>
    [Authored] public UIRect? From = null;

    /// <summary>The reward that flies to the currency bar. If null, the step does nothing.</summary>
    public CurrencyTransactionStep? CurrencyTransactionStep { get; private set; }

    public void Setup(CurrencyTransactionStep step) => CurrencyTransactionStep = step;

    public override IEnumerator Play(SkipOverrideSettings? skipSettings, float speed)
    {
        if (CurrencyTransactionStep is not { } reward || screenManager == null) yield break;
        IsActive = true;
        CurrencyHUD? bar = null;
        yield return screenManager.GetScreen<CurrencyHUD>(loaded => bar = loaded);
        if (bar && !bar.IsVisible)
        {
            yield return bar.BringIn();
            var hasLanded = false;
            bar.UpdateCurrency(reward, From, null, null, () => hasLanded = true, lockInteractions: true);
            while (!hasLanded) yield return null;
        }
        IsActive = false;
    }
}

/// <summary>Shows the currency bar for the steps that follow.</summary>
public sealed class UpdateCurrencyChainStep : GroupChainStep
{
    [Inject(Optional = true)] readonly ScreenManager? screenManager = null;

    [Authored] uint ToCurrencyStr = 0;

    public CurrencyDefinition? ToCurrency
    {
        get => ToCurrencyStr == 0 ? null : Config.GameConfig.GetCurrencyById(ToCurrencyStr);
        set => ToCurrencyStr = value?.id ?? ToCurrencyStr;
    }

    public override IEnumerator Play(SkipOverrideSettings? skipSettings, float speed)
    {
        IsActive = true;
        CurrencyHUD? bar = null;
        if (screenManager != null) yield return screenManager.GetScreen<CurrencyHUD>(loaded => bar = loaded);
        if (bar && ToCurrency != null) yield return bar.BringIn();
        IsActive = false;
    }
}
