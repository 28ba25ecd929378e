namespace Kestrine.Play.NoteVisuals.Ribbons;

/// <summary>How ribbons are divided into sections, and the properties of their shader.</summary>
public sealed class RhythmGameSplineVisualDefines(GameInteractionData gameInteractionData, TrackSplineBeatmapData trackSplineBeatmapData)
{
    public const int NumRepeatBaseSectionsToPerfectPoint = 6;
    public const int NumRepeatBaseSectionsAtEnd = 3;
    public const int NumShaderVectorsPerSection = 3;
    /// <summary>Where ribbons cross, larger values are nearer. All three differ, since equal depths would flicker.</summary>
    public const float BaseMeshDefaultDepthValue = 0.1f, InnerMeshDepthValue = 1, RimMeshDepthValue = 0.5f;

    public static readonly int SolidColorId = Shader.Property("_SolidColor"), SolidColorOverrideId = Shader.Property("_SolidColorOverride"),
        VectorArrayPropertyId = Shader.Property("_Vectors"), VectorsPerSegmentPropertyId = Shader.Property("_VectorsPerSegment"),
        InteractionAlphaPropertyId = Shader.Property("_InteractionAlpha"),
        DepthValueOffsetPropertyId = Shader.Property("_DepthValueOffset"), HazeTintPropertyId = Shader.Property("_TintColor"),
        InteractionFadeEndTimePropertyId = Shader.Property("_FadeEndTime"), SpeedPropertyId = Shader.Property("_Speed"),
        ShatterPropertyId = Shader.Property("_Shatter");

    /// <summary>Ribbons that never change are cheap, so they get more sections.</summary>
    public int NumRepeatBaseSectionsToCreate => gameInteractionData.UseBasicSwitchHoldVisuals ? 80 : 50;
    /// <summary>Sections between the finger and the last beat, for the inner strip and the body alike.</summary>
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
