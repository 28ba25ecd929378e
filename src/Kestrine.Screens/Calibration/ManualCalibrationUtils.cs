namespace Kestrine.Screens.Calibration;

public static class ManualCalibrationUtils
{
    public static float ConvertToSeconds(int ms) => ms / 1000f;

    /// <summary>Converts seconds to whole milliseconds, rounded down.</summary>
    public static int ConvertToMS(double seconds) => (int)MathF.Floor((float)seconds * 1000);
}
