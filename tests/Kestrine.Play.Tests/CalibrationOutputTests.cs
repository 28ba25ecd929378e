/*
 * Changes the reported sound output from speaker to Bluetooth while the calibration dialog is
 * open, and checks which setting receives the value. OfferPhone is passed to the base constructor
 * and registers a listener that stands for the phone. The listener reads the static output field
 * at each query, so the test can switch the device at any moment.
 */
using Kestrine.Online.Bridge;
using Kestrine.Screens.Calibration;

namespace Kestrine.Play.Tests;

/// <summary>The calibration on a phone. Phones report whether their sound is played by headphones.</summary>
public sealed class CalibrationOutputTests() : PlayedGame(OfferPhone)
{
    const int Speaker = 2, Bluetooth = 8;

    static int output = Speaker;
    static IDisposable offer = null!;

    static void OfferPhone()
    {
        PlatformListener phone = new(static (method, _) => method switch
        {
            "getOutputDeviceTypes" => new[] { output },
            "getOutputDeviceNames" => new[] { "Sound" },
            _ => 1f,
        });
        offer = PlatformBridge.Add(AndroidAudioInfoPlatform.ClassName, new PlatformListener((_, _) => phone));
    }

    [Fact]
    public void The_chosen_delay_is_stored_for_headphones_that_were_connected_during_the_calibration()
    {
        using var offered = offer;
        ManualCalibrationNumericScreen? dialog = null;
        AppContext.Instance.Container.Resolve<ScreenManager>()!.RequestScreen<ManualCalibrationNumericScreen>(
            loaded => (dialog = loaded!).Enter());
        Run(null, () => dialog is { State: ScreenState.Active });
        var speaker = Settings.SpeakerAudioCalibrationSeconds.Value;
        dialog!.GetCurrentControls().SetCurrentCalibrationValueMS(-120);
        output = Bluetooth;
        dialog.CloseNow();
        Run(null, () => dialog.State == ScreenState.Inactive);
        // The dialog takes milliseconds and the settings hold seconds, so -120 becomes -0.12. The
        // speaker's delay must stay as it was.
        Assert.Equal((-0.12f, speaker), (Settings.BluetoothAudioCalibrationSeconds.Value, Settings.SpeakerAudioCalibrationSeconds.Value));
    }
}
