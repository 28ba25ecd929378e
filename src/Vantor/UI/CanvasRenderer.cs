using System.Runtime.InteropServices;
using Vantor.Graphics;

namespace Vantor.UI;

/// <summary>Draws all UI elements in a canvas with few draw calls: neighbours that look alike share a mesh.</summary>
/// <remarks>
/// The work depends on what has changed. If nothing has changed, the finished items are used again. After a change of a position, an alpha
/// or a mesh, only the shared meshes that contain it are built again. After a change of the order, of an object's activity or of a mask,
/// the whole tree is searched. A frame (a nested canvas, or a scroll view's content) has meshes of its own, which needn't be rebuilt when
/// the frame moves.
/// </remarks>
public sealed class CanvasRenderer(Canvas canvas) : IDrawSource
{
    enum Role : byte { Shown, MaskBegin, MaskEnd }

    readonly record struct Entry(Graphic Graphic, Role Role, byte MaskDepth, SceneObject Frame, RectMask? Clip, CanvasGroup? Group);

    /// <summary>Neighbouring graphics that share a mesh.</summary>
    sealed class Run
    {
        public Mesh Mesh = new();
        public Entry Look;
        public Material Material = null!;
        public Texture? Texture;
        public int First, Count;
        /// <summary>Hashes of the graphics in the mesh, and of their state when they were copied.</summary>
        public long Parts, Content;
    }

    readonly List<Entry> entries = [];
    readonly List<Run> runs = [];
    int runCount, alphaChanges = -1;
    /// <summary>
    /// The topmost opaque graphic that covers the whole screen. It hides all runs of graphics before its own run, so they aren't drawn.
    /// </summary>
    Graphic? ground;
    int groundRun;

    internal readonly List<Graphic> WaitingMeshes = [];
    internal bool OrderChanged = true, RunsChanged, ColorsChanged;

    /// <summary>
    /// The objects without children that have moved. If an object with children has moved, all objects are placed again instead. The list's
    /// memory is allocated at the start, since on some canvases, the first movement happens during a song.
    /// </summary>
    readonly List<UIRect> moved = new(16);
    bool allMoved;
    // The placement of the last graphic's parent. It is kept, since the next graphic is often a sibling.
    SceneObject? lastParent, lastFrame;
    Matrix4x4 parentPlacement;

    public Camera? Camera => canvas.Root.ViewingCamera;
    public int Order => canvas.Order;
    public int Layer => canvas.Object.Layer;

    /// <summary>The number of meshes that were built by the last update that built any, for tests and optimisation.</summary>
    public int PopulatedMeshes { get; private set; }
    /// <summary>The number of shared meshes that were rebuilt by the last update.</summary>
    public int CopiedRuns { get; private set; }

    // The ground's position is checked each time: if the ground is in a nested canvas or in scrolled content, it can move without an update
    // of this renderer.
    public bool HidesAll => ground && !Drawing.DrawsHidden && !Camera && CoversScreen(ground);

    public void Draw(List<DrawItem> into)
    {
        RectMask? clip = null;
        Rect? clipArea = null;
        for (var i = HidesAll ? groundRun : 0; i < runCount; i++)
        {
            var run = runs[i];
            if (run.Mesh.Indices.Count == 0) continue;

            if (!ReferenceEquals(run.Look.Clip, clip))
            {
                clip = run.Look.Clip;
                clipArea = clip ? clip.ScreenArea : null;
            }
            if (clipArea is { } area && (area.Width <= 0 || area.Height <= 0)) continue;

            into.Add(new()
            {
                Mesh = run.Mesh, IndexCount = run.Mesh.Indices.Count, Material = run.Material, Texture = run.Texture,
                World = run.Look.Frame.LocalToWorld, Clip = clipArea, Stencil = GetStencil(run.Look),
            });
        }
    }

    // The stencil counts the masks that cover a pixel. A masked graphic is drawn only where all masks around it cover the pixel.
    static StencilUse? GetStencil(in Entry look) => look.Role switch
    {
        Role.MaskBegin => new(look.MaskDepth, 255, 255, StencilTest.Equal, StencilAction.Increase),
        Role.MaskEnd => new((byte)(look.MaskDepth + 1), 255, 255, StencilTest.Equal, StencilAction.Decrease),
        _ => look.MaskDepth == 0 ? null : new(look.MaskDepth, 255, 0, StencilTest.Equal, StencilAction.Keep),
    };

    bool HasMoved => allMoved || moved.Count > 0;

    internal void Move(UIRect rect)
    {
        if (allMoved) return;
        if (rect.Object.Children.Count > 0 || moved.Count > entries.Count / 2) allMoved = true;
        else if (rect.Drawn) moved.Add(rect);
    }

