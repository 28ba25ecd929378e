namespace Kestrine.Game.Widgets.Currencies;

/// <summary>
/// Currency counters of a screen that covers the menus' counters. While they are visible, they count what the player wins or spends there.
/// </summary>
public sealed class CurrencyCounters : UIElement
{
    [Inject] readonly ScreenManager screenManager = null!;

    [Authored] CurrencyTotalizerElement[] counters = [];

    CurrencyHUD? bar;

    protected override void OnEnabled() => screenManager.RequestScreen<CurrencyHUD>(loaded =>
    {
        if (!loaded || !this || !Object.ActiveInHierarchy) return;
        bar = loaded;
        loaded.RegisterTotalizers(counters);
    }, lockInput: false);

    protected override void OnDisabled()
    {
        if (bar) bar.UnregisterTotalizers(counters);
        bar = null;
    }
}
