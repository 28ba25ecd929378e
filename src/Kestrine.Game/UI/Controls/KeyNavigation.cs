using Quillon.UI.Lists;

namespace Kestrine.Game.UI.Controls;

/// <summary>
/// Lets the keyboard reach every button: arrows go from one to the next, Enter presses it. While a song is played, keys belong to the song.
/// </summary>
public sealed class KeyNavigation : IUpdatableBehaviour, IDiDestroyedHandler
{
    [Inject] readonly IDiUpdater updater = null!;
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly EventDispatcher eventDispatcher = null!;
    [Inject] readonly InteractionLocker interactionLocker = null!;
    [Inject] readonly GameCanvas gameCanvas = null!;
    [Inject] readonly AppStateMonitor appStateMonitor = null!;

    readonly List<SceneObject> hits = [];
    UIButton? focused;
    SceneObject? light;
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
        if (focused && (IsPlaying || Input.TouchEvents.Length > 0)) Focus(null);
        var presses = Input.WentDown(Key.Enter);
        Vector2 direction = new(Pressed(Key.Right) - Pressed(Key.Left), Pressed(Key.Up) - Pressed(Key.Down));
        if (!presses && direction == Vector2.Zero || IsPlaying || interactionLocker.Locked || eventDispatcher.Selected) return;

        if (focused && !IsPressable(focused)) Focus(null);
        if (!focused)
        {
            // The first key shows where one is, unless there is nothing to choose.
            Focus(FindFirst());
            if (!presses || Pressable.Count() != 1) return;
        }
        if (presses) focused!.OnTapped();
        else if (FindNext(direction) is { } next) Focus(next);
    }

    static int Pressed(Key key) => Input.WentDown(key) ? 1 : 0;

    static Vector2 Center(UIButton button) => button.Rect.ScreenArea.Min + button.Rect.ScreenArea.Size / 2;

    /// <summary>A finger could press it too.</summary>
    bool IsPressable(UIButton button)
    {
        if (!button.IsActiveAndEnabled || !button.FullyInteractable) return false;
        hits.Clear();
        eventDispatcher.HitTest(Center(button), hits);
        return hits.Count > 0 && hits[0].GetInParents<UIButton>() == button;
    }

    IEnumerable<UIButton> Pressable => gameCanvas.Object.GetAllInChildren<UIButton>().Where(IsPressable);

    /// <summary>A button that says what it does, or else the widest.</summary>
    UIButton? FindFirst() =>
        Pressable.OrderByDescending(button => button is UIButtonText).ThenByDescending(button => (int)button.Rect.ScreenArea.Width)
        .ThenByDescending(button => Center(button).Y).ThenBy(button => Center(button).X).FirstOrDefault();

    /// <summary>The nearest that way; what lies off the line is further.</summary>
    UIButton? FindNext(Vector2 direction)
    {
        var from = Center(focused!);
        return Pressable.Where(button => button != focused && Vector2.Dot(Center(button) - from, direction) > 1).MinBy(button =>
        {
            var way = Center(button) - from;
            var along = Vector2.Dot(way, direction);
            return along + 3 * (way - along * direction).Length();
        });
    }

    void Focus(UIButton? button)
    {
        focused = button;
        if (light) light.Destroy();
        if (!button) return;
        light = new("Focus", button.Object);
        light.Add<UIRect>().Fill(-14, -14, -14, -14);
        var image = light.Add<Image>();
        (image.Sprite, image.Type, image.Touchable) = (Assets.Load<Sprite>("ui/focus"), ImageType.Sliced, false);
        // Rows of a list come into its middle, so that the next ones are in reach.
        if (button.Object.GetInParents<IListItem>() is { } row && button.Object.GetInParents<FlowBaseScroll>() is { } list && list)
            list.ScrollToListItem(row.Index, FlowBaseScroll.ListAnchor.Middle, FlowBaseScroll.ItemAnchor.Middle);
    }
}
