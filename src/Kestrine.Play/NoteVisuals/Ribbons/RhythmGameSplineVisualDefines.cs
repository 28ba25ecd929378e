namespace Kestrine.Play.NoteVisuals.Ribbons;

/// <summary>The number of sections of ribbons, the lengths of their parts, and the properties of their shader.</summary>
public sealed class RhythmGameSplineVisualDefines(GameInteractionData gameInteractionData, TrackSplineBeatmapData trackSplineBeatmapData)
{
    public const int NumRepeatBaseSectionsToPerfectPoint = 6;
    public const int NumRepeatBaseSectionsAtEnd = 3;
    public const int NumShaderVectorsPerSection = 3;
    /// <summary>
    /// The depths of the meshes where ribbons cross. Larger values are nearer. The values differ, since equal depths would cause
    /// flickering.
    /// </summary>
    public const float BaseMeshDefaultDepthValue = 0.1f, InnerMeshDepthValue = 1, RimMeshDepthValue = 0.5f;

    public static readonly int SolidColorId = Shader.Property("_SolidColor"), SolidColorOverrideId = Shader.Property("_SolidColorOverride"),
        VectorArrayPropertyId = Shader.Property("_Vectors"), VectorsPerSegmentPropertyId = Shader.Property("_VectorsPerSegment"),
        InteractionAlphaPropertyId = Shader.Property("_InteractionAlpha"),
        DepthValueOffsetPropertyId = Shader.Property("_DepthValueOffset"), HazeTintPropertyId = Shader.Property("_TintColor"),
        InteractionFadeEndTimePropertyId = Shader.Property("_FadeEndTime"), SpeedPropertyId = Shader.Property("_Speed"),
        ShatterPropertyId = Shader.Property("_Shatter");

    /// <summary>
    /// The number of sections into which ribbons are divided. Ribbons that don't bend to the finger need less
    /// computing, so they can have more sections.
    /// </summary>
    public int NumRepeatBaseSectionsToCreate => gameInteractionData.UseBasicSwitchHoldVisuals ? 80 : 50;
    /// <summary>The number of a ribbon's sections between the finger and the last beat, for its inner strip and for its body.</summary>
    public int NumRepeatInnerSectionsToCreate =>
        NumRepeatBaseSectionsToCreate - NumRepeatBaseSectionsToPerfectPoint - NumRepeatBaseSectionsAtEnd;
    public int LastBaseSection => NumRepeatBaseSectionsToCreate + 1;
    public int LastInnerSection => NumRepeatInnerSectionsToCreate + 1;

    public float TileWidth => trackSplineBeatmapData.TileWidth;
    public float Height => RhythmGameSplineMeshFactory.Height * TileWidth;
    // The lengths of the parts that keep their shape.
    public float CapLength => 0.25f * TileWidth;
    public float DotLength => 2 * RhythmGameSplineMeshFactory.DotRadius * TileWidth;
    public float InnerEndLength => RhythmGameSplineMeshFactory.DotRadius * TileWidth;
    public float HazeReach => RhythmGameSplineMeshFactory.HazeReach * TileWidth;
}
