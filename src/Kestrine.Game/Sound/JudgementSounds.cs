using Kestrine.Game.Play.Scoring;
using Vantor.Sound;

namespace Kestrine.Game.Sound;

/// <summary>Makes heard how well a note was hit, on top of the touch. Of misses in a row only the first sounds.</summary>
public sealed class JudgementSounds : IDiDestroyedHandler
{
    readonly EventBus eventBus;
    readonly ConfigHandle<AudioConfig> audioConfigHandle;
    readonly DeviceSettings deviceSettings;
    readonly AudioInfoDataProvider audioInfoDataProvider;
    ScoreType last;

    public JudgementSounds(EventBus eventBus, ConfigHandle<AudioConfig> audioConfigHandle, DeviceSettings deviceSettings, AudioInfoDataProvider audioInfoDataProvider)
    {
        this.eventBus = eventBus;
        this.audioConfigHandle = audioConfigHandle;
        this.deviceSettings = deviceSettings;
        this.audioInfoDataProvider = audioInfoDataProvider;
        eventBus.AddListener<ScoreRecordedEvent>(OnScoreRecorded);
    }

    public void OnDiDestroyed() => eventBus.RemoveListener<ScoreRecordedEvent>(OnScoreRecorded);

    void OnScoreRecorded(ScoreRecordedEvent score)
    {
        bool isMissedAgain = score.ScoreType == ScoreType.Miss && last == ScoreType.Miss;
        last = score.ScoreType;
        // Over Bluetooth it would be heard with the next note.
        if (isMissedAgain || !deviceSettings.InteractionTouchAudioFeedback.Value || audioInfoDataProvider.AudioInfoData.IsBluetooth) return;
        if (EventOf(score.ScoreType) is { } name) eventBus.Fire(new PostAudioEvent(audioConfigHandle.Data.GetAudioEventById(SoundId.Of(name))));
    }

    static string? EventOf(ScoreType type) => type switch
    {
        ScoreType.APLUS => "HitPerfectPlus",
        ScoreType.A => "HitPerfect",
        ScoreType.B => "HitGreat",
        ScoreType.C => "HitGood",
        ScoreType.Miss => "Miss",
        _ => null,
    };
}
