using Vantor.Sound;

namespace Vantor.Tests.Sound;

/// <summary>A device that fetches blocks when the test tells it to, and can store their samples.</summary>
sealed class SimulatedDevice(bool keeps = true) : ISoundOutput
{
    public const int Block = 1024;
    readonly List<float> queue = [];

    public List<float> Played { get; } = [];
    public int ClipsPlayed { get; private set; }
    public long Fetched { get; private set; }
    public bool IsDevice => false;
    public long Heard => Math.Max(0, Fetched - Block);
    public long Next => Fetched + queue.Count;
    public int Update() => ISoundOutput.Rate / 5 - queue.Count;

    public void Write(ReadOnlySpan<float> stereo)
    {
        for (var i = 0; i < stereo.Length; i += 2) queue.Add(stereo[i]);
    }

    public long BeginChange()
    {
        queue.Clear();
        return Fetched;
    }

    public void EndChange() { }
    public void Play(SoundClip clip, float gain) => ClipsPlayed++;
    public void SetClipGain(float gain) { }
    public void StopClips() { }
    public void Dispose() { }

    public void Fetch()
    {
        Assert.True(queue.Count >= Block, "The device ran dry.");
        if (keeps) Played.AddRange(queue.GetRange(0, Block));
        Fetched += Block;
        queue.RemoveRange(0, Block);
    }
}
