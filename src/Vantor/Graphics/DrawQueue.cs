using System.Runtime.InteropServices;

namespace Vantor.Graphics;

/// <summary>The settings with which one camera draws its part of a frame.</summary>
struct DrawPass
{
    public RenderTexture Target;
    /// <summary>The part of the target that is drawn into, in fractions of its size.</summary>
    public Rect Viewport;
    public bool Clears;
    public Color? ClearColor;
    public Matrix4x4 ViewProjection;
    public Vector3 CameraPosition;
    /// <summary>The number of the target's pixels for each unit of the items' clip rectangles.</summary>
    public float ClipScale;
    internal int FirstCommand;
}

/// <summary>
/// Collects what a frame draws, and passes everything to the device together. Small and changed meshes are uploaded together. Successive
/// items that differ only in their position become one command.
/// </summary>
sealed class DrawQueue
{
    const int SmallMesh = 256;
    /// <summary>
    /// Meshes with more vertices than this are uploaded separately: copying them into the shared upload would take longer.
    /// </summary>
    const int LargeMesh = 2048;
    /// <summary>
    /// The initial capacity in vertices: more than the busiest moments of a song need, since growing would take a frame's time.
    /// </summary>
    const int UsualVertices = 16_384;

    struct Command
    {
        public Material Material;
        public PropertyBlock? Overrides;
        public Texture? Texture;
        public DrawState State;
        public Matrix4x4 World;
        /// <summary>The buffers with the vertices; 0 for the shared upload.</summary>
        public int Geometry;
        public int FirstIndex, IndexCount, FirstVertex;
        /// <summary>Whether the command's vertices are in world space, so that further items can be added to it.</summary>
        public bool IsOpen;
    }

    static readonly int WorldId = Shader.Property("_World"), ViewProjectionId = Shader.Property("_ViewProjection"),
        CameraPositionId = Shader.Property("_CameraPosition"), TargetSizeId = Shader.Property("_TargetSize"),
        RoomBesideId = Shader.Property("_RoomBeside");

    readonly List<DrawPass> passes = [];
    readonly List<Command> commands = new(1024);
    readonly VertexList vertices = new();
    readonly IndexList indices = new();
    readonly PropertyBlock passValues = new();
    readonly OwnGeometry shared = new();
    IGraphicsDevice? device;
    int upload = 1;

    public DrawQueue()
    {
        vertices.Reserve(UsualVertices);
        indices.Reserve(UsualVertices * 3);
    }

    IGraphicsDevice Device => device ??= Drawing.Device;

    /// <summary>The number of draw calls in the last frame.</summary>
    public int CommandCount { get; private set; }

    public void Begin(DrawPass pass)
    {
        pass.FirstCommand = commands.Count;
        passes.Add(pass);
    }

    public void Add(in DrawItem item)
    {
        var mesh = item.Mesh;
        if (item.IndexCount <= 0) return;
        var material = item.Material ? item.Material : Material.Plain;
        var shader = material.Shader;
        var state = new DrawState(material.Blend, material.Cull, material.TestsDepth, material.WritesDepth, item.Clip, item.Stencil);

        if (item.Overrides == null && item.IndexCount <= SmallMesh * 3 && (!shader || !shader.KeepsObjects))
        {
            Join(item, material, state);
            return;
        }
        var command = new Command
        {
            Material = material, Overrides = item.Overrides, Texture = item.Texture, State = state, World = item.World,
            FirstIndex = item.FirstIndex, IndexCount = item.IndexCount,
        };
        if (mesh.Vertices.Count <= SmallMesh || mesh.Vertices.Count <= LargeMesh && mesh.Changed >= Drawing.FrameNumber - 1)
        {
            if (mesh.Shared.Upload != upload)
            {
                mesh.Shared = (upload, vertices.Count, indices.Count);
                vertices.AddRange(mesh.Vertices.Span);
                indices.AddRange(mesh.Indices.Span);
            }
            command.FirstVertex = mesh.Shared.FirstVertex;
            command.FirstIndex += mesh.Shared.FirstIndex;
        }
        else command.Geometry = GetOwnGeometry(mesh);
        commands.Add(command);
    }

    /// <summary>
    /// Adds the item to the previous command if both are drawn with the same settings. Otherwise, adds it to a new command, to which later
    /// items can be added.
    /// </summary>
    void Join(in DrawItem item, Material material, in DrawState state)
    {
        var firstIndex = indices.Count;
        Place(item);

        if (commands.Count > passes[^1].FirstCommand)
        {
            ref var last = ref CollectionsMarshal.AsSpan(commands)[^1];
            if (last.IsOpen && ReferenceEquals(last.Material, material) && ReferenceEquals(last.Texture, item.Texture)
                && last.State == state)
            {
                last.IndexCount += item.IndexCount;
                return;
            }
        }

        commands.Add(new()
        {
            Material = material, Texture = item.Texture, State = state, World = Matrix4x4.Identity,
            FirstIndex = firstIndex, IndexCount = item.IndexCount, IsOpen = true,
        });
    }

