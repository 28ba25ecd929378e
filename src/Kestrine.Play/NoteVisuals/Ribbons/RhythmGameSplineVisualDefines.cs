namespace Kestrine.Play.NoteVisuals.Ribbons;

/// <summary>How ribbons are divided, and what their shader is told.</summary>
public sealed class RhythmGameSplineVisualDefines(GameInteractionData gameInteractionData, TrackSplineBeatmapData trackSplineBeatmapData)
{
    public const int NumRepeatBaseSectionsToPerfectPoint = 6;
    public const int NumRepeatBaseSectionsAtEnd = 3;
    public const int NumShaderVectorsPerSection = 3;
    /// <summary>Larger is nearer, where ribbons cross. No two are the same, or they would tear each other.</summary>
    public const float BaseMeshDefaultDepthValue = 0.1f, InnerMeshDepthValue = 1, RimMeshDepthValue = 0.5f;

    public static readonly int SolidColorId = Shader.Property("_SolidColor"), SolidColorOverrideId = Shader.Property("_SolidColorOverride"),
        VectorArrayPropertyId = Shader.Property("_Vectors"), VectorsPerSegmentPropertyId = Shader.Property("_VectorsPerSegment"),
        InteractionAlphaPropertyId = Shader.Property("_InteractionAlpha"),
        DepthValueOffsetPropertyId = Shader.Property("_DepthValueOffset"), HazeTintPropertyId = Shader.Property("_TintColor"),
        InteractionFadeEndTimePropertyId = Shader.Property("_FadeEndTime"), SpeedPropertyId = Shader.Property("_Speed"),
        ShatterPropertyId = Shader.Property("_Shatter");

    /// <summary>Ribbons that never change are cheap: they get more.</summary>
    public int NumRepeatBaseSectionsToCreate => gameInteractionData.UseBasicSwitchHoldVisuals ? 80 : 50;
    /// <summary>Between the finger and the last beat, of the inner strip and of the body alike.</summary>
    public int NumRepeatInnerSectionsToCreate =>
        NumRepeatBaseSectionsToCreate - NumRepeatBaseSectionsToPerfectPoint - NumRepeatBaseSectionsAtEnd;
    public int LastBaseSection => NumRepeatBaseSectionsToCreate + 1;
    public int LastInnerSection => NumRepeatInnerSectionsToCreate + 1;

    public float TileWidth => trackSplineBeatmapData.TileWidth;
    public float Height => RhythmGameSplineMeshFactory.Height * TileWidth;
    // Lengths of the parts that keep their shape.
    public float CapLength => 0.25f * TileWidth;
    public float DotLength => 2 * RhythmGameSplineMeshFactory.DotRadius * TileWidth;
    public float InnerEndLength => RhythmGameSplineMeshFactory.DotRadius * TileWidth;
    public float HazeReach => RhythmGameSplineMeshFactory.HazeReach * TileWidth;
}
