using System.Collections;
using Kestrine.Game.Widgets.Currencies;

namespace Kestrine.Screens.Menu;

/// <summary>A tab that shows one screen. It hides the player's profile, which is only shown on the home tab.</summary>
public abstract class ScreenTab<TScreen> : IMenuTab where TScreen : UIScreen
{
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] protected readonly EventBus eventBus = null!;

    /// <summary>The tab's screen. Null until the tab was opened for the first time.</summary>
    protected TScreen? Screen { get; private set; }

    public abstract MainMenuModel.Tab Tab { get; }
    public abstract MainMenuState State { get; }
    public virtual bool IsAvailable => true;
    public virtual bool IsLocked => false;
    public bool Active { get; private set; }
    /// <summary>Whether the currency bar is shown. Tabs where nothing can be bought hide it.</summary>
    protected virtual bool ShowsCurrencies => true;
    /// <summary>Whether the menu bar is shown. A screen without it needs its own way home.</summary>
    protected virtual bool ShowsMenu => true;
    protected virtual string LogChannel => State + "FlowController";

    public IEnumerator ShowCoroutine()
    {
        if (Active)
        {
            Logger.ErrorCh(LogChannel, 0, GetType().Name, ".StartFlow() called while previous flow was still active.");
            yield break;
        }

        Active = true;
        yield return screenManager.GetScreen<TScreen>(loaded => Screen = loaded);
        // Another tab has been opened meanwhile, and shows or hides the bars itself.
        if (!Active) yield break;

        eventBus.Fire(new SetCurrencyHUDVisibility(ShowsCurrencies));
        eventBus.Fire(new SetMainMenuVisibilityEvent(ShowsMenu));
        eventBus.Fire(new SetProfileElementVisibility(false));
        eventBus.Fire(new SetMainMenuBackgroundEvent(MainMenuBackgroundMode.Default));

        if (!Screen) yield break;
        // The screen may still be closing after the last visit.
        yield return Screen.WaitUntilReady();
        if (!Screen || !Active) yield break;

        OnEnter(Screen);
        if (!Screen.CanEnter()) yield break;
        Screen.Enter(() =>
        {
            if (!Active) Screen.TryClose();
        });
    }

    protected virtual void OnEnter(TScreen screen) { }
    protected virtual void OnLeave() { }

    public void Shutdown()
    {
        Active = false;
        OnLeave();
        if (Screen) Screen.TryClose();
    }
}
