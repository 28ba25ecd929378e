using Vantor.Animation;

namespace Kestrine.Play.Notes.Visuals;

/// <summary>The arrow on a note that ends in a swipe. After the swipe, it flies off in the swipe's direction.</summary>
public sealed class FlickArrow : ITimeBasedTweenerChangeListener
{
    const float ARROW_MOVE_TIME = 0.15f;
    const float ARROW_SPEED_TRACK_WIDTH_PER_SECOND_MODIFIER = 4;
    static readonly Color ink = Color.FromRgba(0x3B1E6DFF);

    [Authored] RhythmGameMeshElement arrowSplineMesh = null!;
    /// <summary>
    /// The arrow's parent. It is stretched along the track, so that diagonal arrows don't look distorted from the camera's low angle.
    /// </summary>
    [Authored] SceneObject arrowSplineMeshPositionParent = null!;
    [Authored] RhythmGameMeshElement? arrowHazeSplineMesh = null;

    readonly TimeBasedTweener arrowAnimationTweener;
    Vector3 restPosition, way;
    float shownProgress, alpha = 1;

    public FlickArrow() => arrowAnimationTweener = new(this);

    public RhythmGameMeshElement? Haze => arrowHazeSplineMesh;
    public bool IsFlying => arrowAnimationTweener.Active;

    public void Initialise()
    {
        arrowSplineMesh.Initialise();
        if (arrowHazeSplineMesh) arrowHazeSplineMesh.Initialise();
    }

    /// <param name="room">The arrow's maximum length on the track. On a short tile, the arrow is made smaller to fit.</param>
    public void Create(
        FlickDirection direction, float angleInDegrees, float width, float upOffset, float trackWidth, float room = float.MaxValue)
    {
        var flick = InteractionUtils.CalculateFlickDirection(direction);
        way = new Vector3(flick.X, 0, flick.Y) * (trackWidth * ARROW_SPEED_TRACK_WIDTH_PER_SECOND_MODIFIER * ARROW_MOVE_TIME);
        // Estimates how much of the track's length the turned arrow takes up. The arrow is roughly a diamond with one blunt corner, its
        // shaft.
        var (sin, cos) = MathF.SinCos(angleInDegrees * MathF.PI / 180);
        sin = Math.Abs(sin);
        cos = Math.Abs(cos);
        var length = arrowSplineMesh.GetLengthForWidth(width) * (Math.Max(sin, cos) + 0.11f * Math.Min(sin, cos))
            * arrowSplineMeshPositionParent.LocalScale.Z;
        arrowSplineMesh.CreateMesh(width * Math.Min(1, room / length), upOffset);
        arrowSplineMesh.Object.LocalAngles = new(0, angleInDegrees, 0);
    }

    /// <summary>Creates a glow below the arrow, which is turned in the same way.</summary>
    public void CreateHaze(float width, float upOffset)
    {
        if (!arrowHazeSplineMesh) return;
        arrowHazeSplineMesh.CreateMesh(width, upOffset);
        arrowHazeSplineMesh.Object.LocalAngles = arrowSplineMesh.Object.LocalAngles;
    }

    /// <param name="position">The position relative to the note's start.</param>
    public void Appear(Vector3 position, Material? material, Material? hazeMaterial)
    {
        arrowAnimationTweener.Reset();
        shownProgress = 0;
        arrowSplineMesh.SetMaterial(material);
        arrowSplineMesh.OverrideColor = true;
        arrowSplineMesh.Color = Color.White;
        MoveTo(position);
        if (!arrowHazeSplineMesh) return;
        arrowHazeSplineMesh.SetMaterial(hazeMaterial);
        arrowHazeSplineMesh.Object.LocalPosition = position;
    }

    public void MoveTo(Vector3 position)
    {
        restPosition = position;
        Refresh();
    }

    /// <summary>Makes the arrow dark, since the lit tile below it is white.</summary>
    public void Flash()
    {
        arrowSplineMesh.OverrideColor = false;
        arrowSplineMesh.Color = ink.WithAlpha(arrowSplineMesh.Alpha);
    }

    public void ShowHaze(bool visible)
    {
        if (arrowHazeSplineMesh) arrowHazeSplineMesh.Object.Active = visible;
    }

    public void FlyOff(double songTime) =>
        arrowAnimationTweener.Tween(songTime, ARROW_MOVE_TIME, Ease.OutQuad, TimeBasedTweener.eTimeType.SuppliedTime);

    public void Tick(double songTime) => arrowAnimationTweener.Tick(songTime);
    public void ReleaseFromSongTime() => arrowAnimationTweener.TimeType = TimeBasedTweener.eTimeType.SystemTime;

    /// <summary>The alpha of the note, which also applies to the arrow. While the arrow flies off, it also fades out by itself.</summary>
    public float Alpha
    {
        set
        {
            alpha = value;
            Refresh();
        }
    }

    public void TimeBasedTweenerChanged(TimeBasedTweener tweener, float progress, float value)
    {
        shownProgress = value;
        Refresh();
    }

    void Refresh()
    {
        arrowSplineMeshPositionParent.LocalPosition = restPosition + way * shownProgress;
        var visible = alpha * (1 - shownProgress);
        if (arrowSplineMesh.Alpha != visible) arrowSplineMesh.Alpha = visible;
    }
}
