namespace Vantor.Sound;

/// <summary>The events of which the music can notify the caller that has started it.</summary>
[Flags]
public enum SoundCallbackType
{
    None = 0,
    Beat = 0x100,
    UserCue = 0x2000,
    SyncPoint = 0x4000,
}

/// <summary>The data of a callback. <c>CueName</c> is only set for user cues.</summary>
public readonly record struct MusicSync(uint PlayingId, SoundCallbackType SyncType, string? CueName);

public delegate void SoundCallback(SoundCallbackType type, in MusicSync sync);
