namespace Kestrine.Screens.Calibration;

public static class ManualCalibrationUtils
{
    public static float ConvertToSeconds(int ms) => ms / 1000f;

    /// <summary>Rounds down.</summary>
    public static int ConvertToMS(double seconds) => (int)MathF.Floor((float)seconds * 1000);
}
