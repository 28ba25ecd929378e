namespace Kestrine.Play.Notes;

/// <summary>The swipe that ends a hold: its direction, its time window, and where on the screen it is measured from.</summary>
sealed class EndFlick(
    InteractionInfo info, FlickData data, GameConfig gameConfig, GameInteractionData gameInteractionData, DeviceProfile deviceProfile)
{
    const string Channel = "Interaction";

    readonly string noteName = info.InteractionType.ToString();
    Vector3 cachedFlickStartPosition;

    /// <summary>Off by default: each line allocates a string.</summary>
    static bool Verbose => InteractionUtils.VerboseInputLogging;

    public FlickDirection FlickDirection => data.FlickDirection;
    public float FlickAngleInDegrees => data.AngleInDegrees;
    public double TimeForFlickHitZoneStart { get; private set; } = info.EndExecuteTime - info.HalfTimeForScoring;
    public double TimeForFlickHitZoneEnd { get; private set; } = info.EndExecuteTime + info.HalfTimeForScoring;
    /// <summary>Whether the swipe's time window has begun while the note was held.</summary>
    public bool InFlickZone { get; set; }

    public bool IsSwipe(Vector3 start, Vector3 end) => InteractionUtils.DidFlickHappen(start, end, data, deviceProfile.Dpi, gameConfig);

    /// <param name="offset">How late the touch was.</param>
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

    /// <summary>True when the finger has swiped. Until the window begins, only its position is kept.</summary>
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

    /// <summary>Returns whether the drag was a swipe, even if its time window hasn't begun.</summary>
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
