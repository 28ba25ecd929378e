namespace Kestrine.Game.UI.Controls;

/// <summary>The controls that can be tapped now, or after scrolling, and the order in which keys move between them.</summary>
sealed class ControlsInReach
{
    /// <summary>
    /// The points at which a control is tested for taps. There are several, since something small may cover the control's centre.
    /// </summary>
    static readonly Vector2[] Places = [new(0.5f), new(0.5f, 0.15f), new(0.5f, 0.85f), new(0.15f, 0.5f), new(0.85f, 0.5f)];

    readonly SceneObject canvas;
    readonly EventDispatcher eventDispatcher;
    readonly List<KeyTarget> controls;

    public ControlsInReach(SceneObject canvas, EventDispatcher eventDispatcher)
    {
        this.canvas = canvas;
        this.eventDispatcher = eventDispatcher;
        controls = [.. KeyTarget.FindAll(canvas).Where(IsInReach)];
        // Controls that fill the whole screen are left out: they only close a dialog, which Escape does, too.
        if (controls.Count > 1) controls.RemoveAll(FillsScreen);
    }

    public int Count => controls.Count;
    public bool Contains(KeyTarget control) => controls.Contains(control);

    /// <summary>
    /// Returns the control that gets the focus first. Controls in view are preferred, then the default button, then buttons with a text,
    /// then wide controls.
    /// </summary>
    public KeyTarget? FindFirst() =>
        controls.OrderByDescending(IsInSight).ThenByDescending(IsDefaultButton)
        .ThenBy(static control => control.Component is UIButton { ComesLast: true } || IUnsolicitedOffer.IsPrice(control.Object))
        .ThenByDescending(static control => control.Component is UIButtonText)
        .ThenByDescending(static control => (int)control.Area.Width).ThenByDescending(static control => control.Area.Center.Y)
        .ThenBy(static control => control.Area.Center.X).Cast<KeyTarget?>().FirstOrDefault();

    public static bool IsPrice(KeyTarget control) => control.Object.Get<PriceTint>();

    static bool IsDefaultButton(KeyTarget control) => control.Component is UIButtonText { IsDefaultButton: true };

    /// <summary>
    /// Returns the control that Enter presses at once: the default button or, without one, the only button with a text. The latter must not
    /// be a price, and must be a primary button unless there are no other controls.
    /// </summary>
    public KeyTarget? FindDefaultButton()
    {
        foreach (var control in controls) if (IsDefaultButton(control) && IsInSight(control)) return control;
        KeyTarget[] labelled = [.. controls.Where(static control => control.Component is UIButtonText && IsInSight(control)).Take(2)];
        return labelled is [{ Component: UIButtonText button } only]
            && (button.IsPrimary || controls.Count == 1) && !IsPrice(only) ? only : null;
    }

    /// <summary>
    /// Returns the next or the previous control. A step from a control in a scroll view leaves the view. A step into another scroll view
    /// leads to a visible control.
    /// </summary>
    public KeyTarget FindFollowing(KeyTarget from, int step)
    {
        var at = controls.IndexOf(from);
        var left = from.View;
        do at = (at + step + controls.Count) % controls.Count;
        while (left && controls[at].View == left && controls[at] != from);
        var entered = controls[at].View;
        if (!entered || entered == left) return controls[at];
        return controls.Where(control => control.View == entered).OrderByDescending(IsInSight).First();
    }

    /// <summary>
    /// Returns the nearest control in a direction. Controls that are off to the side count as farther away, and controls outside the
    /// current scroll view come last.
    /// </summary>
    public KeyTarget? FindNext(KeyTarget from, Vector2 direction)
    {
        var (along, across) = direction.X != 0 ? (0, 1) : (1, 0);
        var here = from.Area;
        var view = from.View;
        var best = float.MaxValue;
        KeyTarget? next = null;

        foreach (var control in controls)
        {
            var there = control.Area;
            var way = there.Center - here.Center;
            var distance = way[along] * direction[along];
            // Controls that are side by side may be slightly offset, which doesn't put one of them above the other.
            if (control == from || distance < Math.Max(1, Math.Min(here.Size[along], there.Size[along]) / 4)) continue;

            // The left and right keys strongly prefer the same row. The up and down keys prefer controls that overlap horizontally.
            var (reach, weight) = along == 0 ? (Math.Max(here.Height, there.Height), 100) : (here.Width + there.Width, 3);
            var gap = Math.Max(0, Math.Abs(way[across]) - reach / 2);
            if (along == 0 && gap > distance) continue;

            var cost = distance + Math.Abs(way[across]) / 4 + weight * gap;
            if (view && !control.Object.IsChildOf(view.Object)) cost += 100_000;
            if (cost < best)
            {
                best = cost;
                next = control;
            }
        }

        return next;
    }

    public KeyTarget? FindInMiddle(ScrollView view) =>
        controls.Where(control => control.Object.IsChildOf(view.Object)).Cast<KeyTarget?>()
        .MinBy(control => Vector2.Distance(control!.Value.Area.Center, view.Window.ScreenArea.Center));

    public IEnumerable<ScrollView> Views => canvas.GetAllInChildren<ScrollView>().Where(view => IsOnTop(view.Object));

    bool IsInReach(KeyTarget control)
    {
        var shown = FindShown(control);
        if (shown != control.Object) return IsOnTop(shown);
        var area = control.Area;
        return Places.Any(place => KeyTarget.FindTapped(FindHit(area.Min + area.Size * place)) == shown);
    }

    bool FillsScreen(KeyTarget control)
    {
        var area = control.Area;
        var screen = canvas.Rect!.ScreenArea;
        return area.Width >= screen.Width && area.Height >= screen.Height;
    }

    static bool IsInSight(KeyTarget control) => FindShown(control) == control.Object;

    /// <summary>Returns the view that must be scrolled before the control is visible, or else the control itself.</summary>
    static SceneObject FindShown(KeyTarget control)
    {
        var shown = control.Object;
        for (var view = KeyTarget.GetView(shown); view; view = KeyTarget.GetView(view.Object))
        {
            if (!view.Window.ContainsScreenPoint(shown.Rect!.ScreenArea.Center)) shown = view.Object;
        }
        return shown;
    }

    /// <summary>Whether no dialog covers the object.</summary>
    public bool IsOnTop(SceneObject shown) => FindHit(shown.Rect!.ScreenArea.Center) is { } hit && hit.IsChildOf(shown);

    SceneObject? FindHit(Vector2 at) => canvas.Rect!.ContainsScreenPoint(at) ? eventDispatcher.FindHit(at) : null;
}