    internal void Update()
    {
        PopulatedMeshes = 0;
        CopiedRuns = 0;
        var changed = OrderChanged || RunsChanged || ColorsChanged || HasMoved || WaitingMeshes.Count > 0
            || alphaChanges != CanvasGroup.AlphaChanges;
        if (!changed) return;

        if (OrderChanged) Walk();
        for (var i = 0; i < WaitingMeshes.Count; i++)
        {
            var graphic = WaitingMeshes[i];
            if (!graphic || !graphic.MeshWaits || graphic.Renderer != this || !graphic.IsActiveAndEnabled) continue;
            var wasEmpty = graphic.Mesh.Indices.Count == 0;
            graphic.BuildMesh();
            PopulatedMeshes++;
            // If a graphic has become empty, or is no longer empty, the runs around it change. A text may also have moved to another
            // texture.
            RunsChanged |= wasEmpty != (graphic.Mesh.Indices.Count == 0) || !ReferenceEquals(graphic.DrawnTexture, graphic.MainTexture);
        }
        WaitingMeshes.Clear();
        if (HasMoved || OrderChanged) Place();
        if (alphaChanges != CanvasGroup.AlphaChanges || OrderChanged) Fade();
        if (RunsChanged || OrderChanged) Part();
        for (var i = 0; i < runCount; i++) Copy(runs[i]);
        ground = FindGround();
        OrderChanged = false;
        RunsChanged = false;
        ColorsChanged = false;
        alphaChanges = CanvasGroup.AlphaChanges;
    }

    /// <summary>
    /// Rebuilds the shared meshes with only the memory that they need. Until this is called, they keep the capacity of their largest
    /// content, so that nothing has to be allocated during a song.
    /// </summary>
    public static void ForgetSpareRoom()
    {
        foreach (var canvas in Canvas.Drawn) canvas.Renderer!.RenewMeshes();
    }

    void RenewMeshes()
    {
        foreach (var run in runs)
        {
            run.Mesh = new();
            run.Parts = 0;
        }
        RunsChanged = true;
    }

    void Walk()
    {
        entries.Clear();
        Walk(canvas.Object, canvas.Object, null, CanvasGroup.At(canvas.Object.Parent), 0);
        // This is the maximum that Move can add, so that nothing is allocated during a song.
        moved.EnsureCapacity(entries.Count / 2 + 1);
    }

    void Walk(SceneObject o, SceneObject frame, RectMask? clip, CanvasGroup? group, byte depth)
    {
        if (!o.Active) return;

        Graphic? graphic = null;
        Mask? mask = null;
        RectMask? inner = null;
        var components = o.Components;
        for (var i = 0; i < components.Count; i++)
        {
            var c = components[i];
            if (c is Canvas nested && nested != canvas)
            {
                if (!nested.Enabled || nested.OverridesOrder) return;
                frame = o;
            }
            if (!c.Enabled) continue;
            if (c is Graphic g) graphic = g;
            else if (c is CanvasGroup found) group = found;
            else if (c is Mask m) mask = m;
            else if (c is RectMask r) inner = r;
        }

        if (o.Rect is { } rect && rect)
        {
            rect.Renderer = this;
            if (rect.MovesAsOne) frame = o;
            rect.IsFrame = ReferenceEquals(frame, o);
            rect.Drawn = graphic;
        }

        if (graphic)
        {
            graphic.Renderer = this;
            graphic.Frame = frame;
            if (graphic.MeshWaits) WaitingMeshes.Add(graphic);
            if (!mask || mask.ShowGraphic) entries.Add(new(graphic, Role.Shown, depth, frame, clip, group));
            if (mask) entries.Add(new(graphic, Role.MaskBegin, depth, frame, clip, group));
        }
        else mask = null;

        var outerClip = clip;
        if (inner)
        {
            inner.Outer = clip;
            clip = inner;
        }

        var children = o.Children;
        var childDepth = mask ? (byte)(depth + 1) : depth;
        for (var i = 0; i < children.Count; i++) Walk(children[i], frame, clip, group, childDepth);
        if (mask) entries.Add(new(graphic!, Role.MaskEnd, depth, frame, outerClip, group));
    }

    /// <summary>
    /// Updates the positions of the graphics that have moved, relative to the nested canvas or scrolled content that contains them.
    /// </summary>
    void Place()
    {
        if (allMoved || OrderChanged)
        {
            foreach (ref var entry in CollectionsMarshal.AsSpan(entries))
                if (entry.Role != Role.MaskEnd) Place(entry.Graphic);
        }
        else foreach (var rect in moved) Place(rect.Drawn!);
        moved.Clear();
        allMoved = false;
        lastParent = null;
        lastFrame = null;
    }

