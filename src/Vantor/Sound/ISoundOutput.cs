namespace Vantor.Sound;

/// <summary>
/// Where sound goes. An output has one endless timeline, counted in frames of 1/48000 s since it began; the music is
/// written onto it some way ahead and can be taken back until the device has fetched it. Short sounds go beside it.
/// The engine calls every member while it holds its own lock, so an output needs none.
/// </summary>
public interface ISoundOutput : IDisposable
{
    const int Rate = 48000;

    /// <summary>True when a device fetches samples at its own pace, so that a thread must keep it supplied.</summary>
    bool IsDevice { get; }

    /// <summary>The frame that a listener hears now. It never goes back.</summary>
    long Heard { get; }

    /// <summary>Looks how far the device is. Returns how many frames of music the output would take now.</summary>
    int Update();

    /// <summary>The frame that the next <see cref="Write"/> begins with.</summary>
    long Next { get; }

    void Write(ReadOnlySpan<float> stereo);

    /// <summary>Takes back all music that the device hasn't fetched yet. Returns the first frame that can still be changed.</summary>
    long BeginChange();

    /// <summary>Ends what <see cref="BeginChange"/> began, once the changed music is written.</summary>
    void EndChange();

    void Play(SoundClip clip, float gain);

    /// <summary>The loudness of all short sounds, those that play already too.</summary>
    void SetClipGain(float gain);

    void StopClips();
}
