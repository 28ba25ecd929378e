using System.Collections;

namespace Kestrine.Game.Sound;

// Sound requests for code that has no QuillAudio: fire them on the event bus.

public readonly record struct PostAudioTrigger(AudioTrigger? AudioTrigger);

public readonly record struct PostAudioEvent(AudioEvent? AudioEvent);

public readonly record struct PostAudioSwitch(WwiseSwitch? AudioSwitch);

/// <summary>Sets a sound parameter for a source. Without a source, it is set on the default emitter.</summary>
public readonly record struct PostAudioRTPC(WwiseRtpc? AudioRTPC, float Value, SceneObject? Source = null);

public static class AudioProgress
{
    /// <summary>Raises a sound parameter from 0 to 1 over the duration, so that sounds can follow an animation.</summary>
    /// <param name="getDelta">How much of the duration goes by in this frame.</param>
    public static IEnumerator PostProgress(this EventBus eventBus, WwiseRtpc? parameter, float duration, Func<float> getDelta)
    {
        if (parameter == null) yield break;
        for (var timer = 0f; timer < duration; timer += getDelta())
        {
            eventBus.Fire(new PostAudioRTPC(parameter, timer / duration));
            yield return null;
        }
        eventBus.Fire(new PostAudioRTPC(parameter, 1));
    }
}
