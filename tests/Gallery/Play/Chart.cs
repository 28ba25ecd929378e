/*
 * Turns beats and lanes into interaction data, filling in only the part that belongs to the note's
 * type; Track is the lane in which the note starts.
 */
namespace Gallery.Play;

/// <summary>Creates notes for scenes from their beats and lanes.</summary>
static class Chart
{
    public static InteractionData Tap(float beat, int lane, FlickDirection flick = FlickDirection.None) => new()
    {
        InteractionType = InteractionType.Tap, Track = lane,
        TapInteractionData = new() { InteractionPoint = new() { BeatOffset = beat, Lane = lane }, FlickDirection = flick },
    };

    /// <summary>
    /// A hold is a drag with two points in one lane: Hold(4, 6, 1) lasts from beat 4 to beat 6 in
    /// lane 1.
    /// </summary>
    public static InteractionData Hold(float start, float end, int lane, FlickDirection flick = FlickDirection.None) => new()
    {
        InteractionType = InteractionType.Drag, Track = lane,
        DragInteractionData = new()
        {
            InteractionPoints = [new() { BeatOffset = start, Lane = lane }, new() { BeatOffset = end, Lane = lane }],
            FlickDirection = flick,
        },
    };

    /// <summary>
    /// Needs at least one point, since the first gives the track. The points keep the order given
    /// and aren't sorted by beat.
    /// </summary>
    public static InteractionData SwitchHold(FlickDirection flick, params (float Beat, int Lane)[] points) => new()
    {
        InteractionType = InteractionType.SwitchHold, Track = points[0].Lane,
        SwitchHoldInteractionData = new()
        {
            InteractionPoints = [.. points.Select(point => new InteractionPoint { BeatOffset = point.Beat, Lane = point.Lane })],
            FlickDirection = flick,
        },
    };
}
