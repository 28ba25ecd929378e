using Kestrine.Game.Sound;
using Vantor.Sound;

namespace Kestrine.Game.Tests.Sound;

public class JudgementSoundsTests : SoundTest
{
    [Fact]
    public void Each_judgement_plays_a_sound_but_consecutive_misses_play_only_one()
    {
        AudioConfigHandle.Data.AudioEvents = [.. new[] { "HitPerfectPlus", "HitPerfect", "HitGreat", "HitGood", "Miss" }
            .Select(name => new AudioEvent { id = SoundId.Of(name), idLabel = name })];
        List<string?> posted = [];
        Events.AddListener<PostAudioEvent>(request => posted.Add(request.AudioEvent?.idLabel));
        DeviceSettings settings = new();
        _ = new JudgementSounds(Events, AudioConfigHandle, settings, new AudioInfoDataProvider(new AudioInfoSystem()));

        settings.InteractionTouchAudioFeedback.Value = true;
        foreach (var type in new[] { ScoreType.Miss, ScoreType.Miss, ScoreType.APLUS, ScoreType.C, ScoreType.Miss })
            Events.Fire(new ScoreRecordedEvent(type, 0));
        settings.InteractionTouchAudioFeedback.Value = false;
        Events.Fire(new ScoreRecordedEvent(ScoreType.A, 0));
        Assert.Equal(["Miss", "HitPerfectPlus", "HitGood", "Miss"], posted);
    }
}
