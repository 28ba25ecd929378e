namespace Vantor.Sound;

/// <summary>No device: time passes all the same, at the pace of whatever clock it is given.</summary>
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
