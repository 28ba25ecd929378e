using System.Collections;
using Kestrine.Game.Widgets.Currencies;

namespace Kestrine.Screens.Menu;

/// <summary>Opens the menu's tabs, one at a time: opening one closes the others.</summary>
public sealed class MainMenuController
{
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly MainMenuModel model = null!;
    [Inject] readonly DiContainer container = null!;
    [Inject] readonly AppStateMonitor appStateMonitor = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly HomePopups homePopups = null!;
    [Inject] readonly Signal<MainScreenEvent> mainScreen = null!;

    IReadOnlyList<IMenuTab> Tabs => field ??= container.Resolve<IMenuTab[]>() ?? [];

    [Inject]
    void PostInjectInitialise(Signal<ContextDisabledEvent> contextDisabled)
    {
        contextDisabled.Add(_ =>
        {
            // The tabs are closed now, so that a tab opens anew when the player comes back.
            EndCurrentFlows();
            model.AnimateInFromSongShown = false;
        });
        mainScreen.Add(_ => Open(MainMenuModel.Tab.Main));
        homePopups.Finished += RefreshRoostering;
    }

    public bool Has(MainMenuModel.Tab tab) => Tabs.Any(known => known.Tab == tab && known.IsAvailable);
    public bool IsLocked(MainMenuModel.Tab tab) => Tabs.Any(known => known.Tab == tab && known.IsLocked);
    public bool SongFlowActive => Tabs.Any(static tab => tab is { Tab: MainMenuModel.Tab.Main, Active: true });

    /// <summary>
    /// Opens what all menus share: the background, the currencies and the menu bar. The bar stays hidden until the first tab shows it.
    /// </summary>
    public IEnumerator Show()
    {
        model.ActiveTab = MainMenuModel.Tab.None;
        yield return Enter<FrontendBackgroundScreen>();
        yield return Enter<CurrencyHUD>();
        MainMenu? menu = null;
        yield return screenManager.GetScreen<MainMenu>(screen => menu = screen);
        if (!menu) yield break;
        menu.Setup(visible: false);
        if (menu.CanEnter()) menu.Enter();
    }

    /// <summary>Opens a screen that is part of all menus.</summary>
    public IEnumerator Enter<T>() where T : UIScreen => screenManager.GetScreen<T>(static screen =>
    {
        if (screen && screen.CanEnter()) screen.Enter();
    });

    /// <summary>
    /// Opens a tab, unless it is open already. Does nothing while a play is about to start: all dialogs close then, and a tab that one of
    /// them opens would keep the play waiting for ever.
    /// </summary>
    /// <param name="triggersNothing">Whether home starts no tutorial, since the player is led on to another screen at once.</param>
    /// <param name="forced">Whether a tab that is open already opens anew.</param>
    /// <param name="isWanted">Whether the player has chosen the tab themselves.</param>
    public IEnumerator StartFlow(MainMenuModel.Tab tab, bool triggersNothing = false, bool forced = false, bool isWanted = false)
    {
        if (Tabs.FirstOrDefault(known => known.Tab == tab) is not { } next) yield break;
        if (appStateMonitor.appState == AppStateType.RhythmGame || !forced && (next.Active || model.ActiveTab == tab)) yield break;
        EndCurrentFlows();
        model.ActiveTab = tab;
        homePopups.TriggersNothing = triggersNothing;
        homePopups.IsHomeWanted = isWanted;
        if (!next.OpensSilently) eventBus.Fire(new MainMenuControllerStateChangedEvent(next.State));
        yield return next.ShowCoroutine();
    }

    /// <summary>Opens the home tab. Called when the player goes back from another tab.</summary>
    public void GoBack() => mainScreen.Dispatch(default);

    public void Open(MainMenuModel.Tab tab) => coroutineRunner.StartCoroutine(StartFlow(tab, isWanted: true));

    public void EndCurrentFlows()
    {
        foreach (var tab in Tabs)
            if (tab.Active) tab.Shutdown();
    }

    /// <summary>Refreshes the menu bar's badges, after another screen may have changed them.</summary>
    public void RefreshRoostering() => screenManager.RequestScreen<MainMenu>(static menu =>
    {
        if (menu) menu.RefreshRoostering();
    }, lockInput: false);
}
