namespace Kestrine.Screens.Calibration;

/// <summary>A toggle for templates that show the kind of audio output.</summary>
public sealed class ManualCalibrationDeviceToggle : TypedFlowMultiToggle<ManualCalibrationDeviceToggle.State>
{
    public enum State { Bluetooth, Wired, Speaker }
}
