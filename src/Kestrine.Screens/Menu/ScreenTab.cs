using System.Collections;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Screens.Home;

namespace Kestrine.Screens.Menu;

/// <summary>A tab that shows one screen. Home has the player's profile and brings it back; here there is no room for it.</summary>
public abstract class ScreenTab<TScreen> : IMenuTab where TScreen : UIScreen
{
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] protected readonly EventBus eventBus = null!;

    TScreen? screen;

    public abstract MainMenuModel.Tab Tab { get; }
    public abstract MainMenuState State { get; }
    public virtual bool IsAvailable => true;
    public bool Active { get; private set; }
    /// <summary>Where nothing costs anything, the bar makes room.</summary>
    protected virtual bool ShowsCurrencies => true;

    public IEnumerator ShowCoroutine()
    {
        Active = true;
        yield return screenManager.GetScreen<TScreen>(loaded => screen = loaded);
        eventBus.Fire(new SetCurrencyHUDVisibility(ShowsCurrencies));
        eventBus.Fire(new SetMainMenuVisibilityEvent(true));
        eventBus.Fire(new SetProfileElementVisibility(false));
        eventBus.Fire(new SetMainMenuBackgroundEvent(MainMenuBackgroundMode.Default));
        while (screen && screen.State == ScreenState.TransitioningOut) yield return null;
        if (!screen || !Active) yield break;
        OnEnter(screen);
        screen.Enter(() =>
        {
            if (!Active && screen.CanClose()) screen.Close();
        });
    }

    protected virtual void OnEnter(TScreen screen) { }

    public void Shutdown()
    {
        Active = false;
        if (screen && screen.CanClose()) screen.Close();
    }
}
