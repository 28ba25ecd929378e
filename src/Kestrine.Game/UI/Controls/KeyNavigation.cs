using Quillon.UI.Console;
using Quillon.UI.Lists;
using Vantor.Animation;

namespace Kestrine.Game.UI.Controls;

/// <summary>
/// Controls the UI with the keyboard. Arrows move the focus to the next control in their direction, Tab moves it through all controls,
/// Enter presses the focused control, and the page keys scroll. Typing a letter starts editing a focused text field. While a song is
/// played, all keys belong to the song.
/// </summary>
public sealed class KeyNavigation : IUpdatableBehaviour, IDiDestroyedHandler
{
    const float ScrollTime = 0.2f;
    /// <summary>Distance by which an arrow key scrolls a text.</summary>
    const float ReadingStep = 400;

    [Inject] readonly IDiUpdater updater = null!;
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly EventDispatcher eventDispatcher = null!;
    [Inject] readonly InteractionLocker interactionLocker = null!;
    [Inject] readonly GameCanvas gameCanvas = null!;
    [Inject] readonly AppStateMonitor appStateMonitor = null!;

    readonly KeyRepeat keys = new(0.1);
    KeyTarget? focused;
    /// <summary>Time of the last press on Enter, taken from its key event, since a slow frame may contain two presses.</summary>
    double lastEnter;
    /// <summary>Seconds between the last press on Enter and the one before.</summary>
    double secondsBeforeEnter;
    /// <summary>Until this time, Enter doesn't pay the focused price. Set if quick presses on Enter have moved the focus there.</summary>
    double? seesPriceAt;
    /// <summary>
    /// Controls that have lost the focus, above all to a dialog. They get it back when they are in reach again, the last one first.
    /// </summary>
    readonly List<KeyTarget> covered = [];
    /// <summary>Whether Enter has just pressed a link with a simulated touch, which mustn't clear the focus.</summary>
    bool touchesLink;
    SceneObject? light;
    InputField? typing;
    GameControllerState playState;

    /// <summary>Whether a key was pressed that speeds up animations, as a tap anywhere does.</summary>
    public static bool Hurries =>
        !ZephConsole.HasKeyboard && (Input.WentDown(Key.Escape) || Input.WentDown(Key.Enter) || Input.WentDown(Key.Space));

    /// <summary>Whether a touch or a key press in this frame asks to speed up an animation. Also detected while input is locked.</summary>
    public static bool IsHurryAskedFor
    {
        get
        {
            foreach (var touch in Input.TouchEvents) if (touch.Phase == TouchPhase.Began) return true;
            return Hurries;
        }
    }

    [Inject]
    void Listen()
    {
        updater.AddUpdatable(this);
        eventBus.AddListener<GameControllerStateChangedEvent>(OnPlayChanged);
        Input.KeyEvent += OnKey;
    }

    public void OnDiDestroyed()
    {
        updater.RemoveUpdatable(this);
        eventBus.RemoveListener<GameControllerStateChangedEvent>(OnPlayChanged);
        Input.KeyEvent -= OnKey;
        Input.TextInputAwaited = false;
    }

    void OnPlayChanged(GameControllerStateChangedEvent changed) => playState = changed.NewState;

    void OnKey(Key key, bool isDown, double time)
    {
        if (key == Key.Enter && isDown)
        {
            secondsBeforeEnter = time - lastEnter;
            lastEnter = time;
        }
    }

    bool IsPlaying => appStateMonitor.appState == AppStateType.RhythmGame && playState is not
        (GameControllerState.TutorialPopups or GameControllerState.SongIntro or GameControllerState.Paused or GameControllerState.Failed
            or GameControllerState.Results);

    public void Update()
    {
        if (IsPlaying || Input.TouchEvents.Length > 0 && !touchesLink || Input.Wheel != Vector2.Zero)
        {
            Focus(null);
            covered.Clear();
        }
        touchesLink = false;
        if (focused is { Component: UIButton { Interactable: false } } && !IsTurning) LoseFocus();
        Input.TextInputAwaited = focused is { Component: InputField { IsActiveAndEnabled: true } };
        if (ZephConsole.HasKeyboard || FollowTyping() || IsPlaying || interactionLocker.Locked) return;
        var presses = Input.WentDown(Key.Enter);
        var writes = focused is { Component: InputField }
            && (Input.TypedText.Length > 0 || Input.ComposedText.Length > 0 || Input.WentDown(Key.Backspace));
        var step = Pressed(Key.Tab) * (Input.IsDown(Key.Shift) ? -1 : 1);
        var page = Pressed(Key.PageUp) - Pressed(Key.PageDown);
        Vector2 direction = new(Pressed(Key.Right) - Pressed(Key.Left), Pressed(Key.Up) - Pressed(Key.Down));
        if (!presses && !writes && step == 0 && page == 0 && direction == Vector2.Zero) return;
        var controls = FindControls();
        // If the focused control belongs to an ITurnsWithKeys, the left and right keys switch its item, unless a dialog covers the control.
        if (direction.X != 0 && FindTurned() is { } turned && controls.IsOnTop(focused!.Value.Object))
        {
            turned.Turn(forwards: direction.X > 0);
            return;
        }

        if (focused is { } before && !controls.Contains(before)) LoseFocus();
        if (page != 0)
        {
            TurnPage(controls, page);
            return;
        }
        if (focused is null)
        {
            // The first key only shows the focus, if possible on the control that had the focus before a dialog opened. But if it is clear
            // which control Enter means, Enter presses that control at once.
            var call = presses ? controls.FindDefaultButton() : null;
            Focus(TakeUncovered(controls) ?? call ?? controls.FindFirst());
            seesPriceAt = presses && focused is { } lit && ControlsInReach.IsPrice(lit) && secondsBeforeEnter < GetPause(lit)
                ? lastEnter + GetPause(lit) : null;
            if (call is null || focused != call) return;
        }
        if (focused is not { } from) return;
        if (presses && seesPriceAt is { } seen && (lastEnter < seen || secondsBeforeEnter < Input.QuickPressTime)
            && !IUnsolicitedOffer.HearsEveryPressOn(from.Object)) return;
        seesPriceAt = null;
        // The text field also gets the letter with which the player has begun to type.
        if (presses || writes)
        {
            from.Press();
            touchesLink = from.Link >= 0;
        }
        else if (step != 0) Focus(controls.FindFollowing(from, step));
        else Go(controls, from, direction);
    }

