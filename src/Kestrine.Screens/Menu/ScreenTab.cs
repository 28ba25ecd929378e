using System.Collections;
using Kestrine.Game.Widgets.Currencies;

namespace Kestrine.Screens.Menu;

/// <summary>A tab that shows one screen. Home has the player's profile and brings it back; here there is no room for it.</summary>
public abstract class ScreenTab<TScreen> : IMenuTab where TScreen : UIScreen
{
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] protected readonly EventBus eventBus = null!;

    /// <summary>Null until it was opened once.</summary>
    protected TScreen? Screen { get; private set; }

    public abstract MainMenuModel.Tab Tab { get; }
    public abstract MainMenuState State { get; }
    public virtual bool IsAvailable => true;
    public virtual bool IsLocked => false;
    public bool Active { get; private set; }
    /// <summary>Where nothing costs anything, the bar makes room.</summary>
    protected virtual bool ShowsCurrencies => true;
    /// <summary>A screen that takes all the room leads home by itself.</summary>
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
        // Another tab has taken its place meanwhile, and the bars are that one's.
        if (!Active) yield break;
        eventBus.Fire(new SetCurrencyHUDVisibility(ShowsCurrencies));
        eventBus.Fire(new SetMainMenuVisibilityEvent(ShowsMenu));
        eventBus.Fire(new SetProfileElementVisibility(false));
        eventBus.Fire(new SetMainMenuBackgroundEvent(MainMenuBackgroundMode.Default));
        if (!Screen) yield break;
        // It may still be on its way from the last visit.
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
