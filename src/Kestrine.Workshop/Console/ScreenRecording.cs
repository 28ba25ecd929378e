namespace Kestrine.Workshop.Console;

/// <summary>Screen recording by the operating system. Never available, since desktop systems offer none to the game.</summary>
public static class ScreenRecording
{
    public static bool PlatformSupportsScreenRecording => false;
    public static bool CanRecordScreen => false;
    public static bool IsRecording => false;
    public static bool HasScreenRecordingToShow => false;

    /// <returns>Whether the recording began.</returns>
    public static bool StartScreenRecording(bool enableMicrophone) => false;
    public static void StopScreenRecording() { }
    public static void StopScreenRecordingAndPreview() { }
    public static void ShowScreenRecordingPreview() { }
    public static void DiscardScreenRecording() { }
    public static string GetLastError() => "";
}
