namespace Kestrine.Screens.Calibration;

/// <summary>Opens the calibration.</summary>
public sealed class ManualCalibrationButton : UIElement
{
    [Inject] readonly ScreenManager screenManager = null!;

    [Authored] UIButton button = null!;

    protected override void OnCreated() => button.AddListener(OnButtonPressed);

    public void OnButtonPressed() => screenManager.RequestDialog<ManualCalibrationNumericScreen>();
}
