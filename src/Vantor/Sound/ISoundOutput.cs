namespace Vantor.Sound;

/// <summary>
/// Plays sound. Time is counted in frames of 1/48000 s since the output began. Music is written in advance, and can be removed again until
/// the device has fetched it. Short sounds are played separately. The engine holds its own lock during each call, so an output needs none.
/// </summary>
public interface ISoundOutput : IDisposable
{
    const int Rate = 48000;

    /// <summary>Whether a device fetches samples by itself, so that a thread must supply them in time.</summary>
    bool IsDevice { get; }

    /// <summary>The frame that is heard now. It never decreases.</summary>
    long Heard { get; }

    /// <summary>Checks the device's progress. Returns how many more frames of music the output can take now.</summary>
    int Update();

    /// <summary>The frame at which the next <see cref="Write"/> begins.</summary>
    long Next { get; }

    void Write(ReadOnlySpan<float> stereo);

    /// <summary>Removes all music that the device hasn't fetched yet. Returns the first frame that can still be changed.</summary>
    long BeginChange();

    /// <summary>Ends the change that <see cref="BeginChange"/> has begun. Called when the changed music has been written.</summary>
    void EndChange();

    void Play(SoundClip clip, float gain);

    /// <summary>Sets the volume of all short sounds, including those that are already playing.</summary>
    void SetClipGain(float gain);

    void StopClips();
}
