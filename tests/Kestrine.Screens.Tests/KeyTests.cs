using System.Numerics;
using Quillon.UI.Lists;
using Vantor;

namespace Kestrine.Screens.Tests;

/// <summary>On a desktop, keys and the mouse do all that fingers do on a phone.</summary>
public sealed class KeyTests : EveryScreen
{
    /// <summary>Nobody presses more keys for one button.</summary>
    const int MostPresses = 12;

    /// <summary>What can be pressed. Lists use their rows again for others, so there it goes by the row's number.</summary>
    readonly record struct Target(SceneObject Object, int Row, string Name);

    readonly List<SceneObject> hits = [];
    readonly List<string> faults = [], trace = [];

    static Target Name(SceneObject control) => control.GetInParents<IListItem>() is { } row
        ? new(row.RectTransform.Object.GetInParents<FlowBaseScroll>()!.Object, row.Index, control.Name) : new(control, -1, control.Name);

    SceneObject Canvas => Session<GameCanvas>().Object;

    /// <summary>All that answers a finger now. What fills the screen behind a dialog does what the back key does.</summary>
    HashSet<Target> Touch()
    {
        HashSet<Target> found = [];
        var dispatcher = Session<EventDispatcher>();
        for (var x = 20; x < 1080; x += 40)
        for (var y = 20; y < 1920; y += 40)
        {
            hits.Clear();
            dispatcher.HitTest(new(x, y), hits);
            var control = hits.FirstOrDefault();
            while (control && control.Get<IPointerClick>() is null) control = control.Parent;
            if (!control || control.Get<UIButton>() is { } button && button && !button.FullyInteractable) continue;
            if (control.Rect!.ScreenArea is not { Width: >= 1080, Height: >= 1920 }) found.Add(Name(control));
        }
        return found;
    }

    void Strike(Key key)
    {
        Input.Inject(key, true);
        Engine.Frame();
        Input.Inject(key, false);
        Frames(8);
    }

    SceneObject? Focused =>
        Canvas.GetAllInChildren<Image>().Where(static image => image.Name == "Focus").Select(static image => image.Object.Parent).FirstOrDefault();

    static Vector2 Center(SceneObject control) => control.Rect!.ScreenArea.Center;

    /// <summary>Rows that aren't there yet lie beyond the last one that is, or before the first.</summary>
    Vector2 GetWay(Target to)
    {
        var from = Center(Focused!);
        if (to.Row < 0) return Center(to.Object) - from;
        var rows = to.Object.GetAllInChildren<IListItem>().OrderBy(row => Math.Abs(row.Index - to.Row)).ToList();
        if (rows[0].Index != to.Row) return 100 * (Center(rows[0].RectTransform.Object) - Center(rows[^1].RectTransform.Object));
        return Center(rows[0].RectTransform.Object.GetAllInChildren<IPointerClick>().Cast<Component>().First(button => button.Name == to.Name).Object) - from;
    }

    static ScrollView? GetView(SceneObject control) => control.Parent!.GetInParents<ScrollView>();

    /// <summary>
    /// Presses the arrow that points there, or the next best one. In another part of the screen, or once an arrow led astray: Tab.
    /// </summary>
    int Reach(Target target)
    {
        HashSet<(Target, Key)> tried = [];
        var view = target.Row < 0 ? GetView(target.Object) : target.Object.Get<ScrollView>();
        var isLost = false;
        for (var presses = 0; presses < 40; presses++)
        {
            if (Focused is not { } from || !from)
            {
                Strike(Key.Tab);
                continue;
            }
            trace.Add($"{from.Name}{Name(from).Row}");
            if (Name(from) == target) return presses;
            var way = GetWay(target);
            var (sideways, upright) = (way.X > 0 ? Key.Right : Key.Left, way.Y > 0 ? Key.Up : Key.Down);
            Key[] arrows = Math.Abs(way.X) > Math.Abs(way.Y) ? [sideways, upright] : [upright, sideways];
            if (GetView(from) != view || isLost && !view) Strike(Key.Tab);
            else
            {
                Strike(arrows.FirstOrDefault(key => tried.Add((Name(from), key)), Key.Tab));
                isLost |= Focused is { } next && GetView(next) != view;
            }
        }
        return 99;
    }

    [Fact]
    public void Probe()
    {
        var o = new System.IO.StringWriter();
        foreach (var screen in Ways.Keys)
        {
            Open(screen);
            Frames(10);
            var fingers = Touch();
            var views = Canvas.GetAllInChildren<ScrollView>();
            o.WriteLine($"== {screen.Name}: {fingers.Count}, {views.Length} views");
            foreach (var t in fingers)
            {
                trace.Clear();
                var n = Reach(t);
                if (n > 13) o.WriteLine("  " + string.Join(" ", trace.Take(25)));
                if (n > 13) o.WriteLine($"  {n} {t.Name} row {t.Row} {Path(t.Object)} {(t.Object ? t.Object.Rect!.ScreenArea : default)}");
                if (!IsOpen(screen)) { o.WriteLine("CLOSED"); break; }
            }
            ComeHome();
        }
        System.IO.File.WriteAllText("/tmp/k/keys.txt", o.ToString());
    }

    static string Path(SceneObject? o) => o ? Path(o.Parent) + "/" + o.Name : "";
}