    void Place(Graphic graphic)
    {
        var o = graphic.Object;
        var placement = Matrix4x4.Identity;
        if (!ReferenceEquals(o, graphic.Frame))
        {
            if (!ReferenceEquals(o.Parent, lastParent) || !ReferenceEquals(graphic.Frame, lastFrame))
            {
                lastParent = o.Parent;
                lastFrame = graphic.Frame;
                parentPlacement = Matrix4x4.Identity;
                for (var above = lastParent!; !ReferenceEquals(above, lastFrame); above = above.Parent!)
                    parentPlacement *= GetLocalMatrix(above);
            }
            placement = GetLocalMatrix(o) * parentPlacement;
        }

        if (placement == graphic.Placement) return;
        graphic.Placement = placement;
        graphic.Version++;
    }

    static Matrix4x4 GetLocalMatrix(SceneObject o)
    {
        var matrix = Matrix4x4.CreateScale(o.LocalScale);
        if (!o.LocalRotation.IsIdentity) matrix *= Matrix4x4.CreateFromQuaternion(o.LocalRotation);
        matrix.Translation = o.LocalPosition;
        return matrix;
    }

    void Fade()
    {
        CanvasGroup? group = null;
        var alpha = 1f;
        foreach (ref var entry in CollectionsMarshal.AsSpan(entries))
        {
            if (!ReferenceEquals(entry.Group, group))
            {
                group = entry.Group;
                alpha = group ? group.TotalAlpha : 1;
            }

            var graphic = entry.Graphic;
            if (graphic.GroupAlpha == alpha) continue;
            RunsChanged |= graphic.GroupAlpha == 0 || alpha == 0;
            graphic.GroupAlpha = alpha;
            graphic.Version++;
        }
    }

    static bool IsEmpty(in Entry entry) =>
        entry.Graphic.Mesh.Indices.Count == 0 || entry.Role == Role.Shown && entry.Graphic.GroupAlpha * entry.Graphic.Tint.A == 0;

    /// <summary>Divides the entries into runs that are drawn with one call each.</summary>
    void Part()
    {
        runCount = 0;
        Run? run = null;
        for (var i = 0; i < entries.Count; i++)
        {
            var entry = entries[i];
            var graphic = entry.Graphic;
            graphic.DrawnTexture = graphic.MainTexture;

            if (!IsEmpty(entry))
            {
                var material = entry.Role == Role.Shown ? graphic.DrawnMaterial : UIMaterials.Mask;
                // Masks aren't joined: they could overlap, and each must be applied separately.
                var joins = run != null && entry.Role == Role.Shown && (run.Look with { Graphic = graphic, Group = entry.Group }) == entry
                    && ReferenceEquals(run.Material, material) && ReferenceEquals(run.Texture, graphic.DrawnTexture);
                if (!joins)
                {
                    if (runCount == runs.Count) runs.Add(new());
                    run = runs[runCount++];
                    run.Look = entry;
                    run.Material = material;
                    run.Texture = graphic.DrawnTexture;
                    run.First = i;
                }
            }

            if (run != null) run.Count = i + 1 - run.First;
        }

        // Unused runs are kept for the next screen, but their pictures are released. Their meshes are copied again when they are used,
        // since the graphics may change meanwhile.
        for (var i = runCount; i < runs.Count && runs[i].Material != null!; i++)
        {
            var unused = runs[i];
            unused.Look = default;
            unused.Material = null!;
            unused.Texture = null;
            unused.Parts = 0;
        }
    }

    Graphic? FindGround()
    {
        // Only graphics as high as the canvas are checked: finding the position of every small one would take longer than drawing it.
        var height = canvas.Rect.Area.Height;
        for (groundRun = runCount - 1; groundRun >= 0; groundRun--)
        {
            var run = runs[groundRun];
            if (run.Look is not { MaskDepth: 0, Clip: null } || !ReferenceEquals(run.Material, UIMaterials.Plain)) continue;
            foreach (ref var entry in CollectionsMarshal.AsSpan(entries).Slice(run.First, run.Count))
            {
                var graphic = entry.Graphic;
                if (graphic.Rect.Area.Height >= height && IsOpaque(graphic) && CoversScreen(graphic)) return graphic;
            }
        }
        return null;
    }

    /// <summary>
    /// Whether the graphic hides everything behind it. This is only known of plain images, since other graphics have their own shapes and
    /// colours.
    /// </summary>
    static bool IsOpaque(Graphic graphic) =>
        graphic.GetType() == typeof(Image) && graphic is Image { Sprite: null, Type: ImageType.Simple } && graphic.Mesh.Vertices.Count == 4
            && graphic.Color.A * graphic.Tint.A * graphic.GroupAlpha >= 1;

    static bool CoversScreen(Graphic graphic)
    {
        var rect = graphic.Rect;
        var width = Display.Width;
        var height = Display.Height;
        return rect.ContainsScreenPoint(default) && rect.ContainsScreenPoint(new(width, 0))
            && rect.ContainsScreenPoint(new(0, height)) && rect.ContainsScreenPoint(new(width, height));
    }

