using Kestrine.Online.Bridge;

namespace Kestrine.Play.Tests.Flow;

public sealed class HapticsTests : PlayTest, IVibrator, IDiDestroyer
{
    readonly List<(int Milliseconds, int Amplitude)> pulses = [];

    void IVibrator.CreateOneShot(int milliseconds, int amplitude) => pulses.Add((milliseconds, amplitude));
    void IVibrator.Stop() => pulses.Clear();
    void IDiDestroyer.AddDestroyable(IDiDestroyedHandler destroyable) { }
    void IDiDestroyer.RemoveDestroyable(IDiDestroyedHandler destroyable) { }

    [Fact]
    public void Simultaneous_good_hits_cause_a_single_vibration_but_a_star_causes_its_own()
    {
        Load(Chart([Tap(4), Tap(8)], [new() { BeatIndex = 8 }]));
        HapticFeedbackController haptics = new(Get<DeviceSettings>(), new(this, this), this);
        Interaction plain = Notes.Interactions[0], star = Notes.Interactions[1];
        haptics.InteractionHit(plain, ScoreType.B);
        haptics.InteractionHit(plain, ScoreType.APLUS);
        haptics.InteractionHit(plain, ScoreType.A);
        Assert.Equal([(16, 80)], pulses);
        haptics.InteractionHit(star, ScoreType.C);
        haptics.HapticBeatHit();
        Assert.Equal([(16, 80), (48, 160)], pulses);

        Engine.Frame();
        Engine.Frame();
        Get<DeviceSettings>().HapticFeedback.Value = false;
        haptics.HapticBeatHit();
        Assert.Equal(2, pulses.Count);
    }

    [Fact]
    public void The_vibrator_of_a_phone_is_used_until_vibrating_fails()
    {
        Assert.Null(AndroidVibrator.Create());
        List<string> calls = [];
        using var motor = PlatformBridge.Add(AndroidVibrator.ClassName, new PlatformListener((method, arguments) =>
        {
            calls.Add(method + string.Join(',', arguments));
            return method == "stop" || calls.Count > 2 ? throw new MissingMethodException() : null;
        }));
        using var facts = PlatformBridge.Add(AndroidVibrator.FactsClassName, new PlatformListener((_, _) => true));
        var vibrator = AndroidVibrator.Create()!;
        Assert.True(vibrator.HasAmplitudeControl);
        vibrator.CreateOneShot(16, 80);
        vibrator.Stop();
        vibrator.CreateOneShot(32, 120);
        vibrator.CreateOneShot(48, 160);
        Assert.Equal(["vibrate16,80", "stop", "vibrate32,120"], calls);
    }
}
