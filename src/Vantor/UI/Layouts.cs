namespace Vantor.UI;

/// <summary>Runs the requested layouts, at the end of the frame or at once.</summary>
public static class Layouts
{
    /// <summary>Layouts that still change each other after this many rounds are continued in the next frame.</summary>
    const int MaxRounds = 8;

    static readonly List<UIRect> Marked = [], Running = [];
    static UIRect? runningRoot;

    static Layouts() => Engine.Resetting += static () =>
    {
        Marked.Clear();
        Canvas.Drawn.Clear();
        runningRoot = null;
    };

    public static bool IsRebuilding => runningRoot != null;
    /// <summary>
    /// A number that is increased whenever sizes may have changed. Sizes that groups have measured are only valid while it stays the same.
    /// </summary>
    internal static int Version { get; private set; }

    /// <summary>Requests a new layout for a rectangle whose content or preferred size has changed.</summary>
    public static void Mark(UIRect rect)
    {
        Version++;
        if (rect.LayoutWaits) return;
        rect.LayoutWaits = true;
        Marked.Add(rect);
    }

    /// <summary>Requests a new layout after a component has changed. Does nothing if its object is destroyed.</summary>
    public static void Mark(Component part)
    {
        if (part.Object && part.Object.Rect is { } rect && rect) Mark(rect);
    }

    public static void RebuildNow(UIRect rect)
    {
        if (IsRebuilding)
        {
            Run(rect);
            return;
        }
        Mark(rect);
        RunMarked();
    }

    /// <summary>Updates all marked layouts and meshes. Called before each drawing.</summary>
    internal static void Update()
    {
        for (var i = 0; i < Canvas.Drawn.Count; i++) Canvas.Drawn[i].Fit();
        RunMarked();
        for (var i = 0; i < Canvas.Drawn.Count; i++) Canvas.Drawn[i].Renderer!.Update();
    }

    /// <summary>Requests a new layout for a rectangle whose size has changed, unless a running layout has set the size.</summary>
    internal static void SizeChanged(UIRect rect)
    {
        if (!IsRebuilding || rect != runningRoot && IsLaidOut(rect.Object) && !HasGroup(rect.Object.Parent)) Mark(rect);
    }

    static void RunMarked()
    {
        for (var round = 0; round < MaxRounds && Marked.Count > 0; round++)
        {
            Running.AddRange(Marked);
            Marked.Clear();
            var started = ++Version;
            foreach (var rect in Running) rect.LayoutWaits = false;
            foreach (var rect in Running)
            {
                if (!rect || FindRoot(rect.Object) is not { } root || root.LaidOut >= started) continue;
                Run(root);
                root.LaidOut = Version;
            }
            Running.Clear();
        }
    }

    /// <summary>
    /// Returns the outermost layout group around an object, or the object itself. The search ends at the first ancestor that isn't a layout
    /// group, since sizes don't depend on anything beyond it.
    /// </summary>
    static UIRect? FindRoot(SceneObject from)
    {
        var root = IsLaidOut(from) ? from : null;
        for (var o = from.Parent; HasGroup(o); o = o!.Parent) root = o;
        return root != null && root.ActiveInHierarchy ? root.Rect : null;
    }

    static bool HasGroup(SceneObject? o) => o && o.Get<LayoutGroup>() is { } group && group && group.Enabled;
    static bool IsLaidOut(SceneObject o) => HasGroup(o) || o.Get<ContentFitter>() is { } fitter && fitter && fitter.Enabled;

    static void Run(UIRect root)
    {
        var outer = runningRoot;
        runningRoot = root;
        try
        {
            // Widths are calculated first, since heights can depend on them, but not the other way round.
            for (var axis = 0; axis < 2; axis++)
            {
                Version++;
                Arrange(root.Object, axis);
            }
        }
        finally { runningRoot = outer; }
    }

    static void Arrange(SceneObject o, int axis)
    {
        if (!IsLaidOut(o)) return;
        if (o.Get<ContentFitter>() is { } fitter && fitter && fitter.Enabled) fitter.Fit(axis);
        if (o.Get<LayoutGroup>() is { } group && group && group.Enabled) group.Arrange(axis);
        var children = o.Children;
        for (var i = 0; i < children.Count; i++)
        {
            if (children[i].Active && children[i].Rect) Arrange(children[i], axis);
        }
    }
}
