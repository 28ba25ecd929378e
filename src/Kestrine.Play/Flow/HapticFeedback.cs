/*
 * Turns a pulse strength into a duration and an amplitude for the optional vibrator, and registers
 * with the destroyer so that a pulse still running is stopped on teardown.
 */
namespace Kestrine.Play.Flow;

/// <summary>Vibrates in three strengths. Does nothing on a device without a vibration motor.</summary>
public sealed class HapticFeedback : IDiDestroyedHandler
{
    public enum SingleHapticType { LIGHT, MEDIUM, HEAVY }

    const int hapticLength = 16, hapticAmplitude = 80;

    readonly IVibrator? vibrator;

    public HapticFeedback(IDiDestroyer destroyer, [Inject(Optional = true)] IVibrator? vibrator)
    {
        this.vibrator = vibrator;
        destroyer.AddDestroyable(this);
    }

    public bool HasAmplitudeControl => vibrator is { HasAmplitudeControl: true };

    public void DoSingleHaptic(SingleHapticType type)
    {
        (var milliseconds, var strength) = type switch
        {
            SingleHapticType.MEDIUM => (2 * hapticLength, 1.5f),
            SingleHapticType.HEAVY => (3 * hapticLength, 2),
            _ => (hapticLength, 1),
        };
        // LIGHT gives 16 ms at 80, MEDIUM 32 ms at 120, HEAVY 48 ms at 160, all within IVibrator's
        // 1 to 255.
        vibrator?.CreateOneShot(milliseconds, (int)MathF.Round(hapticAmplitude * strength));
    }

    public void OnDiDestroyed() => vibrator?.Stop();
}
