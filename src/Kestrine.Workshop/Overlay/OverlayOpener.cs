/*
 * Connects the overlay, the touch display and two test dialogs with the console's menu, a key and
 * the app's state. The constructor registers the handlers, and OnDiDestroyed takes them back.
 * Menu, key and main menu all lead to Open, which requests the overlay and stores it when the
 * callback delivers it; Unfold reuses a stored overlay.
 */
using Quillon.UI.Console;
using Quillon.UI.Console.Plugins;

namespace Kestrine.Workshop.Overlay;

/// <summary>
/// Shows the overlay's round button whenever the main menu is loaded. At other times, the console's menu or F2 opens the overlay.
/// </summary>
public sealed class OverlayOpener : IDiDestroyedHandler
{
    const string MenuPath = "Overlay", TouchesPath = "Touches", EmojisPath = "Emojis", FontsPath = "Fonts";

    readonly ScreenManager screenManager;
    readonly Signal<Performance_AppStateChangedEvent> stateChanged;
    QAOverlayDialog? overlay;
    TouchDebuggingScreen? touches;
    /// <summary>
    /// True between the request and its callback. The overlay field is still unset then, so it
    /// can't stop a second request alone.
    /// </summary>
    bool isOpening;

    public OverlayOpener(ScreenManager screenManager, Signal<Performance_AppStateChangedEvent> stateChanged)
    {
        this.screenManager = screenManager;
        this.stateChanged = stateChanged;
        stateChanged.Add(OnStateChanged);
        ZephConsole.AddMenu(MenuPath, Unfold);
        ZephCKeyBinding.BindDown([Key.F2], Unfold, "Overlay");
        ZephConsole.AddMenu(TouchesPath, ShowTouches);
        ZephConsole.AddMenu(EmojisPath, ShowEmojis);
        ZephConsole.AddMenu(FontsPath, ShowFonts);
    }

    /// <summary>
    /// Mirrors the constructor: a handler that is added there has to be removed here, or it would
    /// be called after the session has ended.
    /// </summary>
    public void OnDiDestroyed()
    {
        stateChanged.Remove(OnStateChanged);
        ZephConsole.RemoveMenu(MenuPath);
        ZephCKeyBinding.UnbindDown(Unfold);
        ZephConsole.RemoveMenu(TouchesPath);
        ZephConsole.RemoveMenu(EmojisPath);
        ZephConsole.RemoveMenu(FontsPath);
        if (overlay) overlay.Object.Destroy();
        if (touches) touches.Object.Destroy();
    }

    void OnStateChanged(Performance_AppStateChangedEvent change)
    {
        // The menus may run at another speed, but music can't.
        if (change.CurrentStage == Performance_AppStateChangedEvent.Stage.LoadedIntoRhythmGame) Time.Scale = 1;
        // If the overlay exists already, Open returns at once and leaves the panels as they are,
        // folded or not.
        if (change.CurrentStage == Performance_AppStateChangedEvent.Stage.LoadedIntoMainMenu) Open(isFolded: true);
    }

    void Unfold()
    {
        ZephConsole.instance!.Visible = false;
        if (overlay) overlay.Widget.HideVisuals(false);
        else Open(isFolded: false);
    }

    void Open(bool isFolded)
    {
        // The screen manager doesn't keep this screen, so a second request would create a second one.
        if (overlay || isOpening) return;
        isOpening = true;
        screenManager.RequestScreen<QAOverlayDialog>(opened =>
        {
            // Reset before the null check, so that the overlay can be requested again after a
            // request that gave nothing.
            isOpening = false;
            overlay = opened;
            if (!opened) return;
            opened.Widget.HideVisuals(isFolded);
            opened.Enter();
        }, lockInput: false);
    }

    void ShowEmojis()
    {
        ZephConsole.instance!.Visible = false;
        screenManager.RequestDialog<StreamableSpineTestDialog>();
    }

    void ShowFonts()
    {
        ZephConsole.instance!.Visible = false;
        screenManager.RequestDialog<NativeFontFindingDialog>();
    }

    void ShowTouches()
    {
        // Returns before the console is hidden, so the console stays open if the touch display is
        // already there.
        if (touches) return;
        ZephConsole.instance!.Visible = false;
        screenManager.RequestScreen<TouchDebuggingScreen>(opened =>
        {
            touches = opened;
            if (opened) opened.Enter();
        }, lockInput: false);
    }
}