    /// <summary>Copies the item's triangles into the shared upload, converted to positions in the world.</summary>
    void Place(in DrawItem item)
    {
        var source = item.Mesh.Vertices.Span;
        var sourceIndices = item.Mesh.Indices.Span.Slice(item.FirstIndex, item.IndexCount);
        int low = 0, high = source.Length - 1;
        if (sourceIndices.Length < item.Mesh.Indices.Count)
        {
            low = int.MaxValue;
            high = 0;
            foreach (var i in sourceIndices)
            {
                low = Math.Min(low, i);
                high = Math.Max(high, i);
            }
        }

        var offset = vertices.Count - low;
        var placed = vertices.Grow(high - low + 1);
        source[low..(high + 1)].CopyTo(placed);
        if (!item.World.IsIdentity)
        {
            var world = item.World;
            foreach (ref var v in placed)
            {
                v.Position = Vector3.Transform(v.Position, world);
                v.Normal = Vector3.TransformNormal(v.Normal, world);
            }
        }
        var to = indices.Grow(sourceIndices.Length);
        for (var i = 0; i < to.Length; i++) to[i] = sourceIndices[i] + offset;
    }

    int GetOwnGeometry(Mesh mesh)
    {
        var own = mesh.Own;
        if (own.Device != Device)
        {
            own.Handle = Device.CreateGeometry();
            own.Device = Device;
            mesh.IsStale = true;
        }
        if (!mesh.IsStale) return own.Handle;
        Device.WriteGeometry(own.Handle, mesh.Vertices.Span, mesh.Indices.Span, brief: mesh.Uploaded >= Drawing.FrameNumber - 1);
        mesh.Uploaded = Drawing.FrameNumber;
        mesh.IsStale = false;
        return own.Handle;
    }

    public void Submit()
    {
        if (shared.Handle == 0)
        {
            shared.Handle = Device.CreateGeometry();
            shared.Device = Device;
        }
        if (vertices.Count > 0) Device.WriteGeometry(shared.Handle, vertices.Span, indices.Span, brief: true);
        var passes = CollectionsMarshal.AsSpan(this.passes);
        for (var i = 0; i < passes.Length; i++)
            Run(passes[i], i + 1 < passes.Length ? passes[i + 1].FirstCommand : commands.Count);
        CommandCount = commands.Count;
        Discard();
    }

    /// <summary>Discards commands that were collected but not submitted because an exception ended the frame.</summary>
    public void Discard()
    {
        passes.Clear();
        commands.Clear();
        vertices.Clear();
        indices.Clear();
        upload++;
    }

    void Run(in DrawPass pass, int end)
    {
        Vector2 size = new(pass.Target.Width, pass.Target.Height);
        var area = pass.Viewport;
        int x = (int)MathF.Round(area.X * size.X), y = (int)MathF.Round(area.Y * size.Y);
        int width = (int)MathF.Round(area.Max.X * size.X) - x, height = (int)MathF.Round(area.Max.Y * size.Y) - y;
        Device.SetTarget(pass.Target.GetTarget(Device), x, y, width, height);
        if (pass.Clears) Device.Clear(pass.ClearColor);
        passValues.Set(ViewProjectionId, pass.ViewProjection);
        passValues.Set(CameraPositionId, new Vector4(pass.CameraPosition, 1));
        passValues.Set(TargetSizeId, new Vector4(width, height, 1f / width, 1f / height));
        passValues.Set(RoomBesideId, Display.RoomBeside);

        foreach (ref var command in CollectionsMarshal.AsSpan(commands)[pass.FirstCommand..end])
        {
            var shader = command.Material.Shader;
            var program = (shader ? shader : Material.Plain.Shader!).GetProgram(Device, command.Material.Keywords);
            Device.SetProgram(program);
            foreach (var uniform in program.Uniforms) SetUniform(uniform, command);
            var state = command.State;
            var scale = pass.ClipScale;
            if (state.Clip is { } clip)
                state = state with { Clip = new(clip.X * scale, clip.Y * scale, clip.Width * scale, clip.Height * scale) };
            Device.SetState(state);
            var geometry = command.Geometry != 0 ? command.Geometry : shared.Handle;
            Device.DrawTriangles(geometry, command.FirstIndex, command.IndexCount, command.FirstVertex);
        }
        if (pass.Target != Drawing.Screen) Device.FinishTarget(pass.Target.GetTarget(Device));
    }

    void SetUniform(ShaderUniform uniform, in Command command)
    {
        var property = uniform.Property;
        if (uniform.Kind == UniformKind.Texture)
        {
            var texture = property == Material.MainTextureId ? command.Texture : null;
            if (!texture && command.Overrides?.TryGet(property, out texture) != true
                && !command.Material.Properties.TryGet(property, out texture)) Shader.Globals.TryGet(property, out texture);
            Device.SetTexture(uniform.Unit, (texture ? texture : Texture.White).GetHandle(Device));
            return;
        }
        scoped ReadOnlySpan<Vector4> value = default;
        if (property == WorldId) value = MemoryMarshal.Cast<Matrix4x4, Vector4>(new ReadOnlySpan<Matrix4x4>(in command.World));
        else if (command.Overrides?.TryGet(property, out value) != true && !command.Material.Properties.TryGet(property, out value)
            && !passValues.TryGet(property, out value) && !Shader.Globals.TryGet(property, out value)) value = uniform.Initial;
        if (uniform.Changes(value)) Device.SetUniform(uniform, value);
    }
}
