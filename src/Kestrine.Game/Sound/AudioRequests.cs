namespace Kestrine.Game.Sound;

// For code without a QuillAudio: fire one of these on the event bus.

public readonly record struct PostAudioTrigger(AudioTrigger? AudioTrigger);

public readonly record struct PostAudioEvent(AudioEvent? AudioEvent);

public readonly record struct PostAudioSwitch(WwiseSwitch? AudioSwitch);

/// <summary>Without a source, the parameter is set on the default emitter.</summary>
public readonly record struct PostAudioRTPC(WwiseRtpc? AudioRTPC, float Value, SceneObject? Source = null);
