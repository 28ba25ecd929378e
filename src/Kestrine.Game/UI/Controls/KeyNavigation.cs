using Quillon.UI.Lists;
using Vantor.Animation;

namespace Kestrine.Game.UI.Controls;

/// <summary>
/// Lets the keyboard reach what a finger can: arrows go to what lies that way, Tab to one after the other, Enter presses. What isn't in sight
/// is scrolled there. While a song is played, keys belong to the song.
/// </summary>
public sealed class KeyNavigation : IUpdatableBehaviour, IDiDestroyedHandler
{
    const float ScrollTime = 0.2f;
    /// <summary>What an arrow moves a page by that has nothing to choose there.</summary>
    const float PageStep = 400;

    static readonly Vector2[] Places = [new(0.5f), new(0.5f, 0.15f), new(0.5f, 0.85f), new(0.15f, 0.5f), new(0.85f, 0.5f)];

    [Inject] readonly IDiUpdater updater = null!;
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly EventDispatcher eventDispatcher = null!;
    [Inject] readonly InteractionLocker interactionLocker = null!;
    [Inject] readonly GameCanvas gameCanvas = null!;
    [Inject] readonly AppStateMonitor appStateMonitor = null!;

    readonly List<SceneObject> hits = [];
    /// <summary>A button, or a text field.</summary>
    Component? focused;
    SceneObject? light, typing;
    GameControllerState playState;

    [Inject]
    void OnInit()
    {
        updater.AddUpdatable(this);
        eventBus.AddListener<GameControllerStateChangedEvent>(OnPlayChanged);
    }

    public void OnDiDestroyed()
    {
        updater.RemoveUpdatable(this);
        eventBus.RemoveListener<GameControllerStateChangedEvent>(OnPlayChanged);
    }

    void OnPlayChanged(GameControllerStateChangedEvent changed) => playState = changed.NewState;

    bool IsPlaying =>
        appStateMonitor.appState == AppStateType.RhythmGame
            && playState is not (GameControllerState.Paused or GameControllerState.Failed or GameControllerState.Results);

    public void Update()
    {
        if (focused && (IsPlaying || Input.TouchEvents.Length > 0 || Input.Wheel != Vector2.Zero)) Focus(null);
        if (IsTyping() || IsPlaying || interactionLocker.Locked) return;
        var presses = Input.WentDown(Key.Enter);
        var steps = Input.WentDown(Key.Tab) ? Input.IsDown(Key.Shift) ? -1 : 1 : 0;
        Vector2 direction = new(Pressed(Key.Right) - Pressed(Key.Left), Pressed(Key.Up) - Pressed(Key.Down));
        if (!presses && steps == 0 && direction == Vector2.Zero) return;

        var controls = gameCanvas.Object.GetAllInChildren<Component>().Where(IsInReach).ToList();
        // A tap beside a dialog does what Escape does.
        if (controls.Count > 1) controls.RemoveAll(FillsScreen);
        if (focused && !controls.Contains(focused)) Focus(null);
        if (!focused)
        {
            // The first key shows where one is, unless there is nothing to choose.
            Focus(FindFirst(controls));
            if (!focused) Scroll(direction);
            if (!presses || controls.Count != 1) return;
        }
        if (presses) Press();
        else if (steps != 0) Focus(FindFollowing(controls, steps));
        else if (FindNext(controls, direction) is { } next) Focus(next);
        else Scroll(direction);
    }

    static int Pressed(Key key) => Input.WentDown(key) ? 1 : 0;

    /// <summary>In a text field, all keys but Tab are its own, also the one that ends it.</summary>
    bool IsTyping()
    {
        var leaves = Input.WentDown(Key.Tab);
        if (eventDispatcher.Selected is { } field)
        {
            typing = field;
            if (!leaves) return true;
            eventDispatcher.Selected = null;
        }
        if (!typing) return false;
        if (Input.TouchEvents.Length == 0) Focus(typing.Get<InputField>());
        typing = null;
        return !leaves;
    }

    void Press()
    {
        if (focused is InputField field) field.Focus();
        else ((UIButton)focused!).OnTapped();
    }

    static Rect GetArea(Component control) => control.Object.Rect!.ScreenArea;

    bool FillsScreen(Component control)
    {
        var (area, screen) = (GetArea(control), gameCanvas.Object.Rect!.ScreenArea);
        return area.Width >= screen.Width && area.Height >= screen.Height;
    }

