namespace Vantor.UI;

/// <summary>Runs the layouts that wait, at the end of the frame or at once.</summary>
public static class Layouts
{
    /// <summary>Layouts that still change each other after this many rounds go on in the next frame.</summary>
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
    /// <summary>Rises with every change. The sizes that groups have measured are cached for one version.</summary>
    internal static int Version { get; private set; }

    /// <summary>Requests a new layout after the rectangle's content, or the size that it asks for, has changed.</summary>
    public static void Mark(UIRect rect)
    {
        Version++;
        if (rect.LayoutWaits) return;
        rect.LayoutWaits = true;
        Marked.Add(rect);
    }

    /// <summary>Requests a new layout after a change of a component. Does nothing if its object is gone.</summary>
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

    /// <summary>Lays out what is marked and rebuilds marked meshes, before drawing.</summary>
    internal static void Update()
    {
        for (var i = 0; i < Canvas.Drawn.Count; i++) Canvas.Drawn[i].Fit();
        RunMarked();
        for (var i = 0; i < Canvas.Drawn.Count; i++) Canvas.Drawn[i].Renderer!.Update();
    }

    /// <summary>
    /// Marks a rectangle whose size has changed: that matters to its parent's layout and to its own, unless a running layout gave the size.
    /// </summary>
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

    /// <summary>Returns the topmost of the directly nested groups around an object, since the sizes below it depend on it.</summary>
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
            // Heights can depend on widths, never the other way round.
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
