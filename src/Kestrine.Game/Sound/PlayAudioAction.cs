/*
 * Posts one sound on the action's own object the first time PerformAction runs unmuted, then stays
 * quiet until ResetToCache or PrepareState clears the flag.
 */
namespace Kestrine.Game.Sound;

/// <summary>Plays a sound each time its animation step runs.</summary>
public sealed class PlayAudioAction : UIAnimCustomActionComponent
{
    [Authored] uint audioEventId = 0;
    bool soundEffectPlayed;

    [Authored] public bool Mute { get; set; }

    public AudioEvent? AudioEvent => audioEventId == 0 ? null : Config.AudioConfig.GetAudioEventById(audioEventId);

    public override void ResetToCache() => soundEffectPlayed = false;
    public override void PrepareState() => soundEffectPlayed = false;

    public override void PerformAction(float easedValue)
    {
        if (Mute || soundEffectPlayed) return;
        // Set before the lookup, so a step that finds no QuillAudio counts as played too.
        soundEffectPlayed = true;
        var audio = QuillAudio.Instance;
        if (audio && AudioEvent is { } sound) audio.PostAudioEvent(sound, source: Object);
    }
}