    /// <summary>A finger could press it too, if need be after scrolling.</summary>
    bool IsInReach(Component control)
    {
        if (control is not (UIButton { FullyInteractable: true } or InputField { IsInteractable: true }) || !control.IsActiveAndEnabled) return false;
        var shown = control.Object;
        for (var view = GetView(shown); view; view = GetView(view.Object))
        {
            if (!view.Window.ContainsScreenPoint(shown.Rect!.ScreenArea.Center)) shown = view.Object;
        }
        if (shown != control.Object) return IsOnTop(shown);
        // Something small may lie on its middle.
        var area = GetArea(control);
        return Places.Any(place => FindControl(FindHit(area.Min + area.Size * place)) == shown);
    }

    bool IsOnTop(SceneObject view) => FindHit(view.Rect!.ScreenArea.Center) is { } hit && hit.IsChildOf(view);

    SceneObject? FindHit(Vector2 at)
    {
        hits.Clear();
        if (gameCanvas.Object.Rect!.ContainsScreenPoint(at)) eventDispatcher.HitTest(at, hits);
        return hits.FirstOrDefault();
    }

    static ScrollView? GetView(SceneObject of) => of.Parent is { } parent && parent ? parent.GetInParents<ScrollView>() : null;

    static SceneObject? FindControl(SceneObject? from)
    {
        while (from && !from.Get<UIButton>() && !from.Get<InputField>()) from = from.Parent;
        return from;
    }

    /// <summary>A button that says what it does, or else the widest.</summary>
    static Component? FindFirst(List<Component> controls) =>
        controls.OrderByDescending(static control => control is UIButtonText).ThenByDescending(static control => (int)GetArea(control).Width)
        .ThenByDescending(static control => GetArea(control).Center.Y).ThenBy(static control => GetArea(control).Center.X).FirstOrDefault();

    /// <summary>What scrolls is left at once, however long it is: arrows lead through it.</summary>
    Component FindFollowing(List<Component> controls, int steps)
    {
        var (at, view) = (controls.IndexOf(focused!), GetView(focused!.Object));
        do at = (at + steps + controls.Count) % controls.Count;
        while (view && GetView(controls[at].Object) == view && controls[at] != focused);
        return controls[at];
    }

    /// <summary>The nearest that way. What lies off the line is further.</summary>
    Component? FindNext(List<Component> controls, Vector2 direction)
    {
        var (along, across) = direction.X != 0 ? (0, 1) : (1, 0);
        var from = GetArea(focused!);
        var best = float.MaxValue;
        Component? next = null;
        foreach (var control in controls)
        {
            var to = GetArea(control);
            var way = to.Center - from.Center;
            var distance = way[along] * direction[along];
            // Side by side, they needn't be quite level.
            if (control == focused || distance < Math.Max(1, Math.Min(from.Size[along], to.Size[along]) / 4)) continue;
            // Sideways, one stays in the row, with what is level; up and down, what overlaps will do.
            var (reach, weight) = along == 0 ? (Math.Max(from.Height, to.Height), 100) : (from.Width + to.Width, 3);
            var gap = Math.Max(0, Math.Abs(way[across]) - reach / 2);
            if (along == 0 && gap > distance) continue;
            var cost = distance + Math.Abs(way[across]) / 4 + weight * gap;
            if (cost < best) (best, next) = (cost, control);
        }
        return next;
    }

    void Focus(Component? control)
    {
        focused = control;
        if (light) light.Destroy();
        if (!control) return;
        light = new("Focus", control.Object);
        light.Add<UIRect>().Fill(-14, -14, -14, -14);
        var image = light.Add<Image>();
        (image.Sprite, image.Type, image.Touchable) = (Assets.Load<Sprite>("ui/focus"), ImageType.Sliced, false);
        for (var view = GetView(control.Object); view; view = GetView(view.Object)) Show(control.Object, view);
    }

    /// <summary>In the middle, so that the next ones are in reach.</summary>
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

    void Scroll(Vector2 direction)
    {
        foreach (var view in gameCanvas.Object.GetAllInChildren<ScrollView>())
        {
            if (IsOnTop(view.Object) && view.ScrollBy(direction * -PageStep)) return;
        }
    }
}