    /// <summary>
    /// Returns how many seconds a player needs to notice a price. Enter doesn't pay it earlier. Free items need only half as long.
    /// </summary>
    static double GetPause(KeyTarget price) =>
        price.Object.Get<PriceTint>() is { IsFree: false } ? Input.SlowPressTime : Input.QuickPressTime;

    void LoseFocus()
    {
        covered.Add(focused!.Value);
        Focus(null);
    }

    KeyTarget? TakeUncovered(ControlsInReach controls)
    {
        // Controls of closed screens are removed, so that a screen begins with a new focus when it opens again.
        covered.RemoveAll(static control => !control.Component
            || control.Object.GetInParents<UIScreen>(includeInactive: true) is { State: ScreenState.Inactive });
        var last = covered.FindLastIndex(controls.Contains);
        if (last < 0) return null;
        var found = covered[last];
        covered.RemoveAll(controls.Contains);
        return found;
    }

    /// <summary>
    /// Whether the focused control belongs to an <see cref="ITurnsWithKeys"/>. It then keeps the focus even if it isn't interactable for a
    /// moment, while the element moves.
    /// </summary>
    bool IsTurning => FindTurned() != null;

    ITurnsWithKeys? FindTurned() => focused is { Component: var control } && control && control.Object.ActiveInHierarchy
        && control.Object.GetInParents<ITurnsWithKeys>() is { } turned && turned.TurnsFrom(control.Object) ? turned : null;

    ControlsInReach FindControls() => new(gameCanvas.Object, eventDispatcher);

    int Pressed(Key key) => keys.IsStruck(key) ? 1 : 0;

    /// <summary>
    /// Moves the focus to a text field when the player stops typing in it. Returns whether the field has used this frame's keys. It doesn't
    /// use Tab, with which the player leaves the field.
    /// </summary>
    bool FollowTyping()
    {
        var leaves = Input.WentDown(Key.Tab);
        if (eventDispatcher.Selected is { } selected && selected.Get<InputField>() is { IsFocused: true } field)
        {
            typing = field;
            if (!leaves) return true;
            eventDispatcher.Selected = null;
        }
        if (!typing) return false;
        if (Input.TouchEvents.Length == 0) Focus(new(typing));
        typing = null;
        return !leaves;
    }

    void Go(ControlsInReach controls, KeyTarget from, Vector2 direction)
    {
        var next = controls.FindNext(from, direction);
        // Scrolls the current view to its end before the focus leaves it.
        for (var view = from.View; view && next?.Object.IsChildOf(view.Object) != true; view = KeyTarget.GetView(view.Object))
        {
            if (view.ScrollBy(direction * -ReadingStep)) return;
        }
        if (next is not null)
        {
            Focus(next);
            return;
        }
        foreach (var view in controls.Views)
        {
            if (view.ScrollBy(direction * -ReadingStep)) return;
        }
    }

    /// <summary>Scrolls the focused control's view by a page. Without a focus, a vertical list is preferred to a row of buttons.</summary>
    void TurnPage(ControlsInReach controls, int up)
    {
        var view = focused?.View;
        if (!view) view = controls.Views.Where(HasPages).OrderByDescending(static view => view.Vertical).FirstOrDefault();
        if (!view) return;
        var window = view.Window.Area.Size * up;
        if (view.ScrollBy(view.Vertical ? new(0, -window.Y) : new(window.X, 0))) Light(FindControls().FindInMiddle(view));
    }

    static bool HasPages(ScrollView view)
    {
        var axis = view.Vertical ? 1 : 0;
        return view.Content && view.Content.Area.Size[axis] > view.Window.Area.Size[axis] + 1;
    }

    /// <summary>Moves the focus without scrolling, so that a page stays where it was scrolled to.</summary>
    void Light(KeyTarget? control)
    {
        focused = control;
        if (light) light.Destroy();
        light = control?.AddLight();
    }

    void Focus(KeyTarget? control)
    {
        Light(control);
        if (control is not { } now) return;
        for (var view = now.View; view; view = KeyTarget.GetView(view.Object)) Show(now.Object, view);
    }

    /// <summary>Scrolls a control to the middle of the view, so that the next ones are in reach.</summary>
    static void Show(SceneObject control, ScrollView view)
    {
        view.StopMoving();
        if (view is FlowBaseScroll list && control.GetInParents<IListItem>() is { } row)
        {
            list.ScrollToListItem(
                row.Index, FlowBaseScroll.ListAnchor.Middle, FlowBaseScroll.ItemAnchor.Middle, scrollDelta: ScrollTime * 1000);
            return;
        }
        Vector2 there = new(
            view.GetNormalizedHorizontalScrollPositionFor(control.Rect!, 0.5f),
            view.GetNormalizedVerticalScrollPositionFor(control.Rect!, 0.5f));
        Tweens.To(() => view.NormalizedPosition, position => view.NormalizedPosition = position, there, ScrollTime)
            .SetEase(Ease.OutQuad).SetOwner(view);
    }
}
