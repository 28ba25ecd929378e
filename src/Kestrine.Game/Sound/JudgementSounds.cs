using Vantor.Sound;

namespace Kestrine.Game.Sound;

/// <summary>
/// Plays a sound for each judgement, besides the sound of the touch. Of several misses in a row, only the first is heard.
/// </summary>
public sealed class JudgementSounds : IDiDestroyedHandler
{
    readonly EventBus eventBus;
    readonly DeviceSettings deviceSettings;
    readonly AudioInfoDataProvider audioInfoDataProvider;
    readonly Dictionary<ScoreType, AudioEvent?> sounds;
    ScoreType last;

    public JudgementSounds(
        EventBus eventBus, ConfigHandle<AudioConfig> audioConfigHandle, DeviceSettings deviceSettings,
        AudioInfoDataProvider audioInfoDataProvider)
    {
        this.eventBus = eventBus;
        this.deviceSettings = deviceSettings;
        this.audioInfoDataProvider = audioInfoDataProvider;
        AudioEvent? Find(string name) => audioConfigHandle.Data.GetAudioEventById(SoundId.Of(name));
        sounds = new()
        {
            [ScoreType.APLUS] = Find("HitPerfectPlus"), [ScoreType.A] = Find("HitPerfect"), [ScoreType.B] = Find("HitGreat"),
            [ScoreType.C] = Find("HitGood"),
            [ScoreType.Miss] = Find("Miss"),
        };
        eventBus.AddListener<ScoreRecordedEvent>(OnScoreRecorded);
    }

    public void OnDiDestroyed() => eventBus.RemoveListener<ScoreRecordedEvent>(OnScoreRecorded);

    void OnScoreRecorded(ScoreRecordedEvent score)
    {
        var isMissedAgain = score.ScoreType == ScoreType.Miss && last == ScoreType.Miss;
        last = score.ScoreType;
        // No sound over Bluetooth, since it would be heard only with the next note.
        if (isMissedAgain || !deviceSettings.InteractionTouchAudioFeedback.Value || audioInfoDataProvider.AudioInfoData.IsBluetooth) return;
        if (sounds.GetValueOrDefault(score.ScoreType) is { } sound) eventBus.Fire(new PostAudioEvent(sound));
    }
}
