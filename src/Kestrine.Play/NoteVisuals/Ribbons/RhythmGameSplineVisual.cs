using static Kestrine.Play.NoteVisuals.Ribbons.RhythmGameSplineVisualDefines;

namespace Kestrine.Play.NoteVisuals.Ribbons;

/// <summary>
/// The visible parts of a switch hold's ribbon: the body, its rim, the strip along its middle with a dot under the finger, and the glow.
/// </summary>
public sealed class RhythmGameSplineVisual : Component
{
    /// <summary>One of the ribbon's meshes. It has three shader vectors for each section of the path.</summary>
    public sealed class Submesh
    {
        public Submesh(string name, SceneObject parent, Mesh mesh, int sections, Material? material)
        {
            SceneObject = new(name, parent) { Layer = parent.Layer };
            MeshRenderer = SceneObject.Add<MeshRenderer>(renderer =>
            {
                renderer.SharedMesh = mesh;
                renderer.SharedMaterial = material;
                renderer.Overrides = Properties;
            });
            MeshVectors = new Vector4[sections * NumShaderVectorsPerSection];
            Properties.Set(VectorArrayPropertyId, MeshVectors);
            Properties.Set(VectorsPerSegmentPropertyId, NumShaderVectorsPerSection);
            Properties.Set(InteractionAlphaPropertyId, 1);
            Properties.Set(InteractionFadeEndTimePropertyId, (float)SwitchHoldSpline.NoTouch);
        }

        public SceneObject SceneObject { get; }
        public MeshRenderer MeshRenderer { get; }
        public PropertyBlock Properties { get; } = new(capacity: 12);
        public Vector4[] MeshVectors { get; }
    }

    public Submesh BaseMesh { get; set; } = null!;
    public Submesh? RimMesh { get; set; }
    public Submesh InnerMesh { get; set; } = null!;
    public Submesh HazeMesh { get; set; } = null!;
    public bool IsCheckpoint { get; set; }
}
