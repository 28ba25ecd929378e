namespace Kestrine.Play.Notes;

/// <summary>
/// The swipe at the end of a hold: its direction, its time window, and the point of the screen from which it is measured.
/// </summary>
sealed class EndFlick(
    InteractionInfo info, FlickData data, GameConfig gameConfig, GameInteractionData gameInteractionData, DeviceProfile deviceProfile)
{
    const string Channel = "Interaction";

    readonly string noteName = info.InteractionType.ToString();
    Vector3 cachedFlickStartPosition;

    /// <summary>Whether details are logged. This is off by default, since each line allocates a string.</summary>
    static bool Verbose => InteractionUtils.VerboseInputLogging;

    public FlickDirection FlickDirection => data.FlickDirection;
    public float FlickAngleInDegrees => data.AngleInDegrees;
    public double TimeForFlickHitZoneStart { get; private set; } = info.EndExecuteTime - info.HalfTimeForScoring;
    public double TimeForFlickHitZoneEnd { get; private set; } = info.EndExecuteTime + info.HalfTimeForScoring;
    /// <summary>Whether the note has been held during the swipe's time window.</summary>
    public bool InFlickZone { get; set; }

    public bool IsSwipe(Vector3 start, Vector3 end) => InteractionUtils.DidFlickHappen(start, end, data, deviceProfile.Dpi, gameConfig);

    /// <param name="offset">
    /// The touched point's distance from the perfect line, in seconds of a note's movement. Negative above the line.
    /// </param>
    public void TouchStarted(TouchInput touch, double offset)
    {
        if (!gameInteractionData.HoldSwipeBugFix)
        {
            TimeForFlickHitZoneStart = offset + info.EndExecuteTime - info.HalfTimeForScoring;
            TimeForFlickHitZoneEnd = offset + info.EndExecuteTime + info.HalfTimeForScoring;
        }
        cachedFlickStartPosition = touch.LastPosition;
        if (Verbose) Logger.Log(Logger.Start.Write(noteName).Write(" HandleTouchStarted with finger ").Write(touch.FingerId)
            .Write(" at position ").Write(touch.LastPosition.X).Write(", ").Write(touch.LastPosition.Y), Channel);
    }

    /// <summary>
    /// Returns whether the finger has swiped. Before the time window begins, this only stores the finger's position, and returns false.
    /// </summary>
    public bool DragUpdated(TouchInput touch)
    {
        if (!InFlickZone)
        {
            cachedFlickStartPosition = touch.LastPosition;
            Log(" OnDragUpdate ignored because not in flick zone");
            return false;
        }
        Vector3 from = GetStart(touch), to = touch.LastPosition;
        var isSwipe = IsSwipe(from, to);
        if (Verbose)
            Logger.Log(Logger.Start.Write(noteName)
                .Write(isSwipe ? " Is Swipe during OnDragUpdate " : " is not yet a swipe during OnDragUpdate ")
                .Write(from.X).Write(',').Write(from.Y).Write(" -> ").Write(to.X).Write(',').Write(to.Y), Channel);
        return isSwipe;
    }

    /// <summary>Returns whether the drag was a swipe, even if its time window hasn't begun yet.</summary>
    public bool DragEnded(TouchInput touch)
    {
        var from = GetStart(touch);
        var isSwipe = IsSwipe(from, touch.LastPosition);
        if (Verbose) Logger.Log(Logger.Start.Write(noteName).Write(isSwipe ? " Is Swipe! " : " Not Swipe! ")
            .Write(from.X).Write(',').Write(from.Y).Write(',').Write(from.Z), Channel);
        return isSwipe;
    }

    public void LogOtherFinger(string operation, TouchInput touch, int touchFingerId)
    {
        if (Verbose)
            Logger.Log(Logger.Start.Write(noteName).Write(' ').Write(operation).Write(" ignored because different finger ")
                .Write(touch.FingerId)
            .Write("to touchFingerId ").Write(touchFingerId), Channel);
    }

    public void Log(string text)
    {
        if (Verbose) Logger.Log(Logger.Start.Write(noteName).Write(text), Channel);
    }

    Vector3 GetStart(TouchInput touch) => gameInteractionData.HoldSwipeBugFix ? cachedFlickStartPosition : touch.StartPosition;
}
