namespace Gallery.Scenes.Toolkit;

/// <summary>A face that changes its expression by blend shapes, and an arm that bends at its elbow by bones.</summary>
public sealed class BonesAndBlendShapes : GalleryScene
{
    const int Neutral = 0, Happy = 3, Sad = 4, Angry = 5, Count = 6;
    static readonly Color Skin = Color.FromRgba(0xFFC9A8FF);

    RenderTest test = null!;
    SceneObject forearm = null!;

    public override float Duration => 16;

    public override void Build()
    {
        AddCamera(new(0, 0, -7));
        Material lit = new(Assets.Load<Shader>("lit"));
        var face = new SceneObject("Face") { LocalAngles = new(0, 180, 0) };
        var head = Shapes.Cube();
        // The lower half of the face is rosier.
        for (var i = 0; i < head.Vertices.Count; i++)
            if (head.Vertices[i].Position.Y < 0) head.Vertices[i] = head.Vertices[i] with { Color = new(1, 0.8f, 0.8f) };
        Add("Head", new(0, 0, 0), head, null).LocalScale = new(2.6f);
        // For the mouth and each brow: how far the left and the right end move up in an expression.
        var mouth = Add(
            "Mouth", new(0, -0.6f, 1.35f), Strip(1.4f), Shape((Happy, 0.35f, 0.35f), (Angry, -0.3f, -0.3f), (Sad, -0.3f, -0.3f)));
        var left = Add(
            "Left brow", new(-0.6f, 0.7f, 1.35f), Strip(0.7f), Shape((Happy, 0.15f, 0.15f), (Sad, -0.2f, 0.2f), (Angry, 0.2f, -0.2f)));
        var right = Add(
            "Right brow", new(0.6f, 0.7f, 1.35f), Strip(0.7f), Shape((Happy, 0.15f, 0.15f), (Sad, 0.2f, -0.2f), (Angry, -0.2f, 0.2f)));
        test = new SceneObject("Test").Add<RenderTest>();
        test.blendshapeA = mouth.Get<SkinnedMeshRenderer>();
        test.blendshapeB = left.Get<SkinnedMeshRenderer>();
        test.blendshapeC = right.Get<SkinnedMeshRenderer>();
        test.scenes = [face, BuildArm(lit)];

        SceneObject Add(string name, Vector3 place, Mesh mesh, BlendShape[]? shapes)
        {
            mesh.Skin = new([], [], shapes ?? []);
            var part = new SceneObject(name, face) { LocalPosition = place };
            part.Add<SkinnedMeshRenderer>(renderer => (renderer.SharedMesh, renderer.SharedMaterial) =
                (mesh, new(lit) { Color = shapes == null ? Skin : Color.FromRgba(0x3B1E6DFF), Cull = CullMode.None }));
            return part;
        }
    }

    /// <summary>
    /// Creates a horizontal bar for the mouth or a brow. It consists of two rectangles side by side, so that blend shapes can move its ends
    /// without its middle.
    /// </summary>
    static Mesh Strip(float length)
    {
        Mesh mesh = new();
        for (var i = 0; i < 3; i++)
            foreach (var y in (ReadOnlySpan<float>)[-0.08f, 0.08f])
                mesh.Vertices.Add(new() { Position = new((i - 1) * length / 2, y, 0), Normal = Vector3.UnitZ, Color = Color.White });
        mesh.Indices.AddRange([0, 1, 3, 3, 2, 0, 2, 3, 5, 5, 4, 2]);
        return mesh;
    }

    static BlendShape[] Shape(params (int Expression, float Left, float Right)[] ends)
    {
        var shapes = Enumerable.Range(Neutral, Count).Select(static i => new BlendShape("shape " + i, new Vector3[6])).ToArray();
        foreach (var (expression, left, right) in ends)
        {
            var moves = shapes[expression].Moves;
            moves[0].Y = moves[1].Y = left;
            moves[4].Y = moves[5].Y = right;
        }
        return shapes;
    }

    /// <summary>
    /// Builds an arm from one mesh and two bones. The mesh's first rows follow the upper bone, and later rows more and more the lower one.
    /// </summary>
    SceneObject BuildArm(Material lit)
    {
        const int rows = 16;
        const float length = 4;
        var arm = new SceneObject("Arm") { LocalAngles = new(-90, 0, 0) };
        var mesh = Shapes.Strip(0.8f, length, rows, Skin);
        mesh.Skin = new(
            [Matrix4x4.Identity, Matrix4x4.Identity],
            [.. Enumerable.Range(0, mesh.Vertices.Count).Select(static i => Math.Clamp((i / 2 - rows / 2 + 2) / 4f, 0, 1))
                .Select(static lower => new VertexBones(0, 1, 0, 0, new(1 - lower, lower, 0, 0)))], []);
        forearm = new("Forearm", arm);
        arm.Add<SkinnedMeshRenderer>(renderer => (renderer.SharedMesh, renderer.SharedMaterial, renderer.Bones) =
            (mesh, new(lit) { Cull = CullMode.None }, [arm, forearm]));
        return arm;
    }

    public override void Update(float time)
    {
        test.ThreeDSlider = time < 12 ? 1 : 0;
        forearm.LocalAngles = new(0, 60 * MathF.Sin(time * 2), 0);
    }
}

/// <summary>Shows one of several objects, which a slider selects, and lets a face go through its expressions.</summary>
public sealed class RenderTest : Component
{
    const int Shapes = 6;
    const float Whole = 100, ExpressionsPerSecond = 0.35f;

    [Authored] public float ThreeDSlider = 1;
    [Authored] public SceneObject[] scenes = [];
    [Authored] public SkinnedMeshRenderer? blendshapeA, blendshapeB, blendshapeC;
    [Authored] public Image? face;
    [Authored] public Sprite? DefaultSprite, HappySprite, SadSprite, AngrySprite;

    float emotionTimer;

    protected override void OnLateUpdate()
    {
        var shown = (int)MathF.Round((1 - Math.Clamp(ThreeDSlider, 0, 1)) * (scenes.Length - 1));
        for (var i = 0; i < scenes.Length; i++) scenes[i].Active = i == shown;

        emotionTimer += Time.Delta * ExpressionsPerSecond;
        var (sprite, a, b) = ((int)emotionTimer % 4) switch
        {
            1 => (HappySprite, 3, 3), 2 => (AngrySprite, 4, 5), 3 => (SadSprite, 5, 4), _ => (DefaultSprite, -1, -1),
        };
        Show(blendshapeA, a);
        Show(blendshapeB, b);
        Show(blendshapeC, b);
        if (face) face.Sprite = sprite;
    }

    static void Show(SkinnedMeshRenderer? part, int expression)
    {
        if (!part) return;
        for (var i = 0; i < Shapes; i++) part.SetBlendShapeWeight(i, i == expression ? Whole : 0);
    }
}
