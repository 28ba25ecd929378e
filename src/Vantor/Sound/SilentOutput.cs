namespace Vantor.Sound;

/// <summary>An output without a device. Its time is that of the given clock.</summary>
public sealed class SilentOutput(Func<double> seconds) : ISoundOutput
{
    readonly SilentClock clock = new(seconds);

    public bool IsDevice => false;
    public long Heard => clock.Frame;
    public long Next => Heard;
    public int Update() => 0;
    public void Write(ReadOnlySpan<float> stereo) { }
    public long BeginChange() => Heard;
    public void EndChange() { }
    public void Play(SoundClip clip, float gain) { }
    public void SetClipGain(float gain) { }
    public void StopClips() { }
    public void Dispose() { }
}