    /// <summary>Copies the meshes of a run's graphics into its shared mesh, if they have changed.</summary>
    void Copy(Run run)
    {
        var entries = CollectionsMarshal.AsSpan(this.entries).Slice(run.First, run.Count);
        long parts = (int)run.Look.Role, content = 0;
        int vertices = 0, indices = 0;
        foreach (ref var entry in entries)
        {
            if (IsEmpty(entry)) continue;
            var graphic = entry.Graphic;
            parts = (parts * 1000003 ^ graphic.InstanceId) * 1000003 ^ graphic.Mesh.Vertices.Count * 65537 + graphic.Mesh.Indices.Count;
            content = content * 1000003 ^ graphic.Version;
            vertices += graphic.Mesh.Vertices.Count;
            indices += graphic.Mesh.Indices.Count;
        }
        if (parts == run.Parts && content == run.Content) return;
        var isNew = parts != run.Parts || run.Look.Role != Role.Shown;
        run.Parts = parts;
        run.Content = content;
        CopiedRuns++;

        var mesh = run.Mesh;
        if (isNew)
        {
            mesh.Clear();
            mesh.Vertices.Grow(vertices);
            mesh.Indices.Grow(indices);
        }
        int vertex = 0, index = 0;
        foreach (ref var entry in entries)
        {
            if (IsEmpty(entry)) continue;
            var graphic = entry.Graphic;
            int vertexCount = graphic.Mesh.Vertices.Count, indexCount = graphic.Mesh.Indices.Count;
            if (isNew || graphic.CopiedVersion != graphic.Version)
            {
                CopyVertices(graphic, run.Look.Role, mesh.Vertices.Span.Slice(vertex, vertexCount));
                var from = graphic.Mesh.Indices.Span;
                var to = mesh.Indices.Span.Slice(index, indexCount);
                for (var i = 0; i < to.Length; i++) to[i] = from[i] + vertex;
            }
            vertex += vertexCount;
            index += indexCount;
        }
        mesh.Apply();
    }

    static void CopyVertices(Graphic graphic, Role role, Span<Vertex> to)
    {
        graphic.Mesh.Vertices.Span.CopyTo(to);
        var tint = role == Role.Shown ? graphic.Tint * new Color(1, 1, 1, graphic.GroupAlpha) : Color.White;
        foreach (ref var vertex in to)
        {
            vertex.Position = Vector3.Transform(vertex.Position, graphic.Placement);
            vertex.Color *= tint;
        }
        if (role == Role.Shown) graphic.CopiedVersion = graphic.Version;
    }

    /// <summary>Adds all touchable objects under a point, the topmost first.</summary>
    internal void HitTest(Vector2 screen, List<SceneObject> into)
    {
        if (OrderChanged || HasMoved) Update();

        SceneObject? frame = null;
        var inFrame = Vector2.Zero;
        var isSeen = false;
        for (var i = entries.Count - 1; i >= 0; i--)
        {
            var entry = entries[i];
            var graphic = entry.Graphic;
            if (entry.Role == Role.MaskEnd || entry.Role == Role.MaskBegin && i > 0 && entries[i - 1].Graphic == graphic) continue;
            if (!graphic || !graphic.Touchable || !graphic.IsActiveAndEnabled) continue;

            if (!ReferenceEquals(entry.Frame, frame))
            {
                frame = entry.Frame;
                isSeen = frame.Rect!.ScreenToLocal(screen, out inFrame);
            }

            if (isSeen && Covers(graphic, inFrame, screen) && graphic.IsHit(screen) && Accepts(graphic.Object, screen))
                into.Add(graphic.Object);
        }
    }

    static bool Covers(Graphic graphic, Vector2 inFrame, Vector2 screen)
    {
        ref readonly var m = ref graphic.Placement;
        if (m.M13 != 0 || m.M23 != 0 || m.M43 != 0) return graphic.Rect.ContainsScreenPoint(screen);
        var size = m.M11 * m.M22 - m.M12 * m.M21;
        if (size == 0) return false;
        var at = inFrame - new Vector2(m.M41, m.M42);
        return graphic.Rect.Area.Contains(new((at.X * m.M22 - at.Y * m.M21) / size, (at.Y * m.M11 - at.X * m.M12) / size));
    }

    static bool Accepts(SceneObject at, Vector2 screen)
    {
        if (!CanvasGroup.LetsTouch(at)) return false;
        for (var o = at; o; o = o.Parent)
        {
            var components = o.Components;
            for (var i = 0; i < components.Count; i++)
            {
                if (components[i] is ITouchFilter filter && components[i].Enabled && !filter.Accepts(screen)) return false;
                if (components[i] is Canvas { OverridesOrder: true }) return true;
            }
        }
        return true;
    }
}
