/*
 * Decides whether a finger's movement counts as a flick in the direction that a note asks for.
 * CalculateFlickData gathers the angle, the unit vector and the cosine limit of a direction.
 * DidFlickHappen then compares a movement with them, first its direction by a dot product and then
 * its squared length, and both tests must pass.
 */
namespace Kestrine.Play.Notes;

/// <summary>The direction that a swipe must have. Angles are measured clockwise, starting from up.</summary>
public readonly record struct FlickData(FlickDirection FlickDirection, float AngleInDegrees, Vector3 Dir, float ThresholdAngleValue);

public static partial class InteractionUtils
{
    /// <summary>
    /// Half the square root of 2, which gives the diagonal vectors a length of 1. Otherwise the dot
    /// product in DidFlickHappen wouldn't be the cosine that the limit is compared with.
    /// </summary>
    const float DiagonalNormalizedFloat = 0.70710677f;

    /// <summary>Whether to log how each swipe is judged.</summary>
    public static bool VerboseInputLogging { get; set; }

    public static float CalculateFlickAngle(FlickDirection direction) => direction switch
    {
        FlickDirection.Down => 180,
        FlickDirection.Left => 270,
        FlickDirection.Right => 90,
        FlickDirection.LeftUp => 315,
        FlickDirection.RightUp => 45,
        FlickDirection.RightDown => 135,
        FlickDirection.LeftDown => 225,
        _ => 0,
    };

    /// <summary>
    /// Must agree with CalculateFlickAngle, with up as positive Y: Right is 90 degrees there and
    /// (1, 0, 0) here. Both treat a direction that isn't listed as up.
    /// </summary>
    public static Vector3 CalculateFlickDirection(FlickDirection direction) => direction switch
    {
        FlickDirection.Down => new(0, -1, 0),
        FlickDirection.Left => new(-1, 0, 0),
        FlickDirection.Right => new(1, 0, 0),
        FlickDirection.LeftUp => new(-DiagonalNormalizedFloat, DiagonalNormalizedFloat, 0),
        FlickDirection.RightUp => new(DiagonalNormalizedFloat, DiagonalNormalizedFloat, 0),
        FlickDirection.RightDown => new(DiagonalNormalizedFloat, -DiagonalNormalizedFloat, 0),
        FlickDirection.LeftDown => new(-DiagonalNormalizedFloat, -DiagonalNormalizedFloat, 0),
        _ => new(0, 1, 0),
    };

    /// <summary>Returns the cosine of the largest allowed angle between a swipe and the required direction.</summary>
    public static float CalculateFlickThresholdAngleValue(FlickDirection direction, GameConfig gameConfig)
    {
        var settings = gameConfig.TopOfFunnelConfig.FlickSettings;
        // Without FlickSettings the angle is 0 and its cosine 1, the strictest limit there is.
        var angle = (FlickDirectionIsVerticalOrHorizontal(direction) ? settings?.VerticalAndHorizontalThresholdAngle
            : settings?.DiagonalThresholdAngle) ?? 0;
        // The factor is pi / 180, because MathF.Cos takes radians. An angle of 60 degrees gives
        // 0.5, and a wider angle gives a lower, more lenient limit.
        return MathF.Cos(angle * 0.017453292f);
    }

    /// <summary>
    /// Compares enum values, so it relies on the straight directions lying between Up and Right
    /// with no diagonal among them.
    /// </summary>
    public static bool FlickDirectionIsVerticalOrHorizontal(FlickDirection direction) =>
        direction is >= FlickDirection.Up and <= FlickDirection.Right;

    public static FlickData CalculateFlickData(FlickDirection direction, GameConfig gameConfig) => new(
        direction, CalculateFlickAngle(direction), CalculateFlickDirection(direction),
        CalculateFlickThresholdAngleValue(direction, gameConfig));

    public static float GetDragDistanceThresholdSq(float screenDpi, GameConfig gameConfig)
    {
        // Scaling by the DPI asks for the same physical distance on each screen: 0.25 inches at
        // 400 DPI are 100 pixels, so the result is 10000.
        var pixels = gameConfig.Gameplay.FlickThresholdInches * screenDpi;
        return pixels * pixels;
    }

    /// <summary>Whether the finger has moved far enough and in the right direction.</summary>
    public static bool DidFlickHappen(Vector3 start, Vector3 end, in FlickData flickData, float screenDpi, GameConfig gameConfig)
    {
        var moved = end - start;
        var distanceSq = moved.LengthSquared();
        var direction = TrackSpline.Normalise(moved);
        var dot = Vector3.Dot(direction, flickData.Dir);
        if (VerboseInputLogging)
            Logger.Log(Write(
                Write(Logger.Start.Write("DidFlickHappen: desiredFlickDirVec "), flickData.Dir).Write(" actualFlickDirVec "), direction)
                .Write(" dot ").Write(dot).Write(" FlickThreshold ").Write(flickData.ThresholdAngleValue), "Input");
        // With a limit of 0.5, a swipe straight along Dir gives 1 and passes, and one at right
        // angles gives 0 and fails. Equality fails as well.
        if (dot <= flickData.ThresholdAngleValue) return false;

        var thresholdSq = GetDragDistanceThresholdSq(screenDpi, gameConfig);
        // Unlike the angle, a distance exactly at the limit counts.
        var happened = distanceSq >= thresholdSq;
        if (VerboseInputLogging)
            Logger.Log(Logger.Start.Write(
                happened ? "DidFlickHappen: FLICK HAPPENED!!! sqDistanceMoved " : "DidFlickHappen: sqDistanceMoved ")
                .Write(distanceSq).Write(" dragDistanceThresholdSq ").Write(thresholdSq).Write(" screenDPI ").Write(screenDpi), "Input");
        return happened;
    }

    static CharArray Write(CharArray text, Vector3 vector) =>
        text.Write('[').Write(vector.X).Write(',').Write(vector.Y).Write(',').Write(vector.Z).Write(']');
}
