namespace Kestrine.Screens.Calibration;

/// <summary>For templates that show what the sound comes from.</summary>
public sealed class ManualCalibrationDeviceToggle : TypedFlowMultiToggle<ManualCalibrationDeviceToggle.State>
{
    public enum State { Bluetooth, Wired, Speaker }
}
