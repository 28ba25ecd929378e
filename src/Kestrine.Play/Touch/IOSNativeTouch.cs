namespace Kestrine.Play.Touch;

/// <param name="touchAddress">Identifies the touch until it ends.</param>
/// <param name="phase">A <see cref="TouchPhase"/>.</param>
/// <param name="x">The distance from the left edge, as a fraction of the screen's width.</param>
/// <param name="y">The distance from the top edge, as a fraction of the screen's height.</param>
/// <param name="timestamp">In seconds, on the clock of <see cref="IOSNativeTouch.GetNativeTouchTime"/>.</param>
public delegate void TouchCallback(long touchAddress, int phase, float x, float y, double timestamp);

/// <summary>The bridge to native touches on iOS. Does nothing on other platforms.</summary>
public static class IOSNativeTouch
{
    public static TouchCallback? OnTouch { get; set; }

    public static void StartNativeTouch() { }
    public static void StopNativeTouch() { }
    public static double GetNativeTouchTime() => 0;
}
