using System.Collections;
using Kestrine.Game.UI.Loading;
using Quillon.UI.Console;

namespace Kestrine.Game.UI.Screens;

/// <summary>
/// Handles the device's back key, which is Escape on a keyboard. It closes the topmost screen, and asks before it quits the game.
/// </summary>
public sealed class AndroidBackButton : IBackButton, IUpdatableBehaviour, IDiDestroyedHandler
{
    [Inject] readonly InteractionLocker interactionLocker = null!;
    [Inject] readonly IDiUpdater updater = null!;
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject(Optional = true)] readonly LoadingScreenController? loadingScreenController = null;
    [Inject(Optional = true)] readonly GameCanvas? gameCanvas = null;
    [Inject(Optional = true)] readonly Signal<ShowPopupWithButtonsEvent>? popupSignal = null;
    /// <summary>Always the flags of the newest configuration, which may arrive after the start.</summary>
    [Inject(Optional = true)] readonly AppContextFeatureFlags? flags = null;

    /// <summary>
    /// The registered screens, the topmost last. A screen can be listed several times. When the back key is pressed, screens above the one
    /// that handles it are removed.
    /// </summary>
    readonly List<Component> screens = [];
    bool disable;

    [Inject]
    void Listen() => updater.AddUpdatable(this);

    public void OnDiDestroyed() => updater.RemoveUpdatable(this);

    public void Clean() => screens.Clear();

    public void AddScreen(Component behaviour)
    {
        ForgetDestroyed();
        screens.Add(behaviour);
    }

    /// <summary>Removes destroyed screens. Otherwise they would pile up if the player never presses the back key.</summary>
    void ForgetDestroyed() => screens.RemoveAll(static screen => !screen);

    public void Disable() => disable = true;
    public void Enable() => disable = false;

    public void Update()
    {
        // While the player types in a text field, Escape only ends the typing.
        if (Input.WentDown(Key.Escape) && !Input.TextInputActive && !ZephConsole.HasKeyboard)
            BackButton();
    }

    void BackButton()
    {
        if (disable || interactionLocker.Locked) return;

        // Destroyed screens are removed before indexes are used. Otherwise, a screen that opens meanwhile would remove them and change the
        // indexes.
        ForgetDestroyed();
        if (loadingScreenController is { Showing: true } && !CoversLoadingScreen(screens.FindLast(Listens))) return;

        while (screens.LastOrDefault() is { } behaviour)
        {
            var place = screens.Count - 1;
            if (Listens(behaviour))
            {
                Logger.InfoCh("UI", $"Back button pressed. Processing action for {behaviour}");
                // The screen keeps its place in the list until it has gone back, so that screens which it opens are listed above it.
                if (!GoBack(behaviour) && place < screens.Count && screens[place] == behaviour) screens.RemoveAt(place);
                return;
            }
            screens.RemoveAt(place);
        }
    }

    /// <summary>
    /// Whether the screen takes the back key. A screen with a canvas of its own stays active after it has closed, and would otherwise keep
    /// the key from all screens below.
    /// </summary>
    static bool Listens(Component behaviour) => behaviour && behaviour.IsActiveAndEnabled
        && behaviour is not (IIgnoresBackButton or UIScreen { HasDisplayCanvas: true, State: ScreenState.Inactive });

    /// <summary>
    /// Whether a dialog is shown above the loading screen, such as the terms at the first start. Only such a dialog can be closed with the
    /// back key, not the loading screen itself.
    /// </summary>
    bool CoversLoadingScreen(Component? top) =>
        top is UIDialog && gameCanvas && top.Object.Parent == gameCanvas.TransitionLayer.Object;

    /// <summary>Lets a screen go back. Returns true when it stays open.</summary>
    static bool GoBack(Component behaviour)
    {
        if (behaviour is IBackButtonHandler handler) return handler.OnBackButton();
        if (behaviour is not UIScreen screen) return false;
        if (!screen.CanClose()) return true;
        screen.Close();
        return false;
    }

    public void QuitScreen() => popupSignal?.Dispatch(new()
    {
        TitleLoc = TamberLang.GetTranslator("quit-screen-title"),
        DescriptionLoc = TamberLang.GetTranslator("quit-screen-description"),
        ButtonALoc = TamberLang.GetTranslator("quit-screen-ok"), ActionA = CloseAppBtnClicked,
        ButtonBLoc = TamberLang.GetTranslator("quit-screen-cancel"),
    });

    void CloseAppBtnClicked()
    {
        if (flags is { FeatureFlags.AndroidBackButtonMinimises: true })
        {
            Logger.Warn("Minimising app via back button!");
            coroutineRunner.StartCoroutine(WaitAndPauseApp());
            return;
        }
        Logger.Warn("Quitting app via back button!");
        Engine.Quit();
    }

    /// <summary>Minimises the game after the popup has closed, so that the popup isn't there when the player returns.</summary>
    IEnumerator WaitAndPauseApp()
    {
        using (eventBus.LockInteraction("WaitAndPauseApp"))
            yield return new WaitSeconds(0.3);
        Engine.Platform.Minimise();
    }
}
