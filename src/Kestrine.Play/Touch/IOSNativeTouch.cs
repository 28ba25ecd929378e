namespace Kestrine.Play.Touch;

/// <param name="touchAddress">Stays the same for the life of the touch.</param>
/// <param name="phase">A <see cref="TouchPhase"/>.</param>
/// <param name="x">Part of the screen's width, from the left.</param>
/// <param name="y">Part of the screen's height, from the top.</param>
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
