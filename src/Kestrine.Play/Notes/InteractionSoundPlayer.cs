/*
 * Turns hits on notes into audio triggers on the event bus or, for chart authors, into plays of a
 * separate sound source. The public Play methods name a sound type, and PlaySoundEffect takes it
 * through three steps: it may swap the type for the chart author's sound, asks IsWanted whether
 * the settings allow it, and then chooses the route. The settings are read at each call, so a
 * change applies from the next sound on, whereas the separate source is requested only in the
 * constructor.
 */
using System.Collections;

namespace Kestrine.Play.Notes;

/// <summary>Plays the short sounds for notes that were hit and stars that were collected.</summary>
public sealed class InteractionSoundPlayer
{
    readonly GameConfig gameConfig;
    readonly DeviceSettings deviceSettings;
    readonly EventBus eventBus;
    readonly AudioInfoDataProvider audioInfoDataProvider;
    readonly ICoroutineRunner coroutineRunner;
    /// <summary>
    /// Stays null until the asynchronous instantiation calls back, and for good if none was
    /// requested, so PlayFromSource checks it before use.
    /// </summary>
    NoteSoundSource? beatmappingSource;

    public InteractionSoundPlayer(
        GameConfig gameConfig, DeviceSettings deviceSettings, EventBus eventBus, AudioInfoDataProvider audioInfoDataProvider,
        ICoroutineRunner coroutineRunner, VantorFactory vantorFactory)
    {
        this.gameConfig = gameConfig;
        this.deviceSettings = deviceSettings;
        this.eventBus = eventBus;
        this.audioInfoDataProvider = audioInfoDataProvider;
        this.coroutineRunner = coroutineRunner;
        if (BeatmappingMode && Audio.InteractionVantorAsset is { } source)
            vantorFactory.InstantiateFromVantorAssetAsync<NoteSoundSource>(source, made => beatmappingSource = made);
    }

    public enum SoundType { TapSound, HoldStartSound, HoldEndSound, FlickSound, StarSound, BeatmappingInteractionSound }

    AudioTemplate Audio => gameConfig.Audio;

    /// <summary>Whether the game is used to write charts.</summary>
    public bool BeatmappingMode =>
        deviceSettings.Developer.DebugSettings_BeatmappingMode.Value || AppConfig.AppStartup == AppConfig.AppStartupType.Beatmapping;
    /// <summary>Whether the sounds for chart authors are played by a separate sound source, after InteractionSoundDelay seconds.</summary>
    public bool VantorAudioInteractionSound => deviceSettings.Developer.DebugSettings_BeatmapVantorAudioInteractionSound.Value;
    public float InteractionSoundDelay => deviceSettings.Developer.DebugSettings_BeatmapInteractionSoundDelay.Value;
    public bool HoldEndInteractionSound => deviceSettings.Developer.DebugSettings_BeatmapHoldEndInteractionSound.Value;
    public bool IsBluetooth => audioInfoDataProvider.AudioInfoData.IsBluetooth;

    public void PlayTap() => PlaySoundEffect(SoundType.TapSound);
    public void PlayHoldStart() => PlaySoundEffect(SoundType.HoldStartSound);
    public void PlayFlick() => PlaySoundEffect(SoundType.FlickSound);
    public void PlayStarSound() => PlaySoundEffect(SoundType.StarSound);
    /// <summary>
    /// Shares the star sound, so it follows the setting for collection feedback, not the one for
    /// touches, and can be heard over Bluetooth.
    /// </summary>
    public void PlayRivalHitSound() => PlaySoundEffect(SoundType.StarSound);

    public void PlayHoldEnd()
    {
        // The end of a hold has a setting of its own, which applies in addition to the checks in
        // IsWanted.
        if (HoldEndInteractionSound) PlaySoundEffect(SoundType.HoldEndSound);
    }

    public void PlaySoundEffect(SoundType soundType)
    {
        // The swap needs a trigger for the original type: without a FlickInteraction, a flick
        // keeps its type and is judged by the touch setting. It has to happen before IsWanted,
        // since the common sound has its own setting and isn't blocked by Bluetooth.
        if (BeatmappingMode && soundType != SoundType.StarSound && GetTrigger(soundType) != null)
            soundType = SoundType.BeatmappingInteractionSound;
        if (!IsWanted(soundType)) return;
        // This route ignores the sound type, so stars play the same source as touches.
        if (BeatmappingMode && VantorAudioInteractionSound)
            coroutineRunner.StartCoroutine(PlayFromSource(InteractionSoundDelay));
        else if (GetTrigger(soundType) is { } trigger) eventBus.Fire(new PostAudioTrigger(trigger));
    }

    IEnumerator PlayFromSource(float delay)
    {
        // With a delay of 0 the coroutine doesn't yield at all before it plays.
        if (delay > 0) yield return new WaitSeconds(delay);
        if (beatmappingSource) beatmappingSource.Play();
    }

    AudioTrigger? GetTrigger(SoundType soundType) => soundType switch
    {
        SoundType.TapSound => Audio.TapInteraction,
        SoundType.HoldStartSound => Audio.HoldInteractionStart,
        SoundType.HoldEndSound => Audio.HoldInteractionEnd,
        SoundType.FlickSound => Audio.FlickInteraction,
        SoundType.StarSound => Audio.StarInteraction,
        _ => Audio.BeatmappingInteraction,
    };

    // The sounds of touches aren't played over Bluetooth, since they would be heard too late.
    bool IsWanted(SoundType soundType) => soundType switch
    {
        SoundType.StarSound => deviceSettings.InteractionCollectionAudioFeedback.Value,
        SoundType.BeatmappingInteractionSound =>
            BeatmappingMode && deviceSettings.Developer.DebugSettings_BeatmapperInteractionSounds.Value,
        _ => !IsBluetooth && deviceSettings.InteractionTouchAudioFeedback.Value,
    };
}
