/*
 * Puts a random tip from the game config into the text after injection and again whenever the
 * component is enabled, leaving the text unchanged without tips.
 */
namespace Kestrine.Screens.Loading;

/// <summary>Shows a random tip while the player waits.</summary>
public sealed class LoadingTips : Component
{
    [Inject(Optional = true)] readonly ConfigHandle<GameConfig>? gameConfigHandle = null;

    [Authored] TamberText? LoadingTip = null;

    [Inject]
    void Listen() => ShowTip();

    protected override void OnEnabled() => ShowTip();

    void ShowTip()
    {
        if (LoadingTip && gameConfigHandle?.Data.LoadingTips.TipsLoc is { Length: > 0 } tips) LoadingTip.SetLoc(tips.RandomChoice());
    }
}
