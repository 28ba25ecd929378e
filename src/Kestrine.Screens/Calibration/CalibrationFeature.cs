using Kestrine.Screens.Calibration;

[assembly: Feature<CalibrationFeature>]

namespace Kestrine.Screens.Calibration;

/// <summary>Measures the sound delay of this device.</summary>
public sealed class CalibrationFeature : Feature
{
    public override void BindSession(DiVantorContainer container)
    {
        container.Bind<Signal<ManualCalibrationToggleSongEvent>>();
        container.Bind<Signal<ManualCalibrationRestartSongEvent>>();
        container.Bind<Signal<ManualCalibrationToggleDebugEvent>>();
        container.Bind<Signal<ManualCalibrationSetCalibrationEvent>>();
        container.Bind<Signal<ManualCalibrationNextStepEvent>>();
    }

    public override void AddSessionScreens(ContextScreens screens, UIConfigScreens templates) =>
        screens.AddDialog<ManualCalibrationNumericScreen>(templates.ManualCalibrationNumericScreen);
}
